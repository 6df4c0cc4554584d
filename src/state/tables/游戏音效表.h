/*
 * Declares one asset that holds the game's sounds as shared clips, so code picks a sound by member
 * name and not by path. Describe is only declared here.
 */
#pragma once

#include <memory>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/type.h"

namespace engine {
// A declaration is enough, because a shared_ptr member doesn't need the complete class.
class AudioClip;
}

// All sounds of the game, each named after its use.
struct 游戏音效表 : engine::Asset {
  using Clip = std::shared_ptr<engine::AudioClip>;

  // A clip is null until something assigns it.
  Clip 割草墙;
  Clip 割草坪;
  Clip 割灌木;
  Clip 铲草皮;
  Clip 破碎地面;
  Clip 种草;
  Clip 草垛堆叠;
  Clip 草皮堆叠;
  Clip 草垛_草皮回收;
  Clip 灰尘回收;
  Clip 角色欢呼;
  Clip 地板_碎地面堆叠;
  Clip 铺地板;
  Clip 搬家具;
  Clip 放家具;
  Clip 充电中;
  Clip 低电量提示;
  Clip 补充水分;
  Clip 抛光;
  Clip 吸落叶;
  Clip 垃圾袋生成;
  Clip 碎地面回收;
  Clip 开门;
  Clip 关门;
  Clip 主界面家具;
  Clip 垃圾袋回收;
  Clip 汽车;
  Clip 低电量提示2;
  Clip 刀片空转;
  Clip 道具按钮点击;
  Clip 道具_属性提升循环;
  Clip 道具生成;
  Clip 道具上飘;
  Clip 木箱爆开;
  // The animal calls are lists with several variants for one use. A list starts empty, so check
  // that before picking an element.
  std::vector<Clip> 鸡_移动_叫声_list;
  std::vector<Clip> 鸡_吃食_叫声_list;
  std::vector<Clip> 猪_移动_叫声_list;
  std::vector<Clip> 猪_吃食_叫声_list;
  Clip meta_浇水声;
  Clip 房主任务完成;
  Clip 房主任务失败;
  Clip 房主任务_花被踩扁;
  Clip 房主任务_狗睡眠;
  Clip 房主任务_狗警觉;
  Clip 房主任务_狗醒来;
  Clip 房主任务_狗生气跑动;
  Clip 房主任务_狗生气静止;
  Clip 特殊任务_恐龙_脚本声_通用;
  Clip 特殊任务_恐龙_吼声_霸王龙;
  Clip 特殊任务_恐龙_吼声_迅猛龙;
  Clip 特殊任务_恐龙_吼声_三角龙;
  Clip 特殊任务_恐龙_吼声_剑龙;
  Clip 特殊任务_恐龙_吼声_雷龙;
  Clip 特殊任务_恐龙_撞击;
  Clip 钞票增加;
  Clip 按钮点击;
  Clip 喷彩带;
  Clip 空提示;
  Clip 满提示;
  Clip 宝箱开启;
  Clip 宝箱待机;
  Clip 家具进度;
  Clip 穿上衣服;
  Clip 脱下衣服;
  Clip 皮肤兑换_获得皮肤;
  Clip 故事成就_获得钻石;
  Clip 故事成就_finished敲章;
  Clip 背景音乐_主界面;
  Clip 环境_流水声;
  Clip 背景音乐_工作中;
  Clip 背景音乐_恐龙关卡;

  static void Describe(engine::Type<游戏音效表>& type);
};
