/*
 * Leads the player through the race's pop-ups: the start with its countdown, the running race, the
 * result and, after a win, the prize. The pop-ups keep no race state of their own; they read it
 * through OpenData and act on it through Notify. The pop-up of the running race checks once a
 * second whether the race is decided and then hands over to the result, which sends a loser back
 * to the start.
 */
#include "staff/activities/race_views.h"

#include "engine/assets/describe.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/engine_tools.h"
#include "staff/activities/race_event.h"
#include "staff/activities/race_gift_reward.h"
#include "state/feed_back_manager.h"
#include "state/tables/new_config.h"

namespace {

using Notify = MetaHandler::RaceEvent::Notify;
using OpenData = MetaHandler::RaceEvent::OpenData;

constexpr float kTickSeconds = 1;

template <class View>
void Open() {
  StaffView_MainUI::Instance()->ShowRecordView<View>();
}

}  // namespace

void OnRaceButton(SceneObject* button, std::function<void()> action) {
  EngineTools::AddSimpleBtnClickEvent(button, [action = std::move(action)] {
    FeedBackManager::Instance()->ClickBtn();
    action();
  });
}

// Before the race

void StaffView_RaceEvent_Start::Describe(Type<StaffView_RaceEvent_Start>& type) {
  type.Fields<&StaffView_RaceEvent_Start::btn_close, &StaffView_RaceEvent_Start::btn_start,
              &StaffView_RaceEvent_Start::txt_CD>();
  type.Calls<&StaffView_RaceEvent_Start::ShowRules>();
}
DESCRIBED(StaffView_RaceEvent_Start);

void StaffView_RaceEvent_Start::OnWake() {
  OnRaceButton(btn_close, [this] { BaseHide(); });
  OnRaceButton(btn_start, [this] { StartMiniGame(); });
}

void StaffView_RaceEvent_Start::Show() {
  // Ends an earlier countdown, which has no end of its own, so that only one runs at a time.
  StopAllRoutines();
  StartRoutine(CountDown());
  Notify::PrepareVenue();
}

// Isn't wired through OnRaceButton, so it plays the click itself.
void StaffView_RaceEvent_Start::ShowRules() {
  FeedBackManager::Instance()->ClickBtn();
  Open<StaffView_RaceEvent_Details>();
}

Routine StaffView_RaceEvent_Start::CountDown() {
  while (true) {
    txt_CD->SetText(OpenData::displayCDStr());
    co_await Seconds(kTickSeconds);
  }
}

void StaffView_RaceEvent_Start::StartMiniGame() {
  // The race has to start before its pop-up is shown, because that one closes as soon as it finds
  // a finished race.
  Notify::StartMiniGame();
  Open<StaffView_RaceEvent_MiniGame>();
  BaseHide();
}

// During the race

void StaffView_RaceEvent_MiniGame::Describe(Type<StaffView_RaceEvent_MiniGame>& type) {
  using View = StaffView_RaceEvent_MiniGame;
  type.Fields<&View::btn_close, &View::txt_CD, &View::image_miniGameRenderImage>();
  type.Calls<&View::Close>();
}
DESCRIBED(StaffView_RaceEvent_MiniGame);

void StaffView_RaceEvent_MiniGame::OnWake() {
  OnRaceButton(btn_close, [this] { BaseHide(); });
}

void StaffView_RaceEvent_MiniGame::Close() {
  FeedBackManager::Instance()->ClickBtn();
  BaseHide();
}

void StaffView_RaceEvent_MiniGame::ShowVenue() { Notify::ShowMiniGameVenue(&*image_miniGameRenderImage); }

void StaffView_RaceEvent_MiniGame::Show() {
  ShowVenue();
  StartRoutine(CountDown());
}

void StaffView_RaceEvent_MiniGame::Hide() { Notify::HideMinigameVenue(); }

Routine StaffView_RaceEvent_MiniGame::CountDown() {
  // If the race is already decided when the pop-up opens, the loop is skipped and the result
  // follows directly. Otherwise the result can come up to a second late.
  while (!OpenData::finishData().isFinished()) {
    txt_CD->SetText(OpenData::displayCDStr());
    co_await Seconds(kTickSeconds);
  }
  // Hidden first, because Hide switches the track off and the result's pop-up switches it on again
  // in Show. The other way round, the result would lose its picture.
  BaseHide();
  Open<StaffView_RaceEvent_MiniGame_Finish>();
}

// The result

void StaffView_RaceEvent_MiniGame_Finish::Describe(Type<StaffView_RaceEvent_MiniGame_Finish>& type) {
  using View = StaffView_RaceEvent_MiniGame_Finish;
  type.Fields<&View::btn_close, &View::btn_continue, &View::obj_win, &View::obj_fail,
              &View::image_miniGameRenderImage, &View::txt_playerRank>();
}
DESCRIBED(StaffView_RaceEvent_MiniGame_Finish);

void StaffView_RaceEvent_MiniGame_Finish::OnWake() {
  OnRaceButton(btn_close, [this] { ClickBtnClose(); });
  OnRaceButton(btn_continue, [this] { ClickBtnContinue(); });
}

void StaffView_RaceEvent_MiniGame_Finish::Show() {
  const FinishData result = OpenData::finishData();
  obj_win->SetActive(result.isSuccess);
  obj_fail->SetActive(result.isFail);
  Notify::SeeFinishView();
  Notify::ShowMiniGameVenue(&*image_miniGameRenderImage);
  txt_playerRank->SetText(Concat("#", OpenData::playerRank()));
  if (result.isSuccess) StaffView_MainUI::Instance()->ShowFireworksParticle();
  const 游戏音效表& sounds = NewConfig::data_GamePlayAudios();
  FeedBackManager::Instance()->OneShot_PlaySound(result.isSuccess ? sounds.房主任务完成
                                                                  : sounds.房主任务失败);
}

// Hides the track, or it would still be drawn.
void StaffView_RaceEvent_MiniGame_Finish::Hide() { Notify::HideMinigameVenue(); }

void StaffView_RaceEvent_MiniGame_Finish::ClickBtnClose() {
  // A loss ends the race here and leads back to the start. After a win the pop-up only hides; the
  // race isn't ended yet, which keeps the prize open for later.
  if (OpenData::finishData().isFail) {
    Notify::MiniGameEndHandle();
    Open<StaffView_RaceEvent_Start>();
  }
  BaseHide();
}

void StaffView_RaceEvent_MiniGame_Finish::ClickBtnContinue() {
  ClickBtnClose();
  // A loser is done by now, because ClickBtnClose has ended the race. For a winner it only hid the
  // pop-up, so the race is ended below.
  if (!OpenData::finishData().isSuccess) return;
  Notify::MiniGameEndHandle();
  Open<StaffView_RaceEvent_GiftReward>();
}

void StaffView_RaceEvent_Details::Describe(Type<StaffView_RaceEvent_Details>& type) {
  type.Calls<&StaffView_RaceEvent_Details::Close>();
}
DESCRIBED(StaffView_RaceEvent_Details);
