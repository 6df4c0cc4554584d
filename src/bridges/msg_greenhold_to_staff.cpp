/*
 * Passes the house's requests on to the level game's save, currency bar and scene entry, and keeps
 * no state of its own. Gains go to the save first where the method handles the save, then through
 * FlyToBar, which shows them as an effect with a sound. Losses skip the effect and refresh the
 * bar's number directly. LeaveHub is the way out: it fades to black, waits, then hands over to the
 * level or reloads the scene.
 */
#include "bridges/msg_greenhold_to_staff.h"

#include "engine/scene/scenes.h"
#include "flow/world_scene_entry.h"
#include "framework/tessel/ui.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/global_data.h"
#include "state/role_data.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"
#include "views/gold_effect_new.h"
#include "views/view_gold_and_diamond_ui.h"
#include "views/view_transitions.h"

namespace {

constexpr float kFadeSeconds = 1.5f;

View_GoldAndDiamondUI* Bar() { return View_GoldAndDiamondUI::Instance(); }

// With a delay, it schedules itself again without one, so the second call goes straight to the
// effect. For example, a delay of 0.5 creates nothing now, and both effect and sound start 0.5 s
// later. Without `from`, the effect keeps its own start position.
void FlyToBar(ECurrencyType currency, float amount, std::optional<Vec3> from = {}, float delay = 0) {
  if (amount == 0) return;
  if (delay > 0) {
    Delay(Bar(), delay, [=] { FlyToBar(currency, amount, from); });
    return;
  }
  const std::shared_ptr<GoldEffectNew> effect = GoldEffectNew::Create(currency, amount);
  if (from) effect->SetStartPos(*from);
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().故事成就_获得钻石);
}

}  // namespace

int Msg_GreenholdToStaff::CurrLevel() { return GameData::CurrLevel(); }
int Msg_GreenholdToStaff::current_step_index() { return GlobalData::current_step_index; }
int Msg_GreenholdToStaff::totalStepCount() { return GlobalData::totalStepCount; }
uint64_t Msg_GreenholdToStaff::CurrGold() { return GameData::CurrGold(); }

void Msg_GreenholdToStaff::GoldIncrease(uint64_t value, std::optional<Vec3> from, float delay) {
  if (value == 0) return;
  GameData::GoldIncrease(value);
  FlyToBar(ECurrencyType::Gold, value, from, delay);
}

// Returns false and leaves the bar alone if the save refuses the payment, so callers must check
// the result before handing anything over.
bool Msg_GreenholdToStaff::GoldConsume(uint64_t value) {
  if (!GameData::GoldConsume(value)) return false;
  if (value != 0) CurrencyTools::RefreshGold(Bar()->gold, value, /*isAdd=*/false, {});
  return true;
}

void Msg_GreenholdToStaff::DiamondIncrease(int value, std::optional<Vec3> from, float delay) {
  if (value == 0) return;
  GameData::DiamondIncrease(value);
  FlyToBar(ECurrencyType::Diamond, value, from, delay);
}

bool Msg_GreenholdToStaff::DiamondConsume(int value) {
  if (!GameData::DiamondConsume(value)) return false;
  // Takes a signed change where gold takes an isAdd flag: spending 5 passes -5.
  if (value != 0) CurrencyTools::RefreshDiamond(Bar()->diamond, -value);
  return true;
}

// Zero does nothing in either direction: FlyToBar checks it for gains, the branch below for
// losses.
void Msg_GreenholdToStaff::RefreshCoin(uint64_t value, bool isAdd) {
  if (isAdd) {
    FlyToBar(ECurrencyType::Coins, value);
  } else if (value != 0) {
    CurrencyTools::RefreshCoins(Bar()->coins, value, /*isAdd=*/false, {});
  }
}

void Msg_GreenholdToStaff::RefreshCoin(uint64_t value, std::optional<Vec3> from, float delay) {
  FlyToBar(ECurrencyType::Coins, value, from, delay);
}

void Msg_GreenholdToStaff::RefreshAdCoupon(uint64_t value, bool isAdd) {
  if (isAdd) {
    FlyToBar(ECurrencyType::AdCoupon, value);
  } else if (value != 0) {
    CurrencyTools::RefreshAdCoupon(Bar()->adCoupon, value, /*isAdd=*/false, {});
  }
}

void Msg_GreenholdToStaff::RefreshAdCoupon(uint64_t value, Vec3 from, float delay) {
  FlyToBar(ECurrencyType::AdCoupon, value, from, delay);
}

void Msg_GreenholdToStaff::HideCurrency() { Bar()->Hide(); }

// Sets the bar to the saved amounts, because hiding it has stopped all gains that were flying to it.
void Msg_GreenholdToStaff::ShowCurrency() {
  View_GoldAndDiamondUI* bar = Bar();
  // A visible bar is left as it is, so gains still flying to it aren't counted early by a refresh
  // from the save.
  if (bar->Object()->IsActiveSelf()) return;
  bar->Show();
  CurrencyTools::Init();
  CurrencyTools::RefreshGold(bar->gold);
  CurrencyTools::RefreshDiamond(bar->diamond);
  CurrencyTools::RefreshCoins(bar->coins);
  CurrencyTools::RefreshAdCoupon(bar->adCoupon);
  bar->ShowCurrency();
}

void Msg_GreenholdToStaff::InitCurrency() { Bar()->Init(); }

int Msg_GreenholdToStaff::CurrentControlRoleID() { return GameData::CurrentControlRoleID(); }
void Msg_GreenholdToStaff::SaveCurrentControlRoleID(int roleId) {
  GameData::SaveCurrentControlRoleID(roleId);
}

float Msg_GreenholdToStaff::GetSkinMoveSpeed(int roleId, float baseSpeed) {
  // Only moveSpd is read from the result, so the other two base values are passed as 0.
  return SkinData::GetSkinData(roleId, baseSpeed, /*workSpd=*/0, /*capacity=*/0).moveSpd;
}

float Msg_GreenholdToStaff::GetRoleAnimateRatio() { return NewConfig::data_commonConfig().baseAnimateRatio; }

void Msg_GreenholdToStaff::ShowTranslateBlackUI(bool toBlack) {
  View_Transitions::Instance()->ShowTranslateBlackUI(toBlack);
}

void Msg_GreenholdToStaff::EnterGameScene() {
  Log("---请求进入游戏---");
  // The view's destruction is passed as a callback, so the main UI stays until LeaveHub's later
  // step runs it.
  LeaveHub(UI::destroyView<StaffView_MainUI>);
}

void Msg_GreenholdToStaff::LeaveHub(std::function<void()> destroyViews) {
  const Ref<WorldSceneEntry> entry = WorldSceneEntry::Instance();
  const bool skipsLevel = GameConfig::instance->buildType == EBuildType::WorldTest;
  // Requested before the fade starts; ShowLoadProgress follows 1.5 s later and receives
  // destroyViews.
  if (!skipsLevel) entry->RequestEnterGameScene();
  ShowTranslateBlackUI(true);
  // The captures are copies because this runs after LeaveHub has returned.
  Delay(entry, kFadeSeconds, [entry, skipsLevel, destroyViews] {
    if (!skipsLevel) return entry->ShowLoadProgress(destroyViews);
    // A WorldTest build plays no level: it removes the views itself, marks the player as coming
    // from a level, moves the save on by one level and reloads the current scene.
    destroyViews();
    GlobalData::isFromGameScene = true;
    GameData::LevelIncrease(1);
    engine::LoadScene(engine::ActiveSceneName());
  });
}
