#pragma once

#include "framework/debouncer.h"
#include "level/work/surface/scrubbing_role.h"

class LoopingAudioPlayer;

// One worker's scrubber, or a dog's paws. Polishing the floor fills the tank with dirty water. Emptying the
// tank into the can brings progress and gold.
class Src_RolePaint : public ScrubbingRole {
 public:
  float waterPercent = 0;  // how full the tank is, from 0 to 1

  // Called again when the player gets on or off the cart.
  void Init(BaseStepClass* step, Src_BaseRoleControl* worker, Grids grids);
  void SelfUpdate() override;
  void SelfFixedUpdate() override;
  void SelfOnTriggerEnter(Collider* other) override;
  void SelfOnTriggerExit(Collider* other) override;
  void SwitchOff() override;

  float m_totalPaintRatio() const override;
  void SwitchInit(float used) override;
  void RecoverGoods(bool isTrigger);  // pours the water into the can; without `isTrigger` it just vanishes
  void RecoverGoodsFromOther();       // empties the tank if the quick-recycle skill is in use
  void RefreshPaintProgress() override;
  Routine ProtectFastEnter();  // waits for two frames, then marks the tank as empty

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
  Debouncer scrubbing_;                                             // for the sound of scrubbing
  Ref<LoopingAudioPlayer> loopingAudioPlayer, loopingAudioPlayer1;  // for scrubbing and pouring; player only
};
