#pragma once

#include "level/work/base_step_class.h"

class AIStepHandler;

// The base of garden work whose goods are picked up and brought to a can. It knows the areas, and leads the
// can's trigger, the quick-recycle skill and a companion who fills up beside the can to RecoverGoods.
class CarryingStep : public BaseStepClass {
 public:
  // With `isTrigger` the goods are thrown into `garbageCanTs`, or into the carrier's own can; without, they
  // vanish on the spot. This one empties the back carrier and pays for each piece.
  virtual void RecoverGoods(Src_BaseRoleControl* role, bool isTrigger, SceneObject* garbageCanTs = nullptr);

  void ArrowUpdate() override;  // to `_v`
  void UpgradeCapacity() override;
  // Once it has landed.
  void CollectFragment(CrashTileFragment* fragment, Src_BaseRoleControl* role) override;
  void RemoveFragment(SceneObject* piece) override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) override;

 protected:
  // For InitRole.
  BackCarrierManager* AddBackCarrier(Src_BaseRoleControl* role);
  void AddThrower(Src_BaseRoleControl* role);  // lets him throw when he is at the can already
  BackCarrierManager* CarrierOf(Src_BaseRoleControl* role) const { return BackCarrierManagerDic.Get(role); }

  // Has the handler's companions pick up the children of `pieces` and bring them to the can:
  //   SendToCan(Add<AIStepHandler_Dog>(), pieces)->SetFollowTarget(player->Object());
  AIStepHandler* SendToCan(AIStepHandler* handler, SceneObject* pieces) const;

  // After each piece that is taken. No trigger tells of a load that got its last one within the can's ring.
  void ThrowLastPieces() const;

  static void EmitAt(SceneObject* effect, Vec3 place);  // the bursts of its children; none does nothing

  SceneObject* Area(std::string_view name) const;  // of today's work, such as "水补充区域"
  static SceneObject* TriggerOf(Ref<SceneObject> area);
  static bool IsOfArea(const Collider* trigger, std::string_view name);
  static SceneObject* CanOf(const Collider* trigger);           // none unless this is the trigger of a can
  void PlayPaySound(const Src_BaseRoleControl* thrower) const;  // only the player's throw is heard
};
