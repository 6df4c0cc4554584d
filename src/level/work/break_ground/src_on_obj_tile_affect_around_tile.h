#pragma once

#include "framework/engine_names.h"

namespace engine {
class RigidBody;
}

// Added to each plate of hard ground. Once the plate is loose, it shakes loose the plates that it touches.
class SrcOnObj_TileAffectAroundTile : public Component {
 public:
  SrcOnObj_TileAffectAroundTile* SetAffectNum(int value) {
    _affectNum = value;
    return this;
  }
  void GotAffect(int hopsLeft);

  void OnWake() override;
  void OnCollisionEnter(const Collision& collision) override;

 private:
  int _affectNum = 0;  // how many more times the shock can spread from plate to plate
  Ref<engine::RigidBody> _rb;
};
