#pragma once

#include "framework/debouncer.h"
#include "level/work/surface/scrubbing_role.h"

class LoopingAudioPlayer;
class PoolCleaner;
class Step_PaintSwimmingPool;

enum class ECleanSwimmingState { Entering, Entered, Exiting, Exited };

// One worker at the pool. While his cleaner's head is in the water it scrubs and fills his tank, which he
// empties at the can.
class Src_RolePaintSwimmingPool : public ScrubbingRole {
 public:
  ECleanSwimmingState cleanSwimmingState = ECleanSwimmingState::Exited;  // the step sets it
  Ref<PoolCleaner> cleaner;

  void Init(Step_PaintSwimmingPool* step, Src_BaseRoleControl* worker);  // again on and off the cart
  void SelfUpdate() override;
  void SelfFixedUpdate() override;
  void SelfOnTriggerEnter(Collider* other) override;
  void ArrowUpdate() override;
  void AIUpdate() override;
  void SwitchOff() override;

  float m_totalPaintRatio() const override;
  void SwitchInit(float used) override;
  void RefreshPaintProgress() override;
  bool IsInPool() const { return cleanSwimmingState == ECleanSwimmingState::Entered; }
  bool IsFull() const { return m_curRemainPaintRatio <= 0; }
  bool IsDone() const { return IsFull() || !OpenGrid(); }  // his head has nothing to do in the water

 private:
  void CheckEnterRoom();
  void SteerHead();
  bool WantsHome(Vec3 pull) const;
  void ShowWayOut();
  float FeelingRadius() const override;
  void Decal() override;
  Routine PaintArea();

  void Dump();
  float CleanedShare() const;
  Tank GetTank() const override;
  void ReleaseDrop(Vec3 from, float flightSeconds, bool isLast) override;

  Ref<Step_PaintSwimmingPool> pool_;
  Ref<SceneObject> pointsAt_;                              // the arrow, of the stations
  bool wasFull_ = false;                                   // in the frame before
  Debouncer scrubs_;                                       // foam and sound
  Ref<LoopingAudioPlayer> scrubbingSound_, pouringSound_;  // the player's
};
