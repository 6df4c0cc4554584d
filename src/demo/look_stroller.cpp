/*
 * Leads a figure through its stops in a loop: it walks to the stop, starts the stop's animation
 * once, turns and waits, then moves on to the next stop. arrived_ separates walking from staying,
 * and walking_ keeps the walk animation from being started again in each frame.
 */
#include "demo/look_stroller.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"

void LookStroller::Stop::Describe(Type<Stop>& type) {
  type.Fields<&Stop::at, &Stop::yaw, &Stop::trigger, &Stop::seconds>();
}
DESCRIBED(LookStroller::Stop);

void LookStroller::Describe(Type<LookStroller>& type) {
  type.Fields<&LookStroller::stops, &LookStroller::walkTrigger, &LookStroller::speed,
              &LookStroller::gaitSpeed, &LookStroller::turnSpeed>();
}
DESCRIBED(LookStroller);

void LookStroller::OnStart() { animator_ = GetInChildren<engine::Animator>(); }

void LookStroller::OnFrame() {
  if (stops.empty()) return;
  const Stop& stop = stops[next_];
  if (!arrived_) {
    // A stop without a place begins at once. The goal takes the figure's own height, so it walks
    // level.
    if (stop.at && Walk({stop.at->x, Object()->Position().y, stop.at->y})) return;
    arrived_ = true;
    stayed_ = 0;
    if (!stop.trigger.empty()) Begin(stop.trigger, 1);
  }
  if (stop.yaw) TurnTowards(Euler(0, *stop.yaw, 0));
  stayed_ += Time::FrameSeconds();
  if (stayed_ < stop.seconds) return;
  arrived_ = false;
  next_ = (next_ + 1) % stops.size();
  // Back at the first stop, so a lap is complete.
  if (next_ == 0) laps_++;
}

bool LookStroller::Walk(Vec3 goal) {
  // Slows the animation to fit the pace: 2 / 3 plays it at about 0.67.
  if (!walking_) Begin(walkTrigger, speed / gaitSpeed);
  const Vec3 offset = goal - Object()->Position();
  TurnTowards(LookRotation(offset));
  // It moves where it faces, not straight at the goal, so it walks in curves. At speed 2 and 360
  // degrees per second, their radius is about 0.32.
  Object()->SetPosition(Object()->Position() + Object()->Forward() * (speed * Time::FrameSeconds()));
  // A goal inside its turning circle counts as reached, or it would walk around the goal forever.
  return Length(offset) > speed / (turnSpeed * engine::kDegToRad);
}

void LookStroller::Begin(const std::string& trigger, float playback) {
  walking_ = trigger == walkTrigger;
  animator_->SetSpeed(playback);
  animator_->SetTrigger(trigger);
}

void LookStroller::TurnTowards(Quat rotation) {
  Object()->SetRotation(
      engine::RotateTowards(Object()->Rotation(), rotation, turnSpeed * Time::FrameSeconds()));
}
