/*
 * Holds the named colours and colour sets of the content files, and reads the paints that models
 * are written with. Palette and Styles load their file when constructed; PaletteColour looks up a
 * single colour, and ColourSet::Read merges a style or an object of paints into the colours it
 * already has. Names are checked with ParseColour while reading, so a mistake is reported where it
 * is written.
 */
#include "engine/mesh/palette.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <map>

#include "engine/assets/content.h"
#include "engine/debug/log.h"
#include "engine/scene/ordered_map.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {
constexpr std::string_view kPaletteFile = "models/palette.json";
constexpr std::string_view kStylesFile = "models/styles.json";

// Never returns null: a file that is absent or can't be read counts as an empty object, so callers
// can loop over the result.
std::shared_ptr<const Json> ReadIfThere(std::string_view address) {
  std::shared_ptr<const Json> json = HasAddress(address) ? ReadContentJson(address) : nullptr;
  return json ? json : std::make_shared<const Json>(Json::object());
}

// The colours of palette.json. The file sorts them into groups, but only for people who read it.
struct Palette {
  Palette() {
    const std::shared_ptr<const Json> groups = ReadIfThere(kPaletteFile);
    for (const Json& group : *groups)
      for (const auto& [name, value] : group.items()) {
        // ParseColour also looks names up in the palette, which is still being made here, so it
        // may be given hex values only.
        const bool isHex = value.is_string() && value.get_ref<const std::string&>().starts_with('#');
        if (const auto colour = isHex ? ParseColour(value.get_ref<const std::string&>()) : std::nullopt)
          colours[name] = *colour;
        else
          JsonPlace{.file = std::string(kPaletteFile)}.Field(name).Expected("a colour like \"#F08A73\"",
                                                                            value);
      }
  }
  // The transparent comparison lets PaletteColour search by string_view without creating a string.
  std::map<std::string, Color, std::less<>> colours;
};

struct Styles {
  Styles() {
    const std::shared_ptr<const Json> file = ReadIfThere(kStylesFile);
    // Only objects are read. A string would make ColourSet::Read look in `styles` while it is
    // still being constructed.
    for (const auto& [name, colours] : file->items())
      if (colours.is_object()) sets[name].Read(colours, {.file = std::string(kStylesFile), .node = name});
  }
  OrderedMap<std::string, ColourSet> sets;
};

PerRun<Palette> palette;
PerRun<Styles> styles;
}  // namespace

std::optional<Color> PaletteColour(std::string_view name) {
  const auto found = palette->colours.find(name);
  return found == palette->colours.end() ? std::nullopt : std::optional(found->second);
}

bool Paint::Read(const Json& json, const JsonPlace& place) {
  if (json.is_string())
    *this = {json.get<std::string>()};
  else if (json.is_array() && json.size() == 3 && json[0].is_string() && json[1].is_string() &&
           json[2].is_number())
    *this = {json[0].get<std::string>(), json[1].get<std::string>(), json[2].get<float>()};
  else
    return place.Expected("a colour's name, a hex value or [one, other, share]", json);
  return true;
}

// The pointer is valid until the set changes, as Set may move the paints.
const Paint* ColourSet::Find(std::string_view name) const {
  const auto found = std::ranges::find(paints_, name, &std::pair<std::string, Paint>::first);
  return found == paints_.end() ? nullptr : &found->second;
}

bool ColourSet::Read(const Json& json, const JsonPlace& place) {
  // A style is merged over the present colours. An unknown style's name falls through to the error
  // below, since it isn't an object.
  if (const ColourSet* style = json.is_string() ? styles->sets.Find(json.get<std::string>()) : nullptr) {
    for (const auto& [name, paint] : style->paints_) Set(name, paint);
    return true;
  }
  if (!json.is_object()) return place.Expected(Concat("colours by name, or a style of ", kStylesFile), json);

  // Reading goes on after a mistake, so that one pass reports them all and the other colours are
  // still set.
  bool fits = true;
  for (const auto& [name, value] : json.items()) {
    Paint paint;
    if (!paint.Read(value, place.Field(name))) {
      fits = false;
      continue;
    }
    // `second` is empty unless the paint is a mixture. A paint with an unknown colour is stored
    // all the same, but the result is false.
    for (const std::string* colour : {&paint.first, &paint.second})
      if (!colour->empty() && !ParseColour(*colour))
        fits = place.Field(name).Fail("no colour is called \"" + *colour + "\"");
    Set(name, paint);
  }
  return fits;
}

void ColourSet::Set(const std::string& name, const Paint& paint) {
  // Keeps names unique. A colour that is set again moves to the end of the list.
  std::erase_if(paints_, [&](const auto& known) { return known.first == name; });
  paints_.emplace_back(name, paint);
}

}  // namespace engine
