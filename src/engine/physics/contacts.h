#pragma once

#include <array>
#include <span>

#include "engine/physics/proxy.h"

namespace engine::physics {

class World;

// The pairs of colliders that touch, and who has been told so. Whoever heard a contact begin hears it end
// exactly once, unless his object has been switched off in between.
class Contacts {
 public:
  void Find(std::span<Proxy* const> changed, const World& world);
  void Dispatch();  // what Find has found: exits, then enters, then stays

  void End(Proxy& proxy);     // it takes part no longer: the exits come in the next step
  void Forget(Proxy& proxy);  // it is being destroyed: the exits come now, while others can still look at it

 private:
  struct Pair {
    uint64_t key;                // both ids and the kind: a solid that turns trigger begins a new contact
    std::array<Proxy*, 2> ends;  // none once one of them has been destroyed
    bool solid;
    bool holds = true;  // during Find: it is known to go on
    bool ended = false;
    bool fresh = true;  // its enter has not been told yet
    // For each end, its own object and its body's, once they have been told.
    std::array<std::array<Ref<SceneObject>, 2>, 2> listeners{};
  };

  void Test(Proxy& changed, Proxy& other);
  static void DispatchExit(const Pair& pair);
  static void DispatchEnter(Pair& pair);

  std::vector<Pair> touching_;  // by key
  std::vector<Pair> begun_, gone_;
  bool anyEnded_ = false;
};

}  // namespace engine::physics
