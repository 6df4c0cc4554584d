#pragma once

#include "framework/vela/singleton.h"

// The level's upgrade area.
class UpgradeManager : public SingleTemplate<UpgradeManager> {
 public:
  bool EnableUpgrade() const;  // the saved gold pays for the cheapest upgrade
};
