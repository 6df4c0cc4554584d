#include "state/tables/settings.h"

#include "engine/assets/describe.h"

using engine::Type;

void SExchangeAssembleData::Describe(Type<SExchangeAssembleData>& type) {
  type.Field("cost_currencyType", &SExchangeAssembleData::cost_currencyType);
  type.Field("cost_amount", &SExchangeAssembleData::cost_amount);
  type.Field("reward_currencyType", &SExchangeAssembleData::reward_currencyType);
  type.Field("reward_amount", &SExchangeAssembleData::reward_amount);
}
DESCRIBED(SExchangeAssembleData);

void 通用配置::Describe(Type<通用配置>& type) {
  type.Field("baseAnimateRatio", &通用配置::baseAnimateRatio);
  type.Field("exchangeDiamondToCoins", &通用配置::exchangeDiamondToCoins);
}
DESCRIBED(通用配置);

void BaseSkillData::Describe(Type<BaseSkillData>& type) {
  type.Field("ID", &BaseSkillData::ID);
  type.Field("weight", &BaseSkillData::weight);
  type.Field("coins", &BaseSkillData::coins);
}
DESCRIBED(BaseSkillData);

void 技能道具配置::Describe(Type<技能道具配置>& type) {
  type.Field("skill_unlock_level", &技能道具配置::skill_unlock_level);
  type.Field("skill_box_max_count", &技能道具配置::skill_box_max_count);
  type.Field("skill_box_percent", &技能道具配置::skill_box_percent);
  type.Field("skill_box_protect_level_count", &技能道具配置::skill_box_protect_level_count);
  type.Field("skill_1_data", &技能道具配置::skill_1_data);
  type.Field("skill_1_value", &技能道具配置::skill_1_value);
  type.Field("skill_1_water_down_percent", &技能道具配置::skill_1_water_down_percent);
  type.Field("skill_2_data", &技能道具配置::skill_2_data);
  type.Field("skill_2_percent", &技能道具配置::skill_2_percent);
  type.Field("skill_3_data", &技能道具配置::skill_3_data);
  type.Field("skill_3_capacity_value", &技能道具配置::skill_3_capacity_value);
  type.Field("skill_3_speed_value", &技能道具配置::skill_3_speed_value);
  type.Field("skill_3_duration_time", &技能道具配置::skill_3_duration_time);
}
DESCRIBED(技能道具配置);

void 广告点名称配置::Describe(Type<广告点名称配置>& type) {
  type.Field("End_Multiple_Rewards", &广告点名称配置::End_Multiple_Rewards);
  type.Field("Extra_Gift", &广告点名称配置::Extra_Gift);
  type.Field("Shop_Rewards", &广告点名称配置::Shop_Rewards);
  type.Field("Special_End_Multiple_Rewards", &广告点名称配置::Special_End_Multiple_Rewards);
  type.Field("Special_Order_Reduce_CD", &广告点名称配置::Special_Order_Reduce_CD);
  type.Field("Special_Order_Overtime", &广告点名称配置::Special_Order_Overtime);
  type.Field("Main_Task_Multiple_Rewards", &广告点名称配置::Main_Task_Multiple_Rewards);
  type.Field("Activity_Exchange_Skin", &广告点名称配置::Activity_Exchange_Skin);
  type.Field("Furniture_Buy", &广告点名称配置::Furniture_Buy);
  type.Field("Skin_Collect_Reward", &广告点名称配置::Skin_Collect_Reward);
  type.Field("multiRewardsAdStartLevel", &广告点名称配置::multiRewardsAdStartLevel);
  type.Field("noThanksAdStartLevel", &广告点名称配置::noThanksAdStartLevel);
  type.Field("noThanksDelayTime", &广告点名称配置::noThanksDelayTime);
  type.Field("Main_Task_Multiple_Value", &广告点名称配置::Main_Task_Multiple_Value);
  type.Field("Completed_Multiple_Value", &广告点名称配置::Completed_Multiple_Value);
  type.Field("Cross_Promo_StartLevel", &广告点名称配置::Cross_Promo_StartLevel);
  type.Field("AdCoupon_Price", &广告点名称配置::AdCoupon_Price);
  type.Field("AdCoupon_StoryGetNum", &广告点名称配置::AdCoupon_StoryGetNum);
  type.Field("SkinManualRewardCD", &广告点名称配置::SkinManualRewardCD);
}
DESCRIBED(广告点名称配置);

void 音量衰减距离配置::Describe(Type<音量衰减距离配置>& type) {
  type.Field("dis_Dino_Min", &音量衰减距离配置::dis_Dino_Min);
  type.Field("dis_Trex", &音量衰减距离配置::dis_Trex);
  type.Field("dis_Raptor", &音量衰减距离配置::dis_Raptor);
  type.Field("dis_Triceratops", &音量衰减距离配置::dis_Triceratops);
  type.Field("dis_Stegosaurus", &音量衰减距离配置::dis_Stegosaurus);
  type.Field("dis_Brontosaurus", &音量衰减距离配置::dis_Brontosaurus);
  type.Field("dis_FountainFlow_Min", &音量衰减距离配置::dis_FountainFlow_Min);
  type.Field("dis_FountainFlow", &音量衰减距离配置::dis_FountainFlow);
  type.Field("dis_DogBark_Min", &音量衰减距离配置::dis_DogBark_Min);
  type.Field("dis_DogBark", &音量衰减距离配置::dis_DogBark);
}
DESCRIBED(音量衰减距离配置);

void Shop商店配置::Describe(Type<Shop商店配置>& type) {
  type.Field("refreshPropTime", &Shop商店配置::refreshPropTime);
}
DESCRIBED(Shop商店配置);

void Meta配置::Describe(Type<Meta配置>& type) {
  type.Field("baseMajorMoveSpeed", &Meta配置::baseMajorMoveSpeed);
  type.Field("baseMajorRotateSpeed", &Meta配置::baseMajorRotateSpeed);
  type.Field("baseNpcMoveSpeed", &Meta配置::baseNpcMoveSpeed);
  type.Field("baseNPCRotateSpeed", &Meta配置::baseNPCRotateSpeed);
  type.Field("basePetMoveSpeed", &Meta配置::basePetMoveSpeed);
  type.Field("basePetRotateSpeed", &Meta配置::basePetRotateSpeed);
  type.Field("innerRadius", &Meta配置::innerRadius);
  type.Field("outerRadius", &Meta配置::outerRadius);
  type.Field("unlockTaskAchieve", &Meta配置::unlockTaskAchieve);
  type.Field("refreshHourTimeList", &Meta配置::refreshHourTimeList);
  type.Field("exchangeNeedCountGreen", &Meta配置::exchangeNeedCountGreen);
  type.Field("exchangeNeedCountBlue", &Meta配置::exchangeNeedCountBlue);
  type.Field("exchangeCoinPrice", &Meta配置::exchangeCoinPrice);
}
DESCRIBED(Meta配置);

void SHouseData::Describe(Type<SHouseData>& type) { type.Field("houseId", &SHouseData::houseId); }
DESCRIBED(SHouseData);

void MetaHouse配置::Describe(Type<MetaHouse配置>& type) {
  type.Field("houseList", &MetaHouse配置::houseList);
}
DESCRIBED(MetaHouse配置);

void 礼包配置::Describe(Type<礼包配置>& type) {
  type.Field("extra_gift_count", &礼包配置::extra_gift_count);
  type.Field("extra_gift_diamon_price", &礼包配置::extra_gift_diamon_price);
  type.Field("gift_white_list", &礼包配置::gift_white_list);
  type.Field("extra_gift_content", &礼包配置::extra_gift_content);
  type.Field("free_extra_gift", &礼包配置::free_extra_gift);
}
DESCRIBED(礼包配置);

void 特殊关卡广告配置::Describe(Type<特殊关卡广告配置>& type) {
  type.Field("order_cd", &特殊关卡广告配置::order_cd);
  type.Field("coin_price", &特殊关卡广告配置::coin_price);
  type.Field("coin_reduce_time", &特殊关卡广告配置::coin_reduce_time);
  type.Field("rv_reduce_time", &特殊关卡广告配置::rv_reduce_time);
  type.Field("rv_viewable_count", &特殊关卡广告配置::rv_viewable_count);
  type.Field("rv_viewable_cd", &特殊关卡广告配置::rv_viewable_cd);
  type.Field("dino_coin_cost", &特殊关卡广告配置::dino_coin_cost);
}
DESCRIBED(特殊关卡广告配置);

void AssetPathSO::Describe(Type<AssetPathSO>& type) { type.Field("pathList", &AssetPathSO::pathList); }
DESCRIBED(AssetPathSO);
