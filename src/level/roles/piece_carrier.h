#pragma once

#include "level/roles/carrier.h"

class Src_BaseRoleControl;

// The base class of carriers that collect loose pieces for a can. They are on the worker's object.
class PieceCarrier : public Carrier {
 public:
  void RefreshRoleHeadInfo() override;
  bool IsInRoom() const;
  int CollectedCrashTilesCount() const { return static_cast<int>(CollectedCrashTiles.size()); }
  Vec3 GetLayoutPosition(int index) const;  // in the hopper, relative to BackPoint(), slightly random

  std::vector<Ref<SceneObject>> CollectedCrashTiles;
  Ref<Src_BaseRoleControl> role;
  bool EnableTrailFx = false;
  int maxPoolSize = 50;  // how many idle trail effects are kept
  Ref<SceneObject> fxPoolParent;

 protected:
  // Plays the animation with which a worker's stack or a trash can takes in a piece.
  static void Receive(const SceneObject* receiver);

  bool Carries(const SceneObject* piece) const;
  SceneObject* BackPoint() const;
  void FitHopperGrid(Vec3 cell);
  SceneObject* TakeTrail(SceneObject* piece);  // an effect that stays on the piece until ReturnTrail
  void ReturnTrail(SceneObject* trail);

 private:
  std::vector<Ref<SceneObject>> trailFXPool;
  Vec3 m_startPos{}, cell_{};
  glm::ivec2 m_rowCol{1, 1};
};
