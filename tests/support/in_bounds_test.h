#pragma once

#include "engine/scene/scenes.h"
#include "level/dinosaur_park/player_hit.h"
#include "level/game_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/plot/house_generactor.h"
#include "level/roles/friends_manager.h"
#include "level/roles/src_player_control.h"
#include "staff/people/staff_friend_ctr.h"
#include "support/shopping_test.h"

// For tests that may be at home or at work in any frame. Nobody may leave the house's ground or the plot.
class InBoundsTestBase : public ShoppingTestBase {
 protected:
  static bool AtHome() {
    return engine::ActiveSceneName() == "Staff_MainScene" && Hub() && Hub()->curStaffScene;
  }
  static bool AtWork() { return PlayManager::instance && GameManager::gameStart(); }
  static SceneObject* Walker() {
    return AtHome()   ? Hub()->roleLogic->Object()
           : AtWork() ? PlayManager::instance->player->Object()
                      : nullptr;
  }

  void ExpectEverybodyInBounds() {
    if (AtHome()) {
      if (!Hub()->isConvertEnd) return;  // during a house change the player may still be at his old place
      ExpectInTheHouse(Walker());
      if (Hub()->friendCtr) ExpectInTheHouse(Hub()->friendCtr->Object());
    } else if (AtWork()) {
      ExpectOnThePlot(Walker());
      for (const Src_PlayerControl* companion : FriendsManager::Instance()->friendList) {
        if (companion) ExpectOnThePlot(companion->Object());
      }
    }
  }

 private:
  // How far a locked room's floor sticks out from under its walls.
  static constexpr float kDoorway = 0.3f;

  static bool StandsOn(const SceneObject* ground, Vec3 feet) {
    const Bounds box = Bounds::Around(kZero, kOne).Transformed(ground->WorldMatrix());
    const Vec3 beyond = glm::abs(feet - box.Centre()) - box.Extents();
    return std::abs(feet.y - box.max.y) < 0.6f && std::max(beyond.x, beyond.z) < 1e-3f;  // for rounding
  }

  void ExpectInTheHouse(const SceneObject* who) {
    if (!inside_ || !inside_->IsActive()) {
      inside_ = House()->Object()->FindInChildren("Plane_inside");
      outside_ = House()->Object()->FindInChildren("Plane_outside");
    }
    const Vec3 feet = who->Position();
    EXPECT_TRUE(StandsOn(inside_, feet) || StandsOn(outside_, feet)) << Concat(who->name, " at ", feet);
    EXPECT_LT(House()->GetInRoomId(feet, kDoorway), House()->curLockRoomId)
        << Concat(who->name, " at ", feet);
  }

  static void ExpectOnThePlot(const SceneObject* who) {
    const SceneObject* slab = MainGameScene::instance->houseGeneractor->airWallParent->FindChild("地面");
    const Vec3 place = who->Position();
    const bool isInTheAir = who->Get<SpecLevelImpact>();  // knocked over by a dinosaur
    EXPECT_TRUE(StandsOn(slab, isInTheAir ? Flat(place) : place)) << Concat(who->name, " at ", place);
  }

  Ref<SceneObject> inside_, outside_;  // the ground inside and outside the house
};
