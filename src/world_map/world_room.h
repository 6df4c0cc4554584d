#pragma once

#include "framework/engine_names.h"

// A client's house on the map. It shows one stage of its renovation.
class WorldRoom : public Component {
 public:
  void Init(int houseId);
  // Shows the house as it was before the last level or, with `upgrade`, as it is now, with an effect.
  void RefreshHouse(bool upgrade);
  Routine Upgrade();

  int roleTargetPointIndex = 0;   // the waypoint where the car stops
  Ref<SceneObject> workNodeRoot;  // the first child; its children are the stages
  int houseId = 0;                // starts at 1
  int totalStep = 0;              // number of days of work
  // Parts of the first stage. The first day of work removes `asFound` and shows `begun`. Either may be null.
  Ref<SceneObject> asFound, begun;

  static void Describe(Type<WorldRoom>& type);

 private:
  int StageAfter(int step) const;  // index of the stage after `step` days; may be negative
  void ShowFirstDay(bool isDone);
};
