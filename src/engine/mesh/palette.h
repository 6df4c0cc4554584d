#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/json.h"

namespace engine {

// A colour of models/palette.json. ParseColour knows these names too.
std::optional<Color> PaletteColour(std::string_view name);

// A colour as written in a model file: a name, a hex value, or a mixture: [first, second, share of the
// second]. Nodes that use the model can give the names other colours.
struct Paint {
  std::string first{}, second{};
  float share = 0;

  bool Read(const Json& json, const JsonPlace& place);
};

// The `colours` of a node: colours by name, or the name of a set in models/styles.json. Reading a second time
// changes only the colours that are given.
class ColourSet {
 public:
  const Paint* Find(std::string_view name) const;
  bool Read(const Json& json, const JsonPlace& place);

 private:
  void Set(const std::string& name, const Paint& paint);

  std::vector<std::pair<std::string, Paint>> paints_;
};

}  // namespace engine
