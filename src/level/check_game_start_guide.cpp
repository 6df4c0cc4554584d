/*
 * Holds the day's work back until the player has moved or the planner is on. One routine shows the
 * tip, reports the start of the level and then checks once a frame. Afterwards it marks the work
 * as begun, runs the caller's action and removes the component, so each component serves one call.
 */
#include "level/check_game_start_guide.h"

#include "characters/staff_ai_base.h"
#include "engine/assets/describe.h"
#include "framework/const_strings.h"
#include "level/game_manager.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/views/view_game_ui.h"
#include "sdk/sdk_wrap.h"
#include "state/game_config.h"
#include "state/save/game_data.h"
#include "state/spec_level_handle.h"

namespace {
constexpr float kMinMove = 1e-5f;
}

void CheckGameStartGuide::Describe(Type<CheckGameStartGuide>& type) {
  type.LaunchIn(ConstSceneName::GameScene);
}
DESCRIBED(CheckGameStartGuide);

void CheckGameStartGuide::PlayerGetControll(std::function<void()> action) {
  StartRoutine(WaitForFirstMove(std::move(action)));
}

Routine CheckGameStartGuide::WaitForFirstMove(std::function<void()> action) {
  const Ref<Src_PlayerControl> player = PlayManager::instance->player;
  const Ref<View_GameUI> hud = PlayManager::instance->gameUI;
  player->AIController->SetOpenAI(false);
  hud->ShowOperateGuideTips("");
  SdkWrap::OnLevelStart(SpecLevelHandle::s_canEnter ? SpecLevelHandle::s_specLevelNo()
                                                    : GameData::CurrLevel());
  const Vec3 start = player->Object()->Position();
  // The first test comes a frame after the start position was taken. In automatic play the AI is
  // switched back on here, and its movement ends the wait.
  do {
    co_await NextFrame();
    GameManager::SetPlayerCanTouch(true);
    if (GameTest::s_isPlayAuto) player->AIController->SetOpenAI(true);
  } while (!player->IsPlannerOn() && Distance(player->Object()->Position(), start) < kMinMove);

  player->beginWork = true;
  hud->HideOperateGuideTips();
  if (action) action();
  Destroy(this);
}
