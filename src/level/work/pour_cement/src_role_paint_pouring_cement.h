#pragma once

#include "framework/debouncer.h"
#include "level/work/surface/painting_role.h"

class LoopingAudioPlayer;

// One worker's bucket. It pours a trail while he walks; where the player stands still, the puddle spreads.
// Amounts are shares of all the step's cells.
class Src_RolePaintPouringCement : public PaintingRole {
 public:
  float m_curRemainFallRatio = 1;  // the cement that is left
  float m_initFallRadius = 0;      // of the trail
  float fallDiffuseMaxRadius = 1;  // of a puddle

  float m_totalFallRatio() const;  // a full bucket

  void Init(BaseStepClass* step, Src_BaseRoleControl* worker, Grids grids);  // again on and off the cart
  void SwitchInit(float remaining);  // the bucket's size has changed; it comes full
  void SelfUpdate() override;
  void SelfFixedUpdate() override;
  void SelfOnTriggerEnter(Collider* other) override;
  void ArrowUpdate() override;
  void AIUpdate() override;
  void SwitchOff() override;

 private:
  void CheckEnterRoom();
  void UpdatePaintState();
  void UpdatePause(bool hasMoved);
  void UpdatePouring(bool hasMoved);
  void Spread(bool hasMoved);
  void BeginPouring();
  void DoChangeState(float waitSeconds);
  void ChangeState() override;
  float FeelingRadius() const override;
  void FallPainting();

  void SetCement(float amount);
  void ShowStream();
  bool HasCement() const { return m_curRemainFallRatio > 0; }
  Vec3 DoorStep(bool inside) const;

  float fallDiffuseSpeed = 1.5f;  // units a second
  float fallDiffuseDampingSpeed = 1;
  float fallDiffuseDamping = 0;  // taken off that speed; it grows while the puddle does
  float m_curDiffuseValue = 0;   // how far the puddle has spread
  float curFallRadius = 0.3f;
  float m_lastFallProgress = 0;  // covered so far
  Vec3 lastPos{};                // of the worker, after the last physics step
  float barSpeed_ = 1;           // of the player's bar, in buckets a second
  Debouncer stream_;
  Ref<LoopingAudioPlayer> pouringSound_;  // the player's
};
