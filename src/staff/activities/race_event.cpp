/*
 * Passes questions and commands about the race on to the RaceEventBehaviour that LaunchComs
 * returns, so that the pop-ups needn't know that component. It keeps no state of its own.
 * playerRank and the two venue calls also go through miniGame, which is filled only after the
 * race's files are loaded.
 */
#include "staff/activities/race_event.h"

#include "engine/assets/describe.h"
#include "framework/tessel/launch_coms.h"
#include "staff/activities/race_event_behaviour.h"
#include "staff/activities/race_gift_reward.h"
#include "staff/activities/race_views.h"

using MetaHandler::RaceEvent;

namespace {

Ref<RaceEventBehaviour> Race() { return LaunchComs::GetCom<RaceEventBehaviour>(); }

}  // namespace

void FinishData::Describe(Type<FinishData>& type) {
  type.Fields<&FinishData::isSuccess, &FinishData::isFail>();
}
DESCRIBED(FinishData);

bool RaceEvent::OpenData::isMiniGameOpen() { return Race()->storageData.isMiniGameOpen; }
FinishData RaceEvent::OpenData::finishData() { return Race()->storageData.finishData; }
std::string RaceEvent::OpenData::displayCDStr() { return Race()->displayCDStr; }
int RaceEvent::OpenData::playerRank() { return Race()->miniGame->manDataHandler.playerRank; }
int RaceEvent::OpenData::unclaimedBoxes() { return Race()->storageData.unclaimedBoxes; }

void RaceEvent::Notify::PrepareVenue() { Race()->PrepareVenue(); }
void RaceEvent::Notify::StartMiniGame() { Race()->StartMiniGame(); }
void RaceEvent::Notify::MiniGameEndHandle() { Race()->MiniGameEndHandle(); }
void RaceEvent::Notify::ShowMiniGameVenue(engine::Image* rawImage) { Race()->miniGame->ShowVenue(rawImage); }
void RaceEvent::Notify::HideMinigameVenue() { Race()->miniGame->HideVenue(); }
void RaceEvent::Notify::SeeFinishView() { Race()->SeeFinishView(); }
void RaceEvent::Notify::ClaimBox() { Race()->ClaimBox(); }

void RaceEvent::ShowPopup() {
  const Ref<StaffView_MainUI> ui = StaffView_MainUI::Instance();
  // The order of the checks matters. MiniGameEndHandle clears the result when it grants the boxes,
  // so waiting boxes come first. A finished race is still open: after a loss, isFail and
  // isMiniGameOpen are both true, and the result must win over the track.
  if (OpenData::unclaimedBoxes() > 0) {
    ui->ShowRecordView<StaffView_RaceEvent_GiftReward>();
  } else if (OpenData::finishData().isFinished()) {
    ui->ShowRecordView<StaffView_RaceEvent_MiniGame_Finish>();
  } else if (OpenData::isMiniGameOpen()) {
    ui->ShowRecordView<StaffView_RaceEvent_MiniGame>();
  } else {
    ui->ShowRecordView<StaffView_RaceEvent_Start>();
  }
}
