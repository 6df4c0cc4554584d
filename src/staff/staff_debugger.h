#pragma once

#include <string>

#include "framework/engine_names.h"

namespace Vela::Staff {

// The testers' panel in the house. It is disabled in all builds but Test.
class StaffDebugger : public Component {
 public:
  bool OpenGM = false;
  std::string giftId, giftCount = "1", taskId, aiSpdMultiplier;

  void OnStart() override;
  void OnDebugGui() override;

 private:
  void DrawItems();
  void DrawHouse();
  void DrawStories();
  void DrawSpecialOrder();
  void DrawSwitches();
  void GiveGift() const;
};

}  // namespace Vela::Staff

using Vela::Staff::StaffDebugger;
