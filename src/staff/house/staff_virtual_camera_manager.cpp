/*
 * Moves the view between the player's virtual cameras by switching their objects on and off, with
 * the blender on the main camera doing the transition. Init must come first, since it stores the
 * blender, its initial blend and the overlay in the shared state. The methods that look at a
 * target pass through ActiveStaffCameraLookAtObject, and most of those that return pass through
 * UnActiveStaffDialogVcam. Both end in AfterBlend, whose single routine runs the follow-up once
 * the transition is over.
 */
#include "staff/house/staff_virtual_camera_manager.h"

#include "engine/graphics/camera.h"
#include "engine/routines/tween.h"
#include "framework/tessel/ui.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_role_logic.h"
#include "staff/views/staff_view_main_ui.h"
#include "staff/wardrobe/staff_change_skin_stage.h"

namespace {

using engine::BlendStyle;
using engine::CameraBlender;
using engine::Ease;
using engine::VirtualCamera;
using Cameras = StaffVirtualCameraManager;

constexpr char kOverlayView[] = "Assets/GameStaff/Prefab/UI/StaffView_GuideCamera.prefab";
constexpr float kCutSeconds = 0.01f;
constexpr float kBlendSlack = 0.02f;  // extra wait, because a blend begins at the end of the frame

struct State {
  Ref<CameraBlender> main_cameraBrain;
  Cameras::Blend initBlendDefinition;
  Ref<SceneObject> guideCameraUI;
  RoutineHandle mainRoutine;
};
PerRun<State> state;

StaffRoleLogic& Player() { return *StaffManager::Instance()->roleLogic; }

const Cameras::Blend& OwnBlend(Ref<SceneObject> vcam) {
  // A CameraBlender on the virtual camera's own object merely carries its preferred blend; without
  // one, the initial blend applies.
  const CameraBlender* holder = vcam->Get<CameraBlender>();
  return holder ? holder->defaultBlend : state->initBlendDefinition;
}

void AfterBlend(Cameras::Action action) {
  // The old follow-up is dropped even if there is no new one, so it can't run in the middle of
  // another move.
  state->mainRoutine.Stop();
  const Ref<CameraBlender> blender = state->main_cameraBrain;
  // Reads the length from the blender, so the blend has to be set before this call. A blend of 2 s
  // runs the action after 2.02 s.
  if (action)
    state->mainRoutine = Delay(blender, blender->defaultBlend.seconds + kBlendSlack, std::move(action));
}

void LookWithOwnBlend(Ref<VirtualCamera> vcam, Vec3 target, Cameras::Action callback) {
  Cameras::ActiveStaffCameraLookAtObject(vcam, OwnBlend(vcam->Object()), target, std::move(callback));
}

}  // namespace

void StaffVirtualCameraManager::Init(Ref<engine::Camera> camera) {
  state->main_cameraBrain = camera->Get<CameraBlender>();
  state->initBlendDefinition = state->main_cameraBrain->defaultBlend;
  // A later Init in the same run keeps the overlay and takes over just the new camera and its
  // blend.
  if (!state->guideCameraUI) {
    const Ref<SceneObject> overlay = UI::addView(kOverlayView, UI::Layer::top);
    // Puts the overlay behind the transition between scenes, if that is open.
    overlay->SetIndex(overlay->Parent()->ChildCount() - 2);
    overlay->Add<StaffNotCanOperate>();
    state->guideCameraUI = overlay;
  }
  HideGuideCanNotOperateUI();
}

void StaffVirtualCameraManager::ChangeVcamCatTime(const Blend& blend) {
  state->main_cameraBrain->defaultBlend = blend;
}

void StaffVirtualCameraManager::RevertVcamCatTime() { ChangeVcamCatTime(state->initBlendDefinition); }

void StaffVirtualCameraManager::HideGuideCanNotOperateUI() { state->guideCameraUI->SetActive(false); }

bool StaffVirtualCameraManager::IsGuideLookingAt(Vec3 target) {
  const Ref<VirtualCamera> guide = Player().vcam_guide;
  // While the look-at point is still gliding towards the target, this is false.
  return guide->Object()->IsActiveSelf() && engine::SamePosition(guide->lookAt->Position(), target);
}

void StaffVirtualCameraManager::HideAllVirtualCamera() {
  Player().vcam_dialog->Object()->SetActive(false);
  Player().vcam_guide->Object()->SetActive(false);
  // The stage and its camera are optional, unlike the player's cameras.
  const StaffChangeSkinStage* stage = StaffManager::Instance()->changeSkinStage;
  if (stage && stage->skinVirtualCamera) stage->skinVirtualCamera->Object()->SetActive(false);
}

// Switching to another camera

void StaffVirtualCameraManager::ActiveVirtualCamera(Ref<SceneObject> vcam, const Blend& blend) {
  HideAllVirtualCamera();
  // Must precede the activation, because the blender uses its default blend when the next camera
  // takes over.
  ChangeVcamCatTime(blend);
  vcam->SetActive(true);
}

void StaffVirtualCameraManager::ActiveVirtualCamera(Ref<SceneObject> vcam) {
  ActiveVirtualCamera(vcam, OwnBlend(vcam));
}

void StaffVirtualCameraManager::ActiveStaffSkinVcam(Ref<VirtualCamera> vcam) {
  ActiveVirtualCamera(vcam->Object(), {.style = BlendStyle::Cut, .seconds = kCutSeconds});
}

void StaffVirtualCameraManager::ActiveStaffCameraLookAtObject(VirtualCamera* vcam, const Blend& blend,
                                                              Vec3 target, Action callback) {
  const Ref<SceneObject> point = vcam->lookAt;
  // A glide left over from an earlier target would drag the point away from the new one.
  engine::KillTweens(point);
  StaffView_MainUI::Instance()->CameraMoveStart();
  // A camera that is already on gives the blender nothing to blend, so its look-at point glides to
  // the target in the same time and with a matching ease. The blend is set all the same, as
  // AfterBlend takes its waiting time from it. A camera that is off gets its point placed at once,
  // and the blend does the moving.
  if (vcam->Object()->IsActiveSelf()) {
    ChangeVcamCatTime(blend);
    engine::Tween::Move(point, target, blend.seconds).SetEase(ConvertToEase(blend.style));
  } else {
    ActiveVirtualCamera(vcam->Object(), blend);
    point->SetPosition(target);
  }
  AfterBlend(std::move(callback));
  lastLookAtPos = target;
}

void StaffVirtualCameraManager::ActiveStaffGuideLookAtObject(Vec3 target, Action callback,
                                                             bool canNotOperate) {
  // HideAllVirtualCamera leaves this camera on, so it has to be switched off separately for the
  // guide camera.
  Player().vcam_furniture->Object()->SetActive(false);
  ActiveStaffGuideLookAtObject(target, OwnBlend(Player().vcam_guide->Object()), std::move(callback),
                               canNotOperate);
}

void StaffVirtualCameraManager::ActiveStaffGuideLookAtObject(Vec3 target, const Blend& blend, Action callback,
                                                             bool canNotOperate) {
  state->guideCameraUI->SetActive(canNotOperate);
  ActiveStaffCameraLookAtObject(&*Player().vcam_guide, blend, target, std::move(callback));
}

void StaffVirtualCameraManager::ActiveLookFurniture(Vec3 target, Action callback, bool canNotOperate) {
  state->guideCameraUI->SetActive(canNotOperate);
  LookWithOwnBlend(Player().vcam_furniture, target, std::move(callback));
}

void StaffVirtualCameraManager::ActiveStaffDialogLookAtObject(Vec3 target, Action callback) {
  LookWithOwnBlend(Player().vcam_dialog, target, std::move(callback));
}

// Switching back to vcam_move

void StaffVirtualCameraManager::UnActiveStaffDialogVcam(VirtualCamera* vcam, Action callback) {
  vcam->Object()->SetActive(false);
  // The guide and furniture cameras are the ones whose methods can show the overlay, so a dialog
  // leaves it alone.
  const bool hasOverlay = vcam == Player().vcam_guide || vcam == Player().vcam_furniture;
  // The blend is restored after the wait, not at once, so that the way back still uses the blend
  // set for this camera. Another camera move during the wait drops this whole action, not just the
  // caller's callback.
  AfterBlend([hasOverlay, callback = std::move(callback)] {
    if (hasOverlay) HideGuideCanNotOperateUI();
    if (callback) callback();
    RevertVcamCatTime();
    StaffView_MainUI::Instance()->CameraRevert();
  });
}

void StaffVirtualCameraManager::UnActiveStaffDialogVcam(Action callback) {
  UnActiveStaffDialogVcam(&*Player().vcam_dialog, std::move(callback));
}

void StaffVirtualCameraManager::UnActiveStaffGuideVcam(Action callback) {
  UnActiveStaffDialogVcam(&*Player().vcam_guide, std::move(callback));
}

void StaffVirtualCameraManager::UnActiveStaffGuideVcam(Action callback, bool canNotOperate) {
  // Decides whether touches are blocked during the way back; the action after the blend hides the
  // overlay in either case.
  state->guideCameraUI->SetActive(canNotOperate);
  UnActiveStaffGuideVcam(std::move(callback));
}

void StaffVirtualCameraManager::UnActiveLookFurniture(Action callback, bool canNotOperate) {
  state->guideCameraUI->SetActive(canNotOperate);
  UnActiveStaffDialogVcam(&*Player().vcam_furniture, std::move(callback));
}

void StaffVirtualCameraManager::UnActiveStaffGuideVcam2() {
  // Leaves the routine of AfterBlend untouched, so a follow-up that is already waiting still runs.
  Player().vcam_guide->Object()->SetActive(false);
  HideGuideCanNotOperateUI();
  StaffView_MainUI::Instance()->CameraRevert();
}

Ease StaffVirtualCameraManager::ConvertToEase(BlendStyle style) {
  switch (style) {
    case BlendStyle::EaseInOut:
      return Ease::InOutSine;
    case BlendStyle::EaseIn:
      return Ease::InSine;
    case BlendStyle::EaseOut:
      return Ease::OutSine;
    case BlendStyle::HardIn:
      return Ease::InQuad;
    case BlendStyle::HardOut:
      return Ease::OutQuad;
    // Takes in the remaining styles, a cut among them, whose glide is too short for its curve to
    // matter.
    default:
      return Ease::Linear;
  }
}

void StaffVirtualCameraManager::RecodePosition() {
  const StaffRoleLogic& player = Player();
  // The dialog camera is asked first, so it wins if both are on.
  for (const Ref<VirtualCamera> vcam : {player.vcam_dialog, player.vcam_guide}) {
    if (!vcam->Object()->IsActiveSelf()) continue;
    lastLookAtPos = vcam->follow->Position();
    return;
  }
  // With neither on, the point lies above the player, at the local height of the object that
  // vcam_move follows: a height of 1.5 gives a point 1.5 above his position.
  lastLookAtPos = player.Object()->Position() + kUp * player.vcam_move->follow->LocalPosition().y;
}
