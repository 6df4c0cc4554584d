#pragma once

#include "engine/interface/button.h"
#include "engine/interface/image.h"

namespace engine {

// Sets a value from 0, at the left edge of its rectangle, to 1, at the right edge.
class Slider : public Component, public PointerHandler {
 public:
  Ref<Image> fill;          // may be null
  Ref<SceneObject> handle;  // a child that marks the value; may be null
  bool interactable = true;
  std::vector<ClickBinding> onValueChanged;  // runs when the player moves the slider, not after SetValue

  float Value() const { return value_; }
  void SetValue(float value);

  bool Handles(PointerEventKind kind) const override;
  void OnPointer(const PointerEvent& event) override;
  static void Describe(Type<Slider>& type);
  void OnEnable() override { SetValue(value_); }

 private:
  float value_ = 0;
};

}  // namespace engine
