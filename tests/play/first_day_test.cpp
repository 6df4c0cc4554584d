// A whole day, played with one finger.

#include "characters/staff_touch_joystick.h"
#include "engine/host/screen.h"
#include "engine/interface/pointer.h"
#include "flow/ui_settings.h"
#include "framework/tessel/ui.h"
#include "level/gold_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/back_carrier_manager.h"
#include "level/views/view_game_ui.h"
#include "state/save/game_data.h"
#include "support/level_test.h"
#include "support/party.h"
#include "support/tables.h"

namespace {

// 270 is the middle of the 540 wide screen that the fixture sets.
constexpr Vec2 kThumb{270, 250};
constexpr float kThumbReach = 120;
constexpr float kMowerAhead = 1;
constexpr float kRunUp = 3;

// Plays the way a person would: NextGoal picks a place, and WorkUntil turns the direction to it
// into a drag of the stick, again and again until a condition holds. The field missed_ carries a
// decision from one look to the next.
class FirstDay : public LevelTest {
 protected:
  FirstDay() {
    engine::Screen::SetSize(540, 960);
    SetLawnDays();  // the player below only knows how to mow
  }

  // Taps only if the control turned up in time. Otherwise the result is false and nothing is
  // touched.
  [[nodiscard]] bool TapWhenThere(std::string_view control, float maxSeconds = 10) {
    return RunUntil([&] { return engine::FindControl(control) != nullptr; }, maxSeconds) && TapOn(control);
  }

  static BackCarrierManager& Back() { return *Player().Need<BackCarrierManager>(); }

  // Returns where to walk next: to the can with a full load, otherwise to long grass or, once all is cut, to
  // a fallen stack.
  Vec3 NextGoal() {
    const Vec3 can = Level().gardenLogic->currGabageBarrelAreaTs->Position();
    if (Back().IsFull()) return can;
    JudgeInteractionUseCell& lawn = *Step().stepJudgeInteractionUseCellList.front();
    // This part of the progress stays below 0.5 as long as there is grass to cut. After that only
    // the fallen stacks are left.
    if (Step().progressPart1 < 0.5f) {
      // The player needs a new run-up to cut grass between his feet and the mower.
      const Vec3 now = Player().Object()->Position(), start = Level().gardenLogic->playerBornPos;
      // The run-up ends once he is more than 3 units from the missed grass or within 1 of the
      // start. Without this memory he would turn back after one step and miss the same grass
      // again.
      if (missed_ && (Distance(*missed_, now) > kRunUp || Distance(start, now) < kMowerAhead))
        missed_.reset();
      if (missed_) return start;
      // Searches from a point in front of him, where the mower is, and not from his feet.
      const Vec3 grass = lawn.GetClosestPos(Player().Object()->ToWorld(kForward));
      if (Distance(grass, now) > kMowerAhead) return grass;
      missed_ = grass;
      return start;
    }
    const SceneObject* stack = Step().dropItemContainerTs->Child(0);
    // With no stack left he goes to the can, which delivers what he still carries.
    return stack ? stack->Position() : can;
  }

  // Steers until the condition holds or 150 seconds of game time have passed. The condition is
  // asked once more after the loop, so success in the last stretch still counts. A failure names
  // the place, the goal and the progress.
  testing::AssertionResult WorkUntil(const std::function<bool()>& done) {
    constexpr int kFramesPerGlance = 8;
    const float end = Time::Game() + 150;
    while (!done() && Time::Game() < end) {
      if (engine::FindControl("View_SkillBuffUnlock/collect")) {
        KeepPicture("skill");
        // The finger still holds the stick, so it must be lifted before it can tap the button.
        Release();
        EXPECT_TRUE(TapOn("View_SkillBuffUnlock/collect"));
      }
      // A ratio of 0 means that the stick isn't deflected, for example after the tap above, so the
      // drag starts afresh.
      if (StaffTouchJoystick::CurrentRatio() == 0) {
        Release();
        Press(kThumb - Vec2(0, kThumbReach));
        DragTo(kThumb);  // the stick appears where the drag begins
      }
      const Vec3 direction = Normalise(Flat(NextGoal() - Player().Object()->Position()));
      // World x becomes screen x and world z becomes screen y, at full reach. A goal straight
      // along x puts the finger at 390, 250.
      DragTo(kThumb + kThumbReach * Vec2(direction.x, direction.z));
      // The goal and the condition are looked at only every eighth frame, so the player may
      // overshoot a little.
      Frames(kFramesPerGlance);
    }
    Release();
    if (done()) return testing::AssertionSuccess();
    KeepPicture("stuck");
    return testing::AssertionFailure()
           << Concat("stuck at ", Player().Object()->Position(), " on the way to ", NextGoal(), ", progress ",
                     Step().progress);
  }

  void PressPlay() {
    ASSERT_TRUE(TapWhenThere("btnPlay", kMaxLoadSeconds));
    ASSERT_TRUE(RunUntil([] { return GameManager::gameStart(); }, kMaxLoadSeconds));
  }
  // Waits for the button as well as the scene, because the next step may be to press it.
  [[nodiscard]] bool ComesHome() {
    return RunUntil(
        [] { return engine::ActiveSceneName() == "Staff_MainScene" && engine::FindControl("btnPlay"); },
        kMaxLoadSeconds);
  }

  std::optional<Vec3> missed_;  // grass that was too near to cut, so the player takes a run-up
};

TEST_F(FirstDay, CanBeLeftUnpaidFromALevelThatStartedAlone) {
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(HearGreeting());
  ASSERT_TRUE(WorkUntil([] { return GoldManager::instance->levelGetGold > 0; }));
  ASSERT_TRUE(TapOn(Level().gameUI->btnSetting));
  RunFor(0.5f);
  ASSERT_TRUE(TapOn(Level().gameUI->Panel_Setting->Need<UI_Settings>()->btn_exit));
  ASSERT_TRUE(ComesHome());
  // He had earned something in the level, but leaving through the settings neither pays it out nor
  // moves on to the next day.
  EXPECT_EQ(GameData::CurrLevel(), 1);
  EXPECT_EQ(GameData::CurrGold(), 0u);

  PressPlay();
  ASSERT_TRUE(HearGreeting());
  EXPECT_LT(Step().progress, 0.01f) << "the grass must have grown back";
  EXPECT_TRUE(WorkUntil([] { return Step().progress > 0.05f; }));
}

TEST_F(FirstDay, TheMowerStopsAtTheCanAndAtTheFence) {
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(HearGreeting());
  // The view of a skill box would stop the player.
  Player().Object()->NeedInChildren("技能盒触发器")->SetActive(false);
  const Vec3 can = Level().gardenLogic->currGabageBarrelAreaTs->NeedInChildren("垃圾桶")->Position();
  const auto deck = [] { return Player().Object()->NeedInChildren("人物操作工具_草坪割草机")->Position(); };

  Player().InitPosition(can + 3.f * kForward);
  HoldKey("s");
  float nearest = INFINITY;
  for (int frame = 0; frame < 50; ++frame) {
    Frames();
    // Keeps the smallest distance of all 50 frames, because the mower may slide off the can again
    // before the last one.
    nearest = std::min(nearest, Length(Flat(deck() - can)));
  }
  ReleaseKey("s");
  KeepPicture("bump_can");
  EXPECT_NEAR(nearest, 0.9f, 0.1f);

  const float fence = -14;
  // The player stands so near to the fence that just turning would swing the mower through it.
  Player().InitPosition({4, 0, fence + 0.6f});
  Walk("s", 1.5f);
  KeepPicture("bump_fence");
  // Expects the middle of the deck at -14 + 0.68 = -13.32, which leaves the wheels 0.07 short of
  // the fence.
  EXPECT_NEAR(deck().z, fence + 0.68f, 0.1f) << "the wheels reach 0.61 from its middle";
}

TEST_F(FirstDay, CompanionsKeepApartAtTheGreeting) {
  BringCompanions();
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(HearGreeting());
  RunFor(3);
  KeepPicture("party");
  const auto places = [] {
    std::vector<Vec3> all;
    for (const auto& companion : Player().listEmployee) all.push_back(Flat(companion->Object()->Position()));
    return all;
  };
  const std::vector<Vec3> party = places();
  ASSERT_EQ(party.size(), 4u);
  for (size_t i = 0; i < party.size(); ++i) {
    EXPECT_LT(Distance(party[i], Flat(Player().Object()->Position())), 1.6f);
    // Compares each pair once: four companions make six pairs.
    for (size_t j = 0; j < i; ++j) EXPECT_GT(Distance(party[i], party[j]), 0.75f);
  }
  RunFor(0.5f);
  // Compares the places exactly, so even slow drifting during the half second fails.
  EXPECT_EQ(places(), party) << "they must have come to rest";
}

TEST_F(FirstDay, LeadsFromTheHouseToTheLawnAndBackWithTheWages) {
  OpenScene("LoadingScene");
  PressPlay();
  ASSERT_TRUE(HearGreeting());
  RunFor(0.6f);
  KeepPicture("1_greeting");

  ASSERT_TRUE(WorkUntil([] { return Step().progressPart1 > 0.2f; }));
  KeepPicture("2_mowing");
  ASSERT_TRUE(WorkUntil([] { return Back().IsFull(); }));
  KeepPicture("3_full");
  ASSERT_TRUE(WorkUntil([] { return GoldManager::instance->levelGetGold > 0; }));
  RunFor(0.3f);
  KeepPicture("4_can");
  ASSERT_TRUE(WorkUntil([] { return Step().IsMainBarProgress100(); }));
  RunFor(1);
  KeepPicture("5_finish");
  EXPECT_EQ(GoldManager::instance->levelGetGold, 150);
  // The wages are counted in the level first. The purse stays empty until the day has been
  // finished.
  EXPECT_EQ(GameData::CurrGold(), 0u);

  ASSERT_TRUE(TapWhenThere("btn_quickFinish"));
  RunFor(1.3f);
  KeepPicture("6_cheer");
  ASSERT_TRUE(RunUntil([] { return engine::FindControl("View_CompletedUI/reward") != nullptr; }));
  RunFor(1);
  KeepPicture("7_reward");
  ASSERT_TRUE(TapOn("View_CompletedUI/reward"));
  RunFor(0.8f);
  KeepPicture("7_taken");
  ASSERT_TRUE(ComesHome());
  RunFor(1);
  KeepPicture("8_home");
  EXPECT_EQ(GameData::CurrLevel(), 2);
  // Three times the 150 earned, after the reward button was tapped.
  EXPECT_EQ(GameData::CurrGold(), 450u);
  // The level's view must be gone and the joystick free again, or the second day couldn't be
  // played.
  EXPECT_FALSE(UI::getView<View_GameUI>());
  EXPECT_TRUE(StaffTouchJoystick::CanTouch());

  PressPlay();
  ASSERT_TRUE(HearGreeting());
  KeepPicture("9_second_day");
  EXPECT_EQ(MainGameScene::instance->Chapter, 2);
  EXPECT_TRUE(WorkUntil([] { return Step().progress > 0.05f; }));
}

}  // namespace
