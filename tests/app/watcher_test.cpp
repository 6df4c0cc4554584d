/*
 * Plays short faults into a running day and reads the complaints from the error list. The fixture
 * starts each test with an empty list, and taking the errors empties it again, so each check sees
 * just what was reported since the last one. Most faults are repeated at intervals of 0.2 seconds,
 * and one test shows a similar rhythm that must not count as a fault.
 */
#include "engine/animation/animator.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/graphics/camera.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "level/challenges/staff_task_content.h"
#include "level/looping_audio_player.h"
#include "level/roles/ik_animator_controller.h"
#include "support/day_test.h"

namespace {

// Each test causes faults that a player would notice during a day, and expects the Watcher to report them.
class WatcherTest : public DayTest {
 protected:
  void SetUp() override {
    ASSERT_TRUE(OpenDay(1, Party::Everybody));
    ASSERT_TRUE(PassGreeting());
    RunFor(1);
    ASSERT_THAT(TakeErrors(), IsEmpty());
  }
  // ElementsAre with a single matcher demands exactly one error, so a fault that is reported twice
  // fails as well.
  void ExpectComplaint(std::string_view what) {
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::AllOf(HasSubstr("Seen in day 1"), HasSubstr(what))));
  }
};

TEST_F(WatcherTest, ReportsACameraThatSwitchesToAndFro) {
  const Ref<SceneObject> other = Level().cameraNode->Vcam_Result;
  for (int i = 0; i < 4; ++i) {
    // On at 0 and 2, off at 1 and 3.
    other->SetActive(i % 2 == 0);
    RunFor(0.2f);
  }
  ExpectComplaint("the camera flickers between");
}

TEST_F(WatcherTest, ReportsFlickeringPosesAndMotorsAndEmptyBubbles) {
  LoopingAudioPlayer* motor =
      LoopingAudioPlayer::ForWork(engine::LoadNow<engine::AudioClip>("Assets/Game/Audios/倒水泥.ogg"));
  // With the controller off, the poses come from the table below alone.
  Player().playerMoveAndAnimatorController->SetEnabled(false);
  const char* poses[] = {"idle_base", "walk_base", "move_with_tool"};
  const std::pair<const char*, std::function<void(int)>> faults[] = {
      {"the hero's pose flickers between", [&](int i) { Player().ani->Play(poses[i % 2]); }},
      {"the hero's pose flickers between", [&](int i) { Player().ani->Play(poses[i % 3]); }},
      {"the motor flickers between", [&](int i) { motor->PlayAndVibrate(i % 2 == 0); }},
      {"an empty bubble", [](int) { StaffTaskContent::ShowTaskContent(Player().Object(), ""); }},
  };
  for (const auto& [complaint, make] : faults) {
    for (int i = 0; i < 4; ++i) {
      make(i);
      RunFor(0.2f);
    }
    ExpectComplaint(complaint);
    // Lets late complaints about this fault come in and drops them, so that they don't count
    // against the next one.
    RunFor(1);
    TakeErrors();
  }
}

TEST_F(WatcherTest, TakesNoAdvertBetweenTwoStepsForAFlicker) {
  Player().playerMoveAndAnimatorController->SetEnabled(false);
  // The same poses and the same 0.2 seconds as in the flicker test. Only the stopped time between
  // them makes the difference.
  for (const char* pose : {"walk_base", "idle_base", "walk_base", "idle_base"}) {
    Player().ani->Play(pose);
    RunFor(0.2f);
    Time::SetScale(0);  // as while an advert is shown
    RunFor(2);
    Time::SetScale(1);
  }
}

TEST_F(WatcherTest, ReportsAButtonThatCoversThePlayerAndDoesNothing) {
  SceneObject* button = Copy(Hud().btnSetting, Hud().Object()->NeedInChildren("joystick")->Parent());
  button->name = "mute";
  // The copy must not open the settings. With an empty handler it still takes the tap, but nothing
  // follows.
  Tools::RemoveAllButtonEvent(button);
  Tools::AddButtonEvent(button, [] {});
  const Ref<engine::Camera> camera = engine::Camera::Main();
  // The point 0.9 above the player's position goes from the world to the screen, and then into the
  // coordinates of the button's parent, which SetLocalPosition needs.
  const Vec2 chest(camera->WorldToScreen(Player().Object()->Position() + kUp * 0.9f));
  button->SetLocalPosition(
      Vec3(Tools::ScreenPositionConvertToUINode(UI::canvas(), chest, button->Parent()), 0));
  RunFor(0.8f);
  // Takes the first complaint before the tap, so that the second is again alone in the list.
  ExpectComplaint("mute/icon lies over the hero");
  ASSERT_TRUE(TapOn(button));
  RunFor(0.8f);
  ExpectComplaint("mute has no answer");
}

}  // namespace
