#pragma once

#include <bit>
#include <tuple>

#include "engine/assets/value_type.h"

// Write this in the .cpp of a class that content, saves, tables or the message buses refer to:
//
//   void Door::Describe(Type<Door>& type) {
//     type.Extends<Furniture>();
//     type.Fields<&Door::hinge, &Door::width>();  // named after the members, without a trailing underscore
//     type.Field("lock", &Door::bolt);            // if files use another name for it
//     type.Calls<&Door::Open>();
//   }
//   DESCRIBED(Door);
//
// Components and assets that content names also get a row in a table of types. A component with nothing to
// describe needs only DESCRIBED and the row.
namespace engine {

namespace detail {

double NumberOf(const std::any& argument);  // these three throw if `argument` has another type
std::string TextOf(const std::any& argument);
int64_t EnumOf(const std::any& argument, const EnumInfo& names);
[[noreturn]] void ThrowWrongArgument(const std::any& argument, const std::type_info& wanted);
void CheckArgumentCount(Args args, size_t wanted);
void Inherit(TypeInfo& type, const TypeInfo& base);
void AddOperation(std::vector<TypeInfo::Operation>& list, TypeInfo::Operation operation);

template <class V>
V ArgumentAs(const std::any& argument) {
  if (const V* exact = std::any_cast<V>(&argument)) return *exact;
  if constexpr (std::is_arithmetic_v<V>) {
    return static_cast<V>(NumberOf(argument));
  } else if constexpr (std::same_as<V, std::string>) {
    return TextOf(argument);
  } else if constexpr (DescribedEnum<V>) {
    return static_cast<V>(EnumOf(argument, DescribeEnum(V{})));
  } else {
    ThrowWrongArgument(argument, typeid(V));
  }
}

// The name of a member, without the trailing underscore of a private one.
template <auto Member>
consteval std::string_view NameOfMember() {
  std::string_view name = __PRETTY_FUNCTION__;  // "... [Member = &Door::hinge_]"
  name.remove_prefix(name.rfind(':') + 1);
  name.remove_suffix(1);
  if (name.ends_with('_')) name.remove_suffix(1);
  return name;
}
struct Probe {
  int 门_;
};
static_assert(NameOfMember<&Probe::门_>() == "门");

template <class P>  // stores an argument until the call: a std::string for a string_view, else a P
using Held =
    std::conditional_t<std::same_as<std::decay_t<P>, std::string_view>, std::string, std::decay_t<P>>;

}  // namespace detail

template <class T>
class Type {
 public:
  explicit Type(TypeInfo& info) : info_(info) {}

  // Inherits the fields, calls and receivers of `Base`, which must be the first base class.
  template <class Base>
    requires std::derived_from<T, Base>
  void Extends() {
    detail::Inherit(info_, TypeOf<Base>());
  }

  // Accepts bool, numbers, std::string, Vec2/3/4, Quat, Color, enumerations, described records, types with a
  // Read function (see ReadsItself), Ref to an object or component of the same file, std::shared_ptr to an
  // asset; and std::vector, std::optional, OrderedMap of these.
  template <class V, class Owner>
    requires std::derived_from<T, Owner>
  void Field(std::string_view name, V Owner::* member) {
    V T::* own = member;
    info_.fields.push_back({name, std::bit_cast<std::ptrdiff_t>(own), &kValueType<V>});
  }

  template <auto... Members>
  void Fields() {
    (Field(detail::NameOfMember<Members>(), Members), ...);
  }

  // Lets clip events, view files and host messages call the method by this name. If it returns a Routine,
  // that is started.
  template <class Owner, class Result, class... Parameters>
  void Call(std::string_view name, Result (Owner::*method)(Parameters...)) {
    detail::AddOperation(info_.calls, Bind(name, method));
  }

  template <auto... Methods>
  void Calls() {
    (Call(detail::NameOfMember<Methods>(), Methods), ...);
  }

  // Lets EventSystem call the method for events with this descriptor.
  template <class Owner, class Result, class... Parameters>
  void Receives(std::string_view descriptor, Result (Owner::*method)(Parameters...)) {
    detail::AddOperation(info_.receivers, Bind(descriptor, method));
  }

  template <auto... Methods>
  void Receives() {
    (Receives(detail::NameOfMember<Methods>(), Methods), ...);
  }

  // Make the game's component launcher create the component: with LaunchIn each time `scene` is loaded, with
  // LaunchAlways once at the start.
  void LaunchIn(std::string_view scene) { info_.launchScenes.push_back(scene); }
  void LaunchAlways() { info_.launchAlways = true; }

 private:
  template <class Owner, class Result, class... Parameters>
  static TypeInfo::Operation Bind(std::string_view name, Result (Owner::*method)(Parameters...)) {
    return {name, [method](void* object, Args args) {
              detail::CheckArgumentCount(args, sizeof...(Parameters));
              T* self = static_cast<T*>(object);
              [[maybe_unused]] size_t next = 0;
              // The braces convert the arguments in order; parentheses might not.
              std::tuple<T*, detail::Held<Parameters>...> values{
                  self, detail::ArgumentAs<detail::Held<Parameters>>(args[next++])...};
              if constexpr (std::same_as<Result, Routine>) {
                self->StartRoutine(std::apply(method, values));
              } else {
                static_cast<void>(std::apply(method, values));
              }
            }};
  }

  TypeInfo& info_;
};

template <class T>
const TypeInfo& TypeOf() {
  static const TypeInfo described = [] {
    TypeInfo info{.name = NameOfClass(typeid(T)), .id = &typeid(T)};
    if constexpr (std::derived_from<T, Component>) info.componentClass = &kClassOf<T>;
    if constexpr (std::derived_from<T, Asset> && std::default_initializable<T>) {
      info.createAsset = []() -> std::shared_ptr<Asset> { return std::make_shared<T>(); };
    }
    if constexpr (HasDescription<T>) {
      Type<T> type(info);
      if constexpr (std::same_as<DescribedAs<T>, T>) {
        T::Describe(type);
      } else {
        type.template Extends<DescribedAs<T>>();
      }
    }
    return info;
  }();
  return described;
}

}  // namespace engine

// Use this outside any namespace, or in `engine`.
#define DESCRIBED(T) template auto ::engine::TypeOf<T>()->const ::engine::TypeInfo&
