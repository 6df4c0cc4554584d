#pragma once

#include "framework/engine_names.h"

// On a button of the HUD that the player gets to know on a day of its own: until then nobody sees it, and on
// that day a hand points at it, until he has pressed it.
class HudNewcomer : public Component {
 public:
  int day = 1;
  bool hand = true;  // without it, a story points at the button

  void Show(bool show = true);

  static void Describe(Type<HudNewcomer>& type);
  void OnStart() override;
  void OnEnable() override;

 private:
  bool IsNewToday() const;
  Routine Introduce();

  bool isIntroduced_ = false;
};
