#pragma once

#include "framework/engine_names.h"

// Holds the work back until the player has taken control. Reached through LaunchComs::GetCom.
class CheckGameStartGuide : public Component {
 public:
  // Shows the step's tip. At the player's first move `action` runs, and this component goes.
  void PlayerGetControll(std::function<void()> action);

  static void Describe(Type<CheckGameStartGuide>& type);

 private:
  Routine WaitForFirstMove(std::function<void()> action);
};
