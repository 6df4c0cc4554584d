#pragma once

#include "framework/vela/singleton.h"

class StaffActivity_SkinExchange;

// Keeps the house's timed offers while its scene is loaded.
class StaffActivityManager : public SingletonBehaviour<StaffActivityManager> {
 public:
  Ref<StaffActivity_SkinExchange> activitySkinExchange;

  void OnWake() override;
};
