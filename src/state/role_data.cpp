/*
 * Works out the speeds and capacities of the player and the companions from table rows, worn skins
 * and, in test mode, upgrade levels. InitData has to run first, because adding a companion reads
 * the step row that it stores; InitBaseAndSkinData then derives the skinned numbers from
 * friendDicData. The player's getters look at the outfit again on each call. BaseAndSkinData and
 * FriendDicBaseAndSkinData, by contrast, are snapshots, so a later change of clothes doesn't reach
 * them.
 */
#include "state/role_data.h"

#include <stdexcept>

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/assets/describe.h"
#include "state/game_config.h"
#include "state/level_test_mode.h"
#include "state/save/equipment_manager.h"
#include "state/save/game_data.h"
#include "state/save/saved_amount.h"
#include "state/tables/new_config.h"

namespace {

constexpr int kPlayerRole = 0;
constexpr float kFriendTurnSpeed = 2000;
constexpr float kDogTurnSpeed = 700;
constexpr float kWorkTurnSpeed = 360;

struct SkinFactors {
  float speed = 1;
  float capacity = 1;
};

// Work steps call this every frame, so it neither logs nor allocates.
SkinFactors FactorsOf(int roleId) {
  // The bonuses follow the visible clothes: while the player controls companion 3, role 0 gets the
  // factors of 3's outfit, and 3 gets those of role 0.
  const RoleSkinData worn =
      Msg_StaffToGreenhold::GetRoleSkinDataById(EquipmentManager::Instance()->GetUsingSkinRoleID(roleId));
  // A suit's id is also in Cloth and Pants. It is counted once, as the top, or its bonus would be
  // added twice.
  const int top = worn.isJumpsuit ? worn.JumpsuitID : worn.Cloth;
  const int trousers = worn.isJumpsuit ? RoleSkinData::kNothing : worn.Pants;

  SkinFactors factors;
  for (int id : {worn.Hat, top, trousers, worn.Shoes}) {
    // An empty slot holds -1 and finds no item, so it adds nothing.
    const 道具表_Entity* item = NewConfig::data_Items().Items.Get(id);
    if (!item) continue;
    const 道具皮肤表_Entity& bonus = NewConfig::data_ItemSkins().ItemSkins.At(item->property);
    // Percentages are added up, not multiplied: a hat with 10 and shoes with 5 give 1 + 0.10 +
    // 0.05 = 1.15. The two checks are independent, so a type that contains both words raises both
    // factors.
    if (bonus.attributeType.find("Speed") != std::string::npos) factors.speed += bonus.attributeValue * 0.01f;
    if (bonus.attributeType.find("Capacity") != std::string::npos)
      factors.capacity += bonus.attributeValue * 0.01f;
  }
  return factors;
}

// In test mode, upgrade level 3 triples a number; otherwise the level has no effect.
float LevelFactor(int upgradeLevel) { return LevelTestMode::isOn ? upgradeLevel : 1; }

const 属性倍率表_Entity& RowOfLevel(int level) { return NewConfig::data_Base_New().Base_New.At(level); }

// The member pointer picks the price column. A level without a row, such as one past the end of
// the table, costs kNoPrice.
uint64_t PriceAt(int level, std::string 属性倍率表_Entity::* column) {
  const 属性倍率表_Entity* row = NewConfig::data_Base_New().Base_New.Get(level);
  return row ? ParseAmount(row->*column) : BaseData::kNoPrice;
}

void AddCompanion(int id, float capacity, float moveSpeed, float turnSpeed, float workSpeed,
                  float workTurnSpeed) {
  // Assigning through the index would silently replace the first record, so friendDicData must
  // have lost an id before that id is added again.
  if (RoleData::friendDicData->Contains(id))
    throw std::logic_error(Concat("companion ", id, " is there already"));
  (*RoleData::friendDicData)[id] = {
      .Capacity = capacity,
      .baseMoveSpeed = moveSpeed,
      .baseTurnSpeed = turnSpeed,
      .baseAnimSpeed = moveSpeed,
      .nonWorkMoveSpeed = moveSpeed,
      .nonWorkTurnSpeed = RoleData::nonWorkTurnSpeed(),
      .nonWorkAnimSpeed = moveSpeed,
      .workMoveSpeed = workSpeed,
      .workTurnSpeed = workTurnSpeed,
      .workAnimSpeed = moveSpeed,
  };
}

}  // namespace

DESCRIBED(Employee);

const 步骤对应倍率表_Entity& StepData::data() const { return NewConfig::data_Step().Step.At(step); }
float StepData::capacity_player() const { return data().capacity_player; }
float StepData::moveSpeed_player() const { return data().moveSpeed_player; }
float StepData::workSpeed_player() const { return data().workSpeed_player; }
float StepData::capacity() const { return data().capacity; }
float StepData::capacity_ai() const { return data().capacity_ai; }
float StepData::moveSpeed_ai() const { return data().moveSpeed_ai; }
float StepData::workSpeed_ai() const { return data().workSpeed_ai; }

// The three factors multiply: skins worth 1.2, a table capacity of 10 and a level factor of 1 give
// 12.
float BaseData::capacity() const {
  return FactorsOf(kPlayerRole).capacity * stepData.capacity_player() * LevelFactor(capacityLevel);
}

float BaseData::speed() const {
  return FactorsOf(kPlayerRole).speed * stepData.moveSpeed_player() * LevelFactor(speedLevel);
}

float BaseData::turn() const { return NewConfig::CommonValue("base_turn"); }
float BaseData::power_speed() const { return RowOfLevel(strengthLevel).power_speed; }
float BaseData::power_capacity() const { return RowOfLevel(strengthLevel).power_capacity; }
uint64_t BaseData::power_price() const { return PriceAt(strengthLevel, &属性倍率表_Entity::power_price); }
uint64_t BaseData::speed_price() const { return PriceAt(speedLevel, &属性倍率表_Entity::speed_price); }

// The result is at most 1, because capacity_price is a constant 1. For the same reason kNoPrice
// never gets as far as the cast.
float BaseData::min_price() const {
  return static_cast<float>(std::min({power_price(), capacity_price(), speed_price()}));
}

// Cities count from 1, so city 2 takes cost2 at index 1. Without a current level the city is 0,
// and that, like city 6, falls back to cost5.
int HireData::cost() const {
  const std::array<int, 5> byCity = costs();
  const 新关卡表_Entity* level = GameData::currentConfLevel;
  const int city = level ? level->city : 0;
  return city >= 1 && city <= std::ssize(byCity) ? byCity[city - 1] : byCity.back();
}

std::array<int, 5> HireData::costs() const {
  const 员工属性表_Entity& row = NewConfig::data_Hire().Hire.At(id);
  return {row.cost1, row.cost2, row.cost3, row.cost4, row.cost5};
}

// One speed factor serves both walking and working: with 1.15, a moveSpd of 4 becomes 4.6. The
// inputs are returned too, so callers can compare.
SkinData::RolePropertyAfterSkin SkinData::GetSkinData(int roleId, float moveSpd, float workSpd,
                                                      float capacity) {
  const SkinFactors factors = FactorsOf(roleId);
  const RolePropertyAfterSkin result{
      .moveSpd = factors.speed * moveSpd,
      .workSpd = factors.speed * workSpd,
      .capacity = factors.capacity * capacity,
      .mul_moveSpd = factors.speed,
      .mul_workSpd = factors.speed,
      .mul_capacity = factors.capacity,
      .baseMoveSpd = moveSpd,
      .baseWorkSpd = workSpd,
      .baseNonWorkMoveSpd = moveSpd,
      .baseCapacity = capacity,
      .nonWorkMoveSpeed = moveSpd,
  };
  if (roleId == kPlayerRole)
    Log("Player moveSpd ", result.moveSpd, ", workSpd ", result.workSpd, ",capacity ", result.capacity);
  return result;
}

// `base` carries its own StepData, which speed() and capacity() read, while workMoveSpeed and the
// companions read `step`. Both have to name the same kind of work. The snapshot leaves upgrade
// levels out.
void RoleData::InitData(const BaseData& base, const StepData& step) {
  baseData = base;
  stepData = step;
  BaseAndSkinData = SkinData::GetSkinData(kPlayerRole, step.moveSpeed_player(), step.workSpeed_player(),
                                          step.capacity_player());
  hireData->clear();
  for (const 员工属性表_Entity& row : NewConfig::data_Hire().Hire) hireData->push_back({row.id});
}

// The test switch isGirlFriendSuper raises the turn speed at work from 360 to 2000, the same as
// with empty hands.
void RoleData::InitGirlFriendData(int friendId) {
  const 步骤对应倍率表_Entity& row = stepData->data();
  AddCompanion(friendId, row.capacity_ai, row.moveSpeed_ai, kFriendTurnSpeed, row.workSpeed_ai,
               GameTest::isGirlFriendSuper ? kFriendTurnSpeed : kWorkTurnSpeed);
}

void RoleData::InitPetDogData(int dogId) {
  const 步骤对应倍率表_Entity& row = stepData->data();
  AddCompanion(dogId, row.capacity_dog, row.moveSpeed_dog, kDogTurnSpeed, row.workSpeed_dog, kWorkTurnSpeed);
}

// Starts from an empty map, so it can be called again after a companion is added or changes
// clothes.
void RoleData::InitBaseAndSkinData() {
  FriendDicBaseAndSkinData->clear();
  for (const auto& [id, numbers] : *friendDicData) {
    (*FriendDicBaseAndSkinData)[id] =
        SkinData::GetSkinData(id, numbers.baseMoveSpeed, numbers.workMoveSpeed, numbers.Capacity);
  }
}

// Grows with strengthLevel, whereas baseData->speed() grows with speedLevel.
float RoleData::workMoveSpeed() {
  return FactorsOf(kPlayerRole).speed * stepData->workSpeed_player() * LevelFactor(baseData->strengthLevel);
}
