#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/json.h"
#include "engine/assets/type_info.h"
#include "engine/scene/ordered_map.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Gives access to a value without knowing its C++ type. There is one static object for each type. The
// functions for JSON, table cells, saves and copies switch over its kind.
struct ValueType {
  enum class Kind {
    Bool,
    Integer,   // signed, of `size` bytes
    Unsigned,  // of `size` bytes
    Float,
    Double,
    Text,
    Floats,    // Vec2, Vec3 or Vec4
    Rotation,  // Quat, written as Euler angles
    Color,
    Enum,
    List,      // std::vector
    Optional,  // std::optional, treated as a list of at most one
    Map,       // OrderedMap with a number, text or enumeration as key
    Record,
    Object,     // Ref<SceneObject>
    Component,  // Ref<T>
    Asset,      // std::shared_ptr<T>
    Custom,     // reads itself, see ReadsItself
  };
  using Visit = std::function<void(const void* key, void* value)>;

  Kind kind;
  size_t size;
  void (*assign)(void* to, const void* from) = nullptr;

  const EnumInfo& (*enumInfo)() = nullptr;
  const TypeInfo& (*record)() = nullptr;

  const ValueType* element = nullptr;  // the type of the elements in a list, optional or map
  const ValueType* key = nullptr;
  size_t (*count)(const void* list) = nullptr;
  void (*resize)(void* list, size_t count) = nullptr;  // empties a map, whatever `count` is
  void* (*at)(void* list, size_t index) = nullptr;
  // Reads a key with `readKey`, and returns the address of its value, or null if that fails.
  void* (*insert)(void* map, const std::function<bool(void* key)>& readKey) = nullptr;
  void (*visit)(void* map, const Visit& visit) = nullptr;

  void (*blameOn)(void* ref, const std::string* field) = nullptr;  // only for references
  const std::type_info* target = nullptr;  // for components and assets; the setters refuse other classes
  engine::Component* (*getComponent)(const void* ref) = nullptr;
  bool (*setComponent)(void* ref, engine::Component* component) = nullptr;
  const engine::Asset* (*getAsset)(const void* pointer) = nullptr;
  bool (*setAsset)(void* pointer, std::shared_ptr<engine::Asset> asset) = nullptr;

  bool (*read)(void* value, const Json& json, const JsonPlace& place) = nullptr;
  void (*write)(const void* value, Json& json) = nullptr;  // null if the type has no Write function
};

// A type with a JSON format of its own, defined by `bool Read(const Json&, const JsonPlace&)` and, if it is
// ever saved, `void Write(Json&) const`.
template <class V>
concept ReadsItself =
    requires(V& value, const Json& json, const JsonPlace& place) { value.Read(json, place); };

namespace detail {

template <class V, template <class...> class Of>
inline constexpr bool kIs = false;
template <template <class...> class Of, class... Arguments>
inline constexpr bool kIs<Of<Arguments...>, Of> = true;

template <class V>
constexpr ValueType MakeValueType();

}  // namespace detail

template <class V>
inline constexpr ValueType kValueType = detail::MakeValueType<V>();

namespace detail {

template <class V>
constexpr void DescribeList(ValueType& type) {
  using Element = typename V::value_type;
  type.element = &kValueType<Element>;
  if constexpr (kIs<V, std::optional>) {
    type.kind = ValueType::Kind::Optional;
    type.count = [](const void* list) -> size_t { return static_cast<const V*>(list)->has_value(); };
    type.resize = [](void* list, size_t count) {
      V& optional = *static_cast<V*>(list);
      if (count == 0) optional.reset();
      if (count > 0 && !optional) optional.emplace();
    };
    type.at = [](void* list, size_t) -> void* { return &**static_cast<V*>(list); };
  } else {
    static_assert(!std::same_as<Element, bool>, "a vector<bool> has no elements to point at: take uint8_t");
    type.kind = ValueType::Kind::List;
    type.count = [](const void* list) { return static_cast<const V*>(list)->size(); };
    type.resize = [](void* list, size_t count) { static_cast<V*>(list)->resize(count); };
    type.at = [](void* list, size_t index) -> void* { return &(*static_cast<V*>(list))[index]; };
  }
}

template <class V>
constexpr void DescribeMap(ValueType& type) {
  using Key = typename V::Entry::first_type;
  type.kind = ValueType::Kind::Map;
  type.key = &kValueType<Key>;
  type.element = &kValueType<typename V::Entry::second_type>;
  type.resize = [](void* map, size_t) { static_cast<V*>(map)->clear(); };
  type.insert = [](void* map, const std::function<bool(void*)>& readKey) -> void* {
    Key key{};
    return readKey(&key) ? &(*static_cast<V*>(map))[key] : nullptr;
  };
  type.visit = [](void* map, const ValueType::Visit& visit) {
    for (auto& [key, value] : *static_cast<V*>(map)) visit(&key, &value);
  };
}

template <class T>
constexpr void DescribeComponentRef(ValueType& type, const Ref<T>*) {
  type.kind = ValueType::Kind::Component;
  type.target = &typeid(T);
  type.getComponent = [](const void* ref) -> Component* { return static_cast<const Ref<T>*>(ref)->Get(); };
  type.setComponent = [](void* ref, Component* component) {
    T* wanted = dynamic_cast<T*>(component);
    if (wanted || !component) *static_cast<Ref<T>*>(ref) = wanted;
    return wanted || !component;
  };
}

template <class V>
constexpr void DescribeAssetPointer(ValueType& type) {
  using T = typename V::element_type;
  type.kind = ValueType::Kind::Asset;
  type.target = &typeid(T);
  type.getAsset = [](const void* pointer) -> const Asset* { return static_cast<const V*>(pointer)->get(); };
  type.setAsset = [](void* pointer, std::shared_ptr<Asset> asset) {
    V wanted = AssetAs<std::remove_const_t<T>>(asset);
    if (wanted || !asset) *static_cast<V*>(pointer) = wanted;
    return wanted || !asset;
  };
}

template <class V>
constexpr ValueType MakeValueType() {
  using Kind = ValueType::Kind;
  ValueType type{.kind = Kind::Record, .size = sizeof(V)};
  type.assign = [](void* to, const void* from) { *static_cast<V*>(to) = *static_cast<const V*>(from); };
  if constexpr (kIs<V, Ref>) {
    type.blameOn = [](void* ref, const std::string* field) {
      if (V& empty = *static_cast<V*>(ref); !empty) empty.BlameOn(field);
    };
  }
  if constexpr (ReadsItself<V>) {
    type.kind = Kind::Custom;
    type.read = [](void* value, const Json& json, const JsonPlace& place) -> bool {
      return static_cast<V*>(value)->Read(json, place);
    };
    if constexpr (requires(const V& value, Json& json) { value.Write(json); }) {
      type.write = [](const void* value, Json& json) { static_cast<const V*>(value)->Write(json); };
    }
  } else if constexpr (std::same_as<V, bool>) {
    type.kind = Kind::Bool;
  } else if constexpr (std::integral<V>) {
    type.kind = std::is_signed_v<V> ? Kind::Integer : Kind::Unsigned;
  } else if constexpr (std::floating_point<V>) {
    type.kind = std::same_as<V, float> ? Kind::Float : Kind::Double;
  } else if constexpr (std::same_as<V, std::string>) {
    type.kind = Kind::Text;
  } else if constexpr (std::same_as<V, Vec2> || std::same_as<V, Vec3> || std::same_as<V, Vec4>) {
    type.kind = Kind::Floats;
  } else if constexpr (std::same_as<V, Quat>) {
    type.kind = Kind::Rotation;
  } else if constexpr (std::same_as<V, Color>) {
    type.kind = Kind::Color;
  } else if constexpr (std::is_enum_v<V>) {
    static_assert(DescribedEnum<V>, "list its names with DESCRIBED_ENUM");
    type.kind = Kind::Enum;
    type.enumInfo = []() -> const EnumInfo& { return DescribeEnum(V{}); };
  } else if constexpr (kIs<V, std::vector> || kIs<V, std::optional>) {
    DescribeList<V>(type);
  } else if constexpr (kIs<V, OrderedMap>) {
    DescribeMap<V>(type);
  } else if constexpr (std::same_as<V, Ref<SceneObject>>) {
    type.kind = Kind::Object;
  } else if constexpr (kIs<V, Ref>) {
    DescribeComponentRef(type, static_cast<const V*>(nullptr));
  } else if constexpr (kIs<V, std::shared_ptr>) {
    DescribeAssetPointer<V>(type);
  } else {
    static_assert(HasDescription<V>, "a record needs `static void Describe(Type<V>&)`");
    type.record = &TypeOf<V>;
  }
  return type;
}

}  // namespace detail

// These report each invalid part with its place in the file, leave that part unchanged, and return false. A
// record keeps the fields that the JSON doesn't name; a list or map is replaced.
bool ReadValue(const ValueType& type, void* value, const Json& json, const JsonPlace& place);
bool ReadRecord(const TypeInfo& type, void* record, const Json& json, const JsonPlace& place,
                std::initializer_list<std::string_view> otherKeys = {});
// Reads the text of a table's cell.
bool ReadText(const ValueType& type, void* value, std::string_view text, const JsonPlace& place);
void WriteValue(const ValueType& type, const void* value, Json& json);

template <class V>
bool Read(V& value, const Json& json, const JsonPlace& place) {
  return ReadValue(kValueType<V>, &value, json, place);
}

// Reads the member `key` of a JSON object. False if it is missing or invalid.
template <class V>
bool ReadMember(V& value, const Json& object, std::string_view key, const JsonPlace& place) {
  const Json* member = FindMember(object, key);
  return member && Read(value, *member, place.Field(key));
}

std::string WriteJsonText(const ValueType& type, const void* value);
bool ReadJsonText(const ValueType& type, void* value, std::string_view text, const JsonPlace& place);

template <class V>
std::string ToJsonText(const V& value) {
  return WriteJsonText(kValueType<V>, &value);
}
template <class V>
bool FromJsonText(V& value, std::string_view text, const JsonPlace& place) {
  return ReadJsonText(kValueType<V>, &value, text, place);
}

// Finds a record's field by a name put together at run time, such as "gift_2_num". Null if no field has this
// name and type.
template <class V, class T>
const V* FieldByName(const T& record, std::string_view name) {
  const TypeInfo::Field* field = TypeOf<T>().FindField(name);
  return field && field->type == &kValueType<V> ? static_cast<const V*>(field->In(&record)) : nullptr;
}

}  // namespace engine
