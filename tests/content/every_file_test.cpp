#include <nlohmann/json.hpp>

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/template.h"
#include "engine/assets/value_type.h"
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

// An unknown type, field, node or address logs an error, which fails the test.
TEST_F(EveryFile, LoadsWithoutAMistake) {
  for (const std::string& address : engine::AddressesBelow("")) {
    if (engine::CanLoad(address)) {
      EXPECT_TRUE(engine::LoadAnyNow(address)) << address;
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
