/*
 * Loads or reads every address in the game's content, so that mistakes in data files show up as
 * logged errors, which fail the test. The kit comes first, then everything else by its kind:
 * loadable assets, plain JSON, and the few files that are only allowed to lie there. Pictures are
 * read separately by walking through the JSON. A second test checks that the addresses and folders
 * behind each label exist.
 */
#include <nlohmann/json.hpp>

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/template.h"
#include "engine/assets/value_type.h"
#include "engine/interface/element.h"
#include "level/plot/garden_names.h"
#include "sdk/services.h"
#include "state/tables/enums.h"
#include "support/game_test.h"

namespace {

using EveryFile = GameTestBase;

// Reads what pictures show, because the game only does that when it draws them.
void ReadPictures(const engine::Json& json, const engine::JsonPlace& above) {
  const engine::Json* name = engine::FindMember(json, "name");
  // A named object adds its name to the place, so that an error inside it tells the path of the
  // node.
  const engine::JsonPlace place = name && name->is_string() ? above.Node(name->get<std::string>()) : above;
  const engine::Json* shown = engine::FindMember(json, "picture");
  // A picture is either a list of nodes or a string. An empty list and a list of anything but
  // objects are not read here.
  const bool hasNodes = shown && shown->is_array() && !shown->empty() && shown->front().is_object();
  if (hasNodes || (shown && shown->is_string())) {
    // The list has to be ruled out first, because get_ref throws if the value isn't a string.
    const bool isTemplate = !hasNodes && shown->get_ref<const std::string&>().ends_with(".prefab");
    // The picture is wrapped as a node of its own: "a.prefab" becomes {"like": "a.prefab"},
    // another string becomes a "model", and a list becomes "nodes".
    engine::Json node = {{hasNodes ? "nodes" : isTemplate ? "like" : "model", *shown}};
    if (const engine::Json* colours = engine::FindMember(json, "colours")) node["colours"] = *colours;
    engine::ReadTemplate(node, place);
  }
  for (const auto& [key, inner] : json.items()) {
    // Pictures can be nested at any depth, in lists as well as objects, so the search goes on
    // below a picture too.
    if (inner.is_structured() && key != "components") ReadPictures(inner, place);
  }
}

// Returns false if the address has no JSON, and leaves it to the caller whether that is a mistake.
bool ReadPictures(const std::string& address) {
  const std::shared_ptr<const engine::Json> json = engine::ReadContentJson(address);
  if (json) ReadPictures(*json, {.file = address});
  return json != nullptr;
}

void ReadKit() {
  const std::shared_ptr<const engine::Json> kit = engine::ReadContentJson(engine::kKitFile);
  for (const char* kind : {"widgets", "icons"}) {
    const engine::Json* entries = kit ? engine::FindMember(*kit, kind) : nullptr;
    if (!entries) continue;
    for (const auto& [name, entry] : entries->items()) {
      const engine::JsonPlace place{.file = engine::kKitFile, .node = name};
      engine::ReadTemplate({{"use", name}}, place);
      ReadPictures(entry, place);
    }
  }
}

// A plot's node "before 吸垃圾" is only shown before the day of that work. If the work is misspelt, the node
// never appears.
void ExpectKindsOfWork(const SceneObject& node, const std::string& address) {
  for (const std::string_view when : {garden::kBefore, garden::kAfter}) {
    if (!node.name.starts_with(when)) continue;
    // What follows the prefix must be exactly the name of a kind of work, so a stray space after
    // it also fails.
    EXPECT_TRUE(engine::ParseEnum<EnumGameStepType>(node.name.substr(when.size())))
        << address << ", node " << node.Path() << ": there is no such kind of work";
  }
  for (const SceneObject* child : node.Children()) ExpectKindsOfWork(*child, address);
}

// An unknown type, field, node or address logs an error, which fails the test.
TEST_F(EveryFile, LoadsWithoutAMistake) {
  ReadKit();  // before the views, so that its mistakes are reported first
  for (const std::string& address : engine::AddressesBelow("")) {
    if (engine::CanLoad(address)) {
      const std::shared_ptr<engine::Asset> asset = engine::LoadAnyNow(address);
      EXPECT_TRUE(asset) << address;
      // A failed load doesn't end the loop. The cast of a null pointer is null again, so the steps
      // that need a template are skipped.
      const auto* content = dynamic_cast<const Template*>(asset.get());
      if (content) ExpectKindsOfWork(*content->Root(), address);
      // The result is ignored on purpose: a .png address need not have JSON behind it.
      if (content || address.ends_with(".png")) ReadPictures(address);
    } else if (address.ends_with(".json")) {
      EXPECT_TRUE(ReadPictures(address)) << address;
    } else {
      EXPECT_TRUE(address.starts_with("shaders/") || address.ends_with(".md")) << "nothing reads " << address;
    }
  }
  Cloudmere::Services::Current();  // reads services.json
}

TEST_F(EveryFile, ThatALabelNamesExists) {
  OrderedMap<std::string, std::vector<std::string>> labels;
  engine::Read(labels, *engine::ReadContentJson("labels.json"), {.file = "labels.json"});
  for (const auto& [label, addresses] : labels) {
    for (const std::string& address : addresses) {
      // An address that ends in a slash is a folder, and it counts as existing if at least one
      // address lies below it.
      const bool exists =
          address.ends_with('/') ? !engine::AddressesBelow(address).empty() : engine::HasAddress(address);
      EXPECT_TRUE(exists) << "label " << label << " names " << address;
    }
  }
}

}  // namespace
