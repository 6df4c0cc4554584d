/*
 * Saves what it can of JSON that may not fit a type as a whole. SalvagePiece tries a value whole,
 * then in parts through the functions for lists, floats, maps and records, which call it again for
 * each part, and finally turns to the older value from the same place. `scratch` is working memory
 * for these trial reads; the result is the JSON that is returned.
 */
#include "engine/storage/salvage.h"

#include <nlohmann/json.hpp>

namespace engine {
namespace {

using Kind = ValueType::Kind;
using Piece = std::optional<Json>;

Piece SalvagePiece(const ValueType& type, void* scratch, const Json& json, const Json* older);

bool Fits(const ValueType& type, void* scratch, const Json& json) {
  std::string unheard;
  return ReadValue(type, scratch, json, {.skipUnknown = true, .problem = &unheard});
}

bool TextFits(const ValueType& type, void* scratch, std::string_view text) {
  std::string unheard;
  return ReadText(type, scratch, text, {.problem = &unheard});
}

Json Written(const ValueType& type, const void* value) {
  Json json;
  WriteValue(type, value, json);
  return json;
}

const Json* MemberOf(const Json* object, std::string_view key) {
  return object ? FindMember(*object, key) : nullptr;
}

// The corresponding entry of an older list. Null if the lengths differ, because entries may have moved.
const Json* EntryOf(const Json* older, const Json& list, size_t index) {
  return older && older->is_array() && older->size() == list.size() ? &(*older)[index] : nullptr;
}

// Entries that can't be saved are left out, except enums. The integers [1, {}, 3] become [1, 3]
// or, with an older list [7, 8, 9], [1, 8, 3].
Json SalvageList(const ValueType& type, void* list, const Json& json, const Json* older) {
  Json valid = Json::array();
  for (size_t i = 0; i < json.size(); ++i) {
    type.resize(list, 0);  // so that no fields of the previous entry are left
    type.resize(list, 1);
    void* entry = type.at(list, 0);
    if (Piece piece = SalvagePiece(*type.element, entry, json[i], EntryOf(older, json, i))) {
      valid.push_back(std::move(*piece));
    } else if (type.element->kind == Kind::Enum) {
      valid.push_back(Written(*type.element, entry));  // a default, so that later entries keep their index
    }
  }
  return valid;
}

// Keeps the number of entries, which the caller has checked against the type, by putting 0 for
// what can't be saved: without an older list, [1, "x", 3] becomes [1, 0, 3].
Json SalvageFloats(const Json& json, const Json* older) {
  Json valid = Json::array();
  for (size_t i = 0; i < json.size(); ++i) {
    float number = 0;
    valid.push_back(SalvagePiece(kValueType<float>, &number, json[i], EntryOf(older, json, i)).value_or(0));
  }
  return valid;
}

Json SalvageMap(const ValueType& type, void* map, const Json& json, const Json* older) {
  Json valid = Json::object();
  for (const auto& [key, entry] : json.get_ref<const Json::object_t&>()) {
    void* value = type.insert(map, [&](void* read) { return TextFits(*type.key, read, key); });
    // An entry whose key can't be read is dropped, even if the older map has it.
    if (!value) continue;
    if (Piece piece = SalvagePiece(*type.element, value, entry, MemberOf(older, key)))
      valid[key] = std::move(*piece);
  }
  return valid;
}

// Visits only the members of `json`, so the older record can replace bad values but not bring back
// missing ones. If `a` is an integer, {"a": "x"} with the older {"a": 5, "b": 7} becomes {"a": 5}.
Json SalvageRecord(const TypeInfo& type, void* record, const Json& json, const Json* older) {
  Json valid = Json::object();
  for (const auto& [key, member] : json.get_ref<const Json::object_t&>()) {
    const TypeInfo::Field* field = type.FindField(key);
    if (!field) continue;
    if (Piece piece = SalvagePiece(*field->type, field->In(record), member, MemberOf(older, key)))
      valid[key] = std::move(*piece);
  }
  return valid;
}

Piece SalvagePiece(const ValueType& type, void* scratch, const Json& json, const Json* older) {
  if (Fits(type, scratch, json)) return Piece(std::in_place, json);
  switch (type.kind) {
    case Kind::List:
      if (json.is_array()) return Piece(SalvageList(type, scratch, json, older));
      break;
    case Kind::Floats:
      if (json.is_array() && json.size() == type.size / sizeof(float))
        return Piece(SalvageFloats(json, older));
      break;
    case Kind::Map:
      if (json.is_object()) return Piece(SalvageMap(type, scratch, json, older));
      break;
    case Kind::Record:
      if (json.is_object()) return Piece(SalvageRecord(type.record(), scratch, json, older));
      break;
    case Kind::Optional:
      type.resize(scratch, 1);
      // Passes `older` on, so the call for the element also does the falling back.
      return SalvagePiece(*type.element, type.at(scratch, 0), json, older);
    case Kind::Bool:
    case Kind::Integer:
    case Kind::Unsigned:
    case Kind::Float:
    case Kind::Double:
      // Accepts a value in quotes, such as "13".
      if (json.is_string() && TextFits(type, scratch, json.get_ref<const std::string&>()))
        return Piece(Written(type, scratch));
      break;
    default:
      break;
  }
  // A list, map or record of the right JSON kind has returned by now, even if nothing in it was
  // saved. The older value may itself fit only in parts, so it goes through the same steps, with
  // no older value of its own, which ends the recursion.
  return older ? SalvagePiece(type, scratch, *older, nullptr) : std::nullopt;
}

}  // namespace

// `scratch` must point to a value of `type`; don't rely on what it holds afterwards. Returns null
// if neither `json` nor `older` yields anything.
std::shared_ptr<const Json> Salvage(const ValueType& type, void* scratch, const Json& json,
                                    const Json* older) {
  Piece piece = SalvagePiece(type, scratch, json, older);
  return piece ? std::make_shared<const Json>(std::move(*piece)) : nullptr;
}

}  // namespace engine
