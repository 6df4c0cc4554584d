#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// The application around the game, which shows the adverts: a phone app, the desktop's stand-in or a test.
// Its methods are "ShowRewardVideoAd", "ShowInterstitialAd1", "ShowInterstitialAd2", "ShowFullVideoAd" and,
// with 1 to show or 0 to hide, "SetFeedShow", "SetFeed2Show" and "SetBannerShow". It answers with Host::Post.
class HostApplication {
 public:
  virtual ~HostApplication() = default;
  virtual void Call(std::string_view method, std::optional<int> argument) = 0;
  virtual void OnFrame() {}
  virtual void OnDebugGui() {}
};

class Host {
 public:
  // Without an application the call is only logged.
  static void Call(std::string_view method, std::optional<int> argument = {});

  // Sends `text` to the operation `method` (Type::Call) of a component on the scene object named `object`.
  // Any thread may call this. Messages arrive in order, in this frame or the next, never during this call.
  static void Post(std::string object, std::string method, std::string text);

  // Messages come from outside the game, so only the pairs of object and method allowed here are ever called.
  static void Allow(std::string object, std::string method);

  static void SetApplication(std::unique_ptr<HostApplication> application);
  static HostApplication* Application();

  static void BeginFrame();  // collects the messages posted so far, which DeliverMessages delivers
  static void DeliverMessages();
};

}  // namespace engine
