/*
 * Moves pieces from the ground to a worker and on to a drop point. AddToBackCarrier strips a piece
 * of its physics, hangs it on the worker and lets it jump to its place. PullToTrushCan copies the
 * list, empties it at once and schedules one Jump per row, so the rows in flight live in
 * savedFragmentArray and no longer count as carried. The diamond variant instead keeps its list
 * until a routine has handed over the last one. Init must come first, since the other methods use
 * the role and the drop point.
 */
#include "level/roles/back_carrier_manager.h"

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/routines/tween.h"
#include "engine/scene/drawn_place.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_base_role_control.h"
#include "level/work/crash_tile_fragment.h"
#include "state/feed_back_manager.h"
#include "state/step_facts.h"
#include "state/tables/new_config.h"

using engine::Tween;

namespace {

constexpr float kMaxSkew = 30;  // degrees by which a piece may be turned to either side
constexpr float kJumpHeight = 2;
constexpr float kJumpSeconds = 0.5f;
constexpr float kTrailJumpSeconds = 2;
constexpr float kRollOverSeconds = 0.3f;
constexpr float kSlotSeconds = 0.1f;  // one or more rows of pieces are thrown in each interval of this length

constexpr float kDiamondHeight = 0.5f;
constexpr Vec3 kDiamondBase{0, -1, 0.25f};
constexpr Vec3 kDiamondDrop{0, 0, -2};
constexpr float kDiamondJumpHeight = 5;
constexpr float kDiamondJumpSeconds = 0.3f;
constexpr float kDiamondInterval = 0.1f;

EnumGameStepType CurrentStep() { return PlayManager::instance->currentStepType; }

// With a skew of 30 degrees the yaw lies between -120 and -60, so pieces lie across the back but
// not quite in line.
Vec3 RandomYaw() { return {0, Random::Range(-kMaxSkew, kMaxSkew) - 90, 0}; }

}  // namespace

void BackCarrierManager::Init(Src_BaseRoleControl* worker, SceneObject* dropPoint) {
  role = worker;
  pull_target_trans = dropPoint;
  RefreshRoleHeadInfo();
  ShowRack();
  // At this point only the grid is fitted; pieces already carried stay where they are.
  if (layType == ELayType::Spread) InitStaticLayoutCrashTiles(/*isSwitch=*/false);
  // Init may run again for a new drop point, so the pool's parent is created only if it isn't
  // there yet.
  if (!fxPoolParent) fxPoolParent = SceneObject::Create("Fx Pool", LayerManager::Instance()->StepTempLayer);
}

float BackCarrierManager::maxCapacity() const { return role->capacity; }
bool BackCarrierManager::IsFull() const {
  return isShovelFull || CollectedCrashTilesCount() >= maxCapacity();
}
void BackCarrierManager::ShowRack() const {
  const bool stacksOnBack = !IsDiamondAudio() && StepFacts::Of(CurrentStep()).stacksOnBack;
  if (SceneObject* rack = role->roleToolsField->backRack)
    rack->SetActive(stacksOnBack && role->roleModel == ERoleModelType::Role);
}

void BackCarrierManager::PlayWorkSound(bool thrown) const {
  if (!role->IsLevelPlayer()) return;
  const StepFacts& work = StepFacts::Of(CurrentStep());
  // A step without a sound for this action leaves the pointer null, and then there is neither
  // sound nor vibration.
  if (const StepFacts::Sound sound = thrown ? work.thrown : work.stacked)
    FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(NewConfig::data_GamePlayAudios().*sound);
}

// Stacking

void BackCarrierManager::Stow(SceneObject* piece, SceneObject* anchor) {
  Destroy(piece->Get<CrashTileFragment>());
  // The collider and the body go at once, so that physics can't push the piece while the tween
  // moves it.
  DestroyNow(piece->Get<Collider>());
  DestroyNow(piece->Get<engine::RigidBody>());
  const Vec3 size = piece->WorldScale();  // becomes the local scale, so that the piece scales with the back
  piece->SetParent(anchor);
  piece->SetPosition(piece->Position() - engine::DrawnOffset(anchor));  // so that it is drawn where it was
  piece->SetLocalScale(size);
  piece->SetLocalEuler(RandomYaw());
}

void BackCarrierManager::AddToBackCarrier(SceneObject* piece, float upDistance, float finalScale) {
  // A piece is refused while savedIndex is above 0, that is, while at least two rows still wait to
  // be thrown, and also if it is already carried.
  if (savedIndex > 0 || Carries(piece)) return;
  // The piece joins the list before its place is worked out, because PlaceOfLast counts it as the
  // last one.
  CollectedCrashTiles.push_back(piece);
  Stow(piece, BackPoint());

  const Vec3 place = PlaceOfLast(upDistance);
  if (EnableTrailFx) {
    FlyWithTrail(piece, place);
  } else {
    if (finalScale != 1) Shrink(piece, finalScale);
    Tween::LocalJump(piece, place, kJumpHeight, kJumpSeconds).OnComplete([piece] {
      Receive(piece->Parent());
    });
  }
  RefreshRoleHeadInfo();
  PlayWorkSound(/*thrown=*/false);
}

Vec3 BackCarrierManager::PlaceOfLast(float upDistance) const {
  const int count = CollectedCrashTilesCount();
  if (layType == ELayType::Spread) return GetLayoutPosition(count - 1);
  // In a column the first piece lies at height 0; with an upDistance of 0.2 the third has two
  // steps below it and goes to 0.4.
  const int steps = upDistance == kLayerHeight ? count / singleLayerCapacity : count - 1;
  return kUp * (upDistance * static_cast<float>(steps));
}

// The piece counts as carried until the scaling ends and it is taken off the list. The carrier may
// be destroyed in the meantime, hence the Ref; the piece's pointer is only compared, never
// followed.
void BackCarrierManager::Shrink(SceneObject* piece, float finalScale) {
  Tween::Scale(piece, Vec3(finalScale), kJumpSeconds).OnComplete([self = Ref(this), piece] {
    if (self)
      std::erase_if(self->CollectedCrashTiles, [piece](SceneObject* other) { return other == piece; });
  });
  Tween::Rotate(piece, {0, 0, 90}, kRollOverSeconds);
}

void BackCarrierManager::FlyWithTrail(SceneObject* piece, Vec3 place) {
  SceneObject* trail = TakeTrail(piece);
  Tween::LocalJump(piece, place, kJumpHeight, kTrailJumpSeconds)
      .OnComplete([self = Ref(this), trail = Ref(trail)] {
        // The flight lasts two seconds, in which the carrier or the trail may be destroyed, so
        // both are checked before the trail goes back.
        if (self && trail) self->ReturnTrail(trail);
      });
}

// Rearranging

void BackCarrierManager::Move(SceneObject* piece, Vec3 place, Vec3 angles) const {
  if (!piece) return;
  // Without this, a jump still under way would go on pulling the piece to its old place.
  engine::KillTweens(piece);
  piece->SetParent(BackPoint());
  piece->SetLocalPosition(place);
  piece->SetLocalEuler(angles);
}

void BackCarrierManager::InitCrashTilesToRole() {
  layType = ELayType::SingleVertical;
  ShowRack();
  // With ten pieces in a layer, indices 0 to 9 lie at height 0, 10 to 19 at 0.1 and so on.
  for (int i = 0; i < CollectedCrashTilesCount(); ++i)
    Move(CollectedCrashTiles[i], kUp * (kLayerHeight * static_cast<float>(i / singleLayerCapacity)),
         RandomYaw());
}

// Fits the grid to the tile size in either case, but lays out the carried pieces again only on a
// switch from another layout.
void BackCarrierManager::InitStaticLayoutCrashTiles(bool isSwitch) {
  FitHopperGrid(tile_size);
  if (!isSwitch) return;
  for (int i = 0; i < CollectedCrashTilesCount(); ++i)
    Move(CollectedCrashTiles[i], GetLayoutPosition(i), kZero);
}

// Throwing

float BackCarrierManager::PullToTrushCan(SceneObject* garbageCan) {
  // Null keeps the drop point set before.
  if (garbageCan) pull_target_trans = garbageCan;
  if (CollectedCrashTiles.empty() || !StepFacts::Of(CurrentStep()).stacksOnBack) return 0;
  while (IsPull) Jump();  // or the rest of the last throw would stay on the back for ever

  // Rounds up, so that a partly filled row is thrown too: 23 pieces with ten to a row make 3 rows,
  // and savedIndex starts at 2.
  const int rows = (CollectedCrashTilesCount() + singleLayerCapacity - 1) / singleLayerCapacity;
  // The delayed Jumps work on this copy, because Clear below empties the list long before the last
  // of them runs.
  savedFragmentArray = CollectedCrashTiles;
  savedIndex = rows - 1;
  IsPull = true;

  // Spreads the rows over throw_time. If that were 0.5 seconds, there would be 5 slots; 12 rows
  // then need 3 per slot, fill 4 slots and make the returned duration 0.4 seconds. The minimum of
  // one slot keeps the division below from dividing by zero.
  const int slots = std::max(CeilToInt(NewConfig::CommonValue("throw_time") / kSlotSeconds), 1);
  const int rowsPerSlot = (rows + slots - 1) / slots;
  for (int row = 0; row < rows; ++row) {
    // Rows of the same slot start one frame apart. With 3 rows per slot, row 4 waits 0.1 seconds
    // plus one frame.
    const float wait = (row / rowsPerSlot) * kSlotSeconds + (row % rowsPerSlot) * Time::FrameSeconds();
    Delay(this, wait, [this] { Jump(); });
  }
  Clear();
  return static_cast<float>(rows) / rowsPerSlot * kSlotSeconds;
}

// Throws the row at savedIndex, working from the end of the list down to row 0: of 23 pieces,
// first 20 to 22, then 10 to 19, then 0 to 9. IsPull drops when row 0 is taken, so calls left over
// from a throw that was finished early return at once.
void BackCarrierManager::Jump() {
  if (!IsPull) return;
  const int first = savedIndex * singleLayerCapacity;
  const int end = std::min<int>(first + singleLayerCapacity, savedFragmentArray.size());
  --savedIndex;
  IsPull = savedIndex >= 0;

  SceneObject* holder = nullptr;
  const Vec3 offset = engine::DrawnOffset(BackPoint());
  for (int i = first; i < end; ++i) {
    SceneObject* piece = savedFragmentArray[i];
    if (!piece) continue;  // the end of the level destroys the stack
    // One holder carries the whole row, so a single tween moves it. It is created at the first
    // living piece; a row whose pieces are all gone creates none.
    if (!holder) holder = SceneObject::Create("Thrown row", pull_target_trans);
    engine::KillTweens(piece);  // it may still be flying to the back
    holder->SetPosition(piece->Position());
    piece->SetParent(holder);
  }
  if (!holder) return;
  holder->SetPosition(holder->Position() + offset);  // so that the row starts where the worker is drawn

  // If the drop point has been destroyed, the row jumps on the spot.
  const Vec3 target = (pull_target_trans ? pull_target_trans.Get() : holder)->Position();
  Tween::Jump(holder, target, kJumpHeight, jumpT).OnComplete([holder] {
    Receive(holder->Parent());
    // This destroys the thrown pieces too, as children of the holder; Clear had only forgotten
    // them.
    Destroy(holder);
  });
  PlayWorkSound(/*thrown=*/true);
}

void BackCarrierManager::CleanGarbage() {
  for (SceneObject* piece : CollectedCrashTiles) Destroy(piece);
  Clear();
}

void BackCarrierManager::Clear() {
  CollectedCrashTiles.clear();
  RefreshRoleHeadInfo();
}

// Diamonds

void BackCarrierManager_Diamond::AddToBackCarrier(SceneObject* piece, float, float) {
  if (Carries(piece)) return;
  CollectedCrashTiles.push_back(piece);
  Stow(piece, role->roleToolsField->handParentTrans);
  // The new diamond is already counted, so the first one lies at a height of -0.5 in the hand's
  // space, the second at 0 and the third at 0.5.
  const Vec3 place = kDiamondBase + kUp * (kDiamondHeight * CollectedCrashTilesCount());
  Tween::LocalJump(piece, place, kJumpHeight, kJumpSeconds);
  RefreshRoleHeadInfo();
}

float BackCarrierManager_Diamond::PullToTrushCan(SceneObject*) {
  // A second call during a handover must not start another routine over the same diamonds.
  if (CollectedCrashTiles.empty() || handOver_.IsRunning()) return 0;
  handOver_ = StartRoutine(HandOver());
  // Five diamonds, for example, take 5 * 0.1 + 0.3 = 0.8 seconds.
  return CollectedCrashTilesCount() * kDiamondInterval + kDiamondJumpSeconds;
}

Routine BackCarrierManager_Diamond::HandOver() {
  // The routine walks through a copy from the last diamond to the first, so changes to the list
  // during the waits can't upset the index.
  const std::vector<Ref<SceneObject>> held = CollectedCrashTiles;
  for (size_t i = held.size(); i-- > 0;) {
    if (SceneObject* diamond = held[i]) {
      engine::KillTweens(diamond);
      diamond->SetParent(pull_target_trans);
      Tween::LocalJump(diamond, kDiamondDrop, kDiamondJumpHeight, kDiamondJumpSeconds);
    }
    co_await Seconds(kDiamondInterval);
    if (role->IsLevelPlayer()) VibrateManager::Instance()->VibrateDefault();
  }
  co_await NextFrame();
  // Until now the diamonds still counted as held. They are hidden here, not destroyed.
  for (SceneObject* diamond : CollectedCrashTiles) {
    if (diamond) diamond->SetActive(false);
  }
  CollectedCrashTiles.clear();
}
