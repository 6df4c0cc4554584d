/*
 * Finds the parts of the ride-on cart by their place and name in its object tree, and shows those
 * that the current step needs. Binding has to come first, because hiding, showing and Reset all
 * work on the parts found there; it happens once, however often it is asked for. Whenever the
 * display changes, everything is hidden first and the step's equipment is then switched on, so
 * nothing of the previous step stays visible.
 */
#include "level/roles/cart_tools_logic.h"

#include "engine/assets/describe.h"
#include "engine/physics/collider.h"
#include "framework/vela/tools.h"
#include "level/play_manager.h"
#include "state/step_facts.h"

void CartToolsLogic::Describe(Type<CartToolsLogic>& type) { type.Extends<RoleToolsLogic>(); }
DESCRIBED(CartToolsLogic);

void CartToolsLogic::InitToolCart() {
  BindDevTools();
  BindArtTools();
  // Removes whatever stands at the rider's place, so that the cart appears empty.
  Tools::ClearChildren(roleObj);
  HideAllObj();
  ShowCurrentUseTools();
}

void CartToolsLogic::BindTools() {
  BindDevTools();
  BindArtTools();
  // Measuring happens only on the first call. RecordSizes must precede the loop below, or it would
  // find the water already flattened.
  if (std::exchange(isMeasured_, true)) return;
  RecordSizes();
  for (const Ref<SceneObject> water : {dirtyWaterObj, poolDirtyWaterObj}) {
    water->SetLocalScale(Flat(water->LocalScale()));  // the tanks begin empty
  }
  Hide({tillingObj, transportObj});
}

void CartToolsLogic::BindArtTools() {
  if (std::exchange(isBind, true)) return;  // no part of a cart is ever replaced
  // Children are taken by position here and below: art, working parts and camera under the cart's
  // object; body, tools and tanks under cartObj. Reordering them in the prefab would bind the
  // wrong parts.
  RoleModel = Object()->Child(0);
  Vcam_ToolsCart = Object()->Child(2);
  remainTimeTextObj = Object()->FindInChildren("工具车倒计时");
  liveParticleObj = RoleModel->FindChild("车子出现");
  adTextObj = RoleModel->FindChild("广告车提示提示");
  particleUpCartObj = RoleModel->FindChild("上车");
  particleDownCartObj = RoleModel->FindChild("下车");
  cartObj = RoleModel->Child(0);
  cartBodyObj = cartObj->Child(0);
  roleObj = cartBodyObj->FindInChildren("打工人");

  const SceneObject& tools = *cartObj->NeedChild(1);
  tillingObj = tools.FindChild("铺地板");
  transportObj = tools.FindChild("搬家具");
  carHopperObj = tools.FindChild("--车斗");
  mopObj = tools.FindChild("铲地板");
  mopParticleObj = mopObj->FindChild("Fx (2)");
  vacuumPortObj = tools.FindChild("吸垃圾");
  vacuumParticleObj = vacuumPortObj->FindChild("Fx (1)");
  scrubberObj = tools.FindChild("擦地板");
  scrubberParticleObj = scrubberObj->FindChild("Fx");
  hammerObj = tools.FindChild("砸家具");
  hammerParticleObj = hammerObj->FindChild("Fx (6)");
  bucketObj = tools.FindChild("倒水泥");
  cementInBucketObj = bucketObj->FindInChildren("水泥");
  poolCleanerObj = tools.FindChild("清洁泳池");
  poolCleanerParticleObj = poolCleanerObj->FindChild("Fx (7)");
  BindPoolCleanerParts();

  const SceneObject& tanks = *cartObj->NeedChild(2);
  constexpr char kWater[] = "人物操作工具_污水背包/污水箱/污水";
  dirtyWaterPackObj = tanks.FindChild("--污水箱");
  dirtyWaterObj = dirtyWaterPackObj->FindChild(kWater);
  poolDirtyWaterPackObj = tanks.FindChild("--泳池清洁污水箱");
  poolDirtyWaterObj = poolDirtyWaterPackObj->FindChild(kWater);
}

void CartToolsLogic::HideAllObj() {
  RoleToolsLogic::HideAllObj();
  Hide({roleObj, tillingObj, transportObj, carHopperObj, Vcam_ToolsCart, liveParticleObj, adTextObj,
        remainTimeTextObj, particleUpCartObj, particleDownCartObj});
}

void CartToolsLogic::Reset() {
  // Before binding there are no parts to hide or show.
  if (!isBind) return;
  HideAllObj();
  ShowCurrentUseTools();
  RoleToolsLogic::Reset();
}

void CartToolsLogic::ShowCurrentUseTools() {
  using enum EnumGameStepType;
  const EnumGameStepType step = PlayManager::instance->currentStepType;
  RoleModel->SetActive(true);
  carHopperObj->SetActive(true);
  // The collider works only in steps that bring goods.
  Object()->NeedChild(1)->Need<engine::BoxCollider>()->SetEnabled(StepFacts::Of(step).bringsGoods);

  // A list of pairs rather than a map, because polishing (抛光) and pool cleaning (清洁泳池) each have
  // two entries, the machine and its dirty water tank. The loop must therefore go on after a
  // match.
  const std::pair<EnumGameStepType, SceneObject*> equipment[] = {
      {铲地板, mopObj},           {吸垃圾, vacuumPortObj},
      {铺地板, tillingObj},       {抛光, scrubberObj},
      {抛光, dirtyWaterPackObj},  {倒水泥, bucketObj},
      {放家具, transportObj},     {砸家具, hammerObj},
      {清洁泳池, poolCleanerObj}, {清洁泳池, poolDirtyWaterPackObj}};
  for (const auto& [work, part] : equipment) {
    if (work == step) part->SetActive(true);
  }
}

void CartToolsLogic::UpgradeToolsProperties(EToolsType kind, float factor) {
  // Only the floor-laying range goes through the base class. For other kinds the factor is just
  // stored as the tool's value, and None is ignored.
  if (kind == EToolsType::地板铺设范围检测器) {
    RoleToolsLogic::UpgradeToolsProperties(kind, factor);
  } else if (kind != EToolsType::None) {
    m_curToolDataDic[kind].value = factor;
  }
}
