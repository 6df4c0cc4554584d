/*
 * Lists the columns of the designers' row types for the engine's type descriptions. Each Describe
 * hands its Type the row's members as pointers, and the DESCRIBED line after it names the same row
 * type. The lists follow the member order of tables.h, so a new column needs both a member there
 * and a pointer here. The compiler rejects a pointer to a member that doesn't exist, but it
 * doesn't notice a member that was left out. Nothing here reads a file or holds state.
 */
#include "state/tables/tables.h"

#include "engine/assets/describe.h"

using engine::Type;

// The parameter `type` hides the row's own `type` column in this function; the qualified
// &随机道具表_Entity::type still reaches the column.
void 随机道具表_Entity::Describe(Type<随机道具表_Entity>& type) {
  type.Fields<&随机道具表_Entity::id, &随机道具表_Entity::name, &随机道具表_Entity::step,
              &随机道具表_Entity::item_name, &随机道具表_Entity::des1, &随机道具表_Entity::num,
              &随机道具表_Entity::unlock, &随机道具表_Entity::trigger, &随机道具表_Entity::trigger_after,
              &随机道具表_Entity::weight, &随机道具表_Entity::free, &随机道具表_Entity::diamond,
              &随机道具表_Entity::diamond_cost, &随机道具表_Entity::time, &随机道具表_Entity::type,
              &随机道具表_Entity::order>();
}
DESCRIBED(随机道具表_Entity);

// This is the one row type here whose id is text, so its rows are told apart by a step's name and
// not by a number. The capacities for player, ai and dog are ints, but capacity and
// capacity_ai_old are floats: similar names don't mean equal types.
void 步骤对应倍率表_Entity::Describe(Type<步骤对应倍率表_Entity>& type) {
  type.Fields<&步骤对应倍率表_Entity::id, &步骤对应倍率表_Entity::step_desc,
              &步骤对应倍率表_Entity::guide_desc, &步骤对应倍率表_Entity::capacity_player,
              &步骤对应倍率表_Entity::item_spacing, &步骤对应倍率表_Entity::moveSpeed_player,
              &步骤对应倍率表_Entity::workSpeed_player, &步骤对应倍率表_Entity::capacity_ai,
              &步骤对应倍率表_Entity::moveSpeed_ai, &步骤对应倍率表_Entity::workSpeed_ai,
              &步骤对应倍率表_Entity::capacity_dog, &步骤对应倍率表_Entity::moveSpeed_dog,
              &步骤对应倍率表_Entity::workSpeed_dog, &步骤对应倍率表_Entity::task_none_desc,
              &步骤对应倍率表_Entity::task_time_desc, &步骤对应倍率表_Entity::task_flower_desc,
              &步骤对应倍率表_Entity::task_sleep_desc, &步骤对应倍率表_Entity::capacity,
              &步骤对应倍率表_Entity::speed1_base, &步骤对应倍率表_Entity::speed1_ani,
              &步骤对应倍率表_Entity::speed1_turn, &步骤对应倍率表_Entity::speed2_base,
              &步骤对应倍率表_Entity::speed2_ani, &步骤对应倍率表_Entity::speed2_turn,
              &步骤对应倍率表_Entity::drop, &步骤对应倍率表_Entity::guide,
              &步骤对应倍率表_Entity::capacity_ai_old, &步骤对应倍率表_Entity::speed1_base_ai,
              &步骤对应倍率表_Entity::speed1_ani_ai, &步骤对应倍率表_Entity::speed1_turn_ai,
              &步骤对应倍率表_Entity::speed2_base_ai, &步骤对应倍率表_Entity::speed2_ani_ai,
              &步骤对应倍率表_Entity::speed2_turn_ai, &步骤对应倍率表_Entity::next_level>();
}
DESCRIBED(步骤对应倍率表_Entity);

// rankup_lv and rankup_up are texts because one cell holds the values of several ranks. The cost
// and effect columns hold a single number each.
void 工具表_Entity::Describe(Type<工具表_Entity>& type) {
  type.Fields<&工具表_Entity::id, &工具表_Entity::name, &工具表_Entity::priority, &工具表_Entity::icon,
              &工具表_Entity::des1, &工具表_Entity::des2, &工具表_Entity::cost, &工具表_Entity::cost_lvup,
              &工具表_Entity::rankup_lv, &工具表_Entity::effect_base, &工具表_Entity::effect_up,
              &工具表_Entity::rankup_up>();
}
DESCRIBED(工具表_Entity);

void 工具升级花费表_Entity::Describe(Type<工具升级花费表_Entity>& type) {
  type.Fields<&工具升级花费表_Entity::id, &工具升级花费表_Entity::cost>();
}
DESCRIBED(工具升级花费表_Entity);

// recordid is a column of its own beside the row's id, so the two numbers must not be used for
// each other.
void 广告皮肤表_Entity::Describe(Type<广告皮肤表_Entity>& type) {
  type.Fields<&广告皮肤表_Entity::id, &广告皮肤表_Entity::recordid, &广告皮肤表_Entity::name,
              &广告皮肤表_Entity::cost>();
}
DESCRIBED(广告皮肤表_Entity);

// The three prices are texts while the other values are floats, so a price has to be converted
// before it can be compared with an amount of gold.
void 属性倍率表_Entity::Describe(Type<属性倍率表_Entity>& type) {
  type.Fields<&属性倍率表_Entity::id, &属性倍率表_Entity::power, &属性倍率表_Entity::capacity,
              &属性倍率表_Entity::speed, &属性倍率表_Entity::power_price, &属性倍率表_Entity::capacity_price,
              &属性倍率表_Entity::speed_price, &属性倍率表_Entity::turn, &属性倍率表_Entity::b_speed,
              &属性倍率表_Entity::b_capacity, &属性倍率表_Entity::power_speed,
              &属性倍率表_Entity::power_capacity>();
}
DESCRIBED(属性倍率表_Entity);

// The value is a float, so fractions fit. 功能开放表 has the same three columns, but with an int value.
void 通用表_Entity::Describe(Type<通用表_Entity>& type) {
  type.Fields<&通用表_Entity::id, &通用表_Entity::key, &通用表_Entity::value>();
}
DESCRIBED(通用表_Entity);

// The drop columns differ in type: level_drop is a number, drop and completed_drop are texts. Here
// step comes before house, the reverse of 活动关卡表.
void 新关卡表_Entity::Describe(Type<新关卡表_Entity>& type) {
  type.Fields<&新关卡表_Entity::id, &新关卡表_Entity::step, &新关卡表_Entity::house,
              &新关卡表_Entity::level_name, &新关卡表_Entity::level_drop, &新关卡表_Entity::drop,
              &新关卡表_Entity::task_type, &新关卡表_Entity::task_time, &新关卡表_Entity::task_gift_id,
              &新关卡表_Entity::task_gift_count, &新关卡表_Entity::city, &新关卡表_Entity::speed_reduce,
              &新关卡表_Entity::capacity_reduce, &新关卡表_Entity::camera, &新关卡表_Entity::power_reduce,
              &新关卡表_Entity::hire_speed, &新关卡表_Entity::hire_capacity, &新关卡表_Entity::house_name,
              &新关卡表_Entity::lvl, &新关卡表_Entity::completed_drop>();
}
DESCRIBED(新关卡表_Entity);

// The prices are five fixed columns, so a sixth one would need a new member and a new pointer.
void 员工属性表_Entity::Describe(Type<员工属性表_Entity>& type) {
  type.Fields<&员工属性表_Entity::id, &员工属性表_Entity::capacity, &员工属性表_Entity::speed,
              &员工属性表_Entity::cost_type, &员工属性表_Entity::cost1, &员工属性表_Entity::cost2,
              &员工属性表_Entity::cost3, &员工属性表_Entity::cost4, &员工属性表_Entity::cost5>();
}
DESCRIBED(员工属性表_Entity);

void 混色配置表_Entity::Describe(Type<混色配置表_Entity>& type) {
  type.Fields<&混色配置表_Entity::id, &混色配置表_Entity::level, &混色配置表_Entity::house>();
  // `template` is a C++ keyword, so no member can have that name, and Field passes the column's
  // name explicitly. The list is split into three calls to keep this column in its place between
  // house and person.
  type.Field("template", &混色配置表_Entity::templateName);
  type.Fields<&混色配置表_Entity::person, &混色配置表_Entity::name, &混色配置表_Entity::text1,
              &混色配置表_Entity::text2, &混色配置表_Entity::text3, &混色配置表_Entity::pic,
              &混色配置表_Entity::diamond1, &混色配置表_Entity::diamond2, &混色配置表_Entity::success>();
}
DESCRIBED(混色配置表_Entity);

void 功能开放表_Entity::Describe(Type<功能开放表_Entity>& type) {
  type.Fields<&功能开放表_Entity::id, &功能开放表_Entity::key, &功能开放表_Entity::value>();
}
DESCRIBED(功能开放表_Entity);

// subtype is text for all rows because it holds a name for skins but a number for packs. Code that
// reads it has to look at the `type` column first.
void 道具表_Entity::Describe(Type<道具表_Entity>& type) {
  type.Fields<&道具表_Entity::id, &道具表_Entity::name, &道具表_Entity::type, &道具表_Entity::subtype,
              &道具表_Entity::quality, &道具表_Entity::sex, &道具表_Entity::property, &道具表_Entity::url,
              &道具表_Entity::frame, &道具表_Entity::ui_name, &道具表_Entity::ui_desc>();
}
DESCRIBED(道具表_Entity);

// attributeValue is a percentage, so 5 means a factor of 0.05. It is a float, while charmValue is
// a whole number.
void 道具皮肤表_Entity::Describe(Type<道具皮肤表_Entity>& type) {
  type.Fields<&道具皮肤表_Entity::id, &道具皮肤表_Entity::name, &道具皮肤表_Entity::desc,
              &道具皮肤表_Entity::charmValue, &道具皮肤表_Entity::attributeType,
              &道具皮肤表_Entity::attributeValue>();
}
DESCRIBED(道具皮肤表_Entity);

// A row names a single item, so a pack with several possible items takes several rows with the
// same gift_id.
void 道具礼包表_Entity::Describe(Type<道具礼包表_Entity>& type) {
  type.Fields<&道具礼包表_Entity::id, &道具礼包表_Entity::gift_id, &道具礼包表_Entity::item_id,
              &道具礼包表_Entity::weight>();
}
DESCRIBED(道具礼包表_Entity);

void 皮肤图鉴表_Entity::Describe(Type<皮肤图鉴表_Entity>& type) {
  type.Fields<&皮肤图鉴表_Entity::id, &皮肤图鉴表_Entity::collectQuest, &皮肤图鉴表_Entity::collectReward,
              &皮肤图鉴表_Entity::rewardCount>();
}
DESCRIBED(皮肤图鉴表_Entity);

// The gifts are three fixed slots of three columns each, such as gift_1, gift_1_num and
// gift_1_progress. A fourth gift would need three more members and pointers.
void 活动关卡表_Entity::Describe(Type<活动关卡表_Entity>& type) {
  type.Fields<&活动关卡表_Entity::id, &活动关卡表_Entity::house, &活动关卡表_Entity::step,
              &活动关卡表_Entity::level_name, &活动关卡表_Entity::level_drop, &活动关卡表_Entity::drop,
              &活动关卡表_Entity::drop_by_day, &活动关卡表_Entity::mission_time, &活动关卡表_Entity::gift_1,
              &活动关卡表_Entity::gift_1_num, &活动关卡表_Entity::gift_1_progress, &活动关卡表_Entity::gift_2,
              &活动关卡表_Entity::gift_2_num, &活动关卡表_Entity::gift_2_progress, &活动关卡表_Entity::gift_3,
              &活动关卡表_Entity::gift_3_num, &活动关卡表_Entity::gift_3_progress>();
}
DESCRIBED(活动关卡表_Entity);

// The rewards form three pairs by number: reward1 goes with count1, reward2 with count2, reward3
// with count3.
void 任务表_Entity::Describe(Type<任务表_Entity>& type) {
  type.Fields<&任务表_Entity::id, &任务表_Entity::open, &任务表_Entity::name, &任务表_Entity::desc,
              &任务表_Entity::next, &任务表_Entity::type, &任务表_Entity::house, &任务表_Entity::value,
              &任务表_Entity::reward1, &任务表_Entity::count1, &任务表_Entity::reward2,
              &任务表_Entity::count2, &任务表_Entity::reward3, &任务表_Entity::count3,
              &任务表_Entity::photo_pic, &任务表_Entity::story_name, &任务表_Entity::system_unlock>();
}
DESCRIBED(任务表_Entity);

// item_params is the one float among int and text columns.
void 商城表_Entity::Describe(Type<商城表_Entity>& type) {
  type.Fields<&商城表_Entity::id, &商城表_Entity::index, &商城表_Entity::name, &商城表_Entity::item_id,
              &商城表_Entity::item_params, &商城表_Entity::rv_get, &商城表_Entity::sale, &商城表_Entity::cost,
              &商城表_Entity::weight>();
}
DESCRIBED(商城表_Entity);

// Four item columns limit a set to four items.
void 皮肤兑换表_Entity::Describe(Type<皮肤兑换表_Entity>& type) {
  type.Fields<&皮肤兑换表_Entity::id, &皮肤兑换表_Entity::pack, &皮肤兑换表_Entity::item_1,
              &皮肤兑换表_Entity::item_2, &皮肤兑换表_Entity::item_3, &皮肤兑换表_Entity::item_4>();
}
DESCRIBED(皮肤兑换表_Entity);

void 低端机表_Entity::Describe(Type<低端机表_Entity>& type) {
  type.Fields<&低端机表_Entity::id, &低端机表_Entity::name>();
}
DESCRIBED(低端机表_Entity);

void 地图表_Entity::Describe(Type<地图表_Entity>& type) {
  type.Fields<&地图表_Entity::id, &地图表_Entity::desc, &地图表_Entity::icon, &地图表_Entity::unlocks_icon,
              &地图表_Entity::unlocks_desc>();
}
DESCRIBED(地图表_Entity);

// Here step is the enum itself, whereas 新关卡表 and 活动关卡表 keep the step's name as text.
void LevelEntity::Describe(Type<LevelEntity>& type) {
  type.Fields<&LevelEntity::id, &LevelEntity::house, &LevelEntity::step, &LevelEntity::house_name,
              &LevelEntity::level_name, &LevelEntity::city, &LevelEntity::drop>();
}
DESCRIBED(LevelEntity);

// category is an enum that tables.h describes with DESCRIBED_ENUM, so a new category has to be
// added both to the enum and to that list.
void MstItemEntity::Describe(Type<MstItemEntity>& type) {
  type.Fields<&MstItemEntity::id, &MstItemEntity::name, &MstItemEntity::price, &MstItemEntity::isNotForSale,
              &MstItemEntity::rate, &MstItemEntity::category>();
}
DESCRIBED(MstItemEntity);
