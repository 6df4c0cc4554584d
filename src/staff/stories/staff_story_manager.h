#pragma once

#include "framework/engine_names.h"

// Which story is being played in the house.
class StaffStoryManager {
 public:
  static constexpr int kFirstPurchaseStory = 2;

  static inline PerRun<Ref<Component>> currentStory;  // none between stories
  static inline PerRun<int> currentStoryID;

  static bool IsPlaying() { return currentStory->Get() != nullptr; }
  static bool IsPlaying(int storyId) { return IsPlaying() && *currentStoryID == storyId; }
};
