/*
 * Runs coroutines and delayed actions for components, all on the caller's thread. Start runs a
 * routine at once up to its first wait; each wait writes its conditions into the current record,
 * and RunFrame resumes the record once they are met. A null host marks a record as ended, but only
 * the end of RunFrame erases it, so pointers to records stay valid while callbacks run. Code that
 * is still running is never destroyed: Stop leaves that to Resume or Holds.
 */
#include "engine/routines/routine.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "engine/debug/log.h"
#include "engine/routines/pausing_routine.h"
#include "engine/scene/per_run.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr double kRounding = 1e-5;  // five frames of 0.02f fall just short of 0.1f

// A started routine, or a delay.
struct Record {
  uint64_t id = 0;
  Component* host = nullptr;  // null once it has ended or been stopped
  Routine::Frame root;
  // The deepest routine being awaited, and the one to resume next. It equals root while no child
  // is awaited.
  Routine::Frame innermost;
  std::function<void()> action;  // only set for a delay

  int64_t waitsSince = 0;  // frame number
  double due = 0;
  bool (*test)(void*) = nullptr;
  void* testState = nullptr;
  bool running = false;
  bool pausesWithHost = false;

  bool IsDue(int64_t frame) const {
    // The frame test keeps a wait of 0 seconds from ending in the frame in which it began.
    return host && waitsSince < frame && Time::ExactGame() + kRounding >= due;
  }
};

}  // namespace

class Scheduler {
 public:
  RoutineHandle Start(Component* host, Routine routine, bool pausesWithHost = false) {
    Record* record = Enlist(host);
    if (!record) return {++lastId_};  // an unused id, as if the routine had already ended
    record->pausesWithHost = pausesWithHost;
    // Takes the frame out of `routine`, whose destructor would otherwise destroy it on return.
    record->root = record->innermost = std::exchange(routine.frame_, {});
    Resume(*record);
    return {record->id};
  }

  RoutineHandle Delay(Component* host, float seconds, std::function<void()> action) {
    Record* record = Enlist(host);
    if (!record) return {++lastId_};  // an unused id, as if the delay had already ended
    record->action = std::move(action);
    record->due = Time::ExactGame() + std::max(0.f, seconds);
    return {record->id};
  }

  Record* Find(uint64_t id) const {
    // Records are appended with rising ids, so a binary search works. One that has ended counts as
    // not found, even before it is erased.
    const auto found =
        std::ranges::lower_bound(records_, id, {}, [](const auto& record) { return record->id; });
    return found != records_.end() && (*found)->id == id && (*found)->host ? found->get() : nullptr;
  }

  void Stop(Record& record) {
    // A second call for the same record must not lower the count again; Resume and Holds make one
    // to free a routine that was stopped while it ran.
    if (record.host) --record.host->routineCount_;
    record.host = nullptr;
    if (record.running) return;  // it continues to its next wait and is freed there
    if (record.root) std::exchange(record.root, {}).destroy();
    record.action = nullptr;
  }

  void StopAll(Component* host) {
    // Goes by index because destroying a frame runs destructors, and ends early once the host has
    // no routines left.
    for (size_t i = 0; i < records_.size() && host->routineCount_ > 0; ++i) {
      if (records_[i]->host == host) Stop(*records_[i]);
    }
  }

  void RunFrame() {
    const int64_t frame = Time::FrameCount();
    RunDelays(frame);
    // A resumed routine may start others, which appends to records_, so iterators would not do.
    // The new ones have begun their wait in this frame and are not due yet.
    for (size_t i = 0; i < records_.size(); ++i) {
      Record& record = *records_[i];
      if (record.pausesWithHost && record.host && !record.host->enabled_) {
        // Moves the due time along with the clock, so that a wait with 0.5 seconds left still has
        // them when the host is enabled again.
        record.due += Time::FrameSeconds();
      } else if (record.root && record.IsDue(frame) && (!record.test || Holds(record))) {
        Resume(record);
      }
    }
    std::erase_if(records_, [](const auto& record) { return !record->host; });
  }

  Record* current = nullptr;  // the routine whose code is running

 private:
  Record* Enlist(Component* host) {
    if (!host || !host->IsAlive() || !host->object_->IsActive()) {
      Warn("A routine cannot start on ", host ? host->object_->Path() : "nothing", ": it is inactive");
      return nullptr;
    }
    // Must match the number of records with this host, as StopAll and StopAllRoutines rely on it
    // to skip work.
    ++host->routineCount_;
    records_.push_back(std::make_unique<Record>());
    Record* record = records_.back().get();
    record->id = ++lastId_;
    record->host = host;
    record->waitsSince = Time::FrameCount();
    return record;
  }

  void RunDelays(int64_t frame) {
    // Collects first and runs afterwards, since an action may add records and they must run by due
    // time, not in list order.
    for (const auto& record : records_) {
      if (record->action && record->IsDue(frame)) dueDelays_.push_back(record.get());
    }
    std::ranges::sort(dueDelays_, {},
                      [](const Record* record) { return std::pair(record->due, record->id); });
    for (Record* record : dueDelays_) {
      // An action that ran before this one may have stopped it.
      if (!record->host) continue;
      const SceneObject* object = record->host->object_;
      // The action is moved out and the record ended before the call, so the delay no longer
      // counts as running inside its own action.
      const std::function<void()> action = std::move(record->action);
      Stop(*record);
      Guarded(object, action);
    }
    dueDelays_.clear();
  }

  bool Holds(Record& record) {
    bool holds = false;
    // The test may live in the routine's own frame. While this is set, a test that stops its
    // routine can't destroy that frame under itself.
    record.running = true;
    const bool worked = Guarded(record.host->object_, [&] { holds = record.test(record.testState); });
    record.running = false;
    if (!worked || !record.host) Stop(record);
    return holds && record.host;
  }

  // Uses a loop instead of symmetric transfer, so that child routines which end at once never grow the stack.
  void Resume(Record& record) {
    const SceneObject* object = record.host->object_;
    // Code in a routine may start another one, which nests Resume, so the outer record is put back
    // afterwards.
    Record* outer = std::exchange(current, &record);
    record.running = true;
    while (true) {
      const Routine::Frame frame = record.innermost;
      frame.resume();
      // Three outcomes: a child that ended hands over to its parent; an unchanged innermost means
      // a wait or the end of the root; otherwise a child was just awaited and the loop starts it.
      if (frame.done() && frame != record.root) {
        record.innermost = frame.promise().parent;
      } else if (frame == record.innermost) {
        break;
      }
    }
    record.running = false;
    current = outer;

    // Only a failure that no routine in the chain caught reaches the root. It has to be reported
    // before Stop destroys the frame that holds it.
    if (const std::exception_ptr& failure = record.root.promise().failure) {
      Guarded(object, [&] { std::rethrow_exception(failure); });
    }
    if (record.root.done() || !record.host) Stop(record);
  }

  std::vector<std::unique_ptr<Record>> records_;  // in order of starting
  std::vector<Record*> dueDelays_;
  uint64_t lastId_ = 0;
};

namespace {
PerRun<Scheduler> scheduler;
}

void Routine::await_suspend(Frame parent) {
  // Only links the child in. Control then returns to the loop in Resume, which runs the child.
  frame_.promise().parent = parent;
  scheduler->current->innermost = frame_;
}

void detail::WaitSeconds(float seconds) {
  Record& record = *scheduler->current;
  record.waitsSince = Time::FrameCount();
  record.due = Time::ExactGame() + std::max(0.f, seconds);
  // Drops the test of an earlier Until, which would otherwise hold up this wait too.
  record.test = nullptr;
}

void detail::WaitUntil(bool (*test)(void*), void* state) {
  // Comes first because it clears the test. With 0 seconds, the test is next called in the
  // following frame.
  WaitSeconds(0);
  scheduler->current->test = test;
  scheduler->current->testState = state;
}

void detail::RunRoutines() { scheduler->RunFrame(); }

bool RoutineHandle::IsRunning() const { return scheduler->Find(id) != nullptr; }

void RoutineHandle::Stop() const {
  if (Record* record = scheduler->Find(id)) scheduler->Stop(*record);
}

RoutineHandle Component::StartRoutine(Routine routine) { return scheduler->Start(this, std::move(routine)); }

RoutineHandle StartPausingRoutine(Component* host, Routine routine) {
  return scheduler->Start(host, std::move(routine), /*pausesWithHost=*/true);
}

void Component::StopAllRoutines() {
  if (routineCount_ > 0) scheduler->StopAll(this);
}

RoutineHandle Delay(Component* host, float seconds, std::function<void()> action) {
  return scheduler->Delay(host, seconds, std::move(action));
}

}  // namespace engine
