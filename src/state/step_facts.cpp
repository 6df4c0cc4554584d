/*
 * Answers, for one kind of work, which tool, assets, skill and sounds belong to it. One constant
 * table holds an entry for each value of EnumGameStepType, and StepFacts::Of searches it, so a
 * fact changes by editing data and not code. Fields that an entry leaves out keep the defaults of
 * StepFacts. The table is built during static initialization, so Of must not be called from
 * another file's static initializers.
 */
#include "state/step_facts.h"

#include <algorithm>

using enum EnumGameStepType;
using Skill = ESkillBuffType;
using Tool = EToolsType;

namespace {

constexpr char kDebrisTrail[] = "Assets/Game/ArtAsset/道具/道具特效/Fx_碎片拖尾.prefab";
constexpr char kGrass[] = "CutGrass";  // the label of a group of assets

// None has to stay first, because Of falls back to the front entry; the order of the others does
// not matter. Within an entry, C++ requires the fields in the order in which StepFacts declares
// them. Sounds are pointers to members, so they name a clip without needing the loaded sound
// table.
const std::vector<StepFacts> kFacts = {
    {.type = EnumGameStepType::None},
    {.type = 砸家具, .tool = Tool::锤子, .files = {kDebrisTrail}},
    {.type = 铲地板,
     .tool = Tool::铲子,
     .files = {kDebrisTrail, "Assets/Game/Tile/地板形状/破碎地板_三角.prefab"}},
    {.type = 吸灰尘},
    {.type = 吸垃圾,
     .tool = Tool::吸尘器,
     .files = {"Assets/Game/Tile/垃圾/蟑螂.prefab", "Assets/Game/Tile/垃圾/老鼠.prefab",
               "Assets/Game/Tile/垃圾/蜘蛛.prefab", kDebrisTrail},
     .skill = Skill::快速回收},
    {.type = 破碎地面,
     .skill = Skill::快速回收,
     .stacked = &游戏音效表::地板_碎地面堆叠,
     .thrown = &游戏音效表::碎地面回收},
    {.type = 铺地板,
     .tool = Tool::地板铺设范围检测器,
     .files = {"Assets/Game/ArtAsset/触发区域/地板触发区域.prefab",
               "Assets/Game/ArtAsset/室外道具/室外道具_地板纸箱.prefab",
               "Assets/Game/Tile/地板形状/地板_手上.prefab", "Assets/Game/Tile/地板形状/铺设_地板_通用.mat",
               "Assets/Game/Effect/铺地板成功烟雾.prefab"},
     .skill = Skill::快速补给,
     .bringsGoods = true},
    {.type = 割草_草坪,
     .files = {kGrass},
     .skill = Skill::快速回收,
     .stacked = &游戏音效表::草垛堆叠,
     .thrown = &游戏音效表::草垛_草皮回收},
    {.type = 割草_草墙,
     .files = {kGrass},
     .skill = Skill::快速回收,
     .stacked = &游戏音效表::草垛堆叠,
     .thrown = &游戏音效表::草垛_草皮回收},
    {.type = 割草_灌木,
     .files = {kGrass},
     .skill = Skill::快速回收,
     .stacked = &游戏音效表::草垛堆叠,
     .thrown = &游戏音效表::草垛_草皮回收},
    {.type = 长草_草坪, .files = {kGrass}, .skill = Skill::快速补给, .bringsWater = true},
    {.type = 铺草皮},
    {.type = 铲草皮, .files = {kGrass}, .skill = Skill::快速回收, .stacksOnBack = false},
    {.type = 抛光,
     .tool = Tool::清洁器,
     .files = {"Assets/Game/Effect/倒污水.prefab"},
     .skill = Skill::快速回收},
    {.type = 放家具,
     .files = {"Assets/Game/ArtAsset/触发区域/盒子触发区域.prefab",
               "Assets/Game/ArtAsset/室外道具/室外道具_纸箱.prefab",
               "Assets/Game/ArtAsset/通用资源/通用包装盒.prefab",
               "Assets/Game/ArtAsset/触发区域/家具位置提示.prefab",
               "Assets/Game/OpenParams/OpenParams_CutGrass.asset"},
     .skill = Skill::快速补给,
     .bringsGoods = true},
    {.type = 倒水泥,
     .tool = Tool::水泥桶,
     .files = {"Assets/Game/ArtAsset/触发区域/倒水泥触发区域.prefab",
               "Assets/Game/ArtAsset/室外道具/室外道具_水泥袋子.prefab"}},
    {.type = 清洁泳池,
     .tool = Tool::泳池清洁器,
     .files = {"Assets/Game/Effect/倒污水_泳池.prefab", "Assets/Game/Effect/泳池水花.prefab",
               "Assets/Game/ArtAsset/触发区域/开始工作触发区域.prefab",
               "Assets/Game/ArtAsset/触发区域/停止工作触发区域.prefab"},
     .isInPool = true},
};

}  // namespace

const StepFacts& StepFacts::Of(EnumGameStepType type) {
  // Compares only `type`, so of two entries for the same kind the second would never be found.
  const auto found = std::ranges::find(kFacts, type, &StepFacts::type);
  // A number that matches no kind gives the None entry. The reference points into the constant
  // table, so callers may keep it.
  return found == kFacts.end() ? kFacts.front() : *found;
}
