#pragma once

#include "level/work/grass/grass_tool.h"

class Step_CutGrassBush;

// One worker's shrub trimmer. It swings to the side where the worker touches a shrub, and cuts while the
// worker moves.
class Src_RoleCutGrassBush : public GrassTool {
 public:
  enum Side { kLeftSide, kRightSide };

  void Init(Step_CutGrassBush* step, Src_BaseRoleControl* worker);
  void SelfUpdate() override;
  void BindArt() override;
  bool CheckHasGrass() const;

 private:
  void PartHandle() const;
  int& ShrubsTouching(Side side) { return side == kLeftSide ? enterBushNum_left : enterBushNum_right; }
  void Listen(const SceneObject* detector, Side side);
  Routine Locking(Side side);
  bool Cuts() const;
  void SwingToShrub();
  void CutAround(Vec3 bladePoint);
  void ShowWork() override { CutHeadPsHandle(); }
  void CutHeadPsHandle();
  void MoveCamera(bool closer);

  int enterBushNum_left = 0, enterBushNum_right = 0;  // shrubs that touch each side of the tool
  Side _leftOrRight = kLeftSide;
  bool _isLocking = false;
  bool hasAlreadyWorked = false;
  float sinceBite_ = INFINITY;  // seconds since it last cut
  bool isCameraClose_ = false;
  float radius = 0;

  std::vector<Ref<SceneObject>> cutPart;
  Ref<engine::PaintBrush> _paintToolTrans;
  Ref<SceneObject> _cutToolEffectNodeTs, blur_;
  std::shared_ptr<Template> _effectTemplate;
  Ref<LoopingAudioPlayer> _loopingAudioPlayer;  // null for companions
};
