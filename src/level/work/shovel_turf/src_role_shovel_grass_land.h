#pragma once

#include "level/work/grass/grass_tool.h"

namespace engine {
class ParticleEmitter;
}
class TurfBag;

// One worker's turf cutter, or a dog's paws. It lifts the cells below it into the bag, and rolls up the turf
// in front of it.
class Src_RoleShovelGrassLand : public GrassTool {
 public:
  void Init(GrassStep* step, Src_BaseRoleControl* worker);
  void SelfUpdate() override;  // called in every physics step
  bool CheckPositionHasGrass() const;

 private:
  bool IsDog() const;
  void UpdateDigging();
  bool IsReady() const;  // for a dog only true once it has dug for a while
  float Yaw() const;
  void Lift(JudgeInteractionUseCell& grid);
  void ShowWork() override;
  void CutHeadAniHandle();
  void PlayAudioByState();
  void NearEndPsBecomeBig();

  Routine ShovelGrassRollHandle();
  void Drop(SceneObject* roll);

  Ref<SceneObject> curTool;  // the centre of the cut
  Ref<SceneObject> curArtTool;
  Ref<SceneObject> _GenerateGrassRollTs;
  Ref<engine::PaintBrush> _paintToolTrans;
  Ref<engine::ParticleEmitter> _cutPs;
  Ref<TurfBag> bag_;
  Ref<LoopingAudioPlayer> _loopingAudioPlayer;  // null for companions
  Vec2 sides_{};                                // the width and length of the cut
  float timeDiging = 0;
  bool _isBecomeBig = false;
};
