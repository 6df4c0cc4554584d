#pragma once

#include "framework/vela/singleton.h"

class StaffActivity_SkinExchange;

// The house's timed offers. At present there is only one, the skin exchange.
class StaffActivityManager : public SingletonBehaviour<StaffActivityManager> {
 public:
  Ref<StaffActivity_SkinExchange> activitySkinExchange;

  void OnWake() override;
};
