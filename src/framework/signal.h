#pragma once

#include <functional>
#include <memory>

#include "framework/engine_names.h"

// Lets a routine wait until a callback has run, or has been destroyed without running. The callback may also
// run after the routine has ended.
class Signal {
 public:
  std::function<void()> Callback() const {
    return [came = came_] { *came = true; };
  }
  auto Wait() const {
    return Until([this] { return *came_ || came_.use_count() == 1; });
  }

 private:
  std::shared_ptr<bool> came_ = std::make_shared<bool>();
};
