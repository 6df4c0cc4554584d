/*
 * Switches the level's view between virtual cameras and keeps their targets and blends in order.
 * The switches go through Show, which turns the other cameras off, turns one on and then hands its
 * blend to the main camera's CameraBlender through ChangeVcamCatTime. OnWake must run before Init
 * and before the methods that change targets, because it looks up the VC_ components they use. The
 * stage camera differs from the rest: ShowStageVcam stores a function, and OnLateFrame calls it to
 * place the camera for as long as it is active.
 */
#include "level/roles/src_virtual_camera_node.h"

#include "engine/assets/describe.h"
#include "engine/cameras/camera_blender.h"
#include "engine/graphics/camera.h"
#include "engine/routines/tween.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/stage/stage_plan.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"

using engine::CameraBlender;
using engine::VirtualCamera;

namespace {

constexpr float kDiamondCarWiderBy = 7;  // degrees
constexpr float kDiamondCarHeight = 8.5f;

VirtualCamera* CameraOn(Ref<SceneObject> object) { return object->Need<VirtualCamera>(); }

// Writes both fields, so a null `follow` also clears one left by an earlier call. The two flower
// methods share a camera and depend on this.
void Aim(Ref<VirtualCamera> camera, SceneObject* follow, SceneObject* lookAt) {
  camera->follow = follow;
  camera->lookAt = lookAt;
}

}  // namespace

void Src_VirtualCameraNode::OnWake() {
  mainCamera = engine::Camera::Main();
  // Without a main camera this stays null; switching still works, but no blend is set.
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
  // The table holds the change, not the factor: a value of 0.1 turns a view of 40 degrees into 44.
  const float zoom = 1 + NewConfig::data_Level().Level.At(GameData::CurrLevelNo()).camera;
  VC_Player->fieldOfView *= zoom;
  VC_ToolsCartMove->fieldOfView *= zoom;
  // Comes after the zoom, so it includes it: 44 degrees give 51 here.
  VC_DiamondCar->fieldOfView = VC_Player->fieldOfView + kDiamondCarWiderBy;
  VC_DiamondCar->offset.y = kDiamondCarHeight;

  Vec3& offset = VC_Player->offset;
  // Keeps the camera's height and its level distance from the player, but drops its old bearing
  // and puts it behind along angleY. With angleY 0, an offset of (3, 10, -4) becomes (0, 10, -5).
  offset = Euler(0, angleY, 0) * Vec3(0, offset.y, -Length(Flat(offset)));
  const Vec3 angles = Vcam_Player->EulerAngles();
  Vcam_Player->SetEulerAngles({angles.x, angleY, angles.z});
  ShowPlayerVcam(/*needTransition=*/false);
}

void Src_VirtualCameraNode::Show(SceneObject* camera, bool needTransition) {
  // Returns before anything is hidden, so a camera that isn't set leaves the present view as it
  // is.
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

void Src_VirtualCameraNode::ShowStageVcam(const StageCamera& camera, Vec3 feet, bool isAlone,
                                          bool needTransition) {
  // The function holds copies, so the caller's StageCamera needn't outlive this call. It is kept
  // after the stage ends, and OnLateFrame ignores it while Vcam_Result is inactive.
  aimStage_ = [camera, feet, isAlone] { return camera.Aim(feet, isAlone); };
  Show(Vcam_Result, needTransition);
}

// Runs in every frame, because the window may be resized.
void Src_VirtualCameraNode::OnLateFrame() {
  if (!aimStage_ || !Vcam_Result->IsActive()) return;
  const engine::Shot shot = aimStage_();
  Vcam_Result->SetPosition(shot.position);
  Vcam_Result->SetRotation(shot.rotation);
  Vcam_Result->Need<VirtualCamera>()->fieldOfView = shot.fieldOfView;
}

void Src_VirtualCameraNode::SetToolsCartEnterObj(SceneObject* camera) {
  // The old camera must go off before the field is overwritten, because HideAllVcam reaches it
  // only through this field.
  if (Vcam_ToolsCartEnter) Vcam_ToolsCartEnter->SetActive(false);
  Vcam_ToolsCartEnter = camera;
  ShowToolsCartEnterVcam(/*needTransition=*/true);
}

void Src_VirtualCameraNode::HideAllVcam() {
  // A camera that Show can turn on belongs in this list; one left out would stay active beside the
  // next.
  for (SceneObject* camera :
       {Vcam_Player, Vcam_ToolsCartMove, Vcam_ToolsCartEnter, Vcam_DiamondCar, Vcam_CleanPool,
        Vcam_CutGrass_Vertical, Vcam_CutGrass_Bush, Vcam_Result, Vcam_GameTask_Flower, Vcam_GameTask_SleepMan,
        Vcam_ColorMixStart, Vcam_ColorMixTable, Vcam_ColorMixFurniture, Vcam_ColorMixEnd}) {
    if (camera) camera->SetActive(false);
  }
}

void Src_VirtualCameraNode::ChangeVcamCatTime(bool needTransition, const engine::CameraBlend& blend) {
  // Set before the check below, so it is right even without a blender.
  lastVcamCatTime = needTransition ? blend.seconds : 0;
  if (!cameraBrain) return;
  if (needTransition) {
    cameraBrain->defaultBlend = blend;
  } else {
    // Only the style changes for a cut. The next transition replaces the whole blend, so the cut
    // doesn't last beyond it.
    cameraBrain->defaultBlend.style = engine::BlendStyle::Cut;
  }
}

// Only changes the target; ShowCleanPoolVcam turns the camera on.
void Src_VirtualCameraNode::ChangeCleanPoolVcamTarget(SceneObject* target) {
  Aim(VC_CleanPool, target, target);
}

void Src_VirtualCameraNode::ChangeCutGrassVerticalVcamTarget(SceneObject* target) {
  Aim(VC_CutGrass_Vertical, target, target);
  Vec3 place = Vcam_CutGrass_Vertical->Position();
  // Lines the camera up with the player along x and keeps its height and depth.
  place.x = PlayManager::instance->player->Object()->Position().x;
  Vcam_CutGrass_Vertical->SetPosition(place);
}

// Hands the camera back from the tool to the player's own follow point, and leaves its position
// alone.
void Src_VirtualCameraNode::ChangeCutGrassVerticalVcamTarget_BeforeShowPlayer() {
  SceneObject* target = PlayManager::instance->player->Object()->FindInChildren("镜头跟随");
  Aim(VC_CutGrass_Vertical, target, target);
}

void Src_VirtualCameraNode::ChangeFlowerCameraTarget(SceneObject* target) {
  // Aimed before it is shown, so it never becomes active with the previous target. Its component
  // is looked up here because OnWake doesn't store it.
  Aim(CameraOn(Vcam_GameTask_Flower), nullptr, target);
  Show(Vcam_GameTask_Flower, /*needTransition=*/true);
}

void Src_VirtualCameraNode::ChangeFlowerCameraTarget2(SceneObject* target) {
  Aim(CameraOn(Vcam_GameTask_Flower), target, target);
  Show(Vcam_GameTask_Flower, /*needTransition=*/true);
}

void Src_VirtualCameraNode::ChangeSleepManCameraTarget(SceneObject* target) {
  Aim(CameraOn(Vcam_GameTask_SleepMan), target, target);
  Show(Vcam_GameTask_SleepMan, /*needTransition=*/true);
}

// Vcam_ToolsCartEnter isn't among these fields; in this class, SetToolsCartEnterObj sets it.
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
