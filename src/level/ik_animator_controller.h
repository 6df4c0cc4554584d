#pragma once

#include "framework/engine_names.h"

// Drives a working role's animator, and knows its speeds with empty hands, with full hands and at work.
class IKAnimatorController : public Component {
 public:
  struct Speeds {
    float move = 0;
    float rotate = 0;
    float ani = 0;
  };

  void InitBaseSpeed(float move, float rotate, float ani) { baseSpeeds = {move, rotate, ani}; }
  void InitHandedSpeed(float move, float rotate, float ani) { handedSpeeds = {move, rotate, ani}; }
  void InitWorkSpeed(float move, float rotate, float ani) { workSpeeds = {move, rotate, ani}; }

  Speeds baseSpeeds, handedSpeeds, workSpeeds;
};
