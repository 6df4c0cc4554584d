#pragma once

#include "level/props/prop_kinds.h"

namespace engine {
class Animator;
}

// A button at the side of the HUD for a prop that the level offers: free on the prop's first day, later for
// an advert.
class SideButtonItem : public Component {
 public:
  Ref<engine::Image> icon_Image;
  Ref<engine::Image> button_Fill;  // shows how much longer the tool cart will wait
  Ref<SceneObject> button_Bg;
  Ref<SceneObject> ad_Obj, AdLoad_Obj;
  Ref<SceneObject> TouchAction;
  Ref<engine::Animator> m_Animator;  // makes the button appear and disappear

  bool FreeOnce = false;  // true once the free use of the prop is spent

  void Init_MultipleItem(int index, int propId);
  void Init_SingleItem(int propId, int index);  // uses `index` only if the button has none yet
  int GetIndex(int propId) const { return _itemsType == static_cast<EItemsType>(propId) ? _itemIndex : -1; }
  void FreshButtonState();
  void UIShowOrHide(bool flag);
  void UpdateSideFill(float value);
  void ShowFillObj(bool flag);
  void OnClickButton();  // gives the prop; call it once it has been paid for
  void AdLoadCbk(bool flag);

  static void Describe(Type<SideButtonItem>& type);
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Answer();

  int _itemIndex = 0;
  EItemsType _itemsType = EItemsType::None;
  bool _unlockAndFree = false;
  bool isOnOffer_ = false;  // false once the player has taken the prop
};
