/*
 * Looks up what the other prop code needs to know about a kind: its table row, numbers, icon and
 * label. Most answers start from RowOf, and NumberOf reads single values out of a row's
 * comma-separated list through EntryOf. The one thing that changes here is the set of owed props,
 * which Owe fills and ForgetDebt empties.
 */
#include "level/props/prop_kinds.h"

#include <ranges>
#include <set>

#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "framework/tessel/res.h"
#include "level/roles/src_base_role_control.h"
#include "state/global_data.h"
#include "state/save/game_data.h"
#include "state/save/saved_amount.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"

namespace PropKinds {

using enum EItemsType;

namespace {

constexpr std::pair<EToolsType, SuperTool> kSuperTools[] = {
    {EToolsType::铲子, {"超级工具_铲地板", "铲地板", 0}},
    {EToolsType::清洁器, {"超级工具_抛光", "抛光", 1}},
    {EToolsType::水泥桶, {"超级工具_倒水泥", "水泥", 2}},
    {EToolsType::吸尘器, {"超级工具_吸垃圾", "吸垃圾", 3}},
    {EToolsType::泳池清洁器, {"超级工具_清洁泳池", "泳池清理", 4}},
};

constexpr std::pair<EItemsType, const char*> kAdvertLabels[] = {
    {无限容量, "Item_Capacity"},  {吸铁石, "Item_Magnet"},    {全体暴走, "Item_Explosive"},
    {金钱袋子, "Item_Gold"},      {钻石袋子, "Item_Diamond"}, {工具车, "Truck_Unlock"},
    {超级工具, "Item_SuperTool"}, {电池, "Item_Battery"},
};

PerRun<std::set<EItemsType>> owed;

}  // namespace

// The kind needs a row in the table, so check for None before calling this.
const 随机道具表_Entity& RowOf(EItemsType kind) { return NewConfig::data_Prop().Items.At(IdOf(kind)); }

// Counts entries from 0: index 1 of "30,50,80" gives "50", and index 3 gives an empty string.
std::string EntryOf(std::string_view list, int index) {
  for (const auto entry : std::views::split(list, ',')) {
    if (index == 0) return {entry.begin(), entry.end()};
    --index;
  }
  return {};
}

float NumberOf(EItemsType kind, int index) {
  // A missing entry reads as 0, because strtof finds no number in an empty string.
  return std::strtof(EntryOf(RowOf(kind).num, index).c_str(), nullptr);
}

bool UnlocksToday(EItemsType kind) { return RowOf(kind).unlock == GameData::CurrLevel(); }

bool IsOwed(EItemsType kind) { return owed->contains(kind); }
void Owe(EItemsType kind) { owed->insert(kind); }
void ForgetDebt(EItemsType kind) { owed->erase(kind); }

uint64_t GoldInBag() {
  const uint64_t drop = ParseAmount(NewConfig::data_Level().Level.At(GameData::CurrLevelNo()).drop);
  // The number is a percentage of the level's drop: 50 with a drop of 2000 gives 1000.
  return CurrencyTools::ToCount(NumberOf(金钱袋子) / 100 * static_cast<float>(drop));
}

// Null if the current tool has no super form. The result points into a constant table, so it stays
// valid.
const SuperTool* CurrentSuperTool() {
  for (const auto& [tool, form] : kSuperTools) {
    if (tool == Src_BaseRoleControl::GetCurrentTools()) return &form;
  }
  return nullptr;
}

void ShowIcon(engine::Image& image, EItemsType kind) {
  const SuperTool* form = kind == 超级工具 ? CurrentSuperTool() : nullptr;
  // A super tool without a form for the current tool falls back to the row's own name.
  const std::string_view name = form ? form->icon : RowOf(kind).name;
  // If there is no such sprite, the image keeps the one it has.
  if (const auto sprite = Res::getRes<engine::Sprite>(Concat(GlobalData::PropsIconPath, name, ".png")))
    image.SetSprite(sprite);
}

std::string GetRVName(EItemsType kind) {
  for (const auto& [labelled, label] : kAdvertLabels) {
    if (labelled == kind) return label;
  }
  // The advanced tools share one label, so they aren't listed in kAdvertLabels.
  return IsAdvancedTool(kind) ? "Item_AdvancedItem" : "";
}

}  // namespace PropKinds
