#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "app/person.h"
#include "framework/engine_names.h"

// A person's thumb on the stick: it follows late, wavers, and rests now and then.
class Thumb {
 public:
  Vec2 Follow(const Person& person, Vec2 way);

 private:
  struct Thought {
    float time;
    Vec2 way;
  };

  std::deque<Thought> thoughts_;  // until the thumb follows
  float waver_ = 0, waversTo_ = 0;
  float waverSeconds_ = 0;  // until the thumb wavers elsewhere
  float untilPause_ = 5;    // below zero he pauses
};

// An automatic player's taps. Each lets go of the stick first, as the game hears one finger at a time.
struct Hand {
  static bool Tap(SceneObject* control);  // false when a finger can't reach it
  static bool Tap(std::string_view name);
  static void TapAt(Vec2 point);
  static void TapAgain();  // in every frame of a hasty player, whose taps come twice

  // Signs in the house lie under the stick's area, which hands taps down. None while one is off the screen or
  // under a button.
  static std::optional<Vec2> PointOnSign(SceneObject* sign);

  // What a finger could tap now.
  static std::vector<SceneObject*> ControlsInReach();
};
