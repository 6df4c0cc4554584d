#pragma once

#include <deque>

#include "engine/host/desktop_adverts.h"
#include "engine/scene/time.h"
#include "sdk/adverts/ferrow_sdk_listener.h"

// A phone's advert service: each rewarded video begins some seconds after its request and is watched to its
// end. With kSilent no video begins until the test calls Play.
class LateHost : public engine::HostApplication {
 public:
  static constexpr float kVideoSeconds = 2;
  static constexpr float kSilent = INFINITY;

  explicit LateHost(float delay) : delay_(delay) {}

  void Play(engine::AdvertOutcome outcome, float delay = 0) {
    if (outcome == engine::AdvertOutcome::Failed) return events_.push_back({"onAdFailed", delay});
    events_.push_back({"onAdShow", delay});
    if (outcome == engine::AdvertOutcome::Earned) events_.push_back({"onAdReward", kVideoSeconds});
    events_.push_back({"onAdDismissed", 0});
  }

  void Call(std::string_view method, std::optional<int> argument) override {
    if (method == "ShowRewardVideoAd" && delay_ != kSilent) Play(engine::AdvertOutcome::Earned, delay_);
  }
  void OnFrame() override {
    if (events_.empty()) return;
    events_.front().second -= engine::Time::UnscaledFrameSeconds();
    if (events_.front().second > 0) return;
    engine::Host::Post(FerrowSDKListener::kObjectName, "OnVideoEvent", "Reward-" + events_.front().first);
    events_.pop_front();
  }

 private:
  float delay_;
  std::deque<std::pair<std::string, float>> events_;  // with the seconds to wait before each
};
