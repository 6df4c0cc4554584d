#pragma once

#include "level/work/base_step_class.h"

class AIStepHandler;

// The base class of steps whose goods are picked up and brought to a can. RecoverGoods empties a role's
// carrier: when the role enters the can's trigger, when a carrier becomes full beside the can, and when the
// player uses the quick-recycle skill.
class CarryingStep : public BaseStepClass {
 public:
  // If `isTrigger` is set, the goods fly into `garbageCanTs`, or into the carrier's own can if that is null.
  // Otherwise they just vanish. The base version empties the back carrier and pays for each piece.
  virtual void RecoverGoods(Src_BaseRoleControl* role, bool isTrigger, SceneObject* garbageCanTs = nullptr);

  void ArrowUpdate() override;  // points the arrow at `_v`
  void UpgradeCapacity() override;
  // Ignores a fragment that has only just appeared, unless the magnet prop is in use.
  void CollectFragment(CrashTileFragment* fragment, Src_BaseRoleControl* role) override;
  void RemoveFragment(SceneObject* piece) override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) override;

 protected:
  // Call these in InitRole.
  BackCarrierManager* AddBackCarrier(Src_BaseRoleControl* role);
  void AddThrower(Src_BaseRoleControl* role);  // throws the load if the carrier becomes full beside the can

  BackCarrierManager* CarrierOf(Src_BaseRoleControl* role) const { return BackCarrierManagerDic.Get(role); }

  // Has the handler's companions pick up the children of `pieces` and bring them to the can:
  //   SendToCan(Add<AIStepHandler_Dog>(), pieces)->SetFollowTarget(player->Object());
  AIStepHandler* SendToCan(AIStepHandler* handler, SceneObject* pieces) const;

  // Call it after each pick-up. Once no pieces are left, workers who are already beside the can throw in
  // their loads, because they won't enter its trigger again.
  void ThrowLastPieces() const;

  static void EmitAt(SceneObject* effect, Vec3 place);  // `effect` may be null; emits its bursts at `place`

  SceneObject* Area(std::string_view name) const;  // an area of today's work, such as "水补充区域"
  static SceneObject* TriggerOf(Ref<SceneObject> area);
  static bool IsOfArea(const Collider* trigger, std::string_view name);
  static SceneObject* CanOf(const Collider* trigger);           // null unless this is the trigger of a can
  void PlayPaySound(const Src_BaseRoleControl* thrower) const;  // only plays for the player
};
