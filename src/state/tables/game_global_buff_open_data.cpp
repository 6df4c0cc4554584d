#include "state/tables/game_global_buff_open_data.h"

#include "engine/assets/describe.h"

void OpenParams_GameGlobalBuff::Describe(engine::Type<OpenParams_GameGlobalBuff>& type) {
  using Params = OpenParams_GameGlobalBuff;
  type.Field("saveIntervalSec", &Params::saveIntervalSec);
  type.Field("multiBenifitMoney_FirstFreeduration", &Params::multiBenifitMoney_FirstFreeduration);
  type.Field("multiBenifitMoney_duration", &Params::multiBenifitMoney_duration);
  type.Field("multiBenifitMoney_multiplier", &Params::multiBenifitMoney_multiplier);
  type.Field("multiBenifitMoney_coinPrice", &Params::multiBenifitMoney_coinPrice);
  type.Field("multiBenifitMoney_buyNumLimit", &Params::multiBenifitMoney_buyNumLimit);
  type.Field("multiBenifitMoney_delayShowSec", &Params::multiBenifitMoney_delayShowSec);
}
DESCRIBED(OpenParams_GameGlobalBuff);
