#pragma once

#include "level/work/grass/grass_tool.h"

namespace engine {
class ParticleEmitter;
}

// One worker's watering can, or a dog's wet coat, and the pack that feeds it. Water is measured by the share
// of the lawn that it can grow. For a full pack, that is the worker's capacity divided by the level's goods.
class Src_RoleAddGrassLand : public GrassTool {
 public:
  void Init(GrassStep* step, Src_BaseRoleControl* worker);
  void SelfUpdate() override;
  bool CheckPositionHasGrass() const;  // true over ground that is still bare

  void ComeToSource(SceneObject* trigger);  // starts filling the pack, unless it is full
  void LeaveSource() { source_ = nullptr; }
  void GeWaterFromOther();  // fills the pack if the quick-supply skill is in use

  float UsedShare() const;  // the water used since the pack was last full
  float waterScaleY() const { return level_ * _waterOriginScaleY; }
  bool NeedsWater() const { return _isWaterEmpty && !triggerWaterFull; }

 private:
  bool IsReady() const;
  void Water(JudgeInteractionUseCell& grid);
  void ShowWork() override;
  void CutHeadAniHandle();
  void PlayAudioByState();

  float tankShare() const;
  float curPercent() const;  // the share of the lawn that this worker has grown
  bool IsSupplyEmpty() const;
  void WaterCalc();
  void BeginRefill();
  void Refill();
  void SetFull();
  void SetEmpty(bool isEmpty);
  void ShowLevel(float level);

  Ref<SceneObject> curTool;  // the grass grows around this
  Ref<engine::PaintBrush> _paintToolTrans;
  Ref<engine::ParticleEmitter> drops_;
  float _fx_waterOriginPsEmission = 0;
  Ref<SceneObject> _waterTs;
  float _waterOriginScaleY = 1;
  // The sounds of growing and of filling; null for companions.
  Ref<LoopingAudioPlayer> _loopingAudioPlayer, _loopingAudioPlayer1;
  Ref<SceneObject> source_;  // the barrel's trigger while the worker is in it, else null

  int currClearJudgeCellNum = 0;
  float lastPercent = 0;               // curPercent() at the last fill
  float currWaterCapacityPercent = 0;  // how much water the pack got at the last fill
  float level_ = 1;
  bool _isWaterEmpty = false;
  bool triggerWaterFull = false;  // the pack is being filled
};
