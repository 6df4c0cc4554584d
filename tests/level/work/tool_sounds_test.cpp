// The motors and blades that are heard for as long as the player pushes them.
#include "level/roles/role_tools_data.h"
#include "support/day_test.h"

namespace {

struct Tool {
  const char* name;
  int day;
  std::string_view sound;
};

class ToolSounds : public DayTest, public testing::WithParamInterface<Tool> {};

TEST_P(ToolSounds, GoOnWhileAThumbTurnsBackAndEndBehindTheSettingsAndWithTheWork) {
  ASSERT_TRUE(OpenDay(GetParam().day));
  ASSERT_TRUE(PassGreeting());
  const Ref<StickBot> stick = TakeTheStick();
  const auto sounds = [] { return Sounds(GetParam().sound); };
  const SceneObject* trail = Player().roleToolsField->mopParticleObj;
  // The trail is checked only on day 14. On the other days the !hasTrail test short-circuits, so
  // trail is never dereferenced there.
  const bool hasTrail = GetParam().day == 14;
  for (int turn = 0; turn < 3; ++turn) {
    // Each round first gets the tool working and heard, since silence before the pause would prove
    // nothing about the pause.
    ASSERT_TRUE(WorkUntil([&] { return Step().progress > 0.02f && sounds(); }, 60));
    Finger::LetGo();  // the stick reads 0
    Frames(2);
    EXPECT_TRUE(sounds());
    EXPECT_TRUE(!hasTrail || trail->IsActive());
  }
  ASSERT_TRUE(WorkUntil(sounds, 60));
  ASSERT_TRUE(TapOn("gear"));
  Frames(2);
  EXPECT_FALSE(sounds());
  ASSERT_TRUE(TapOn("Panel_Setting/close"));
  ASSERT_TRUE(WorkUntil(sounds, 60));
  // The stick is disabled for good here, so unlike the two-frame pause above this counts as the
  // end of the work, and the sound has a second to stop.
  stick->SetEnabled(false);
  RunFor(1);
  EXPECT_FALSE(sounds());
}

INSTANTIATE_TEST_SUITE_P(, ToolSounds,
                         testing::Values(Tool{"hammer", 5, "破碎地面"}, Tool{"shovel", 14, "铲草皮"},
                                         Tool{"scrubber", 8, "抛光"}, Tool{"vacuum", 2, "吸落叶"}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
