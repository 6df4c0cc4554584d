#pragma once

#include "framework/engine_names.h"

namespace engine {
class Text;
}

// Offers the money buff: for free the first time, then for an advert.
class StaffView_MultiBenifitMoney : public Component {
 public:
  static constexpr char kPath[] = "Assets/GameStaff/Prefab/UI/StaffView_MultiBenifitMoney.prefab";

  void Function_GetReward(bool isFirstFree);
  void Function_CloseView();
  void CoinsShowFunction() {}  // the buff is not sold for coins at present

  static void Describe(Type<StaffView_MultiBenifitMoney>& type);
  void OnEnable() override;
  void OnStart() override;

 private:
  Ref<SceneObject> Obj_FreeGet, Obj_CoinsConsume;  // Obj_CoinsConsume is for the advert
  Ref<SceneObject> close_Mask, close_Button;       // may be null
  Ref<engine::Text> txt_ViewDesc, txt_MultiplierRate, txt_BuyTimeLimit;
};
