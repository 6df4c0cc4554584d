/*
 * Tells the engine which fields each settings record has, so that the records can be read from
 * content files. Every record has a Describe, which lists its fields as pointers to members, and a
 * DESCRIBED line for the type. Records that are nested in others are described in the same way,
 * here just before the record that contains them. The default values are in the header; a field
 * that is left out of its list would keep its default.
 */
#include "state/tables/settings.h"

#include "engine/assets/describe.h"

using engine::Type;

void SExchangeAssembleData::Describe(Type<SExchangeAssembleData>& type) {
  type.Fields<&SExchangeAssembleData::cost_currencyType, &SExchangeAssembleData::cost_amount,
              &SExchangeAssembleData::reward_currencyType, &SExchangeAssembleData::reward_amount>();
}
DESCRIBED(SExchangeAssembleData);

void 通用配置::Describe(Type<通用配置>& type) {
  // exchangeDiamondToCoins is a nested record, with the fields described above. By default it
  // trades 10 Diamond for 30 Coins, or 3 Coins for each Diamond.
  type.Fields<&通用配置::baseAnimateRatio, &通用配置::exchangeDiamondToCoins>();
}
DESCRIBED(通用配置);

void BaseSkillData::Describe(Type<BaseSkillData>& type) {
  // ID is a plain number here, and nothing compares it with ESkillBuffType, so the two must be
  // kept equal by hand: 101, 102 and 103. The default weights of the three skills, 40, 40 and 20,
  // add up to 100.
  type.Fields<&BaseSkillData::ID, &BaseSkillData::weight, &BaseSkillData::coins>();
}
DESCRIBED(BaseSkillData);

void 技能道具配置::Describe(Type<技能道具配置>& type) {
  type.Fields<
      &技能道具配置::skill_unlock_level, &技能道具配置::skill_box_max_count, &技能道具配置::skill_box_percent,
      &技能道具配置::skill_box_protect_level_count, &技能道具配置::skill_1_data, &技能道具配置::skill_1_value,
      &技能道具配置::skill_1_water_down_percent, &技能道具配置::skill_2_data, &技能道具配置::skill_2_percent,
      &技能道具配置::skill_3_data, &技能道具配置::skill_3_capacity_value, &技能道具配置::skill_3_speed_value,
      &技能道具配置::skill_3_duration_time>();
}
DESCRIBED(技能道具配置);

void 广告点名称配置::Describe(Type<广告点名称配置>& type) {
  // The text of each placement label equals its field's name by default, but the two are separate:
  // renaming a field does not change the label.
  type.Fields<&广告点名称配置::End_Multiple_Rewards, &广告点名称配置::Extra_Gift,
              &广告点名称配置::Shop_Rewards, &广告点名称配置::Special_End_Multiple_Rewards,
              &广告点名称配置::Special_Order_Reduce_CD, &广告点名称配置::Special_Order_Overtime,
              &广告点名称配置::Main_Task_Multiple_Rewards, &广告点名称配置::Activity_Exchange_Skin,
              &广告点名称配置::Furniture_Buy, &广告点名称配置::Skin_Collect_Reward,
              &广告点名称配置::multiRewardsAdStartLevel, &广告点名称配置::noThanksAdStartLevel,
              &广告点名称配置::noThanksDelayTime, &广告点名称配置::Main_Task_Multiple_Value,
              &广告点名称配置::Completed_Multiple_Value, &广告点名称配置::Cross_Promo_StartLevel,
              &广告点名称配置::AdCoupon_Price, &广告点名称配置::AdCoupon_StoryGetNum,
              &广告点名称配置::SkinManualRewardCD>();
}
DESCRIBED(广告点名称配置);

void 音量衰减距离配置::Describe(Type<音量衰减距离配置>& type) {
  // The five dinosaurs share dis_Dino_Min, while the fountain and the dog each have their own
  // minimum. A minimum has to stay below its silent distance to leave room for fading: a Trex
  // fades between 5 and 10 by default.
  type.Fields<&音量衰减距离配置::dis_Dino_Min, &音量衰减距离配置::dis_Trex, &音量衰减距离配置::dis_Raptor,
              &音量衰减距离配置::dis_Triceratops, &音量衰减距离配置::dis_Stegosaurus,
              &音量衰减距离配置::dis_Brontosaurus, &音量衰减距离配置::dis_FountainFlow_Min,
              &音量衰减距离配置::dis_FountainFlow, &音量衰减距离配置::dis_DogBark_Min,
              &音量衰减距离配置::dis_DogBark>();
}
DESCRIBED(音量衰减距离配置);

// The default of 14400 seconds is 4 hours.
void Shop商店配置::Describe(Type<Shop商店配置>& type) { type.Fields<&Shop商店配置::refreshPropTime>(); }
DESCRIBED(Shop商店配置);

void Meta配置::Describe(Type<Meta配置>& type) {
  // innerRadius has to be smaller than outerRadius, or the half visible stage disappears. With the
  // defaults 2 and 3, a price tag at distance 2.5 is half visible.
  type.Fields<&Meta配置::baseMajorMoveSpeed, &Meta配置::baseMajorRotateSpeed, &Meta配置::baseNpcMoveSpeed,
              &Meta配置::baseNPCRotateSpeed, &Meta配置::basePetMoveSpeed, &Meta配置::basePetRotateSpeed,
              &Meta配置::innerRadius, &Meta配置::outerRadius, &Meta配置::unlockTaskAchieve,
              &Meta配置::refreshHourTimeList, &Meta配置::exchangeNeedCountGreen,
              &Meta配置::exchangeNeedCountBlue, &Meta配置::exchangeCoinPrice>();
}
DESCRIBED(Meta配置);

void SHouseData::Describe(Type<SHouseData>& type) { type.Fields<&SHouseData::houseId>(); }
DESCRIBED(SHouseData);

void MetaHouse配置::Describe(Type<MetaHouse配置>& type) { type.Fields<&MetaHouse配置::houseList>(); }
DESCRIBED(MetaHouse配置);

void 礼包配置::Describe(Type<礼包配置>& type) {
  // The three lists are empty by default, so the gifts themselves have to come from the content
  // file, while the count and the price start at 3.
  type.Fields<&礼包配置::extra_gift_count, &礼包配置::extra_gift_diamon_price, &礼包配置::gift_white_list,
              &礼包配置::extra_gift_content, &礼包配置::free_extra_gift>();
}
DESCRIBED(礼包配置);

void 特殊关卡广告配置::Describe(Type<特殊关卡广告配置>& type) {
  // By default one reduction takes 7200 of the 43200 seconds, so six of them equal the full 12
  // hours, one more than rv_viewable_count.
  type.Fields<&特殊关卡广告配置::order_cd, &特殊关卡广告配置::coin_price, &特殊关卡广告配置::coin_reduce_time,
              &特殊关卡广告配置::rv_reduce_time, &特殊关卡广告配置::rv_viewable_count,
              &特殊关卡广告配置::rv_viewable_cd, &特殊关卡广告配置::dino_coin_cost>();
}
DESCRIBED(特殊关卡广告配置);

void AssetPathSO::Describe(Type<AssetPathSO>& type) { type.Fields<&AssetPathSO::pathList>(); }
DESCRIBED(AssetPathSO);
