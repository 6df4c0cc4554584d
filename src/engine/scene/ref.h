#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <typeinfo>

namespace engine {

namespace detail {
inline constexpr uint32_t kMaxTracked = 1 << 20;
extern uint32_t generations[kMaxTracked];
[[noreturn]] void ThrowNull(const std::type_info& pointer, const std::string* leftOut);
}  // namespace detail

// What a Ref can point to: objects and components.
class Tracked {
 public:
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;

  // False once destroyed. The memory lasts to the end of the frame, so a plain pointer can still ask.
  bool IsAlive() const { return detail::generations[slot_] == generation_; }

 protected:
  Tracked();
  ~Tracked() { Untrack(); }
  void Untrack();

 private:
  template <class>
  friend class Ref;
  uint32_t slot_;
  uint32_t generation_;
};

// Keeps an object or component beyond the call. Reads as none for ever once that is destroyed.
// Converts to and from a plain pointer; `->` on none throws, which ends the running callback with a log line.
template <class T>
class Ref {
 public:
  constexpr Ref() = default;
  constexpr Ref(std::nullptr_t) {}
  Ref(T* object) : object_(object) {
    if (const Tracked* tracked = object) {
      slot_ = tracked->slot_;
      generation_ = tracked->generation_;
    }
  }
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Ref(const Ref<U>& other) : Ref(other.Get()) {}

  T* Get() const { return detail::generations[slot_] == generation_ ? object_ : nullptr; }
  operator T*() const { return Get(); }
  T* operator->() const {
    T* object = Get();
    if (!object) [[unlikely]] {
      const bool isLeftOut = slot_ == 0 && generation_ != 0;
      detail::ThrowNull(typeid(T*), isLeftOut ? leftOut_ : nullptr);  // T itself may only be declared here
    }
    return object;
  }
  T& operator*() const { return *operator->(); }

  // Stays empty, and names the field of a file that left it so to whoever uses it. The text must last.
  void BlameOn(const std::string* field) {
    leftOut_ = field;
    slot_ = 0;
    generation_ = 1;  // that of slot 0 is always 0
  }

 private:
  union {
    T* object_ = nullptr;
    const std::string* leftOut_;  // after BlameOn
  };
  uint32_t slot_ = 0;
  uint32_t generation_ = 0;
};

}  // namespace engine
