#pragma once

#include "framework/vela/singleton.h"

class StaffFurnitureNode;

// Leads the player to where the current task can be done: the camera shows the furniture to buy, or a hand
// points at the Play button or at the list of houses.
class StaffTaskGoToGuide : public SingletonBehaviour<StaffTaskGoToGuide> {
 public:
  static constexpr float kNoRadius = -1;  // uses the house's own setting

  // These replace the house's distances for the buy tips. Nothing sets them at present.
  float innerRadius = kNoRadius;
  float outerRadius = kNoRadius;

  void Go();
  void GoToGuide(int taskId);
  void GuideUnlockFurniture(int houseId, int furnitureID);
  void GuideUnlockHouseAllFurniture(int houseId, bool isFirstBuy);
  void GuideFurnitureMoveCamera(Vec3 targetPos);
  void ShowGoGuideToDay();
  void ShowGoGuideToSwitchHouse();
  void HideFinger();

  // The furniture to buy next for this task. Null if that is in another house, or if the task needs none.
  static StaffFurnitureNode* FurnitureFor(int taskId);
  // Returns the next purchase in the last open room that has something to offer. With `isFirstBuy`, only
  // groups from which nothing has been bought yet count.
  static StaffFurnitureNode* GetUnlockAndNotBoughtMinPriceFurniture(bool isFirstBuy);

  void OnDestroy() override;

 private:
  void LeadTo(const StaffFurnitureNode* group);  // null leads to the list of houses
  void ShowHand(Ref<SceneObject> button, float turn);

  Ref<SceneObject> _view_TaskGoToGuide;  // created by the first Go
  Ref<SceneObject> _goGuideObj;
  Vec3 _initGoGuideAngle{};
  RoutineHandle showing_;
};
