/*
 * Counts the turf cells that a worker carries and compares their share of the lawn with a full
 * mark. Each change of the count, and each frame, ends in BagGrassRollAppearHandle, which shows
 * the pieces and passes the state on to the carrier. The flight to the can only moves copies; the
 * count is cleared separately by Empty.
 */
#include "level/work/shovel_turf/turf_bag.h"

#include "engine/animation/clip_player.h"
#include "engine/routines/tween.h"
#include "level/layer_manager.h"
#include "level/level_goods.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/src_base_role_control.h"
#include "state/feed_back_manager.h"
#include "state/tables/new_config.h"

namespace {
constexpr char kBag[] = "人物操作工具_草皮背包 ";
// Above 0, or the first piece would show on an empty bag.
constexpr float kFirstPieceShare = 0.0001f;
constexpr float kJumpHeight = 2;
constexpr float kJumpSeconds = 0.5f;
constexpr float kPieceGapSeconds = 0.1f;
}  // namespace

void TurfBag::Init(Src_BaseRoleControl* worker, int lawnCells) {
  role = worker;
  lawnCells_ = lawnCells;
  carrier_ = Need<BackCarrierManager>();
  SceneObject* bag = Object()->NeedInChildren(kBag);
  bag->SetActive(true);
  bagGrassRollContainerTs = bag->NeedChild("草皮");
  BagGrassRollAppearHandle();
}

void TurfBag::Fill(int cells) {
  cells_ += cells;
  BagGrassRollAppearHandle();
}

void TurfBag::Empty() {
  cells_ = 0;
  BagGrassRollAppearHandle();
}

// With a capacity of 20 and 100 goods in the level the mark is 0.2, so on a lawn of 5000 cells the
// bag is full at 1000.
float TurfBag::FullMark() const { return ShareOf(role->capacity, LevelGoods()); }
bool TurfBag::isBagFull() const { return bagPercent() >= FullMark(); }

void TurfBag::BagGrassRollAppearHandle() {
  const int count = bagGrassRollContainerTs->ChildCount();
  // With 5 pieces and a mark of 0.2, the later ones appear at 0.05, 0.1, 0.15 and 0.2. A full bag
  // shows them all, whatever the rounding.
  const float step = ShareOf(FullMark(), count - 1);
  for (int i = 0; i < count; ++i) {
    const bool shows = isBagFull() || bagPercent() >= (i == 0 ? kFirstPieceShare : step * i);
    bagGrassRollContainerTs->NeedChild(i)->SetActive(shows);
  }
  carrier_->isShovelHasCollect = cells_ > 0;
  // This runs every frame, so the head info is only refreshed when fullness changes.
  if (carrier_->isShovelFull == isBagFull()) return;
  carrier_->isShovelFull = isBagFull();
  carrier_->RefreshRoleHeadInfo();
}

void TurfBag::BagGrassRollFlyToGarbage(SceneObject* can) {
  // Counted now, because the caller empties the bag right afterwards and that hides the pieces.
  // The copies are activated for the same reason.
  StartRoutine(IEnum_BagGrassRollFlyToGarbage(
      can, std::ranges::count_if(bagGrassRollContainerTs->Children(), &SceneObject::IsActiveSelf)));
}

Routine TurfBag::IEnum_BagGrassRollFlyToGarbage(Ref<SceneObject> can, int count) {
  for (int i = 0; i < count; ++i) {
    const SceneObject* piece = bagGrassRollContainerTs->NeedChild(i);
    const Ref<SceneObject> flying = Copy(piece, LayerManager::Instance()->SceneLayer);
    flying->SetLocalPlacement(piece->Position(), piece->Rotation(), piece->WorldScale());
    flying->SetActive(true);
    engine::Tween::Jump(flying, can->Position(), kJumpHeight, kJumpSeconds).OnComplete([flying, can] {
      if (auto* gulp = can ? can->GetInChildren<engine::ClipPlayer>() : nullptr) gulp->Play();
      Destroy(flying);
    });
    if (role->IsLevelPlayer())
      FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(
          NewConfig::data_GamePlayAudios().草垛_草皮回收);
    co_await Seconds(kPieceGapSeconds);
  }
}
