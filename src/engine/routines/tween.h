#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/routines/ease.h"
#include "engine/scene/maths.h"
#include "engine/scene/ref.h"

namespace engine {

class SceneObject;

// Changes a value over some seconds of scaled time:
//
//   Tween::LocalMove(tile, slot, 0.5f).SetEase(Ease::OutBack).OnComplete([this] { Land(); });
//
// A tween reads its start value at its first tick (after its delay), uses Ease::OutQuad by default, and also
// runs on inactive objects. When its target is destroyed it ends without a callback, so callbacks may capture
// a plain pointer to the target, but need a Ref for anything else. Tweens tick in the order they were
// started. This object is only a handle: destroying it stops nothing, and it may outlive the tween.
class Tween {
 public:
  Tween() = default;

  // Nothing starts if the object is null.
  static Tween Move(SceneObject* object, Vec3 to, float seconds);
  static Tween LocalMove(SceneObject* object, Vec3 to, float seconds);
  static Tween Scale(SceneObject* object, Vec3 to, float seconds);
  static Tween Rotate(SceneObject* object, Vec3 toEuler, float seconds);  // the short way round
  // An arc that rises by `height` above the straight line, at constant speed.
  static Tween Jump(SceneObject* object, Vec3 to, float height, float seconds);
  static Tween LocalJump(SceneObject* object, Vec3 to, float height, float seconds);

  // `target` is the object or component whose destruction ends the tween; it may be null.
  static Tween Float(const Tracked* target, std::function<float()> get, std::function<void(float)> set,
                     float to, float seconds);
  static Tween Int(const Tracked* target, std::function<int()> get, std::function<void(int)> set, int to,
                   float seconds);
  static Tween Timer(const Tracked* target, float seconds);  // changes nothing, only calls its hooks

  Tween SetEase(Ease ease) const;
  Tween SetDelay(float seconds) const;
  Tween SetId(std::string_view id) const;
  Tween OnStep(std::function<void()> hook) const;      // after each change, including the last
  Tween OnComplete(std::function<void()> done) const;  // once, after the last step

  bool IsRunning() const;  // to wait for it: co_await Until([tween] { return !tween.IsRunning(); })

 private:
  friend class Tweens;
  Tween(uint32_t slot, uint64_t serial) : slot_(slot), serial_(serial) {}

  uint32_t slot_ = 0;
  uint64_t serial_ = 0;
};

// Killed tweens stop where they are, without a callback. An object and its components are different targets.
void KillTweens(const Tracked* target);
void KillTweens(std::string_view id);
void KillAllTweens();

namespace detail {
void RunTweens();
}

}  // namespace engine
