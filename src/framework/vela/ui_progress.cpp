/*
 * Two kinds of bar that glide toward a target fill. The first is driven by its own routine; the
 * routine and the setters for its value end in Redraw, which snaps to the target, updates image
 * and texts and reports a full bar. The second is stepped by its owner: a running total becomes a
 * fraction of the current level, Advance moves the fill, and a full bar leads to LevelUp, which
 * starts the next level with the same total.
 */
#include "framework/vela/ui_progress.h"

#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/const_strings.h"
#include "framework/tessel/event_system.h"
#include "framework/vela/event_util.h"

namespace Vela::Common {
namespace {

float SignedSpeed(float shown, float target, float speed) {
  return target == shown ? 0 : target > shown ? speed : -speed;
}

}  // namespace

UIProgressOneLevel::UIProgressOneLevel(engine::Image* image, engine::Text* text, float speed, float current,
                                       float total)
    : progressBar(image), progressText(text), speedBaseLevel(speed) {
  InitProgress(current, total);
}

UIProgressOneLevel::~UIProgressOneLevel() {
  Log("~ UIProgressOneLevel 析构函数");
  m_update.Stop();
}

void UIProgressOneLevel::InitProgress(float current, float total) {
  m_update.Stop();
  isComplete = false;
  const std::weak_ptr<bool> life = life_;
  SetProgress(current, total);
  // SetProgress can send Complete, and a listener may destroy this bar. The weak pointer lives on
  // the stack, so it can be checked without touching a member.
  if (life.expired()) return;
  curExpProgress = targetExpProgress;
  if (progressBar && progressBar->Object()->IsActive()) m_update = progressBar->StartRoutine(Glide(this));
  Redraw();
}

void UIProgressOneLevel::SetProgress(float current, float total) {
  const float fraction = current / total;
  // Also rejects NaN (0 of 0), after which the bar would never fill again.
  if (!(fraction >= 0) || fraction == targetExpProgress) return;
  // A positive value with a total of 0 gives infinity, which is cut to a full bar.
  targetExpProgress = std::min(fraction, 1.f);
  subExpProgress = SignedSpeed(curExpProgress, targetExpProgress, speedBaseLevel);
  Redraw();
}

UIProgressOneLevel& UIProgressOneLevel::SetRichTextObj(engine::Text* text) {
  progressRichText = text;
  return *this;
}

// The bar's destructor stops this routine, so `bar` is always valid.
Routine UIProgressOneLevel::Glide(UIProgressOneLevel* bar) {
  while (true) {
    co_await NextFrame();
    // Redraw snaps the fill exactly onto the target, so this equality is reached. The routine then
    // idles instead of ending, ready for the next SetProgress.
    if (bar->curExpProgress == bar->targetExpProgress || bar->subExpProgress == 0) continue;
    bar->curExpProgress += Time::FrameSeconds() * bar->subExpProgress;
    bar->Redraw();
  }
}

// Also reports a full bar. A listener may then destroy it, so don't use the bar after this call.
void UIProgressOneLevel::Redraw() {
  // Overshoot flips the sign of the distance: with a target of 0.5, a rising fill of 0.51 gives a
  // negative product and is set to 0.5. With a speed of 0 the fill jumps straight to the target.
  if ((targetExpProgress - curExpProgress) * subExpProgress <= 0) curExpProgress = targetExpProgress;
  if (progressBar) progressBar->SetFill(curExpProgress);
  // Rounds down, so 0.996 shows 99% and 100% waits for a full bar.
  const int percent = std::min(FloorToInt(curExpProgress * 10000) / 100, 100);
  for (engine::Text* text : {progressText.Get(), progressRichText.Get()}) {
    if (text) text->SetText(FormatText("{0}%", percent));
  }
  if (curExpProgress < 1) return;
  // Set before the events so that their listeners already see it.
  isComplete = true;
  EventUtil::DispatchEvent(EProgressEventType::Complete);
  EventSystem::goEvent(EventName::ProgressLevelCompleted);
}

UIProgressMultiLevel::UIProgressMultiLevel(engine::Image* image, engine::Text* text, float speed,
                                           engine::CanvasGroup* maxGroup, std::vector<int> thresholds,
                                           int levelIndex)
    : barBaseLevel(image),
      textBaseLevel(text),
      speedBaseLevel(speed),
      levelMax(maxGroup),
      LevelExpList(std::move(thresholds)),
      curLevelIndex(levelIndex) {
  if (levelMax) levelMax->SetAlpha(0);
}

UIProgressMultiLevel::UIProgressMultiLevel(engine::Image* image, RichText text, float speed,
                                           engine::CanvasGroup* maxGroup, std::vector<int> thresholds,
                                           int levelIndex)
    : UIProgressMultiLevel(image, nullptr, speed, maxGroup, std::move(thresholds), levelIndex) {
  RichText_BaseLevel = text.text;
}

void UIProgressMultiLevel::ResetData() { curExpProgress = targetExpProgress = subExpProgress = 0; }

void UIProgressMultiLevel::SetCurrentExpValue(float value) {
  curExpValue = value;
  if (IsIdle() && HasLevel()) SetExpProgress();
}

void UIProgressMultiLevel::Step() {
  if (!IsIdle()) Advance();
}

// A level needs both its thresholds: with 0, 100 and 300, indexes 0 and 1 are levels and 2 is past
// the last.
bool UIProgressMultiLevel::HasLevel() const {
  return curLevelIndex >= 0 && curLevelIndex + 1 < std::ssize(LevelExpList);
}

// With thresholds 0, 100 and 300, a total of 150 fills level 0 completely; after the level-up the
// same 150 gives (150 - 100) / 200 = 0.25 of level 1.
void UIProgressMultiLevel::SetExpProgress() {
  const auto from = static_cast<float>(LevelExpList[curLevelIndex]);
  const auto to = static_cast<float>(LevelExpList[curLevelIndex + 1]);
  SetCurExpProgress(curExpValue - from, to - from);
}

void UIProgressMultiLevel::SetCurExpProgress(float current, float total) {
  const float fraction = current / total;
  // Refuses negatives and NaN, so a total below the level's lower threshold leaves the bar where
  // it is.
  if (!(fraction >= 0)) return;
  targetExpProgress = std::min(fraction, 1.f);
  subExpProgress = SignedSpeed(curExpProgress, targetExpProgress, speedBaseLevel);
  Advance();
}

void UIProgressMultiLevel::Advance() {
  curExpProgress =
      engine::MoveTowards(curExpProgress, targetExpProgress, Time::FrameSeconds() * speedBaseLevel);
  if (barBaseLevel) barBaseLevel->SetFill(curExpProgress);
  if (curExpProgress >= 1) LevelUp();
}

void UIProgressMultiLevel::LevelUp() {
  // Kept in a local because SetExpProgress below may fill the next level at once and raise the
  // index again before this event is sent.
  const int reached = ++curLevelIndex;
  if (HasLevel()) {
    // Without this the fill would sink from 1 to the new fraction instead of rising from 0.
    ResetData();
    for (engine::Text* text : {textBaseLevel.Get(), RichText_BaseLevel.Get()}) {
      if (text) text->SetText(Concat(reached + 1));
    }
    SetExpProgress();
  } else {
    // The fill stays at 1, and since HasLevel is now false, later totals are only stored.
    const SceneObject* holder = textBaseLevel ? textBaseLevel->Object()->Parent() : nullptr;
    if (auto* group = holder ? holder->Get<engine::CanvasGroup>() : nullptr) group->SetAlpha(0);
    if (RichText_BaseLevel) RichText_BaseLevel->SetText("");
    if (levelMax) levelMax->SetAlpha(1);
  }
  Log("UIProgressMultiLevel Level Up");
  EventUtil::DispatchEvent(EProgressEventType::LevelUp, {reached});
}

}  // namespace Vela::Common
