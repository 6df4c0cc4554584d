#pragma once

#include "framework/vela/singleton.h"

class Src_BaseRoleControl;
class View_GameUI;
class View_UpgradeUI;

// The area beside the door where the player buys upgrades. At present, only the build for promotional videos
// has it.
class UpgradeManager : public SingleTemplate<UpgradeManager> {
 public:
  Ref<SceneObject> addToolsTriggerObj;  // null while the level has no such area
  Ref<SceneObject> tips;                // the sign over the area
  Ref<View_UpgradeUI> upgradeUI;
  Ref<View_GameUI> gameUI;
  bool isInited = false;

  void Init();
  void AntiInit() { isInited = false; }
  void InitHouseTools();  // creates the area
  void InitYewcroftTools() {}
  void SelfUpdate() {}
  bool IsVisible() const;  // whether the sign is on screen; true without a sign

  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role);
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role);

 private:
  bool IsPlayerAtArea(const Collider* other, const Src_BaseRoleControl* role) const;
};
