// How a tool's level and the super-tool prop change its model, size and colour.
#include "engine/assets/assets.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/painting/paint_brush.h"
#include "engine/physics/collider.h"
#include "framework/tessel/res.h"
#include "level/props/prop_buff_manager.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_base_role_control.h"
#include "state/global_data.h"
#include "state/tables/conf_data.h"
#include "state/tables/new_config.h"

using engine::MeshRenderer;
using engine::SphereCollider;

namespace {

constexpr char kGoldenMaterial[] = "Assets/Game/ArtAsset/道具/超级工具/黄金材质.mat";
constexpr char kPlainMaterial[] = "Assets/Game/ArtAsset/道具/超级工具/普通材质.mat";
constexpr char kSuperEffect[] = "Assets/Game/ArtAsset/道具/道具特效/Fx_超级工具.prefab";
constexpr char kSuperEffectName[] = "Fx_超级工具";
constexpr float kSuperEffectScale = 2;
// While one of these props runs, UpgradeToolsTriggerProperties leaves the pick-up collider's
// switch as it is.
constexpr EItemsType kAdvancedProps[] = {EItemsType::高级铲地板, EItemsType::高级砸家具,
                                         EItemsType::高级吸垃圾};
constexpr char kCentreName[] = "中间点";

// These tools have a second model that is worn on the back, with its own file for each look.
bool HasBag(EToolsType kind) {
  return kind == EToolsType::吸尘器 || kind == EToolsType::清洁器 || kind == EToolsType::泳池清洁器;
}

void Resize(SceneObject* object, Vec3 scale) {
  if (object) object->SetLocalScale(scale);
}

// When a level starts, it only loads the model for a tool's current rank. If the tool rises in rank during
// the level, this loads the new model.
void Replace(Ref<SceneObject>& tool, const std::string& path) {
  // Checked before loading, so that a set without this tool doesn't load a model for nothing.
  if (!tool) return;
  const auto cached = Res::getRes<Template>(path);
  RoleToolsLogic::ChangeModel(tool, (cached ? cached : engine::LoadNow<Template>(path)).get());
}

bool IsPropOn(EItemsType kind) {
  // Without a prop manager, every prop counts as off.
  const PropBuffManager* props = PropBuffManager::Instance();
  return props && props->GetPropBool(kind);
}

}  // namespace

void RoleToolsLogic::UpgradeTools(EToolsType kind) {
  if (kind == EToolsType::None) return;
  const std::string& icon = NewConfig::data_Tools().Tools.At(static_cast<int>(kind)).icon;
  const std::string folder = GlobalData::GetRoleToolsPath(kind);
  // For example, rank -1 gives "_lv1" and rank 0 gives "_lv2".
  const int look = ConfData::GetRankByIdAndLevel(kind) + 2;  // ranks count from -1, file names from 1
  // The model has to come before the properties. A new copy has the template's size, and
  // exchanging it clears the recorded factor, so that the call below scales it again.
  UpgradeToolsModel(kind, FormatText("{0}{1}_lv{2}.prefab", folder, icon, look),
                    HasBag(kind) ? FormatText("{0}{1}_Bag_lv{2}.prefab", folder, icon, look) : "");
  // The table value is a percentage on top of the original size: 0 gives a factor of 1, and 100
  // gives 2.
  UpgradeToolsProperties(kind, ConfData::GetToolValueById(kind) / 100 + 1);

  // The offset is measured once, and a zero vector means that this hasn't happened yet.
  // FollowPoolCleaner adds it to the head's position.
  if (kind != EToolsType::泳池清洁器 || subPosPoolCleaner != kZero || !poolCleanerHeadObj) return;
  if (const SceneObject* centre = poolCleanerObj->FindInChildren(kCentreName))
    subPosPoolCleaner = centre->Position() - poolCleanerHeadObj->Position();
}

void RoleToolsLogic::UpgradeToolsModel(EToolsType kind, const std::string& modelPath,
                                       const std::string& bagPath) {
  if (kind == EToolsType::None) return;
  ToolData& applied = m_curToolDataDic[kind];
  // The path identifies the model that is in place. Repeated calls for the same look end here and
  // keep the tool, its scale and its material.
  if (applied.path == modelPath) return;
  applied = {.path = modelPath};  // a new model has neither the size nor the colour of the old one

  switch (kind) {
    case EToolsType::锤子:
      Replace(hammerObj, modelPath);
      break;
    case EToolsType::铲子:
      Replace(mopObj, modelPath);
      break;
    case EToolsType::吸尘器:
      // Only the pack is exchanged; the port in the hand stays. modelPath still serves as the mark
      // of the applied look.
      Replace(vacuumBagObj, bagPath);
      break;
    case EToolsType::水泥桶:
      Replace(bucketObj, modelPath);
      break;
    case EToolsType::清洁器:
      Replace(scrubberObj, modelPath);
      Replace(dirtyWaterPackObj, bagPath);
      break;
    case EToolsType::泳池清洁器:
      Reset();  // brings the cleaner's head back from the pool, so that it is replaced too
      Replace(poolCleanerObj, modelPath);
      Replace(poolDirtyWaterPackObj, bagPath);
      break;
    default:
      break;
  }
  // The particles and liquids inside a replaced tool were destroyed with it, so their fields are
  // null now and are filled from the new model.
  BindToolParts();
}

// Each size is computed from the recorded original, never from the present one, so factors replace
// each other: going from 1.2 to 1.5 gives 1.5 times the original size, not 1.8.
void RoleToolsLogic::UpgradeToolsProperties(EToolsType kind, float factor) {
  if (kind == EToolsType::None) return;
  float& applied = m_curToolDataDic[kind].value;
  // A fresh record holds 0, so even a factor of 1 is applied once to a new model.
  if (applied == factor) return;
  applied = factor;
  // One of these stretches a tool sideways only; the other stretches it along the floor in both
  // directions. Neither changes the height.
  const Vec3 wider{factor, 1, 1};
  const Vec3 broader{factor, 1, factor};
  switch (kind) {
    case EToolsType::锤子:
      Resize(WorkingEnd(hammerObj), initHammerScale * factor);
      break;
    case EToolsType::铲子:
      Resize(WorkingEnd(mopObj), initMopScale * wider);
      // The trigger grows together with the visible blade, so that what the shovel reaches matches
      // what the player sees.
      Resize(CleanerChecker, initCleanerCheckerScale * wider);
      break;
    case EToolsType::吸尘器:
      Resize(WorkingEnd(vacuumPortObj), initVacuumScale * wider);
      Resize(RecycleTrashChecker, initRecycleTrashCheckerScale * factor);
      break;
    case EToolsType::水泥桶:
      if (!paintToolBucket) break;
      // The brush and initFallRadius must stay equal, and both start from the unscaled
      // originFallRadius.
      paintToolBucket->radius = initFallRadius = originFallRadius * factor;
      Resize(paintToolBucket->Object()->Child(1), broader);
      break;
    case EToolsType::地板铺设范围检测器:
      if (Src_BaseRoleControl::GetCurrentTools() == kind)
        initConfTriggerRadius = NewConfig::CommonValue("flooring_range") * factor;
      break;
    case EToolsType::清洁器:
      Resize(WorkingEnd(scrubberObj), initScrubberScale * wider);
      if (!paintToolMop) break;
      paintToolMop->scale = initPaintSize * wider;
      Resize(paintToolMop->Object()->Child(0), broader);
      break;
    case EToolsType::泳池清洁器:
      if (SceneObject* head = poolCleanerHeadObj)
        Resize(head, initPoolCleanerScale / head->Parent()->WorldScale() * broader);
      if (!paintToolPool) break;
      paintToolPool->scale = initPoolSize * broader;
      Resize(paintToolPool->Object()->Child(0), broader);
      break;
    default:
      break;
  }
}

// Unlike UpgradeToolsProperties, this keeps no record of the factor, so each call writes the
// triggers again. The hammer uses the sphere; the shovel and the vacuum share the other trigger.
void RoleToolsLogic::UpgradeToolsTriggerProperties(EToolsType kind, float factor) {
  if (kind == EToolsType::锤子 && sphereTriggerTrans)
    sphereTriggerTrans->Need<SphereCollider>()->SetRadius(sphereTriggerTransRadius * factor);
  if ((kind != EToolsType::铲子 && kind != EToolsType::吸尘器) || !RecycleTrashChecker) return;

  Resize(RecycleTrashChecker, initRecycleTrashCheckerScale * factor);
  // From here on only the shovel is concerned. Its round pick-up collider follows the magnet prop,
  // unless an advanced prop is running.
  if (kind != EToolsType::铲子 || std::ranges::any_of(kAdvancedProps, IsPropOn)) return;
  if (auto* sphere = RecycleTrashChecker->Get<SphereCollider>())
    sphere->SetEnabled(IsPropOn(EItemsType::吸铁石));
}

SceneObject* RoleToolsLogic::HeldTool(EToolsType kind) const {
  switch (kind) {
    case EToolsType::锤子:
      return hammerObj;
    case EToolsType::铲子:
      return mopObj;
    case EToolsType::吸尘器:
      return vacuumPortObj;
    case EToolsType::水泥桶:
      return bucketObj;
    case EToolsType::清洁器:
      return scrubberObj;
    case EToolsType::泳池清洁器:
      return poolCleanerObj;
    default:
      return nullptr;
  }
}

// The parts that the super-tool prop turns golden. Cement, dirty water and the pool cleaner's lamp keep
// their colours.
std::vector<MeshRenderer*> RoleToolsLogic::PaintedParts(EToolsType kind) const {
  std::vector<MeshRenderer*> parts;
  const auto addAll = [&parts](const SceneObject* object) {
    if (object) std::ranges::copy(object->GetAllInChildren<MeshRenderer>(true), std::back_inserter(parts));
  };
  const auto addFirst = [&parts](const SceneObject* object) {
    if (auto* part = object ? object->GetInChildren<MeshRenderer>(true) : nullptr) parts.push_back(part);
  };

  if (kind == EToolsType::水泥桶) {
    // Just one renderer below child 1 is taken, because painting the whole bucket would colour the
    // cement too.
    addFirst(bucketObj ? bucketObj->Child(1) : nullptr);
  } else {
    addAll(HeldTool(kind));
  }
  if (kind == EToolsType::吸尘器) addAll(vacuumBagObj);
  // For the two water packs the first renderer is enough; adding all of them would include the
  // dirty water.
  if (kind == EToolsType::清洁器) addFirst(dirtyWaterPackObj);
  if (kind == EToolsType::泳池清洁器) addFirst(poolDirtyWaterPackObj);
  std::erase_if(
      parts, [](const MeshRenderer* part) { return part->Object()->name.find("灯") != std::string::npos; });
  return parts;
}

void RoleToolsLogic::UpgradeToolsMat(EToolsType kind) {
  const bool isSuper = IsPropOn(EItemsType::超级工具);
  const EMatStatus status = isSuper ? EMatStatus::Super : EMatStatus::Normal;
  if (kind == EToolsType::None) return;
  EMatStatus& applied = m_curToolDataDic[kind].matState;
  // A fresh record holds None, which differs from both other states. So a new model gets its
  // material on the first call, even when no prop runs.
  if (applied == status) return;
  applied = status;

  const auto material = engine::LoadNow<engine::Material>(isSuper ? kGoldenMaterial : kPlainMaterial);
  for (MeshRenderer* part : PaintedParts(kind)) part->SetMaterial(material);
  ShowSuperEffect(kind, isSuper);
}

void RoleToolsLogic::ShowSuperEffect(EToolsType kind, bool shown) {
  // The hammer changes its material but shows no effect. A tool without the centre node shows none
  // either.
  const SceneObject* tool = kind == EToolsType::锤子 ? nullptr : HeldTool(kind);
  SceneObject* centre = tool ? tool->FindInChildren(kCentreName) : nullptr;
  if (!centre) return;

  // The effect is looked up below the tool instead of being kept in a field, because it is
  // destroyed with the tool when the model is exchanged. Hidden effects are used again.
  SceneObject* effect = centre->FindChild(kSuperEffectName);
  if (!effect && shown) {
    effect = Copy(engine::LoadNow<Template>(kSuperEffect), centre);
    effect->name = kSuperEffectName;
    effect->SetLocalPlacement(kZero, kNoRotation, Vec3(kSuperEffectScale));
  }
  if (effect) effect->SetActive(shown);
  if (kind != EToolsType::泳池清洁器) return;
  // Stopped before a possible restart, so that two routines don't move effects at the same time.
  superEffectRoutine_.Stop();
  if (shown) superEffectRoutine_ = StartRoutine(FollowPoolCleaner(effect));
}

// The effect hangs below the tool in the hand, while the head may have been moved to another
// parent, so the position is copied every frame. The reference is taken by value because the
// routine outlives the call that started it. It ends when the effect or the head is gone.
Routine RoleToolsLogic::FollowPoolCleaner(Ref<SceneObject> effect) {
  while (effect && poolCleanerHeadObj) {
    effect->SetPosition(poolCleanerHeadObj->Position() + subPosPoolCleaner);
    co_await NextFrame();
  }
}
