#pragma once

#include "framework/debouncer.h"
#include "level/work/grass/grass_tool.h"
#include "level/work/trim_hedge/cut_grass_wall_fsm.h"

namespace engine {
class ClipPlayer;
class RigidBody;
}  // namespace engine
class Step_CutGrassWall;

// One worker's hedge cutter. While the worker stands in front of the hedge, a copy of the cutter moves over
// the leaves, joined to the worker's own by a cable. The stick or a companion's AI steers it. CutGrassWallFSM
// decides when the copy appears on the hedge and when it is taken down.
class Src_RoleCutGrassWall : public GrassTool {
 public:
  void Init(Step_CutGrassWall* step, Src_BaseRoleControl* worker);

  bool IsInWorkingArea = false;
  bool IsPrepareToCut = false;           // asks for the cutter to be put on the hedge
  bool ShouldReturnToWalkState = false;  // asks for the cutter to be taken down
  bool ImmediatelyCut = false;           // after using a skill, the player needn't move to cut again
  bool IsGuideCompleted = false;
  std::unique_ptr<CutGrassWallFSM> Fsm;

  // Only set while the cutter is on the hedge.
  Ref<SceneObject> CutToolObj, CutToolHead;
  Ref<engine::RigidBody> SawRb;
  Vec3 OriginToolPos{};  // where the head returns to; moves with the worker

  void SetAbsorb(bool picksUp);
  void SetImmediatelyCutCheck();
  void CheckElectricityUIEffect() const;  // warns the player if the charge is used up
  static std::optional<std::vector<Vec3>> GetGrassPosList();

  // For the state machine.

  void BeginToRaise();
  void DupicliteTool();
  void SelfUpdate() override;  // steers and cuts
  void BindArt() override;
  void FeedBackUpdate();
  Routine SlowDown();  // slowly stops the cutter when the charge has run out
  void Rest();         // stops and silences the cutter on the hedge
  void RetrieveTool();
  void AudioStop();
  void PlaySpinAduio();
  const OpenParams_CutGrass& OP() const { return *_op; }
  Step_CutGrassWall& Step() const;

  void OnDisable() override { StopVibration(); }  // or the vibration would go on after the scene has ended
  void OnLateFrame() override;

 private:
  void ShowWork() override;
  void Steer();
  void Sidestep();
  void Cut();
  void StopVibration();

  std::shared_ptr<Template> _effectTemplate;
  Ref<engine::PaintBrush> _paintToolTrans;
  Ref<SceneObject> cutToolObjOnRole;  // in the worker's hands
  Ref<SceneObject> saw_, cable_, plug_, blur_;
  Ref<engine::ClipPlayer> blade_;
  float OriginCutAnimationSpd = 1;
  bool hasBitten_ = false;  // has cut leaves since the last frame
  Debouncer bites_;         // for the sound of cutting
  Debouncer steered_;       // whether the stick is in use; if so, the device vibrates
  Ref<LoopingAudioPlayer> _loopingAudioPlayerMow, _loopingAudioPlayerEmpty;  // null for companions
};
