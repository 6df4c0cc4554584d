/*
 * Builds the player's companions from the saved friends and pets. For each id, Join creates a
 * body, starts its control, puts it at the garden's starting point and adds it to the player's
 * employees. Only when all have joined does a second pass set their speeds and capacity, from
 * their base data and what they wear. The player, the garden and the level's PlayManager must
 * exist by then, and RoleData::friendDicData is shared with other code, so it is emptied before
 * each rebuild.
 */
#include "level/roles/friends_manager.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/physics/character_capsule.h"
#include "level/companions/ai_dog_behaviours.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_player_control.h"
#include "state/game_config.h"
#include "state/instance_manager.h"
#include "state/role_data.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr int kFriendId = 1;
constexpr int kFirstDogId = 101;
constexpr std::array kBreeds{"边牧", "德牧", "金毛"};

SceneObject* CreateBody(std::string_view name) {
  return InstanceManager::CreateObj(Concat("Assets/Game/Role/", name, ".prefab"),
                                    LayerManager::Instance()->RopeLayer);
}

SceneObject* CreateDog(std::string_view breed) {
  SceneObject* body = CreateBody("人物宠物_1");
  // All breeds share one body; only the model hung on its display node differs.
  InstanceManager::CreateObj(Concat("Assets/Arts/宠物/狗/", breed, ".prefab"),
                             body->FindInChildren("狗狗显示节点"));
  body->Add<AICom_DogAniBehaviour>();
  return body;
}

}  // namespace

void FriendsManager::Init() {
  CreateFriendList();
  InitFriendsSpeedAndCapacity();
}

void FriendsManager::CreateFriendList() {
  // Join skips ids found in this table, so entries left from an earlier build would keep those
  // companions from being created again.
  RoleData::friendDicData->clear();
  friendList.clear();
  if (GameData::isFriendAIOn) {
    for (int id : Msg_StaffToGreenhold::RoleFriends()) Join(id, ERelationship::Friend);
  }
  if (GameData::isPetAIOn) {
    for (int id : GameData::PetList()) Join(id, ERelationship::Dog);
  }
}

void FriendsManager::Join(int id, ERelationship relationship) {
  if (RoleData::friendDicData->Contains(id)) return;  // listed twice in the save
  Src_PlayerControl* companion = CreateFriend(id);
  if (!companion) return;
  if (relationship == ERelationship::Friend) {  // one of a couple; the player controls the other one
    // If the player controls role 0, the friend gets the female animations, otherwise the male
    // ones.
    companion->NeedInChildren<engine::Animator>()->SetController(
        GameData::CurrentControlRoleID() == 0 ? companion->AC_female : companion->AC_male);
  }
  // InitFriendsSpeedAndCapacity later looks up the companion's data under this ID.
  companion->ID = id;
  companion->Init();

  const PlayManager& level = *PlayManager::instance;
  const Ref<StaffMoveController> mover = companion->MoveCtr();
  mover->ForceSettingPosition(level.gardenLogic->playerBornPos);
  // The capsule is switched on only after the move, so that it takes effect at the starting point.
  mover->Controller()->SetEnabled(true);
  level.player->AddEmployee(companion, id, /*isInit=*/true, relationship);
  friendList.push_back(companion);
}

// A negative id gets the ordinary body without preparing any data here, 1 is the friend, and 101
// to 103 are the dogs in the order of kBreeds, so 102 is 德牧. A breed added at the end of kBreeds
// extends the range by itself; inserting one earlier would change the dogs behind existing ids.
Src_PlayerControl* FriendsManager::CreateFriend(int id) {
  SceneObject* body = nullptr;
  if (id < 0) {
    body = CreateBody("人物_1");
  } else if (id == kFriendId) {
    body = CreateBody("人物朋友_1");
    RoleData::InitGirlFriendData(id);
  } else if (id >= kFirstDogId && id < kFirstDogId + std::ssize(kBreeds)) {
    body = CreateDog(kBreeds[id - kFirstDogId]);
    RoleData::InitPetDogData(id);
  }
  return body ? body->GetInChildren<Src_PlayerControl>() : nullptr;
}

void FriendsManager::InitFriendsSpeedAndCapacity() {
  RoleData::InitBaseAndSkinData();
  // The test boost multiplies both speeds and the capacity before the skin is applied; turning
  // speeds stay as they are.
  const float boost = GameTest::isGirlFriendSuper ? *GameTest::girlFriendSuperSpdMultiplier : 1;
  const float animateRatio = NewConfig::data_commonConfig().baseAnimateRatio;
  for (const Ref<Src_PlayerControl> companion : friendList) {
    const EmployeeData data = RoleData::friendDicData->Get(companion->ID);
    const SkinData::RolePropertyAfterSkin worn = SkinData::GetSkinData(
        companion->ID, data.baseMoveSpeed * boost, data.workMoveSpeed * boost, data.Capacity * boost);
    IKAnimatorController& driver = *companion->playerMoveAndAnimatorController;
    // The animation speed follows the final movement speed, so the steps keep pace with it: a
    // speed of 4 and a ratio of 0.5 would give 2.
    driver.InitBaseSpeed(worn.moveSpd, data.baseTurnSpeed, worn.moveSpd * animateRatio);
    // Walking with something in the hands keeps the normal movement speed and changes only the
    // turning speed, while work has a movement speed of its own.
    driver.InitHandedSpeed(worn.moveSpd, data.nonWorkTurnSpeed, worn.moveSpd * animateRatio);
    driver.InitWorkSpeed(worn.workSpd, data.workTurnSpeed, worn.workSpd * animateRatio);
    companion->capacity = worn.capacity;
  }
}
