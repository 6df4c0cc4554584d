// The first and the last picture of a day, as content/look/stage.json directs them.
#pragma once

#include "framework/engine_names.h"

namespace engine {
struct Shot;
}

// Where the lens stands, whatever the plot. The lists hold a value for a tall phone, a phone and a tablet.
struct StageLens {
  float lens = 30;                  // degrees
  std::vector<float> pitch;         // degrees
  std::vector<float> height, eyes;  // the hero's, as shares of the picture's height; eyes from its top
  float alone = 1;                  // times that height without a party

  // On the hero who stands at `feet`, or beside him. `view` is level.
  engine::Shot Aim(Vec3 feet, Quat view, bool isAlone) const;

  static void Describe(Type<StageLens>& type);
};

struct StagePlan {
  struct Greeting : StageLens {
    float lowerWithoutCard = 0;  // the eyes, on a day without a challenge
    Vec2 fromOwner{}, comesFrom{};
    Vec3 owner{}, hero{}, companion{};
    std::vector<Vec3> dogs;

    static void Describe(Type<Greeting>& type);
  };
  struct Result : StageLens {
    std::vector<Vec2> owner, companion, dogs;

    static void Describe(Type<Result>& type);
  };

  Greeting greeting;
  Result result;

  static const StagePlan& Current();
  static void Describe(Type<StagePlan>& type);
};
