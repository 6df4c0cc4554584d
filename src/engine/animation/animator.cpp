/*
 * Plays the states of a controller on the nodes below an object. Setters and triggers only store
 * values and note that a transition may be due; the next Animate tries the transitions, advances
 * the clocks of the legs, arms and face, samples their tracks into one pose, mixes in the pose
 * being faded out and hands the result to the rig. Clip events are gathered on the way and called
 * at the very end. Preparing the parameters and binding the nodes both happen on demand, and Reset
 * undoes both.
 */
#include "engine/animation/animator.h"

#include "engine/animation/playback_speed.h"
#include "engine/assets/describe.h"
#include "engine/debug/log.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {
constexpr int kNone = AnimatorController::kNone;
// The legs only walk while `walked_` is at least kMinWalked. Each frame adds the distance covered, up to half
// of kMinWalked, and subtracts the distance that a walk at kMinPace would cover. So a nudge or a teleport
// doesn't start the legs, and they stop 0.07 s after the character.
constexpr float kMinPace = 0.15f, kMinWalked = 0.04f, kMaxWalked = 0.05f;

// Returns the position in the controller's face track, in seconds, at which the next character begins. Each
// character begins further into the track than the one before, or all would blink at once.
double NextBlink() {
  // The first call returns 0, the second 2.6 and the third 5.2. Advance asks once after each
  // Reset, when calm_ has no track yet.
  constexpr double kApart = 2.6;
  static PerRun<int> people;
  return kApart * (*people)++;
}

bool Walks(const Track* legs) { return legs && legs->stride > 0; }
}  // namespace

void Animator::Describe(Type<Animator>& type) {
  type.Fields<&Animator::controller_, &Animator::speed_>();
  type.Calls<&Animator::SetTrigger, &Animator::Play>();
}

void Animator::SetController(std::shared_ptr<const AnimatorController> controller) {
  // Layers and fades point into the old controller's tracks and states, so they are cleared before
  // it is let go. The requested face outlives the change and is looked up again by name.
  Reset();
  controller_ = std::move(controller);
  asked_ = controller_ ? controller_->FindFace(askedFace_) : nullptr;
}

void Animator::SetFace(std::string_view name) {
  askedFace_ = name;
  asked_ = controller_ ? controller_->FindFace(name) : nullptr;
  askedTime_ = 0;
  // A settled animator skips Advance, which is where the new face would be picked up.
  settled_ = false;
}

void Animator::Prepare() {
  if (prepared_ || !controller_) return;
  // From here until the next Reset, values_ has one entry for each parameter, in the controller's
  // order.
  prepared_ = true;
  values_.clear();
  for (const auto& parameter : controller_->parameters) values_.push_back(parameter.initial);
  if (controller_->start != kNone) Enter(controller_->start, 0);
}

void Animator::Reset() {
  // values_ and walkTime_ need no reset here: Prepare refills the values, and Enter sets the
  // walking time to 0 when there is no earlier state.
  prepared_ = false;
  state_ = kNone;
  time_ = 0;
  layers_ = fadingOut_ = {};
  calm_ = {};
  fadeSeconds_ = 0;
  walked_ = 0;
  rig_.Release();
}

void Animator::OnHidden() { Reset(); }

void Animator::OnCopied(const Component& original) {
  rig_.TakeRestFrom(static_cast<const Animator&>(original).rig_);
}

void Animator::Rebind() { rig_.Release(); }

void Animator::Bind() {
  rig_.Bind(Object(), controller_->tracks);
  held_.clear();
  // A node that isn't found still takes its place in the list, because ArmsOf pairs held_[i] with
  // the controller's held[i].
  for (const auto& held : controller_->held) held_.push_back(Object()->FindInChildren(held.node));
  rig_.Rest(fadePose_);
  fadeSeconds_ = 0;
  settled_ = false;
}

void Animator::SetParameter(std::string_view name, int value) {
  const int index = controller_ ? controller_->FindParameter(name) : kNone;
  if (index == kNone) return;
  // Has to come before the value is stored, or a later Prepare would overwrite it with the initial
  // one.
  Prepare();
  if (values_[index] == value) return;
  values_[index] = value;
  mayLeave_ = true;
}

void Animator::SetTrigger(std::string_view name) { SetParameter(name, 1); }
void Animator::SetBool(std::string_view name, bool value) { SetParameter(name, value); }
void Animator::SetInt(std::string_view name, int value) { SetParameter(name, value); }

int Animator::GetInt(std::string_view name) const {
  const int index = controller_ ? controller_->FindParameter(name) : kNone;
  if (index == kNone) return 0;
  // A const method can't call Prepare, so until that has run the answer comes from the controller.
  return prepared_ ? values_[index] : controller_->parameters[index].initial;
}

void Animator::ResetTriggers() {
  if (!prepared_) return;
  for (size_t i = 0; i < values_.size(); i++) {
    if (controller_->parameters[i].kind == AnimatorController::Parameter::Kind::Trigger) values_[i] = 0;
  }
}

int Animator::FindStateOrWarn(std::string_view name) {
  const int index = controller_ ? controller_->FindState(name) : kNone;
  if (index == kNone) Warn(Object()->Path(), ": the animator has no state \"", name, "\"");
  return index;
}

void Animator::Play(std::string_view state) {
  // Without this, the first Animate would prepare the animator and enter the start state over the
  // one asked for here.
  Prepare();
  const int index = FindStateOrWarn(state);
  if (index == kNone) return;
  Enter(index, 0);
  // Enter lets the legs walk on if both states share their track, but Play promises a start from
  // the beginning.
  walkTime_ = 0;
}

void Animator::CrossFade(std::string_view state, float seconds) {
  Prepare();
  const int index = FindStateOrWarn(state);
  if (index != kNone) Enter(index, seconds);
}

const Animator::State* Animator::Current() const {
  // Before Prepare has run, this already answers with the state that it will enter.
  const int index = prepared_ ? state_ : controller_ ? controller_->start : kNone;
  return index == kNone ? nullptr : &controller_->states[index];
}

std::string_view Animator::StateName() const { return Current() ? Current()->name : std::string_view(); }

bool Animator::IsInState(std::string_view name) const {
  const int index = controller_ ? controller_->FindState(name) : kNone;
  return index != kNone && Current() == &controller_->states[index];
}

float Animator::StateLength() const { return Current() ? Current()->clip.length : 0; }

float Animator::StateTime() const {
  const float length = StateLength();
  return static_cast<float>(length > 0 ? time_ / length : time_);  // seconds if the clip has no length
}

float Animator::ClipLength(std::string_view clip) const {
  return controller_ ? controller_->ClipLength(clip) : 0;
}

void Animator::Enter(int index, float fadeSeconds) {
  // If both states have the same track for the legs, it continues where it is, or the feet would jump at
  // every change between walking and working.
  const bool walksOn = state_ != kNone && controller_->states[state_].legs == controller_->states[index].legs;
  if (!walksOn) walkTime_ = 0;
  state_ = index;
  time_ = 0;
  // Since mayLeave_ is set again, a chain of transitions moves on by one state per frame.
  entered_ = mayLeave_ = true;
  settled_ = false;
  BeginFade(fadeSeconds);
}

void Animator::BeginFade(float seconds) {
  // If a fade is still running, the pose last shown is frozen and becomes the one to fade from.
  // Otherwise the old tracks are kept in fadingOut_ and go on moving during the fade.
  fadesFromStill_ = fadeSeconds_ > 0;
  if (fadesFromStill_) fadePose_ = pose_;
  fadingOut_ = layers_;
  fadeSeconds_ = layers_.state ? seconds : 0;  // without an earlier pose there is nothing to fade from
  fadeTime_ = 0;
}

// Says whether the state can be entered now, and uses up the trigger that allows it. Triggers are
// looked at last, so one stays set while `from` or a condition still forbids the change. If two
// triggers of the state are set, the first is cleared and the second remains for a later try.
bool Animator::TakeEntry(int index) {
  const State& state = controller_->states[index];
  if (!state.from.empty() && !std::ranges::count(state.from, state_)) return false;
  for (const auto& condition : state.conditions) {
    if (values_[condition.parameter] != condition.value) return false;
  }
  for (int trigger : state.triggers) {
    if (std::exchange(values_[trigger], 0)) return true;
  }
  // A state with conditions alone would otherwise be entered again while they hold. A trigger, in
  // contrast, may restart the current state.
  return state.triggers.empty() && !state.conditions.empty() && index != state_;
}

void Animator::FollowTransitions() {
  if (std::exchange(mayLeave_, false)) {
    // States are tried in the controller's order, and the first that can be entered wins, also
    // over `then` below.
    for (int index = 0; index < std::ssize(controller_->states); index++) {
      if (TakeEntry(index)) return Enter(index, controller_->states[index].blend);
    }
  }
  const State& state = controller_->states[state_];
  // A state without tracks has length 0, so its time of 0 would count as the end at once. The test
  // of entered_ gives it at least one frame.
  if (state.then != kNone && !entered_ && time_ >= state.clip.length) {
    Enter(state.then, controller_->states[state.then].blend);
  }
}

AnimatorController::Arms Animator::ArmsOf(const State& state) const {
  if (!state.armsAreFree) return state.arms;
  // If several held nodes are active, the first in the controller's list decides.
  for (size_t i = 0; i < held_.size(); i++) {
    if (held_[i] && held_[i]->IsActive()) return controller_->held[i].arms;
  }
  return state.arms;
}

Animator::Layers Animator::Advance(const State& state, float seconds) {
  const float distance = rig_.TakeDistance();
  // With frames of 0.02 s and steps of 0.03, the gain is 0.02 - 0.003 = 0.017. walked_ goes 0.017,
  // 0.034, 0.05, so the legs start in the third frame.
  const float gain = std::min(std::abs(distance), kMinWalked / 2) - kMinPace * seconds;
  walked_ = std::clamp(walked_ + gain, 0.f, kMaxWalked);
  const double step = seconds * speed_ * state.speed;
  const double before = time_;
  time_ += step;
  const bool first = std::exchange(entered_, false);

  Layers layers{.state = &state};
  const bool stands = state.followsGround && walked_ < kMinWalked;
  const Track* legs = stands ? state.still : state.legs;
  const bool walks = Walks(legs);
  const double legsBefore = walks ? walkTime_ : before;
  // On the ground, the distance drives the legs and not the clock, so the feet don't slide: with a
  // stride of 1.2 and a track of 0.8 s, moving 0.03 advances it by 0.02 s.
  if (walks) walkTime_ += state.followsGround ? std::abs(distance) / legs->stride * legs->length : step;
  layers.legs = {legs, walks ? walkTime_ : time_, legs && state.Repeats(*legs)};

  const AnimatorController::Arms arms = ArmsOf(state);
  // Arms in step share the clock of the legs, or the two would drift apart. They also stand in
  // when the arms have no track of their own.
  layers.armsInStep = arms.inStep && (walks || !arms.own);
  if (const Track* track = layers.armsInStep ? arms.inStep : arms.own)
    layers.arms = {track, layers.armsInStep ? layers.legs.time : time_, state.Repeats(*track)};

  askedTime_ += seconds;
  if (asked_)
    layers.face = {asked_, askedTime_, asked_->loop};
  else if (state.face)
    layers.face = {state.face, time_, state.face->loop};
  if (controller_->face) calm_ = {controller_->face, calm_.track ? calm_.time + seconds : NextBlink(), true};

  if (legs) events_.Pass(*legs, layers.legs.repeats, legsBefore, layers.legs.time, first && legsBefore == 0);
  // The events of the arms' own track are passed even while the track in step is the one shown.
  if (arms.own) events_.Pass(*arms.own, state.Repeats(*arms.own), before, time_, first);
  if (const Track* leading = layers.arms.track ? layers.arms.track : legs)
    events_.PassAdded(state.clip.name, state.clip.length, state.Repeats(*leading), before, time_, first);
  rig_.Roll(legs, distance);

  // Within one state, the tracks change when a tool is picked up, the legs start or stop walking, or a face
  // is requested.
  const bool isSame = legs == layers_.legs.track && layers.arms.track == layers_.arms.track &&
                      layers.face.track == layers_.face.track;
  // layers_ still holds the tracks of the previous frame, which BeginFade needs, because Animate
  // stores the result after this returns. In a state's first frame, Enter has already begun the
  // fade.
  if (!first && !isSame) BeginFade(controller_->blend);
  return layers;
}

void Animator::Sample(const Layers& layers, Rig::Pose& pose) {
  // Starting from the rest pose keeps nodes that none of the tracks move from holding on to an
  // earlier pose. The face comes last so that it lies over the calm one.
  rig_.Rest(pose);
  for (const Playing& playing : {layers.legs, layers.arms, calm_, layers.face}) {
    const auto& [track, time, repeats] = playing;
    if (track) rig_.Sample(track, track->TimeInPass(time, repeats), pose);
  }
}

void Animator::Show(float seconds) {
  Sample(layers_, pose_);
  fadeTime_ += seconds;
  if (fadeTime_ >= fadeSeconds_) fadeSeconds_ = 0;
  if (fadeSeconds_ > 0) {
    if (!fadesFromStill_) {
      const double step = seconds * speed_ * fadingOut_.state->speed;
      // If both poses walk on the same track, the old one takes the new one's time, so that the
      // mix doesn't blend two different steps.
      const bool walksOn = Walks(layers_.legs.track) && fadingOut_.legs.track == layers_.legs.track;
      fadingOut_.legs.time = walksOn ? layers_.legs.time : fadingOut_.legs.time + step;
      fadingOut_.arms.time = fadingOut_.armsInStep ? fadingOut_.legs.time : fadingOut_.arms.time + step;
      fadingOut_.face.time += step;
      Sample(fadingOut_, fadePose_);
    }
    // The weight rises smoothly: 0.05 s into a fade of 0.2 s it is about 0.16, and halfway it is
    // 0.5.
    rig_.Mix(fadePose_, glm::smoothstep(0.f, fadeSeconds_, fadeTime_), pose_);
  }
  // calm_ repeats, so an animator whose controller has a face track doesn't settle.
  settled_ = fadeSeconds_ == 0 && calm_.HasEnded() && layers_.legs.HasEnded() && layers_.arms.HasEnded() &&
             layers_.face.HasEnded();
  rig_.Show(pose_);
}

void Animator::Animate(float seconds) {
  RejectNonFiniteSpeed(speed_, *Object());
  Prepare();
  if (state_ == kNone) return;
  if (!rig_.IsBound()) Bind();
  FollowTransitions();
  const State& state = controller_->states[state_];
  // The time still runs on, since StateTime and `then` depend on it. A negative speed could lead
  // back into the tracks, so it takes the full path.
  if (settled_ && speed_ >= 0) {
    time_ += seconds * speed_ * state.speed;
    return;
  }
  const std::shared_ptr<const AnimatorController> controller = controller_;  // an event may replace it
  layers_ = Advance(state, seconds);
  Show(seconds);
  // Comes last because a handler may change the state or the controller, which would pull the
  // layers away from under the steps above.
  events_.Call(Object());
}

// The name is kept so that the destructor can tell whether this request is still the current one.
HeldFace::HeldFace(Animator* person, std::string_view name) : person_(person), name_(name) {
  if (person) person->SetFace(name);
}

HeldFace::~HeldFace() {
  if (person_ && person_->askedFace_ == name_) person_->SetFace("");  // a face requested later stays
}

}  // namespace engine

DESCRIBED(engine::Animator);
