#pragma once

#include "framework/vela/singleton.h"

// The tuning of the build that records promotional footage.
class TestVideoManager : public SingletonBehaviour<TestVideoManager> {
 public:
  float speed = 5;  // of the critters
};
