#include "engine/host/desktop_adverts.h"

#include <algorithm>

#include "engine/debug/debug_gui.h"
#include "engine/debug/log.h"
#include "engine/host/screen.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr glm::vec4 kBackdrop{0.16f, 0.13f, 0.22f, 0.94f};
constexpr glm::vec4 kCard{0.29f, 0.40f, 0.56f, 1};
constexpr glm::vec4 kTrack{0.20f, 0.27f, 0.40f, 1};
constexpr glm::vec4 kBar{1, 0.76f, 0.33f, 1};
constexpr float kUnitsAcross = 36;  // the panel's layout units along the screen's shorter side

}  // namespace

void DesktopAdverts::Call(std::string_view method, std::optional<int> argument) {
  Log("Adverts: ", method, argument ? " " + std::to_string(*argument) : "");
  // A call during a running advert is logged but otherwise ignored.
  if (method != "ShowRewardVideoAd" || !events_.empty()) return;
  seconds_ = 0;
  switch (outcome) {
    case AdvertOutcome::Earned:
      // The reward must stand before the dismissal. Both are due at once, but OnFrame posts one
      // event a frame, so they arrive in this order.
      events_ = {{0, "onAdShow"}, {kSeconds, "onAdReward"}, {kSeconds, "onAdDismissed"}};
      break;
    case AdvertOutcome::Cancelled:
      events_ = {{0, "onAdShow"}, {kSeconds, "onAdDismissed"}};
      break;
    case AdvertOutcome::Failed:
      events_ = {{0, "onAdFailed"}};
      break;
  }
}

void DesktopAdverts::OnFrame() {
  if (events_.empty()) return;
  // Unscaled time keeps the advert running when the game's clock is slowed or stopped.
  seconds_ += Time::UnscaledFrameSeconds();
  if (seconds_ < events_.front().dueSeconds) return;
  Host::Post(listener_, "OnVideoEvent", std::string("Reward-") + events_.front().state);
  events_.pop_front();
}

void DesktopAdverts::OnDebugGui() {
  if (events_.empty()) return;
  const glm::vec2 size = Screen::Size();
  const float unit = std::min(size.x, size.y) / kUnitsAcross;
  // Places a box in layout units from the screen's centre. At 1920 x 1080 a unit is 30 pixels, so
  // the card is 780 x 420.
  const auto place = [&](float left, float top, float width, float height) {
    return GuiRect{size.x / 2 + left * unit, size.y / 2 + top * unit, width * unit, height * unit};
  };
  // The clock can pass the end while the last event waits for its frame.
  const float played = std::min(seconds_ / kSeconds, 1.0f);

  DebugGui::Panel({0, 0, size.x, size.y}, kBackdrop);
  DebugGui::Panel(place(-13, -7, 26, 14), kCard, 1.5f * unit);
  DebugGui::SetFontSize(static_cast<int>(2.6f * unit));
  DebugGui::Label(place(-13, -5, 26, 3.5f), "广告播放中");
  DebugGui::SetFontSize(static_cast<int>(1.4f * unit));
  DebugGui::Label(place(-13, -1, 26, 2), "看完即可获得奖励");
  DebugGui::Panel(place(-10, 3, 20, 1.2f), kTrack, 0.6f * unit);
  // Starts as wide as it is high, which leaves room for the round ends, and grows to the track's
  // 20 units; halfway it is 10.6.
  DebugGui::Panel(place(-10, 3, 1.2f + 18.8f * played, 1.2f), kBar, 0.6f * unit);
}

}  // namespace engine
