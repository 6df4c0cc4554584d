#pragma once

#include "level/work/grass/grass_tool.h"

namespace engine {
class ClipPlayer;
}

// One worker's mower: it cuts the cells below it, makes the lawn look short there, and throws clippings.
class Src_RoleCutGrassLand : public GrassTool {
 public:
  void Init(GrassStep* step, Src_BaseRoleControl* worker);
  void SelfUpdate() override;
  void BindArt() override;
  bool CheckPositionHasGrass() const;

 private:
  JudgeInteractionUseCell* GridWithGrass() const;  // the grid with grass below the mower; may be null
  void ShowWork() override;
  void CutHeadAniHandle();
  void PlayAudioByState();
  void Cut(JudgeInteractionUseCell& grid);

  std::shared_ptr<Template> _effectTemplate;
  float radius_ = 0;

  Ref<SceneObject> curTool;        // the centre of the cut
  Ref<engine::PaintBrush> brush_;  // also where the mower looks for grass
  Ref<SceneObject> _cutToolEffectNodeTs;
  Ref<SceneObject> blade_;
  Ref<engine::ClipPlayer> shaking_;
  Ref<LoopingAudioPlayer> _loopingAudioPlayer;  // null for companions
};
