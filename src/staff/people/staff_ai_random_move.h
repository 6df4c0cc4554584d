#pragma once

#include <vector>

#include "characters/staff_ai_base.h"
#include "framework/engine_names.h"

class StaffAnimatorController;
class StaffMoveController;

// Makes a character wander the house: it stands for a while, walks to some spot on a floor, and stands again.
class StaffAIRandomMove : public Component {
 public:
  using Planes = std::vector<Ref<SceneObject>>;  // pieces of floor, each with a renderer

  // Puts the character on one of `planes`. `aiTypeId` is not used: all have the same agent type.
  void Init(int id, int aiTypeId, Planes planes);
  void RefreshSpeed();  // call it after a change of skins
  void SetMovePlane(Planes planes) { m_planeList = std::move(planes); }

  void RefreshStatus(EAIStatus status);
  void SetDestination(Vec3 target);
  void RefreshRandomPosition();
  void RefreshAI();  // call it when the furniture has changed, to send a walking character elsewhere

  static SceneObject* RandomPlane(const Planes& planes);  // null if `planes` is empty
  static Vec3 RandomSpotOn(const SceneObject& plane);     // away from the edges of `plane`

  EAIStatus status() const { return m_status; }
  Ref<StaffMoveController> moveCtr() const;
  Ref<StaffAIBase> aiBase() const { return _aiBase; }
  StaffAnimatorController* animateCtr() const;

  float m_idleTotalTime = 5;  // seconds, give or take three

  static void Describe(Type<StaffAIRandomMove>& type);
  void OnWake() override;
  void OnFrame() override;

 private:
  Routine WalkToSpotOn(Ref<SceneObject> plane);

  Ref<StaffMoveController> _moveCtr;
  Ref<StaffAIBase> _aiBase;
  Ref<StaffAnimatorController> _npcAni;
  EAIStatus m_status = EAIStatus::Idle;
  Planes m_planeList;
  float m_curIdleTime = 0;
  int _id = 0;
  RoutineHandle search_;
};
