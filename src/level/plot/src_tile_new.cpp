/*
 * Turns a tile's slot into an invisible trigger and back into a solid, visible tile.
 */
#include "level/plot/src_tile_new.h"

#include "engine/graphics/renderer.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "framework/tag_layer.h"

void Src_TileNew::HideTileRender() {
  isShow = false;
  Need<engine::Renderer>()->SetEnabled(false);
  Object()->SetLayer(TagLayer::layer_PHY_Tile());
  if (auto* body = Get<engine::RigidBody>()) body->SetKinematic(true);
  _collider = Get<Collider>();
  if (!_collider) _collider = Add<engine::BoxCollider>();
  _collider->SetTrigger(true);
}

void Src_TileNew::ShowTileRender() {
  isShow = true;
  Need<engine::Renderer>()->SetEnabled(true);
  Object()->SetLayer(TagLayer::layer_PHY_Stand_Tile());
  // The collider is only known after HideTileRender, so a slot that was never hidden keeps its
  // collider as it is.
  if (_collider) _collider->SetTrigger(false);
  Destroy(Object()->Child(0));
}
