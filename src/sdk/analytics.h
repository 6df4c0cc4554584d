#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Cloudmere {

// Event reporting. Without a log store, events only show in the debug log.
class Analytics {
 public:
  static constexpr int VeryHighLevel = 1000;  // of the SDK's own events

  struct Parameter {
    std::string key;
    std::variant<int64_t, std::string> value;
  };

  static void Init();
  static void EnableDebugging();
  static void DisableDebugging();

  static void LogEvent(std::string_view eventName, int level = 0);
  static void LogEvent(std::string_view eventName, std::string_view text,
                       int level = 0);  // as {"label": text}
  // LogEvent("新手引导", {{"label", "结束第一天"}, {"step", 2}})
  static void LogEvent(std::string_view eventName, std::initializer_list<Parameter> data, int level = 0);
  static void LogEvent(std::string_view eventName, const std::vector<Parameter>& data, int level = 0);

  static void LogFirstSceneStart();
  static void LogLoginComplete(std::string_view data);
  static void LogRvShow(const std::string& label);
  static void LogRvComplete(const std::string& label);
  static void LogShareRequest(const std::string& label);
  static void LogShareComplete(const std::string& label);
};

}  // namespace Cloudmere

using Cloudmere::Analytics;
