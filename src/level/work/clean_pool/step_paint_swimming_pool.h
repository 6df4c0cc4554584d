#pragma once

#include <map>

#include "level/work/surface/area_step.h"

class Src_RolePaintSwimmingPool;
class Src_SwimmingPoolObj;

// Cleaning a pool from its edge. A worker who stands still on a work station lowers the cleaner's head into
// the pool and steers it, until it is back at the stop station where it went in.
class Step_PaintSwimmingPool : public AreaStep {
 public:
  static constexpr char kDumpTrigger[] = "PaintTrigger";

  Ref<Src_SwimmingPoolObj> src_SwimmingPoolObj;
  std::vector<Ref<SceneObject>> workAreas, stopWorkAreas;  // see pool_stations.h

  // Keyed by the role's ID. Stations are stored as their index.
  std::map<int, std::vector<int>> workTriggerEnterDic;  // stations that the role is in, in order of entering
  std::map<int, int> usingWorkAreaDic;                  // the station that the role is using, until it leaves
  // The station where the role lowered its cleaner. Erased when the cleaner starts to rise.
  std::map<int, int> usedWorkAreaDic;

  SceneObject* GetNearestAreaObj(Vec3 position) const;  // the nearest free base station; may be null
  bool IsWorkAreaUsing(int index) const;                // somebody stands in the work area
  bool StandsInWorkArea(const Src_BaseRoleControl* role) const;
  SceneObject* NextStationOf(const Src_BaseRoleControl* role) const;  // where to start next; may be null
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
  enum class HeadIs { JustLanded, Away, Back };  // relative to its stop station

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

  // The routines that wait before a head is lowered or raised. Leaving the station cancels them.
  std::map<int, RoutineHandle> workRoutines;
  std::map<int, RoutineHandle> flights_;  // the routines that lower and raise the heads
  std::map<int, HeadIs> heads_;
};
