/*
 * Feeds touches to the game for an automatic player and finds the places where a tap would land.
 * Hand::Tap turns a control into a point for TapAt, which frees the stick, touches the point and
 * leaves it for TapAgain to touch once more. Thumb works apart from this and turns a wanted
 * direction into a late, wavering one.
 */
#include "app/hand.h"

#include "app/stick_player.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "engine/interface/pointer.h"
#include "engine/interface/rectangle.h"
#include "engine/scene/lifecycle.h"
#include "staff/house/staff_behaviours.h"

namespace {

constexpr float kWaverSeconds = 0.5f;
constexpr int kFramesToSecondTap = 9;

// A hasty finger comes down a second time, on whatever is there by then.
struct SecondTap {
  Vec2 point{};
  int framesLeft = 0;
};
PerRun<SecondTap> secondTap;

void Touch(Vec2 point) {
  for (const auto phase : {engine::TouchPhase::Down, engine::TouchPhase::Up})
    engine::Input::FeedTouch({.phase = phase, .position = point});
}

}  // namespace

Vec2 Thumb::Follow(const Person& person, Vec2 way) {
  const float now = Time::Game();
  // The front becomes the newest direction that is at least reactsAfter old. With a delay of 0.2
  // at time 1.0, entries from 0.7, 0.78 and 0.9 leave 0.78 in front.
  thoughts_.push_back({now, way});
  while (thoughts_.size() > 1 && thoughts_[1].time <= now - person.reactsAfter) thoughts_.pop_front();
  way = thoughts_.front().way;

  // The time below zero is the pause itself. With pauses at 2 and secondsToPause at 10, he rests
  // from 0 down to -2 and then goes on for 5 to 15 seconds.
  if ((untilPause_ -= Time::Frame()) < -person.pauses)
    untilPause_ = person.secondsToPause * Random::Range(0.5f, 1.5f);
  if (untilPause_ < 0 && person.pauses > 0) return {};

  if ((waverSeconds_ -= Time::Frame()) < 0) {
    waverSeconds_ = kWaverSeconds;
    waversTo_ = Random::Range(-person.thumbWavers, person.thumbWavers);
  }
  // Closes a share of the gap per frame, a tenth at 60 frames a second. The limit of 1 keeps a
  // long frame from overshooting.
  waver_ += (waversTo_ - waver_) * std::min(Time::Frame() / kWaverSeconds * 3, 1.f);
  const Vec3 wavering = Euler(0, waver_, 0) * Vec3(way.x, 0, way.y);
  return {wavering.x, wavering.z};
}

bool Hand::Tap(SceneObject* control) {
  const std::optional<Vec2> point = engine::TapPointOf(control);
  if (!point) return false;
  TapAt(*point);
  return true;
}

bool Hand::Tap(std::string_view name) { return Tap(engine::FindControl(name)); }

void Hand::TapAt(Vec2 point) {
  StickPlayer::LetGo();
  secondTap = SecondTap{point, kFramesToSecondTap};
  Touch(point);
}

void Hand::TapAgain() {
  if (secondTap->framesLeft > 0 && --secondTap->framesLeft == 0) Touch(secondTap->point);
}

std::optional<Vec2> Hand::PointOnSign(SceneObject* sign) {
  const std::optional<Vec2> point = engine::ScreenPositionOf(sign);
  if (!point || !engine::Rect{{}, engine::Screen::Size()}.Contains(*point)) return std::nullopt;
  std::vector<SceneObject*> hits;
  engine::HitsAt(*point, hits);
  // These hand taps down, so they don't count as covering the sign.
  std::erase_if(hits, [](SceneObject* hit) { return hit->Get<StaffClickEventPenetration>(); });
  return !hits.empty() && hits.front()->IsWithin(sign) ? point : std::nullopt;
}

std::vector<SceneObject*> Hand::ControlsInReach() {
  std::vector<SceneObject*> controls;
  for (const auto* roots : {&engine::Lifecycle::KeptRoots(), &engine::Lifecycle::SceneRoots()}) {
    for (const SceneObject* root : *roots) {
      for (engine::PointerHandler* handler : root->GetAllInChildren<engine::PointerHandler>()) {
        if (!handler->Takes(engine::PointerEventKind::Click)) continue;
        // Relies on every handler being a Component too. An object with two click handlers is
        // listed twice.
        SceneObject* control = dynamic_cast<Component*>(handler)->Object();
        if (engine::TapPointOf(control)) controls.push_back(control);
      }
    }
  }
  return controls;
}
