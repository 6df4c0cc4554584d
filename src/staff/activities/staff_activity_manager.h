#pragma once

#include "framework/vela/singleton.h"

class StaffActivity_SkinExchange;

// Holds the house's timed offers while its scene is loaded. The skin exchange is the only one.
class StaffActivityManager : public SingletonBehaviour<StaffActivityManager> {
 public:
  Ref<StaffActivity_SkinExchange> activitySkinExchange;

  void OnWake() override;
};
