#pragma once

#include "engine/host/host.h"
#include "engine/scene/time.h"
#include "sdk/adverts/ferrow_sdk_listener.h"

// A phone's advert service: its rewarded video begins some seconds after the request, and is watched to its
// end.
class LateHost : public engine::HostApplication {
 public:
  static constexpr float kVideoSeconds = 2;

  explicit LateHost(float delay) : delay_(delay) {}

  void Call(std::string_view method, std::optional<int> argument) override {
    if (method == "ShowRewardVideoAd")
      events_ = {{"onAdShow", delay_}, {"onAdReward", kVideoSeconds}, {"onAdDismissed", 0}};
  }
  void OnFrame() override {
    if (events_.empty()) return;
    events_.front().second -= engine::Time::UnscaledFrame();
    if (events_.front().second > 0) return;
    engine::Host::Post(FerrowSDKListener::kObjectName, "OnVideoEvent", "Reward-" + events_.front().first);
    events_.erase(events_.begin());
  }

 private:
  float delay_;
  std::vector<std::pair<std::string, float>> events_;  // with the wait before each
};
