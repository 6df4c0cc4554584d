#pragma once

#include <nlohmann/json_fwd.hpp>

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/scene/maths.h"

namespace engine {

class SceneObject;

// Members keep their order. A .cpp that accesses them includes <nlohmann/json.hpp>.
using Json = nlohmann::ordered_json;

// Where a value is in a file, for errors such as "a.prefab, node 门/把手, field Door.hinge: expected a node's
// path, ...".
struct JsonPlace {
  std::string file;
  std::string node;
  std::string field;
  SceneObject* root = nullptr;     // root object of the file: references are paths from here
  bool skipUnknown = false;        // accept members that a record doesn't have, as in saves
  std::string* problem = nullptr;  // if set, the first error goes here instead of into the log

  JsonPlace Node(std::string_view name) const;
  JsonPlace Field(std::string_view name) const;
  JsonPlace Element(size_t index) const;
  std::string Text() const;
  JsonPlace ToKeep() const;  // a copy without the pointers, for errors that are found later

  // Both return false, so that callers can write `return place.Fail(...)`.
  bool Fail(std::string_view what) const;
  bool Expected(std::string_view what, const Json& found) const;
};

// Allows comments and a leading byte-order mark. Null, with an error in the log, if the JSON is invalid.
std::shared_ptr<const Json> ParseJson(std::string_view text, const JsonPlace& place);

std::string TextOf(const Json& json);  // on one line; broken UTF-8 is replaced

// Null if the key is missing, or `object` isn't a JSON object.
const Json* FindMember(const Json& object, std::string_view key);

void ReportUnknownKeys(const Json& object, std::span<const std::string_view> known, const JsonPlace& place);

// "#RRGGBB", "#RRGGBBAA" or a name that the palette knows.
std::optional<Color> ParseColour(std::string_view text);
void SetPalette(std::function<std::optional<Color>(std::string_view name)> palette);

}  // namespace engine
