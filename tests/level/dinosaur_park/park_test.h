// Helpers that play a special order step by step.
#pragma once

#include "characters/staff_move_controller.h"
#include "engine/host/screen.h"
#include "engine/interface/text.h"
#include "level/dinosaur_park/dinosaur.h"
#include "level/dinosaur_park/player_hit.h"
#include "level/dinosaur_park/spec_level_behaviour.h"
#include "level/dinosaur_park/spec_level_views.h"
#include "level/layer_manager.h"
#include "level/skills/skill_buff_manager.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_scene.h"
#include "staff/views/staff_ui_special_order_button.h"
#include "staff/views/staff_ui_special_order_panel.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "support/day_test.h"
#include "views/staff_ui_achieve_task_reward_node.h"

// Fixture for playing special orders. A test either takes the player's way, with Prepare,
// OpenTheLetter, a tap on start and Arrive, or calls Begin to skip the letter. The static
// accessors look their object up on each call, so they stay usable after a relaunch or a change of
// scene.
class Park : public DayTest {
 protected:
  // The ordinary day saved as current, to which the game must return after an order.
  static constexpr int kDay = 18;

  // Orders can only be stepped forward, so the level is raised one by one until it reaches the
  // park. A save that is already further stays as it is.
  void Prepare(int park, Party party) {
    if (party == Party::Everybody) BringCompanions();
    SceneCommon::Init();
    GameData::SetCurrLevel(kDay);
    StaffSaveData::UnlockSpecialOrder();
    while (StaffSaveData::SpecialOrderLevel() < park) StaffSaveData::SpecialOrderLevelIncrease();
  }
  void OpenTheLetter(int coupons = 0) {
    OpenScene("Staff_MainScene");
    ASSERT_TRUE(RunUntil([] { return StaffManager::Instance() && StaffManager::Instance()->curStaffScene; },
                         kMaxLoadSeconds));
    if (coupons > 0) GameData::AdCouponIncrease(coupons);
    RunFor(1);
    const auto* letter =
        StaffManager::Instance()->curStaffScene->MailBoxTrans->NeedInChildren<StaffUI_SpecialOrderButton>();
    // The letter shows one of two objects, depending on whether a wait is running, and the tap
    // must hit the visible one.
    Tap(engine::ScreenPositionOf(letter->unlock_obj->IsActive() ? letter->unlock_obj : letter->countdown_obj)
            .value());
    ASSERT_TRUE(Panel().Object()->IsActive());
    RunFor(0.5f);
  }
  // Call it after tapping the start button. Waits for the park and taps through its tips.
  void Arrive(std::string_view pictures = "") {
    ASSERT_TRUE(
        RunUntil([] { return UI::getView<View_SpecLevel_GameplayTips>() != nullptr; }, kMaxLoadSeconds));
    for (int page = 1; page <= 3; ++page) {
      RunFor(0.3f);
      if (!pictures.empty()) KeepPicture(Concat(pictures, page));
      ASSERT_TRUE(TapOn("btn_next"));
    }
    // The herd appears after the tips, and tests use the dinosaurs' aiCom at once, so both are
    // awaited here.
    ASSERT_TRUE(RunUntil([] { return !Herd().empty() && Herd()[0]->aiCom; }, kMaxLoadSeconds));
    Frames(4);
  }
  // Goes straight into the park and starts the clock.
  void Begin(int park = 1) {
    Prepare(park, Party::Alone);
    ItemDataSystem::AddStackableItem(static_cast<int>(ESkillBuffType::属性提升), 1);
    // Grants entry directly, in place of the start button with its coupon or advert.
    SpecLevelHandle::s_canEnter = true;
    ASSERT_TRUE(EnterLevel());
    Arrive();
    // The clock waits for the player's first step, so this short walk sets it going.
    Walk("w", 0.1f);
  }
  // Buys more time at every time-out.
  [[nodiscard]] bool MowUntil(const std::function<bool()>& done) {
    return WorkUntil(
        [&] {
          // The offer is dealt with before the condition is checked. A tap that does not land yet
          // is ignored, as the next round tries again.
          if (TimeOut()) std::ignore = TapOn("more_time");
          return done();
        },
        400);
  }
  // Needs a clock that is already running, as after Begin. It leaves a moment on it, so that the
  // game itself notices the end, then gives the offer a second to settle.
  void RunOutOfTime() {
    Clock()._timeCD = 0.1f;
    ASSERT_TRUE(RunUntil([] { return TimeOut() != nullptr; }));
    RunFor(1);
  }
  static void KeepOnly(std::string_view kind) {
    for (const Ref<Dinosaur> dinosaur : Herd())
      dinosaur->Object()->SetActive(dinosaur->_templateName == kind);
  }
  // The kind must be present in the herd, as the match is used without a check.
  static Dinosaur& First(std::string_view kind) {
    return **std::ranges::find_if(Herd(), [&](const auto& one) { return one->_templateName == kind; });
  }
  static void PutPlayer(Vec3 at) { Player().MoveCtr()->ForceSettingPosition(at); }
  static bool IsStunned() { return Player().Get<FightCom_Stun>(); }
  // Turns a row of rewards into one string, with a dash for each hidden slot: coins alone out of
  // three slots give "X12 - - ".
  static std::string Shown(const SceneObject* row) {
    std::string shown;
    for (const SceneObject* slot : row->Children())
      shown +=
          slot->IsActive() ? slot->Need<StaffUI_AchieveTaskRewardNode>()->txt_amount->GetText() + " " : "- ";
    return shown;
  }

  static const std::vector<Ref<Dinosaur>>& Herd() { return Step().Need<DinosaurHandle>()->list_dinosaurObj; }
  static SpecLevelBehaviour& Clock() {
    return *LayerManager::Instance()->SceneLayer->Need<SpecLevelBehaviour>();
  }
  // Builds the countdown's text from the order's minutes. With a mission_time of 3, 1 second gives
  // 179 and "02:59", while 115 seconds give 65 and "01:05".
  static std::string TimeAfter(int seconds) {
    const int left = SpecLevelHandle::activityLevelConfigData().mission_time * 60 - seconds;
    return Concat("0", left / 60, left % 60 < 10 ? ":0" : ":", left % 60);
  }
  // Null while the view is not open, which tests use to ask whether it is showing.
  static View_SpecLevel_TimeOut2* TimeOut() { return UI::getView<View_SpecLevel_TimeOut2>(); }
  static View_SpecLevel_Finished* Finished() { return UI::getView<View_SpecLevel_Finished>(); }
  static StaffUI_SpecialOrderPanel& Panel() {
    return *StaffView_MainUI::Instance()->Special_Order_Panel->Need<StaffUI_SpecialOrderPanel>();
  }
};
