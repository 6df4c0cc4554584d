#pragma once

#include <map>

#include "level/work/surface/area_step.h"

class Src_RolePaintSwimmingPool;
class Src_SwimmingPoolObj;

// Cleaning a pool from its edge. Who holds still on a work station lowers his cleaner's head and steers that
// from then on; he gets it back at the stop station where it went in.
class Step_PaintSwimmingPool : public AreaStep {
 public:
  static constexpr char kDumpTrigger[] = "PaintTrigger";

  Ref<Src_SwimmingPoolObj> src_SwimmingPoolObj;
  std::vector<Ref<SceneObject>> workAreas, stopWorkAreas;  // see pool_stations.h

  // By the role's ID; a station is its index.
  std::map<int, std::vector<int>> workTriggerEnterDic;  // those he stands in, in the order of entering
  std::map<int, int> usingWorkAreaDic;                  // the one that is his, until he steps off it
  std::map<int, int> usedWorkAreaDic;                   // the same while his head is in the pool

  SceneObject* GetNearestAreaObj(Vec3 position) const;  // of the free base stations; may be none
  bool IsWorkAreaUsing(int index) const;                // somebody stands in it
  bool StandsInWorkArea(const Src_BaseRoleControl* role) const;
  SceneObject* NextStationOf(const Src_BaseRoleControl* role) const;  // where he can go in; may be none
  Ref<SceneObject> StopStationOf(const Src_BaseRoleControl* role) const;
  void UpdateToolHeadLight(const Src_BaseRoleControl* role);

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitConfTools() override;
  void InitRole(Src_BaseRoleControl* role) override;
  void SelfUpdate() override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) override;
  SceneObject* GetArrowTarget() override;
  void UpgradeCapacity() override;
  void UpgradeTools() override;
  void UpgradeRoleAndToolCart() override;
  void CleanItems() override;

 private:
  using Role = Ref<Src_BaseRoleControl>;
  enum class HeadIs { JustLanded, Away, Back };  // as to its stop station

  Src_RolePaintSwimmingPool& WorkerOf(const Src_BaseRoleControl* role) const;
  bool IsTaken(int station) const;
  void RefreshRoleWorkStation(Role role);
  void RefreshFreeStations();
  void WatchStopStation(Role role);

  Routine EnterWorkState(Role role, int station);
  Routine ExitWorkState(Role role);
  Routine HoldStill(Role role);
  void CancelHold(Role role);

  Routine MoveToolIntoPool(Role role, int station);
  void ExitEnd(Role role);
  Routine MoveToolBackToPlayer(Role role);
  void ReleaseStopStation(Role role);
  void ReturnControl(Role role);
  void BreakOff(Role role);

  std::map<int, RoutineHandle> workRoutines;  // the wait before going in or out; leaving the area ends it
  std::map<int, RoutineHandle> flights_;      // of the heads
  std::map<int, HeadIs> heads_;
};
