#pragma once

#include "framework/engine_names.h"

// A client's house on the map. It shows one stage of its renovation.
class WorldRoom : public Component {
 public:
  void Init(int houseId);
  void RefreshHouse(bool upgrade);  // true: as after the last level, with an effect; false: as before it
  Routine Upgrade();

  int roleTargetPointIndex = 0;   // the waypoint where the car stops
  Ref<SceneObject> workNodeRoot;  // the first child; its children are the stages
  int houseId = 0;                // from 1
  int totalStep = 0;              // number of days of work
  // Parts of the first stage. The first day of work removes `asFound` and shows `begun`. Either may be null.
  Ref<SceneObject> asFound, begun;

  static void Describe(Type<WorldRoom>& type);

 private:
  int StageAfter(int step) const;  // its index, counted back from the last day's stage; may be negative
  void ShowFirstDay(bool isDone);
};
