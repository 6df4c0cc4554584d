/*
 * Shows one line of story speech at a time in a bubble that stays with its speaker. Show and
 * ShowContent both go through Open, which stops whatever the previous line left running before it
 * sets up the new one. Show then starts TypeAndWait, which types the text, waits for a tap, closes
 * the bubble and calls back. Taps reach that routine only through _isClickNext, which OnClickNext
 * sets and the routine clears.
 */
#include "staff/stories/staff_view_dialog.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/text.h"
#include "engine/scene/drawn_place.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "state/feed_back_manager.h"

namespace {

constexpr char kView[] = "Assets/GameStaff/Prefab/UI/StaffView_Dialog.prefab";
constexpr float kOpenSeconds = 0.3f;
constexpr float kCloseSeconds = 1;

}  // namespace

void StaffView_Dialog::Describe(Type<StaffView_Dialog>& type) {
  type.Fields<&StaffView_Dialog::speed, &StaffView_Dialog::rectTrans, &StaffView_Dialog::_text,
              &StaffView_Dialog::_ani, &StaffView_Dialog::_btn, &StaffView_Dialog::hint_>();
  type.Calls<&StaffView_Dialog::OnClickNext>();
}
DESCRIBED(StaffView_Dialog);

Ref<StaffView_Dialog> StaffView_Dialog::Instance() {
  if (!*_instance) {
    StaffView_Dialog* view = UI::NeedView<StaffView_Dialog>(kView, UI::Layer::top);
    // Puts the dialog behind the transition between scenes, if that is open.
    view->Object()->SetIndex(view->Object()->Parent()->ChildCount() - 2);
    view->Hide();
    _instance = view;
  }
  return *_instance;
}

Ref<StaffView_Dialog> StaffView_Dialog::Shown() {
  return *_instance && (*_instance)->Object()->IsActiveSelf() ? _instance->Get() : nullptr;
}

void StaffView_Dialog::Show(std::string text, SceneObject* target, Vec3 offset, std::function<void()> cbk) {
  Open(text, target, offset, true);
  _cbk = std::move(cbk);
  textRoutine = StartRoutine(TypeAndWait());
}

void StaffView_Dialog::ShowContent(std::string text, SceneObject* target, Vec3 offset) {
  Open(text, target, offset, false);
  _text->SetVisibleLetters(engine::Text::kAllLetters);
}

void StaffView_Dialog::Open(std::string_view text, SceneObject* target, Vec3 offset, bool takesTaps) {
  // A routine left from the previous line would otherwise go on to hide this one.
  textRoutine.Stop();
  hideRoutine.Stop();
  Object()->SetActive(true);
  _btn->Object()->SetActive(takesTaps);
  _btn->SetInteractable(true);
  hint_->SetActive(false);
  PlayAni("Show");
  _text->SetText(text);
  _targetTrans = target;
  _offset = offset;
  FollowSpeaker();
}

Routine StaffView_Dialog::TypeAndWait() {
  _isClickNext = false;
  _text->SetVisibleLetters(0);
  co_await Seconds(kOpenSeconds);

  co_await Speak();
  _text->SetVisibleLetters(engine::Text::kAllLetters);
  // Uses up a tap that cut the typing short, so that closing takes another.
  _isClickNext = false;
  hint_->SetActive(true);
  co_await Until([this] { return _isClickNext; });

  hint_->SetActive(false);
  _btn->SetInteractable(false);  // this text needs no more taps
  PlayAni("Hide");
  co_await Seconds(kCloseSeconds);
  // Taken out before Hide, which clears _cbk. The call comes after Hide because it may show the
  // next line, which a later Hide would close.
  const std::function<void()> cbk = std::move(_cbk);
  Hide();
  if (cbk) cbk();
}

Routine StaffView_Dialog::Speak() {
  const engine::HeldFace face(_targetTrans ? _targetTrans->GetInChildren<engine::Animator>() : nullptr,
                              "talk");
  const int length = _text->LetterCount();
  float t_t = 0;
  while (!_isClickNext && _text->VisibleLetters() < length) {
    t_t += Time::FrameSeconds();
    // At speed 1, a text of 40 letters shows 10 after 0.25 seconds. The minimum caps the last
    // frame, which can overshoot.
    _text->SetVisibleLetters(std::min(ToInt(speed * (t_t * length)), length));
    co_await NextFrame();
  }
}

void StaffView_Dialog::OnClickNext() {
  // Until the routine clears the flag, further taps give no feedback.
  if (std::exchange(_isClickNext, true)) return;
  FeedBackManager::Instance()->ClickBtn();
}

void StaffView_Dialog::Hide() {
  _cbk = nullptr;
  lastAniName = {};  // hiding resets the animator
  Object()->SetActive(false);
}

void StaffView_Dialog::HideFromAni() {
  if (hideRoutine.IsRunning() || !Object()->IsActiveSelf()) return;
  PlayAni("Hide");
  hideRoutine = Delay(this, kCloseSeconds, [this] { Hide(); });
}

void StaffView_Dialog::PlayAni(std::string_view aniName) {
  // A line that replaces an open one keeps the bubble open without replaying its entrance.
  if (aniName == lastAniName) return;
  // Keeps only a view of the name, so callers must pass strings that outlive the call, such as
  // literals.
  lastAniName = aniName;
  Tools::PlayTriggerAni(_ani, aniName);
}

void StaffView_Dialog::FollowSpeaker() {
  if (_targetTrans)
    rectTrans->SetPosition(UI::WorldPosConvertToScreenPos(engine::DrawnPosition(_targetTrans) + _offset));
}
