/*
 * A challenge in which the player must not trample too many flowers. InitTaskData starts it only
 * if the garden has flower spots; GameTaskCom_Flower then plants one flower per spot and lets each
 * test its distance to the player every frame until the finale. A trampled flower removes its own
 * component, the list drops it, and the view watches the remaining share to change its face and
 * finally fail the challenge.
 */
#include "level/challenges/game_task_flower.h"

#include "engine/animation/animator.h"
#include "engine/assets/template.h"
#include "engine/graphics/scenery.h"
#include "engine/interface/text.h"
#include "engine/navigation/nav_obstacle.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/res.h"
#include "level/challenges/open_params_game_task.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "state/tables/tables.h"

namespace {

constexpr char kFlower[] = "Assets/Arts/Prefabs/后花园割草/花/花.prefab";
constexpr char kSign[] = "Assets/Arts/Prefabs/后花园割草/花/花花木牌.prefab";
constexpr float kLookSeconds = 1.2f;

// Null if no garden layout is set or it has no such child. InitTaskData checks this before it adds
// the component that uses the result unchecked.
SceneObject* Spots() {
  const SceneObject* points = PlayManager::instance->gardenLogic->currPosConfigTs;
  return points ? points->FindChild(garden::kFlowerSpots) : nullptr;
}

}  // namespace

void GameTaskLaunchCom_Flower::InitTaskData() {
  const int count = Spots() ? Spots()->ChildCount() : 0;
  Log("InitTaskData", count);
  if (count == 0) {
    GameTaskHandler::SetLaunchComNull();
    return Destroy(this);
  }
  const Ref<GameTaskHandler> handler = LaunchComs::GetCom<GameTaskHandler>();
  handler->SetRoomMasterDialogueContent(
      GameTaskTools::SetContentRed(GameTaskTools::StepRow().task_flower_desc));
  // Complete from the start, since the flowers only have to survive; WatchFlowers calls Fail when
  // too many are lost.
  handler->SetGameTaskComplete();
  Add<GameTaskCom_Flower>();
}

void GameTaskLaunchCom_Flower::AddView() { Add<GameTaskViewCom_Flower>(); }
void GameTaskLaunchCom_Flower::ViewLogicBegin() {
  Object()->Need<GameTaskViewCom_Flower>()->ViewLogicBegin();
}

void GameTaskLaunchCom_Flower::CameraHandle(std::function<void()> afterHandle) {
  StartRoutine(
      GameTaskTools::ShowSubject([this] { DoCameraChange2(); }, kLookSeconds, std::move(afterHandle)));
}

void GameTaskLaunchCom_Flower::DoCameraChange2() {
  PlayManager::instance->cameraNode->ChangeFlowerCameraTarget2(Spots());
}

void GameTaskCom_Flower::OnStart() {
  flowerPosContainerTs = Spots();
  // Must come before the sign, because it creates the container that NeedChild looks up below.
  CreateFlowers(Res::Need<Template>(kFlower));
  const std::shared_ptr<Template> sign = Res::Need<Template>(kSign);
  Log("flowerHintBoard", sign->Root()->name);
  Copy(sign, LayerManager::Instance()->SceneLayer->NeedChild(garden::kFlowerBeds),
       flowerPosContainerTs->Position());
}

void GameTaskCom_Flower::CreateFlowers(const std::shared_ptr<Template>& flower) {
  SceneObject* container = SceneObject::Create(garden::kFlowerBeds, LayerManager::Instance()->SceneLayer);
  for (const SceneObject* spot : flowerPosContainerTs->Children())
    _list_flowerClass.push_back(Copy(flower, container, spot->Position())->Add<GameTaskObjCom_Flower>());
  container->Add<engine::Scenery>();  // draws all untrampled flowers as one mesh
}

void GameTaskCom_Flower::OnFrame() {
  // Drops flowers whose component is gone, so that the list size is the number still standing.
  // Comes before the phase check to keep the share right in the finale too.
  std::erase_if(_list_flowerClass, [](const auto& flower) { return !flower; });
  if (PlayManager::instance->Phase() >= DayPhase::Cheer) return;  // flowers can't be trampled in the finale
  for (const auto& flower : _list_flowerClass) flower->Check();
}

float GameTaskCom_Flower::existFlowerPercent() const {
  // The spots stay when flowers are trampled, so the divisor remains the number planted.
  return ShareOf(_list_flowerClass.size(), flowerPosContainerTs->ChildCount());
}

void GameTaskObjCom_Flower::OnStart() {
  radius_ = GameTaskHandler::op_gameTask()->flowerTriggerByManRadius;
  _playerTs = PlayManager::instance->player->Object();
  Add<engine::NavObstacle>()->SetSize(Vec3(radius_));
}

void GameTaskObjCom_Flower::Check() {
  // Measured on the ground plane, so a difference in height doesn't matter.
  if (_playerTs && Length(Flat(_playerTs->Position() - Object()->Position())) < radius_) FlowerBeHit();
}

void GameTaskObjCom_Flower::FlowerBeHit() {
  // Destroy waits for the end of the frame; until then the lowered state blocks a second hit.
  if (flowerState != kStanding) return;
  --flowerState;
  Object()->NeedInChildren<engine::Animator>()->Play("flower_behurt");
  // Removes only this component; the object stays to show the animation.
  Destroy(this);
}

void GameTaskViewCom_Flower::OnStart() {
  Init(Constants_GameTaskType::花花点位);
  com_flower = Object()->Need<GameTaskCom_Flower>();
  view->txt_tasking->SetText(GameTaskTools::SetContentRed(op_gameTask->flowerPopUpWindowText));
  StartRoutine(WatchFlowers());
}

Routine GameTaskViewCom_Flower::WatchFlowers() {
  using enum View_GameTaskPopup::Face;
  // The settings are percentages of lost flowers, the limits are shares still standing: 30 and 50
  // give 0.7 and 0.5, so 60% left looks worried and 40% left loses.
  const float worried = 1 - op_gameTask->faceChangeMiddlePercent * 0.01f;
  const float lose = 1 - op_gameTask->flowerFailedPercent * 0.01f;
  ChangeFlowerFace(Calm);
  while (com_flower->existFlowerPercent() > std::max(worried, lose)) co_await NextFrame();
  // The first wait ended at the larger limit. If that was the losing one, the next wait ends at
  // once and the face goes straight on to Failed.
  ChangeFlowerFace(Worried);
  while (com_flower->existFlowerPercent() > lose) co_await NextFrame();
  ChangeFlowerFace(Failed);
  Fail();
}
