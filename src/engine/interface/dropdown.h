#pragma once

#include <string>
#include <vector>

#include "engine/interface/button.h"
#include "engine/interface/text.h"

namespace engine {

// Shows one of its options; a tap lays all of them over the canvas to choose from.
class Dropdown : public Component, public PointerHandler {
 public:
  static constexpr int kNone = -1;

  std::vector<std::string> options;
  Ref<Text> label;
  Ref<SceneObject> list;  // hidden, with a layout and one child that has a text: the model of an option
  std::vector<ClickBinding> onValueChanged;  // by the finger, not by SetValue

  int Value() const { return value_; }
  void SetValue(int index);          // kept within kNone and the last option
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
  Ref<SceneObject> cover_;  // of the whole canvas, with the open list on it
};

}  // namespace engine
