// Names of garden nodes that the builder creates and other code looks for. The objects for each kind of work
// are in a container that is named after it.
#pragma once

namespace garden {

inline constexpr char kContainer[] = "GardenContainer";
inline constexpr char kDecorativeHouse[] = "装饰性房屋";
inline constexpr char kPointSetSuffix[] = "_点位配置";

// Prefixes of nodes in the decorative house, followed by a kind of work. The node is only shown before, or
// after, the day of that work.
inline constexpr char kBefore[] = "before ";
inline constexpr char kAfter[] = "after ";

// Nodes in a point set, which marks the positions for one kind of work.
inline constexpr char kTriggerAreas[] = "触发区";
inline constexpr char kOwnerSpawn[] = "房主出生点";
inline constexpr char kPlayerSpawn[] = "玩家出生点";
inline constexpr char kFlowerSpots[] = "花花点位";
inline constexpr char kFlowerSignSpot[] = "花花镜头标识牌点位";
inline constexpr char kSleepySpots[] = "瞌睡点位";
inline constexpr char kSpecialCans[] = "特殊关卡垃圾桶点位";
inline constexpr char kDinosaurSpots[] = "恐龙点位";

inline constexpr char kFlowerBeds[] = "FlowerObjContainer";  // the flower challenge's flowers and sign
inline constexpr char kFlowerSign[] = "木牌";

inline constexpr char kAreaTrigger[] = "触发区域";  // the first child of each area

}  // namespace garden
