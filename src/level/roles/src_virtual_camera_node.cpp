#include "level/roles/src_virtual_camera_node.h"

#include "engine/assets/describe.h"
#include "engine/cameras/camera_blender.h"
#include "engine/graphics/camera.h"
#include "engine/routines/tween.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/src_player_control.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"

using engine::CameraBlender;
using engine::VirtualCamera;

namespace {

constexpr float kDiamondCarWiderBy = 7;  // degrees
constexpr float kDiamondCarHeight = 8.5f;

constexpr float kSteepestDegrees = 38;

VirtualCamera* CameraOn(const SceneObject* object) { return object ? object->Get<VirtualCamera>() : nullptr; }

// Such a house stands behind a hedge: only a lower, wider view has more than its doorstep.
bool IsHouseOnARise() { return PlayManager::instance->gardenLogic->HouseFront().y > 1; }

void Aim(Ref<VirtualCamera> camera, SceneObject* follow, SceneObject* lookAt) {
  camera->follow = follow;
  camera->lookAt = lookAt;
}

}  // namespace

void Src_VirtualCameraNode::OnWake() {
  mainCamera = engine::Camera::Main();
  cameraBrain = mainCamera ? mainCamera->Get<CameraBlender>() : nullptr;
  if (cameraBrain) initVcamCatTime = cameraBrain->defaultBlend.seconds;
  VC_Player = CameraOn(Vcam_Player);
  VC_DiamondCar = CameraOn(Vcam_DiamondCar);
  VC_CleanPool = CameraOn(Vcam_CleanPool);
  VC_ToolsCartMove = CameraOn(Vcam_ToolsCartMove);
  VC_CutGrass_Vertical = CameraOn(Vcam_CutGrass_Vertical);
  VC_CutGrass_Bush = CameraOn(Vcam_CutGrass_Bush);
}

void Src_VirtualCameraNode::Init(float angleY) {
  const float zoom = 1 + NewConfig::data_Level().Level.At(GameData::CurrLevelNo()).camera;
  VC_Player->fieldOfView *= zoom;
  VC_ToolsCartMove->fieldOfView *= zoom;
  if (PlayManager::instance->currentStepType == EnumGameStepType::放家具) {
    VC_DiamondCar->fieldOfView = VC_Player->fieldOfView + kDiamondCarWiderBy;
    VC_DiamondCar->offset.y = kDiamondCarHeight;
  }

  Vec3& offset = VC_Player->offset;
  offset = Euler(0, angleY, 0) * Vec3(0, offset.y, -Length(Flat(offset)));
  const Vec3 angles = Vcam_Player->EulerAngles();
  Vcam_Player->SetEulerAngles({angles.x, angleY, angles.z});
  ShowPlayerVcam(false);
}

void Src_VirtualCameraNode::Show(SceneObject* camera, bool needTransition) {
  if (!camera) return;
  HideAllVcam();
  camera->SetActive(true);
  const CameraBlender* holder = camera->GetInChildren<CameraBlender>(true);
  ChangeVcamCatTime(needTransition, holder ? holder->defaultBlend : engine::CameraBlend());
}

void Src_VirtualCameraNode::ShowPlayerVcam(bool needTransition) {
  const Src_PlayerControl* player = PlayManager::instance->player;
  const bool rides = player && player->roleModel == ERoleModelType::ToolCart;
  Show(rides ? Vcam_ToolsCartMove : Vcam_Player, needTransition);
}

struct Src_VirtualCameraNode::CloseUp {
  float distance;
  float fieldOfView, lowest, houseAboveFeet, feetBelowMiddle;  // degrees
};

// A long lens, since all of the work still stands and the whole plot would be too much to draw.
void Src_VirtualCameraNode::ShowOpeningVcam(Vec3 aside) {
  constexpr CloseUp kOpening{
      .distance = 14, .fieldOfView = 27, .lowest = 21, .houseAboveFeet = 12, .feetBelowMiddle = 9};
  constexpr CloseUp kLookingUp{
      .distance = 13, .fieldOfView = 29, .lowest = 19, .houseAboveFeet = 4, .feetBelowMiddle = 10};
  AimBeforeHouse(IsHouseOnARise() ? kLookingUp : kOpening, aside, kNoRotation);
  Show(Vcam_Result, false);
}

// The result's sheet begins a little below the feet.
void Src_VirtualCameraNode::ShowResultVcam(Vec3 aside, Quat view) {
  constexpr CloseUp kResult{
      .distance = 12.5f, .fieldOfView = 40, .lowest = 21, .houseAboveFeet = 12.5f, .feetBelowMiddle = 1.5f};
  constexpr CloseUp kLookingUp{
      .distance = 10.5f, .fieldOfView = 48, .lowest = 18, .houseAboveFeet = 4, .feetBelowMiddle = 2};
  AimBeforeHouse(IsHouseOnARise() ? kLookingUp : kResult, aside, view);
  Show(Vcam_Result, true);
}

// The further off the house, the lower the camera has to look to have it in the picture.
void Src_VirtualCameraNode::AimBeforeHouse(const CloseUp& shot, Vec3 aside, Quat view) {
  const PlayManager& level = *PlayManager::instance;
  const float houseDistance = Distance(level.gardenLogic->HouseFront(), level.player->Object()->Position());
  const auto eyeAt = [&](float degrees) { return Euler(degrees, 0, 0) * -kForward * shot.distance; };
  float degrees = kSteepestDegrees;
  for (; degrees > shot.lowest; --degrees) {
    const Vec3 eye = eyeAt(degrees);
    if (degrees - glm::degrees(std::atan2(eye.y, houseDistance - eye.z)) <= shot.houseAboveFeet) break;
  }
  VirtualCamera& camera = *Vcam_Result->Need<VirtualCamera>();
  camera.fieldOfView = shot.fieldOfView;
  camera.offset = aside + view * eyeAt(degrees);
  Vcam_Result->SetRotation(view * Euler(degrees - shot.feetBelowMiddle, 0, 0));
}

void Src_VirtualCameraNode::SetToolsCartEnterObj(SceneObject* camera) {
  if (Vcam_ToolsCartEnter) Vcam_ToolsCartEnter->SetActive(false);
  Vcam_ToolsCartEnter = camera;
  ShowToolsCartEnterVcam(true);
}

void Src_VirtualCameraNode::HideAllVcam() {
  for (SceneObject* camera :
       {Vcam_Player, Vcam_ToolsCartMove, Vcam_ToolsCartEnter, Vcam_DiamondCar, Vcam_CleanPool,
        Vcam_CutGrass_Vertical, Vcam_CutGrass_Bush, Vcam_Result, Vcam_GameTask_Flower, Vcam_GameTask_SleepMan,
        Vcam_ColorMixStart, Vcam_ColorMixTable, Vcam_ColorMixFurniture, Vcam_ColorMixEnd}) {
    if (camera) camera->SetActive(false);
  }
}

void Src_VirtualCameraNode::ChangeVcamCatTime(bool needTransition, const engine::CameraBlend& blend) {
  lastVcamCatTime = needTransition ? blend.seconds : 0;
  if (!cameraBrain) return;
  if (needTransition) {
    cameraBrain->defaultBlend = blend;
  } else {
    cameraBrain->defaultBlend.style = engine::BlendStyle::Cut;
  }
}

void Src_VirtualCameraNode::ChangeCleanPoolVcamTarget(SceneObject* target) {
  Aim(VC_CleanPool, target, target);
}

void Src_VirtualCameraNode::ChangeCutGrassVerticalVcamTarget(SceneObject* target) {
  Aim(VC_CutGrass_Vertical, target, target);
  Vec3 place = Vcam_CutGrass_Vertical->Position();
  place.x = PlayManager::instance->player->Object()->Position().x;
  Vcam_CutGrass_Vertical->SetPosition(place);
}

void Src_VirtualCameraNode::ChangeCutGrassVerticalVcamTarget_BeforeShowPlayer() {
  SceneObject* target = PlayManager::instance->player->Object()->FindInChildren("镜头跟随");
  Aim(VC_CutGrass_Vertical, target, target);
}

void Src_VirtualCameraNode::ChangeFlowerCameraTarget(SceneObject* target) {
  Aim(CameraOn(Vcam_GameTask_Flower), nullptr, target);
  Show(Vcam_GameTask_Flower, true);
}

void Src_VirtualCameraNode::ChangeFlowerCameraTarget2(SceneObject* target) {
  Aim(CameraOn(Vcam_GameTask_Flower), target, target);
  Show(Vcam_GameTask_Flower, true);
}

void Src_VirtualCameraNode::ChangeSleepManCameraTarget(SceneObject* target) {
  Aim(CameraOn(Vcam_GameTask_SleepMan), target, target);
  Show(Vcam_GameTask_SleepMan, true);
}

void Src_VirtualCameraNode::Describe(Type<Src_VirtualCameraNode>& type) {
  type.Fields<&Src_VirtualCameraNode::Vcam_Player, &Src_VirtualCameraNode::Vcam_ToolsCartMove,
              &Src_VirtualCameraNode::Vcam_DiamondCar, &Src_VirtualCameraNode::Vcam_CleanPool,
              &Src_VirtualCameraNode::Vcam_CutGrass_Vertical, &Src_VirtualCameraNode::Vcam_CutGrass_Bush,
              &Src_VirtualCameraNode::Vcam_Result, &Src_VirtualCameraNode::Vcam_GameTask_Flower,
              &Src_VirtualCameraNode::Vcam_GameTask_SleepMan, &Src_VirtualCameraNode::Vcam_ColorMixStart,
              &Src_VirtualCameraNode::Vcam_ColorMixTable, &Src_VirtualCameraNode::Vcam_ColorMixFurniture,
              &Src_VirtualCameraNode::Vcam_ColorMixEnd>();
}
DESCRIBED(Src_VirtualCameraNode);
