#pragma once

#include "level/props/prop_kinds.h"

namespace engine {
class Text;
}

// The offer of a prop that the player has walked into: free on the prop's first day, later for an advert.
class View_PropsUI : public Component {
 public:
  static constexpr char kPath[] = "Assets/Game/UI/View_PropsUI.prefab";

  Ref<SceneObject> hideView2;  // declines the offer; appears after a while
  Ref<SceneObject> oneBtn;     // the parent of the next three
  Ref<SceneObject> free1, Ad1, Ad1Load_Obj;
  Ref<engine::Image> propImage;
  Ref<engine::Text> propName_Text;
  Ref<engine::Text> propEffect_Text, money_Text, diamond_Text;  // only one of them is shown
  Ref<SceneObject> showTime_Obj;
  Ref<engine::Text> showTime_Text;

  void Init(EItemsType kind);  // call it after activating the view
  void GetPropEffect();        // accepts the offer
  void HidePropsUI();
  void AdLoadCbk(bool hasAd) { Ad1Load_Obj->SetActive(!hasAd); }

  static void Describe(Type<View_PropsUI>& type);
  void OnWake() override;
  void OnDisable() override;

 private:
  void DescribeProp();
  void ShowButtons();
  void Decline();
  void WatchAdvert();

  EItemsType _itemsType = EItemsType::None;
};
