#pragma once

#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "level/roles/cart_tools_logic.h"
#include "state/instance_manager.h"
#include "support/day_test.h"
#include "support/physics_props.h"

// A day on which the test puts the player directly at the places it needs.
class HandworkTest : public DayTest {
 protected:
  [[nodiscard]] bool Arrive(int day, const std::function<void()>& prepare = [] {}) {
    if (!OpenDay(day, Party::Alone, prepare)) return false;
    if (!MeetOwner()) return false;
    if (Box()) DestroyNow(Box()->Object());  // opening it would stop the game
    return PassGreeting();
  }

  // Puts the player there, facing +z.
  void StandAt(Vec3 place) {
    Player().Object()->SetPosition(Flat(place));
    Player().Object()->SetRotation(kNoRotation);
    Frames(3);
  }

  static SceneObject& Container() { return *Step().gardenLogic->currStepTs; }

  static CartToolsLogic* MountCart() {
    auto* cart = InstanceManager::CreateObj("Assets/Game/Role/工具车_1.prefab", Player().Object())
                     ->NeedInChildren<CartToolsLogic>();
    cart->InitToolCart();
    Player().InitTools(ERoleModelType::ToolCart, cart);
    Player().InitUpgradeTools();
    Step().UpgradeRoleAndToolCart();
    return cart;
  }

  // Creates just enough of a room for its stations.
  Src_LevelNode* AddRoomWithDoorAt(Vec3 door) {
    auto* room = Spawn("{}")->Add<Src_LevelNode>();
    room->Plane_OriginPlane = room->Object();
    room->doorObj = props::Node("door", door);
    Level().levelLogic = {room};
    return Step().levelNode = room;
  }
};
