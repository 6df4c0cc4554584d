/*
 * Routes an item id to the system that keeps it. Currencies go to the save and the bar by
 * different calls at work and elsewhere, and other ids go to the item store.
 */
#include "views/goods.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/scene/scenes.h"
#include "framework/const_strings.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "views/currency_tools.h"

void GiveGoods(int id, int count, const GoodsFlight& flight) {
  // Zero and negative counts are ignored, so this can't be used to take goods away.
  if (count <= 0) return;
  const bool isAtWork = engine::ActiveSceneName() == ConstSceneName::GameScene;
  // Currency ids and item ids share one range of numbers; an id that matches no case below is
  // stored as a stackable item.
  switch (static_cast<ECurrencyType>(id)) {
    case ECurrencyType::Gold:
      return isAtWork ? GameData::GoldIncrease(count)
                      : Msg_GreenholdToStaff::GoldIncrease(count, flight.from, flight.delay);
    case ECurrencyType::Diamond:
      return isAtWork ? CurrencyTools::EarnAtWork(ECurrencyType::Diamond, count)
                      : Msg_GreenholdToStaff::DiamondIncrease(count, flight.from, flight.delay);
    case ECurrencyType::Coins:
      if (isAtWork) return CurrencyTools::EarnAtWork(ECurrencyType::Coins, count);
      // Coins are the one currency here that needs two calls away from work: this one for the save
      // and the next for the bar.
      StaffSaveData::CoinsIncrease(count);
      return Msg_GreenholdToStaff::RefreshCoin(count, flight.from, flight.delay);
    case ECurrencyType::AdCoupon:
      return GameData::AdCouponIncrease(count);
    default:
      ItemDataSystem::AddStackableItem(id, count);
  }
}
