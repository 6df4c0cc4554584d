#pragma once

#include <concepts>

#include "engine/scene/ref.h"

// Who has registered on a bus. Any object will do; of a component or scene object the key also knows when it
// is gone, so that a successor at the same address is somebody else.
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
