// The speeds and capacities of a level's characters. Speeds are in units per second, turn speeds in degrees
// per second.
#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

struct 步骤对应倍率表_Entity;

// The step table's row for one kind of work.
struct StepData {
  StepData() = default;
  explicit StepData(EnumGameStepType kind) : step(EnumName(kind)) {}

  const 步骤对应倍率表_Entity& data() const;
  float capacity_player() const;
  float moveSpeed_player() const;
  float workSpeed_player() const;
  float capacity() const;
  float capacity_ai() const;
  float moveSpeed_ai() const;
  float workSpeed_ai() const;

  std::string step;
};

// The player's upgrade levels. They count only while the level scene runs in test mode.
struct BaseData {
  static constexpr uint64_t kNoPrice = UINT64_MAX;  // for upgrade levels that can't be bought

  float capacity() const;
  float speed() const;
  float turn() const;
  float anime() const { return speed(); }

  float power_speed() const;
  float power_capacity() const;
  uint64_t power_price() const;
  uint64_t speed_price() const;
  uint64_t capacity_price() const { return 1; }
  float min_price() const;

  int strengthLevel = 1;
  int capacityLevel = 1;
  int speedLevel = 1;
  StepData stepData;
};

struct HireData {
  int cost() const;  // in the current level's city
  std::array<int, 5> costs() const;

  int id = 0;
};

struct FriendData {
  int id = 0;
};

// A companion's numbers. The prefixes say when a speed applies: base with empty hands, nonWork with a tool
// in hand, work while working.
struct EmployeeData {
  float Capacity = 0;
  float baseMoveSpeed = 0, baseTurnSpeed = 0, baseAnimSpeed = 0;
  float nonWorkMoveSpeed = 0, nonWorkTurnSpeed = 0, nonWorkAnimSpeed = 0;
  float workMoveSpeed = 0, workTurnSpeed = 0, workAnimSpeed = 0;
};

// Marks a hired worker.
class Employee : public Component {};

class SkinData {
 public:
  struct RolePropertyAfterSkin {
    float moveSpd = 0, workSpd = 0, capacity = 0;                                      // with skins
    float mul_moveSpd = 0, mul_workSpd = 0, mul_capacity = 0;                          // the skins' factors
    float baseMoveSpd = 0, baseWorkSpd = 0, baseNonWorkMoveSpd = 0, baseCapacity = 0;  // without skins
    float nonWorkMoveSpeed = 0;  // unused: see baseNonWorkMoveSpd
  };

  // Applies the bonuses of the skins that are visible on the role. Pass 0 for a number that isn't needed.
  static RolePropertyAfterSkin GetSkinData(int roleId, float moveSpd, float workSpd, float capacity);
};

// The numbers of the current level's characters. They are set up again for every level.
class RoleData {
 public:
  static void InitData(const BaseData& base, const StepData& step);
  static void InitGirlFriendData(int friendId);  // these two throw if the id already exists
  static void InitPetDogData(int dogId);
  static void InitBaseAndSkinData();  // call it after adding all companions

  static float baseMoveSpeed() { return baseData->speed(); }
  static float baseAnimSpeed() { return baseData->speed(); }
  static float baseTurnSpeed() { return baseData->turn(); }
  static float nonWorkMoveSpeed() { return baseData->speed(); }
  static float nonWorkAnimSpeed() { return baseData->speed(); }
  static float nonWorkTurnSpeed() { return baseData->turn(); }
  static float workMoveSpeed();
  static float workAnimSpeed() { return baseData->speed(); }
  static float workTurnSpeed() { return baseData->turn(); }
  static float capacity() { return baseData->capacity(); }

  static inline PerRun<BaseData> baseData;
  static inline PerRun<StepData> stepData;
  static inline PerRun<std::vector<HireData>> hireData;  // one for each row of 员工属性表
  static inline PerRun<OrderedMap<int, EmployeeData>> friendDicData;
  static inline PerRun<SkinData::RolePropertyAfterSkin> BaseAndSkinData;  // the player's numbers
  static inline PerRun<OrderedMap<int, SkinData::RolePropertyAfterSkin>> FriendDicBaseAndSkinData;
};
