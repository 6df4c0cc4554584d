#pragma once

#include <memory>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine

// A dot for each day's work on the current house: done, today, still to come.
class World_StepUI : public Component {
 public:
  std::vector<std::shared_ptr<engine::Sprite>> img_step;  // later, current, done
  std::vector<Ref<engine::Image>> steps;                  // if empty, filled with the images below the row

  void UpdateStepIcon(int currentStep, int totalStep);  // counted from 1

  static void Describe(Type<World_StepUI>& type);
};
