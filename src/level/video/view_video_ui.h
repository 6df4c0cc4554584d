#pragma once

#include "framework/engine_names.h"

namespace engine {
class Text;
}

// The video build's upgrade button. It works even without enough gold. The space key presses it too.
class View_VideoUI : public Component {
 public:
  void Init();
  void SetUpgradeLimit(int limit) { upgradeLimit = limit; }
  void UpgradeRole();

  Ref<SceneObject> levelUpBtn;
  Ref<engine::Text> levelUpText;
  int upgradeCount = 1;  // the next stage
  int upgradePrice = 1;  // the price of a stage is this times its number
  int upgradeLimit = 0;

  static void Describe(Type<View_VideoUI>& type);
  void OnFrame() override;

 private:
  void ShowPrice();
};
