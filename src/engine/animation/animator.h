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

// Moves the nodes below its object as the states of a controller say. People, animals and parts of the
// interface have one. Hiding the object resets the animator to its start state and initial parameters;
// parameters set while the object is hidden apply when it is shown. Disabling only the component keeps the
// pose.
class Animator : public Animated {
 public:
  static void Describe(Type<Animator>& type);

  const std::shared_ptr<const AnimatorController>& Controller() const { return controller_; }
  void SetController(std::shared_ptr<const AnimatorController> controller);  // restarts; may be null

  // A parameter that the controller doesn't have is ignored and reads as 0, so that the same code can drive
  // many kinds of characters.
  void SetTrigger(std::string_view name);  // stays set until a transition uses it
  void ResetTriggers();
  void SetBool(std::string_view name, bool value);
  void SetInt(std::string_view name, int value);
  int GetInt(std::string_view name) const;

  void Play(std::string_view state);  // from its start, without a fade
  void CrossFade(std::string_view state, float seconds);
  float Speed() const { return speed_; }
  void SetSpeed(float speed) { speed_ = speed; }

  // During a fade the current state is the one being faded to.
  std::string_view StateName() const;
  bool IsInState(std::string_view name) const;    // also accepts "Base Layer.Walk"
  float StateTime() const;                        // 1 is the end of its clip; keeps growing after that
  float StateLength() const;                      // seconds at speed 1
  float ClipLength(std::string_view clip) const;  // 0 if no clip has this name

  // Adds an event for this animator only. It stays when another controller is set.
  void AddClipEvent(AddedClipEvent event) { events_.Add(std::move(event)); }

  // Looks up the animated nodes again. Call this after adding nodes: by itself, the animator only does so
  // when its object is shown, it gets another controller, or one of the nodes was destroyed.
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
  // The tracks that make up a pose.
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
  std::vector<int> values_;  // one for each parameter
  int state_ = AnimatorController::kNone;
  double time_ = 0;      // seconds into the state's clip
  double walkTime_ = 0;  // seconds into the legs' track while they walk
  float walked_ = 0;     // distance walked recently
  std::string askedFace_;
  const Track* asked_ = nullptr;  // the controller's face called `askedFace_`; may be null
  double askedTime_ = 0;
  bool entered_ = false;   // the state is new and hasn't advanced yet
  bool mayLeave_ = false;  // the state or a parameter has changed since transitions were last tried
  bool settled_ = false;   // all tracks have ended, so the pose stays as it is

  Rig rig_;
  std::vector<Ref<SceneObject>> held_;  // the node of each entry in the controller's `held`; may be null
  Layers layers_, fadingOut_;
  Playing calm_;  // the controller's face track; the state's face track is layered over it
  float fadeSeconds_ = 0, fadeTime_ = 0;
  bool fadesFromStill_ = false;  // a fade was interrupted; `fadePose_` is the pose at that moment
  Rig::Pose pose_, fadePose_;
  ClipEvents events_;
};

// While this exists, a character shows the face called `name`, whatever else it does. `person` may be null or
// lack that face.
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
