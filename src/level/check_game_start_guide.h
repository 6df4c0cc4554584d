#pragma once

#include "framework/engine_names.h"

// Delays the work until the player has taken control. Reached through LaunchComs::GetCom.
class CheckGameStartGuide : public Component {
 public:
  // Shows the step's tip. At the player's first move it runs `action` and destroys this component.
  void PlayerGetControll(std::function<void()> action);

  static void Describe(Type<CheckGameStartGuide>& type);

 private:
  Routine WaitForFirstMove(std::function<void()> action);
};
