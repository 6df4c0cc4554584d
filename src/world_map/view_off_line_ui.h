#pragma once

#include "framework/engine_names.h"

class View_WorldUI;
namespace engine {
class Rectangle;
class Text;
}  // namespace engine

// Gold for the time that the player was away. It is saved when the panel opens. An advert multiplies it.
class View_OffLineUI : public Component {
 public:
  void UseCommonPanel();
  void AddButtonEvent();
  void RemoveButton();
  void ShowGoldFx(const engine::Rectangle* buttonPos, float rate);  // also closes the panel
  void PlayAudioAndViberation();
  void AdLoadCbk(bool hasAd) { AdLoad_Obj->SetActive(!hasAd); }
  Routine IE_ShowNoThanks();

  Ref<SceneObject> CurrGold;  // where the gold flies to
  Ref<SceneObject> CloseView2_Btn, Ad_Btn, AdLoad_Obj;
  Ref<engine::Text> Price, AdPrice;
  Ref<engine::Text> Gold_Text, Diamond_Text;  // belong to the currency bar
  Ref<engine::Rectangle> CurrGoldRt, AdButtonRt, PriceViewRt;
  RoutineHandle showNoThanks;
  uint64_t gold = 0;
  uint64_t currGold = 0;  // the player's gold before these earnings
  float secondTime = 0;
  float adRate = 2;
  Ref<View_WorldUI> worldUI;

  static void Describe(Type<View_OffLineUI>& type);
  void OnEnable() override;
  void OnDisable() override;
  void OnPause(bool paused) override;

 private:
  void CountEarnings();
  uint64_t ExtraAt(float rate) const;
  void WatchAdvert();

  bool isTaken_ = false;
};
