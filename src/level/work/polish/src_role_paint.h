#pragma once

#include "framework/debouncer.h"
#include "level/work/surface/scrubbing_role.h"

class LoopingAudioPlayer;

// One worker's scrubber, or a dog's paws: it polishes the floor and fills the tank, which the can turns into
// progress and gold.
class Src_RolePaint : public ScrubbingRole {
 public:
  float waterPercent = 0;  // how full the tank is, from 0 to 1

  void Init(BaseStepClass* step, Src_BaseRoleControl* worker, Grids grids);  // again on and off the cart
  void SelfUpdate() override;
  void SelfFixedUpdate() override;
  void SelfOnTriggerEnter(Collider* other) override;
  void SelfOnTriggerExit(Collider* other) override;
  void SwitchOff() override;

  float m_totalPaintRatio() const override;
  void SwitchInit(float used) override;
  void RecoverGoods(bool isTrigger);  // into the can, or without `isTrigger` into thin air
  void RecoverGoodsFromOther();       // while the quick recycling is being used
  void RefreshPaintProgress() override;
  Routine ProtectFastEnter();  // the tank has all its room again two frames later

  void AIUpdate() override;

 private:
  void OnWorkBelow(Vec3 checker) override;
  void Decal() override;
  Tank GetTank() const override;
  void ReleaseDrop(Vec3 from, float flightSeconds, bool isLast) override;

  void PutMopOnFloor();
  void SetWaterPercent(float share);
  float PolishedShare() const;
  bool IsCanTrigger(const Collider* trigger) const;
  bool IsDog() const;

  Ref<SceneObject> dirtyFloor;
  bool isguize = true;  // the floor is a plane, not a mesh with an outline of its own
  Ref<SceneObject> dogPolishTs;
  Debouncer scrubbing_;                                             // its sound
  Ref<LoopingAudioPlayer> loopingAudioPlayer, loopingAudioPlayer1;  // scrubbing and pouring; the player's
};
