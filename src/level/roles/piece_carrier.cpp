/*
 * Gives carriers what they share: the list of collected pieces, the player's "full" sign, a grid
 * of places in the hopper and a pool of trail effects. FitHopperGrid measures the hopper, and
 * GetLayoutPosition then turns an index into a place. A trail belongs to the caller from TakeTrail
 * until ReturnTrail.
 */
#include "level/roles/piece_carrier.h"

#include "engine/animation/clip_player.h"
#include "engine/graphics/renderer.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_base_role_control.h"
#include "level/views/view_game_ui.h"
#include "state/instance_manager.h"

namespace {
constexpr float kHopperFloor = 0.01f;
constexpr float kHopperJitter = 0.01f;
constexpr char kTrailFx[] = "Assets/Game/ArtAsset/道具/道具特效/Fx_碎片拖尾.prefab";
}  // namespace

bool PieceCarrier::IsInRoom() const { return role->IsInRoom(); }
SceneObject* PieceCarrier::BackPoint() const { return &*role->roleToolsField->backParentTrans; }

bool PieceCarrier::Carries(const SceneObject* piece) const {
  return std::ranges::find(CollectedCrashTiles, piece, &Ref<SceneObject>::Get) != CollectedCrashTiles.end();
}

void PieceCarrier::RefreshRoleHeadInfo() {
  // Only the level player has this sign. The role may still be null here.
  View_GameUI* hud = role && role->IsLevelPlayer() ? PlayManager::instance->gameUI.Get() : nullptr;
  if (!hud) return;
  if (IsFull()) {
    hud->ShowRoleHeadInfo();
  } else {
    hud->HideRoleHeadInfo();
  }
}

void PieceCarrier::Receive(const SceneObject* receiver) {
  if (auto* clip = receiver ? receiver->GetInChildren<engine::ClipPlayer>() : nullptr) clip->Play();
}

// The hopper

void PieceCarrier::FitHopperGrid(Vec3 cell) {
  cell_ = cell;
  const SceneObject* hopper = role->roleToolsLogic->Hopper();
  const auto* shown = hopper ? hopper->GetInChildren<engine::MeshRenderer>(true) : nullptr;
  // Without a hopper mesh, the grid is a single cell, and pieces pile up in one column.
  const Vec3 size = shown ? shown->GetMesh()->LocalBounds().Size() * shown->Object()->WorldScale() : cell;
  // Even a hopper smaller than one cell takes a column of pieces.
  const int rows = std::max(FloorToInt(size.z / cell.z), 1);
  // A width of 1 with cells of 0.3 gives 3 columns. The minimum of 1 also keeps GetLayoutPosition
  // from dividing by zero.
  const int columns = std::max(FloorToInt(size.x / cell.x), 1);
  m_rowCol = {rows, columns};
  const Vec3 spare = size - cell * Vec3(columns, 0, rows);
  m_startPos = {(-size.x + cell.x + spare.x) / 2, kHopperFloor, (size.z - cell.z + spare.z) / 2};
}

// Fills a row, then the next row towards negative z, then the next layer up. With 2 rows of 3
// columns, index 10 is cell 4 of layer 1, which is column 1 in row 1.
Vec3 PieceCarrier::GetLayoutPosition(int index) const {
  const int columns = m_rowCol.y;
  const int perLayer = m_rowCol.x * columns;
  const int cell = index % perLayer;
  const Vec3 jitter{Random::Range(-kHopperJitter, kHopperJitter), 0,
                    Random::Range(-kHopperJitter, kHopperJitter)};
  return m_startPos + cell_ * Vec3(cell % columns, index / perLayer, -(cell / columns)) + jitter;
}

// Trails

SceneObject* PieceCarrier::TakeTrail(SceneObject* piece) {
  // Idle trails hang in the scene and may be destroyed there, so dead references are dropped
  // first.
  std::erase_if(trailFXPool, [](SceneObject* trail) { return !trail; });
  if (trailFXPool.empty()) trailFXPool.emplace_back(InstanceManager::CreateObj(kTrailFx, fxPoolParent));
  SceneObject* trail = trailFXPool.back();
  trailFXPool.pop_back();
  trail->SetParent(piece);
  trail->SetLocalPosition(kZero);
  trail->SetActive(true);
  return trail;
}

void PieceCarrier::ReturnTrail(SceneObject* trail) {
  if (std::ssize(trailFXPool) >= maxPoolSize) return Destroy(trail);
  trail->SetActive(false);
  // The trail must leave its last parent, or it would go on moving with it and be destroyed along
  // with it.
  trail->SetParent(LayerManager::Instance()->StepTempLayer);
  trailFXPool.push_back(trail);
}
