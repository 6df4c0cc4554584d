#pragma once

// The SDK's main headers. Each one brings its class into global scope and can be included alone.

#include "sdk/adverts/ferrow_admanager.h"
#include "sdk/adverts/iaa.h"
#include "sdk/analytics.h"
#include "sdk/dev_log.h"
#include "sdk/ga_wrap.h"
#include "sdk/mini_game_tool.h"
#include "sdk/orb.h"
#include "sdk/routine_runner.h"
#include "sdk/sdk_wrap.h"
