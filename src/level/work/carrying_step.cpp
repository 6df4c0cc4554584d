/*
 * Moves goods from the ground through a role's carrier into the can, and keeps the counts and the
 * gold in step with it. AddBackCarrier registers a carrier for each role, and CarrierOf later
 * finds it by that role. Trigger events, the thrower component and the quick-recycle skill all end
 * in RecoverGoods, the one place here where a load is counted as thrown away. A role without a
 * registered carrier is ignored there.
 */
#include "level/work/carrying_step.h"

#include "engine/particles/particle_emitter.h"
#include "engine/physics/collider.h"
#include "level/companions/ai_signals.h"
#include "level/companions/ai_step_handler.h"
#include "level/gold_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/src_garden_logic.h"
#include "level/props/prop_buff_manager.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_buff_manager.h"
#include "level/work/crash_tile_fragment.h"
#include "state/feed_back_manager.h"
#include "state/tables/new_config.h"

namespace {

// CanOf recognises a can's area by a child with this name.
constexpr char kCan[] = "垃圾桶";

void SetAtCan(Src_BaseRoleControl* role, bool isThere) {
  if (auto* thrower = role->Get<AIOutCom_TriggerThrow>()) thrower->SetInArea(isThere);
}

}  // namespace

// Beginning

BackCarrierManager* CarryingStep::AddBackCarrier(Src_BaseRoleControl* role) {
  auto* carrier = role->Add<BackCarrierManager>();
  carrier->Init(role, gardenLogic->currGabageBarrelObjTs);
  BackCarrierManagerDic[role] = carrier;
  return carrier;
}

void CarryingStep::AddThrower(Src_BaseRoleControl* role) {
  // The callback holds a Ref instead of a bare `this`, so a throw that comes after the step is
  // gone does nothing.
  role->Add<AIOutCom_TriggerThrow>()->SetRole(role)->SetThrowAction_MulPos(
      [step = Ref(this)](Src_BaseRoleControl* thrower, bool isTrigger, SceneObject* can) {
        if (step) step->RecoverGoods(thrower, isTrigger, can);
      });
}

AIStepHandler* CarryingStep::SendToCan(AIStepHandler* handler, SceneObject* pieces) const {
  // With several cans, the companions get all the positions; otherwise they get the trigger of the
  // single can area.
  if (!gardenLogic->allGarbageBarrelPos.empty()) {
    handler->SetClearBagLocation(gardenLogic->allGarbageBarrelPos, pieces);
  } else {
    handler->SetClearBagLocation(TriggerOf(gardenLogic->currGabageBarrelAreaTs), pieces);
  }
  return handler->SetCollectItem(pieces);
}

// The goods

void CarryingStep::CollectFragment(CrashTileFragment* fragment, Src_BaseRoleControl* role) {
  if (fragment->isReadyRecycling || PropBuffManager::Instance()->GetPropBool(EItemsType::吸铁石)) {
    CollectSceneObject(fragment->Object(), role);
  }
}

void CarryingStep::RemoveFragment(SceneObject* piece) {
  // Without this, a removed piece would still be listed as waiting to be collected.
  std::erase(WaitCollectedItems, piece);
  BaseStepClass::RemoveFragment(piece);
}

void CarryingStep::RecoverGoods(Src_BaseRoleControl* role, bool isTrigger, SceneObject* garbageCanTs) {
  BackCarrierManager* carrier = CarrierOf(role);
  if (!carrier) return;
  // Read before the carrier is emptied below. A load of 6 lowers countForProgress by 6, pays for 6
  // pieces and raises throwGarbageNum by 6, whether the goods fly or vanish. An empty carrier
  // changes none of these.
  const int count = carrier->CollectedCrashTilesCount();
  if (count > 0 && isTrigger) PlayPaySound(role);
  countForProgress -= count;
  GoldManager::instance->EarnGoldByDrop(count);
  if (isTrigger) {
    pullGarbageTime = carrier->PullToTrushCan(garbageCanTs);
  } else {
    carrier->CleanGarbage();
  }
  throwGarbageNum += count;
}

void CarryingStep::ThrowLastPieces() const {
  // The test needs no tolerance: when all the work of the first half is done, the share is exactly
  // 1 and the part exactly kHalf. A missing container counts as having no pieces left.
  if (progressPart1 < kHalf || (dropItemContainerTs && dropItemContainerTs->ChildCount() > 0)) return;
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee) {
    if (auto* thrower = role->Get<AIOutCom_TriggerThrow>()) thrower->TryThrowInArea();
  }
}

// Moves the one existing effect rather than making a copy. The emitters are expected on its
// children, and each child must have one.
void CarryingStep::EmitAt(SceneObject* effect, Vec3 place) {
  if (!effect) return;
  effect->SetPosition(place);
  for (const SceneObject* part : effect->Children()) {
    auto& emitter = *part->Need<engine::ParticleEmitter>();
    for (const engine::Burst& burst : emitter.bursts) emitter.Emit(burst.count);
  }
}

void CarryingStep::PlayPaySound(const Src_BaseRoleControl* thrower) const {
  if (thrower == player.Get())
    FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().钞票增加);
}

void CarryingStep::UpgradeCapacity() {
  // During Init no role has a carrier yet, so RecoverGoods would return without doing anything.
  // The skill takes effect on calls made after InitRole.
  BaseStepClass::UpgradeCapacity();
  if (SkillBuffManager::Instance()->CurrentUseItem == ESkillBuffType::快速回收)
    RecoverGoods(player, /*isTrigger=*/false);
}

void CarryingStep::ArrowUpdate() {
  if (_v == kZero) {
    player->ArrowHide();
  } else {
    player->ArrowUse(_v, /*showTargetArrow=*/true);
  }
}

// The areas

SceneObject* CarryingStep::Area(std::string_view name) const {
  return gardenLogic->currPeripheralTriggerAreaTs->NeedInChildren(name);
}

SceneObject* CarryingStep::TriggerOf(Ref<SceneObject> area) { return area->NeedChild(garden::kAreaTrigger); }

bool CarryingStep::IsOfArea(const Collider* trigger, std::string_view name) {
  const SceneObject* area = trigger->Object()->Parent();
  return area && area->name == name;
}

// The triggers of all areas have the same name, so this looks for a can in the area.
SceneObject* CarryingStep::CanOf(const Collider* trigger) {
  const SceneObject* object = trigger->Object();
  return object->name == garden::kAreaTrigger && object->Parent() ? object->Parent()->FindInChildren(kCan)
                                                                  : nullptr;
}

void CarryingStep::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  if (SceneObject* can = CanOf(other)) {
    RecoverGoods(role, /*isTrigger=*/true, can);
    // The role stays marked until it leaves the trigger. Meanwhile its thrower can empty a carrier
    // that fills up again, although no new enter event comes.
    SetAtCan(role, true);
  }
}

void CarryingStep::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  if (CanOf(other)) SetAtCan(role, false);
}
