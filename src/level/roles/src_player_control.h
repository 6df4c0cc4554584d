#pragma once

#include "level/roles/src_base_role_control.h"

namespace engine {
struct AnimatorController;
}
namespace Vela::Event {
struct EventArgs;
}

// The character that the player steers, with the party and the guide arrow. Companions have this class too,
// but only the player's own lists are used.
class Src_PlayerControl : public Src_BaseRoleControl {
 public:
  void Clear() override;
  void Init() override;
  void SelfFixedUpdate() override;  // this and SelfUpdate also update the companions
  void SelfUpdate() override;

  void InitPosition(Vec3 pos);
  // With isInit the companion takes its place in the formation behind the player.
  void AddEmployee(Src_PlayerControl* employee, int id, bool isInit, ERelationship relation);
  void InitEmployeePosition(const SceneObject* playerTrans, int index);
  void StopAI();  // stops the path planners of the player and the party

  // Call it once a frame. A `nextTarget` of zero or null means that there is none.
  void ArrowUse(Vec3 targetPos, Vec3 nextTarget, bool showTargetArrow);
  void ArrowUse(Vec3 targetPos, bool showTargetArrow) { ArrowUse(targetPos, kZero, showTargetArrow); }
  void ArrowUse(const SceneObject* target, const SceneObject* nextTarget, bool showTargetArrow);
  void ArrowHide();

  std::shared_ptr<const engine::AnimatorController> AC_male, AC_female;
  Ref<SceneObject> ArrowTrans;
  Ref<SceneObject> ArrowTargetTrans;
  bool beginWork = false;      // the player has moved for the first time
  bool metRoomMaster = false;  // the player has met the owner of the house
  std::vector<Ref<Src_PlayerControl>> listEmployee;
  std::vector<Ref<Src_PlayerControl>> listPlayerAndEmployee;  // the player first
  Vec3 arrowLastDirection{};

  static void Describe(Type<Src_PlayerControl>& type);
  void OnWake() override;

 private:
  void Equip();
  void PlaceAt(Vec3 position, Quat rotation);
  void SteerArrow(Vec3 centre, Vec3 direction, float squaredDistance);
  void NotifyLevelupTools(const Vela::Event::EventArgs& event);

  Vec3 arrowTarget_{};
  bool isAtArrowTarget_ = false;
};
