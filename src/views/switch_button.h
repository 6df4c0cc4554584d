#pragma once

#include "framework/delegate.h"
#include "framework/engine_names.h"

namespace engine {
class Button;
}

// A toggle made of two buttons, of which one is visible.
class SwitchButton : public Component {
 public:
  enum class Estate { Show, Hide };
  using AddEventHandler = DelegateChain<>;

  Ref<engine::Button> btn_1;         // visible in the state Show
  Ref<engine::Button> btn_2;         // visible in the state Hide
  AddEventHandler AddEventListener;  // called after every ChangeState

  Estate State() const { return _state; }
  bool IsShow() const { return _state == Estate::Show; }
  void ChangeState(Estate state);

  static void Describe(Type<SwitchButton>& type);
  void OnWake() override;

 private:
  void Tap(Estate state);

  Estate _state = Estate::Show;
};
DESCRIBED_ENUM(SwitchButton::Estate, Show, Hide)
