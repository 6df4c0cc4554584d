/*
 * Takes a pane through its stages of damage. A collision with a breaker raises the hit count,
 * shows the mesh for that count and locks out further hits. The end of the contact starts the
 * timer that lifts the lock again.
 */
#include "level/props/room_props.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/physics/collider.h"
#include "level/work/crash_tile_fragment.h"

namespace {

constexpr int kHitsToBreak = 2;
constexpr float kRecoverSeconds = 1.5f;

bool IsBreaker(const Collision& collision) {
  return collision.Object()->GetInChildren<TileBreakerCollider>();
}

}  // namespace

void GlassesOnRoomWaitCrash::Describe(Type<GlassesOnRoomWaitCrash>& type) {
  type.Fields<&GlassesOnRoomWaitCrash::Mesh_Glasses, &GlassesOnRoomWaitCrash::Cracking_Glasses,
              &GlassesOnRoomWaitCrash::Broken_Glasses, &GlassesOnRoomWaitCrash::Anim_Glasses,
              &GlassesOnRoomWaitCrash::crashDistance>();
  type.Call("__RecoverCrash__", &GlassesOnRoomWaitCrash::__RecoverCrash__);
}
DESCRIBED(GlassesOnRoomWaitCrash);

void GlassesOnRoomWaitCrash::OnStart() {
  isCrashDisable = false;
  crashCount = 0;
  UpdateGlassesState();
}

// Counts 0, 1 and 2 each leave just one of the three meshes visible. A count outside that range
// changes nothing.
void GlassesOnRoomWaitCrash::UpdateGlassesState() {
  if (crashCount < 0 || crashCount > kHitsToBreak) return;
  Mesh_Glasses->SetActive(crashCount == 0);
  Cracking_Glasses->SetActive(crashCount == 1);
  Broken_Glasses->SetActive(crashCount == kHitsToBreak);
}

void GlassesOnRoomWaitCrash::OnCollisionEnter(const Collision& collision) {
  if (!IsBreaker(collision) || isCrashDisable || crashCount >= kHitsToBreak) return;
  ++crashCount;
  isCrashDisable = true;
  UpdateGlassesState();
}

// The 1.5 seconds run from the end of the contact, so a breaker that stays pressed against the
// pane counts as one hit. The object is checked first because IsBreaker dereferences it.
void GlassesOnRoomWaitCrash::OnCollisionExit(const Collision& collision) {
  if (collision.Object() && IsBreaker(collision))
    Delay(this, kRecoverSeconds, [this] { __RecoverCrash__(); });
}

DESCRIBED(InRoomTrigger);
