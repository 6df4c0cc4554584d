/*
 * Keeps the list of touching collider pairs up to date and notifies the objects concerned. Find
 * tests the colliders that changed, moves pairs that parted to gone_ and adds new ones to
 * touching_; Dispatch then reports both. Between passes, End marks the pairs of a disabled
 * collider and leaves their exits to the next pass, while Forget reports them at once and clears
 * the pair's pointers. Find reads the pointers of pairs without the mark, so End has to run before
 * Forget.
 */
#include "engine/physics/contacts.h"

#include "engine/physics/world.h"
#include "engine/scene/lifecycle.h"

namespace engine::physics {
namespace {

// Contacts of solid colliders end at a larger distance than they begin, because the gap between two
// colliders at rest varies slightly.
constexpr float kSolidsTouchWithin = 0.01f;
constexpr float kSolidsPartBeyond = 0.03f;

SceneObject* BodyObjectOf(const Proxy& proxy) {
  // Null if the body sits on the collider's own object, which would otherwise be notified twice of
  // one contact.
  SceneObject* object = proxy.body ? proxy.body->component.Object() : nullptr;
  return object == proxy.collider.Object() ? nullptr : object;
}

bool HearsCollisions(const Proxy& proxy) {
  const auto hears = [](const SceneObject* object) {
    return object && (Lifecycle::MayListen(object, Callback::OnCollisionEnter) ||
                      Lifecycle::MayListen(object, Callback::OnCollisionExit));
  };
  return hears(proxy.collider.Object()) || hears(BodyObjectOf(proxy));
}

}  // namespace

void Contacts::Find(std::span<Proxy* const> changed, const World& world) {
  if (changed.empty() && !anyEnded_) return;
  anyEnded_ = false;

  // A pair with two unchanged ends still touches and needs no test. The mark is checked first,
  // because Forget leaves null ends in marked pairs.
  for (Pair& pair : touching_) pair.holds = !pair.ended && !pair.ends[0]->changed && !pair.ends[1]->changed;
  for (Proxy* proxy : changed) {
    btDbvtVolume box = proxy->shape.Box();
    box.Expand({kSolidsPartBeyond, kSolidsPartBeyond, kSolidsPartBeyond});
    world.ForEachNear(box, world.rules.CollidingWith(proxy->layer), [&](Proxy& other) {
      // If both changed, the pair is tested in the turn of the lower id. With 3 and 7 both
      // changed, 7 skips 3; otherwise a new pair would be added twice.
      const bool hasItsOwnTurn = other.changed && other.id < proxy->id;
      // Colliders with the same carrier belong to one body or character, or are both static.
      if (!hasItsOwnTurn && other.carrier != proxy->carrier) Test(*proxy, other);
    });
  }

  std::erase_if(touching_, [&](const Pair& pair) {
    if (pair.holds) return false;
    if (!pair.ends[0]) return true;  // Forget has already ended it
    for (Proxy* end : pair.ends) --end->contactCount;
    gone_.push_back(pair);
    return true;
  });
  if (begun_.empty()) return;
  for (const Pair& pair : begun_) {
    for (Proxy* end : pair.ends) ++end->contactCount;
    touching_.push_back(pair);
  }
  begun_.clear();
  // Erasing kept the order, but new pairs were added at the end, and Test searches the list by
  // key.
  std::ranges::sort(touching_, {}, &Pair::key);
}

void Contacts::Test(Proxy& changed, Proxy& other) {
  const bool solid = !changed.trigger && !other.trigger;
  if (solid && !HearsCollisions(changed) && !HearsCollisions(other)) return;

  Proxy& a = changed.id < other.id ? changed : other;
  Proxy& b = changed.id < other.id ? other : changed;
  // For solid colliders with ids 3 and 7, this is 3 << 33 plus 15. The lower id leads, so both
  // orders of the arguments give the same key.
  const uint64_t key = uint64_t{a.id} << 33 | uint64_t{b.id} << 1 | solid;
  const auto known = std::ranges::lower_bound(touching_, key, {}, &Pair::key);
  // A marked pair is left to be erased. If its colliders touch again, they start a new pair with
  // the same key, so both the exit and the enter are reported.
  if (known != touching_.end() && known->key == key && !known->ended) {
    known->holds = a.shape.Touches(b.shape, solid ? kSolidsPartBeyond : 0);
    return;
  }
  // A solid contact can't begin just because a static collider changed in some way other than
  // moving.
  if (solid && !a.moved && !b.moved && !a.IsDynamic() && !b.IsDynamic()) return;
  if (a.shape.Touches(b.shape, solid ? kSolidsTouchWithin : 0)) begun_.push_back({key, {&a, &b}, solid});
}

// Listeners may disable or destroy any collider. That only marks its pairs, so the lists keep their length
// during these loops.
void Contacts::Dispatch() {
  for (const Pair& pair : gone_) DispatchExit(pair);
  gone_.clear();
  for (Pair& pair : touching_) {
    if (std::exchange(pair.fresh, false)) DispatchEnter(pair);
  }
  for (const Pair& pair : touching_) {
    if (pair.solid) continue;
    for (int end = 0; end < 2; ++end) {
      for (SceneObject* listener : pair.listeners[end]) {
        if (!listener) continue;
        Lifecycle::Dispatch(listener, Callback::OnTriggerStay, [&](Component* component) {
          // Checked for each component, because an earlier one may have ended the contact and
          // Forget may have cleared the ends.
          if (!pair.ended) component->OnTriggerStay(&pair.ends[1 - end]->collider);
        });
      }
    }
  }
}

void Contacts::DispatchEnter(Pair& pair) {
  for (int end = 0; end < 2; ++end) {
    for (int which = 0; which < 2 && !pair.ended; ++which) {
      Proxy& own = *pair.ends[end];
      Collider* other = &pair.ends[1 - end]->collider;
      SceneObject* listener = which == 0 ? own.collider.Object() : BodyObjectOf(own);
      if (!listener) continue;
      // Recorded before the call, so that the exit still reaches this listener if its own callback
      // ends the contact.
      pair.listeners[end][which] = listener;
      Lifecycle::Dispatch(listener, pair.solid ? Callback::OnCollisionEnter : Callback::OnTriggerEnter,
                          [&](Component* component) {
                            if (!other->IsAlive()) return;
                            if (pair.solid) return component->OnCollisionEnter({other});
                            component->OnTriggerEnter(other);
                          });
    }
  }
}

void Contacts::DispatchExit(const Pair& pair) {
  for (int end = 0; end < 2; ++end) {
    Collider* other = &pair.ends[1 - end]->collider;
    for (SceneObject* listener : pair.listeners[end]) {
      if (!listener) continue;
      Lifecycle::Dispatch(listener, pair.solid ? Callback::OnCollisionExit : Callback::OnTriggerExit,
                          [&](Component* component) {
                            if (pair.solid) return component->OnCollisionExit({other});
                            component->OnTriggerExit(other);
                          });
    }
  }
}

void Contacts::End(Proxy& proxy) {
  if (proxy.contactCount == 0) return;
  anyEnded_ = true;
  for (Pair& pair : touching_) {
    if (pair.ends[0] != &proxy && pair.ends[1] != &proxy) continue;
    pair.ended = true;
    // An inactive listener isn't notified of the end. If it is activated again, even before the next step, it
    // is notified of a new contact.
    for (Ref<SceneObject>& listener : pair.listeners[pair.ends[1] == &proxy]) {
      if (listener && !listener->IsActive()) listener = nullptr;
    }
  }
}

void Contacts::Forget(Proxy& proxy) {
  for (Pair& pair : touching_) {
    if (proxy.contactCount == 0) return;
    if (pair.ends[0] != &proxy && pair.ends[1] != &proxy) continue;
    // The copy keeps the pointers for the report. The pair itself is cleared first, so a callback
    // that leads back here doesn't report it again.
    const Pair last = pair;
    for (Proxy*& end : pair.ends) {
      --end->contactCount;
      end = nullptr;
    }
    if (!Lifecycle::SceneIsEnding()) DispatchExit(last);
  }
}

}  // namespace engine::physics
