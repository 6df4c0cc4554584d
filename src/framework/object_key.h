#pragma once

#include <concepts>

#include "engine/scene/ref.h"

// Identifies a listener on a bus. Any object can be a listener. For components and scene objects the key also
// knows when they are destroyed, so that a new object at the same address isn't taken for the old one.
class ObjectKey {
 public:
  template <class T>
  ObjectKey(const T* object) {
    if constexpr (std::derived_from<T, engine::Tracked>) {
      tracked_ = object;
    } else {
      plain_ = object;
    }
  }

  bool IsAlive() const { return plain_ || tracked_; }
  bool operator==(const ObjectKey& other) const {
    return IsAlive() && plain_ == other.plain_ && tracked_.Get() == other.tracked_.Get();
  }

 private:
  const void* plain_ = nullptr;
  engine::Ref<const engine::Tracked> tracked_;
};
