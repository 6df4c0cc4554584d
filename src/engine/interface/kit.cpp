/*
 * Looks up widgets and icons by name in the kit's JSON file and turns them into sprites. The Kit
 * constructor indexes both groups in one map, which FindInKit reads; KitSprite builds a sprite
 * through an Element that uses the name, and keeps it for later calls.
 */
#include "engine/interface/kit.h"

#include "engine/assets/content.h"
#include "engine/debug/log.h"
#include "engine/interface/element.h"
#include "engine/interface/element_reader.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

struct Kit {
  Kit() : json(ReadContentJson(kKitFile)) {
    const Json* widgets = json ? FindMember(*json, "widgets") : nullptr;
    const Json* icons = json ? FindMember(*json, "icons") : nullptr;
    // Without both groups the map stays empty, so every name is unknown.
    if (!widgets || !icons) return;
    for (const auto& [name, widget] : widgets->items()) {
      KitEntry& entry = entries[name] = {.json = &widget};
      ReadMember(entry.size, widget, "size", {.file = kKitFile, .node = name});
    }
    // Icons come second, so an icon replaces a widget of the same name.
    for (const auto& [name, icon] : icons->items()) entries[name] = {.json = &icon, .isIcon = true};
    for (const auto& [name, entry] : entries) {
      detail::CheckElementKeys(*entry.json, {.file = kKitFile, .node = name});
    }
  }

  // Must live as long as the entries, which point into it.
  std::shared_ptr<const Json> json;
  std::map<std::string, KitEntry, std::less<>> entries;
  std::map<std::string, std::shared_ptr<Sprite>, std::less<>> sprites;
};
PerRun<Kit> kit;

}  // namespace

KitEntry FindInKit(std::string_view name) {
  const auto found = kit->entries.find(name);
  return found == kit->entries.end() ? KitEntry{} : found->second;
}

std::shared_ptr<Sprite> KitSprite(std::string_view name) {
  if (const auto found = kit->sprites.find(name); found != kit->sprites.end()) return found->second;
  std::shared_ptr<Sprite> sprite;
  Guarded(nullptr, [&] { sprite = SpriteOf(Element({{"use", name}}, {.file = kKitFile})); });
  // A null result is kept too, so an unknown name is tried only once.
  return kit->sprites[std::string(name)] = sprite;
}

}  // namespace engine
