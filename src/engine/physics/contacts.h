#pragma once

#include <array>
#include <span>

#include "engine/physics/proxy.h"

namespace engine::physics {

class World;

// The pairs of colliders that touch, and the objects that were told about each contact. An object that got an
// enter gets exactly one exit, unless it was deactivated in between.
class Contacts {
 public:
  void Find(std::span<Proxy* const> changed, const World& world);
  void Dispatch();  // reports what Find has found: exits, then enters, then stays

  void End(Proxy& proxy);     // for a disabled collider: its exits follow in the next step
  void Forget(Proxy& proxy);  // for a dying collider: its exits come now, while others can still read it

 private:
  struct Pair {
    uint64_t key;                // both ids and the kind: a solid that becomes a trigger begins a new contact
    std::array<Proxy*, 2> ends;  // null once one of them has been destroyed
    bool solid;
    bool holds = true;  // during Find: whether they are known to be still touching
    bool ended = false;
    bool fresh = true;  // its enter has not been reported yet
    // The objects that were told of this contact: for each end, the collider's object and the body's object.
    std::array<std::array<Ref<SceneObject>, 2>, 2> listeners{};
  };

  void Test(Proxy& changed, Proxy& other);
  static void DispatchExit(const Pair& pair);
  static void DispatchEnter(Pair& pair);

  std::vector<Pair> touching_;  // sorted by key
  std::vector<Pair> begun_, gone_;
  bool anyEnded_ = false;
};

}  // namespace engine::physics
