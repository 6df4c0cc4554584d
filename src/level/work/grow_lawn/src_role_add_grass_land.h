#pragma once

#include "level/work/grass/grass_tool.h"

namespace engine {
class ParticleEmitter;
}

// One worker's watering can, or a dog's wet coat, and the pack that feeds it. Water is measured in shares of
// the lawn: a full pack grows the worker's capacity out of the level's goods.
class Src_RoleAddGrassLand : public GrassTool {
 public:
  void Init(GrassStep* step, Src_BaseRoleControl* worker);
  void SelfUpdate() override;
  bool CheckPositionHasGrass() const;  // bare ground, that is

  void ComeToSource(SceneObject* trigger);  // fills the pack, unless it is full
  void LeaveSource() { source_ = nullptr; }
  void GeWaterFromOther();  // full at once, if the skill in use is the quick supply

  float UsedShare() const;  // since the pack was last full
  float waterScaleY() const { return level_ * _waterOriginScaleY; }
  bool NeedsWater() const { return _isWaterEmpty && !triggerWaterFull; }

 private:
  bool IsReady() const;
  void Water(JudgeInteractionUseCell& grid);
  void ShowWork() override;
  void CutHeadAniHandle();
  void PlayAudioByState();

  float tankShare() const;
  float curPercent() const;  // of the lawn, grown by him
  bool IsSupplyEmpty() const;
  void WaterCalc();
  void BeginRefill();
  void Refill();
  void SetFull();
  void SetEmpty(bool isEmpty);
  void ShowLevel(float level);

  Ref<SceneObject> curTool;  // the middle of what grows
  Ref<engine::PaintBrush> _paintToolTrans;
  Ref<engine::ParticleEmitter> drops_;
  float _fx_waterOriginPsEmission = 0;
  Ref<SceneObject> _waterTs;
  float _waterOriginScaleY = 1;
  // Growing and filling; only the player's.
  Ref<LoopingAudioPlayer> _loopingAudioPlayer, _loopingAudioPlayer1;
  Ref<SceneObject> source_;  // while he stands in its area

  int currClearJudgeCellNum = 0;
  float lastPercent = 0;               // what he had grown at the last fill
  float currWaterCapacityPercent = 0;  // what the pack held then
  float level_ = 1;
  bool _isWaterEmpty = false;
  bool triggerWaterFull = false;  // it is being filled
};
