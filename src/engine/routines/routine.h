#pragma once

#include <concepts>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <utility>

// Routines are coroutines hosted by a component:
//
//   Routine Door::Close(float after) {
//     co_await Seconds(after);
//     co_await Until([this] { return nobodyIsNear; });
//     co_await Swing();  // another routine; a Task or a RoutineHandle can be awaited too
//   }
//   StartRoutine(Close(2));
//
// Once a frame, the routines whose wait is over resume in the order they were started, but never in the frame
// in which they began to wait. They end when their host is destroyed or its object becomes inactive. A
// routine that is stopped while it runs still continues to its next wait.
namespace engine {

class Component;

namespace detail {

struct Suspend {
  bool await_ready() const noexcept {
    bool no = false;
    asm("" : "+r"(no));  // or older clangs optimise the wait wrongly
    return no;
  }
  void await_suspend(std::coroutine_handle<>) const noexcept {}
  void await_resume() const noexcept {}
};

// These set what the running routine waits for.
void WaitSeconds(float seconds);
void WaitUntil(bool (*test)(void*), void* state);

}  // namespace detail

class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Frame = std::coroutine_handle<promise_type>;

  struct promise_type {
    Frame parent;
    std::exception_ptr failure;

    Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
    detail::Suspend initial_suspend() noexcept { return {}; }
    detail::Suspend final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { failure = std::current_exception(); }
  };

  Routine(Routine&& other) noexcept : frame_(std::exchange(other.frame_, {})) {}
  ~Routine() {
    if (frame_) frame_.destroy();
  }

  bool await_ready() const noexcept { return detail::Suspend{}.await_ready(); }
  void await_suspend(Frame parent);
  void await_resume() const {
    if (frame_.promise().failure) std::rethrow_exception(frame_.promise().failure);
  }

 private:
  friend class Scheduler;
  explicit Routine(Frame frame) : frame_(frame) {}

  Frame frame_;
};

// Identifies a started routine or delay. The handle stays set after the routine or delay has ended, so test
// it with IsRunning.
struct RoutineHandle {
  uint64_t id = 0;

  explicit operator bool() const { return id != 0; }
  bool IsRunning() const;
  void Stop() const;  // harmless when empty or ended
};

// Waits for some seconds of scaled time; 0 waits for the next frame.
struct Seconds : detail::Suspend {
  explicit Seconds(float scaledSeconds) : seconds(scaledSeconds) {}
  void await_suspend(Routine::Frame) const { detail::WaitSeconds(seconds); }

  float seconds;
};

inline Seconds NextFrame() { return Seconds(0); }

// Waits until the test returns true. The first call is made at once, so there may be no wait at all; after
// that the test is called once a frame.
template <class Test>
struct Until {
  explicit Until(Test condition) : test(std::move(condition)) {}
  bool await_ready() { return static_cast<bool>(test()); }
  void await_suspend(Routine::Frame) {
    detail::WaitUntil([](void* self) { return static_cast<Until*>(self)->await_ready(); }, this);
  }
  void await_resume() const noexcept {}

  Test test;
};

inline auto operator co_await(RoutineHandle handle) {
  return Until([handle] { return !handle.IsRunning(); });
}

// Runs the action after some seconds of scaled time, in the next frame at the earliest. Delays that are due
// in the same frame run by due time, then in the order they were requested. They end along with the host's
// routines.
RoutineHandle Delay(Component* host, float seconds, std::function<void()> action);

namespace detail {
void RunRoutines();
template <class T>
concept IsHost = requires { sizeof(T); } && std::derived_from<T, Component>;
}  // namespace detail

}  // namespace engine

// Reference parameters would dangle after the first wait, so they don't compile. Nor do lambdas: their type
// is still incomplete here.
template <class First, class... Rest>
struct std::coroutine_traits<engine::Routine, First, Rest...> {
  static_assert(!std::is_reference_v<First> || engine::detail::IsHost<std::remove_cvref_t<First>>,
                "a routine is a component's function or a static one, never a lambda");
  static_assert((!std::is_reference_v<Rest> && ...), "a routine takes its parameters by value");
  using promise_type = engine::Routine::promise_type;
};
