#pragma once

#include "engine/scene/scene_object.h"
#include "framework/vela/singleton.h"

// The level's upgrade area.
class UpgradeManager : public SingleTemplate<UpgradeManager> {
 public:
  bool EnableUpgrade() const;  // the saved gold pays for the cheapest upgrade

  engine::Ref<engine::SceneObject> addToolsTriggerObj;  // none while the level has no such area
};
