#pragma once

#include <memory>
#include <optional>
#include <variant>

#include "engine/routines/routine.h"

namespace engine {

// A result that arrives later. Complete it once, from anywhere on the main thread, and await it in a routine.
// Copies share the result. Awaiting a completed task doesn't take a frame.
template <class T = std::monostate>
class Task {
 public:
  static Task Done(T result = {}) {
    Task task;
    task.Complete(std::move(result));
    return task;
  }

  void Complete(T result = {}) const {  // only the first call counts
    if (!IsDone()) result_->emplace(std::move(result));
  }
  bool IsDone() const { return result_->has_value(); }
  const T& Result() const { return result_->value(); }

  bool await_ready() const { return IsDone(); }
  void await_suspend(Routine::Frame) const {
    detail::WaitUntil([](void* result) { return static_cast<std::optional<T>*>(result)->has_value(); },
                      result_.get());
  }
  T await_resume() const { return Result(); }

 private:
  std::shared_ptr<std::optional<T>> result_ = std::make_shared<std::optional<T>>();
};

}  // namespace engine
