// Names that the game shares with its save files, templates and scenes.
#pragma once

#include <vector>

namespace ConstStrings {

// Save keys. Changing one loses what players have stored.
inline constexpr char chapter[] = "chapter";
// Keys match character by character, capitals included. These are char arrays, so == between two
// of them compares addresses and not text; wrap one in std::string_view to compare what they say.
inline constexpr char gold[] = "gold";
inline constexpr char strength[] = "strength";
inline constexpr char capacity[] = "capacity";
inline constexpr char speed[] = "speed";
inline constexpr char isMusicOn[] = "isMusicOn";
inline constexpr char isVibrateOn[] = "isVibrateOn";
inline constexpr char isSoundOn[] = "isSoundOn";
inline constexpr char isFriendAIOn[] = "isFriendAIOn";
inline constexpr char isPetAIOn[] = "isPetAIOn";
inline constexpr char isAdCouponOn[] = "isAdCouponOn";
inline constexpr char isGuideArrowOn[] = "isGuideArrowOn";
inline constexpr char isSwitchMap[] = "isSwitchMap";
inline constexpr char hiredEmployee[] = "hiredEmployee";
inline constexpr char diamond[] = "diamond";
inline constexpr char adCoupon[] = "adCoupon";
inline constexpr char lastPlayTimeStamp[] = "lastPlayTimeStamp";
inline constexpr char unUsedWormsName[] = "unUsedWormsName";
// Written with a capital L in "UnLock", as in skinUnLockDic but not in skinUnlockSortList. Making
// the three alike would change a key that players have stored.
inline constexpr char skinUnLockPoint[] = "skinUnLockPoint";
inline constexpr char currUseSkinId[] = "currUseSkinId";
inline constexpr char needSkinRedDot[] = "needSkinRedDot";
inline constexpr char needToolsRedDot[] = "needToolsRedDot";
inline constexpr char needFirstUnlockSkillBuff[] = "needFirstUnlockSkillBuff";
inline constexpr char skillBuffFirstPopWindow[] = "skillBuffFirstPopWindow";
inline constexpr char nearGenerateSkillBoxLevel[] = "nearGenerateSkillBoxLevel";
// A key of its own beside "diamond", as havingAdCoupon is beside "adCoupon": a value saved under
// one is not found under the other.
inline constexpr char havingDiamond[] = "havingDiamond";
inline constexpr char havingAdCoupon[] = "havingAdCoupon";
inline constexpr char petList[] = "petList";
inline constexpr char currentControlRoleID[] = "currentControlRoleID";
inline constexpr char GameGlobalBuffStorageData[] = "GameGlobalBuffStorageData";
inline constexpr char MetaHandle_RaceEventStorageData[] = "MetaHandle_RaceEventStorageData";
inline constexpr char MetaHandle_SceneAnimalStorageData[] = "MetaHandle_SceneAnimalStorageData";
inline constexpr char skinUnlockSortList[] = "skinUnlockSortList";
inline constexpr char skinUnLockDic[] = "skinUnLockDic";
inline constexpr char roleToolsField[] = "roleToolsField";
inline constexpr char toolCartRemainTime[] = "toolCartRemainTime";
inline constexpr char guideConstraint[] = "guideConstraint";
inline constexpr char canFallStepStandPaint[] = "canFallStepStandPaint";
inline constexpr char firstPropertyUpgradeGuide[] = "firstPropertyUpgradeGuide";
inline constexpr char firstUnlockBtn[] = "firstUnlockBtn";
inline constexpr char canGuideWorldTools[] = "canGuideWorldTools";
inline constexpr char MiniGameUnlockTask[] = "MiniGameUnlockTask";
inline constexpr char enableUpgradeGuide[] = "enableUpgradeGuide";

// Unused: names of trigger areas and props in a level.
inline constexpr char diamondRecycleTriggerArea[] = "钻石回收区域";
// The text means "trigger area of the next level", while the constant speaks of a house.
inline constexpr char nextHouseTriggerArea[] = "下一关触发区域";
// Means "trigger area for getting the tool cart".
inline constexpr char ToolsCartGetTriggerArea[] = "工具车获得触发区域";
inline constexpr char RichesGetTriggerArea[] = "富豪道具获得触发区域";
// The names from here to PropBatteryTriggerArea start with "道具触发区域_" (prop trigger area) and
// differ only after the underscore. This one ends in "unlimited capacity".
inline constexpr char PropCapacityTriggerArea[] = "道具触发区域_无限容量";
// Ends in "magnet".
inline constexpr char PropAdsorbTriggerArea[] = "道具触发区域_吸铁石";
// Ends in "everyone goes berserk".
inline constexpr char PropExciteTriggerArea[] = "道具触发区域_全体暴走";
inline constexpr char PropMoneyBagTriggerArea[] = "道具触发区域_金钱袋子";
inline constexpr char PropDiamondBagTriggerArea[] = "道具触发区域_钻石袋子";
inline constexpr char PropSuperToolTriggerArea[] = "道具触发区域_超级工具";
// Ends in "finish at once".
inline constexpr char PropFinishTriggerArea[] = "道具触发区域_立即完成";
// The endings from here to PropAdvabcedTileTriggerArea begin with "高级" (advanced); this one is
// "advanced cement pouring".
inline constexpr char PropAdvabcedCementTriggerArea[] = "道具触发区域_高级倒水泥";
inline constexpr char PropAdvabcedGarbageTriggerArea[] = "道具触发区域_高级吸垃圾";
// Ends in "advanced polishing", although the constant is named after paint.
inline constexpr char PropAdvabcedPaintTriggerArea[] = "道具触发区域_高级抛光";
inline constexpr char PropAdvabcedPutFurnitureTriggerArea[] = "道具触发区域_高级放家具";
inline constexpr char PropAdvabcedPoolTriggerArea[] = "道具触发区域_高级清洁泳池";
inline constexpr char PropAdvabcedBreakFurnitureTriggerArea[] = "道具触发区域_高级砸家具";
// Ends in "advanced floor scraping"; the next one ends in "advanced floor laying".
inline constexpr char PropAdvabcedCleanOldTriggerArea[] = "道具触发区域_高级铲地板";
inline constexpr char PropAdvabcedTileTriggerArea[] = "道具触发区域_高级铺地板";
inline constexpr char PropBatteryTriggerArea[] = "道具触发区域_电池";
// Means "general prop trigger area". It contains "道具触发区域" but no underscore, so a search for the
// full prefix of the Prop names above doesn't find it.
inline constexpr char HouseOutToolTrigger[] = "通用道具触发区域";
inline constexpr char HouseOutToolTilingTrigger[] = "地板触发区域";
inline constexpr char HouseOutToolPouringTrigger[] = "倒水泥触发区域";
// Means "box trigger area"; HouseNewFurniture likewise names a carton and not the furniture in it.
inline constexpr char HouseOutToolFurnitureTrigger[] = "盒子触发区域";
// The outdoor props share the start "室外道具_"; this one ends in "dustbin".
inline constexpr char HouseOutDustbin[] = "室外道具_垃圾桶";
inline constexpr char HouseOutCement[] = "室外道具_水泥袋子";
inline constexpr char HouseOutFloorTile[] = "室外道具_地板纸箱";
inline constexpr char HouseOutPolish[] = "室外道具_垃圾桶";
inline constexpr char HouseNewFurniture[] = "室外道具_纸箱";
// Means "general trigger area_pool work"; the next one has the same start and ends in "pool work
// stops".
inline constexpr char SwimmingPoolWorkArea[] = "通用触发区域_泳池工作";
inline constexpr char SwimmingPoolStopWorkArea[] = "通用触发区域_泳池停止工作";
inline constexpr char InRoomTriggerName[] = "InRoomTrigger";

// Unused: colours of the pool tool's head light.
inline constexpr char green[] = "green";
inline constexpr char yellow[] = "yellow";
inline constexpr char red[] = "red";

}  // namespace ConstStrings

namespace ConstObjectPoolName {
inline constexpr char Particle_Tools_Levelup[] = "Particle_Tools_Levelup";
}  // namespace ConstObjectPoolName

namespace ConstSceneName {
inline constexpr char LoadingScene[] = "LoadingScene";
inline constexpr char WorldScene[] = "WorldScene";
inline constexpr char Staff_MainScene[] = "Staff_MainScene";
inline constexpr char GameScene[] = "GameScene";
}  // namespace ConstSceneName

// Names of events for EventSystem.
namespace EventName {
// Entrance::Describe ties this to testEvent, which takes an int and a std::string. velatestEvent2
// goes to testEvent2, with the same parameters.
inline constexpr char velatestEvent[] = "velatestEvent";
inline constexpr char velatestEvent2[] = "velatestEvent2";
inline constexpr char Drag_Begin[] = "Drag_Begin";
inline constexpr char Drag_Move[] = "Drag_Move";
inline constexpr char Drag_End[] = "Drag_End";
inline constexpr char OnClickDown[] = "OnClickDown";
inline constexpr char OnClickUp[] = "OnClickUp";
inline constexpr char OnClickSuccess[] = "OnClickSuccess";
inline constexpr char ProgressLevelCompleted[] = "ProgressLevelCompleted";
}  // namespace EventName

// The values that a new player starts with. Unused: GameData::SaveData_Init has its own.
struct LocalData {
  // Starts at 1, as strength, capacity and speed do; gold starts at 0.
  int chapter = 1;
  int gold = 0;
  int strength = 1;
  int capacity = 1;
  int speed = 1;
  // Has the opposite sense to the "On" flags below: here false is the value that leaves sound on.
  bool isMute = false;
  bool isVibrateOn = true;
  bool isSoundOn = true;
  bool isSwitchMap = true;
  // Empty, so nobody is hired at the start.
  std::vector<int> hiredEmployee;
};
