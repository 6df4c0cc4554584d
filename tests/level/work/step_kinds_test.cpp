#include "level/work/step_kinds.h"

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "state/addressable_manager.h"
#include "state/global_data.h"
#include "state/scene_common.h"
#include "state/step_facts.h"
#include "state/tables/new_config.h"
#include "support/game_test.h"
#include "support/kinds.h"

namespace {

using StepKinds = GameTestBase;

// Most of this would be missed without a word: the game only plays on without sound, skill or icon.
TEST_F(StepKinds, WhoseDaysAreOnTheTableHaveAllThatTheyNeed) {
  SceneCommon::Init();
  const auto& days = NewConfig::data_Level().Level;
  for (const 新关卡表_Entity& day : days) {
    SCOPED_TRACE(Concat("day ", day.id, ", ", day.step));
    const auto type = engine::ParseEnum<EnumGameStepType>(day.step);
    ASSERT_TRUE(type) << "EnumGameStepType lacks it";
    const StepKind* kind = StepKind::Find(*type);
    ASSERT_TRUE(kind && kind->stepClass) << "it has no row in level/work/step_kinds.cpp";
    const std::string layout = AddressableManager::GetLayoutRes(day);
    if (kind->container)
      EXPECT_TRUE((*engine::LoadNow<LevelConfig>(layout)).*kind->container)
          << layout << " has no container for it";
    EXPECT_EQ(StepFacts::Of(*type).type, *type) << "it has no row in state/step_facts.cpp";
    EXPECT_TRUE(NewConfig::data_Step().Step.Get(day.step)) << "it has no row in 步骤对应倍率表";
    EXPECT_TRUE(engine::HasAddress(Concat(GlobalData::MapStepIconPath, day.step, ".png")))
        << "it has no icon in icon_map/catalog.json";
    EXPECT_TRUE(std::ranges::any_of(kPlayedKinds, [&](const PlayedKind& played) {
      return days.At(played.day).step == day.step;
    })) << "no test plays it: it has no row in tests/support/kinds.h";
  }
}

}  // namespace
