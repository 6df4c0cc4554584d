#pragma once

#include "level/work/surface/painting_role.h"

// A role that removes dirt (polish, pool). The worker scrubs while there is dirt below the brush and room in
// the tank, and then empties the tank drop by drop. Dirt is measured by the share of the step's cells that
// it covered.
class ScrubbingRole : public PaintingRole {
 public:
  float lastTotalPaintRatio = 0;    // the tank's size at the last SwitchInit
  float m_curRemainPaintRatio = 0;  // the room left in the tank

  virtual float m_totalPaintRatio() const = 0;
  float UsedRatio() const { return std::max(0.f, lastTotalPaintRatio - m_curRemainPaintRatio); }
  virtual void SwitchInit(float used);  // call it when the tank's size has changed

 protected:
  struct Tank {
    SceneObject* water;
    Vec3 fullScale;
  };

  void BeginScrubbing(BaseStepClass* step, Src_BaseRoleControl* worker, Grids grids,
                      engine::PaintBrush* brush);
  void UpdatePaintState();      // call it in every physics step
  void IsAlphaPaintPosition();  // despite its name: reads the checkers if their result may have changed
  void ChangeState() override;
  virtual void Decal() = 0;  // paints one stroke
  virtual void RefreshPaintProgress() = 0;

  virtual Tank GetTank() const = 0;  // not cached, because the tool gets a new tank when it rises in rank
  void ShowWater(float share);
  float PushDirtyWaterObj(float amount);  // pours out this amount; returns how many seconds it takes
  virtual void ReleaseDrop(Vec3 from, float flightSeconds, bool isLast) = 0;
  static void FlingDrop(SceneObject* drop, Vec3 to, float flightSeconds);

  float m_lastPaintProgress = 0;  // the share poured out so far
  bool isPushDirtyWater = false;  // the tank is being emptied; its water sinks with each drop
  Vec3 lastPos{};                 // the brush's position after the last physics step

 private:
  bool HasBrushMoved() const;
  void DoChangeState(float waitSeconds);
  void PaintPainting();
  Routine Pour(int count, float shareOfTank);

  // After the stick is released, a brush goes on painting for distance / speed seconds.
  float paintDiffuseDistance = 1;
  float paintDiffuseSpeed = 3;
  float m_curPaintDiffuseDistance = 0;
};
