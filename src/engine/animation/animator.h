#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/animated.h"
#include "engine/animation/animator_controller.h"
#include "engine/animation/clip_events.h"
#include "engine/animation/rig.h"

namespace engine {

// Plays the states of a controller on the nodes below its object: people, animals and the interface alike.
// Hiding the object returns it to its start state and its initial parameters; what is set while it is hidden
// holds when it is shown. Switching off only the component holds the pose.
class Animator : public Animated {
 public:
  static void Describe(Type<Animator>& type);

  const std::shared_ptr<const AnimatorController>& Controller() const { return controller_; }
  void SetController(std::shared_ptr<const AnimatorController> controller);  // starts afresh; may be none

  // A parameter that the controller doesn't have is ignored and reads as 0: many bodies share one driver.
  void SetTrigger(std::string_view name);  // waits until a transition uses it
  void ResetTriggers();
  void SetBool(std::string_view name, bool value);
  void SetInt(std::string_view name, int value);
  bool GetBool(std::string_view name) const;  // also whether a trigger is set
  int GetInt(std::string_view name) const;

  void Play(std::string_view state);  // from its start, without a fade
  void CrossFade(std::string_view state, float seconds);
  float Speed() const { return speed_; }
  void SetSpeed(float speed) { speed_ = speed; }

  // During a fade the current state is the one being faded to.
  std::string_view StateName() const;
  bool IsInState(std::string_view name) const;    // also as "Base Layer.Walk"
  float StateTime() const;                        // in lengths of its clip; keeps growing past 1
  float StateLength() const;                      // seconds at speed 1
  float ClipLength(std::string_view clip) const;  // 0 when there is none of that name

  // For this animator alone, and also for the controllers that it gets later.
  void AddClipEvent(AddedClipEvent event) { events_.Add(std::move(event)); }

  // Nodes are looked up when it is shown, and when one of them has gone. Call this after adding some.
  void Rebind();

  void OnHidden() override;
  void OnCopied(const Component& original) override;

 private:
  friend class HeldFace;
  using State = AnimatorController::State;

  struct Playing {
    bool HasEnded() const { return !track || (!repeats && time > track->length); }

    const Track* track = nullptr;
    double time = 0;
    bool repeats = false;
  };
  // What makes a pose.
  struct Layers {
    Playing legs, arms, face;
    bool armsInStep = false;
    const State* state = nullptr;
  };

  void Animate(float seconds) override;
  void Prepare();
  void Reset();
  void Bind();
  void SetParameter(std::string_view name, int value);
  void SetFace(std::string_view name);
  const State* Current() const;
  int FindStateOrWarn(std::string_view name);
  void FollowTransitions();
  bool TakeEntry(int index);
  void Enter(int index, float fadeSeconds);
  Layers Advance(const State& state, float seconds);
  AnimatorController::Arms ArmsOf(const State& state) const;
  void BeginFade(float seconds);
  void Sample(const Layers& layers, Rig::Pose& pose);
  void Show(float seconds);

  AddressOrInline<AnimatorController> controller_;
  float speed_ = 1;

  bool prepared_ = false;
  std::vector<int> values_;  // of the parameters
  int state_ = AnimatorController::kNone;
  double time_ = 0;      // seconds of the state's clip
  double walkTime_ = 0;  // seconds of the legs' track while they walk
  float walked_ = 0;     // of late, in metres
  std::string askedFace_;
  const Track* asked_ = nullptr;  // the controller's face of that name
  double askedTime_ = 0;
  bool entered_ = false;   // and not yet advanced
  bool mayLeave_ = false;  // the state or a parameter has changed since transitions were tried
  bool settled_ = false;   // the last picture is showing

  Rig rig_;
  std::vector<Ref<SceneObject>> held_;  // as the controller lists them
  Layers layers_, fadingOut_;
  Playing calm_;  // the controller's face, below all layers
  float fadeSeconds_ = 0, fadeTime_ = 0;
  bool fadesFromStill_ = false;  // a fade was cut short, and `fadePose_` keeps how it looked then
  Rig::Pose pose_, fadePose_;
  ClipEvents events_;
};

// While it lives, somebody makes this face, whatever else he does. `person` may be none, or have no such
// face.
class HeldFace {
 public:
  HeldFace(Animator* person, std::string_view name);
  HeldFace(const HeldFace&) = delete;
  ~HeldFace();

 private:
  Ref<Animator> person_;
  std::string name_;
};

}  // namespace engine
