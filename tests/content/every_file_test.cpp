#include <nlohmann/json.hpp>

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/template.h"
#include "engine/assets/value_type.h"
#include "level/plot/garden_names.h"
#include "state/tables/enums.h"
#include "support/game_test.h"

namespace {

using EveryFile = GameTestBase;

// The game reads what a picture shows only when it draws the picture.
void ReadPicture(const std::string& address) {
  const std::shared_ptr<const engine::Json> entry = engine::ReadContentJson(address);
  const engine::Json* shown = entry ? engine::FindMember(*entry, "picture") : nullptr;
  if (!shown) return;
  const bool isTemplate = shown->is_string() && shown->get_ref<const std::string&>().ends_with(".prefab");
  const char* key = shown->is_array() ? "nodes" : isTemplate ? "like" : "model";
  engine::ReadTemplate({{key, *shown}}, {.file = address});
}

// A plot's node "before 吸垃圾" is only shown before the day of that work. If the work is misspelt, the node
// never appears.
void ExpectKindsOfWork(const SceneObject& node, const std::string& address) {
  for (const std::string_view when : {garden::kBefore, garden::kAfter}) {
    if (!node.name.starts_with(when)) continue;
    EXPECT_TRUE(engine::ParseEnum<EnumGameStepType>(node.name.substr(when.size())))
        << address << ", node " << node.Path() << ": there is no such kind of work";
  }
  for (const SceneObject* child : node.Children()) ExpectKindsOfWork(*child, address);
}

// An unknown type, field, node or address logs an error, which fails the test.
TEST_F(EveryFile, LoadsWithoutAMistake) {
  for (const std::string& address : engine::AddressesBelow("")) {
    if (engine::CanLoad(address)) {
      const std::shared_ptr<engine::Asset> asset = engine::LoadAnyNow(address);
      EXPECT_TRUE(asset) << address;
      if (const auto* content = dynamic_cast<const Template*>(asset.get()))
        ExpectKindsOfWork(*content->Root(), address);
      if (address.ends_with(".png")) ReadPicture(address);
    } else if (address.ends_with(".json")) {
      EXPECT_TRUE(engine::ReadContentJson(address)) << address;
    } else {
      EXPECT_TRUE(address.starts_with("shaders/") || address.ends_with(".md")) << "nothing reads " << address;
    }
  }
}

TEST_F(EveryFile, ThatALabelNamesExists) {
  OrderedMap<std::string, std::vector<std::string>> labels;
  engine::Read(labels, *engine::ReadContentJson("labels.json"), {.file = "labels.json"});
  for (const auto& [label, addresses] : labels) {
    for (const std::string& address : addresses) {
      const bool exists =
          address.ends_with('/') ? !engine::AddressesBelow(address).empty() : engine::HasAddress(address);
      EXPECT_TRUE(exists) << "label " << label << " names " << address;
    }
  }
}

}  // namespace
