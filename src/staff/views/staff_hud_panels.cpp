/*
 * Fills the house HUD's side columns with behaviour and places a mark over the player's head. In
 * the left column, Init wires the taps and subscribes to the task refresh event, which OnDestroy
 * leaves again. Visibility there passes through ShowButtons, which joins the last request to show
 * or hide with each button's own condition. The right column starts with both buttons hidden and
 * then asks the money buff for an update.
 */
#include "staff/views/staff_hud_panels.h"

#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/scene/drawn_place.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "staff/activities/race_event.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_role_logic.h"
#include "staff/shop/game_buff_handler.h"
#include "staff/shop/staff_view_multi_benifit_money.h"
#include "staff/tasks/staff_task_manager.h"
#include "staff/views/staff_view_house_select.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/feed_back_manager.h"
#include "state/save/staff_save_data.h"
#include "views/switch_button.h"

namespace {

constexpr float kTaskButtonHeight = 2;

// Takes a plain function pointer, so a lambda passed here can't capture anything. The click
// feedback comes before the action.
void OnTap(SceneObject* button, void (*action)()) {
  Tools::AddButtonEvent(button, [action] {
    FeedBackManager::Instance()->ClickBtn();
    action();
  });
}

bool CanSelectHouse() { return !StaffSaveData::UnlockHouseList().empty(); }

}  // namespace

void StaffUI_LeftUpPanel::Describe(Type<StaffUI_LeftUpPanel>& type) {
  type.Fields<&StaffUI_LeftUpPanel::settingBtn, &StaffUI_LeftUpPanel::houseSwitchBtn,
              &StaffUI_LeftUpPanel::gameShopBtn, &StaffUI_LeftUpPanel::showHideAllBuyTipBtn>();
}
DESCRIBED(StaffUI_LeftUpPanel);

void StaffUI_LeftUpPanel::Init() {
  showHideAllBuyTipBtn->AddEventListener += {this, &StaffUI_LeftUpPanel::ApplyTipSwitch};
  OnTap(settingBtn, [] { StaffView_MainUI::View_Setting->SetActive(true); });
  OnTap(houseSwitchBtn, [] { StaffView_MainUI::Instance()->OpenInTurn(StaffView_HouseSelect::kPath); });
  OnTap(gameShopBtn, [] { StaffView_MainUI::Instance()->ShowGameShop(); });
  // Applies the switch's present state at once instead of waiting for its first event.
  ApplyTipSwitch();
  *StaffTaskManager::refreshEvent += {this, &StaffUI_LeftUpPanel::RefreshTaskAchieveBtn};
  // Has to be set before ShowFunc, because ShowButtons reads it and its default of false would
  // keep the house button hidden.
  _canShowHouseSwitchBtn = CanSelectHouse();
  ShowFunc();
}

void StaffUI_LeftUpPanel::OnDestroy() {
  *StaffTaskManager::refreshEvent -= {this, &StaffUI_LeftUpPanel::RefreshTaskAchieveBtn};
}

void StaffUI_LeftUpPanel::ApplyTipSwitch() {
  if (StaffManager* hub = StaffManager::Instance()) hub->ShowHideAllBuyTip(showHideAllBuyTipBtn->IsShow());
}

void StaffUI_LeftUpPanel::ShowFunc() {
  ShowButtons(true);
  ShowGameShopBtn();
}

void StaffUI_LeftUpPanel::HideFunc() { ShowButtons(false); }

void StaffUI_LeftUpPanel::ShowButtons(bool show) {
  // Remembered for RefreshTaskAchieveBtn: a task refresh during a story must not bring the house
  // button back among hidden ones.
  _needShowBtn = show;
  // The tap uses View_Setting directly, so without that view the button stays hidden.
  settingBtn->SetActive(show && StaffView_MainUI::View_Setting);
  showHideAllBuyTipBtn->Object()->SetActive(show);
  houseSwitchBtn->SetActive(show && _canShowHouseSwitchBtn);
  gameShopBtn->SetActive(show && StaffView_MainUI::View_GameShop);
}

void StaffUI_LeftUpPanel::ShowGameShopBtn() {
  // A locked shop keeps its button visible but disabled, with the child "ButtonShopUnlock" shown
  // on it.
  const bool isOpen = StaffSaveData::IsFunctionUnlock(EFunction::商城系统);
  gameShopBtn->Need<engine::Button>()->SetEnabled(isOpen);
  gameShopBtn->NeedChild("ButtonShopUnlock")->SetActive(!isOpen);
  RefreshShopRedDot();
}

void StaffUI_LeftUpPanel::RefreshShopRedDot() {
  gameShopBtn->NeedChild("dot")->SetActive(StaffSaveData::isShopFreshRedDot());
}

void StaffUI_LeftUpPanel::RefreshTaskAchieveBtn(Component* sender, int taskId) {
  _canShowHouseSwitchBtn = CanSelectHouse();
  houseSwitchBtn->SetActive(_canShowHouseSwitchBtn && _needShowBtn);
}

void StaffUI_LeftUpPanel::ForceShowFurnitureBuyUI() {
  if (!showHideAllBuyTipBtn->IsShow()) showHideAllBuyTipBtn->ChangeState(SwitchButton::Estate::Show);
}

void StaffUI_SidePanel::Describe(Type<StaffUI_SidePanel>& type) {
  type.Fields<&StaffUI_SidePanel::moneyMultipleBtn, &StaffUI_SidePanel::raceEventBtn>();
}
DESCRIBED(StaffUI_SidePanel);

void StaffUI_SidePanel::Init() {
  OnTap(moneyMultipleBtn,
        [] { StaffView_MainUI::Instance()->OpenInTurn(StaffView_MultiBenifitMoney::kPath); });
  OnTap(raceEventBtn, MetaHandler::RaceEvent::ShowPopup);
  // Both are hidden before CheckUpdate, so that a button which the check turns on isn't turned off
  // again.
  moneyMultipleBtn->SetActive(false);
  raceEventBtn->SetActive(false);
  GameGlobalBuffSender::CheckUpdate();
}

DESCRIBED(StaffUI_TaskButton);

void StaffUI_TaskButton::OnFrame() {
  const Ref<StaffManager> hub = StaffManager::Instance();
  if (!hub || !hub->roleLogic) return;
  // Starts from the drawn position and adds two units: a role drawn at height 0 gets its mark at
  // height 2, which is then converted to the screen.
  const Vec3 overHead = engine::DrawnPosition(hub->roleLogic->Object()) + kUp * kTaskButtonHeight;
  Object()->SetPosition(UI::WorldPosConvertToScreenPos(overHead));
}
