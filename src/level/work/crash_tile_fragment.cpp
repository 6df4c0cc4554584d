/*
 * Turns a worker's physics contacts into calls on the step that was current when the component
 * started. The pick-up trigger sorts what it touches by layer and hands it over as a plain object
 * or as a fragment, while the breaker reports tiles it hits. A fragment's isReadyRecycling flag is
 * not checked here.
 */
#include "level/work/crash_tile_fragment.h"

#include "engine/assets/describe.h"
#include "engine/physics/collider.h"
#include "framework/tag_layer.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"

namespace {

// After the complaint it falls back to the player, so that the caller still has a role to pass on.
Src_BaseRoleControl* OwnerOf(const Component& part, std::string_view complaint) {
  if (auto* owner = part.GetInParents<Src_BaseRoleControl>()) return owner;
  Error(complaint);
  return PlayManager::instance->player;
}

}  // namespace

void CrashTileFragment::OnStart() {
  stepClass = PlayManager::instance->currentStepClass;
  if (!isReadyRecycling) Delay(this, fragmentActiveTime, [this] { isReadyRecycling = true; });
}

void CrashTileFragment::Describe(Type<CrashTileFragment>& type) {
  type.Fields<&CrashTileFragment::isReadyRecycling, &CrashTileFragment::fragmentActiveTime>();
}
DESCRIBED(CrashTileFragment);

void RecycleTrigger::OnStart() {
  role = OwnerOf(*this, "回收触发器没有找到角色");
  baseStepClass = PlayManager::instance->currentStepClass;
}

// Runs on entering and on staying, so the step can be offered the same piece repeatedly while the
// contact lasts.
void RecycleTrigger::Offer(Collider* other) {
  if (!baseStepClass) return;
  SceneObject* touched = other->Object();
  const int layer = touched->Layer();
  if (layer == TagLayer::layer_PHY_Player_Interact() || layer == TagLayer::layer_PHY_Player_Interact_No()) {
    baseStepClass->CollectSceneObject(touched, role);
  } else if (auto* fragment = touched->GetInParents<CrashTileFragment>()) {
    baseStepClass->CollectFragment(fragment, role);
  }
}

void TileBreakerCollider::OnStart() {
  role = OwnerOf(*this, "铲地板触发器没有找到角色");
  baseStepClass = PlayManager::instance->currentStepClass;
}

// Keeps the pitch but resets the local yaw and roll, which would otherwise build up.
void TileBreakerCollider::OnFrame() { Object()->SetLocalEuler({Object()->EulerAngles().x, 0, 0}); }

void TileBreakerCollider::OnCollisionEnter(const Collision& collision) {
  SceneObject* hit = collision.Object();
  if (baseStepClass && hit->tag == TagLayer::tag_Tile) baseStepClass->CleanTile(hit, role);
}
DESCRIBED(TileBreakerCollider);

void BrokenTile::Describe(Type<BrokenTile>& type) { type.Fields<&BrokenTile::crashTileFragments>(); }
DESCRIBED(BrokenTile);
