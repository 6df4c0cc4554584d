/*
 * Takes the number from the special order's row while one is entered, otherwise from the day's.
 */
#include "level/level_goods.h"

#include "state/save/game_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"

int LevelGoods() {
  if (*SpecLevelHandle::s_canEnter) return SpecLevelHandle::activityLevelConfigData().level_drop;
  return (*GameData::currentConfLevel)->level_drop;
}
