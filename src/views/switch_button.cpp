/*
 * Keeps two buttons in step with one state: a tap gives feedback, then ChangeState swaps the
 * buttons and notifies the listeners.
 */
#include "views/switch_button.h"

#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "state/feed_back_manager.h"

void SwitchButton::Describe(Type<SwitchButton>& type) {
  type.Fields<&SwitchButton::btn_1, &SwitchButton::btn_2, &SwitchButton::_state>();
}
DESCRIBED(SwitchButton);

void SwitchButton::OnWake() {
  // Applies the state stored in the asset, which also notifies listeners that were added before
  // this object woke.
  ChangeState(_state);
  btn_1->AddListener([this] { Tap(Estate::Hide); });
  btn_2->AddListener([this] { Tap(Estate::Show); });
}

void SwitchButton::Tap(Estate state) {
  FeedBackManager::Instance()->ClickBtn();
  ChangeState(state);
}

void SwitchButton::ChangeState(Estate state) {
  _state = state;
  btn_1->Object()->SetActive(state == Estate::Show);
  btn_2->Object()->SetActive(state == Estate::Hide);
  AddEventListener();
}
