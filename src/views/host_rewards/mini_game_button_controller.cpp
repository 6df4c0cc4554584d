/*
 * Runs a button that either opens a gift panel or steps through recording a video. The recording
 * state is kept in MiniGameTool, not in the button, and goes from RecordStart to RecordeEnd to
 * Share and back with successive clicks. ShowShareState must follow each change of state, as it
 * picks the icon. For gifts, IsGiftTaken decides whether RefreshDot shows the dot.
 */
#include "views/host_rewards/mini_game_button_controller.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/storage/saves.h"
#include "sdk/mini_game_tool.h"
#include "sdk/orb.h"
#include "state/feed_back_manager.h"
#include "views/view_tool_tip_ui.h"

namespace {

constexpr float kShortestRecordingSeconds = 3;

ShareStates ShareState() { return MiniGameTool::Instance()->shareState; }
void SetShareState(ShareStates state) { MiniGameTool::Instance()->shareState = state; }

}  // namespace

void MiniGameButtonController::OnStart() {
  // Only hides the object; the setup below still runs, so the button is ready if something
  // activates it later.
  Object()->SetActive(false);
  Need<engine::Button>()->AddListener([this] { ButtonClick(); });
  if (isShareButton) ShowShareState();
  dot = Object()->Child(0);
  // Has to come after `dot` is assigned, since RefreshDot does nothing while it is null.
  RefreshDot();
}

void MiniGameButtonController::ButtonClick() {
  FeedBackManager::Instance()->ClickBtn();
  if (!isShareButton) {
    if (_buttonType == MiniGameButtonType::Collect) collectPanel->SetActive(true);
    if (_buttonType == MiniGameButtonType::SideBar) sidebarPanel->SetActive(true);
  } else if (ShareState() == ShareStates::Share) {
    // Sharing completes the cycle, so the next click starts a new recording.
    Orb::ShareRecording();
    SetShareState(ShareStates::RecordStart);
    ShowShareState();
  } else if (ShareState() == ShareStates::RecordStart) {
    StartRecording();
  } else {
    EndRecording();
  }
}

void MiniGameButtonController::StartRecording() {
  Orb::StartRecording();
  startTime = Time::Real();
  SetShareState(ShareStates::RecordeEnd);
  ShowShareState();
}

void MiniGameButtonController::EndRecording() {
  // A click after 2 seconds only shows the hint. The recording goes on and the state stays at
  // RecordeEnd, so a later click can still end it.
  if (Time::Real() - startTime < kShortestRecordingSeconds)
    return View_ToolTipUI::Open("录制时间不得少于3秒");
  Orb::StopRecording();
  SetShareState(ShareStates::Share);
  ShowShareState();
}

void MiniGameButtonController::ShowShareState() {
  const int icon = ShareState() == ShareStates::RecordStart  ? 0
                   : ShareState() == ShareStates::RecordeEnd ? 1
                                                             : 2;
  // The order of _sprites matters, and `at` throws if the list has fewer entries than the icon
  // needs.
  Need<engine::Image>()->SetSprite(_sprites.at(icon));
}

bool MiniGameButtonController::IsGiftTaken() const {
  // The desktop gift follows a flag for today, while the other two count as taken for as long as
  // their key exists, whatever its value.
  if (_buttonType == MiniGameButtonType::ToDeskTop) return MiniGameTool::Instance()->HasTodayGotGift;
  return engine::Saves::Preferences().Has(_buttonType == MiniGameButtonType::SideBar ? kSideBarGiftKey
                                                                                     : kCollectGiftKey);
}

void MiniGameButtonController::RefreshDot() {
  if (dot && !IsGiftTaken()) dot->SetActive(true);
}

void MiniGameButtonController::HideDot() {
  // The dot is null until OnStart has run, and panels may call this through their reference to the
  // button.
  if (dot) dot->SetActive(false);
}

void MiniGameButtonController::Describe(Type<MiniGameButtonController>& type) {
  type.Fields<&MiniGameButtonController::sidebarPanel, &MiniGameButtonController::collectPanel,
              &MiniGameButtonController::toDeskTopPanelWX, &MiniGameButtonController::toDeskTopPanelDY,
              &MiniGameButtonController::_buttonType, &MiniGameButtonController::isShareButton,
              &MiniGameButtonController::_sprites>();
}
DESCRIBED(MiniGameButtonController);

// Get, unlike a child lookup, takes the rectangle from this object itself.
void AdaptMenuButton::OnStart() { rect = Get<engine::Rectangle>(); }

void AdaptMenuButton::Describe(Type<AdaptMenuButton>& type) { type.Fields<&AdaptMenuButton::parentCanvas>(); }
DESCRIBED(AdaptMenuButton);
