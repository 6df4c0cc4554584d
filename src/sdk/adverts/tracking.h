/*
 * Forwards static tracking calls to one shared implementation, created at the first call, so that
 * callers needn't know which one it is.
 */
#pragma once

#include <string_view>

namespace Cloudmere::IAA {

namespace DataTracking::Impl {

class AbstractImplementation {
 public:
  virtual ~AbstractImplementation() = default;

  virtual void Init() = 0;
  virtual void TrackEvent(std::string_view type) = 0;
  // Has a default, so an implementation with no parameters to handle needn't override it.
  virtual void HandleTrackingParams();
  // This method and those below end in TrackEvent unless overridden, so an implementation can
  // catch them all there; TrackKeyBehaviour arrives as "game_addiction".
  virtual void TrackRegister() { TrackEvent("active_register"); }
  virtual void TrackInAppUv() { TrackEvent("in_app_uv"); }
  virtual void TrackKeyBehaviour() { TrackEvent("game_addiction"); }
  virtual void TrackCustomerEffective() { TrackEvent("customer_effective"); }
  virtual void TrackActive() { TrackEvent("active"); }
};

}  // namespace DataTracking::Impl

// Reports to advertisers which players came through their adverts. So far it sends nothing.
class Tracking {
 public:
  static void Init() { Current().Init(); }
  static void HandleTrackingParams() { Current().HandleTrackingParams(); }
  static void TrackRegister() { Current().TrackRegister(); }
  static void TrackInAppUv() { Current().TrackInAppUv(); }
  static void TrackKeyBehaviour() { Current().TrackKeyBehaviour(); }
  static void TrackCustomerEffective() { Current().TrackCustomerEffective(); }
  static void TrackActive() { Current().TrackActive(); }
  static void TrackEvent(std::string_view type) { Current().TrackEvent(type); }

 private:
  static DataTracking::Impl::AbstractImplementation& Current();
};

}  // namespace Cloudmere::IAA

using Cloudmere::IAA::Tracking;
