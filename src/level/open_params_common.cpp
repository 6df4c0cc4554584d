/*
 * Fetches the shared tuning from the asset cache. If it isn't there, Cached logs an error and
 * returns a new object with the default values, which isn't cached, so the next call makes
 * another.
 */
#include "level/open_params_common.h"

#include "engine/assets/describe.h"
#include "framework/tessel/res.h"

std::shared_ptr<OpenParams_Common> OpenParams_Common::Cached() {
  constexpr char kAddress[] = "Assets/Game/OpenParams/OpenParams_Common.asset";
  if (auto cached = Res::getRes<OpenParams_Common>(kAddress)) return cached;
  Error(kAddress, " is not loaded; see labels.json");
  return std::make_shared<OpenParams_Common>();
}

void OpenParams_Common::Describe(Type<OpenParams_Common>& type) {
  type.Fields<&OpenParams_Common::appearQuickFinishBtnPercent, &OpenParams_Common::throwWaitSec,
              &OpenParams_Common::supplyWaitSec, &OpenParams_Common::handWaitSec>();
}
DESCRIBED(OpenParams_Common);
