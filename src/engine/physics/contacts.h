#pragma once

#include <array>
#include <span>

#include "engine/physics/proxy.h"

namespace engine::physics {

class World;

// The pairs of colliders that touch, and the objects that were notified of each contact. An object that was
// notified of the start is also notified of the end, exactly once, unless it was deactivated in between.
class Contacts {
 public:
  void Find(std::span<Proxy* const> changed, const World& world);
  void Dispatch();  // reports what Find has found: exits, then enters, then stays

  void End(Proxy& proxy);     // for a disabled collider: the next step reports its exits
  void Forget(Proxy& proxy);  // for a destroyed collider: reports its exits now, while it can still be read

 private:
  struct Pair {
    uint64_t key;                // both ids and `solid`, so becoming a trigger starts a new contact
    std::array<Proxy*, 2> ends;  // both null once either is destroyed
    bool solid;
    bool holds = true;  // during Find: whether they are known to be still touching
    bool ended = false;
    bool fresh = true;  // its start has not been reported yet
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
