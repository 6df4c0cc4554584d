/*
 * Plays the house's stories by tapping where the story bot points, and checks afterwards that the
 * player has everything back. A test writes a new save, enters with the stories marked as new, and
 * taps through. ExpectAllGivenBack() then looks at the interface, the house, the counters, the
 * camera and the stick.
 */
#pragma once

#include "app/finger.h"
#include "app/story_bot.h"
#include "characters/staff_touch_joystick.h"
#include "engine/cameras/virtual_camera.h"
#include "engine/graphics/camera.h"
#include "staff/stories/staff_story_base.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/stories/staff_view_dialog.h"
#include "staff/stories/staff_view_guide.h"
#include "state/scene_common.h"
#include "support/shopping_test.h"

// The house with its stories. All other fixtures start with the stories finished.
class StoryTestBase : public ShoppingTestBase {
 protected:
  static constexpr float kLongestStory = 90;

  // Day and gold are written first, so that SceneCommon finds them when it is set up.
  static void NewSave(int day, int gold) {
    engine::Saves::Player().Set("chapter", day);
    GiveGold(gold);
    SceneCommon::Init();
  }
  void EnterWithStories() {
    SaveStoriesAsNew();
    Enter();
  }

  static StaffStoryManager& Stories() { return *StaffStoryManager::Instance(); }

  [[nodiscard]] bool TapUntil(const std::function<bool()>& done) {
    // done() is asked before the tap, so that no tap follows once the goal is reached, and again
    // after a tap that hit something.
    return RunUntil([&] { return done() || (TapOn(StoryBot::NextTap()) && done()); }, kLongestStory);
  }
  // Taps until the story is over or its finger points at the Play button.
  [[nodiscard]] bool TapThrough() {
    return TapUntil([] { return !StoryBot::WantsAttention(); });
  }

  // Closes the windows that the story's last tap has opened.
  void CloseWindows() {
    // Ten rounds at most. In each, the bot's tap goes first, and a close button is tried only if
    // that tap fails.
    for (int i = 0; i < 10 && !(HudShows() && engine::FindControl("btnPlay")); ++i) {
      RunFor(1);
      if (!TapOn(StoryBot::NextTap())) std::ignore = TapOn(Finger::CloseButton(Finger::Window::Any));
    }
  }

  void ExpectAllGivenBack() {
    EXPECT_TRUE(RunUntil([] { return HudShows() && StaffTouchJoystick::CanTouch(); }));
    // Gives movements time to end before the checks below, such as that of the camera.
    RunFor(1.5f);
    EXPECT_FALSE(StaffStoryManager::IsPlaying());
    EXPECT_FALSE(StaffView_Dialog::Shown() || StaffView_Guide::Shown());
    EXPECT_TRUE(engine::FindControl("btnPlay"));
    EXPECT_TRUE(engine::FindControl("settingBtn"));
    EXPECT_TRUE(StaffView_MainUI::TempBuyFurnitureGuideUILayer->IsActive());
    EXPECT_FALSE(House()->houseTrans->NeedInChildren("剧情屋顶")->IsActive());
    EXPECT_TRUE(House()->rectRoomLockParent->IsActive());
    EXPECT_FALSE(House()->IsShutOut(PlayerAt()));
    EXPECT_EQ(ShownGold(), SavedGold());
    EXPECT_EQ(*CurrencyTools::targetAdCouponCount, GameData::CurrAdCoupon());

    // The camera is at rest when it is within 0.2 of its target's position plus the offset.
    const engine::VirtualCamera& resting = *Hub()->roleLogic->vcam_move;
    EXPECT_LT(Distance(Hub()->main_camera->Object()->Position(), resting.follow->Position() + resting.offset),
              0.2f);
    const Vec3 start = PlayerAt();
    // Two directions, so that an obstacle in one of them doesn't look like a dead stick.
    Walk("d", 0.1f);
    Walk("w", 0.1f);
    EXPECT_GT(Distance(start, PlayerAt()), 0.15f);
  }
};
