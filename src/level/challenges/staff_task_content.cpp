/*
 * Shows a line of speech over a role's head and takes it away again. The static calls look for a
 * bubble among the role's children, so one bubble is made at the first text and used again for
 * later ones. The bubble remembers its last animation trigger, and it disappears only some time
 * after its closing animation has begun.
 */
#include "level/challenges/staff_task_content.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "framework/tessel/res.h"
#include "framework/vela/tools.h"

namespace Vela::Staff {

namespace {
constexpr std::string_view kBubble = "Assets/GameStaff/Prefab/UI/StaffView_TaskContent.prefab";
constexpr Vec3 kAboveHead{0, 2, 0};
constexpr float kHideSeconds = 1;
constexpr float kSpeechSeconds = 1.2f;
}  // namespace

void StaffTaskContent::ShowTaskContent(SceneObject* role, std::string_view text) {
  StaffView_TaskText* bubble = role->GetInChildren<StaffView_TaskText>();
  if (!bubble) {
    SceneObject* made = Res::createObj(kBubble, role);
    if (!made) return;
    made->SetLocalPosition(kAboveHead);
    bubble = made->Need<StaffView_TaskText>();
  }
  bubble->ShowContent(text);
}

void StaffTaskContent::HideTaskContent(SceneObject* role) {
  if (StaffView_TaskText* bubble = role->GetInChildren<StaffView_TaskText>()) bubble->HideContent();
}

void StaffView_TaskText::ShowContent(std::string_view text) {
  root->SetActive(true);
  // A hide that is still waiting must be stopped, or it would switch the new text off within the
  // second.
  routine_hide.Stop();
  PlayAni("Show");
  _text->SetText(text);
  speech_.Stop();
  speech_ = StartRoutine(Speak());
}

// The text appears at once, but the speaker's mouth moves for a while.
Routine StaffView_TaskText::Speak() {
  const engine::HeldFace face(Object()->Parent()->GetInChildren<engine::Animator>(), "talk");
  co_await Seconds(kSpeechSeconds);
}

void StaffView_TaskText::HideContent() {
  // A repeated call must not restart the delay, or calls in quick succession would keep the bubble
  // open.
  if (routine_hide.IsRunning()) return;
  PlayAni("Hide");
  routine_hide = Delay(this, kHideSeconds, [this] { Hide(); });
}

void StaffView_TaskText::Hide() {
  root->SetActive(false);
  lastAniName.clear();  // a hidden animator forgets its state
}

void StaffView_TaskText::PlayAni(std::string_view trigger) {
  // New text in an open bubble therefore doesn't replay the opening animation.
  if (trigger == lastAniName) return;
  lastAniName = trigger;
  Tools::PlayTriggerAni(_ani, trigger);
}

void StaffView_TaskText::Describe(Type<StaffView_TaskText>& type) {
  type.Fields<&StaffView_TaskText::root, &StaffView_TaskText::_text, &StaffView_TaskText::_ani>();
}

}  // namespace Vela::Staff

DESCRIBED(StaffView_TaskText);
