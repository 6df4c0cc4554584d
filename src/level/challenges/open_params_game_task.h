#pragma once

#include <string>

#include "framework/engine_names.h"

// The tuning of the owners' challenges. In the first two texts, words in {braces} are red.
struct OpenParams_GameTask : engine::Asset {
  bool isOpen_failPopWindow = false;

  std::string flowerPopUpWindowText;
  float flowerFailedPercent = 0;      // percentage of flowers that may be lost before the challenge fails
  float faceChangeMiddlePercent = 0;  // percentage that may be lost before the face looks worried
  float flowerTriggerByManRadius = 0;

  std::string sleepDogPopUpWindowText;
  float sleepManWakeRadius = 0;
  float sleepManWakeIncreaseRate = 0;  // points a second for each noisy role; the dog wakes at 100
  float sleepManWakeDecreaseRate = 0;
  float sleepManAIStopWorkPercent = 0;
  float sleepDogBarkDuration = 0;
  float sleepDogAfterBarkIdleDuration = 0;

  std::string timeLimitPopUpWindowText;  // "XPercent" stands for the target
  int timeLimitSmallPopUpWindowYellowFaceSec = 0;

  static void Describe(Type<OpenParams_GameTask>& type);
};
