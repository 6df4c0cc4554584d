#pragma once

#include <functional>

#include "engine/cameras/camera_blender.h"
#include "engine/routines/ease.h"
#include "framework/engine_names.h"

// Controls the house's virtual cameras. The player's vcam_move is the default one. Enabling another camera
// makes it take over; disabling it blends back. Only one callback can be pending: a new camera move drops
// the previous one. `canNotOperate` shows an overlay that blocks touches and the stick.
class StaffVirtualCameraManager {
 public:
  using Action = std::function<void()>;
  using Blend = engine::CameraBlend;

  static inline PerRun<Vec3> lastLookAtPos;

  static void Init(Ref<engine::Camera> camera);

  static void ChangeVcamCatTime(const Blend& blend);  // sets the blend of later camera changes
  static void RevertVcamCatTime();
  static void HideAllVirtualCamera();  // all but vcam_move and vcam_furniture

  static void ActiveVirtualCamera(Ref<SceneObject> vcam, const Blend& blend);
  static void ActiveVirtualCamera(Ref<SceneObject> vcam);  // with the camera's own blend
  static void ActiveVirtualCamera(Component* onVcam) { ActiveVirtualCamera(onVcam->Object()); }
  static void ActiveStaffSkinVcam(Ref<engine::VirtualCamera> vcam);

  static void ActiveStaffCameraLookAtObject(engine::VirtualCamera* vcam, const Blend& blend, Vec3 target,
                                            Action callback);
  static void ActiveStaffGuideLookAtObject(Vec3 target, Action callback, bool canNotOperate);
  static void ActiveStaffGuideLookAtObject(Vec3 target, const Blend& blend, Action callback,
                                           bool canNotOperate);
  static void ActiveLookFurniture(Vec3 target, Action callback, bool canNotOperate);
  static void ActiveStaffDialogLookAtObject(Vec3 target, Action callback);

  static void UnActiveStaffDialogVcam(engine::VirtualCamera* vcam, Action callback);  // for any camera
  static void UnActiveStaffDialogVcam(Action callback);
  static void UnActiveStaffGuideVcam(Action callback);
  static void UnActiveStaffGuideVcam(Action callback, bool canNotOperate);
  static void UnActiveLookFurniture(Action callback, bool canNotOperate);
  static void UnActiveStaffGuideVcam2();  // returns to vcam_move; neither waits for the blend nor resets it
  static void HideGuideCanNotOperateUI();
  static bool IsGuideLookingAt(Vec3 target);

  static engine::Ease ConvertToEase(engine::BlendStyle style);
  static void RecodePosition();  // records lastLookAtPos; called in every frame
};
