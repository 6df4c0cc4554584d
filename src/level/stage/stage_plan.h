// The arrangement of a day's greeting and finale, from content/look/stage.json.
#pragma once

#include "framework/engine_names.h"

namespace engine {
struct Shot;
}

// The camera, relative to the people. Each list has a value for a tall phone, a phone and a tablet.
struct StageCamera {
  float lens = 30;           // degrees
  std::vector<float> pitch;  // degrees
  // As fractions of the screen's height: the player's height, and the distance from the top to the eyes.
  std::vector<float> height, eyes;
  float alone = 1;  // factor for `height` if the player has no party

  engine::Shot Aim(Vec3 feet, bool isAlone) const;  // `feet`: the point on the ground to aim at

  static void Describe(Type<StageCamera>& type);
};

struct StagePlan {
  struct Greeting : StageCamera {
    float lowerWithoutCard = 0;  // added to `eyes` on a day without a challenge
    Vec2 comesFrom{};
    // x and y as in At; z is the direction they face, in degrees.
    Vec3 owner{}, hero{}, companion{};
    std::vector<Vec3> dogs;

    static void Describe(Type<Greeting>& type);
  };
  struct Result : StageCamera {
    Vec2 owner{};
    std::vector<Vec2> companions, dogs;

    static void Describe(Type<Result>& type);
  };

  Vec2 fromOwner{};  // the stage's centre, relative to the owner's spawn point
  Greeting greeting;
  Result result;

  static const StagePlan& Current();
  static Vec3 At(Vec2 place);  // x: to the right of the stage's centre; y: away from the camera
  static void Describe(Type<StagePlan>& type);
};
