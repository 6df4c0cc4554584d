/*
 * Checks that the game's data is complete for the kinds of work, without playing any of it. One
 * test goes through the days of the level table and follows the name of each day's work to its
 * enum value, its class, its layout and its entries in other tables, the icons and the played
 * tests. What later checks depend on is asserted and ends the test, while other gaps are only
 * reported, so one run can list several. The other test reads the tools in the hands of the tool
 * prefab and compares them with the animator that holds them.
 */
#include "level/work/step_kinds.h"

#include "engine/animation/animator_controller.h"
#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/template.h"
#include "level/plot/garden_names.h"
#include "level/plot/open_params_peripheral_trigger_area.h"
#include "state/addressable_manager.h"
#include "state/global_data.h"
#include "state/scene_common.h"
#include "state/step_facts.h"
#include "state/tables/new_config.h"
#include "support/game_test.h"
#include "support/kinds.h"

namespace {

constexpr char kShownAreas[] = "Assets/Game/OpenParams/OpenParams_PeripheralTriggerArea.asset";
constexpr char kTools[] = "Assets/Greenhold/base/ToolSet.prefab";
constexpr char kArms[] = "motion/worker.controller";

class StepKinds : public GameTestBase {
 protected:
  // Compares two sources: the areas shown at this kind of work, and the places that the layout
  // saves for it. An area that is shown but not placed is accepted; one that is placed but not
  // shown is a failure. The layout must also have a starting point for the player.
  static void ExpectItsPlaces(EnumGameStepType kind, const LevelConfig& layout) {
    std::vector<std::string> shown;
    for (const auto& row :
         engine::LoadNow<OpenParams_PeripheralTriggerArea>(kShownAreas)->list_peripheralTriggerAreaShowData) {
      if (row.stepType != kind) continue;
      for (const auto& area : row.areaObjList) shown.push_back(area->Root()->name);
    }
    // Saved places are found by name, so these strings must be put together just as the layouts
    // spell them.
    const std::string points = Concat("under", kind, garden::kPointSetSuffix);
    const std::string areas = Concat("under", garden::kTriggerAreas, points);
    bool hasStart = false;
    for (const auto& [place, at] : layout.list_savePos_byNeedList) {
      hasStart |= place == garden::kPlayerSpawn + points;
      // The name of an area stands in front of the common ending. Cutting off the ending leaves
      // the name to look for among the shown ones.
      if (place.ends_with(areas))  // if the layout places an area, the work must show it
        EXPECT_THAT(shown, testing::Contains(place.substr(0, place.size() - areas.size())))
            << kShownAreas << " doesn't show it at this work";
    }
    EXPECT_TRUE(hasStart) << layout.address << " has no points for it";
  }
};

// Most gaps in a kind's data go unnoticed in the game, which goes on without the sound, skill or icon.
TEST_F(StepKinds, WhoseDaysAreOnTheTableHaveAllThatTheyNeed) {
  SceneCommon::Init();
  const auto& days = NewConfig::data_Level().Level;
  for (const 新关卡表_Entity& day : days) {
    SCOPED_TRACE(Concat("day ", day.id, ", ", day.step));
    // The table names the work as text. Without a matching enum value none of the lookups below
    // could be made.
    const auto type = engine::ParseEnum<EnumGameStepType>(day.step);
    ASSERT_TRUE(type) << "EnumGameStepType lacks it";
    const StepKind* kind = StepKind::Find(*type);
    ASSERT_TRUE(kind && kind->stepClass) << "it has no row in level/work/step_kinds.cpp";
    const std::string address = AddressableManager::GetLayoutRes(day);
    const auto layout = engine::LoadNow<LevelConfig>(address);
    ASSERT_TRUE(layout) << "it has no layout " << address;
    // The container is a pointer to a member of LevelConfig, so each kind can name the field that
    // it needs in the layout. It is null for a kind that needs none.
    if (kind->container)
      EXPECT_TRUE((*layout).*kind->container) << layout->address << " has no container for it";
    ExpectItsPlaces(*type, *layout);
    // Comparing the type of the facts found catches an answer that belongs to another kind.
    EXPECT_EQ(StepFacts::Of(*type).type, *type) << "it has no row in state/step_facts.cpp";
    EXPECT_TRUE(NewConfig::data_Step().Step.Get(day.step)) << "it has no row in 步骤对应倍率表";
    EXPECT_TRUE(engine::HasAddress(Concat(GlobalData::MapStepIconPath, day.step, ".png")))
        << "it has no icon in icon_map/catalog.json";
    // Played kinds are listed by day, but compared by work. One played day thus covers all other
    // days with the same work.
    EXPECT_TRUE(std::ranges::any_of(kPlayedKinds, [&](const PlayedKind& played) {
      return days.At(played.day).step == day.step;
    })) << "no test plays it: it has no row in tests/support/kinds.h";
  }
}

TEST_F(StepKinds, WhoseToolsLieInAHandAreHeldAndHiddenAtFirst) {
  // The prefab is loaded but not spawned, so the check below sees the state in which the tools are
  // saved.
  const auto tools = engine::LoadNow<Template>(kTools);
  const auto arms = engine::LoadNow<engine::AnimatorController>(kArms);
  for (const char* hand : {"hand.L", "hand.R"}) {
    for (const SceneObject* tool : tools->Root()->NeedInChildren(hand)->Children()) {
      // Other things under the hand are passed over; only names with this beginning are tools.
      if (!tool->name.starts_with("人物操作工具_")) continue;
      EXPECT_FALSE(tool->IsActiveSelf()) << kTools << " shows " << tool->name << " at every work";
      EXPECT_TRUE(std::ranges::count(arms->held, tool->name, &engine::AnimatorController::Held::node))
          << "his arms hang: \"held\" in " << kArms << " lacks " << tool->name;
    }
  }
}

}  // namespace
