#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "app/human_traits.h"
#include "framework/engine_names.h"

// A person's thumb on the stick: it reacts late, wavers, and pauses now and then.
class Thumb {
 public:
  Vec2 Follow(const HumanTraits& person, Vec2 direction);

 private:
  struct Thought {
    float time;
    Vec2 direction;
  };

  std::deque<Thought> thoughts_;  // recent directions; the thumb follows the oldest
  float waver_ = 0, waversTo_ = 0;
  float waverSeconds_ = 0;  // until the thumb wavers in another direction
  float untilPause_ = 5;    // seconds; below zero the thumb pauses
};

// A bot's only finger, so each tap releases the stick first.
struct Finger {
  static bool Tap(SceneObject* control);  // false if a finger can't reach it
  static bool Tap(std::string_view name);
  static void TapAt(Vec2 point);
  static void TapAgain();  // simulates a hasty player, who taps twice; call it every frame

  // All controls that a finger could tap now.
  static std::vector<SceneObject*> ControlsInReach();

  // Where to tap a sign in the house. Empty while the sign is off the screen or under a button. The stick's
  // area may cover the sign, because taps go through it.
  static std::optional<Vec2> PointOnSign(SceneObject* sign);

  // The button that continues or closes a window of this kind; null if none is in reach.
  enum class Window {
    OfAStory,
    Unasked,  // it has opened by itself, at work or in a park
    OnTheMap,
    Any,  // any window whose button has a common name, such as "close"
  };
  static SceneObject* CloseButton(Window window);

  // The stick, at work and at home
  static bool MayPush();  // call it once a frame; false while a tap is in progress
  // Pushes the stick until the next call; zero releases it. `pace` is a fraction of the full speed.
  static void Push(Vec2 direction, float pace = 1);
  static void LetGo();         // lifts the finger for a few frames, as every tap does
  static void GrabAnywhere();  // the next drag begins at a random point in the lower half

  // The direction in which to push the stick: around obstacles, or straight ahead if there is no path. The
  // caller must stop at the destination.
  static Vec2 DirectionTo(Vec3 from, Vec3 place);
};
