/*
 * Carries tiles from the box to a worker's pile and from there to free slots on the floor.
 * GetHandedObject fetches in batches, and PutHandedObjectToFloor throws single tiles on a timer of
 * its own, so both may change HandedObject in turn. A tile counts as held, and is gone from the
 * box, from the moment its batch sets off, although it stays hidden until the batch arrives. Init
 * sets neither the tile template, the tile height nor the box manager, so these must be set
 * separately before any tile is fetched.
 */
#include "level/work/lay_tiles/hand_obj_manager.h"

#include "characters/staff_ai_base.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/physics.h"
#include "engine/routines/tween.h"
#include "framework/tag_layer.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/src_tile_new.h"
#include "level/roles/cart_tools_logic.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/move_to_target.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_base_role_control.h"
#include "level/skills/skill_buff_manager.h"
#include "level/views/view_game_ui.h"
#include "level/work/lay_tiles/paper_box_manager.h"
#include "level/work/lay_tiles/step_tiling_logic.h"
#include "state/feed_back_manager.h"
#include "state/instance_manager.h"
#include "state/role_data.h"
#include "state/tables/new_config.h"

using engine::MeshRenderer;
using engine::Tween;

namespace {

constexpr char kSmoke[] = "Assets/Game/Effect/铺地板成功烟雾.prefab";
constexpr Vec3 kPileFoot{0, 0, 0.1f};
constexpr float kBedFloor = 0.01f;
// At most ten sounds a second, however fast the tiles land.
constexpr float kMinSoundInterval = 0.1f;

constexpr float kBatchInterval = 0.1f;
constexpr int kMinBatch = 10;
constexpr float kBatchArrivesWithin = 0.1f;

constexpr float kJumpHeight = 2;
constexpr float kJumpSeconds = 0.5f;

constexpr float kRainHeight = 3;  // the height from which the tiles of the quick-supply skill fall
constexpr float kRainSeconds = 0.1f;
constexpr float kRainInterval = 0.03f, kRainHurry = 0.1f;
constexpr float kGlowBase = 0.01f;
constexpr float kGlowDoublings = 5;
constexpr float kGlowSeconds = 1;

// Returns null for a worker without a cart. NearestFreeSlot allows for that, but
// InitStaticLayoutTile needs a cart.
CartToolsLogic* CartOf(const Src_BaseRoleControl& role) {
  return dynamic_cast<CartToolsLogic*>(role.roleToolsLogic.Get());
}

}  // namespace

void HandObjManager::Init(Src_BaseRoleControl* worker, SceneObject* paperBox, Step_TilingLogic* tilingStep) {
  role = worker;
  paperBoxTrans = paperBox;
  step = tilingStep;
  m_startPos = kPileFoot;
  totalGetTileTime = NewConfig::CommonValue("tile_hand_time");
  getTileToHandTime = NewConfig::CommonValue("flooring_get_time");
  m_handTileRotateRange = {NewConfig::CommonValue("flooring_stack_angle_min"),
                           NewConfig::CommonValue("flooring_stack_angle_max")};
  tileToGroundSpeed = NewConfig::CommonValue("flooring_put_num");
  m_tileCountToParticle = ToInt(NewConfig::CommonValue("flooring_effect_rate"));
  // The player lays as far as the tool's trigger reaches; the other workers use the range from the
  // table.
  tilingRadius = role->IsLevelPlayer() ? role->roleToolsLogic->initConfTriggerRadius
                                       : NewConfig::CommonValue("flooring_range");
  RefreshRoleHeadInfo();
}

// Read afresh at each call, so IsFull follows a changed capacity at once.
float HandObjManager::maxCapacity() const { return role->capacity; }
bool HandObjManager::IsInRoom() const { return role->IsInRoom(); }
int HandObjManager::RemainingCount() const { return paperBoxManager->remainingCount; }
SceneObject* HandObjManager::HandPoint() const { return &*role->roleToolsField->handParentTrans; }

void HandObjManager::Clear() {
  HandedObject.clear();
  RefreshRoleHeadInfo();
}

// A player who carries tiles counts as full once the box is empty.
void HandObjManager::RefreshRoleHeadInfo() {
  if (!role->IsLevelPlayer()) return;
  View_GameUI& hud = *PlayManager::instance->gameUI;
  // With room for 10, a player holding 3 is shown as full if the box is empty, but one holding
  // none is not.
  if (!IsFull() && (HandedObject.empty() || RemainingCount() > 0)) return hud.HideRoleHeadInfo();
  hud.UpdateRoleHeadInfo("已满");
  hud.ShowRoleHeadInfo();
}

void HandObjManager::PlaySound(const std::shared_ptr<engine::AudioClip>& clip) {
  if (!role->IsLevelPlayer() || t < kMinSoundInterval) return;
  t = 0;
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(clip);
}

// The pile

Vec3 HandObjManager::PlaceOf(int index) const {
  if (layType == ELayType::Spread) return GetLayoutPosition(index);
  // Tiles overlap by half: with a height of 0.1, index 4 lies 0.2 above the foot.
  return m_startPos + kUp * (handedObjectHeight * index / 2);
}

Vec3 HandObjManager::GetLayoutPosition(int index) const {
  // Fills a layer from front to back before starting the next. With 3 rows, index 7 is in layer 2,
  // row 1: two tile heights up and one tile length back.
  return m_startPos + tile_size * Vec3(0, index / bedRows_, -(index % bedRows_));
}

SceneObject* HandObjManager::AddHiddenTile() {
  SceneObject* tile = HandedObject.emplace_back(Copy(&*handed_object_template, HandPoint()));
  tile->SetActive(false);
  // A random turn makes the pile look uneven. A range of -30 to 30 gives angles from -120 to -60
  // degrees.
  tile->SetLocalEuler({0, Random::Range(m_handTileRotateRange.x, m_handTileRotateRange.y) - 90, 0});
  tile->SetLocalPosition(PlaceOf(HandedObjectCount()));  // leaves place 0 empty, unlike InitTilesToRole
  return tile;
}

void HandObjManager::InitTilesToRole() {
  // Needed after a cart, whose layout moves the start position.
  m_startPos = kPileFoot;
  layType = ELayType::SingleVertical;
  // Batches in flight are dropped, so they can no longer show their tiles on arrival. The loop
  // below therefore switches on each tile itself.
  for (SceneObject* batch : tempHandTilesParentList) Destroy(batch);
  tempHandTilesParentList.clear();
  for (int i = 0; i < HandedObjectCount(); ++i) {
    HandedObject[i]->SetParent(HandPoint(), /*keepWorld=*/false);
    HandedObject[i]->SetLocalPosition(PlaceOf(i));
    HandedObject[i]->SetActive(true);
  }
}

void HandObjManager::InitTilesToCart() {
  layType = ELayType::Spread;
  InitStaticLayoutTile();
}

void HandObjManager::InitStaticLayoutTile() {
  const MeshRenderer& bed = *Ref(CartOf(*role))->tillingObj->NeedInChildren<MeshRenderer>(true);
  // Scaled to world size, because the tile is measured by its world bounds too.
  const float length = bed.GetMesh()->LocalBounds().Size().z * bed.Object()->WorldScale().z;
  tile_size = handed_object_template->Need<MeshRenderer>()->WorldBounds().Size();
  // Only whole tiles count: a bed of length 2 takes 3 rows of 0.6. The minimum of 1 keeps
  // GetLayoutPosition from dividing by zero when a tile is longer than the bed.
  bedRows_ = std::max(FloorToInt(length / tile_size.z), 1);
  m_startPos = {0, kBedFloor, (length - tile_size.z + (length - bedRows_ * tile_size.z)) / 2};
  // Nothing is switched on here, since batches in flight go on and show their own tiles.
  for (int i = 0; i < HandedObjectCount(); ++i) {
    HandedObject[i]->SetParent(HandPoint(), /*keepWorld=*/false);
    HandedObject[i]->SetLocalPosition(PlaceOf(i));
  }
}

// Fetching

int HandObjManager::Spare(int wanted) const {
  // Never takes more than the floor still needs or the box still has. If 10 are wanted, the floor
  // needs 12, the hands hold 8 and the box has 50, the result is 4. The limit of 0 covers hands
  // that already hold more than is needed.
  return std::max(std::min({wanted, step->NeedTiledCount() - HandedObjectCount(), RemainingCount()}), 0);
}

Routine HandObjManager::GetHandedObject() {
  const int able = std::min(CeilToInt(maxCapacity()), step->NeedTiledCount());
  // Sized so that a full load takes about totalGetTileTime. With 3 seconds, that makes 30 batches:
  // 600 tiles go in batches of 20, while 60 would go in twos and are raised to 10, which is
  // quicker.
  tileCountPerTimeGetted = std::max(kMinBatch, CeilToInt(ShareOf(able, totalGetTileTime / kBatchInterval)));
  while (RemainingCount() > 0 && HandedObjectCount() < able && !step->isSuccess) {
    GetOneTile();
    const bool isFull = IsFull();  // checked now, because tiles may be laid during the wait
    co_await Seconds(kBatchInterval);
    if (step->isSuccess) co_return;
    RefreshRoleHeadInfo();
    if (isFull) break;
  }
  // Reached once the hands are full, the box is empty or enough tiles are held. A worker without
  // an AIController has nothing to be told.
  if (role->AIController) role->AIController->StartMove();
  Log(FormatText("手拿 {0} 最多 {1}", HandedObjectCount(), able));
}

// Copies of the tiles fly from the box to the hands, stacked like the final pile. The tiles themselves appear
// when the copies arrive.
void HandObjManager::GetOneTile() {
  // A capacity of 12.5 counts as 13, so with 8 in hand at most 5 more are fetched.
  const int count = Spare(std::min(tileCountPerTimeGetted, CeilToInt(maxCapacity()) - HandedObjectCount()));
  if (count == 0) return;
  SceneObject* holder = tempHandTilesParentList.emplace_back(SceneObject::Create("HandTiles", HandPoint()));
  std::vector<Ref<SceneObject>> batch;
  for (int i = 0; i < count; ++i) {
    batch.emplace_back(AddHiddenTile());
    // The copy is made from a hidden tile and has to be switched on itself.
    Copy(batch.back(), holder)->SetActive(true);
  }
  // Taken when the batch leaves, not when it arrives, so that Spare can't count the same tiles
  // again.
  paperBoxManager->TakeObjectFromBox(count);

  // Moved only after the copies are in place: they keep their positions within the holder, so the
  // whole stack starts at the box.
  holder->SetPosition(paperBoxTrans->Position());
  holder->Add<MoveToTarget>()->StartMove(HandPoint(), 1 / getTileToHandTime, kBatchArrivesWithin,
                                         [this, holder, batch] {
                                           for (SceneObject* tile : batch) {
                                             // A tile may have been laid and destroyed while its
                                             // batch was in flight.
                                             if (tile) tile->SetActive(true);
                                           }
                                           std::erase(tempHandTilesParentList, holder);
                                           Destroy(holder);
                                         });
  PlaySound(NewConfig::data_GamePlayAudios().地板_碎地面堆叠);
}

void HandObjManager::GetTileFromOther() {
  if (SkillBuffManager::Instance()->CurrentUseItem != ESkillBuffType::快速补给) return;
  // The skill's amount is a multiple of the base capacity: 10 at a value of 1.5 gives 15. Spare
  // then limits it to what the floor needs and the box has, whatever the hands hold.
  const int count =
      Spare(CeilToInt(RoleData::BaseAndSkinData->capacity * NewConfig::data_SkillBuffConfig().skill_1_value));
  for (int i = 0; i < count; ++i) {
    SceneObject* tile = AddHiddenTile();
    // Read before the tile is raised, because this is where it must land.
    const Vec3 place = tile->LocalPosition();
    tile->SetLocalPosition(place + kUp * kRainHeight);
    // The gaps shrink as more tiles fall: tile 10 starts after 0.15 seconds and tile 90 after
    // 0.27, and no delay reaches 0.3. Each tile stays hidden until its own fall begins.
    Tween::LocalMove(tile, place, kRainSeconds)
        .SetDelay(i * kRainInterval / (i * kRainHurry + 1))
        .OnStep([tile] { tile->SetActive(true); });
    ChangeEmissionColor(tile);
  }
  paperBoxManager->TakeObjectFromBox(count);
}

void HandObjManager::ChangeEmissionColor(SceneObject* tile) {
  const std::shared_ptr<engine::Material> material = tile->Need<MeshRenderer>()->OwnMaterial();
  material->SetFloat("_GlowFrom", kGlowBase);
  const auto glow = [material](float share) {
    // Rises and falls evenly in doublings: the factor is 1 at the start, 32 halfway and 1 at the
    // end, so the colour goes from 0.01 to 0.32 and back.
    const float factor = std::exp2(kGlowDoublings * (1 - std::abs(2 * share - 1)));
    material->SetColour("_EmissionColor",
                        {kGlowBase * factor, kGlowBase * factor, kGlowBase * factor, factor});
  };
  Tween::Float(tile, [] { return 0.f; }, glow, 1, kGlowSeconds).SetEase(engine::Ease::Linear);
}

// Laying

SceneObject* HandObjManager::PutHandedObjectToFloor() {
  if (!HandedObject.empty()) role->playerMoveAndAnimatorController->EnterWorkState();
  // The room is checked only when there is no garden.
  if (!step->gardenLogic && !step->IsRoleInRoom(role)) return nullptr;
  // Adds up fractions of a tile: at 5 tiles a second and steps of 0.02 seconds, every tenth call
  // throws one. At most one tile leaves per call, however high the speed, because the timer
  // restarts from 0.
  m_tileFlyTimer += Time::FrameSeconds() * tileToGroundSpeed;
  if (m_tileFlyTimer < 1) return nullptr;
  m_tileFlyTimer = 0;

  Src_TileNew* slot = HandedObject.empty() ? nullptr : NearestFreeSlot();
  if (!slot) return nullptr;
  slot->isShow = true;  // set at once, so that nobody else lays a tile there
  // Takes the last tile, the top of the pile, so the places of those below stay right.
  Throw(&*HandedObject.back(), slot);
  HandedObject.pop_back();
  return slot->Object();
}

Src_TileNew* HandObjManager::NearestFreeSlot() {
  const CartToolsLogic* cart = CartOf(*role);
  const Vec3 here = Object()->Position();
  // With a cart, the search is centred on the cart's part at floor height, but the nearest slot is
  // still the one closest to the worker.
  engine::Physics::OverlapSphere(cart ? Flat(cart->tillingObj->NeedChild(0)->Position()) : here, tilingRadius,
                                 m_currentTiledTileList, engine::LayerBit(TagLayer::layer_PHY_Tile()));
  Src_TileNew* nearest = nullptr;
  float least = INFINITY;
  for (const Collider* collider : m_currentTiledTileList) {
    auto* slot = collider->Get<Src_TileNew>();
    const float distance = Distance(collider->Object()->Position(), here);
    // Skips slots that are laid or already have a tile on its way. Of two at the same distance,
    // the first found wins.
    if (!slot || slot->isShow || collider->Object()->tag != TagLayer::tag_Tile || distance >= least) continue;
    least = distance;
    nearest = slot;
  }
  return nearest;
}

void HandObjManager::Throw(SceneObject* tile, Src_TileNew* slot) {
  const SceneObject& place = *slot->Object();
  const MeshRenderer& laid = *slot->Need<MeshRenderer>();
  MeshRenderer& look = *tile->Need<MeshRenderer>();
  // The tile takes on the look of its slot, so nothing seems to change when the slot's own tile
  // replaces it on landing.
  look.SetMesh(laid.GetMesh());
  look.SetMaterial(laid.SharedMaterial());
  look.SetTint(laid.Tint());
  // A tile from the skill may still be falling or glowing, and that tween would fight the jump
  // over its position.
  engine::KillTweens(tile);
  // The tile may still be hidden if its batch hasn't arrived.
  tile->SetActive(true);
  // Comes before the rotation and scale, which are relative to the slot's parent.
  tile->SetParent(place.Parent());
  tile->SetLocalRotation(place.LocalRotation());
  Tween::Scale(tile, place.LocalScale(), kJumpSeconds);
  Tween::Jump(tile, place.Position(), kJumpHeight, kJumpSeconds)
      .OnComplete([self = Ref(this), tile, slot = Ref(slot)] {
        Destroy(tile);
        // The worker or the slot may be gone by the time the tile lands; the flying tile is
        // destroyed in any case.
        if (self && slot) self->Land(slot);
      });
}

void HandObjManager::Land(Src_TileNew* slot) {
  slot->ShowTileRender();
  PlaySound(NewConfig::data_GamePlayAudios().铺地板);
  ++m_needParticleCount;
  // With a rate of 5, every fifth tile that this worker lays raises smoke.
  if (m_needParticleCount < m_tileCountToParticle) return;
  m_needParticleCount = 0;
  InstanceManager::CreateObj(kSmoke, LayerManager::Instance()->StepTempLayer, slot->Object()->Position());
}
