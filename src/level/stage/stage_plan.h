// The first and the last picture of a day, as content/look/stage.json directs them.
#pragma once

#include "framework/engine_names.h"

namespace engine {
struct Shot;
}

// Where the lens stands, whatever the plot. The lists hold a value for a tall phone, a phone and a tablet.
struct StageCamera {
  float lens = 30;                  // degrees
  std::vector<float> pitch;         // degrees
  std::vector<float> height, eyes;  // the hero's, as shares of the picture's height; eyes from its top
  float alone = 1;                  // times that height without a party

  engine::Shot Aim(Vec3 feet, bool isAlone) const;  // on the hero who stands there, or beside him

  static void Describe(Type<StageCamera>& type);
};

struct StagePlan {
  struct Greeting : StageCamera {
    float lowerWithoutCard = 0;  // the eyes, on a day without a challenge
    Vec2 comesFrom{};
    Vec3 owner{}, hero{}, companion{};
    std::vector<Vec3> dogs;

    static void Describe(Type<Greeting>& type);
  };
  struct Result : StageCamera {
    Vec2 owner{};
    std::vector<Vec2> companions, dogs;

    static void Describe(Type<Result>& type);
  };

  Vec2 fromOwner{};  // the stage's middle, from the owner's marked place
  Greeting greeting;
  Result result;

  static const StagePlan& Current();
  static Vec3 At(Vec2 place);  // as the lens sees the stage: to the right of its middle, and away
  static void Describe(Type<StagePlan>& type);
};
