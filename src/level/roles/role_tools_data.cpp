/*
 * Holds the role's references to the tools in use, copied from the current RoleToolsLogic, and
 * shows skill effects on the role's model. InitTools has to run first, because hiding, placing and
 * the effects all work on the copied references. It runs again whenever the role changes to
 * another set.
 */
#include "level/roles/role_tools_data.h"

#include "engine/assets/describe.h"
#include "level/play_manager.h"
#include "level/roles/role_tools_logic.h"
#include "level/skills/skill_buff_manager.h"
#include "state/global_data.h"
#include "state/instance_manager.h"
#include "state/step_facts.h"

namespace {
constexpr float kSkillFxSeconds = 2;
}

void RoleToolsData::InitTools(RoleToolsLogic* tools, bool needHideLastField) {
  // The fields still refer to the previous set here. After BindFieldTools they would not, and its
  // tools would stay visible.
  if (needHideLastField) HideAllObj();
  tools->BindTools();
  BindFieldTools(tools);
  HideAllObj();
  RoleModel->SetLocalPosition(kZero);
  RoleModel->SetLocalRotation(kNoRotation);
  // HideAllObj has just switched these off. On the cart the two models are the rider and the cart;
  // on foot both entries are the same object.
  for (SceneObject* shown : {RoleModel, tools->RoleModel, handParentTrans, backParentTrans}) {
    if (shown) shown->SetActive(true);
  }
}

void RoleToolsData::BindFieldTools(RoleToolsLogic* tools) {
  // On the cart the body fields keep their values from the set on foot, so RoleModel remains the
  // character.
  if (!tools->IsCart()) static_cast<RoleBodyParts&>(*this) = *tools;
  static_cast<RoleHandTools&>(*this) = *tools;
  static_cast<RoleWorkParts&>(*this) = *tools;
}

void RoleToolsData::HideAllObj() {
  HideTools();
  Hide({cutGrassLandArtObj, cutGrassWallArtObj, cutGrassBushArtObj, shovelGrassLandArtObj, cutGrassLand,
        cutGrassWall, cutGrassBush, shovelGrassLand, addGrassLand});
  if (!bagGroupTrans) return;
  // This also catches packs that have no field of their own.
  for (SceneObject* pack : bagGroupTrans->Children()) pack->SetActive(false);
}

Ref<SceneObject> RoleToolsData::Effect(Ref<SceneObject>& kept, std::string_view name) {
  if (!kept)
    kept = InstanceManager::CreateObj(Concat(GlobalData::SkillBuff3DPath, name, ".prefab"), RoleModel,
                                      RoleModel->Position());
  return kept;
}

void RoleToolsData::ChangeRoleMaterial() {
  const SkillBuffManager* skills = SkillBuffManager::Instance();
  const bool boosted = skills && skills->IsUsing(ESkillBuffType::属性提升);
  // Without a boost nothing is loaded. Once the effect exists, this call switches it off as well
  // as on.
  if (boosted || propertyUpParticle) Effect(propertyUpParticle, "Fx_属性提升")->SetActive(boosted);
}

void RoleToolsData::PlayFX() {
  const SkillBuffManager* skills = SkillBuffManager::Instance();
  const ESkillBuffType used = skills ? skills->CurrentUseItem : ESkillBuffType::None;
  Ref<SceneObject> effect;
  if (used == ESkillBuffType::快速回收) {
    effect = Effect(recoverParticle, "FX_快速回收");
  } else if (used == ESkillBuffType::快速补给 &&
             StepFacts::Of(PlayManager::instance->currentStepType).bringsWater) {
    effect = Effect(supplyParticle, "Fx_补水_技能");
  }
  if (!effect) return;
  effect->SetActive(true);
  // The callback holds its own reference and checks it, because the effect may be destroyed with
  // the model before the time is up.
  Delay(this, kSkillFxSeconds, [effect] {
    if (effect) effect->SetActive(false);
  });
}

void RoleToolsData::Describe(Type<RoleToolsData>& type) {
  type.Fields<&RoleToolsData::sphereTriggerTrans, &RoleToolsData::shovelGrassLand,
              &RoleToolsData::addGrassLand, &RoleToolsData::KuoDaParticle, &RoleToolsData::backRack>();
}
DESCRIBED(RoleToolsData);
