// Enums that tables, saves and all parts of the game share. Files store their names and numbers, so never
// change either.
#pragma once

#include "engine/assets/type.h"

// The kinds of work: 1 to 9 in the house and the pool, from 101 in the garden.
enum class EnumGameStepType {
  None,
  铲地板,
  吸垃圾,
  铺地板,
  抛光,
  吸灰尘,
  倒水泥,
  放家具,
  砸家具,
  清洁泳池,
  割草_草坪 = 101,
  割草_草墙,
  割草_灌木,
  长草_草坪,
  铺草皮,
  铲草皮,
  破碎地面,
};
DESCRIBED_ENUM(EnumGameStepType, None, 铲地板, 吸垃圾, 铺地板, 抛光, 吸灰尘, 倒水泥, 放家具, 砸家具, 清洁泳池,
               割草_草坪, 割草_草墙, 割草_灌木, 长草_草坪, 铺草皮, 铲草皮, 破碎地面)

enum class EToolsType {
  None,
  锤子,
  铲子,
  吸尘器,
  水泥桶,
  地板铺设范围检测器,
  清洁器,
  泳池清洁器,
  钻石袋子 = 2001,
  小猪扑满,
};
DESCRIBED_ENUM(EToolsType, None, 锤子, 铲子, 吸尘器, 水泥桶, 地板铺设范围检测器, 清洁器, 泳池清洁器, 钻石袋子,
               小猪扑满)

// The numbers of Gold, Diamond and Coins are also the ids of these rewards.
enum class ECurrencyType { None = 0, Gold = 1, Diamond = 2, Coins = 4, AdCoupon = 8 };
DESCRIBED_ENUM(ECurrencyType, None, Gold, Diamond, Coins, AdCoupon)

// The numbers are also the ids of the skills' items.
enum class ESkillBuffType { None, 快速补给 = 101, 快速回收, 属性提升 };
DESCRIBED_ENUM(ESkillBuffType, None, 快速补给, 快速回收, 属性提升)

enum class ItemTypeEnum { 基础货币, 高级货币, 资源, 消耗品, 皮肤, 礼包 };
DESCRIBED_ENUM(ItemTypeEnum, 基础货币, 高级货币, 资源, 消耗品, 皮肤, 礼包)

// 上下装 is a suit: top and trousers in one.
enum class ESkinPart { 头部, 上衣, 裤子, 鞋子, 上下装 };
DESCRIBED_ENUM(ESkinPart, 头部, 上衣, 裤子, 鞋子, 上下装)

enum class ESex { 男 = 1, 女, 宠物_狗 };
DESCRIBED_ENUM(ESex, 男, 女, 宠物_狗)

// Buttons of the world map.
enum class EBtnType { Map, Tools, Skin };
DESCRIBED_ENUM(EBtnType, Map, Tools, Skin)
