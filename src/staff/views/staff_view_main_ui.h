#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "framework/tessel/ui.h"
#include "framework/vela/singleton.h"
#include "staff/views/hud_hold.h"

class StaffUI_ButtonDownProp;
class StaffUI_Gift;
class StaffUI_LeftUpPanel;
class StaffUI_SidePanel;
class StaffUI_TaskButton;
class StaffUI_TopProgressBar;
class StaffView_AchieveTask;
class StaffView_Activity_SkinExchange;
class StaffView_ChangeSkin;
class StaffView_FurnitureChoose;
class StaffView_SkinManualPanel;

// A window of the house that takes the HUD's place while it is open. Show and Hide activate and deactivate
// its object.
class StaffPopup : public Component {
 public:
  virtual void Init() {}
  virtual void Show() = 0;
  virtual void Hide() = 0;
};

// A window that ShowRecordView opens by its type. It doesn't hide the HUD.
class RecordView : public Component {
 public:
  void BaseShow();
  void BaseHide();

 protected:
  virtual void Show() = 0;
  virtual void Hide() {}
};

// The house's interface: the panels of the HUD, the windows, and the holds that hide the HUD. A window that
// the view's file doesn't name is null.
class StaffView_MainUI : public SingletonBehaviour<StaffView_MainUI> {
 public:
  static inline Ref<SceneObject> MetaUI;       // parent of the furniture choice
  static inline Ref<SceneObject> TempUILayer;  // hidden with the experience bar
  static inline Ref<SceneObject> TempBuyFurnitureUILayer;
  // Contains the arrows along the screen's edge, which point to buy tips that are off screen or covered.
  static inline Ref<SceneObject> TempBuyFurnitureGuideUILayer;
  static inline Ref<SceneObject> TempLockUILayer;
  static inline Ref<SceneObject> UINode_RoomLockTip;  // hidden; each locked room shows a copy

  static inline Ref<StaffUI_TopProgressBar> UI_TopProgressBar;
  static inline Ref<StaffUI_TaskButton> UINode_TaskTipBtn;
  static inline Ref<StaffUI_ButtonDownProp> UI_ButtonDownProp;
  static inline Ref<StaffUI_SidePanel> UI_SidePanel;
  static inline Ref<StaffUI_LeftUpPanel> UI_LeftUpPanel;

  static inline Ref<SceneObject> View_Setting;
  static inline Ref<StaffPopup> View_PhotoPop, View_GameShop;
  static inline Ref<StaffView_AchieveTask> View_TaskAchievePop;
  static inline Ref<StaffUI_Gift> UINode_Gift;
  static inline Ref<StaffView_ChangeSkin> View_ChangeSkin;
  static inline Ref<StaffView_SkinManualPanel> View_SkinManual;
  static inline Ref<StaffView_Activity_SkinExchange> View_SkinExchangePop;
  static inline Ref<StaffView_FurnitureChoose> View_FurnitureChoose;  // created on first use

  Ref<SceneObject> Special_Order_Button;  // StaffScene shows a copy of it above the mailbox
  Ref<SceneObject> Special_Order_Panel;

  // The HUD shows while there is no HudHold. Keep the hold for as long as the HUD must stay hidden.

  HudHold StartUnlockRoom() { return Hold(HudHold::Reach::Panels); }  // the experience bar stays
  HudHold HideMainUI() { return Hold(HudHold::Reach::Experience); }
  HudHold HideAllUI();  // also hides the currency bar
  // Shows the window, and hides the HUD until it closes, however that happens. Pass `close` if closing the
  // window takes more than deactivating it.
  void ShowInPlaceOfHud(SceneObject* window, std::function<void()> close = {});
  bool IsMainUIShown() const { return lastMainUIStatue; }

  // Queues something that needs the screen for itself: an offer, the task book, a story that is due. It opens
  // once the player has arrived in a house, nothing hides the HUD and no story plays. If the screen is free,
  // it opens at once.
  void OpenInTurn(std::function<void()> open);
  void OpenInTurn(const std::string& view);  // takes the path of a view, and loads the view if necessary
  // Opens a view now. Until the view hides or destroys itself, the HUD is hidden and the player can't move.
  // It is destroyed with this interface at the latest.
  SceneObject* OpenView(std::string_view path, UI::Layer layer = UI::Layer::game);
  bool IsTaken() const;  // a window is open, or the house is being changed

  void CameraMoveStart();  // hides the arrows that point to buy tips
  void CameraRevert();     // shows those arrows again

  // Windows. It is safe to show an open window again, or to hide a closed one.

  void ShowPhotoPop() { ShowPopup(View_PhotoPop); }
  void HidePhotoPop() { HidePopup(View_PhotoPop); }
  void ShowTaskAchievePop();
  void HideTaskAchievePop();
  void ShowActivitySkinExchangePop();
  void HideActivitySkinExchangePop();
  void ShowGameShop() { ShowPopup(View_GameShop); }
  void HideGameShop() { HidePopup(View_GameShop); }
  void ShowSpecialOrderUI();
  void HideSpecialOrderUI();
  void ShowChangeSkin();
  void ChangeSkinUI();
  void CloseChangeSkin();
  void HideAllPopUI();

  // `count` includes the variant that the group starts with, `furnitureNameList` doesn't.
  void ShowFurnitureChoose(int roomId, int furnitureGroupIndex, int count, const std::string& groupName,
                           const std::vector<std::string>& furnitureNameList);
  void HideFurnitureChoose();
  void ShowFireworksParticle();

  // These throw for a type that the view's file doesn't list.
  template <class T>
  void ShowRecordView() {
    Record<T>().BaseShow();
  }
  template <class T>
  void HideRecordView() {
    Record<T>().BaseHide();
  }

  static void Describe(Type<StaffView_MainUI>& type);
  void OnWake() override;
  void OnDestroy() override;
  void OnLateFrame() override { TryShowMainUI(); }

 private:
  friend class HudHold;

  struct Holder {
    HudHold hold;
    std::optional<Ref<SceneObject>> window;  // if set, the hold lasts while this window is open
    std::function<void()> close;

    bool IsOpenWindow() const { return window && *window && (*window)->IsActiveSelf(); }
  };

  template <class T>
  RecordView& Record() const {
    for (RecordView* view : _recordViews) {
      if (dynamic_cast<T*>(view)) return *view;
    }
    throw std::out_of_range("no such record view");
  }

  void Publish() const;
  void Init();
  HudHold Hold(HudHold::Reach reach);
  void TryShowMainUI();
  bool GiveNextTurn();
  void ShowPanels(bool show);
  void ShowPopup(StaffPopup* popup);
  void HidePopup(StaffPopup* popup);

  Ref<SceneObject> _MetaUI, _TempUILayer, _TempBuyFurnitureUILayer, _TempBuyFurnitureGuideUILayer,
      _TempLockUILayer, _UINode_RoomLockTip, _View_Setting, _UI_FireworksParticle;
  Ref<StaffUI_TopProgressBar> _UI_TopProgressBar;
  Ref<StaffUI_TaskButton> _UINode_TaskTipBtn;
  Ref<StaffUI_ButtonDownProp> _UI_ButtonDownProp;
  Ref<StaffUI_SidePanel> _UI_SidePanel;
  Ref<StaffUI_LeftUpPanel> _UI_LeftUpPanel;
  Ref<StaffPopup> _View_PhotoPop, _View_GameShop;
  Ref<StaffView_AchieveTask> _View_TaskAchievePop;
  Ref<StaffUI_Gift> _UINode_Gift;
  Ref<StaffView_ChangeSkin> _View_ChangeSkin;
  Ref<StaffView_SkinManualPanel> _View_SkinManual;
  Ref<StaffView_Activity_SkinExchange> _View_SkinExchangePop;
  std::vector<Ref<RecordView>> _recordViews;

  std::vector<Holder> holders_;
  std::deque<std::function<void()>> turns_;
  std::set<std::string> awaitedViews_;  // views being loaded; a second tap must not open one twice
  std::vector<Ref<SceneObject>> ownViews_;
  bool isStale_ = false;    // a hold has ended since the HUD was last updated
  int showMainUICount = 0;  // 1 minus the number of holds at the last update
  bool isCurrencyHeld_ = false;
  bool lastMainUIStatue = false;
  RoutineHandle fireworksEnd_;
};
