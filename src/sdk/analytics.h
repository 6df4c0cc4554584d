#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "sdk/handler_list.h"

namespace Cloudmere {

// Event reporting: events are stored at once and sent to the log store one after another. Without a log
// store's address, they only appear in the debug log.
class Analytics {
 public:
  static constexpr int VeryHighLevel = 1000;  // level of the SDK's own events

  struct Parameter {
    std::string key;
    std::variant<int64_t, std::string> value;
  };

  static void Init();
  static void EnableDebugging();
  static void DisableDebugging();
  static void SetLogLevel(int level);  // events below it are dropped

  static const std::string& BaseUrl();  // the start of every request's URL
  static HandlerList<>& onBaseUrlChange();

  static void LogEvent(std::string_view eventName, int level = 0);
  // Sends the text as {"label": text}.
  static void LogEvent(std::string_view eventName, std::string_view text, int level = 0);
  // LogEvent("新手引导", {{"label", "结束第一天"}, {"step", 2}})
  static void LogEvent(std::string_view eventName, std::initializer_list<Parameter> data, int level = 0);
  static void LogEvent(std::string_view eventName, const std::vector<Parameter>& data, int level = 0);
  // Sends the event at once, without storing it or trying again.
  static void LogEventImmediately(std::string_view eventName, std::string_view data);

  // The SDK's own events

  static void LogFirstSceneStart();
  static void LogGameStart();
  static void LogKeyBehaviour();
  static void LogLoginRequest();
  static void LogRemoteConfigLoadComplete();
  static void LogRemoteConfigLoadFail();
  static void LogAddDesktopClick();
  static void LogAddDesktopSuccess();
  static void LogDesktopEnter();
  static void LogAddFavoriteClick();
  static void LogAddFavoriteSuccess();
  static void LogFavoriteEnter();
  static void LogFollowComplete();
  static void LogSidebarShow();
  static void LogSidebarClaimReward();
  static void LogDuplicatedUser(int count);

  static void LogUIClick(const std::string& label);
  static void LogRvRequest(const std::string& label);
  static void LogRvShow(const std::string& label);
  static void LogRvComplete(const std::string& label);
  static void LogInterstitialShow(const std::string& label);
  static void LogInterstitialClose(const std::string& label);
  static void LogShareRequest(const std::string& label);
  static void LogShareComplete(const std::string& label);

  static void LogLoginComplete(std::string_view data);
  static void LogLoginFail(std::string_view serverResponse);
  static void LogTrackingSend(std::string_view eventType);
  static void LogTrackingResponse(std::string_view eventType);

  static void LogLevelStart(int level);
  static void LogLevelQuit(int level);
  static void LogLevelComplete(int level);
  static void LogLevelFail(int level);
  static void LogLevelRevive(int level);
  static void LogLevelRestart(int level);
  static void LogLevelUseBooster(const std::string& label, int level);
  static void LogAnythingLevel(const std::string& label, int level);
  static void LogUserGuide(const std::string& label, int step);

  static void LogPlayTime(int duration);
  static void LogSessionDuration();
};

}  // namespace Cloudmere

using Cloudmere::Analytics;
