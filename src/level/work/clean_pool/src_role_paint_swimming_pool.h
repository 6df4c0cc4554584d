#pragma once

#include "framework/debouncer.h"
#include "level/work/surface/scrubbing_role.h"

class LoopingAudioPlayer;
class PoolCleaner;
class Step_PaintSwimmingPool;

enum class ECleanSwimmingState { Entering, Entered, Exiting, Exited };

// One worker at the pool. While the cleaner's head is in the water, it scrubs and fills the tank, which the
// worker then empties at the can.
class Src_RolePaintSwimmingPool : public ScrubbingRole {
 public:
  ECleanSwimmingState cleanSwimmingState = ECleanSwimmingState::Exited;  // set by the step
  Ref<PoolCleaner> cleaner;

  // Called again when the player gets on or off the cart.
  void Init(Step_PaintSwimmingPool* step, Src_BaseRoleControl* worker);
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
  bool IsDone() const { return IsFull() || !OpenGrid(); }  // the head has nothing more to do in the water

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
  Ref<SceneObject> pointsAt_;                              // the station that the arrow points to
  bool wasFull_ = false;                                   // the tank was full in the previous frame
  Debouncer scrubs_;                                       // for the foam and the sound of scrubbing
  Ref<LoopingAudioPlayer> scrubbingSound_, pouringSound_;  // null for companions
};
