// Loose pieces, and what a worker touches them with.
#pragma once

#include "framework/engine_names.h"

class BaseStepClass;
class Src_BaseRoleControl;

// Marks a piece that lies about. It can be picked up a moment after it appears.
class CrashTileFragment : public Component {
 public:
  CrashTileFragment* SetFragmentActiveTime(float seconds) {  // before its first frame
    fragmentActiveTime = seconds;
    return this;
  }

  bool isReadyRecycling = false;
  Ref<BaseStepClass> stepClass;
  float fragmentActiveTime = 1;

  static void Describe(Type<CrashTileFragment>& type);
  void OnStart() override;
};

// On a worker's pick-up sphere and fan: offers the step whatever it touches.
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

// On the shovel's edge: breaks the tiles that it hits.
class TileBreakerCollider : public Component {
 public:
  Ref<BaseStepClass> baseStepClass;
  Ref<Src_BaseRoleControl> role;

  void OnStart() override;
  void OnFrame() override;
  void OnCollisionEnter(const Collision& collision) override;
};

// A tile that lies in pieces.
class BrokenTile : public Component {
 public:
  std::vector<Ref<CrashTileFragment>> crashTileFragments;

  static void Describe(Type<BrokenTile>& type);
};
