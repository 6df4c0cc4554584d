#pragma once

#include <deque>
#include <optional>

#include "app/finger.h"
#include "framework/engine_names.h"

class StaffFurnitureNode;

// Plays like a person at home, until it is time for work. It walks with a wavering thumb, leaves a price tag
// before it is fully paid, waits for stories or taps through them, opens things, looks away, and takes as
// long as a person to find out how a window closes. It only knows the names of buttons, not the windows.
class HomeBot : public Component {
 public:
  // Something the bot wants to do. An errand ends when it is done or has taken too long.
  enum class Errand {
    Furnish,     // pays at the nearest price tag, and takes any of the pieces on offer
    TaskBook,    // opens the task book and collects what is ready
    Box,         // walks into a present
    Mailbox,     // goes to the park if an order is waiting
    Houses,      // moves to another house
    Stroll,      // walks to some furniture, or up to a locked door
    LookAround,  // taps any button
  };

  HumanTraits person;
  std::deque<Errand> errands;

  // Does one thing, and returns whether the bot is still busy. Without `hasTime` it leaves its errands alone,
  // and is busy only while something covers the Play button.
  bool Act(bool hasTime);

  int DoneCount() const { return doneCount_; }  // increases with everything the bot finishes
  int Bought() const { return bought_; }

  void OnFrame() override;

 private:
  void LookAtScreen();
  SceneObject* Wish() const;
  bool Pursue(Errand errand);  // false if the errand has nothing left to do
  bool Furnish();
  bool Stroll();
  static StaffFurnitureNode* NearestTag();
  void GoAndTap(std::optional<Vec2> sign, Vec3 place);
  void Stray(float seconds);
  void EndErrand();

  Thumb thumb_;
  std::optional<Vec3> goal_;
  Vec2 strayWay_{};
  float straySeconds_ = 0;

  std::string seen_;         // what is on the screen: the next button and any speech
  float looksFor_ = 0;       // seconds until the next tap
  int curiosity_ = 0;        // taps left on random buttons before the bot closes the window
  int wishes_ = 0;           // taps left on the buttons that the errand wants
  bool wasCovered_ = false;  // by a window
  bool wasOut_ = false;      // at work, or in a park

  float errandSeconds_ = 0;
  bool isDone_ = false;  // the current errand is done
  Ref<StaffFurnitureNode> tag_;
  bool hasStrayed_ = false;  // has walked away from `tag_` once
  int doneCount_ = 0, bought_ = 0;
};
