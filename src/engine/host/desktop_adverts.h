#pragma once

#include <deque>

#include "engine/host/host.h"

namespace engine {

enum class AdvertOutcome { Earned, Cancelled, Failed };

// The desktop's stand-in for a phone's advert service. It shows a plain panel for a rewarded advert, and only
// logs calls for other adverts.
class DesktopAdverts : public HostApplication {
 public:
  static constexpr float kSeconds = 2;

  // `listener` is the name of the scene object that gets each advert's events through "OnVideoEvent".
  explicit DesktopAdverts(std::string listener) : listener_(std::move(listener)) {}

  void Call(std::string_view method, std::optional<int> argument) override;
  void OnFrame() override;
  void OnDebugGui() override;

  AdvertOutcome outcome = AdvertOutcome::Earned;  // how the next rewarded advert ends

 private:
  struct Event {
    float dueSeconds;
    const char* state;
  };

  std::string listener_;
  std::deque<Event> events_;  // still to be posted for the running advert
  float seconds_ = 0;
};

}  // namespace engine
