#include "app/finger.h"

#include <ranges>

#include "characters/staff_touch_joystick.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "engine/interface/pointer.h"
#include "engine/interface/rectangle.h"
#include "engine/navigation/navigation.h"
#include "engine/scene/lifecycle.h"
#include "staff/house/staff_behaviours.h"

namespace {

using enum Finger::Window;

constexpr float kWaverSeconds = 0.5f;
constexpr int kFramesForATap = 3;
constexpr int kFramesToSecondTap = 9;

constexpr int kFinger = 1;                                  // touch ID of the finger on the stick
constexpr Vec2 kStickPlace{0.45f, 0.36f};                   // start of the drag, as fractions of the screen
constexpr float kReach = 0.25f;                             // length of a full push; a fraction of the width
constexpr float kFirstDragPixels = 12, kFirstDrag = 0.03f;  // shortest drag: pixels, share of the width
constexpr float kAtCorner = 0.15f;                          // closer corners of a path are skipped

// Buttons that continue or close windows, in the order to try them.
constexpr std::pair<Finger::Window, std::string_view> kCloseButtons[] = {
    {OfAStory, "StaffView_Dialog/next"},
    {OfAStory, "StaffView_PetsMenu/Button_select"},
    {OfAStory, "UINode_Gift/no_thanks"},
    {OfAStory, "UINode_Gift/bg"},
    {OfAStory, "StaffView_SkipVideoAdsTips/CloseButton1"},
    {Unasked, "View_SkillBuffUnlock/collect"},
    {Unasked, "SkillBuffPopup/close"},
    {Unasked, "View_GameTaskChallengeFail/continue"},
    {Unasked, "View_SpecLevel_GamePlayTips/btn_next"},
    {Unasked, "View_SpecLevel_TimeOut/more_time"},
    {Unasked, "View_SpecLevel_TimeOut/no_thanks"},
    {Unasked, "View_SpecLevel_Finished/reward"},
    {Unasked, "View_SpecLevel_Finished/no_thanks"},
    {OnTheMap, "Panel_OffLine/collect"},
    {OnTheMap, "unlock_ui/drive_on"},
    {Any, "btn_close"},
    {Any, "close"},
    {Any, "closed"},
    {Any, "no_thanks"},
    {Any, "continue"},
    {Any, "collect"},
    {Any, "reward"}};

struct StickFinger {
  bool isDown = false;
  int framesOff = 0;
  Vec2 place = kStickPlace;  // start of the drag, as fractions of the screen
  Vec2 point{};              // current position, in pixels
  float reach = 0;           // length of the drag, in widths of the screen
  float rim = 0;             // length that gives full speed; 0 until it has been measured
};
PerRun<StickFinger> finger;
PerRun<engine::NavPath> path;

// A hasty finger taps the same point a second time, whatever is there by then.
struct SecondTap {
  Vec2 point{};
  int framesLeft = 0;
};
PerRun<SecondTap> secondTap;

void Touch(Vec2 point) {
  for (const auto phase : {engine::TouchPhase::Down, engine::TouchPhase::Up})
    engine::Input::FeedTouch({.phase = phase, .position = point});
}

void Lift() {
  if (!finger->isDown) return;
  finger->isDown = false;
  engine::Input::FeedTouch({kFinger, engine::TouchPhase::Up, finger->point});
}

}  // namespace

Vec2 Thumb::Follow(const HumanTraits& person, Vec2 direction) {
  const float now = Time::Game();
  thoughts_.push_back({now, direction});
  while (thoughts_.size() > 1 && thoughts_[1].time <= now - person.reactsAfter) thoughts_.pop_front();
  direction = thoughts_.front().direction;

  untilPause_ -= Time::FrameSeconds();
  if (untilPause_ < -person.pauses) untilPause_ = person.secondsToPause * Random::Range(0.5f, 1.5f);
  if (untilPause_ < 0 && person.pauses > 0) return {};

  waverSeconds_ -= Time::FrameSeconds();
  if (waverSeconds_ < 0) {
    waverSeconds_ = kWaverSeconds;
    waversTo_ = Random::Range(-person.thumbWavers, person.thumbWavers);
  }
  waver_ += (waversTo_ - waver_) * std::min(Time::FrameSeconds() / kWaverSeconds * 3, 1.f);
  const Vec3 wavering = Euler(0, waver_, 0) * Vec3(direction.x, 0, direction.y);
  return {wavering.x, wavering.z};
}

bool Finger::Tap(SceneObject* control) {
  const std::optional<Vec2> point = engine::TapPointOf(control);
  if (!point) return false;
  TapAt(*point);
  return true;
}

bool Finger::Tap(std::string_view name) { return Tap(engine::FindControl(name)); }

void Finger::TapAt(Vec2 point) {
  LetGo();
  secondTap = SecondTap{point, kFramesToSecondTap};
  Touch(point);
}

void Finger::TapAgain() {
  if (secondTap->framesLeft == 0) return;
  --secondTap->framesLeft;
  if (secondTap->framesLeft == 0) Touch(secondTap->point);
}

std::vector<SceneObject*> Finger::ControlsInReach() {
  std::vector<SceneObject*> controls;
  for (const auto* roots : {&engine::Lifecycle::KeptRoots(), &engine::Lifecycle::SceneRoots()}) {
    for (const SceneObject* root : *roots) {
      for (engine::PointerHandler* handler : root->GetAllInChildren<engine::PointerHandler>()) {
        if (!handler->Handles(engine::PointerEventKind::Click)) continue;
        SceneObject* control = dynamic_cast<Component*>(handler)->Object();
        if (engine::TapPointOf(control)) controls.push_back(control);
      }
    }
  }
  return controls;
}

std::optional<Vec2> Finger::PointOnSign(SceneObject* sign) {
  const std::optional<Vec2> point = engine::ScreenPositionOf(sign);
  if (!point || !engine::Rect{{}, engine::Screen::Size()}.Contains(*point)) return std::nullopt;
  std::vector<SceneObject*> hits;
  engine::HitsAt(*point, hits);
  std::erase_if(hits, [](SceneObject* hit) { return hit->Get<StaffClickEventPenetration>(); });
  return !hits.empty() && hits.front()->IsWithin(sign) ? point : std::nullopt;
}

SceneObject* Finger::CloseButton(Window window) {
  for (const auto& [of, name] : kCloseButtons) {
    SceneObject* control = of == window ? engine::FindControl(name) : nullptr;
    if (control) return control;
  }
  return nullptr;
}

// The stick

bool Finger::MayPush() {
  if (finger->framesOff == 0) return true;
  --finger->framesOff;
  return false;
}

void Finger::Push(Vec2 direction, float pace) {
  using enum engine::TouchPhase;
  // If the stick doesn't react, the last push may have been too gentle, so push it fully. If that doesn't
  // help, the game has released the stick, which then needs a new touch.
  const bool isUnheard = finger->isDown && StaffTouchJoystick::CurrentRatio() == 0;
  if (direction == Vec2(0) || (isUnheard && finger->reach == kReach)) return Lift();
  const Vec2 screen = engine::Screen::Size();
  const Vec2 centre = screen * finger->place;
  if (!finger->isDown) {
    finger->isDown = true;
    engine::Input::FeedTouch(
        {kFinger, Down, centre + Vec2(0, std::max(kFirstDragPixels, screen.x * kFirstDrag))});
    engine::Input::FeedTouch({kFinger, Move, centre});
  } else if (finger->rim == 0) {
    finger->rim = Length(finger->point - centre) / screen.x / StaffTouchJoystick::CurrentRatioNoLimit();
  }
  finger->reach = pace < 1 && finger->rim > 0 && !isUnheard ? finger->rim * pace : kReach;
  finger->point = centre + Normalise(direction) * screen.x * finger->reach;
  engine::Input::FeedTouch({kFinger, Move, finger->point});
}

void Finger::LetGo() {
  Lift();
  finger->framesOff = kFramesForATap;
}

void Finger::GrabAnywhere() {
  if (!finger->isDown) finger->place = {Random::Range(0.1f, 0.9f), Random::Range(0.08f, 0.5f)};
}

Vec2 Finger::DirectionTo(Vec3 from, Vec3 place) {
  const auto wayTo = [from](Vec3 point) { return Vec2(point.x - from.x, point.z - from.z); };
  if (engine::Navigation::FindPath(from, Flat(place), path)) {
    for (const Vec3 corner : path->corners | std::views::drop(1)) {
      if (Length(wayTo(corner)) > kAtCorner) return Normalise(wayTo(corner));
    }
  }
  return Normalise(wayTo(place));
}
