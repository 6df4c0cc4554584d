#pragma once

#include "level/work/surface/area_step.h"

class Src_RolePaintPouringCement;
class Src_TargetPaint;

// Pouring a cement floor in every room. Buckets are filled at the sacks outside the door.
class Step_PaintPouringCement : public AreaStep {
 public:
  static constexpr char kBucketTrigger[] = "BucketTrigger";

  std::vector<Ref<Src_TargetPaint>> renderPaint;  // one for each room
  Ref<SceneObject> addToolsTriggerObj;
  bool isInit = false;  // nobody pours before this is set

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitConfTools() override;
  void InitRole(Src_BaseRoleControl* role) override;
  void SelfUpdate() override;
  void SelfFixedUpdate() override;
  void UpgradeCapacity() override;
  void UpgradeTools() override;
  void UpgradeRoleAndToolCart() override;
  void CleanItems() override;

 private:
  void InitRender();
  Src_RolePaintPouringCement* PlayersBucket() const;  // null before InitRole
};
