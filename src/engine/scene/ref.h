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

// The base class of objects and components, which a Ref can point to.
class Tracked {
 public:
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;

  // False once destroyed. The memory stays until the frame ends, so a plain pointer works until then.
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

// A reference to an object or component that is safe to keep: it becomes null when its target is destroyed.
// Converts to and from a plain pointer. `->` on null throws: that ends the callback and logs an error.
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
      detail::ThrowNull(typeid(T*), isLeftOut ? leftOut_ : nullptr);  // T*, because T may be incomplete
    }
    return object;
  }
  T& operator*() const { return *operator->(); }

  // For a Ref that a content file leaves empty: errors will name `field`, which must outlive the Ref.
  void BlameOn(const std::string* field) {
    leftOut_ = field;
    slot_ = 0;
    generation_ = 1;  // slot 0 itself always has generation 0, so this stays null
  }

 private:
  union {
    T* object_ = nullptr;
    const std::string* leftOut_;  // after BlameOn: the field that errors will name
  };
  uint32_t slot_ = 0;
  uint32_t generation_ = 0;
};

}  // namespace engine
