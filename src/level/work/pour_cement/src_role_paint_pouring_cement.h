#pragma once

#include "framework/debouncer.h"
#include "level/work/surface/painting_role.h"

class LoopingAudioPlayer;

// One worker's bucket. It pours a trail while the worker walks; if the player stands still, the puddle
// spreads. Cement is measured by the share of the step's cells that it covers.
class Src_RolePaintPouringCement : public PaintingRole {
 public:
  float m_curRemainFallRatio = 1;  // the cement that is left
  float m_initFallRadius = 0;      // the trail's radius
  float fallDiffuseMaxRadius = 1;  // a puddle's largest radius

  float m_totalFallRatio() const;  // the cement in a full bucket

  // Called again when the player gets on or off the cart.
  void Init(BaseStepClass* step, Src_BaseRoleControl* worker, Grids grids);
  void SwitchInit(float remaining);  // fills the bucket, whatever remained; call it when its size has changed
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

  float fallDiffuseSpeed = 1.5f;  // units per second
  float fallDiffuseDampingSpeed = 1;
  float fallDiffuseDamping = 0;  // subtracted from fallDiffuseSpeed; grows while the puddle spreads
  float m_curDiffuseValue = 0;   // how far the puddle has spread
  float curFallRadius = 0.3f;
  float m_lastFallProgress = 0;  // the share that this worker has covered so far
  Vec3 lastPos{};                // the worker's position after the last physics step
  float barSpeed_ = 1;           // how fast the player's bar moves, in buckets per second
  Debouncer stream_;
  Ref<LoopingAudioPlayer> pouringSound_;  // null for companions
};
