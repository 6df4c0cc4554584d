/*
 * Keeps the registry of described classes and calls their operations by name. AddTypes fills the
 * registry from tables of functions that each return a TypeInfo, and FindType and AllTypes look
 * things up in it. CallByName finds an operation in a component's description and runs it under
 * Guarded. The detail functions convert its std::any arguments and throw std::invalid_argument
 * when they don't fit. EnumInfo translates between the values and the names of an enumeration, for
 * arguments as well as for files.
 */
#include "engine/assets/type_info.h"

#include <cxxabi.h>

#include <charconv>
#include <stdexcept>
#include <unordered_map>

#include "engine/assets/describe.h"
#include "engine/debug/log.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

// Both members hold the same types. The keys of byName are views of TypeInfo::name, so a
// registered TypeInfo must stay where it is and keep its name.
struct Registry {
  std::vector<const TypeInfo*> inOrder;
  std::unordered_map<std::string_view, const TypeInfo*> byName;
};

PerRun<Registry> registry;

template <class Item>
const Item* FindNamed(const std::vector<Item>& items, std::string_view name) {
  // If several items have the name, the first one wins. The result points into `items` and is
  // invalid once that vector changes.
  const auto found = std::ranges::find(items, name, &Item::name);
  return found == items.end() ? nullptr : &*found;
}

template <class Number>
void ReadIfHeld(const std::any& argument, std::optional<double>& number) {
  if (const Number* held = std::any_cast<Number>(&argument)) number = static_cast<double>(*held);
}

template <class... Numbers>
std::optional<double> AnyNumber(const std::any& argument) {
  std::optional<double> number;
  (ReadIfHeld<Numbers>(argument, number), ...);
  return number;
}

std::optional<double> AsNumber(const std::any& argument) {
  // std::any_cast matches the exact type only, so a number type that isn't listed here, such as
  // short, is refused. A bool counts as 0 or 1.
  return AnyNumber<int, float, double, bool, int64_t, uint64_t, unsigned>(argument);
}

}  // namespace

EnumInfo::EnumInfo(std::string_view enumName, std::string_view nameList, std::vector<int64_t> values)
    : name(enumName) {
  for (int64_t value : values) {
    // Each round skips separators, takes a name and cuts it off: "Idle, Walk" gives "Idle", leaves
    // ", Walk" and then gives "Walk". The names are views into the list, which must therefore live
    // as long as the EnumInfo, as a string literal does.
    nameList.remove_prefix(nameList.find_first_not_of(", "));
    entries.push_back({nameList.substr(0, nameList.find_first_of(", ")), value});
    nameList.remove_prefix(entries.back().name.size());
  }
}

std::string EnumInfo::NameOf(int64_t value) const {
  const auto found = std::ranges::find(entries, value, &Entry::value);
  return found == entries.end() ? std::to_string(value) : std::string(found->name);
}

std::optional<int64_t> EnumInfo::ValueOf(std::string_view text) const {
  if (const Entry* entry = FindNamed(entries, text)) return entry->value;
  int64_t number = 0;
  const auto [end, failure] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The number must fill the whole text: "12" and "-1" are accepted, "12x" and " 1" are not. It
  // needn't be the value of an entry.
  return failure == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

const TypeInfo::Field* TypeInfo::FindField(std::string_view fieldName) const {
  return FindNamed(fields, fieldName);
}

const TypeInfo::Operation* TypeInfo::FindCall(std::string_view callName) const {
  return FindNamed(calls, callName);
}

const TypeInfo::Operation* TypeInfo::FindReceiver(std::string_view descriptor) const {
  return FindNamed(receivers, descriptor);
}

void AddTypes(std::span<const TypeRow> rows) {
  for (TypeRow row : rows) {
    const TypeInfo& type = row();
    // emplace keeps the first type of a name. A second one is reported and appears in neither
    // list.
    if (registry->byName.emplace(type.name, &type).second) {
      registry->inOrder.push_back(&type);
    } else {
      Error("The tables of types name ", type.name, " twice");
    }
  }
}

const std::vector<const TypeInfo*>& AllTypes() { return registry->inOrder; }

const TypeInfo* FindType(std::string_view name) {
  const auto found = registry->byName.find(name);
  return found == registry->byName.end() ? nullptr : found->second;
}

bool CallByName(Component* component, std::string_view name, Args args) {
  const TypeInfo* type = component ? component->Description() : nullptr;
  const TypeInfo::Operation* operation = type ? type->FindCall(name) : nullptr;
  // The result tells whether the operation exists, so it is true even if the call threw.
  if (operation) Guarded(component->Object(), [&] { operation->call(component, args); });
  return operation != nullptr;
}

bool CallByName(SceneObject* object, std::string_view name, Args args) {
  if (!object) return false;
  bool called = false;
  // The call may add or remove components, so the list is fetched anew at each step. If the first
  // of A, B and C removes itself, B is now at index 0 and i stays 0. `component` may be gone by
  // then and is only compared.
  for (size_t i = 0; i < object->Components().size();) {
    Component* component = object->Components()[i];
    called |= CallByName(component, name, args);
    // If the call removed this component or one before it, the next one has moved up.
    if (i < object->Components().size() && object->Components()[i] == component) ++i;
  }
  return called;
}

std::string NameOfClass(const std::type_info& id) {
  const std::unique_ptr<char, decltype(&std::free)> plain(
      abi::__cxa_demangle(id.name(), nullptr, nullptr, nullptr), std::free);
  const std::string_view name = plain ? plain.get() : id.name();
  // Only a "::" before the first '<' counts, so "engine::Box<engine::Item>" becomes
  // "Box<engine::Item>".
  const size_t scope = name.substr(0, name.find('<')).rfind("::");
  return std::string(scope == std::string_view::npos ? name : name.substr(scope + 2));
}

void detail::ThrowWrongArgument(const std::any& argument, const std::type_info& wanted) {
  throw std::invalid_argument(
      Concat("expected an argument of type ", NameOfClass(wanted), ", found ", NameOfClass(argument.type())));
}

double detail::NumberOf(const std::any& argument) {
  if (const std::optional<double> number = AsNumber(argument)) return *number;
  ThrowWrongArgument(argument, typeid(double));
}

std::string detail::TextOf(const std::any& argument) {
  if (const auto* text = std::any_cast<std::string>(&argument)) return *text;
  if (const auto* text = std::any_cast<const char*>(&argument)) return *text;
  if (const auto* text = std::any_cast<std::string_view>(&argument)) return std::string(*text);
  ThrowWrongArgument(argument, typeid(const char*));
}

int64_t detail::EnumOf(const std::any& argument, const EnumInfo& names) {
  // A number is taken as it is, without a check that the enumeration has such a value.
  if (const std::optional<double> number = AsNumber(argument)) return ToInt(*number);
  if (const std::optional<int64_t> value = names.ValueOf(TextOf(argument))) return *value;
  throw std::invalid_argument(Concat(names.name, " has no value \"", TextOf(argument), "\""));
}

void detail::CheckArgumentCount(Args args, size_t wanted) {
  if (args.size() != wanted)
    throw std::invalid_argument(Concat("expected ", wanted, " arguments, found ", args.size()));
}

// Offsets are copied unchanged, so they must already count from the start of the derived class. An
// operation of the base replaces one of the same name that `type` already has, so overriding
// operations must be added after this call.
void detail::Inherit(TypeInfo& type, const TypeInfo& base) {
  type.fields.insert(type.fields.end(), base.fields.begin(), base.fields.end());
  for (const TypeInfo::Operation& call : base.calls) AddOperation(type.calls, call);
  for (const TypeInfo::Operation& receiver : base.receivers) AddOperation(type.receivers, receiver);
}

void detail::AddOperation(std::vector<TypeInfo::Operation>& list, TypeInfo::Operation operation) {
  std::erase_if(list, [&](const TypeInfo::Operation& older) { return older.name == operation.name; });
  list.push_back(std::move(operation));
}

}  // namespace engine
