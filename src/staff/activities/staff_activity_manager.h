#pragma once

#include "framework/vela/singleton.h"

class StaffActivity_SkinExchange;

// Holds the house's timed offers for as long as its scene lives.
class StaffActivityManager : public SingletonBehaviour<StaffActivityManager> {
 public:
  Ref<StaffActivity_SkinExchange> activitySkinExchange;

  void OnWake() override;
};
