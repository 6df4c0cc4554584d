/*
 * Decides when the HUD of the house shows, and opens and closes the windows that take its place.
 * Windows and callers add entries to one list, `holders_`. TryShowMainUI drops the entries that
 * have ended, lets a queued view open if none is left, and then brings the panels and the bars in
 * line with the rest. It runs when a hold starts or is released and again in each late frame, so a
 * window that deactivates itself is noticed too. The static fields must be filled by Publish
 * before Init, which works on them.
 */
#include "staff/views/staff_view_main_ui.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "characters/change_room.h"
#include "engine/assets/describe.h"
#include "engine/interface/rectangle.h"
#include "engine/particles/particle_emitter.h"
#include "framework/tessel/event_system.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_scene.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/shop/staff_ui_gift.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/tasks/staff_task_go_to_guide.h"
#include "staff/tasks/staff_view_achieve_task.h"
#include "staff/views/staff_hud_panels.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/views/staff_ui_top_progress_bar.h"
#include "staff/views/staff_view_furniture_choose.h"
#include "staff/wardrobe/staff_change_skin_stage.h"
#include "staff/wardrobe/staff_view_activity_skin_exchange.h"
#include "staff/wardrobe/staff_view_change_skin.h"
#include "staff/wardrobe/staff_view_skin_manual_panel.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/tables/new_config.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr char kFurnitureChoice[] = "Assets/GameStaff/Prefab/UI/StaffView_FurnitureChoosePopup_";
constexpr float kFireworksSeconds = 3;

// Null counts as closed, so callers can pass a window that the view's file doesn't name.
bool IsOpen(const Component* window) { return window && window->Object()->IsActiveSelf(); }

// Null while there is no manager, or while the manager has no house.
Ref<StaffScene> CurrentHouse() {
  const Ref<StaffManager> hub = StaffManager::Instance();
  return hub ? hub->curStaffScene.Get() : nullptr;
}

void HideTaskFinger() {
  if (const Ref<StaffTaskGoToGuide> guide = StaffTaskGoToGuide::Instance()) guide->HideFinger();
}

// Shows or hides the signs in the house, which belong to the HUD.
void ShowWorldSigns(bool show) {
  // Between two houses there are no signs to change, and the call does nothing.
  StaffScene* house = CurrentHouse();
  if (!house) return;
  if (show) {
    StaffManager::Instance()->ForceShowAllBuyTip();
  } else {
    StaffManager::Instance()->ForceHideAllBuyTip();
  }
  house->ShowSpecialOrderEntrance(show);
}

}  // namespace

// The object is activated before Show and deactivated after Hide, so both overrides run while it
// is active.
void RecordView::BaseShow() {
  Object()->SetActive(true);
  Show();
}

void RecordView::BaseHide() {
  Hide();
  Object()->SetActive(false);
}

void StaffView_MainUI::Describe(Type<StaffView_MainUI>& type) {
  using Hub = StaffView_MainUI;
  type.Fields<&Hub::_MetaUI, &Hub::_TempUILayer, &Hub::_TempBuyFurnitureUILayer,
              &Hub::_TempBuyFurnitureGuideUILayer, &Hub::_TempLockUILayer, &Hub::_UINode_RoomLockTip,
              &Hub::_UI_TopProgressBar, &Hub::_UINode_TaskTipBtn, &Hub::_UI_ButtonDownProp,
              &Hub::_UI_SidePanel, &Hub::_UI_LeftUpPanel, &Hub::_UI_FireworksParticle, &Hub::_View_Setting,
              &Hub::_View_ChangeSkin, &Hub::_UINode_Gift, &Hub::_View_PhotoPop, &Hub::_View_TaskAchievePop,
              &Hub::_View_SkinExchangePop, &Hub::_View_SkinManual, &Hub::_View_GameShop, &Hub::_recordViews,
              &Hub::Special_Order_Button, &Hub::Special_Order_Panel>();
}
DESCRIBED(StaffView_MainUI);

void StaffView_MainUI::OnWake() {
  SingletonBehaviour::OnWake();
  // Init reads the static fields, so they have to be filled first.
  Publish();
  Init();
}

void StaffView_MainUI::OnDestroy() {
  SingletonBehaviour::OnDestroy();
  for (const Ref<SceneObject>& view : ownViews_) DestroyNow(view.Get());
}

// Copies the loaded fields to the static ones, through which other classes reach the windows
// without an instance. Each new interface overwrites the values of the one before.
void StaffView_MainUI::Publish() const {
  MetaUI = _MetaUI;
  TempUILayer = _TempUILayer;
  TempBuyFurnitureUILayer = _TempBuyFurnitureUILayer;
  TempBuyFurnitureGuideUILayer = _TempBuyFurnitureGuideUILayer;
  TempLockUILayer = _TempLockUILayer;
  UINode_RoomLockTip = _UINode_RoomLockTip;
  UI_TopProgressBar = _UI_TopProgressBar;
  UINode_TaskTipBtn = _UINode_TaskTipBtn;
  UI_ButtonDownProp = _UI_ButtonDownProp;
  UI_SidePanel = _UI_SidePanel;
  UI_LeftUpPanel = _UI_LeftUpPanel;
  View_Setting = _View_Setting;
  View_ChangeSkin = _View_ChangeSkin;
  UINode_Gift = _UINode_Gift;
  View_PhotoPop = _View_PhotoPop;
  View_TaskAchievePop = _View_TaskAchievePop;
  View_SkinExchangePop = _View_SkinExchangePop;
  View_SkinManual = _View_SkinManual;
  View_GameShop = _View_GameShop;
  // The choice is created under `MetaUI` on first use. Null makes ShowFurnitureChoose create one
  // for this interface instead of using one that belonged to an earlier interface.
  View_FurnitureChoose = nullptr;
}

void StaffView_MainUI::Init() {
  // Skips null entries, since the view's file may leave these popups out. The panels that are
  // initialised without a test have to be there.
  const auto initAll = [](std::initializer_list<StaffPopup*> popups) {
    for (StaffPopup* popup : popups) {
      if (popup) popup->Init();
    }
  };
  UINode_TaskTipBtn->Init();
  if (View_Setting) View_Setting->SetActive(false);
  UINode_RoomLockTip->SetActive(false);
  initAll({View_ChangeSkin, View_PhotoPop});
  UI_ButtonDownProp->Init();
  UI_SidePanel->Init();
  UI_LeftUpPanel->Init();
  UINode_Gift->Init();
  View_TaskAchievePop->Init();
  initAll({View_GameShop});
  if (View_SkinExchangePop) View_SkinExchangePop->Init();
  _UI_FireworksParticle->SetActive(false);
  // The currency bar counts requests to show it, and its Init has made one. This takes that request back,
  // because TryShowMainUI makes its own.
  View_GoldAndDiamondUI::Instance()->RefreshObjShow(false);
  // Comes last because it shows the panels, which must have been initialised by then.
  // `showMainUICount` goes from 0 to 1 here, which makes the one request for the currency bar.
  TryShowMainUI();
}

// The HUD

void HudHold::Release() const {
  // Releasing twice is harmless: the second call ends here. The copy of the hold in `holders_`
  // shares the claim, so it sees the release as well.
  if (!IsHeld()) return;
  claim_->released = true;
  // Updates at once, so the HUD doesn't wait for the next late frame. The interface may already be
  // gone when a hold is released.
  if (const Ref<StaffView_MainUI> hub = StaffView_MainUI::Instance()) hub->TryShowMainUI();
}

HudHold StaffView_MainUI::Hold(HudHold::Reach reach) {
  const HudHold hold(reach);
  // The list keeps one copy and the caller gets another. Both refer to the same claim.
  holders_.push_back({.hold = hold});
  TryShowMainUI();
  return hold;
}

HudHold StaffView_MainUI::HideAllUI() {
  // Stops a running payment, which would open the furniture choice on top of the next view.
  if (StaffScene* house = CurrentHouse()) house->TryEndCost();
  return Hold(HudHold::Reach::Currency);
}

void StaffView_MainUI::ShowInPlaceOfHud(SceneObject* window, std::function<void()> close) {
  // A window has at most one entry, so showing it twice doesn't lower the count twice. The `close`
  // of the first call stays in force until that entry ends.
  if (std::ranges::none_of(holders_, [&](const Holder& holder) { return holder.window == window; }))
    holders_.push_back({HudHold(HudHold::Reach::Experience), window, std::move(close)});
  // The window must be active before the update, which would otherwise take its new entry for a
  // closed window and drop it.
  window->SetActive(true);
  TryShowMainUI();
}

// Also true while the settings or a record view cover the HUD without hiding it.
bool StaffView_MainUI::IsTaken() const {
  return !CurrentHouse() || !*MetaHandler::ChangeRoom::OpenData::canNav ||
         (View_Setting && View_Setting->IsActiveSelf()) ||
         std::ranges::any_of(holders_, &Holder::IsOpenWindow) ||
         std::ranges::any_of(_recordViews, [](const RecordView* view) { return IsOpen(view); });
}

void StaffView_MainUI::OpenInTurn(std::function<void()> open) {
  turns_.push_back(std::move(open));
  TryShowMainUI();
}

void StaffView_MainUI::OpenInTurn(const std::string& view) {
  // The path stays in the set while the view loads and while it waits for its turn. Further
  // requests in that time are dropped.
  if (!awaitedViews_.insert(view).second) return;
  Res::loadAddressableRes({view}, [self = Ref(this), view] {
    // The interface can be destroyed while the view loads.
    if (!self) return;
    self->OpenInTurn([self, view] {
      // From here on the view may be requested again, even while it is open.
      self->awaitedViews_.erase(view);
      self->OpenView(view);
    });
  });
}

SceneObject* StaffView_MainUI::OpenView(std::string_view path, UI::Layer layer) {
  SceneObject* view = UI::NeedView<engine::Rectangle>(path, layer)->Object();
  view->GetOrAdd<StaffNotCanOperate>();
  // NeedView can return a view that was opened before, which must not be listed a second time.
  if (std::ranges::count(ownViews_, view, &Ref<SceneObject>::Get) == 0) ownViews_.emplace_back(view);
  ShowInPlaceOfHud(view);
  return view;
}

// Opens at most one queued entry, and returns whether it took one from the queue. The caller then
// has to look at `holders_` again, because the entry may have opened a window.
bool StaffView_MainUI::GiveNextTurn() {
  if (turns_.empty() || !holders_.empty() || IsTaken() || StaffStoryManager::IsPlaying()) return false;
  const std::function<void()> open = std::move(turns_.front());
  // The entry leaves the queue before it runs. `open` usually leads back into TryShowMainUI, which
  // must not find the same entry again, and one that throws isn't repeated.
  turns_.pop_front();
  engine::Guarded(Object(), open);  // an exception in `open` must not stop the caller
  return true;
}

// The only place that decides which parts of the HUD show.
void StaffView_MainUI::TryShowMainUI() {
  // An entry with a window lasts exactly as long as the window is active, because no caller has a
  // copy of its hold. An entry without one ends when its hold is released or abandoned.
  const size_t ended = std::erase_if(holders_, [](const Holder& holder) {
    return holder.window ? !holder.IsOpenWindow() : !holder.hold.IsHeld() || holder.hold.IsAbandoned();
  });
  // Kept in a member because a queued view may open next and start another pass, which has to know
  // that a hold ended in this one.
  isStale_ |= ended > 0;
  if (GiveNextTurn()) return TryShowMainUI();  // first, or the HUD would come back for a moment
  // 1 without holds, 0 with one, -1 with two.
  const int count = 1 - static_cast<int>(holders_.size());
  const bool wasStale = std::exchange(isStale_, false);
  // The count alone isn't enough. If a hold that hides the currency bar ends and another that
  // hides just the panels begins, the count stays 0, yet the bars have to change.
  if (!wasStale && count == showMainUICount) return;
  Log("showMainUICount:", count, ", state:", lastMainUIStatue ? "True" : "False");

  // The reaches are ordered, and a wider one includes the narrower ones: a hold on the currency
  // bar also hides the experience bar and the panels.
  const auto isHeld = [this](HudHold::Reach reach) {
    return std::ranges::any_of(holders_,
                               [&](const Holder& holder) { return holder.hold.claim_->reach >= reach; });
  };
  // Goes step by step because the currency bar counts requests. From 1 to -1 it gets two calls
  // with false, and two calls with true on the way back.
  while (showMainUICount != count) {
    const bool rises = showMainUICount < count;
    showMainUICount += rises ? 1 : -1;
    View_GoldAndDiamondUI::Instance()->RefreshObjShow(rises);
  }
  // The message goes out when the state changes, not for each further hold with the same reach.
  if (const bool held = isHeld(HudHold::Reach::Currency); held != isCurrencyHeld_) {
    isCurrencyHeld_ = held;
    if (held) {
      Msg_GreenholdToStaff::HideCurrency();
    } else {
      Msg_GreenholdToStaff::ShowCurrency();
    }
  }
  TempUILayer->SetActive(!isHeld(HudHold::Reach::Experience));
  UI_TopProgressBar->Object()->SetActive(!isHeld(HudHold::Reach::Experience));
  // A second hold leaves the panels alone, since they are hidden already. `lastMainUIStatue`
  // starts as false, so the first pass without holds shows them.
  if (holders_.empty() != lastMainUIStatue) ShowPanels(holders_.empty());
}

void StaffView_MainUI::ShowPanels(bool show) {
  lastMainUIStatue = show;
  if (show) {
    UI_ButtonDownProp->Show();
    UI_SidePanel->Show();
    UI_LeftUpPanel->Show();
  } else {
    UI_ButtonDownProp->Hide();
    UI_SidePanel->Hide();
    UI_LeftUpPanel->Hide();
  }
  ShowWorldSigns(show);
  // The finger is hidden along with the panels, but showing the panels doesn't bring it back.
  if (!show) HideTaskFinger();
}

void StaffView_MainUI::CameraMoveStart() { TempBuyFurnitureGuideUILayer->SetActive(false); }
void StaffView_MainUI::CameraRevert() { TempBuyFurnitureGuideUILayer->SetActive(true); }

// Windows

void StaffView_MainUI::ShowPopup(StaffPopup* popup) {
  if (!popup) return;
  // This hold covers the time until the window has its own entry. Without it the HUD could return,
  // or a queued view could open, while Show runs.
  const HudHold opening = HideMainUI();
  popup->Show();
  // Show may decide not to open. Then no entry is added, and releasing `opening` brings the HUD
  // back.
  if (IsOpen(popup)) ShowInPlaceOfHud(popup->Object(), [this, popup = Ref(popup)] { HidePopup(popup); });
  opening.Release();
}

void StaffView_MainUI::HidePopup(StaffPopup* popup) {
  if (!IsOpen(popup)) return;
  popup->Hide();
  TryShowMainUI();
}

void StaffView_MainUI::ShowTaskAchievePop() {
  if (!IsOpen(View_TaskAchievePop)) View_TaskAchievePop->Show();
  ShowInPlaceOfHud(View_TaskAchievePop->Object(), [this] { HideTaskAchievePop(); });
}

void StaffView_MainUI::HideTaskAchievePop() {
  if (IsOpen(View_TaskAchievePop)) View_TaskAchievePop->Hide();
  // Runs even if the window was closed already, so that its entry goes now and not in the next
  // late frame.
  TryShowMainUI();
}

void StaffView_MainUI::ShowSpecialOrderUI() {
  // Without a `close`, HideAllPopUI just deactivates the panel.
  if (Special_Order_Panel) ShowInPlaceOfHud(Special_Order_Panel);
}

void StaffView_MainUI::HideSpecialOrderUI() {
  if (Special_Order_Panel) Special_Order_Panel->SetActive(false);
  TryShowMainUI();
}

void StaffView_MainUI::ShowActivitySkinExchangePop() {
  View_SkinExchangePop->Show();
  ShowInPlaceOfHud(View_SkinExchangePop->Object(), [this] { HideActivitySkinExchangePop(); });
}

void StaffView_MainUI::HideActivitySkinExchangePop() {
  if (IsOpen(View_SkinExchangePop)) View_SkinExchangePop->Hide();
  TryShowMainUI();
}

void StaffView_MainUI::ShowChangeSkin() {
  if (!View_ChangeSkin) return;
  // Works like ShowPopup, but the stage is shown together with the window, so closing has to go
  // through CloseChangeSkin.
  const HudHold opening = HideMainUI();
  ChangeSkinUI();
  if (IsOpen(View_ChangeSkin)) ShowInPlaceOfHud(View_ChangeSkin->Object(), [this] { CloseChangeSkin(); });
  opening.Release();
}

void StaffView_MainUI::ChangeSkinUI() {
  if (StaffChangeSkinStage* stage = StaffManager::Instance()->changeSkinStage) stage->Show();
  if (View_ChangeSkin) View_ChangeSkin->Show();
}

void StaffView_MainUI::CloseChangeSkin() {
  // A second call ends here, so the skin of the role is refreshed once per closing.
  if (!IsOpen(View_ChangeSkin)) return;
  StaffManager::Instance()->RefreshRoleSkin();
  View_SkinManual->Hide();
  HidePopup(View_ChangeSkin);
  if (StaffChangeSkinStage* stage = StaffManager::Instance()->changeSkinStage) stage->Hide();
}

// Closes the windows but leaves holds without a window in place. If a caller still has one, the
// HUD stays hidden afterwards.
void StaffView_MainUI::HideAllPopUI() {
  HideTaskFinger();
  HideFurnitureChoose();
  if (View_Setting) View_Setting->SetActive(false);
  if (IsOpen(UINode_Gift)) UINode_Gift->Hide();
  for (RecordView* view : _recordViews) {
    if (IsOpen(view)) view->BaseHide();
  }
  // Loops over a copy because each `close` runs TryShowMainUI, which erases entries from
  // `holders_`.
  for (const Holder& holder : std::vector(holders_)) {
    // Tested again for each entry, since an earlier `close` may have closed this window too.
    if (!holder.IsOpenWindow()) continue;
    if (holder.close) {
      holder.close();
    } else {
      (*holder.window)->SetActive(false);
    }
  }
  TryShowMainUI();
}

void StaffView_MainUI::ShowFurnitureChoose(int roomId, int furnitureGroupIndex, int count,
                                           const std::string& groupName,
                                           const std::vector<std::string>& furnitureNameList) {
  // Created once and then reused. The hotel mode uses the prefab that ends in "B.prefab", the
  // other mode the one that ends in "A.prefab".
  if (!View_FurnitureChoose) {
    const SceneObject* made = Res::createObj(
        Concat(kFurnitureChoice, *ABTestSetting::IsHotelMode ? "B" : "A", ".prefab"), &*MetaUI);
    if (!made) return;
    View_FurnitureChoose = made->Get<StaffView_FurnitureChoose>();
    View_FurnitureChoose->Init();
  }
  // An open choice keeps its group. A call for another group does nothing until the choice is
  // hidden.
  if (IsOpen(View_FurnitureChoose)) return;

  View_FurnitureChoose->Show(roomId, furnitureGroupIndex, count, groupName, furnitureNameList);
  EventSystem::goEvent(StaffEventName::On_Show_Furniture_BuyUI);
  // The story of the first purchase controls the camera itself.
  if (StaffStoryManager::IsPlaying(StaffStoryManager::kFirstPurchaseStory)) return;
  const Ref<StaffRoom> room = CurrentHouse()->GetRoomByRoomId(roomId);
  StaffVirtualCameraManager::ActiveLookFurniture(
      room->StaffFurnitureNodes().at(furnitureGroupIndex)->Middle(),
      StaffVirtualCameraManager::HideGuideCanNotOperateUI, /*canNotOperate=*/true);
}

void StaffView_MainUI::HideFurnitureChoose() {
  if (IsOpen(View_FurnitureChoose)) View_FurnitureChoose->Hide();
}

void StaffView_MainUI::ShowFireworksParticle() {
  // Without this, the timer of an earlier call would cut the new fireworks short. With a second
  // call after 2 seconds, they now end at 5 seconds instead of 3.
  fireworksEnd_.Stop();
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().喷彩带);
  _UI_FireworksParticle->SetActive(true);
  _UI_FireworksParticle->NeedInChildren<engine::ParticleEmitter>()->Play();
  fireworksEnd_ = Delay(this, kFireworksSeconds, [this] { _UI_FireworksParticle->SetActive(false); });
}
