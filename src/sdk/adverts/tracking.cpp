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

// Generates the click id and the Keel id if they are missing, and sends nothing.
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
  static DataTracking::Impl::Debugging::Implementation impl;  // has no state, so it needn't be a PerRun
  return impl;
}

}  // namespace Cloudmere::IAA
