/*
 * Compares the cheapest of three upgrade prices with the saved gold; equality is enough.
 */
#include "state/upgrade_manager.h"

#include "state/role_data.h"
#include "state/save/game_data.h"

bool UpgradeManager::EnableUpgrade() const {
  const BaseData& levels = RoleData::baseData;
  return std::min({levels.power_price(), levels.capacity_price(), levels.speed_price()}) <=
         GameData::CurrGold();
}
