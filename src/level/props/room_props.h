// Things that a room's template may contain.
#pragma once

#include "framework/engine_names.h"

namespace engine {
class Animator;
}
class Src_BaseRoleControl;

// A pane that cracks at the first hit of a shovel's edge and breaks at the second.
class GlassesOnRoomWaitCrash : public Component {
 public:
  void UpdateGlassesState();
  void __RecoverCrash__() { isCrashDisable = false; }

  Ref<SceneObject> Mesh_Glasses, Cracking_Glasses, Broken_Glasses;
  Ref<engine::Animator> Anim_Glasses;
  float crashDistance = 0.1f;
  int crashCount = 0;
  bool isCrashDisable = false;  // ignores hits for a while after each one

  static void Describe(Type<GlassesOnRoomWaitCrash>& type);
  void OnStart() override;
  void OnCollisionEnter(const Collision& collision) override;
  void OnCollisionExit(const Collision& collision) override;
};

// Marks a room's trigger. It does nothing: the step's IsRoleInRoom knows who is inside.
class InRoomTrigger : public Component {
 public:
  struct STimeAndStatus {
    float time = 0;
    int status = 0;
    std::vector<int> roomTriggerId;
  };
  static inline PerRun<OrderedMap<Ref<Src_BaseRoleControl>, STimeAndStatus>> playerDelayTimeDir;
};
