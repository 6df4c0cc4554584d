#pragma once

#include <array>

#include "level/work/grass/grass_tool.h"

class Step_CutGrassBush;

// One worker's shrub trimmer. It swings to the side on which he touches a shrub, and cuts while he moves.
class Src_RoleCutGrassBush : public GrassTool {
 public:
  static constexpr char kShrubBody[] = "grassColliderWall";  // the name of what its detectors feel
  enum Side { kLeft, kRight };

  void Init(Step_CutGrassBush* step, Src_BaseRoleControl* worker);
  void SelfUpdate() override;
  bool CheckHasGrass() const;

 private:
  void Listen(const SceneObject* detector, Side side);
  Routine Locking(Side side);
  bool Cuts() const;
  void SwingToShrub() const;
  void CutAround(Vec3 bladePoint);
  void ShowWork() override;
  void MoveCamera(bool closer);

  std::array<int, 2> enterBushNum{};  // shrubs that touch each side
  Side _leftOrRight = kLeft;
  bool _isLocking = false;
  bool hasAlreadyWorked = false;
  bool isCameraClose_ = false;
  float radius = 0;

  std::vector<Ref<SceneObject>> cutPart;
  Ref<engine::PaintBrush> brush_;
  Ref<SceneObject> _cutToolEffectNodeTs, blur_;
  std::shared_ptr<Template> _effectTemplate;
  Ref<LoopingAudioPlayer> _loopingAudioPlayer;  // only the player's
};
