#include "state/tables/tables.h"

#include "engine/assets/describe.h"

using engine::Type;

void 随机道具表_Entity::Describe(Type<随机道具表_Entity>& type) {
  type.Field("id", &随机道具表_Entity::id);
  type.Field("name", &随机道具表_Entity::name);
  type.Field("step", &随机道具表_Entity::step);
  type.Field("item_name", &随机道具表_Entity::item_name);
  type.Field("des1", &随机道具表_Entity::des1);
  type.Field("num", &随机道具表_Entity::num);
  type.Field("unlock", &随机道具表_Entity::unlock);
  type.Field("trigger", &随机道具表_Entity::trigger);
  type.Field("trigger_after", &随机道具表_Entity::trigger_after);
  type.Field("weight", &随机道具表_Entity::weight);
  type.Field("free", &随机道具表_Entity::free);
  type.Field("diamond", &随机道具表_Entity::diamond);
  type.Field("diamond_cost", &随机道具表_Entity::diamond_cost);
  type.Field("time", &随机道具表_Entity::time);
  type.Field("type", &随机道具表_Entity::type);
  type.Field("order", &随机道具表_Entity::order);
}
DESCRIBED(随机道具表_Entity);

void 步骤对应倍率表_Entity::Describe(Type<步骤对应倍率表_Entity>& type) {
  type.Field("id", &步骤对应倍率表_Entity::id);
  type.Field("step_desc", &步骤对应倍率表_Entity::step_desc);
  type.Field("guide_desc", &步骤对应倍率表_Entity::guide_desc);
  type.Field("capacity_player", &步骤对应倍率表_Entity::capacity_player);
  type.Field("item_spacing", &步骤对应倍率表_Entity::item_spacing);
  type.Field("moveSpeed_player", &步骤对应倍率表_Entity::moveSpeed_player);
  type.Field("workSpeed_player", &步骤对应倍率表_Entity::workSpeed_player);
  type.Field("capacity_ai", &步骤对应倍率表_Entity::capacity_ai);
  type.Field("moveSpeed_ai", &步骤对应倍率表_Entity::moveSpeed_ai);
  type.Field("workSpeed_ai", &步骤对应倍率表_Entity::workSpeed_ai);
  type.Field("capacity_dog", &步骤对应倍率表_Entity::capacity_dog);
  type.Field("moveSpeed_dog", &步骤对应倍率表_Entity::moveSpeed_dog);
  type.Field("workSpeed_dog", &步骤对应倍率表_Entity::workSpeed_dog);
  type.Field("task_none_desc", &步骤对应倍率表_Entity::task_none_desc);
  type.Field("task_time_desc", &步骤对应倍率表_Entity::task_time_desc);
  type.Field("task_flower_desc", &步骤对应倍率表_Entity::task_flower_desc);
  type.Field("task_sleep_desc", &步骤对应倍率表_Entity::task_sleep_desc);
  type.Field("capacity", &步骤对应倍率表_Entity::capacity);
  type.Field("speed1_base", &步骤对应倍率表_Entity::speed1_base);
  type.Field("speed1_ani", &步骤对应倍率表_Entity::speed1_ani);
  type.Field("speed1_turn", &步骤对应倍率表_Entity::speed1_turn);
  type.Field("speed2_base", &步骤对应倍率表_Entity::speed2_base);
  type.Field("speed2_ani", &步骤对应倍率表_Entity::speed2_ani);
  type.Field("speed2_turn", &步骤对应倍率表_Entity::speed2_turn);
  type.Field("drop", &步骤对应倍率表_Entity::drop);
  type.Field("guide", &步骤对应倍率表_Entity::guide);
  type.Field("capacity_ai_old", &步骤对应倍率表_Entity::capacity_ai_old);
  type.Field("speed1_base_ai", &步骤对应倍率表_Entity::speed1_base_ai);
  type.Field("speed1_ani_ai", &步骤对应倍率表_Entity::speed1_ani_ai);
  type.Field("speed1_turn_ai", &步骤对应倍率表_Entity::speed1_turn_ai);
  type.Field("speed2_base_ai", &步骤对应倍率表_Entity::speed2_base_ai);
  type.Field("speed2_ani_ai", &步骤对应倍率表_Entity::speed2_ani_ai);
  type.Field("speed2_turn_ai", &步骤对应倍率表_Entity::speed2_turn_ai);
  type.Field("next_level", &步骤对应倍率表_Entity::next_level);
}
DESCRIBED(步骤对应倍率表_Entity);

void 工具表_Entity::Describe(Type<工具表_Entity>& type) {
  type.Field("id", &工具表_Entity::id);
  type.Field("name", &工具表_Entity::name);
  type.Field("priority", &工具表_Entity::priority);
  type.Field("icon", &工具表_Entity::icon);
  type.Field("des1", &工具表_Entity::des1);
  type.Field("des2", &工具表_Entity::des2);
  type.Field("cost", &工具表_Entity::cost);
  type.Field("cost_lvup", &工具表_Entity::cost_lvup);
  type.Field("rankup_lv", &工具表_Entity::rankup_lv);
  type.Field("effect_base", &工具表_Entity::effect_base);
  type.Field("effect_up", &工具表_Entity::effect_up);
  type.Field("rankup_up", &工具表_Entity::rankup_up);
}
DESCRIBED(工具表_Entity);

void 工具升级花费表_Entity::Describe(Type<工具升级花费表_Entity>& type) {
  type.Field("id", &工具升级花费表_Entity::id);
  type.Field("cost", &工具升级花费表_Entity::cost);
}
DESCRIBED(工具升级花费表_Entity);

void 广告皮肤表_Entity::Describe(Type<广告皮肤表_Entity>& type) {
  type.Field("id", &广告皮肤表_Entity::id);
  type.Field("recordid", &广告皮肤表_Entity::recordid);
  type.Field("name", &广告皮肤表_Entity::name);
  type.Field("cost", &广告皮肤表_Entity::cost);
}
DESCRIBED(广告皮肤表_Entity);

void 属性倍率表_Entity::Describe(Type<属性倍率表_Entity>& type) {
  type.Field("id", &属性倍率表_Entity::id);
  type.Field("power", &属性倍率表_Entity::power);
  type.Field("capacity", &属性倍率表_Entity::capacity);
  type.Field("speed", &属性倍率表_Entity::speed);
  type.Field("power_price", &属性倍率表_Entity::power_price);
  type.Field("capacity_price", &属性倍率表_Entity::capacity_price);
  type.Field("speed_price", &属性倍率表_Entity::speed_price);
  type.Field("turn", &属性倍率表_Entity::turn);
  type.Field("b_speed", &属性倍率表_Entity::b_speed);
  type.Field("b_capacity", &属性倍率表_Entity::b_capacity);
  type.Field("power_speed", &属性倍率表_Entity::power_speed);
  type.Field("power_capacity", &属性倍率表_Entity::power_capacity);
}
DESCRIBED(属性倍率表_Entity);

void 通用表_Entity::Describe(Type<通用表_Entity>& type) {
  type.Field("id", &通用表_Entity::id);
  type.Field("key", &通用表_Entity::key);
  type.Field("value", &通用表_Entity::value);
}
DESCRIBED(通用表_Entity);

void 新关卡表_Entity::Describe(Type<新关卡表_Entity>& type) {
  type.Field("id", &新关卡表_Entity::id);
  type.Field("step", &新关卡表_Entity::step);
  type.Field("house", &新关卡表_Entity::house);
  type.Field("level_name", &新关卡表_Entity::level_name);
  type.Field("level_drop", &新关卡表_Entity::level_drop);
  type.Field("drop", &新关卡表_Entity::drop);
  type.Field("task_type", &新关卡表_Entity::task_type);
  type.Field("task_time", &新关卡表_Entity::task_time);
  type.Field("task_gift_id", &新关卡表_Entity::task_gift_id);
  type.Field("task_gift_count", &新关卡表_Entity::task_gift_count);
  type.Field("city", &新关卡表_Entity::city);
  type.Field("speed_reduce", &新关卡表_Entity::speed_reduce);
  type.Field("capacity_reduce", &新关卡表_Entity::capacity_reduce);
  type.Field("camera", &新关卡表_Entity::camera);
  type.Field("power_reduce", &新关卡表_Entity::power_reduce);
  type.Field("hire_speed", &新关卡表_Entity::hire_speed);
  type.Field("hire_capacity", &新关卡表_Entity::hire_capacity);
  type.Field("house_name", &新关卡表_Entity::house_name);
  type.Field("lvl", &新关卡表_Entity::lvl);
  type.Field("completed_drop", &新关卡表_Entity::completed_drop);
}
DESCRIBED(新关卡表_Entity);

void 员工属性表_Entity::Describe(Type<员工属性表_Entity>& type) {
  type.Field("id", &员工属性表_Entity::id);
  type.Field("capacity", &员工属性表_Entity::capacity);
  type.Field("speed", &员工属性表_Entity::speed);
  type.Field("cost_type", &员工属性表_Entity::cost_type);
  type.Field("cost1", &员工属性表_Entity::cost1);
  type.Field("cost2", &员工属性表_Entity::cost2);
  type.Field("cost3", &员工属性表_Entity::cost3);
  type.Field("cost4", &员工属性表_Entity::cost4);
  type.Field("cost5", &员工属性表_Entity::cost5);
}
DESCRIBED(员工属性表_Entity);

void 混色配置表_Entity::Describe(Type<混色配置表_Entity>& type) {
  type.Field("id", &混色配置表_Entity::id);
  type.Field("level", &混色配置表_Entity::level);
  type.Field("house", &混色配置表_Entity::house);
  type.Field("template", &混色配置表_Entity::templateName);
  type.Field("person", &混色配置表_Entity::person);
  type.Field("name", &混色配置表_Entity::name);
  type.Field("text1", &混色配置表_Entity::text1);
  type.Field("text2", &混色配置表_Entity::text2);
  type.Field("text3", &混色配置表_Entity::text3);
  type.Field("pic", &混色配置表_Entity::pic);
  type.Field("diamond1", &混色配置表_Entity::diamond1);
  type.Field("diamond2", &混色配置表_Entity::diamond2);
  type.Field("success", &混色配置表_Entity::success);
}
DESCRIBED(混色配置表_Entity);

void 功能开放表_Entity::Describe(Type<功能开放表_Entity>& type) {
  type.Field("id", &功能开放表_Entity::id);
  type.Field("key", &功能开放表_Entity::key);
  type.Field("value", &功能开放表_Entity::value);
}
DESCRIBED(功能开放表_Entity);

void 道具表_Entity::Describe(Type<道具表_Entity>& type) {
  type.Field("id", &道具表_Entity::id);
  type.Field("name", &道具表_Entity::name);
  type.Field("type", &道具表_Entity::type);
  type.Field("subtype", &道具表_Entity::subtype);
  type.Field("quality", &道具表_Entity::quality);
  type.Field("sex", &道具表_Entity::sex);
  type.Field("property", &道具表_Entity::property);
  type.Field("url", &道具表_Entity::url);
  type.Field("frame", &道具表_Entity::frame);
  type.Field("ui_name", &道具表_Entity::ui_name);
  type.Field("ui_desc", &道具表_Entity::ui_desc);
}
DESCRIBED(道具表_Entity);

void 道具皮肤表_Entity::Describe(Type<道具皮肤表_Entity>& type) {
  type.Field("id", &道具皮肤表_Entity::id);
  type.Field("name", &道具皮肤表_Entity::name);
  type.Field("desc", &道具皮肤表_Entity::desc);
  type.Field("charmValue", &道具皮肤表_Entity::charmValue);
  type.Field("attributeType", &道具皮肤表_Entity::attributeType);
  type.Field("attributeValue", &道具皮肤表_Entity::attributeValue);
}
DESCRIBED(道具皮肤表_Entity);

void 道具礼包表_Entity::Describe(Type<道具礼包表_Entity>& type) {
  type.Field("id", &道具礼包表_Entity::id);
  type.Field("gift_id", &道具礼包表_Entity::gift_id);
  type.Field("item_id", &道具礼包表_Entity::item_id);
  type.Field("weight", &道具礼包表_Entity::weight);
}
DESCRIBED(道具礼包表_Entity);

void 皮肤图鉴表_Entity::Describe(Type<皮肤图鉴表_Entity>& type) {
  type.Field("id", &皮肤图鉴表_Entity::id);
  type.Field("collectQuest", &皮肤图鉴表_Entity::collectQuest);
  type.Field("collectReward", &皮肤图鉴表_Entity::collectReward);
  type.Field("rewardCount", &皮肤图鉴表_Entity::rewardCount);
}
DESCRIBED(皮肤图鉴表_Entity);

void 活动关卡表_Entity::Describe(Type<活动关卡表_Entity>& type) {
  type.Field("id", &活动关卡表_Entity::id);
  type.Field("house", &活动关卡表_Entity::house);
  type.Field("step", &活动关卡表_Entity::step);
  type.Field("level_name", &活动关卡表_Entity::level_name);
  type.Field("level_drop", &活动关卡表_Entity::level_drop);
  type.Field("drop", &活动关卡表_Entity::drop);
  type.Field("drop_by_day", &活动关卡表_Entity::drop_by_day);
  type.Field("mission_time", &活动关卡表_Entity::mission_time);
  type.Field("gift_1", &活动关卡表_Entity::gift_1);
  type.Field("gift_1_num", &活动关卡表_Entity::gift_1_num);
  type.Field("gift_1_progress", &活动关卡表_Entity::gift_1_progress);
  type.Field("gift_2", &活动关卡表_Entity::gift_2);
  type.Field("gift_2_num", &活动关卡表_Entity::gift_2_num);
  type.Field("gift_2_progress", &活动关卡表_Entity::gift_2_progress);
  type.Field("gift_3", &活动关卡表_Entity::gift_3);
  type.Field("gift_3_num", &活动关卡表_Entity::gift_3_num);
  type.Field("gift_3_progress", &活动关卡表_Entity::gift_3_progress);
}
DESCRIBED(活动关卡表_Entity);

void 任务表_Entity::Describe(Type<任务表_Entity>& type) {
  type.Field("id", &任务表_Entity::id);
  type.Field("open", &任务表_Entity::open);
  type.Field("name", &任务表_Entity::name);
  type.Field("desc", &任务表_Entity::desc);
  type.Field("next", &任务表_Entity::next);
  type.Field("type", &任务表_Entity::type);
  type.Field("house", &任务表_Entity::house);
  type.Field("value", &任务表_Entity::value);
  type.Field("reward1", &任务表_Entity::reward1);
  type.Field("count1", &任务表_Entity::count1);
  type.Field("reward2", &任务表_Entity::reward2);
  type.Field("count2", &任务表_Entity::count2);
  type.Field("reward3", &任务表_Entity::reward3);
  type.Field("count3", &任务表_Entity::count3);
  type.Field("photo_pic", &任务表_Entity::photo_pic);
  type.Field("story_name", &任务表_Entity::story_name);
  type.Field("system_unlock", &任务表_Entity::system_unlock);
}
DESCRIBED(任务表_Entity);

void 商城表_Entity::Describe(Type<商城表_Entity>& type) {
  type.Field("id", &商城表_Entity::id);
  type.Field("index", &商城表_Entity::index);
  type.Field("name", &商城表_Entity::name);
  type.Field("item_id", &商城表_Entity::item_id);
  type.Field("item_params", &商城表_Entity::item_params);
  type.Field("rv_get", &商城表_Entity::rv_get);
  type.Field("sale", &商城表_Entity::sale);
  type.Field("cost", &商城表_Entity::cost);
  type.Field("weight", &商城表_Entity::weight);
}
DESCRIBED(商城表_Entity);

void 皮肤兑换表_Entity::Describe(Type<皮肤兑换表_Entity>& type) {
  type.Field("id", &皮肤兑换表_Entity::id);
  type.Field("pack", &皮肤兑换表_Entity::pack);
  type.Field("item_1", &皮肤兑换表_Entity::item_1);
  type.Field("item_2", &皮肤兑换表_Entity::item_2);
  type.Field("item_3", &皮肤兑换表_Entity::item_3);
  type.Field("item_4", &皮肤兑换表_Entity::item_4);
}
DESCRIBED(皮肤兑换表_Entity);

void 低端机表_Entity::Describe(Type<低端机表_Entity>& type) {
  type.Field("id", &低端机表_Entity::id);
  type.Field("name", &低端机表_Entity::name);
}
DESCRIBED(低端机表_Entity);

void 地图表_Entity::Describe(Type<地图表_Entity>& type) {
  type.Field("id", &地图表_Entity::id);
  type.Field("desc", &地图表_Entity::desc);
  type.Field("icon", &地图表_Entity::icon);
  type.Field("unlocks_icon", &地图表_Entity::unlocks_icon);
  type.Field("unlocks_desc", &地图表_Entity::unlocks_desc);
}
DESCRIBED(地图表_Entity);

void LevelEntity::Describe(Type<LevelEntity>& type) {
  type.Field("id", &LevelEntity::id);
  type.Field("house", &LevelEntity::house);
  type.Field("step", &LevelEntity::step);
  type.Field("house_name", &LevelEntity::house_name);
  type.Field("level_name", &LevelEntity::level_name);
  type.Field("city", &LevelEntity::city);
  type.Field("drop", &LevelEntity::drop);
}
DESCRIBED(LevelEntity);

void MstItemEntity::Describe(Type<MstItemEntity>& type) {
  type.Field("id", &MstItemEntity::id);
  type.Field("name", &MstItemEntity::name);
  type.Field("price", &MstItemEntity::price);
  type.Field("isNotForSale", &MstItemEntity::isNotForSale);
  type.Field("rate", &MstItemEntity::rate);
  type.Field("category", &MstItemEntity::category);
}
DESCRIBED(MstItemEntity);
