#include "sdk/adverts/iaa.h"

#include <map>
#include <vector>

#include "engine/debug/debug_gui.h"
#include "engine/host/screen.h"
#include "engine/storage/saves.h"
#include "sdk/adverts/fake_adverts.h"
#include "sdk/adverts/ferrow_admanager.h"
#include "sdk/adverts/ferrow_sdk_listener.h"
#include "sdk/adverts/tracking.h"
#include "sdk/analytics.h"
#include "sdk/dev_log.h"
#include "sdk/remote_config.h"

namespace Cloudmere::IAA {
namespace {

namespace Fake = Impl::Debugging;
using CustomAds = std::map<std::string, Fake::CustomAd>;
using VideoState = FerrowSDKListener::ADStateCode;

constexpr const char* kFakeUnitId = "FERROW Test";
constexpr std::string_view kJustShow = "FERROW Create by android，Do not use Create Function, Just show";
// If the host sends no event for this long, the game goes on. Time while the game is paused doesn't count.
constexpr float kFirstEventSeconds = 10;
constexpr float kNextEventSeconds = 120;  // as long as the longest video

constexpr float kDarkensAfterSeconds = 0.3f;  // most adverts appear before the screen darkens
constexpr float kDarkness = 0.45f;

struct RewardedRequest {
  std::string label;
  IAA::OnClose onClose;
  IAA::OnNumber onCloseWithCount;
  IAA::OnNumber onError;
  bool isCounted = false;
};

// Covers the whole game, blocks all touches and stops game time, so that nothing happens to the player behind
// a video. Destroyed if the host is silent for too long.
class AdvertCover : public Component {
 public:
  float patienceSeconds = kFirstEventSeconds;
  bool isDark = true;  // until the video appears

  void OnWake() override { Object()->KeepAcrossScenes(); }
  void OnEnable() override { Time::SetScale(0); }
  void OnDisable() override { Time::SetScale(1); }
  void OnFrame() override {
    seconds_ += Time::UnscaledFrameSeconds();
    patienceSeconds -= Time::UnscaledFrameSeconds();
    if (patienceSeconds > 0) return;
    Warn("[Orb.IAA] The host says nothing of the rewarded video; the game goes on");
    DestroyNow(Object());  // not Destroy: a video that begins in this frame needs a new cover
  }
  void OnDebugGui() override {
    const Vec2 size = engine::Screen::Size();
    const float darkness = isDark && seconds_ > kDarkensAfterSeconds ? kDarkness : 0;
    engine::DebugGui::Panel({0, 0, size.x, size.y}, {0, 0, 0, darkness});
  }

 private:
  float seconds_ = 0;
};

struct AdvertState {
  bool isDebugging = false;
  std::optional<Fake::RewardedVideoAd> fakeRewardedVideoAd;
  std::optional<Fake::InterstitialAd> fakeInterstitialAd;
  std::optional<Fake::BannerAd> fakeBannerAd;
  CustomAds fakeCustomAdMap;
  CustomAds customAdMap;
  RewardedRequest pending;
  std::vector<Task<bool>> unanswered;  // requests of RewardedVideo, the oldest first
  bool isAnswered = false;             // the current advert has already answered a request
  Ref<AdvertCover> cover;              // null between adverts, and after the host was silent for too long
};

PerRun<AdvertState> state;

CustomAds& CustomAdsOfMode() { return state->isDebugging ? state->fakeCustomAdMap : state->customAdMap; }
bool IsConfigured(std::string_view label) { return RemoteConfig::Instance()->adIdConfig.FindCustomAd(label); }

void CountVideo(const RewardedRequest& request, bool watched) {
  const std::string key = IAA::GetRewardedVideoCountPersistKey(request.label);
  const int count = engine::Saves::Preferences().Get(key, 0) + (watched ? 1 : 0);
  engine::Saves::Preferences().Set(key, count);
  if (request.onCloseWithCount) request.onCloseWithCount(count);
}

// The host doesn't say which request an event belongs to. Videos play in the order of their requests, so a
// failure ends the oldest. But a reward goes to the newest, because that is what the player is waiting for.
void Answer(bool earned) {
  if (std::exchange(state->isAnswered, true) || state->unanswered.empty()) return;
  const auto request = earned ? std::prev(state->unanswered.end()) : state->unanswered.begin();
  const Task<bool> answer = *request;
  state->unanswered.erase(request);
  answer.Complete(earned);
}

void EndAdvert() {
  Answer(false);
  state->isAnswered = false;
  // Destroy waits for the end of the frame, and could restart time after the next advert has begun.
  if (state->cover) DestroyNow(state->cover->Object());
}

void Cover() {
  if (!state->cover) state->cover = SceneObject::Create("AdvertCover")->Add<AdvertCover>();
}

void OnVideoEvent(VideoState event) {
  if (event == VideoState::onAdDismissed || event == VideoState::onAdFailed) return EndAdvert();
  if (event == VideoState::onAdReward) Answer(true);
  if (event == VideoState::onAdShow) {
    Cover();  // the first cover is gone if the host was silent for too long
    state->cover->isDark = false;
  }
  if (state->cover) state->cover->patienceSeconds = kNextEventSeconds;
}

void OnFakeClosed(bool isEnded) {
  const RewardedRequest request = std::exchange(state->pending, {});  // a callback may start the next one
  Analytics::LogRvShow(request.label);
  Tracking::TrackKeyBehaviour();
  if (isEnded) Analytics::LogRvComplete(request.label);
  if (request.isCounted) {
    CountVideo(request, isEnded);
  } else if (request.onClose) {
    request.onClose(isEnded);
  }
  if (isEnded) Answer(true);
  EndAdvert();
}

void OnFakeError(int code) {
  DevLog::Error("[Orb.IAA] Rewarded video ad error");
  const RewardedRequest request = state->pending;
  if (request.onError) {
    request.onError(code);
  } else if (request.onClose) {
    request.onClose(false);
  }
  EndAdvert();
}

void Request(std::string_view form, RewardedRequest request) {
  DevLog::Log("[Orb.IAA] ", form, ": ", request.label);
  state->pending = request;
  if (state->isDebugging) {
    if (state->fakeRewardedVideoAd) state->fakeRewardedVideoAd->Show();
    return;
  }
  const auto count = [request](bool earned) {
    if (earned) CountVideo(request, true);
  };
  FerrowAdmanager::Instance()->ShowAd(FerrowAdmanager::VideoType::Reward,
                                      request.isCounted ? count : request.onClose);
}

bool WillBeAnswered() {
  if (!state->isDebugging) return FerrowSDKListener::Instance();
  return state->fakeRewardedVideoAd && state->fakeRewardedVideoAd->HasDisplay();
}

}  // namespace

Task<bool> IAA::RewardedVideo(const std::string& label, std::string_view unitIdLabel) {
  const bool isRunning = state->cover || (state->isDebugging && !state->unanswered.empty());
  if (isRunning || !WillBeAnswered()) return Task<bool>::Done(false);
  state->isAnswered = false;
  const Task<bool> answer = state->unanswered.emplace_back();
  if (!state->isDebugging) Cover();  // the cover would block a fake advert's buttons
  FerrowSDKListener::onRewardedVideoEvent = OnVideoEvent;
  ShowRewardedVideoAd({}, label, unitIdLabel);
  return answer;
}

void IAA::Init() {
  if (!state->isDebugging) return;
  if (!state->fakeRewardedVideoAd) {
    Fake::RewardedVideoAd& ad = state->fakeRewardedVideoAd.emplace(kFakeUnitId);
    ad.onClose = OnFakeClosed;
    ad.onError = OnFakeError;
  }
  if (!state->fakeBannerAd) {
    state->fakeBannerAd.emplace(kFakeUnitId, BannerAdSize::MaxSizeBanner).onClose = [] {
      state->fakeBannerAd.reset();
    };
  }
  if (!state->fakeInterstitialAd) state->fakeInterstitialAd.emplace(kFakeUnitId);
}

bool IAA::IsDebugging() { return state->isDebugging; }

void IAA::EnableDebugging() {
  state->isDebugging = true;
  DevLog::Log("[Orb.IAA] EnableDebugging: isDebugging = ", state->isDebugging);
}

void IAA::DisableDebugging() {
  state->isDebugging = false;
  DevLog::Log("[Orb.IAA] DisableDebugging: isDebugging = ", state->isDebugging);
}

void IAA::ShowRewardedVideoAd(OnClose onClose, const std::string& label, std::string_view unitIdLabel) {
  Request("ShowRewardedVideoAd", {.label = label, .onClose = std::move(onClose)});
}

void IAA::ShowRewardedVideoAd(OnClose onClose, OnNumber onError, const std::string& label,
                              std::string_view unitIdLabel) {
  Request("ShowRewardedVideoAd with onError",
          {.label = label, .onClose = std::move(onClose), .onError = std::move(onError)});
}

void IAA::ShowRewardedVideoAdWithCount(OnNumber onClose, const std::string& label,
                                       std::string_view unitIdLabel) {
  Request("ShowRewardedVideoAdWithCount",
          {.label = label, .onCloseWithCount = std::move(onClose), .isCounted = true});
}

void IAA::ShowRewardedVideoAdWithCount(OnNumber onClose, OnNumber onError, const std::string& label,
                                       std::string_view unitIdLabel) {
  Request("ShowRewardedVideoAdWithCount with onError", {.label = label,
                                                        .onCloseWithCount = std::move(onClose),
                                                        .onError = std::move(onError),
                                                        .isCounted = true});
}

void IAA::ClearRewardedVideoCount(std::string_view label) {
  engine::Saves::Preferences().Remove(GetRewardedVideoCountPersistKey(label));
}

std::string IAA::GetRewardedVideoCountPersistKey(std::string_view label) {
  return Concat("RV_COUNT_", label);
}

void IAA::ShowInterstitialAd(const std::function<void()>& onClose, std::string_view label) {
  FerrowAdmanager::Instance()->ShowAd(FerrowAdmanager::VideoType::Insert1);
}

void IAA::ShowBannerAd(BannerAdSize bannerAdSize) {
  if (!state->isDebugging) {
    FerrowAdmanager::Instance()->ShowAd(FerrowAdmanager::VideoType::Banner);
  } else if (state->fakeBannerAd) {
    state->fakeBannerAd->Show();
  }
}

void IAA::HideBannerAd() {
  if (!state->isDebugging) {
    FerrowSDKListener::SetBannerShow(0);
  } else if (state->fakeBannerAd) {
    state->fakeBannerAd->Hide();
  }
}

void IAA::CreateRewardedVideoAd(bool errorCreate) {
  DevLog::Error("FERROW Create by android，Do not use Create Function");
}
void IAA::CreateInterstitialAd() { DevLog::Error(kJustShow); }
void IAA::CreateBannerAd(BannerAdSize bannerAdSize) { DevLog::Error(kJustShow); }

void IAA::CreateCustomAd(const std::string& label, Vec2 sp) {
  DevLog::Log("[Orb.IAA] Create custom ad: ", label, " ", sp);
  if (!IsConfigured(label)) return;
  CustomAds& ads = CustomAdsOfMode();
  if (const auto [entry, isNew] = ads.try_emplace(label, label, sp); isNew) {
    entry->second.onClose = [&ads, entry] { ads.erase(entry); };
  }
}

void IAA::ShowCustomAd(const std::string& label, Vec2 sp) {
  if (!IsConfigured(label)) return;
  if (!CustomAdsOfMode().contains(label)) {
    DevLog::Log("No custom ad with label '", label, "', create one.");
    CreateCustomAd(label, sp);
  }
  CustomAdsOfMode().at(label).Show();
}

void IAA::HideCustomAd(const std::string& label) {
  if (const auto found = CustomAdsOfMode().find(label); found != CustomAdsOfMode().end())
    found->second.Hide();
}

void IAA::HideAllCustomAds() {
  for (auto& [label, ad] : state->customAdMap) ad.Hide();
  for (auto& [label, ad] : state->fakeCustomAdMap) ad.Hide();
}

}  // namespace Cloudmere::IAA
