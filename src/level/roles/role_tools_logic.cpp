// Finds the tools of a set by the names of their nodes. Upgrades are in role_tools_upgrades.cpp.
#include "level/roles/role_tools_logic.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/painting/paint_brush.h"
#include "engine/physics/collider.h"
#include "engine/routines/tween.h"
#include "level/roles/src_base_role_control.h"
#include "state/tables/new_config.h"

using engine::PaintBrush;

namespace {

constexpr float kBagScaleSeconds = 0.2f;

// These functions accept null, and return null for what is missing, because a set of tools may be incomplete.

SceneObject* ChildOf(const SceneObject* parent, int index) { return parent ? parent->Child(index) : nullptr; }

SceneObject* Below(const SceneObject* parent, std::string_view path) {
  return parent ? parent->FindChild(path) : nullptr;
}

void Bind(Ref<SceneObject>& field, const SceneObject* parent, std::string_view path) {
  // A field that is set is left alone, so binding can be repeated and fills just the gaps. A
  // failed search leaves the field null.
  if (field) return;
  if (SceneObject* found = Below(parent, path)) field = found;
}

void Bind(Ref<PaintBrush>& field, const SceneObject* parent, std::string_view path) {
  if (field) return;
  if (const SceneObject* found = Below(parent, path)) field = found->Get<PaintBrush>();
}

void BindAnywhere(Ref<SceneObject>& field, const SceneObject* parent, std::string_view partOfName) {
  if (field || !parent) return;
  if (SceneObject* found = parent->FindContaining(partOfName)) field = found;
}

// Builds the path of bones from the side: "L" gives shoulder.L/upper_arm.L/forearm.L/hand.L, and
// then hand.L.001 is looked up below that. A model without the extra bone uses the hand itself.
SceneObject* Hand(const SceneObject* spine, std::string_view side) {
  SceneObject* hand = Below(spine, FormatText("shoulder.{0}/upper_arm.{0}/forearm.{0}/hand.{0}", side));
  SceneObject* grip = Below(hand, FormatText("hand.{0}.001", side));
  return grip ? grip : hand;
}

// One is the neutral scale, so a missing part still yields a measure that can be multiplied.
Vec3 ScaleOf(const SceneObject* object) { return object ? object->LocalScale() : kOne; }

}  // namespace

// This is the first child of the tool's first child, or null if either is missing. Scaling it
// leaves the scale of the tool's root node untouched, which ChangeModel hands on to the next
// model.
SceneObject* RoleToolsLogic::WorkingEnd(const SceneObject* tool) { return ChildOf(ChildOf(tool, 0), 0); }

void RoleToolsLogic::BindTools() {
  // The sizes are recorded once, before any upgrade has scaled the parts. If a shovel already
  // widened by 1.2 were measured again, the next factor of 1.2 would make it 1.44 times as wide.
  const bool isFirst = !isBind;
  isBind = true;
  BindDevTools();
  BindArtTools();
  if (isFirst) RecordSizes();
}

void RoleToolsLogic::BindDevTools() {
  const SceneObject* container = Object()->Child(1);
  Bind(paintToolBucket, container, "Paint_倒桶");
  Bind(bucketWaterObj, container, "Paint_倒桶/流体");
  Bind(paintToolMop, container, "Paint_拖把");
  Bind(paintToolPool, container, "Paint_泳池清理");
  Bind(CleanerChecker, container, "铲地板检测范围");
  Bind(sphereTriggerTrans, container, "球形范围触发器");
  Bind(RecycleTrashChecker, container, "扇形范围触发器");
  Bind(MoveOpenChecker, container, "开路检测范围");
  Bind(handParentTrans, container, "手托物体存放点");
  Bind(backParentTrans, container, "后背物体存放点");
  Bind(cutGrassLand, container, "割草粒子_草坪");
  Bind(cutGrassWall, container, "割草粒子_草墙");
  Bind(cutGrassBush, container, "割草粒子_灌木");
  Bind(ropeObj, container, "Rope泳池绳子");
  // The rope's three parts are taken by their position among its children, so their order in the
  // template matters.
  if (!ropeCursor) ropeCursor = ChildOf(ropeObj, 0);
  if (!ropeEnd) ropeEnd = ChildOf(ropeObj, 1);
  if (!ropeStart) ropeStart = ChildOf(ropeObj, 2);
  AddRecycleTrigger();
}

void RoleToolsLogic::BindArtTools() {
  // The model has to be known first, since all hands, tools and packs are searched below it.
  if (!RoleModel) RoleModel = Object()->Child(0);
  if (!RoleModelRender) RoleModelRender = RoleModel->GetInChildren<engine::SkinnedMeshRenderer>(true);
  const SceneObject* spine = Below(RoleModel->Child(0), "spine/spine.001/spine.002/spine.003");

  const SceneObject* left = Hand(spine, "L");
  Bind(mopObj, left, "人物操作工具_铲子");
  Bind(vacuumPortObj, left, "人物操作工具_吸尘器进口");
  Bind(scrubberObj, left, "人物操作工具_洗地机");
  Bind(poolCleanerObj, left, "人物操作工具_泳池清理");
  Bind(cutGrassLandArtObj, left, "人物操作工具_草坪割草机");
  Bind(cutGrassWallArtObj, left, "人物操作工具_竖面割草机");
  Bind(cutGrassBushArtObj, left, "人物操作工具_灌木割草机");
  Bind(shovelGrassLandArtObj, left, "人物操作工具_铲草皮割草机");
  Bind(addGrassLandArtObj, left, "人物操作工具_水壶");
  Bind(breakGroundArtObj, left, "人物操作工具_凿地机");

  const SceneObject* right = Hand(spine, "R");
  Bind(bucketObj, right, "人物操作工具_倒水泥桶");
  Bind(hammerObj, right, "人物操作工具_锤子");

  // The group comes before the packs, because they are looked up as its children.
  Bind(bagGroupTrans, spine, "背包_Group");
  Bind(vacuumBagObj, bagGroupTrans, "人物操作工具_吸尘器背包");
  Bind(dirtyWaterPackObj, bagGroupTrans, "人物操作工具_污水背包");
  Bind(poolDirtyWaterPackObj, bagGroupTrans, "人物操作工具_泳池污水背包");
  BindToolParts();
}

// Kept apart from BindArtTools because UpgradeToolsModel needs it too: after a tool is exchanged,
// the references to the old tool's parts are null and must be found in the new one.
void RoleToolsLogic::BindToolParts() {
  BindAnywhere(mopParticleObj, mopObj, "FX_铲地_拖尾");
  BindAnywhere(vacuumParticleObj, vacuumPortObj, "FX_吸尘_拖尾");
  BindAnywhere(scrubberParticleObj, scrubberObj, "FX_洗地_拖尾");
  BindAnywhere(poolCleanerParticleObj, poolCleanerObj, "FX_洗地_拖尾");
  BindAnywhere(cutGrassLandParticleObj, cutGrassLandArtObj, "特效点位");
  BindAnywhere(cutGrassWallParticleObj, cutGrassWallArtObj, "特效点位");
  BindAnywhere(cutGrassBushParticleObj, cutGrassBushArtObj, "特效点位");
  BindAnywhere(cementInBucketObj, bucketObj, "水泥");
  Bind(hammerParticleObj, hammerObj, "锤子/FX_锤_击中");
  Bind(dirtyWaterObj, dirtyWaterPackObj, "污水桶/污水");
  Bind(poolDirtyWaterObj, poolDirtyWaterPackObj, "污水桶/污水");
  // The tank has one of two names. This second search does nothing if the first one has set the
  // field.
  Bind(poolDirtyWaterObj, poolDirtyWaterPackObj, "污水箱/污水");
  BindPoolCleanerParts();
}

void RoleToolsLogic::BindPoolCleanerParts() {
  const SceneObject* cleaner = ChildOf(poolCleanerObj, 0);
  Bind(poolCleanerHeadObj, cleaner, "机头");
  Bind(poolCleanerBodyObj, cleaner, "机杆");
  Bind(poolCleanerBodyLine, cleaner, "连接杆");
  if (!poolCleanerHeadLightAni && cleaner)
    poolCleanerHeadLightAni = cleaner->GetInChildren<engine::Animator>(true);
}

void RoleToolsLogic::RecordSizes() {
  initHammerScale = ScaleOf(WorkingEnd(hammerObj));
  initMopScale = ScaleOf(WorkingEnd(mopObj));
  initVacuumScale = ScaleOf(WorkingEnd(vacuumPortObj));
  initScrubberScale = ScaleOf(WorkingEnd(scrubberObj));
  // The head is measured in the world because it can hang below different parents.
  // UpgradeToolsProperties converts the value back to a local scale.
  if (poolCleanerHeadObj) initPoolCleanerScale = poolCleanerHeadObj->WorldScale();
  initRecycleTrashCheckerScale = ScaleOf(RecycleTrashChecker);
  initCleanerCheckerRadius = initCleanerCheckerScale = ScaleOf(CleanerChecker);
  if (const auto* sphere = sphereTriggerTrans ? sphereTriggerTrans->Get<engine::SphereCollider>() : nullptr)
    sphereTriggerTransRadius = sphere->Radius();
  // Both start equal, but initFallRadius changes with the bucket's level while originFallRadius
  // stays as the base for the next factor.
  if (paintToolBucket) initFallRadius = originFallRadius = paintToolBucket->radius;
  if (paintToolMop) {
    initPaintRadius = paintToolMop->radius;
    initPaintSize = paintToolMop->scale;
  }
  if (paintToolPool) {
    initPoolRadius = paintToolPool->radius;
    initPoolSize = paintToolPool->scale;
  }
  initPaintDirtyWaterScale = ScaleOf(dirtyWaterObj);
  initPaintPoolDirtyWaterScale = ScaleOf(poolDirtyWaterObj);
  initLocalScale = ScaleOf(RoleModel);
  initLocalBagGroupScale = ScaleOf(bagGroupTrans);
}

// Sets the reach to the plain table value, without a level factor. It reads the current step, so
// the level's PlayManager must exist.
void RoleToolsLogic::InitToolsConf() {
  if (Src_BaseRoleControl::GetCurrentTools() == EToolsType::地板铺设范围检测器)
    initConfTriggerRadius = NewConfig::CommonValue("flooring_range");
}

void RoleToolsLogic::Reset() {
  if (!isBind || !poolCleanerHeadObj || !poolCleanerBodyLine) return;
  // The head and the connecting rod are both bound below the same cleaner node, so the rod's
  // parent is where the head belongs.
  poolCleanerHeadObj->SetParent(poolCleanerBodyLine->Parent());
  poolCleanerHeadObj->SetLocalPosition(initToolPoolPos);
  poolCleanerHeadObj->SetLocalRotation(kNoRotation);
}

// The copy is made while the old object still exists, because its parent, name, placement,
// visibility and position among its siblings are all read from it. The caller's field is changed
// last. If either argument is null, nothing changes.
void RoleToolsLogic::ChangeModel(Ref<SceneObject>& object, const Template* replacement) {
  if (!object || !replacement) return;
  const Ref<SceneObject> old = object;
  const Ref<SceneObject> made = Copy(replacement->Root(), old->Parent());
  made->name = old->name;  // the animator finds the tool by this name
  made->SetLocalPlacement(old->LocalPosition(), old->LocalRotation(), old->LocalScale());
  made->SetActive(old->IsActiveSelf());
  // The order of children matters because BindDevTools takes the parts from child 1. With the
  // model at 0 and the parts at 1, the copy moves to 0, and once the old model is destroyed the
  // parts are at 1 again.
  made->SetIndex(old->Index());
  // The animator poses the arms by the tool that they hold, so it has to find the new tool.
  if (auto* animator = old->Parent()->GetInParents<engine::Animator>()) animator->Rebind();
  DestroyNow(old);  // at once, so that references into it become null and are bound again
  object = made;
}

// The hand and body fields refer to nodes inside the model, so they are cleared and searched again
// in the new one. BindArtTools is called directly, not through BindTools: the work parts lie
// outside the model and keep their references.
void RoleToolsLogic::UpgradeRoleModel(const Template* model) {
  if (!model) return;
  ChangeModel(RoleModel, model);
  ResetArtFiled();
  BindArtTools();
}

void RoleToolsLogic::ResetArtFiled() {
  // RoleModel is the one body field to survive, as it already refers to the new model.
  static_cast<RoleBodyParts&>(*this) = {.RoleModel = RoleModel};
  static_cast<RoleHandTools&>(*this) = {};
}

// The ratio applies to the recorded size, not to the present one, so two calls with 1.5 still end
// at 1.5. A running tween is stopped first, or both would write the scale.
void RoleToolsLogic::ScaleBag(float scaleRatio) {
  if (!bagGroupTrans) return;
  engine::KillTweens(bagGroupTrans.Get());
  engine::Tween::Scale(bagGroupTrans, initLocalBagGroupScale * scaleRatio, kBagScaleSeconds);
}

void RoleToolsLogic::Describe(Type<RoleToolsLogic>& type) {
  type.Fields<&RoleToolsLogic::sphereTriggerTrans, &RoleToolsLogic::handParentTrans,
              &RoleToolsLogic::backParentTrans, &RoleToolsLogic::initToolPoolPos>();
}
DESCRIBED(RoleToolsLogic);
