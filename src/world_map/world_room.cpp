/*
 * Shows a house at one stage of its renovation and plays the change to the next. Init counts the
 * house's days in the level table and shows the state before the last level. Upgrade later shrinks
 * the old stage and lets RefreshHouse pop up the new one. Both work out the stage from
 * GlobalData's previous values, which must stay unchanged until the new stage is shown.
 */
#include "world_map/world_room.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/scenery.h"
#include "engine/routines/tween.h"
#include "state/feed_back_manager.h"
#include "state/global_data.h"
#include "state/tables/new_config.h"
#include "world_map/world_scene_manager.h"

using engine::Tween;

namespace {

constexpr float kSecondsBeforePop = 0.5f;
constexpr float kPopSeconds = 0.2f;
constexpr float kPopScale = 0.8f;

}  // namespace

void WorldRoom::Describe(Type<WorldRoom>& type) {
  type.Fields<&WorldRoom::roleTargetPointIndex, &WorldRoom::asFound, &WorldRoom::begun>();
}
DESCRIBED(WorldRoom);

void WorldRoom::Init(int id) {
  houseId = id;
  workNodeRoot = Object()->NeedChild(0);
  // Counts the days of work on this house. The map shows previous_city: when that city is finished,
  // current_city is already the next one.
  totalStep = static_cast<int>(std::ranges::count_if(NewConfig::data_Level().Level, [&](const auto& row) {
    return row.house == houseId && row.city == GlobalData::previous_city;
  }));
  RefreshHouse(false);
}

// Aligns the last day with the last stage. With 3 stages and 3 days, day 3 gives 3 - 3 + 3 - 1 =
// 2, day 1 gives 0, and day 0 gives -1, which RefreshHouse raises to 0.
int WorldRoom::StageAfter(int step) const { return workNodeRoot->ChildCount() - totalStep + step - 1; }

void WorldRoom::ShowFirstDay(bool isDone) {
  if (asFound) asFound->SetActive(!isDone);
  if (begun) begun->SetActive(isDone);
}

void WorldRoom::RefreshHouse(bool upgrade) {
  const int last = workNodeRoot->ChildCount() - 1;
  const bool isWorkedOn = houseId == GlobalData::previous_house;
  // If the city was finished in an earlier run of the game, all its houses look finished at once.
  const bool isFinished =
      houseId < GlobalData::previous_house || (GlobalData::IsMapEnd && !GlobalData::isFromGameScene);
  const int step = GlobalData::previous_step_index;
  // Houses before the current one show their last stage, and houses not yet reached the stage of
  // day 1. For the house in work, `step` is the day just played, so without `upgrade` it shows the
  // day before.
  const int wanted = isFinished ? last : StageAfter(!isWorkedOn ? 1 : upgrade ? step : step - 1);
  const int shown = std::max(std::min(wanted, last), 0);
  for (int i = 0; i <= last; ++i) workNodeRoot->NeedChild(i)->SetActive(i == shown);
  ShowFirstDay(isWorkedOn && (upgrade || step > 1));
  if (!upgrade || !isWorkedOn) return;

  SceneObject* stage = workNodeRoot->NeedChild(shown);
  // Read before shrinking, since this is the size the pop has to return to.
  const Vec3 size = stage->LocalScale();
  stage->SetLocalScale(size * kPopScale);
  Tween::Scale(stage, size, kPopSeconds).OnComplete([stage] {
    if (auto* scenery = stage->GetInParents<engine::Scenery>()) scenery->Refresh();
  });
}

Routine WorldRoom::Upgrade() {
  co_await Seconds(kSecondsBeforePop);
  const Ref<WorldSceneManager> hub = WorldSceneManager::Instance();
  if (SceneObject* effect = Copy(hub->upgradeTemplate, hub->mapLayer, workNodeRoot->NeedChild(0)->Position()))
    effect->SetActive(true);
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().主界面家具);

  // There may be no such child, because the index is -1 on the first day if the house has as many
  // stages as days.
  SceneObject* old = workNodeRoot->Child(StageAfter(GlobalData::previous_step_index - 1));
  if (!old) {
    if (asFound) RefreshHouse(true);  // the first day adds no stage, it only swaps `asFound` for `begun`
    co_return;
  }
  Tween::Scale(old, old->LocalScale() * kPopScale, kPopSeconds).OnComplete([this] {
    // Has to come before the assignment below. If the car moves on to another house, the new step
    // index belongs to that house and would select the wrong stage here.
    RefreshHouse(true);
    GlobalData::previous_step_index = *GlobalData::current_step_index;
  });
}
