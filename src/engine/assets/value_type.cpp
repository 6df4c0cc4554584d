/*
 * Converts values between memory and JSON by means of a ValueType, which gives the kind, the size
 * and the access functions of a type known only at run time. ReadValue and WriteValue switch on
 * the kind and recurse into the parts of lists, optionals, maps and records. ReadRecord matches
 * JSON members with fields, and ReadText turns plain text such as 5,10 into values by way of
 * ReadValue. A value that doesn't fit is reported at its JsonPlace and makes the result false,
 * while the rest of its list, map or record is still read.
 */
#include "engine/assets/value_type.h"

#include <nlohmann/json.hpp>

#include <cfloat>
#include <charconv>
#include <cmath>
#include <cstring>
#include <unordered_set>

#include "engine/assets/assets.h"
#include "engine/assets/numbers.h"
#include "engine/debug/log.h"

namespace engine {
namespace {

using Kind = ValueType::Kind;

// The cast is unchecked, so V must be the type that the ValueType's kind stands for.
template <class V>
V& At(void* value) {
  return *static_cast<V*>(value);
}
template <class V>
const V& At(const void* value) {
  return *static_cast<const V*>(value);
}

// Stores a whole number of any width. Needs a little-endian processor.
void StoreBits(const ValueType& type, void* value, uint64_t bits) { std::memcpy(value, &bits, type.size); }

uint64_t LoadUnsigned(const ValueType& type, const void* value) {
  // Starts at zero because a narrow type fills just the lowest bytes.
  uint64_t bits = 0;
  std::memcpy(&bits, value, type.size);
  return bits;
}

int64_t LoadSigned(const ValueType& type, const void* value) {
  // Moves the sign bit to the top and back down, which copies it into the spare bits. For a
  // one-byte -1, 0xFF is shifted left by 56, and the signed shift right gives -1 again. The size
  // must be from 1 to 8 bytes.
  const size_t spare = 64 - 8 * type.size;
  return static_cast<int64_t>(LoadUnsigned(type, value) << spare) >> spare;
}

bool ReadWhole(const ValueType& type, void* value, const Json& json, const JsonPlace& place) {
  const bool isSigned = type.kind == Kind::Integer;
  // For one signed byte the shift is 64 - 8 + 1 = 57, which leaves 127, and the smallest value is
  // -128. For one unsigned byte the shift is 56, which leaves 255. Subtracting 1 last keeps the
  // 64-bit minimum from overflowing.
  const uint64_t largest = UINT64_MAX >> (64 - 8 * type.size + isSigned);
  const int64_t smallest = isSigned ? -static_cast<int64_t>(largest) - 1 : 0;
  const bool isNegative = json.is_number_integer() && !json.is_number_unsigned() && json.get<int64_t>() < 0;
  if (!json.is_number_integer()) return place.Expected("a whole number", json);
  // Negative numbers are compared as signed and all others as unsigned, so a number above the
  // largest int64_t isn't mistaken for a negative one.
  if (isNegative ? json.get<int64_t>() < smallest : json.get<uint64_t>() > largest) {
    return place.Expected(Concat("a whole number from ", smallest, " to ", largest), json);
  }
  // A negative number wraps to its two's complement, whose low bytes are what StoreBits copies: -2
  // in one byte becomes 0xFE.
  StoreBits(type, value, json.get<uint64_t>());
  return true;
}

// The limit is checked on the double, because a number such as 1e39 doesn't fit in a float.
bool IsFloat(const Json& json) { return json.is_number() && std::abs(json.get<double>()) <= FLT_MAX; }

// Accepts as many numbers as `numbers` has, or a single one for all of them.
bool ReadFloats(std::span<float> numbers, const Json& json, const JsonPlace& place) {
  const bool isList =
      json.is_array() && json.size() == numbers.size() && std::all_of(json.begin(), json.end(), IsFloat);
  // Nothing is written until the whole input fits. For three numbers, 2 gives 2, 2, 2, while the
  // list [1, 2] is refused.
  if (!isList && !IsFloat(json))
    return place.Expected(Concat("a list of ", numbers.size(), " numbers"), json);
  for (size_t i = 0; i < numbers.size(); ++i) numbers[i] = (isList ? json[i] : json).get<float>();
  return true;
}

bool ReadColour(Color& color, const Json& json, const JsonPlace& place) {
  if (json.is_string()) {
    const std::optional<Color> named = ParseColour(json.get_ref<const std::string&>());
    if (named) color = *named;
    return named || place.Expected("#RRGGBB or a name of the palette", json);
  }
  if (!json.is_array() || json.size() < 3 || json.size() > 4) return place.Expected("a colour", json);
  // The first element decides between channels and a mix. Each of the two colours is read by this
  // same function, so it can be a name, a list of channels or another mix. `color` changes only
  // once all parts have been read.
  if (!json[0].is_number()) {  // a mix of two colours: [a, b, share of b]
    Color a, b;
    float share = 0;
    if (!ReadColour(a, json[0], place) || !ReadColour(b, json[1], place) || !Read(share, json[2], place))
      return false;
    color = Lerp(a, b, share);
    return true;
  }
  // Alpha starts at 1, so [1, 0, 0] is opaque. The span has the length of the list, so that
  // ReadFloats accepts three channels as well as four.
  float channels[] = {1, 1, 1, 1};
  if (!ReadFloats(std::span(channels, json.size()), json, place)) return false;
  color = {channels[0], channels[1], channels[2], channels[3]};
  return true;
}

bool ReadEnum(const ValueType& type, void* value, const Json& json, const JsonPlace& place) {
  const EnumInfo& info = type.enumInfo();
  std::optional<int64_t> number;
  if (json.is_string()) number = info.ValueOf(json.get_ref<const std::string&>());
  // A whole number is stored even if no entry has it. Text goes through ValueOf, so it can be a
  // name or a decimal number.
  if (json.is_number_integer()) number = json.get<int64_t>();
  if (number) {
    StoreBits(type, value, static_cast<uint64_t>(*number));
    return true;
  }
  std::string names;
  for (const EnumInfo::Entry& entry : info.entries) names += Concat(names.empty() ? "" : ", ", entry.name);
  return place.Expected("one of " + names, json);
}

bool ReadList(const ValueType& type, void* list, const Json& json, const JsonPlace& place) {
  if (!json.is_array()) return place.Expected("a list", json);
  type.resize(list, 0);  // so that no element keeps fields of an old one
  type.resize(list, json.size());
  // A bad element doesn't end the loop, so each one is reported. It stays in the list, which keeps
  // the length it has in the file.
  bool fits = true;
  for (size_t i = 0; i < json.size(); ++i)
    fits &= ReadValue(*type.element, type.at(list, i), json[i], place.Element(i));
  return fits;
}

bool ReadOptional(const ValueType& type, void* optional, const Json& json, const JsonPlace& place) {
  const size_t before = type.count(optional);
  // null empties the optional; anything else needs a value in place to read into. If that read
  // fails, an optional that was empty before becomes empty again.
  type.resize(optional, !json.is_null());
  if (json.is_null() || ReadValue(*type.element, type.at(optional, 0), json, place)) return true;
  type.resize(optional, before);
  return false;
}

bool ReadMap(const ValueType& type, void* map, const Json& json, const JsonPlace& place) {
  if (!json.is_object()) return place.Expected("a map", json);
  type.resize(map, 0);
  bool fits = true;
  for (const auto& [key, entry] : json.get_ref<const Json::object_t&>()) {
    const JsonPlace inner = place.Field(key);
    // JSON keys are always text, so the key goes through ReadText, which turns "3" into the number
    // 3 for a map with whole numbers as keys. An entry whose key can't be read is left out.
    void* value = type.insert(map, [&](void* read) { return ReadText(*type.key, read, key, inner); });
    fits &= value && ReadValue(*type.element, value, entry, inner);
  }
  return fits;
}

SceneObject* FindNode(std::string_view path, const JsonPlace& place) {
  // An empty path means the root itself. Without a root, each path gives null.
  return path.empty() || !place.root ? place.root : place.root->FindChild(path);
}

bool ReadObjectRef(Ref<SceneObject>& ref, const Json& json, const JsonPlace& place) {
  SceneObject* node = json.is_string() ? FindNode(json.get_ref<const std::string&>(), place) : nullptr;
  // null clears the reference, while a path that leads nowhere is reported and leaves the
  // reference as it was.
  if (!node && !json.is_null()) return place.Expected("the path of a node of this file", json);
  ref = node;
  return true;
}

bool ReadComponentRef(const ValueType& type, void* ref, const Json& json, const JsonPlace& place) {
  if (json.is_null()) return type.setComponent(ref, nullptr);
  const std::string text = json.is_string() ? json.get<std::string>() : "";
  // "arm/hand:Light" means the Light on the node "arm/hand", and ":Light" the one on the root.
  // Without a colon, the whole text is the path and any component that fits will do.
  const size_t colon = text.rfind(':');
  const std::string typeName = colon == std::string::npos ? "" : text.substr(colon + 1);
  const std::string targetName = NameOfClass(*type.target);
  if (const SceneObject* node = json.is_string() ? FindNode(text.substr(0, colon), place) : nullptr) {
    for (Component* component : node->Components()) {
      const bool isNamed =
          typeName.empty() || typeName == targetName || typeName == NameOfClass(component->Class().id);
      // setComponent returns false for a component that the reference can't hold, and the search
      // goes on. The name of the target class therefore also finds a component of a derived class,
      // and the first that fits is taken.
      if (isNamed && type.setComponent(ref, component)) return true;
    }
  }
  return place.Expected("the path of a node with a " + targetName, json);
}

bool ReadAssetPointer(const ValueType& type, void* pointer, const Json& json, const JsonPlace& place) {
  if (json.is_null()) return type.setAsset(pointer, nullptr);
  const std::shared_ptr<Asset> asset =
      json.is_string() ? detail::LoadReferenced(json.get_ref<const std::string&>()) : nullptr;
  // An asset of the wrong type is refused by setAsset and gets the same message as one that
  // couldn't be loaded.
  return (asset && type.setAsset(pointer, asset)) ||
         place.Expected("the address of a " + NameOfClass(*type.target), json);
}

// The double that prints with as few digits as the float: 0.1, not 0.10000000149.
double Shortest(float number) {
  char digits[32];
  // to_chars writes the fewest digits that read back as the same float, and these are then read as
  // a double.
  return ParseNumber<double>({digits, std::to_chars(digits, std::end(digits), number).ptr}).value_or(number);
}

void WriteFloats(std::span<const float> numbers, Json& json) {
  json = Json::array();
  for (float number : numbers) json.push_back(Shortest(number));
}

void WriteRecord(const TypeInfo& type, const void* record, Json& json) {
  json = Json::object();
  for (const TypeInfo::Field& field : type.fields)
    WriteValue(*field.type, field.In(record), json[std::string(field.name)]);
}

// If the file leaves a reference empty, stores the field's name in it, so that later errors can name the
// field.
void NameLeftOut(const TypeInfo& type, void* record, const Json& json, const JsonPlace& place) {
  // An unordered_set leaves its elements where they are when it grows, so the stored pointers stay
  // valid. Reading the same place again reuses its text.
  static std::unordered_set<std::string> places;  // never cleared: the references point to these texts
  for (const TypeInfo::Field& field : type.fields) {
    // A record that the file does give is skipped here, because ReadRecord calls this function for
    // it separately.
    if (FindMember(json, field.name)) continue;
    if (field.type->blameOn)
      field.type->blameOn(field.In(record), &*places.insert(place.Field(field.name).Text()).first);
    // The whole record is missing, so an empty object stands in for it and the references inside
    // are named as well.
    if (field.type->kind == Kind::Record)
      NameLeftOut(field.type->record(), field.In(record), Json::object(), place.Field(field.name));
  }
}

std::string_view Trim(std::string_view text) {
  // In a text of blanks alone, find_first_not_of gives npos, which min turns into the size. The
  // text is then empty, and npos + 1 = 0 keeps it so below.
  text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
  return text.substr(0, text.find_last_not_of(" \t") + 1);
}

}  // namespace

bool ReadValue(const ValueType& type, void* value, const Json& json, const JsonPlace& place) {
  switch (type.kind) {
    case Kind::Bool:
      if (!json.is_boolean()) return place.Expected("true or false", json);
      At<bool>(value) = json.get<bool>();
      return true;
    case Kind::Integer:
    case Kind::Unsigned:
      return ReadWhole(type, value, json, place);
    case Kind::Float:
      if (!IsFloat(json)) return place.Expected("a number", json);
      At<float>(value) = json.get<float>();
      return true;
    case Kind::Double:
      if (!json.is_number()) return place.Expected("a number", json);
      At<double>(value) = json.get<double>();
      return true;
    case Kind::Text:
      if (!json.is_string()) return place.Expected("a text", json);
      At<std::string>(value) = json.get_ref<const std::string&>();
      return true;
    case Kind::Floats:
      // The size gives the count: 12 bytes are 3 numbers. A type of this kind must therefore
      // consist of floats and nothing else.
      return ReadFloats({static_cast<float*>(value), type.size / sizeof(float)}, json, place);
    case Kind::Rotation: {
      // Files have rotations as angles in degrees. The quaternion changes only if the angles could
      // be read.
      Vec3 degrees{};
      if (!Read(degrees, json, place)) return false;
      At<Quat>(value) = Euler(degrees);
      return true;
    }
    case Kind::Color:
      return ReadColour(At<Color>(value), json, place);
    case Kind::Enum:
      return ReadEnum(type, value, json, place);
    case Kind::List:
      return ReadList(type, value, json, place);
    case Kind::Optional:
      return ReadOptional(type, value, json, place);
    case Kind::Map:
      return ReadMap(type, value, json, place);
    case Kind::Record:
      return ReadRecord(type.record(), value, json, place);
    case Kind::Object:
      return ReadObjectRef(At<Ref<SceneObject>>(value), json, place);
    case Kind::Component:
      return ReadComponentRef(type, value, json, place);
    case Kind::Asset:
      return ReadAssetPointer(type, value, json, place);
    case Kind::Custom:
      return type.read(value, json, place);
  }
}

bool ReadRecord(const TypeInfo& type, void* record, const Json& json, const JsonPlace& place,
                std::initializer_list<std::string_view> otherKeys) {
  if (!json.is_object()) return place.Expected("the fields of a " + type.name, json);
  bool fits = true;
  // Goes through the members of the JSON, not the fields, so a field that isn't mentioned keeps
  // its value. `otherKeys` are those that the caller reads itself.
  for (const auto& [key, member] : json.get_ref<const Json::object_t&>()) {
    if (std::ranges::find(otherKeys, key) != otherKeys.end()) continue;
    if (const TypeInfo::Field* field = type.FindField(key)) {
      fits &= ReadValue(*field->type, field->In(record), member, place.Field(key));
    } else if (!place.skipUnknown) {
      place.Field(key).Fail(type.name + " has no such field");
      fits = false;
    }
  }
  // A root is set when the record belongs to a tree of nodes, as in ReadTemplate.
  if (place.root) NameLeftOut(type, record, json, place);
  return fits;
}

bool ReadText(const ValueType& type, void* value, std::string_view text, const JsonPlace& place) {
  // Text is stored as it is, with its blanks, so this comes before Trim.
  if (type.kind == Kind::Text) {
    At<std::string>(value) = text;
    return true;
  }
  text = Trim(text);
  if (type.kind == Kind::Bool) {
    const bool yes = text == "1" || text == "true" || text == "True" || text == "TRUE";
    const bool no = text == "0" || text == "false" || text == "False" || text == "FALSE";
    // Text that is neither yes nor no is passed on as text, so that ReadValue reports it.
    return ReadValue(type, value, yes || no ? Json(yes) : Json(text), place);
  }
  if ((type.kind == Kind::List || type.kind == Kind::Floats) && !text.starts_with('[')) {
    // "1,2,3" becomes "[1,2,3]" and, now that it starts with a bracket, is parsed as JSON further
    // down.
    if (type.kind == Kind::Floats) return ReadText(type, value, Concat("[", text, "]"), place);
    // The count is one more than the commas: "5,10" has 2 elements, and an empty text has none.
    // Each comma separates, so elements that contain commas need the JSON form.
    type.resize(value, text.empty() ? 0 : std::ranges::count(text, ',') + 1);
    bool fits = true;
    for (size_t i = 0; i < type.count(value); ++i) {
      const std::string_view piece = text.substr(0, text.find(','));
      fits &= ReadText(*type.element, type.at(value, i), Trim(piece), place);
      // Cuts off the piece and its comma: "5,10" leaves "10". The last piece has no comma, so min
      // keeps the cut within the text.
      text.remove_prefix(std::min(piece.size() + 1, text.size()));
    }
    return fits;
  }
  // Text that isn't JSON is a name or an address. If it is neither, ReadValue says what it expected.
  const Json json = Json::parse(text, nullptr, /*allow_exceptions=*/false);
  // Walk isn't JSON and goes on as the text "Walk", while 12 goes on as a number.
  return ReadValue(type, value, json.is_discarded() ? Json(text) : json, place);
}

void WriteValue(const ValueType& type, const void* value, Json& json) {
  void* reachable = const_cast<void*>(value);  // `at` and `visit` need a pointer that isn't const
  switch (type.kind) {
    case Kind::Bool:
      json = At<bool>(value);
      break;
    case Kind::Integer:
      json = LoadSigned(type, value);
      break;
    case Kind::Unsigned:
      json = LoadUnsigned(type, value);
      break;
    case Kind::Float:
      json = Shortest(At<float>(value));
      break;
    case Kind::Double:
      json = At<double>(value);
      break;
    case Kind::Text:
      json = At<std::string>(value);
      break;
    case Kind::Floats:
    case Kind::Color:
      // A Color is written as a list of its channels, which ReadColour accepts, even if the file
      // had a name or a mix.
      WriteFloats({static_cast<const float*>(value), type.size / sizeof(float)}, json);
      break;
    case Kind::Rotation: {
      const Vec3 degrees = ToEuler(At<Quat>(value));
      WriteValue(kValueType<Vec3>, &degrees, json);
      break;
    }
    case Kind::Enum:
      json = type.enumInfo().NameOf(LoadSigned(type, value));
      break;
    case Kind::List:
      json = Json::array();
      for (size_t i = 0; i < type.count(value); ++i)
        WriteValue(*type.element, type.at(reachable, i), json.emplace_back());
      break;
    case Kind::Optional:
      json = nullptr;
      if (type.count(value) > 0) WriteValue(*type.element, type.at(reachable, 0), json);
      break;
    case Kind::Map:
      json = Json::object();
      type.visit(reachable, [&](const void* key, void* entry) {
        Json name;
        WriteValue(*type.key, key, name);
        // JSON needs text as a key, so any other key is written as its JSON text: 3 becomes "3",
        // which ReadMap turns back into a number.
        WriteValue(*type.element, entry, json[name.is_string() ? name.get<std::string>() : name.dump()]);
      });
      break;
    case Kind::Record:
      WriteRecord(type.record(), value, json);
      break;
    case Kind::Asset:
      // An asset is written as its address, from which ReadAssetPointer can load it again. An
      // empty pointer becomes null.
      json = type.getAsset(value) ? Json(type.getAsset(value)->address) : Json();
      break;
    case Kind::Object:
    case Kind::Component:
    case Kind::Custom:
      json = nullptr;  // a reference means nothing outside its scene
      // A type with its own `write` replaces the null.
      if (type.write) type.write(value, json);
      break;
  }
}

std::string WriteJsonText(const ValueType& type, const void* value) {
  Json json;
  WriteValue(type, value, json);
  return TextOf(json);
}

bool ReadJsonText(const ValueType& type, void* value, std::string_view text, const JsonPlace& place) {
  const std::shared_ptr<const Json> json = ParseJson(text, place);
  // Unlike in ReadText, text that isn't JSON isn't taken as a name here. ParseJson then gives null
  // and the value stays as it was.
  return json && ReadValue(type, value, *json, place);
}

}  // namespace engine
