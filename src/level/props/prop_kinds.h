// The kinds of props, and what their table says about them.
#pragma once

#include "framework/engine_names.h"

struct 随机道具表_Entity;
namespace engine {
class Image;
}

// The number is the row of 随机道具表; the name is part of the names of files and nodes.
enum class EItemsType {
  None,
  无限容量,
  吸铁石,
  全体暴走,
  金钱袋子,
  钻石袋子,
  工具车,
  超级工具,
  高级铺地板 = 1000,
  高级放家具,
  高级铲地板,
  高级砸家具,
  高级吸垃圾,
  高级抛光,
  高级清洁泳池,
  高级倒水泥,
  电池 = 2000,
  富豪 = 3000,
};
DESCRIBED_ENUM(EItemsType, None, 无限容量, 吸铁石, 全体暴走, 金钱袋子, 钻石袋子, 工具车, 超级工具, 高级铺地板,
               高级放家具, 高级铲地板, 高级砸家具, 高级吸垃圾, 高级抛光, 高级清洁泳池, 高级倒水泥, 电池, 富豪)

namespace PropKinds {

// How the super tool looks in the running step, which depends on the step's own tool.
struct SuperTool {
  std::string_view icon;
  std::string_view model;  // the name of its node in the prop
  int title;               // the index of its name in `item_name` of 随机道具表
};

inline int IdOf(EItemsType kind) { return static_cast<int>(kind); }
inline bool IsAdvancedTool(EItemsType kind) {
  return kind >= EItemsType::高级铺地板 && kind < EItemsType::电池;
}
const 随机道具表_Entity& RowOf(EItemsType kind);
std::string EntryOf(std::string_view list, int index);  // from a comma-separated list; empty past its end
float NumberOf(EItemsType kind, int index = 0);         // a number from its row's `num`
bool UnlocksToday(EItemsType kind);
// If an advert ends only after the player has left the level, its prop is free the next time it is offered.
bool IsOwed(EItemsType kind);
void Owe(EItemsType kind);
void ForgetDebt(EItemsType kind);
uint64_t GoldInBag();
const SuperTool* CurrentSuperTool();  // null for a tool without a super form
void ShowIcon(engine::Image& image, EItemsType kind);
std::string GetRVName(EItemsType kind);  // the label of its advert; empty without one

}  // namespace PropKinds
