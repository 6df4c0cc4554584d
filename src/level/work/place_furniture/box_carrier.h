#pragma once

#include "level/roles/carrier.h"

class Src_BaseRoleControl;

// Added to a worker's object. The pile of furniture boxes in the worker's hands.
class BoxCarrier : public Carrier {
 public:
  void Init(Src_BaseRoleControl* worker) { role = worker; }

  // Fetch makes the box fly to the hands from its current position, DropIn makes it fall from above. Either
  // way, the box counts as carried before it arrives.
  void Fetch(SceneObject* box, float flightSpeed, std::function<void()> arrived);
  void DropIn(SceneObject* box, int numberInBatch);
  SceneObject* TakeTop();        // null if the hands are empty
  void InitTilesToRoleOrCart();  // call it after the worker has got on or off the cart

  void Clear() override;  // destroys the boxes
  void RefreshRoleHeadInfo() override;
  bool IsFull() const override;
  int HeldCount() const override { return static_cast<int>(boxes_.size()); }

 private:
  struct Box {
    Ref<SceneObject> object;
    Ref<SceneObject> flyingCopy;  // shown instead of the box until it has arrived
  };

  void Hang(SceneObject* box, int index, float aheadShare) const;

  Ref<Src_BaseRoleControl> role;
  std::vector<Box> boxes_;  // the last is on top
};
