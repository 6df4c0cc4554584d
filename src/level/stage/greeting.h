#pragma once

#include "framework/engine_names.h"
#include "level/stage/work_props.h"

class Src_PlayerControl;

// The day's first picture, on the owner of the client's house: he stands alone before it, his guests come in
// and all turn to us. What would distract from them comes once it is over, one thing after the other.
class Greeting : public Component {
 public:
  void Begin();             // in the frame in which the owner appears
  Vec3 HerosPlace() const;  // before the owner

  void OnDisable() override;

 private:
  void BringGuests(Vec3 from);
  void LeadGuests(bool isLate);  // to their marks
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
