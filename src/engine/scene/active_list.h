#pragma once

#include <vector>

#include "engine/scene/per_run.h"

namespace engine {

// All active components of one class, in the order they were enabled. For classes with few instances.
template <class T>
class ActiveList {
 public:
  static const std::vector<T*>& All() { return *all_; }
  static void Add(T* component) { all_->push_back(component); }
  static void Remove(T* component) { std::erase(*all_, component); }

 private:
  static inline PerRun<std::vector<T*>> all_;
};

}  // namespace engine
