#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
class Animator;
}

// Animates a person or an animal in the showcase scenes: it walks from stop to stop, forever.
class LookStroller : public Component {
 public:
  struct Stop {
    static void Describe(Type<Stop>& type);

    std::optional<Vec2> at;  // x and z to walk to first
    std::optional<float> yaw;
    std::string trigger;  // starts the animation for this stop; if empty, the current one continues
    float seconds = 0;
  };

  static void Describe(Type<LookStroller>& type);

  int Laps() const { return laps_; }

  void OnStart() override;
  void OnFrame() override;

  std::vector<Stop> stops;
  std::string walkTrigger;
  float speed = 2;
  float gaitSpeed = 3;    // units per second that the walk animation covers at its normal speed
  float turnSpeed = 360;  // degrees per second

 private:
  bool Walk(Vec3 goal);  // false once it is there
  void Begin(const std::string& trigger, float playback);
  void TurnTowards(Quat rotation);

  Ref<engine::Animator> animator_;
  size_t next_ = 0;
  float stayed_ = 0;
  bool arrived_ = false;
  bool walking_ = false;
  int laps_ = 0;
};
