// The designers' tables. Each has a row type, with the columns of its file in order, and a table type.
#pragma once

#include <string>

#include "state/tables/designer_table.h"
#include "state/tables/enums.h"

// Props that turn up at random in a level.
struct 随机道具表_Entity {
  int id = 0;
  std::string name;
  std::string step;
  std::string item_name;
  std::string des1;
  std::string num;
  int unlock = 0;
  float trigger = 0;
  float trigger_after = 0;
  float weight = 0;
  int free = 0;
  int diamond = 0;
  int diamond_cost = 0;
  float time = 0;
  std::string type;
  int order = 0;

  static void Describe(engine::Type<随机道具表_Entity>& type);
};
struct 随机道具表 : DesignerTable<随机道具表, 随机道具表_Entity> {
  const TableRows<随机道具表_Entity>& Items = rows;
};

// Speeds, capacities and texts of a kind of work.
struct 步骤对应倍率表_Entity {
  std::string id;  // name of an EnumGameStepType
  std::string step_desc;
  std::string guide_desc;
  int capacity_player = 0;
  float item_spacing = 0;
  float moveSpeed_player = 0;
  float workSpeed_player = 0;
  int capacity_ai = 0;
  float moveSpeed_ai = 0;
  float workSpeed_ai = 0;
  int capacity_dog = 0;
  float moveSpeed_dog = 0;
  float workSpeed_dog = 0;
  std::string task_none_desc;
  std::string task_time_desc;
  std::string task_flower_desc;
  std::string task_sleep_desc;
  float capacity = 0;
  float speed1_base = 0;
  float speed1_ani = 0;
  float speed1_turn = 0;
  float speed2_base = 0;
  float speed2_ani = 0;
  float speed2_turn = 0;
  int drop = 0;
  float guide = 0;
  float capacity_ai_old = 0;
  float speed1_base_ai = 0;
  float speed1_ani_ai = 0;
  float speed1_turn_ai = 0;
  float speed2_base_ai = 0;
  float speed2_ani_ai = 0;
  float speed2_turn_ai = 0;
  float next_level = 0;

  static void Describe(engine::Type<步骤对应倍率表_Entity>& type);
};
struct 步骤对应倍率表 : DesignerTable<步骤对应倍率表, 步骤对应倍率表_Entity> {
  const TableRows<步骤对应倍率表_Entity>& Step = rows;
};

// Tools and what their upgrades bring.
struct 工具表_Entity {
  int id = 0;  // number of an EToolsType
  std::string name;
  int priority = 0;
  std::string icon;
  std::string des1;
  std::string des2;
  int cost = 0;
  int cost_lvup = 0;
  std::string rankup_lv;  // levels at which the tool's rank rises, such as "5,10"
  float effect_base = 0;
  float effect_up = 0;
  std::string rankup_up;  // the bonus of each rank

  static void Describe(engine::Type<工具表_Entity>& type);
};
struct 工具表 : DesignerTable<工具表, 工具表_Entity> {
  const TableRows<工具表_Entity>& Tools = rows;
};

// Prices of the tools' upgrade levels.
struct 工具升级花费表_Entity {
  int id = 0;
  int cost = 0;

  static void Describe(engine::Type<工具升级花费表_Entity>& type);
};
struct 工具升级花费表 : DesignerTable<工具升级花费表, 工具升级花费表_Entity> {
  const TableRows<工具升级花费表_Entity>& Tools_Cost = rows;
};

// Skins of the world map, unlocked by points.
struct 广告皮肤表_Entity {
  int id = 0;
  int recordid = 0;
  std::string name;
  float cost = 0;

  static void Describe(engine::Type<广告皮肤表_Entity>& type);
};
struct 广告皮肤表 : DesignerTable<广告皮肤表, 广告皮肤表_Entity> {
  const TableRows<广告皮肤表_Entity>& Skin_AD = rows;
};

// Upgrade levels of strength, capacity and speed.
struct 属性倍率表_Entity {
  int id = 0;
  float power = 0;
  float capacity = 0;
  float speed = 0;
  std::string power_price;
  std::string capacity_price;
  std::string speed_price;
  float turn = 0;
  float b_speed = 0;
  float b_capacity = 0;
  float power_speed = 0;
  float power_capacity = 0;

  static void Describe(engine::Type<属性倍率表_Entity>& type);
};
struct 属性倍率表 : DesignerTable<属性倍率表, 属性倍率表_Entity> {
  const TableRows<属性倍率表_Entity>& Base_New = rows;
};

// Single numbers by name.
struct 通用表_Entity {
  int id = 0;
  std::string key;
  float value = 0;

  static void Describe(engine::Type<通用表_Entity>& type);
};
struct 通用表 : DesignerTable<通用表, 通用表_Entity> {
  const TableRows<通用表_Entity>& Common = rows;
};

// The days of work. Rows with the same city and house are the steps of renovating that house.
struct 新关卡表_Entity {
  int id = 0;
  std::string step;  // name of an EnumGameStepType
  int house = 0;
  std::string level_name;  // name of the level's layout
  int level_drop = 0;
  std::string drop;
  std::string task_type;
  int task_time = 0;
  int task_gift_id = 0;
  int task_gift_count = 0;
  int city = 0;
  float speed_reduce = 0;
  float capacity_reduce = 0;
  float camera = 0;
  float power_reduce = 0;
  float hire_speed = 0;
  float hire_capacity = 0;
  std::string house_name;
  int lvl = 0;
  std::string completed_drop;

  static void Describe(engine::Type<新关卡表_Entity>& type);
};
struct 新关卡表 : DesignerTable<新关卡表, 新关卡表_Entity> {
  const TableRows<新关卡表_Entity>& Level = rows;
};

// Employees for hire, with a price for each city.
struct 员工属性表_Entity {
  int id = 0;
  float capacity = 0;
  float speed = 0;
  std::string cost_type;
  int cost1 = 0;
  int cost2 = 0;
  int cost3 = 0;
  int cost4 = 0;
  int cost5 = 0;

  static void Describe(engine::Type<员工属性表_Entity>& type);
};
struct 员工属性表 : DesignerTable<员工属性表, 员工属性表_Entity> {
  const TableRows<员工属性表_Entity>& Hire = rows;
};

// Colour-mixing tasks.
struct 混色配置表_Entity {
  int id = 0;
  int level = 0;
  int house = 0;
  std::string templateName;  // the column "template"
  std::string person;
  std::string name;
  std::string text1;
  std::string text2;
  std::string text3;
  std::string pic;
  int diamond1 = 0;
  int diamond2 = 0;
  float success = 0;

  static void Describe(engine::Type<混色配置表_Entity>& type);
};
struct 混色配置表 : DesignerTable<混色配置表, 混色配置表_Entity> {
  const TableRows<混色配置表_Entity>& colormix = rows;
};

// Features of the world map; 1 is on.
struct 功能开放表_Entity {
  int id = 0;
  std::string key;
  int value = 0;

  static void Describe(engine::Type<功能开放表_Entity>& type);
};
struct 功能开放表 : DesignerTable<功能开放表, 功能开放表_Entity> {
  const TableRows<功能开放表_Entity>& Controller = rows;
};

// Everything that the player can own.
struct 道具表_Entity {
  int id = 0;
  std::string name;
  ItemTypeEnum type{};
  std::string subtype;  // a skin's ESkinPart, or a pack's number of draws
  int quality = 0;
  int sex = 0;       // 0 for both sexes, otherwise an ESex
  int property = 0;  // a skin's row in 道具皮肤表
  std::string url;
  std::string frame;
  std::string ui_name;
  std::string ui_desc;

  static void Describe(engine::Type<道具表_Entity>& type);
};
struct 道具表 : DesignerTable<道具表, 道具表_Entity> {
  const TableRows<道具表_Entity>& Items = rows;
};

// The bonus of each skin.
struct 道具皮肤表_Entity {
  int id = 0;
  std::string name;
  std::string desc;
  int charmValue = 0;
  std::string attributeType;
  float attributeValue = 0;  // percent

  static void Describe(engine::Type<道具皮肤表_Entity>& type);
};
struct 道具皮肤表 : DesignerTable<道具皮肤表, 道具皮肤表_Entity> {
  const TableRows<道具皮肤表_Entity>& ItemSkins = rows;
};

// The contents of gift packs.
struct 道具礼包表_Entity {
  int id = 0;
  int gift_id = 0;
  int item_id = 0;
  int weight = 0;

  static void Describe(engine::Type<道具礼包表_Entity>& type);
};
struct 道具礼包表 : DesignerTable<道具礼包表, 道具礼包表_Entity> {
  const TableRows<道具礼包表_Entity>& ItemGifts = rows;
};

// Stages of the skin album.
struct 皮肤图鉴表_Entity {
  int id = 0;
  int collectQuest = 0;
  int collectReward = 0;
  int rewardCount = 0;

  static void Describe(engine::Type<皮肤图鉴表_Entity>& type);
};
struct 皮肤图鉴表 : DesignerTable<皮肤图鉴表, 皮肤图鉴表_Entity> {
  const TableRows<皮肤图鉴表_Entity>& skinCollect = rows;
};

// Special orders.
struct 活动关卡表_Entity {
  int id = 0;
  int house = 0;
  std::string step;
  std::string level_name;
  int level_drop = 0;
  std::string drop;
  int drop_by_day = 0;
  int mission_time = 0;  // minutes
  int gift_1 = 0;
  int gift_1_num = 0;
  int gift_1_progress = 0;
  int gift_2 = 0;
  int gift_2_num = 0;
  int gift_2_progress = 0;
  int gift_3 = 0;
  int gift_3_num = 0;
  int gift_3_progress = 0;

  static void Describe(engine::Type<活动关卡表_Entity>& type);
};
struct 活动关卡表 : DesignerTable<活动关卡表, 活动关卡表_Entity> {
  const TableRows<活动关卡表_Entity>& activityLevel = rows;
};

// The chain of tasks in the staff house.
struct 任务表_Entity {
  int id = 0;
  int open = 0;
  std::string name;
  std::string desc;
  int next = 0;  // 0 ends the chain
  std::string type;
  int house = 0;
  int value = 0;
  int reward1 = 0;
  int count1 = 0;
  int reward2 = 0;
  int count2 = 0;
  int reward3 = 0;
  int count3 = 0;
  std::string photo_pic;
  std::string story_name;
  std::string system_unlock;  // an EFunction, or empty

  static void Describe(engine::Type<任务表_Entity>& type);
};
struct 任务表 : DesignerTable<任务表, 任务表_Entity> {
  const TableRows<任务表_Entity>& task = rows;
};

// Offers of the shop.
struct 商城表_Entity {
  int id = 0;
  int index = 0;
  std::string name;
  int item_id = 0;
  float item_params = 0;
  int rv_get = 0;
  int sale = 0;
  int cost = 0;
  int weight = 0;

  static void Describe(engine::Type<商城表_Entity>& type);
};
struct 商城表 : DesignerTable<商城表, 商城表_Entity> {
  const TableRows<商城表_Entity>& shop_limitedTime = rows;
};

// Sets on offer in the skin exchange.
struct 皮肤兑换表_Entity {
  int id = 0;
  int pack = 0;
  int item_1 = 0;
  int item_2 = 0;
  int item_3 = 0;
  int item_4 = 0;

  static void Describe(engine::Type<皮肤兑换表_Entity>& type);
};
struct 皮肤兑换表 : DesignerTable<皮肤兑换表, 皮肤兑换表_Entity> {
  const TableRows<皮肤兑换表_Entity>& Skin_Exchange = rows;
};

// Devices that are logged as slow.
struct 低端机表_Entity {
  int id = 0;
  std::string name;

  static void Describe(engine::Type<低端机表_Entity>& type);
};
struct 低端机表 : DesignerTable<低端机表, 低端机表_Entity> {
  const TableRows<低端机表_Entity>& LowDevice = rows;
};

// Unused: the game has no files for the following tables.

struct 地图表_Entity {
  int id = 0;
  std::string desc;
  std::string icon;
  std::string unlocks_icon;
  std::string unlocks_desc;

  static void Describe(engine::Type<地图表_Entity>& type);
};
struct 地图表 : DesignerTable<地图表, 地图表_Entity> {
  const TableRows<地图表_Entity>& Map = rows;
};

struct LevelEntity {
  int id = 0;
  int house = 0;
  EnumGameStepType step{};
  std::string house_name;
  std::string level_name;
  int city = 0;
  std::string drop;

  static void Describe(engine::Type<LevelEntity>& type);
};

enum class MstItemCategory { Red, Green, Blue };
DESCRIBED_ENUM(MstItemCategory, Red, Green, Blue)

struct MstItemEntity {
  int id = 0;
  std::string name;
  int price = 0;
  bool isNotForSale = false;
  float rate = 0;
  MstItemCategory category{};

  static void Describe(engine::Type<MstItemEntity>& type);
};
struct MstItems : DesignerTable<MstItems, MstItemEntity> {
  const TableRows<MstItemEntity>& Entities = rows;
};
