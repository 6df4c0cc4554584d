/*
 * Lets a shock run from plate to plate: a loose plate that hits a neighbour calls its GotAffect
 * with one hop fewer, which shakes that one loose too.
 */
#include "level/work/break_ground/src_on_obj_tile_affect_around_tile.h"

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

namespace {
constexpr float kJoltSpeed = 1.4f;
}

void SrcOnObj_TileAffectAroundTile::OnWake() { _rb = Need<engine::RigidBody>(); }

void SrcOnObj_TileAffectAroundTile::GotAffect(int hopsLeft) {
  _affectNum = hopsLeft;
  if (!_rb || !_rb->IsKinematic()) return;
  _rb->SetKinematic(false);
  _rb->SetVelocity(kUp * kJoltSpeed);
}

void SrcOnObj_TileAffectAroundTile::OnCollisionEnter(const Collision& collision) {
  // A plate with 0 hops left is loose but passes nothing on.
  if (_affectNum <= 0 || !_rb || _rb->IsKinematic()) return;
  if (auto* other = collision.Object()->Get<SrcOnObj_TileAffectAroundTile>())
    other->GotAffect(_affectNum - 1);
}
