// The small panels of the house's HUD.
#pragma once

#include "framework/engine_names.h"

class SwitchButton;

// The left column: settings, the eye that hides the tips of bought furniture, the houses, the shop.
class StaffUI_LeftUpPanel : public Component {
 public:
  Ref<SceneObject> settingBtn, houseSwitchBtn, gameShopBtn;
  Ref<SwitchButton> showHideAllBuyTipBtn;

  void Init();
  void Show() { Object()->SetActive(true); }
  void Hide() { Object()->SetActive(false); }
  void ShowFunc();
  void HideFunc();  // hides all buttons, for a story that then presents one of them

  void ShowGameShopBtn();  // shows it locked or unlocked
  void RefreshShopRedDot();
  void RefreshTaskAchieveBtn(Component* sender, int taskId);  // only updates houseSwitchBtn
  void ForceShowFurnitureBuyUI();

  static void Describe(Type<StaffUI_LeftUpPanel>& type);
  void OnDestroy() override;

 private:
  void ApplyTipSwitch();
  void ShowButtons(bool show);

  bool _canShowHouseSwitchBtn = false;
  bool _needShowBtn = true;
};

// The right column. The money offer and the race show their own buttons when they are due.
class StaffUI_SidePanel : public Component {
 public:
  Ref<SceneObject> moneyMultipleBtn, raceEventBtn;

  void Init();
  void Show() { Object()->SetActive(true); }
  void Hide() { Object()->SetActive(false); }
  void ShowFunc() {}  // stories leave this column alone
  void HideFunc() {}

  static void Describe(Type<StaffUI_SidePanel>& type);
};

// A mark over the player's head. Nothing shows it at present.
class StaffUI_TaskButton : public Component {
 public:
  void Init() { Hide(); }
  void Show() { Object()->SetActive(true); }
  void Hide() { Object()->SetActive(false); }

  void OnFrame() override;
};
