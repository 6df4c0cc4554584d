// Loose pieces, and the colliders with which workers touch them.
#pragma once

#include "framework/engine_names.h"

class BaseStepClass;
class Src_BaseRoleControl;

// Marks a loose piece. It can be picked up a moment after it appears.
class CrashTileFragment : public Component {
 public:
  CrashTileFragment* SetFragmentActiveTime(float seconds) {  // call it before the first frame
    fragmentActiveTime = seconds;
    return this;
  }

  bool isReadyRecycling = false;
  Ref<BaseStepClass> stepClass;
  float fragmentActiveTime = 1;

  static void Describe(Type<CrashTileFragment>& type);
  void OnStart() override;
};

// Added to a worker's two pick-up triggers, `sphereTriggerTrans` and `RecycleTrashChecker`. Reports the
// loose pieces that they touch to the step.
class RecycleTrigger : public Component {
 public:
  Ref<BaseStepClass> baseStepClass;
  Ref<Src_BaseRoleControl> role;

  void OnStart() override;
  void OnTriggerEnter(Collider* other) override { Offer(other); }
  void OnTriggerStay(Collider* other) override { Offer(other); }

 private:
  void Offer(Collider* other);
};

// Added to the edge of a worker's shovel or breaker. Reports the tiles that it hits to the step.
class TileBreakerCollider : public Component {
 public:
  Ref<BaseStepClass> baseStepClass;
  Ref<Src_BaseRoleControl> role;

  void OnStart() override;
  void OnFrame() override;
  void OnCollisionEnter(const Collision& collision) override;
};

// A tile that has been broken, and its fragments.
class BrokenTile : public Component {
 public:
  std::vector<Ref<CrashTileFragment>> crashTileFragments;

  static void Describe(Type<BrokenTile>& type);
};
