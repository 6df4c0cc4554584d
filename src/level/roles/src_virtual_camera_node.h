#pragma once

#include <functional>

#include "framework/engine_names.h"

namespace engine {
class Camera;
class CameraBlender;
class VirtualCamera;
struct CameraBlend;
struct Shot;
}  // namespace engine
struct StageCamera;

// The level's cameras, in the player's template. One is active at a time. With `needTransition`, the view
// moves over to it in that camera's own blend time; otherwise it cuts.
class Src_VirtualCameraNode : public Component {
 public:
  void Init(float angleY);  // call it once: it widens the views by the level's zoom

  void ShowPlayerVcam(bool needTransition);  // while the player rides, shows the cart's camera instead
  void ShowToolsCartMoveVcam(bool needTransition) { Show(Vcam_ToolsCartMove, needTransition); }
  void ShowToolsCartEnterVcam(bool needTransition) { Show(Vcam_ToolsCartEnter, needTransition); }
  void ShowDiamondCarVcam(bool needTransition) { Show(Vcam_DiamondCar, needTransition); }
  void ShowCleanPoolVcam(bool needTransition) { Show(Vcam_CleanPool, needTransition); }
  void ShowCutGrassVertical(bool needTransition) { Show(Vcam_CutGrass_Vertical, needTransition); }
  void ShowCutGrassBush(bool needTransition) { Show(Vcam_CutGrass_Bush, needTransition); }
  // The fixed camera of the day's greeting and finale. `feet` is the point on the ground to aim at.
  void ShowStageVcam(const StageCamera& camera, Vec3 feet, bool isAlone, bool needTransition);
  void ShowColorMixVCam(SceneObject* camera, bool needTransition) { Show(camera, needTransition); }
  void SetToolsCartEnterObj(SceneObject* camera);
  void Once() { ShowPlayerVcam(/*needTransition=*/false); }
  void ShowInitVcam() { ShowPlayerVcam(/*needTransition=*/false); }
  void HideAllVcam();
  void ChangeVcamCatTime(bool needTransition, const engine::CameraBlend& blend);

  void ChangeCleanPoolVcamTarget(SceneObject* target);
  void ChangeCutGrassVerticalVcamTarget(SceneObject* target);
  void ChangeCutGrassVerticalVcamTarget_BeforeShowPlayer();
  // These three also show their camera.
  void ChangeFlowerCameraTarget(SceneObject* target);  // turns to the target without following it
  void ChangeFlowerCameraTarget2(SceneObject* target);
  void ChangeSleepManCameraTarget(SceneObject* target);

  Ref<engine::Camera> mainCamera;
  Ref<engine::CameraBlender> cameraBrain;
  Ref<SceneObject> Vcam_Player, Vcam_ToolsCartMove, Vcam_ToolsCartEnter, Vcam_DiamondCar, Vcam_CleanPool;
  Ref<SceneObject> Vcam_CutGrass_Vertical, Vcam_CutGrass_Bush, Vcam_GameTask_Flower, Vcam_GameTask_SleepMan;
  Ref<SceneObject> Vcam_Result;
  Ref<SceneObject> Vcam_ColorMixStart, Vcam_ColorMixTable, Vcam_ColorMixFurniture, Vcam_ColorMixEnd;
  Ref<engine::VirtualCamera> VC_Player, VC_DiamondCar, VC_CleanPool, VC_ToolsCartMove, VC_CutGrass_Vertical,
      VC_CutGrass_Bush;
  float initVcamCatTime = 0;  // seconds of the main camera's own blend
  float lastVcamCatTime = 0;  // seconds of the last switch's blend; 0 after a cut

  static void Describe(Type<Src_VirtualCameraNode>& type);
  void OnWake() override;
  void OnLateFrame() override;

 private:
  void Show(SceneObject* camera, bool needTransition);

  std::function<engine::Shot()> aimStage_;
};
