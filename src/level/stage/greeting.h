#pragma once

#include "framework/engine_names.h"
#include "level/stage/work_props.h"

class Src_PlayerControl;

// The start of a day: the owner waits in front of the house, the player and the party join in, and all turn
// to the camera. Whatever would distract from them appears later, one thing after the other. This component
// is on the owner.
class Greeting : public Component {
 public:
  void Begin();             // call it in the frame in which the owner appears
  Vec3 HerosPlace() const;  // in front of the owner

  void OnDisable() override;

 private:
  void BringGuests(Vec3 from);
  void LeadGuests(bool isLate);  // moves the guests towards their marks; if late, at once
  void TurnHero() const;
  void TakePlace(Src_PlayerControl& role, Vec3 mark) const;

  Routine Play();
  void End();

  struct Guest {
    Ref<Src_PlayerControl> role;
    Vec3 mark;
  };

  HiddenProps props_;
  std::vector<Guest> onTheirWay_;  // the party
};
