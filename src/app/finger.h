#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "app/human_traits.h"
#include "framework/engine_names.h"

// A person's thumb on the stick: it follows late, wavers, and rests now and then.
class Thumb {
 public:
  Vec2 Follow(const HumanTraits& person, Vec2 way);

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

// An automatic player's finger. The game hears one at a time, so each tap lets go of the stick first.
struct Finger {
  static bool Tap(SceneObject* control);  // false when a finger can't reach it
  static bool Tap(std::string_view name);
  static void TapAt(Vec2 point);
  static void TapAgain();  // in every frame of a hasty player, whose taps come twice

  // What a finger could tap now.
  static std::vector<SceneObject*> ControlsInReach();

  // Signs in the house lie under the stick's area, which hands taps down. None while one is off the screen or
  // under a button.
  static std::optional<Vec2> PointOnSign(SceneObject* sign);

  // The next button that leads on or out of such a window; none while none is open.
  enum class Window {
    OfAStory,
    Unasked,  // it has opened by itself, at work or in a park
    OnTheMap,
    Any,
  };
  static SceneObject* CloseButton(Window window);

  // The stick, at work and at home
  static bool MayPush();  // asked once a frame; not while a tap is under way
  // For this frame; zero lets go. The pace is a share of the full speed.
  static void Push(Vec2 way, float pace = 1);
  static void LetGo();         // for a moment, as before a tap
  static void GrabAnywhere();  // the next drag begins somewhere in the lower half

  // Where to push: round what is in the way, and straight on where the walkable ground ends. Zero at the
  // place.
  static Vec2 DirectionTo(Vec3 from, Vec3 place);
};
