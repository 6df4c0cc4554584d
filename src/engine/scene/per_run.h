#pragma once

#include <optional>
#include <type_traits>
#include <utility>

namespace engine {

namespace detail {
void AtRunEnd(void (*reset)(void*), void* state);
void EndRun();  // resets every PerRun that was used, the last one first
}  // namespace detail

// Static state that lasts one run of the engine: created at its first use, destroyed when the engine ends. So
// a test can launch the game twice in one process. Main thread only.
//
//   PerRun<State> state;                              state->counter++;
//   static inline PerRun<bool> playerCanTouch{true};  playerCanTouch = false;  if (playerCanTouch) ...
template <class T>
class PerRun {
 public:
  constexpr PerRun() = default;
  explicit PerRun(T initial) : initial_(std::move(initial)), make_(&MakeCopy) {}
  PerRun(const PerRun&) = delete;

  T& operator*() {
    if (!value_) [[unlikely]] {
      make_(*this);
      detail::AtRunEnd([](void* self) { static_cast<PerRun*>(self)->value_.reset(); }, this);
    }
    return *value_;
  }
  T* operator->() { return &**this; }
  operator T&() { return **this; }
  template <class U = T>
    requires std::is_assignable_v<T&, U>
  T& operator=(U&& value) {
    return **this = std::forward<U>(value);
  }

 private:
  static void MakeDefault(PerRun& self) { self.value_.emplace(); }
  static void MakeCopy(PerRun& self) { self.value_.emplace(*self.initial_); }

  std::optional<T> value_;
  std::optional<T> initial_;
  void (*make_)(PerRun&) = &MakeDefault;
};

}  // namespace engine
