#pragma once

#include <deque>
#include <optional>

#include "app/finger.h"
#include "framework/engine_names.h"

class StaffFurnitureNode;

// A person at home, until he goes to work. He walks with a wavering thumb, pays at a price tag and is off
// before it is paid, hears a story out or taps through it, opens things, looks away, and finds the way out as
// late as people do. He knows no window, only what its buttons say.
class HomeBot : public Component {
 public:
  // What he has in mind; each ends when it is done, or when he has had enough of it.
  enum class Errand {
    Furnish,     // pays at the nearest price tag, and takes whichever piece he likes
    TaskBook,    // and collects what is ready
    Box,         // walks into a present
    Mailbox,     // to the park, if an order waits
    Houses,      // moves to another one
    Stroll,      // to something in some room, or until a locked door
    LookAround,  // opens whatever button he happens on
  };

  HumanTraits person;
  std::deque<Errand> errands;

  // One step at each glance. False when he would go to work; without `hasTime` that is as soon as nothing
  // lies before the Play button.
  bool Act(bool hasTime);

  int DoneCount() const { return doneCount_; }  // grows whenever something has come to its end
  int Bought() const { return bought_; }

  void OnFrame() override;

 private:
  void LookAtScreen();
  SceneObject* Wish() const;
  bool Pursue(Errand errand);  // false when there is nothing to be had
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

  std::string seen_;      // what he would tap next; a new one takes him a while
  float looksFor_ = 0;    // seconds
  int curiosity_ = 0;     // taps on other things before he leaves a window
  int wishes_ = 0;        // taps on what he came for
  bool wasAway_ = false;  // a window lay before the house
  bool wasOut_ = false;   // at work, or in a park

  float errandSeconds_ = 0;
  bool isDone_ = false;  // the errand
  Ref<StaffFurnitureNode> tag_;
  bool hasStrayed_ = false;  // from this tag
  int doneCount_ = 0, bought_ = 0;
};
