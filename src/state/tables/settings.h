// The designers' settings, one record per file. The values here are the defaults.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "state/tables/enums.h"

struct SExchangeAssembleData {
  ECurrencyType cost_currencyType = ECurrencyType::None;
  int cost_amount = 0;
  ECurrencyType reward_currencyType = ECurrencyType::None;
  int reward_amount = 0;

  static void Describe(engine::Type<SExchangeAssembleData>& type);
};

struct 通用配置 : engine::Asset {
  float baseAnimateRatio = 1;  // animation speed for each unit of move speed
  SExchangeAssembleData exchangeDiamondToCoins{ECurrencyType::Diamond, 10, ECurrencyType::Coins, 30};

  static void Describe(engine::Type<通用配置>& type);
};

struct BaseSkillData {
  int ID = 0;  // the item's id
  int weight = 0;
  uint64_t coins = 0;  // price of one use when the player has none left

  static void Describe(engine::Type<BaseSkillData>& type);
};

struct 技能道具配置 : engine::Asset {
  int skill_unlock_level = 1;
  int skill_box_max_count = 1;
  int skill_box_percent = 10;
  int skill_box_protect_level_count = 9;
  BaseSkillData skill_1_data{101, 40, 0};  // 快速补给
  float skill_1_value = 0;
  float skill_1_water_down_percent = 0;
  BaseSkillData skill_2_data{102, 40, 0};  // 快速回收
  float skill_2_percent = 0;
  BaseSkillData skill_3_data{103, 20, 0};  // 属性提升
  float skill_3_capacity_value = 0;
  float skill_3_speed_value = 0;
  float skill_3_duration_time = 0;

  static void Describe(engine::Type<技能道具配置>& type);
};

// Labels of the advert placements, and what adverts and coupons are worth.
struct 广告点名称配置 : engine::Asset {
  std::string End_Multiple_Rewards = "End_Multiple_Rewards";
  std::string Extra_Gift = "Extra_Gift";
  std::string Shop_Rewards = "Shop_Rewards";
  std::string Special_End_Multiple_Rewards = "Special_End_Multiple_Rewards";
  std::string Special_Order_Reduce_CD = "Special_Order_Reduce_CD";
  std::string Special_Order_Overtime = "Special_Order_Overtime";
  std::string Main_Task_Multiple_Rewards = "Main_Task_Multiple_Rewards";
  std::string Activity_Exchange_Skin = "Activity_Exchange_Skin";
  std::string Furniture_Buy = "Furniture_Buy";
  std::string Skin_Collect_Reward = "Skin_Collect_Reward";
  int multiRewardsAdStartLevel = 2;
  int noThanksAdStartLevel = 7;
  float noThanksDelayTime = 0.5f;
  int Main_Task_Multiple_Value = 2;
  int Completed_Multiple_Value = 3;
  int Cross_Promo_StartLevel = 4;
  uint64_t AdCoupon_Price = 1;  // coupons that replace one advert
  uint64_t AdCoupon_StoryGetNum = 3;
  uint64_t SkinManualRewardCD = 60;  // seconds

  static void Describe(engine::Type<广告点名称配置>& type);
};

// Distances from the listener. Up to its `_Min` distance, a sound has full volume. From the distance without
// `_Min` on, it is silent.
struct 音量衰减距离配置 : engine::Asset {
  float dis_Dino_Min = 5;
  float dis_Trex = 10;
  float dis_Raptor = 10;
  float dis_Triceratops = 10;
  float dis_Stegosaurus = 10;
  float dis_Brontosaurus = 10;
  float dis_FountainFlow_Min = 1;
  float dis_FountainFlow = 8;
  float dis_DogBark_Min = 1;
  float dis_DogBark = 16;

  static void Describe(engine::Type<音量衰减距离配置>& type);
};

struct Shop商店配置 : engine::Asset {
  double refreshPropTime = 14400;  // seconds

  static void Describe(engine::Type<Shop商店配置>& type);
};

// The staff house.
struct Meta配置 : engine::Asset {
  float baseMajorMoveSpeed = 1;
  float baseMajorRotateSpeed = 720;
  float baseNpcMoveSpeed = 1;
  float baseNPCRotateSpeed = 720;
  float basePetMoveSpeed = 4;
  float basePetRotateSpeed = 720;
  float innerRadius = 2;      // within it, the price tag of a partly bought furniture group is fully visible
  float outerRadius = 3;      // within it, the price tag of a partly bought furniture group is half visible
  int unlockTaskAchieve = 3;  // the day on which the tasks begin
  std::vector<std::string> refreshHourTimeList{"00:00:00", "12:00:00"};  // local times of new skin offers
  int exchangeNeedCountGreen = 4;
  int exchangeNeedCountBlue = 4;
  int exchangeCoinPrice = 30;

  static void Describe(engine::Type<Meta配置>& type);
};

struct SHouseData {
  std::string houseId;  // the house's number follows the first "_"

  static void Describe(engine::Type<SHouseData>& type);
};

struct MetaHouse配置 : engine::Asset {
  std::vector<SHouseData> houseList;  // in the order in which they are bought

  static void Describe(engine::Type<MetaHouse配置>& type);
};

struct 礼包配置 : engine::Asset {
  int extra_gift_count = 3;
  int extra_gift_diamon_price = 3;
  std::vector<int> gift_white_list;
  std::vector<int> extra_gift_content;
  std::vector<int> free_extra_gift;

  static void Describe(engine::Type<礼包配置>& type);
};

// Special orders. Times are in seconds.
struct 特殊关卡广告配置 : engine::Asset {
  int order_cd = 43200;
  int coin_price = 5;
  int coin_reduce_time = 7200;
  int rv_reduce_time = 7200;
  int rv_viewable_count = 5;
  int rv_viewable_cd = 60;
  int dino_coin_cost = 50;

  static void Describe(engine::Type<特殊关卡广告配置>& type);
};

struct AssetPathSO : engine::Asset {
  std::vector<std::string> pathList;  // the skin models that exist

  static void Describe(engine::Type<AssetPathSO>& type);
};
