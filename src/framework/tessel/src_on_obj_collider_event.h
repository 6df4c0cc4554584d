/*
 * Turns the engine's contact callbacks into calls of handler chains that other code fills. Trigger
 * handlers also receive the object given to SetObj, so one handler can serve several relays and
 * still tell them apart. Collision and particle handlers get just what the engine passed.
 */
#pragma once

#include "framework/delegate.h"
#include "framework/engine_names.h"

namespace Tessel {

// Passes its object's contacts on to other code:
//
//   auto* relay = trigger->Add<SrcOnObj_ColliderEvent>()->SetObj(role);
//   relay->triggerEnterHandlers += {this, &Step::OnRoleEnters};
class SrcOnObj_ColliderEvent : public Component {
 public:
  using CollisionEventHandler = Delegate<const Collision&>;
  using TriggerEventHandler = Delegate<Collider*, SceneObject*>;  // the other collider; the object of SetObj
  using ParticleCollisionHandler = Delegate<SceneObject*>;

  // Returns the component itself, so that the call can follow Add directly. Until it is called,
  // trigger handlers get a null object.
  SrcOnObj_ColliderEvent* SetObj(SceneObject* selfObj) {
    _selfObj = selfObj;
    return this;
  }

  void OnCollisionEnter(const Collision& collision) override { collisionEnterHandlers(collision); }
  void OnCollisionExit(const Collision& collision) override { collisionExitHandlers(collision); }
  void OnTriggerEnter(Collider* other) override { triggerEnterHandlers(other, _selfObj); }
  void OnTriggerExit(Collider* other) override { triggerExitHandlers(other, _selfObj); }
  void OnParticleHit(SceneObject* other) override { particleHitHandlers(other); }

  DelegateChain<const Collision&> collisionEnterHandlers, collisionExitHandlers;
  DelegateChain<Collider*, SceneObject*> triggerEnterHandlers, triggerExitHandlers;
  DelegateChain<SceneObject*> particleHitHandlers;

 private:
  Ref<SceneObject> _selfObj;
};

}  // namespace Tessel

using Tessel::SrcOnObj_ColliderEvent;
