#include "engine/graphics/camera.h"
#include "engine/interface/button.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "support/day_test.h"

namespace {

// Each thing that a player would mind is done to a running day.
class WatcherTest : public DayTest {
 protected:
  void SetUp() override {
    ASSERT_TRUE(OpenDay(1, Party::Everybody));
    ASSERT_TRUE(PassGreeting());
    RunFor(1);
    ASSERT_THAT(TakeErrors(), IsEmpty());
  }
  void ExpectComplaint(std::string_view what) {
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::AllOf(HasSubstr("Seen in day 1"), HasSubstr(what))));
  }
};

TEST_F(WatcherTest, SeesWhoStandsInsideThePlayer) {
  const Ref<SceneObject> friendly = Player().listEmployee.front()->Object();
  for (int frame = 0; frame < 100; ++frame) {
    friendly->SetPosition(Player().Object()->Position());
    Frames();
  }
  ExpectComplaint("stands inside player");
}

TEST_F(WatcherTest, SeesACameraThatSwitchesToAndFro) {
  const Ref<SceneObject> other = Level().cameraNode->Vcam_Result;
  for (int i = 0; i < 4; ++i) {
    other->SetActive(i % 2 == 0);
    RunFor(0.2f);
  }
  ExpectComplaint("the camera flickers between");
}

TEST_F(WatcherTest, SeesAButtonOverThePlayerAndHearsThatItIsMute) {
  SceneObject* button = Copy(Hud().btnSetting, Hud().Object()->NeedInChildren("joystick")->Parent());
  button->name = "mute";
  Tools::RemoveAllButtonEvent(button);
  Tools::AddButtonEvent(button, [] {});
  const Ref<engine::Camera> camera = engine::Camera::Main();
  const Vec2 chest(camera->WorldToScreen(Player().Object()->Position() + kUp * 0.9f));
  button->SetLocalPosition(
      Vec3(Tools::ScreenPositionConvertToUINode(UI::canvas(), chest, button->Parent()), 0));
  RunFor(0.8f);
  ExpectComplaint("mute/icon lies over the hero");
  ASSERT_TRUE(TapOn(button));
  RunFor(0.8f);
  ExpectComplaint("mute has no answer");
}

}  // namespace
