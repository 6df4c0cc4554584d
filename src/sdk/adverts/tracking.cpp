#include "sdk/adverts/tracking.h"

#include "sdk/debugging_features.h"
#include "sdk/dev_log.h"
#include "sdk/orb.h"

namespace Cloudmere::IAA {
namespace DataTracking::Impl {

void AbstractImplementation::HandleTrackingParams() {
  DevLog::Log("[IAA.Tracking] HandleTrackingParams: doing nothing.");
}

namespace Debugging {

// Generates missing ids, and sends nothing.
class Implementation : public AbstractImplementation {
 public:
  void Init() override {
    if (Orb::ClickId().empty()) Orb::SetClickId(engine::NewGuid());
    if (Orb::KeelId().empty()) Orb::SetKeelId(engine::NewGuid());
    TrackActive();
  }

  void TrackEvent(std::string_view type) override { DevLog::Log("[IAA.Tracking] track event: ", type); }

  void HandleTrackingParams() override {
    DevLog::Log("[IAA.Tracking] HandleTrackingParams");
    if (!DebuggingFeatures::IsDebuggingIaaTracking()) return;
    DevLog::Log("[IAA.Tracking] Debugging IAA tracking.");
    Orb::SetKeelId(DebuggingFeatures::DebuggingKeelId());
    Orb::SetClickId("debugging-click-id");
    Orb::SetUserSource(UserSourceEnum::Advertisement);
  }
};

}  // namespace Debugging
}  // namespace DataTracking::Impl

DataTracking::Impl::AbstractImplementation& Tracking::Current() {
  static DataTracking::Impl::Debugging::Implementation impl;  // it has no state
  return impl;
}

}  // namespace Cloudmere::IAA
