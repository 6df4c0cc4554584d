#include "staff/house/staff_furniture_node.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/graphics/renderer.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/particles/effect_player.h"
#include "engine/physics/collider.h"
#include "engine/routines/tween.h"
#include "framework/tag_layer.h"
#include "sdk/ga_wrap.h"
#include "staff/activities/side_activities.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_triggers.h"
#include "staff/views/staff_view_furniture_choose.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/game_config.h"
#include "state/save/saved_amount.h"
#include "state/tables/staff_excel_config.h"

namespace {

using engine::BoxCollider;
using engine::MeshRenderer;
using Materials = std::vector<std::shared_ptr<engine::Material>>;

constexpr std::string_view kNoBoxSuffix = "_NotAutoBox";
constexpr int kChoices = 3;  // variants on offer in a group, not counting the shabby first one
constexpr float kRestingEmission = 0.39f;
constexpr float intensityValue = 5;  // the emission doubles this many times
constexpr float kFlashSeconds = 0.5f;
constexpr float kSolidDelay = 1;        // the effect has to be over before the furniture is measured
constexpr float kNoticeSeconds = 0.1f;  // enough to detect somebody standing in the furniture
constexpr float kReplanDelay = 0.1f;
constexpr float kPieceMiddle = 0.7f, kWallMiddle = 1.05f;
constexpr float kMinWidth = 0.01f;
constexpr float kMinHeight = 0.2f;    // anything lower, such as a rug, can be walked over
constexpr float kExtraHeight = 0.5f;  // added to the boxes, so that nobody climbs a low table

bool IsNamed(const SceneObject* object, std::string_view part) {
  return object->name.find(part) != std::string::npos;
}

Materials MaterialsOf(const SceneObject* variant) {
  Materials all;
  if (!variant) return all;
  for (MeshRenderer* renderer : variant->GetAllInChildren<MeshRenderer>(true)) {
    std::ranges::move(renderer->OwnMaterials(), std::back_inserter(all));
  }
  return all;
}

void SetEmission(const Materials& materials, float strength) {
  const float light = kRestingEmission * std::exp2(strength);
  for (const auto& material : materials) material->SetColour("_EmissionColor", {light, light, light, 1});
}

void FitBox(const MeshRenderer& renderer, bool needNavObs, bool addHeight) {
  SceneObject* object = renderer.Object();
  object->tag = TagLayer::tag_Furniture;
  const Vec3 size = renderer.WorldBounds().Size();
  if ((size.x < kMinWidth && size.z < kMinWidth) || size.y < kMinHeight)
    return Destroy(object->Get<BoxCollider>());

  // Measures the mesh, not the current box, which would grow each time the variant is shown.
  const Bounds& mesh = renderer.GetMesh()->LocalBounds();
  const Vec3 extra = addHeight ? object->Up() * kExtraHeight : kZero;
  BoxCollider* box = object->GetOrAdd<BoxCollider>();
  box->SetSize(mesh.Size() + extra);
  box->SetCentre(mesh.Centre() + extra / 2.f);
  if (!needNavObs) return;
  object->GetOrAdd<engine::NavObstacle>();
  object->GetOrAdd<StaffFurnitureTrigger>();
}

uint64_t CoinsOf(const meta家具表_Entity& row, int index) {
  switch (index) {
    case 1:
      return ParseAmount(row.get_skillCoin1);
    case 2:
      return ParseAmount(row.get_skillCoin2);
    case 3:
      return ParseAmount(row.get_skillCoin3);
    default:
      return 0;
  }
}

// The coins fly from the card of the variant just bought.
void GrantCoins(uint64_t coins, int index) {
  if (coins == 0) return;
  StaffSaveData::CoinsIncrease(coins);
  if (!*ABTestSetting::IsHotelMode)
    GAWrap::AddResource(GAItemType::meta, GAItemId::buy, GACurrency::gold, coins);
  const StaffView_FurnitureChoose* choice = StaffView_MainUI::View_FurnitureChoose;
  if (choice && index <= std::ssize(choice->chooseList)) {
    Msg_GreenholdToStaff::RefreshCoin(coins, choice->chooseList[index - 1]->Position());
  } else {
    Msg_GreenholdToStaff::RefreshCoin(coins, /*isAdd=*/true);
  }
}

}  // namespace

void StaffFurnitureNode::Init(StaffRoom* room, std::string name, const meta家具表_Entity& row, int houseId) {
  staffRoom = room;
  _groupId = StaffExcelConfig::GetLocalFurnitureID(houseId, row.id);
  _groupName = std::move(name);
  _furnitureData = &row;
  subFurniture.clear();
  UI3DBuyTrans = Object()->Child(1);
  if (!UI3DBuyTrans) return Error("Furniture No UI: ", _groupName);
  uiTipsPos3D = UI3DBuyTrans->Position();

  for (SceneObject* variant : Object()->NeedChild(0)->Children()) {
    StaffSaveData::InitFurnitureStatue(_groupId, SubFurnitureCount());
    subFurniture.push_back(variant);
  }
  if (SubFurnitureCount() > 1 + kChoices) {
    Error("Assets/Greenhold/house/furniture/catalog.json: ", _groupName, " has ", SubFurnitureCount() - 1,
          " pieces to choose from, but only ", kChoices, " are ever offered; leave out ",
          subFurniture.back()->name);
  }
  if (!subFurniture.empty())
    Using2(std::clamp(StaffSaveData::GetUsingFurniture(_groupId), 0, SubFurnitureCount() - 1));
}

SceneObject* StaffFurnitureNode::Variant(int index) const {
  return index >= 0 && index < SubFurnitureCount() ? subFurniture[index].Get() : nullptr;
}

std::vector<std::string> StaffFurnitureNode::GetBuyFurnitureNameArray() const {
  std::vector<std::string> names;
  for (int index = 1; index < SubFurnitureCount(); ++index) {
    std::string& name = names.emplace_back(subFurniture[index]->name);
    if (const size_t at = name.find(kNoBoxSuffix); at != std::string::npos)
      name.erase(at, kNoBoxSuffix.size());
  }
  return names;
}

// Ownership

bool StaffFurnitureNode::IsUsing(int index) const {
  return index == StaffSaveData::GetUsingFurniture(_groupId);
}

EFurnitureStatue StaffFurnitureNode::GetFurnitureStatue(int index) const {
  return StaffSaveData::GetFurnitureStatue(_groupId, index);
}

int StaffFurnitureNode::GetPurchasedCount() const {
  return StaffSaveData::GetPurchasedCountByGroup(_groupId) - 1;
}

bool StaffFurnitureNode::IsFirstBuy() const { return GetPurchasedCount() == 1; }

int StaffFurnitureNode::GetFirstUnBuyId() const {
  for (int index = 0; index < SubFurnitureCount(); ++index) {
    if (GetFurnitureStatue(index) == EFurnitureStatue::Lock) return index;
  }
  return -1;
}

uint64_t StaffFurnitureNode::GetFirstUnBuyCost() const {
  const int index = GetFirstUnBuyId();
  if (index < 0) return 0;
  if (!*ABTestSetting::IsHotelMode) return GetFirstUnBuyCost(index);
  if (GetPurchasedCount() > 0) return 0;
  const uint64_t price = GetFirstUnBuyCost(index);
  return price - std::min<uint64_t>(price, StaffSaveData::GetCostForFurniture(_groupId));
}

uint64_t StaffFurnitureNode::GetFirstUnBuyCost(int index) const {
  const meta家具表_Entity& row = *_furnitureData;
  if (*ABTestSetting::IsHotelMode) return ParseAmount(row.unlockAll_cost);
  return ParseAmount(index == 3 ? row.cost3 : index == 2 ? row.cost2 : row.cost1);
}

void StaffFurnitureNode::Buy(int index) {
  StaffSaveData::SetFurnitureStatue(_groupId, index, EFurnitureStatue::UnLock);
  GrantCoins(CoinsOf(*_furnitureData, index), index);
  Using(index);
}

void StaffFurnitureNode::Using(int index) { PlayFx(_usingIndex, index); }

void StaffFurnitureNode::Using2(int index) {
  StaffSaveData::SetFurnitureStatue(_groupId, index, EFurnitureStatue::Using);
  ShowFurniture(index);
}

// Furniture pops up among stars. Floors and walls light up, change, and dim again.
void StaffFurnitureNode::PlayFx(int last, int index) {
  if (IsSurface()) {
    // Saved at once: the game may end during the flash.
    StaffSaveData::SetFurnitureStatue(_groupId, index, EFurnitureStatue::Using);
    isAboutToChange_ = true;
    Flash(last, 0, intensityValue, [this, index] {
      isAboutToChange_ = false;
      Refresh();
      Flash(index, intensityValue, 0, [this] { staffRoom->RefreshScenery(); });
    });
    return;
  }
  Using2(index);
  const SceneObject* variant = Variant(index);
  if (!variant) return;
  // The effect shrinks the furniture for a moment. Without LetPass, the triggers would take this for people
  // leaving, and make the furniture solid around them.
  for (auto* trigger : variant->GetAllInChildren<StaffFurnitureTrigger>()) trigger->LetPass();
  if (auto* effect = variant->GetInChildren<engine::EffectPlayer>()) {
    effect->Reset();
    effect->Play();
  }
}

void StaffFurnitureNode::Flash(int index, float from, float to, std::function<void()> done) {
  const Materials materials = MaterialsOf(Variant(index));
  SetEmission(materials, from);
  const auto glow = [materials](float strength) { SetEmission(materials, strength); };
  engine::Tween::Float(this, [from] { return from; }, glow, to, kFlashSeconds).OnComplete(std::move(done));
}

// The variant on show

Vec3 StaffFurnitureNode::Middle() const {
  const float height = NameHas("地板") ? 0 : IsSurface() ? kWallMiddle : kPieceMiddle;
  return Object()->Position() + kUp * height;
}

void StaffFurnitureNode::Refresh() {
  if (!isAboutToChange_) ShowFurniture(StaffSaveData::GetUsingFurniture(_groupId));
}

void StaffFurnitureNode::Preview(int index) { ShowFurniture(index); }

void StaffFurnitureNode::HideAllFurniture() {
  for (const Ref<SceneObject> variant : subFurniture) variant->SetActive(false);
}

void StaffFurnitureNode::ShowFurniture(int index) {
  SceneObject* variant = Variant(index);
  if (!variant || index == _usingIndex) return;
  const bool isChange = _usingIndex >= 0;
  _usingIndex = index;
  HideAllFurniture();
  // Hides the purchase effect, which would play again each time the variant is shown.
  if (SceneObject* stars = variant->FindContaining("FX_购买家具")) stars->SetActive(false);
  variant->SetActive(true);
  Solidify(variant, isChange);
  if (IsSurface()) SetEmission(MaterialsOf(variant), 0);
  if (!isChange) return;
  Delay(this, kSolidDelay, [this] { staffRoom->RefreshScenery(); });
  MetaHandler::SceneAnimal::Sender::SelectFurnScr(this);
}

// Creates the collision boxes again, because hiding the house cancels their delayed creation.
void StaffFurnitureNode::OnEnable() {
  if (SceneObject* variant = Variant(_usingIndex)) Solidify(variant, false);
}

// Makes furniture and walls block the player: newly placed furniture after its effect, walls and older
// furniture at once.
void StaffFurnitureNode::Solidify(SceneObject* variant, bool isChange) {
  const auto replan = [] { StaffManager::Instance()->RefreshAI(); };
  if (NameHas("地板") && !NameHas("毛胚")) return;
  if (NameHas("楼梯") || NameHas("树")) {
    Delay(this, kReplanDelay, replan);
    return;
  }
  if (NameHas("宠物房子") || NameHas("宠物屋")) return;

  if (const bool isWall = NameHas("墙壁"); isWall || !isChange) {
    SetBoxColliderAndNavObs(variant, /*needNavObs=*/true, /*landPlane=*/false, /*needAddHeight=*/!isWall,
                            /*innerGround=*/false);
    if (isChange) return;
    for (auto* trigger : variant->GetAllInChildren<StaffFurnitureTrigger>(true))
      trigger->passableSeconds = kNoticeSeconds;
    return;
  }

  // A variant that was shown before still has its collision boxes. The triggers let anybody who stands inside
  // the furniture walk out.
  for (auto* obstacle : variant->GetAllInChildren<engine::NavObstacle>())
    obstacle->Object()->GetOrAdd<StaffFurnitureTrigger>();
  Delay(this, kSolidDelay, [this, replan, variant = Ref(variant)] {
    SetBoxColliderAndNavObs(variant, /*needNavObs=*/true, /*landPlane=*/false, /*needAddHeight=*/true,
                            /*innerGround=*/false);
    Delay(this, kReplanDelay, replan);
  });
}

void StaffFurnitureNode::SetBoxColliderAndNavObs(SceneObject* node, bool needNavObs, bool landPlane,
                                                 bool needAddHeight, bool innerGround) {
  if (landPlane || IsNamed(node, "NotAutoBox")) return;
  if (const auto* own = node->Get<MeshRenderer>()) FitBox(*own, needNavObs, needAddHeight && !innerGround);
  for (SceneObject* child : node->Children()) {
    const bool isGround = IsNamed(child, "地面") || IsNamed(child, "地基") || IsNamed(child, "NotAutoBox");
    if (!innerGround && !isGround) {
      SetBoxColliderAndNavObs(child, needNavObs, /*landPlane=*/false, needAddHeight, /*innerGround=*/false);
      continue;
    }
    for (const auto* renderer : child->GetAllInChildren<MeshRenderer>())
      FitBox(*renderer, needNavObs && innerGround, /*addHeight=*/false);
  }
}
