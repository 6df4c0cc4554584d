/*
 * Plays the part of a host with no platform behind it. StartUp fills the shared HostState in
 * order: fixed values first, then the remote configuration, then analytics and adverts, and last
 * the two stored ids and the IsInitialized flag. The remaining calls mostly just log their
 * arguments or their name. Apart from Share, which hands its callbacks to the debug canvas, and
 * FollowOfficialAccount, which reports success, the functions that take callbacks drop them
 * without a call.
 */
#include "sdk/host/debugging_implementation.h"

#include <cstdio>

#include "engine/storage/saves.h"
#include "sdk/adverts/debug_canvas.h"
#include "sdk/adverts/iaa.h"
#include "sdk/adverts/tracking.h"
#include "sdk/analytics.h"
#include "sdk/dev_log.h"
#include "sdk/remote_config.h"

namespace Cloudmere::Impl::Debugging {
namespace {

// An empty stored value counts as missing and is replaced. The result is read back from the
// preferences rather than kept from NewGuid, so the caller gets exactly what a later call with the
// same key will find.
std::string StoredOrNewGuid(std::string_view key) {
  engine::SaveDocument& preferences = engine::Saves::Preferences();
  if (preferences.Get(key, "").empty()) preferences.Set(key, engine::NewGuid());
  return preferences.Get(key, "");
}

// Lets Login finish a frame later instead of at once, so its callers still go through a real wait.
Routine WaitOneFrame() { co_await NextFrame(); }

}  // namespace

// `state` refers into `host` and is used again after each wait, so the host must stay alive until
// the routine has ended.
Routine Implementation::StartUp(Implementation* host) {
  HostState& state = host->state_;
  DevLog::Log("[Orb] Init");
  state.Host = RuntimeHost::Debugging;
  host->SetupLoginDays();
  state.AppVersion = "debug";
  state.BaseLibraryVersion = "";
  state.AppId = RemoteConfig::Instance()->appId;
  DevLog::Log("[Orb] AppId=", state.AppId, " AppVersion=", state.AppVersion);
  state.Env = RuntimeEnv::Develop;
  host->SetOS(RuntimeOS::Windows);  // reported on Linux and Android too
  IAA::Tracking::HandleTrackingParams();

  // Analytics and adverts start only after this wait, so whatever they read from RemoteConfig is
  // read after the load.
  co_await RemoteConfig::Load();
  if (state.AppVersion.empty()) state.AppVersion = RemoteConfig::Instance()->fallbackAppVersion;
  Analytics::Init();
  IAA::IAA::Init();

  // The id is in the state and has been passed to MaskFromNowOn before the handlers run, so a
  // handler can read it from there. The session key follows only after the handlers were called.
  state.OpenId = StoredOrNewGuid(kOpenIdKey);
  MaskFromNowOn(state.OpenId);
  host->onGetOpenId_.Run();
  state.SessionKey = StoredOrNewGuid(kSessionKeyKey);
  HideFromNowOn(state.SessionKey);
  IAA::Tracking::Init();
  // Set before the last wait, so the flag is already true for a frame in which Orb::Init still
  // waits for this routine and has not yet run its own handlers.
  state.IsInitialized = true;
  DevLog::Log("[Orb] initialized for debugging.");
  co_await NextFrame();
}

// The ids that StartUp stored stay as they are, whatever `forceLogin` says.
Routine Implementation::Login(bool forceLogin) { return WaitOneFrame(); }

void Implementation::Share(std::string_view templateId, std::string_view title, std::string_view desc,
                           std::string_view imageUrl, std::string_view query, Action onSuccess,
                           Action onFail) {
  // Only the two callbacks reach the canvas; the template, texts, image and query are not used.
  // Without a canvas neither callback runs.
  if (auto* canvas = DebugCanvas::DebugCanvas::Instance()) canvas->ShowShare(onSuccess, onFail);
}

void Implementation::StartRecording() { DevLog::Log("[Orb] StartRecording: doing nothing."); }

void Implementation::StopRecording() { DevLog::Log("[Orb] StopRecording: doing nothing."); }

void Implementation::ShareRecording(Action onSuccess, Action onFail) {
  DevLog::Log("[Orb] ShareRecording: doing nothing.");
}

void Implementation::ShowGameClubButton(int left, int top, int width, int height) {
  DevLog::Log("[Orb] ShowGameClubButton: doing nothing.");
}

void Implementation::HideGameClubButton() { DevLog::Log("[Orb] HideGameClubButton: doing nothing."); }

// The score is logged and kept nowhere. The task is finished when it is returned, so a caller that
// awaits it simply goes on.
Task<> Implementation::SetLeaderboardScore(int score, std::string_view name) {
  DevLog::Log("[Orb] SetLeaderboardScore: ", name, " ", score);
  return Task<>::Done();
}

void Implementation::ShowLeaderboard(const engine::Asset* texture, int x, int y, int width, int height) {
  // A null texture is allowed and is logged as an empty address.
  DevLog::Log("[Orb] ShowLeaderboard: texture : ", texture ? texture->address : "", " x : ", x, " y : ", y,
              " width : ", width, " height : ", height);
}

void Implementation::HideLeaderboard() { DevLog::Log("[Orb] HideLeaderboard"); }

void Implementation::FollowOfficialAccount(Action onSuccess, Action onFail) {
  DevLog::Log("[Orb] FollowOfficialAccount: doing nothing");
  // Runs inside the call, before FollowOfficialAccount returns, so callers must be ready for their
  // handler at that point. `onFail` is not used.
  if (onSuccess) onSuccess();
}

void Implementation::AddToDesktop(Action onSuccess, Action onFail) {
  DevLog::Log("[Orb] AddToDesktop: doing nothing");
}

void Implementation::AddToFavorite(Action onSuccess, Action onFail) {
  DevLog::Log("[Orb] AddToFavorite: doing nothing.");
}

void Implementation::NavigateToSideBar() { DevLog::Log("[Orb] Navigate to sidebar."); }

void Implementation::ShowToast(std::string_view message) { DevLog::Log("[Orb] ShowToast: ", message); }

void Implementation::ShowLoading(std::string_view title, bool mask) {
  DevLog::Log("[Orb] ShowLoading: ", title, " ", mask);
}

void Implementation::HideLoading() { DevLog::Log("[Orb] HideLoading"); }

void Implementation::PullBack(float delay) {
  // Large enough for any finite float: the longest has a sign, 39 digits, the point, two decimals
  // and the closing zero, 44 characters in all. A delay of 1.5 is logged as "1.50".
  char seconds[64];
  std::snprintf(seconds, sizeof seconds, "%.2f", delay);
  DevLog::Log("[Orb] PullBack ", seconds, " doing noting.");
}

void Implementation::VibrateShort() { DevLog::Log("[Orb] VibrateShort."); }

void Implementation::VibrateLong() { DevLog::Log("[Orb] VibrateLong."); }

void Implementation::ShowKeyboard(std::string_view defaultValue, double maxLength,
                                  std::string_view confirmType, Action onSuccess, Action onFail) {
  DevLog::Log("[Orb] ShowKeyboard.");
}

void Implementation::HideKeyboard(Action onSuccess, Action onFail) { DevLog::Log("[Orb] HideKeyboard."); }

void Implementation::OnKeyboardComplete(TextAction onSuccess) { DevLog::Log("[Orb] OnKeyboardComplete."); }

void Implementation::CheckSession(Action onSuccess, Action onFail) { DevLog::Log("[Orb] CheckSession."); }

void Implementation::RequirePrivacyAuthorize(Action onSuccess, Action onFail) {
  DevLog::Log("[Orb] RequirePrivacyAuthorize.");
}

}  // namespace Cloudmere::Impl::Debugging
