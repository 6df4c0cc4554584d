/*
 * Runs a timed park level from the tips to the result. CheckSpecLevelStart loads the tuning and
 * adds the behaviour, which shows the tips and, once they are closed, hands over control and
 * starts the clock. The clock alternates between counting down and offering more time until the
 * level is decided or the player declines. Beside it, a second component watches the progress,
 * marks the gifts as won, and sets the flag that helps to decide the level.
 */
#include "level/dinosaur_park/spec_level_behaviour.h"

#include "engine/animation/animator.h"
#include "engine/interface/image.h"
#include "engine/interface/rectangle.h"
#include "engine/interface/text.h"
#include "framework/tessel/format.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/ui.h"
#include "level/challenges/game_task_handler.h"
#include "level/check_game_start_guide.h"
#include "level/dinosaur_park/dinosaur.h"
#include "level/dinosaur_park/open_params_spec_level.h"
#include "level/dinosaur_park/player_hit.h"
#include "level/dinosaur_park/spec_level_views.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/stage/finale.h"
#include "level/views/view_game_ui.h"
#include "level/work/base_step_class.h"
#include "state/save/item_data_system.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr char kTips[] = "Assets/Game/UI/View_SpecLevel_GamePlayTips.prefab";
constexpr char kTimeOut[] = "Assets/Game/UI/View_SpecLevel_TimeOut.prefab";
constexpr float kTestersSeconds = 5;

Ref<BaseStepClass> Step() { return PlayManager::instance->currentStepClass; }
auto Gifts() { return SpecLevelHandle::GiftsOf(SpecLevelHandle::activityLevelConfigData()); }

// The step's progress is a share and the gift's a percentage: 0.5 reaches a gift at 50. Without a
// current step nothing is reached.
bool IsReached(const SpecLevelHandle::Gift& gift) {
  const BaseStepClass* step = Step();
  return step && step->progress * 100 >= static_cast<float>(gift.progress);
}

void LetEverybodyMove(bool move) {
  Step()->SetAllRoleControl(move);
  // The handler may be missing, because it removes itself in a park without markers.
  if (auto* dinosaurs = Step()->Get<DinosaurHandle>()) dinosaurs->SetDinosaurControll(move);
}

}  // namespace

// The gifts

void SpecLevelGameViewHandle::OnStart() {
  _view_game = PlayManager::instance->gameUI;
  SetGiftIcon(-1);  // no gift has just been won
  StartRoutine(CheckGiftProgress());
}

// Places the icons of all gifts again and plays the winning animation on the one at `idx`; -1
// matches none.
void SpecLevelGameViewHandle::SetGiftIcon(int idx) {
  const SceneObject* markers = _view_game->specLevelTs->NeedChild("Special_level_reawrds");
  const float width = _view_game->specLevelBar->Need<engine::Rectangle>()->Size().x;
  for (int i = 0; const SpecLevelHandle::Gift& gift : Gifts()) {
    const Ref<SceneObject> marker = markers->NeedChild(i);
    marker->NeedChild("item")->Need<engine::Image>()->SetSprite(IconHandle::GetSprite(gift.id));
    Log("sizeDeltaWidth:", width);
    engine::Rectangle& place = *marker->Need<engine::Rectangle>();
    // Measures from the middle of the bar: with a width of 400, a gift at 75 percent sits at 300 -
    // 200 = 100.
    place.SetAnchoredPosition({width * gift.progress * 0.01f - width * 0.5f, place.AnchoredPosition().y});
    if (i == idx) marker->Need<engine::Animator>()->Play("Special_level_rewards");
    ++i;
  }
}

// Wins the gifts in list order, at most one a frame, so a gift waits for those listed before it.
// An empty list sets the final flag at once.
Routine SpecLevelGameViewHandle::CheckGiftProgress() {
  const auto gifts = Gifts();
  for (int won = 0; won < std::ssize(gifts);) {
    co_await NextFrame();
    if (!_view_game || !IsReached(gifts[won])) continue;
    SetGiftIcon(won);
    ++won;
  }
  _isGiftAllGet = true;
}

// Counts from the progress itself, so it includes a gift whose animation hasn't been played yet.
int SpecLevelBehaviour::CheckGiftGetNum() {
  const int count = static_cast<int>(std::ranges::count_if(Gifts(), IsReached));
  Log("getGiftNum", count);
  return count;
}

// Beginning and end

void SpecLevelBehaviour::CheckRoomMasterDialogueContent() {
  if (!SpecLevelHandle::s_canEnter) return;
  constexpr std::string_view kTime = "{time}";
  // A copy, so that filling in the time leaves the table's text unchanged for the next use.
  std::string speech = NewConfig::data_Step().Step.At("割草_草坪").task_time_desc;
  if (const size_t at = speech.find(kTime); at != std::string::npos) {
    speech.replace(
        at, kTime.size(),
        Concat("<color=#ff1111>", SpecLevelHandle::activityLevelConfigData().mission_time, " Mins</color>"));
  }
  Ref(LaunchComs::GetCom<GameTaskHandler>())->SetRoomMasterDialogueContent(std::move(speech));
}

void SpecLevelBehaviour::CheckSpecLevelStart() {
  if (!SpecLevelHandle::s_canEnter) return;
  OpenParams_SpecLevel::Loaded();  // the dinosaurs don't move until this is loaded
  PlayManager::instance->gameUI->ShowSpecLevel(true);
  LayerManager::Instance()->SceneLayer->Add<SpecLevelBehaviour>();
}

void SpecLevelBehaviour::StepEnd() {
  UI::destroyView<View_SpecLevel_GameplayTips>();
  UI::destroyView<View_SpecLevel_TimeOut2>();
}

void SpecLevelBehaviour::OnStart() {
  // IsDecided reads this component, so it has to exist before the routines get that far.
  _gameViewHandler = Add<SpecLevelGameViewHandle>();
  _view_game = PlayManager::instance->gameUI;
  StartRoutine(CheckGamePlayTipsDestroy());
  // The mission time is in minutes: 2 gives 120 seconds.
  _timeCD = OpenParams_SpecLevel::Loaded().isOpen5SecCountDown
                ? kTestersSeconds
                : static_cast<float>(SpecLevelHandle::activityLevelConfigData().mission_time * 60);
  ShowTime();
  PlayManager::instance->player->Add<PlayerAttributeFx>();
}

Routine SpecLevelBehaviour::CheckGamePlayTipsDestroy() {
  UI::addView(kTips, UI::Layer::top);
  // Gives the view two frames to appear, since one that isn't there yet would pass for closed
  // tips.
  co_await NextFrame();
  co_await NextFrame();
  co_await Until([] { return !UI::getView<View_SpecLevel_GameplayTips>(); });
  // StepEnd closes the tips too, and then there is no game left to begin.
  if (IsDecided()) co_return;
  Ref(LaunchComs::GetCom<CheckGameStartGuide>())->PlayerGetControll([self = Ref(this)] {
    if (self) self->Begin();
  });
}

void SpecLevelBehaviour::Begin() {
  // Checked again, because the callback may come some time after the check in
  // CheckGamePlayTipsDestroy.
  if (IsDecided()) return;
  _view_game->ShowSpecLevel(true);
  ShowTime();
  StartRoutine(CheckTime());
}

// The clock

void SpecLevelBehaviour::ShowTime() {
  _view_game->txt_specLevelCountDown->SetText(Tessel::CommonTools::ConvertTime(ToInt(_timeCD)));
}

// Also true when the player is going home, so that the time-out view doesn't open behind the fade.
bool SpecLevelBehaviour::IsDecided() const {
  return PlayManager::instance->IsWorkOver() || Step()->progress >= 1 || _gameViewHandler->isGiftAllGet();
}

// Closes the offer after more time was granted or the level was decided. Once the work is over, it
// doesn't set anybody moving again.
void SpecLevelBehaviour::WithdrawOffer() {
  UI::destroyView<View_SpecLevel_TimeOut2>();
  if (PlayManager::instance->IsWorkOver()) return;
  View_GoldAndDiamondUI::Instance()->ShowAdCouponActive(false);
  LetEverybodyMove(true);
}

Routine SpecLevelBehaviour::CheckTime() {
  co_await NextFrame();
  for (;;) {
    co_await CountDown();
    // CountDown returns both when the time is up and when the level is decided, so the two are
    // told apart here.
    if (IsDecided()) co_return;

    // The last frame usually takes the time below zero, and a rest of -0.02 would be taken from
    // the added seconds.
    _timeCD = 0;
    // Seconds that have already been granted are used directly, without an offer.
    if (SpecLevelHandle::s_addSeconds() == 0) {
      UI::addView(kTimeOut, UI::Layer::game);
      LetEverybodyMove(false);
      // Stops the digits' animation while the offer is open; CountDown switches it on again.
      _view_game->txt_specLevelCountDown->Need<engine::Animator>()->SetEnabled(false);
      co_await Until([this] {
        return SpecLevelHandle::s_addSeconds() != 0 || *SpecLevelHandle::s_justNoThanks || IsDecided();
      });
      // Declining is the only way to the result view below; the other ways out return.
      if (*SpecLevelHandle::s_justNoThanks) break;
      WithdrawOffer();
      if (IsDecided()) co_return;  // pieces still on their way to the can may have won the last gift
    }
    _timeCD += static_cast<float>(SpecLevelHandle::s_addSeconds());
    // Cleared once used, or the next time-out would add the same seconds again.
    SpecLevelHandle::SaveAddSeconds(0);
  }
  Log("特殊关卡结算界面");
  Step()->TakePicture(CheckGiftGetNum() > 0 ? FinaleMood::Calm : FinaleMood::Sad);
  View_SpecLevel_Finished::Open();
}

// Begins afresh after each extension, so the digits go back to normal and can turn red a second
// time.
Routine SpecLevelBehaviour::CountDown() {
  if (IsDecided()) co_return;
  const Ref<engine::Animator> digits = _view_game->txt_specLevelCountDown->Need<engine::Animator>();
  digits->SetEnabled(true);
  digits->Play("time_text_normal");
  bool isRed = false;
  while (_timeCD > 0 && !IsDecided()) {
    _timeCD -= Time::FrameSeconds();
    ShowTime();
    // With redLeftSec at 10, the digits turn red once 11 seconds or less are left. The flag keeps
    // the animation from restarting every frame.
    if (!isRed && _timeCD <= OpenParams_SpecLevel::Loaded().redLeftSec + 1) {
      isRed = true;
      digits->Play("time_text_red");
    }
    co_await NextFrame();
  }
}
