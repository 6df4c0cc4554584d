/*
 * Keeps the time of the money buff twice: as the saved Expire and leftSec, which carry it over a
 * pause or a restart, and as timers in memory, which DoUpdate counts down. TimeIsUp turns the time
 * left into the pay multiplier, ShowInHouse shows it on the house's buttons, and OnSceneLoaded
 * beside the level's gold. Start must run before the rest, since Data() goes through _handler.
 */
#include "staff/shop/game_global_buff_multi_benifit_money.h"

#include "engine/interface/text.h"
#include "framework/const_strings.h"
#include "framework/tessel/format.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/ui.h"
#include "staff/views/staff_hud_panels.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/save/saved_time.h"
#include "state/save/staff_save_data.h"
#include "state/spec_level_handle.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

using MoneyBuff = GameGlobalBuff_MultiBenifitMoney;

constexpr float kEffectSeconds = 5;

void ShowLabel(const Ref<engine::Text>& label, std::string_view text, bool show) {
  label->SetText(text);
  label->Object()->Parent()->SetActive(show);
}

}  // namespace

void MoneyBuff::Start() { _handler = LaunchComs::GetCom<GameBuffHandler>(); }

int64_t MoneyBuff::SavedSecondsLeft() { return SavedTime::SecondsUntil(Data().Expire, Data().leftSec); }

void MoneyBuff::EnterGameDataHandle() {
  // _leftDuration is still 0 here, so AddDuration counts Expire from the current time instead of
  // adding to the saved end.
  if (const int64_t left = SavedSecondsLeft(); left > 0)
    _handler->AddDurationToGlobalBuff<MoneyBuff>(static_cast<float>(left), /*needMinusNum=*/false,
                                                 /*needPlayEffect=*/false);
}

void MoneyBuff::RefreshDurationAfterApplicationResume() {
  const int64_t left = SavedSecondsLeft();
  Data().leftSec = left;
  _leftDuration = static_cast<double>(left);
  // The start effect isn't resumed after a pause; the countdown shows at once if time is left.
  _delayShowTime = _waitEffectEndTime = 0;
}

void MoneyBuff::AddDuration(float seconds) {
  // A fresh start also gets the seconds for which the countdown stays hidden. With 60 seconds, a
  // delay of 2 and the clock at 1000, Expire becomes 1062 and 62 seconds are left, so the
  // countdown appears at 60. Another 60 added while 40 are left makes it 100, with Expire at 1122
  // and no second delay.
  if (_leftDuration <= 0) {
    Data().Expire = Time::UtcSeconds();
    seconds += _handler->op->multiBenifitMoney_delayShowSec;
  }
  Data().Expire += ToInt(seconds);
  _leftDuration += seconds;
  Data().leftSec = ToInt(static_cast<float>(_leftDuration));
}

bool MoneyBuff::AddThisBuffDataChange() {
  if (Data().leftBuyNum <= 0) return false;
  --Data().leftBuyNum;
  return true;
}

// Both timers start together. The countdown waits for the first to reach 0, the effect stays on
// until both have.
void MoneyBuff::AddThisBuffPlayEffect() {
  _delayShowTime = _handler->op->multiBenifitMoney_delayShowSec;
  _waitEffectEndTime = kEffectSeconds;
}

void MoneyBuff::DoUpdate() {
  // Stops at exactly 0, which ShowInHouse compares with. Unscaled time keeps the buff running at
  // normal speed when game time is slowed or stopped.
  for (double* left : {&_leftDuration, &_delayShowTime, &_waitEffectEndTime})
    *left = std::max(*left - Time::UnscaledFrameSeconds(), 0.0);
  Data().leftSec = ToInt(static_cast<float>(_leftDuration));
  ShowInHouse();
}

// A locked buff keeps the multiplier that applied when Play was tapped, even if its time runs out meanwhile.
bool MoneyBuff::TimeIsUp() {
  // A locked buff counts as not up, which also keeps Update running. After the unlock, the next
  // check sets the multiplier back to 1 if the time is over.
  const bool isUp = _leftDuration <= 0 && !isBuffLocked;
  if (isUp || _leftDuration > 0)
    GameGlobalBuffOpenData::multiBenifitMoney_multiplier =
        isUp ? 1 : _handler->op->multiBenifitMoney_multiplier;
  return isUp;
}

void MoneyBuff::ShowInHouse() const {
  if (const Ref<StaffUI_ButtonDownProp> bar = StaffView_MainUI::UI_ButtonDownProp) {
    const bool counts = _leftDuration > 0 && _delayShowTime == 0;
    bar->objPs_btnEnterFlyTobtnDay->SetActive(_delayShowTime > 0 || _waitEffectEndTime > 0);
    bar->objAni_BtnDay->SetActive(counts);
    ShowLabel(bar->txt_gameGlobalBuff_multiBenifitMoneyCountdown,
              Format::ConvertFloatToTimeString_HMS(static_cast<float>(_leftDuration)), counts);
    ShowLabel(bar->txt_gameGlobalBuff_multiBenifitMoneyMultipier,
              Concat("x", _handler->op->multiBenifitMoney_multiplier), counts);
  }
  if (const Ref<StaffUI_SidePanel> side = StaffView_MainUI::UI_SidePanel) {
    // The offer shows only while no buff runs, a start is left today and the player has unlocked
    // the function.
    side->moneyMultipleBtn->SetActive(_leftDuration == 0 && Data().leftBuyNum != 0 &&
                                      StaffSaveData::IsFunctionUnlock(EFunction::钞票翻倍增益系统));
  }
}

void MoneyBuff::OnSceneLoaded(std::string_view sceneName) {
  const bool isLevel = sceneName == ConstSceneName::GameScene;
  // Back from a level, the multiplier no longer has to be held.
  if (!isLevel) SetBuffLock(false);
  const Ref<View_GoldAndDiamondUI> bar = UI::getView<View_GoldAndDiamondUI>();
  if (!bar) return;
  bar->HideOnce();
  if (!isLevel) return;

  // The buff doesn't multiply the pay for special orders.
  const float multiplier =
      *SpecLevelHandle::s_canEnter ? 1 : *GameGlobalBuffOpenData::multiBenifitMoney_multiplier;
  bar->txt_gameGlobalBuff_multiBenifitMoney_multiplier->SetText(Concat("x", multiplier));
  // A multiplier of 1 changes nothing, so label and effect stay hidden.
  bar->txt_gameGlobalBuff_multiBenifitMoney_multiplier->Object()->SetActive(multiplier > 1);
  bar->effect_gameGlobalBuff_multiBenifitMoney->SetActive(multiplier > 1);
  Log(multiplier > 1 ? "显示!!" : "隐藏!!");
}
