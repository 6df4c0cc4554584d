/*
 * Lays out the row of day dots. Each update sizes the row for the steps that count, spreads the
 * dots evenly around its middle, and gives each dot a sprite, scale and number by whether its step
 * lies before, at or after the current one. The list of images is gathered only when it is empty.
 */
#include "views/world_step_ui.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"

namespace {
constexpr int kLater = 0, kCurrent = 1, kDone = 2;
constexpr float kPitch = 78;     // from dot to dot
constexpr float kEndRoom = 110;  // added to the row's width for its two ends
constexpr float kCurrentScale = 1.25f;
}  // namespace

void World_StepUI::Describe(Type<World_StepUI>& type) {
  type.Fields<&World_StepUI::img_step, &World_StepUI::steps>();
}
DESCRIBED(World_StepUI);

void World_StepUI::UpdateStepIcon(int currentStep, int totalStep) {
  if (steps.empty()) {
    for (engine::Image* image : Object()->GetAllInChildren<engine::Image>(true)) {
      if (image->Object() != Object()) steps.push_back(image);
    }
  }
  // With 5 steps and 7 dots this is 5, and the row becomes 78 * 4 + 110 = 422 wide.
  const int shown = std::clamp<int>(totalStep, 1, std::ssize(steps));
  engine::Rectangle* row = Need<engine::Rectangle>();
  row->SetSize({kPitch * (shown - 1) + kEndRoom, row->Size().y});

  for (int step = 1; step <= std::ssize(steps); step++) {
    const Ref<engine::Image> image = steps[step - 1];
    SceneObject* dot = image->Object();
    dot->SetActive(step <= totalStep);
    image->SetSprite(img_step.at(step < currentStep ? kDone : step == currentStep ? kCurrent : kLater));
    // With 5 dots shown, the first sits at 78 * (1 - 3) = -156, the third at 0 and the fifth at
    // 156.
    dot->SetLocalPosition({kPitch * (step - (shown + 1) / 2.0f), 0, 0});
    dot->SetLocalScale(kOne * (step == currentStep ? kCurrentScale : 1));
    if (engine::Text* number = dot->GetInChildren<engine::Text>()) {
      number->SetText(step < currentStep ? "" : Concat(step));
    }
  }
}
