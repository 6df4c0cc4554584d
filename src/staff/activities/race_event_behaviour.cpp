/*
 * Runs the race from loading to prize. Run reads the tuning and the saved record, then moves the
 * runners and refreshes the button once a second. StartMiniGame opens a race, Finish notes its
 * result while the race stays open, and MiniGameEndHandle closes it and grants the boxes that
 * ClaimBox takes off one by one. They share storageData and save it after their changes.
 */
#include "staff/activities/race_event_behaviour.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/const_strings.h"
#include "framework/tessel/format.h"
#include "framework/tessel/res.h"
#include "staff/activities/side_activities.h"
#include "staff/house/staff_manager.h"
#include "staff/views/staff_hud_panels.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/save/game_data.h"
#include "state/save/saved_time.h"

namespace {

constexpr char kLabel[] = "Staff_RaceEvent";
constexpr char kTuning[] = "Assets/DynamicRes/游戏配置/OpenParams_MetaRaceEvent.asset";
constexpr char kMedal[] =
    "Assets/Arts/房间装扮/GreenholdMataUI/Texture/Limited_Time_Activities_UI/ItemIcon_Medal_{0}.png";
constexpr float kTickSeconds = 1;

}  // namespace

void RaceEventBehaviour::Describe(Type<RaceEventBehaviour>& type) {
  type.LaunchIn(ConstSceneName::Staff_MainScene);
}
DESCRIBED(RaceEventBehaviour);

Routine RaceEventBehaviour::Run() {
  // Lets the house's own files load first.
  co_await Until([] { return static_cast<bool>(StaffView_MainUI::Instance()); });
  co_await LoadedIntoCache(kLabel);
  op = Res::getRes<OpenParams_MetaRaceEvent>(kTuning);
  if (!op || !op->isOpen) co_return Destroy(this);
  storageData = RaceEventStorageData::Load(*op);

  // The day that counts is the one on which the race began, not the one on which it was won. While
  // the flag is set and no box waits, RefreshData hides the button.
  if (SavedTime::IsBeforeToday(storageData.miniGameStartTs)) storageData.miniGameDayCompleted = false;
  // Must come before the loop, as CheckMiniGameForward and RefreshData both use miniGame.
  miniGame.emplace(this);
  // Checks for victory before RefreshData checks the time limit: a player who has finished enough days wins,
  // even if he comes home after the time is up.
  if (IsRunning() && GameData::CurrLevel() >= storageData.miniGameStartLevel + op->miniGameNeedPassLevelNum)
    Finish({.isSuccess = true});
  // Finds the objects that RefreshData changes, so it must run before the loop.
  ShowButton();
  SaveStorageData();
  if (storageData.isMiniGameOpen) PrepareVenue();
  while (true) {
    // Moves the runners first, so that the button shows the new rank in the same pass.
    CheckMiniGameForward();
    RefreshData();
    co_await Seconds(kTickSeconds);
  }
}

Routine RaceEventBehaviour::Prepare() {
  co_await Until([] { return StaffManager::Instance() && StaffManager::Instance()->isConvertEnd; });
  // Calls PrepareNext once per frame until it returns false, which spreads the work over several
  // frames.
  do {
    co_await NextFrame();
  } while (miniGame->PrepareNext());
}

void RaceEventBehaviour::StartMiniGame() {
  const int64_t now = Time::UtcSeconds();
  storageData.progressCountDownEndTs = now + ToInt(op->progressCountDownMins * 60);
  storageData.isMiniGameOpen = true;
  storageData.miniGameStartLevel = GameData::CurrLevel();
  storageData.miniGameStartTs = now;
  // Replaces the whole miniGameData, so marks of the previous race such as finalShown don't carry
  // over.
  miniGame->manDataHandler.PickRunners();
  RefreshData();
  SaveStorageData();
}

void RaceEventBehaviour::CheckMiniGameForward() {
  // After the result is known, the runners get one more chance to move. That pass sets finalShown,
  // and from then on they stand still until PickRunners starts a new record.
  if (storageData.miniGameData.finalShown) return;
  miniGame->manDataHandler.CheckForward();
  if (!storageData.finishData.isFinished()) return;
  storageData.miniGameData.finalShown = true;
  SaveStorageData();
}

// Leaves isMiniGameOpen set, so that the result can still be shown. IsRunning turns false, which
// keeps RefreshData from calling this again every second.
void RaceEventBehaviour::Finish(FinishData result) {
  storageData.finishData = result;
  storageData.miniGameData.isFinishedNotSeeReddot = true;
  SaveStorageData();
}

void RaceEventBehaviour::SeeFinishView() { storageData.miniGameData.isFinishedNotSeeReddot = false; }

void RaceEventBehaviour::MiniGameEndHandle() {
  // The result must be read here, before it is cleared below.
  if (storageData.finishData.isSuccess) {
    storageData.miniGameDayCompleted = true;
    storageData.unclaimedBoxes = kPrizeBoxes;
  }
  storageData.circleCountDownStartTs = Time::UtcSeconds();
  // The open flag and the result are cleared together before saving, because IsValid refuses a
  // record that is finished but not open.
  storageData.isMiniGameOpen = false;
  storageData.finishData = {};
  RefreshData();
  SaveStorageData();
}

void RaceEventBehaviour::ClaimBox() {
  // Going from 2 boxes to 1 keeps the button. Going from 1 to 0 lets RefreshData hide it, as the
  // day is completed.
  --storageData.unclaimedBoxes;
  RefreshData();
  SaveStorageData();
}

// The button

void RaceEventBehaviour::ShowButton() {
  button_ = StaffView_MainUI::UI_SidePanel->raceEventBtn;
  button_->SetActive(true);
  const SceneObject* clock = button_->NeedInChildren("Clock");
  countdown_ = clock->NeedChild("label")->NeedInChildren<engine::Text>(true);
  finishedNode_ = clock->NeedChild("TextFinished ");  // the node's name ends with a space
  rankImage_ = button_->NeedInChildren("Icon_Medal")->Need<engine::Image>();
  redDot_ = button_->NeedInChildren("dot");
}

int64_t RaceEventBehaviour::RemainingSeconds() {
  if (storageData.isMiniGameOpen)
    return SavedTime::SecondsUntil(storageData.progressCountDownEndTs, ToInt(op->progressCountDownMins * 60));
  // The wait repeats without end. With a period of 3600 seconds and 4000 seconds since its start,
  // 3600 - 400 = 3200 remain. The lower limit of 1 prevents a division by zero.
  const int64_t period = std::max<int64_t>(op->circleCountDownMins * 60, 1);
  return period - SavedTime::SecondsSince(storageData.circleCountDownStartTs) % period;
}

void RaceEventBehaviour::RefreshData() {
  const bool prizeWaits = storageData.unclaimedBoxes > 0;
  if (storageData.miniGameDayCompleted && !prizeWaits) return button_->SetActive(false);
  displayCDStr = Format::ConvertFloatToTimeString_HMS(RemainingSeconds());
  // The last second still counts: with an end at 1000, the race is lost at 1001. This runs before
  // isFinished is read, so the button shows the loss at once.
  if (IsRunning() && storageData.progressCountDownEndTs < Time::UtcSeconds()) Finish({.isFail = true});

  const bool isOpen = storageData.isMiniGameOpen;
  const bool isFinished = prizeWaits || storageData.finishData.isFinished();
  rankImage_->Object()->SetActive(isOpen);
  // Ranks begin at 1 and shownRank_ at 0, so the first pass sets the picture. Later passes load
  // one only when the rank changes.
  if (const int rank = miniGame->manDataHandler.playerRank; rank != shownRank_) {
    shownRank_ = rank;
    rankImage_->SetSprite(Res::getRes<engine::Sprite>(FormatText(kMedal, rank)));
    rankImage_->NeedInChildren<engine::Text>()->SetText(Concat(rank));
  }
  // The dot is lit while no race is open, and during a race only for a result that hasn't been
  // seen.
  redDot_->SetActive(!isOpen || storageData.miniGameData.isFinishedNotSeeReddot);
  finishedNode_->SetActive(isFinished);
  countdown_->Object()->SetActive(!isFinished);
  countdown_->SetText(displayCDStr);
}
