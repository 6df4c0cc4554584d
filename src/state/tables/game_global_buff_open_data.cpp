/*
 * Describes the fields of the global buff's settings to the engine, so that a content file can
 * fill them.
 */
#include "state/tables/game_global_buff_open_data.h"

#include "engine/assets/describe.h"

void OpenParams_GameGlobalBuff::Describe(engine::Type<OpenParams_GameGlobalBuff>& type) {
  using Params = OpenParams_GameGlobalBuff;
  // C++ cannot list a struct's fields by itself, so a new setting must be added here too.
  type.Fields<&Params::saveIntervalSec, &Params::multiBenifitMoney_FirstFreeduration,
              &Params::multiBenifitMoney_duration, &Params::multiBenifitMoney_multiplier,
              &Params::multiBenifitMoney_coinPrice, &Params::multiBenifitMoney_buyNumLimit,
              &Params::multiBenifitMoney_delayShowSec>();
}
DESCRIBED(OpenParams_GameGlobalBuff);
