#pragma once

#include <string>
#include <vector>

#include "engine/interface/button.h"
#include "engine/interface/text.h"

namespace engine {

// Shows the chosen option. A tap opens a list of all options on top of the canvas.
class Dropdown : public Component, public PointerHandler {
 public:
  static constexpr int kNone = -1;

  std::vector<std::string> options;
  Ref<Text> label;
  Ref<SceneObject> list;  // hidden; has a layout and one child with a text, which is copied for each option
  std::vector<ClickBinding> onValueChanged;  // runs when the player chooses, not after SetValue

  int Value() const { return value_; }
  void SetValue(int index);          // clamped to between kNone and the last option
  std::string SelectedText() const;  // empty for kNone

  bool Handles(PointerEventKind kind) const override { return kind == PointerEventKind::Click; }
  void OnPointer(const PointerEvent& event) override { Open(); }
  static void Describe(Type<Dropdown>& type);
  void OnWake() override { SetValue(value_); }
  void OnDisable() override { Destroy(cover_); }

 private:
  void Open();
  void Choose(int index);

  int value_ = 0;
  Ref<SceneObject> cover_;  // covers the whole canvas and has the open list on it
};

}  // namespace engine
