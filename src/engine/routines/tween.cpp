/*
 * Moves, scales and turns objects, changes numbers through callbacks, and runs timers, each over a
 * set time. Start fills a slot in records_ and returns a handle of slot and serial, through which
 * the setters change the record while it runs. Run ticks the running slots in order of starting: a
 * tick waits out the delay, reads the start value, writes the eased value and calls the hooks.
 * Ending or killing a tween only clears its serial; its slot is freed after all ticks, so no
 * record is reused while its own callback runs.
 */
#include "engine/routines/tween.h"

#include <deque>
#include <vector>

#include "engine/debug/log.h"
#include "engine/scene/per_run.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/time.h"

namespace engine {
namespace {
constexpr double kClockSlack = 1e-6;  // so that rounding doesn't add a frame to the duration

enum class Kind { Move, LocalMove, Scale, Rotate, Float, Int, Timer };

struct Record {
  uint64_t serial = 0;  // 0 once it has ended
  Kind kind = Kind::Timer;
  Ref<const Tracked> target;
  Ref<SceneObject> object;
  // Tells a tween that never had a target from one whose target is gone: the first goes on, the
  // second ends.
  bool hasTarget = false;
  bool begun = false;
  size_t id = 0;
  Ease ease = Ease::OutQuad;
  float delay = 0, seconds = 0;
  // Counts from the start of the tween and includes the delay.
  double time = 0;

  Vec3 from{}, to{};
  Quat fromRotation = kNoRotation;
  double fromNumber = 0, toNumber = 0;
  float jumpHeight = 0;

  std::function<float()> getFloat;
  std::function<void(float)> setFloat;
  std::function<int()> getInt;
  std::function<void(int)> setInt;
  std::function<void()> onStep, onComplete;

  bool IsRunning() const { return serial != 0 && (!hasTarget || target); }
};

// Never returns 0, which means no id.
size_t IdOf(std::string_view id) { return std::hash<std::string_view>{}(id) | 1; }

// Called in the first tick after the delay, not when the tween is created, so the movement sets
// out from wherever the object is by then.
void ReadStart(Record& tween) {
  switch (tween.kind) {
    case Kind::Move:
      tween.from = tween.object->Position();
      break;
    case Kind::LocalMove:
      tween.from = tween.object->LocalPosition();
      break;
    case Kind::Scale:
      tween.from = tween.object->LocalScale();
      break;
    case Kind::Rotate:
      tween.fromRotation = tween.object->Rotation();
      break;
    case Kind::Float:
      tween.fromNumber = tween.getFloat();
      break;
    case Kind::Int:
      tween.fromNumber = tween.getInt();
      break;
    case Kind::Timer:
      break;
  }
}

Vec3 PointAt(const Record& tween, float share) {
  // Returns the target itself, as the sum below could miss it by a rounding error.
  if (share == 1) return tween.to;
  // Eases with overshoot give shares outside 0 to 1, where the parabola would turn negative. A
  // jump of height 2 is 1.5 up at a share of 0.25 and 2 up at 0.5.
  const float arc = Clamp01(share);
  return tween.from + (tween.to - tween.from) * share + kUp * (tween.jumpHeight * 4 * arc * (1 - arc));
}

void Write(Record& tween, float share) {
  const auto rotation = [&] {
    // slerp takes the shorter way round, so a turn from 0 to 270 degrees about one axis goes 90
    // degrees the other way.
    return glm::normalize(glm::slerp(tween.fromRotation, Euler(tween.to), share));
  };
  const double number =
      share == 1 ? tween.toNumber : tween.fromNumber + (tween.toNumber - tween.fromNumber) * share;
  switch (tween.kind) {
    case Kind::Move:
      tween.object->SetPosition(PointAt(tween, share));
      break;
    case Kind::LocalMove:
      tween.object->SetLocalPosition(PointAt(tween, share));
      break;
    case Kind::Scale:
      tween.object->SetLocalScale(PointAt(tween, share));
      break;
    case Kind::Rotate:
      tween.object->SetRotation(rotation());
      break;
    case Kind::Float:
      tween.setFloat(static_cast<float>(number));
      break;
    case Kind::Int:
      // Rounds to the nearest whole number instead of cutting off: from 0 to 3, half way is 1.5
      // and sets 2.
      tween.setInt(ToInt(std::round(number)));
      break;
    case Kind::Timer:
      break;
  }
}

// Every callback may kill this tween or destroy its target, so IsRunning is checked again after each.
void Tick(Record& tween) {
  tween.time += Time::FrameSeconds();
  const double passed = tween.time - tween.delay;
  // With a delay of 0.5, a time of 0.4 gives -0.1 and nothing happens yet, not even the hooks.
  if (passed < -kClockSlack) return;
  if (!tween.begun) {
    tween.begun = true;
    ReadStart(tween);
  }
  // A duration of 0 ends in the first tick. When this is false, seconds must be above 0, so the
  // division below is sound.
  const bool ends = !(passed + kClockSlack < tween.seconds);  // also if a time is NaN
  if (tween.IsRunning())
    Write(tween, ends ? 1 : Eased(tween.ease, static_cast<float>(passed / tween.seconds)));
  if (tween.IsRunning() && tween.onStep) tween.onStep();
  if (!tween.IsRunning() || !ends) return;
  // Cleared before the hook, so that the tween already counts as ended inside its own onComplete.
  tween.serial = 0;
  if (tween.onComplete) tween.onComplete();
}

}  // namespace

// Records are reused and never move, so a callback may start tweens while its own is being ticked.
class Tweens {
 public:
  Tween Start(Kind kind, const Tracked* target, float seconds) {
    if (free_.empty()) {
      free_.push_back(static_cast<uint32_t>(records_.size()));
      records_.emplace_back();
      // With no slot free, all earlier ones are in running_, so this gives free_ room for every
      // slot and Run can hand them back without allocating.
      free_.reserve(running_.capacity() + 1);
    }
    const uint32_t slot = free_.back();
    free_.pop_back();
    running_.push_back(slot);
    Record& record = records_[slot];
    // A fresh serial makes older handles to this slot stop matching. The fields not set here have
    // their defaults, because Run resets a record before it frees the slot.
    record.serial = ++lastSerial_;
    record.kind = kind;
    record.target = target;
    record.hasTarget = target != nullptr;
    record.seconds = seconds;
    return {slot, record.serial};
  }

  Tween Start(Kind kind, SceneObject* object, Vec3 to, float seconds) {
    // Without an object no slot is taken, and the caller gets an empty handle.
    if (!object) return {};
    return Change(Start(kind, object, seconds), [&](Record& record) {
      record.object = object;
      record.to = to;
    });
  }

  // Finds nothing if the tween has ended, lost its target or given its slot to another. The
  // pointer stays good when tweens are added, as a deque doesn't move its elements when it grows
  // at the end.
  Record* Find(Tween tween) {
    if (tween.slot_ >= records_.size()) return nullptr;
    Record& record = records_[tween.slot_];
    return record.serial == tween.serial_ && record.IsRunning() ? &record : nullptr;
  }

  template <class F>
  Tween Change(Tween tween, F change) {
    // Does nothing to a tween that is over, but still returns the handle, so setters can be
    // chained without a check.
    if (Record* record = Find(tween)) change(*record);
    return tween;
  }

  template <class F>
  void KillIf(F test) {
    for (uint32_t slot : running_) {
      // Only marks the record and leaves running_ alone, so a callback may kill tweens in the
      // middle of Run. A killed tween doesn't call onComplete.
      if (test(records_[slot])) records_[slot].serial = 0;
    }
  }

  void Run() {
    // Tweens that a callback starts get their first tick in the next frame.
    for (size_t i = 0, count = running_.size(); i < count; i++) {
      // Looked up by index each time, because a callback that starts a tween may make running_
      // reallocate.
      Record& record = records_[running_[i]];
      if (!record.IsRunning()) continue;
      const bool hasThrown = !Guarded(record.object, [&] { Tick(record); });
      // A tween whose callback threw ends here, or it could throw again each frame.
      if (hasThrown) record.serial = 0;
    }
    std::erase_if(running_, [this](uint32_t slot) {
      if (records_[slot].IsRunning()) return false;
      // Also releases the callbacks and whatever they captured.
      records_[slot] = {};
      free_.push_back(slot);
      return true;
    });
  }

 private:
  std::deque<Record> records_;
  std::vector<uint32_t> running_;  // in order of starting
  std::vector<uint32_t> free_;
  static inline uint64_t lastSerial_ = 0;  // not reset between runs, so no old handle matches a new tween
};

namespace {
PerRun<Tweens> tweens;

// Linear replaces the default ease because the arc follows the eased share too: only with an even
// share does the peak come at half the time. A later SetEase still overrides it.
Tween AsJump(Tween move, float height) {
  return tweens->Change(move, [&](Record& record) {
    record.jumpHeight = height;
    record.ease = Ease::Linear;
  });
}
}  // namespace

Tween Tween::Move(SceneObject* object, Vec3 to, float seconds) {
  return tweens->Start(Kind::Move, object, to, seconds);
}

Tween Tween::LocalMove(SceneObject* object, Vec3 to, float seconds) {
  return tweens->Start(Kind::LocalMove, object, to, seconds);
}

Tween Tween::Scale(SceneObject* object, Vec3 to, float seconds) {
  return tweens->Start(Kind::Scale, object, to, seconds);
}

Tween Tween::Rotate(SceneObject* object, Vec3 toEuler, float seconds) {
  return tweens->Start(Kind::Rotate, object, toEuler, seconds);
}

Tween Tween::Jump(SceneObject* object, Vec3 to, float height, float seconds) {
  return AsJump(Move(object, to, seconds), height);
}

Tween Tween::LocalJump(SceneObject* object, Vec3 to, float height, float seconds) {
  return AsJump(LocalMove(object, to, seconds), height);
}

// `get` is called once, when the delay is over, and `set` in each tick from then on. If `target`
// is null, the tween runs until it ends or is killed.
Tween Tween::Float(const Tracked* target, std::function<float()> get, std::function<void(float)> set,
                   float to, float seconds) {
  return tweens->Change(tweens->Start(Kind::Float, target, seconds), [&](Record& record) {
    record.getFloat = std::move(get);
    record.setFloat = std::move(set);
    record.toNumber = to;
  });
}

Tween Tween::Int(const Tracked* target, std::function<int()> get, std::function<void(int)> set, int to,
                 float seconds) {
  return tweens->Change(tweens->Start(Kind::Int, target, seconds), [&](Record& record) {
    record.getInt = std::move(get);
    record.setInt = std::move(set);
    record.toNumber = to;
  });
}

// Writes no value; it only counts the time for the delay and the hooks.
Tween Tween::Timer(const Tracked* target, float seconds) {
  return tweens->Start(Kind::Timer, target, seconds);
}

Tween Tween::SetEase(Ease ease) const {
  return tweens->Change(*this, [&](Record& record) { record.ease = ease; });
}

Tween Tween::SetDelay(float seconds) const {
  // The delay counts from the start of the tween, not from this call.
  return tweens->Change(*this, [&](Record& record) { record.delay = seconds; });
}

Tween Tween::SetId(std::string_view id) const {
  return tweens->Change(*this, [&](Record& record) { record.id = IdOf(id); });
}

Tween Tween::OnStep(std::function<void()> hook) const {
  // The hook runs after the value has been written, also in the last tick. There is room for one,
  // so a second call replaces the first.
  return tweens->Change(*this, [&](Record& record) { record.onStep = std::move(hook); });
}

Tween Tween::OnComplete(std::function<void()> done) const {
  return tweens->Change(*this, [&](Record& record) { record.onComplete = std::move(done); });
}

bool Tween::IsRunning() const { return tweens->Find(*this) != nullptr; }

void KillTweens(const Tracked* target) {
  // Without the check, null would match the tweens that were started without a target.
  if (target) tweens->KillIf([&](const Record& record) { return record.target == target; });
}

void KillTweens(std::string_view id) {
  // The wanted id is never 0, so tweens without an id are left alone.
  tweens->KillIf([wanted = IdOf(id)](const Record& record) { return record.id == wanted; });
}

void KillAllTweens() {
  // No onComplete is called, and the slots become free at the end of the next Run, or of this one
  // if a callback asks.
  tweens->KillIf([](const Record&) { return true; });
}

void detail::RunTweens() { tweens->Run(); }

}  // namespace engine
