#include "sdk/analytics.h"

#include "engine/storage/storage.h"
#include "framework/engine_names.h"
#include "sdk/dev_log.h"

namespace Cloudmere {
namespace {

constexpr std::string_view kActivationLoggedKey = "Analytics.ActivationLogged";

PerRun<bool> isInitialized;
PerRun<bool> enableDebugging;

std::string JsonOf(const std::vector<Analytics::Parameter>& data) {
  std::string json = "{";
  for (const auto& [key, value] : data) {
    if (json.size() > 1) json += ',';
    json += engine::ToJsonText(key) + ':';
    json += std::visit([](const auto& held) { return engine::ToJsonText(held); }, value);
  }
  return json + '}';
}

void LogLabelled(std::string_view eventName, const std::string& label) {
  Analytics::LogEvent(eventName, {{"label", label}}, Analytics::VeryHighLevel);
}

}  // namespace

void Analytics::Init() {
  if (std::exchange(*isInitialized, true)) return;
  LogFirstSceneStart();
  engine::SaveDocument& preferences = engine::Storage::Preferences();
  if (preferences.Get(kActivationLoggedKey, 0) != 1) {
    preferences.Set(kActivationLoggedKey, 1);
    LogEvent("激活", VeryHighLevel);
  }
  LogEvent("活跃", VeryHighLevel);
}

void Analytics::EnableDebugging() { enableDebugging = true; }
void Analytics::DisableDebugging() { enableDebugging = false; }

void Analytics::LogEvent(std::string_view eventName, int level) {
  if (enableDebugging) DevLog::Log("[Analytics] LogEvent ", eventName);
}

void Analytics::LogEvent(std::string_view eventName, std::string_view text, int level) {
  if (enableDebugging) DevLog::Log("[Analytics] LogEvent ", eventName, " ", text);
  LogEvent(eventName, {{"label", std::string(text)}}, level);
}

void Analytics::LogEvent(std::string_view eventName, std::initializer_list<Parameter> data, int level) {
  LogEvent(eventName, std::vector(data), level);
}

void Analytics::LogEvent(std::string_view eventName, const std::vector<Parameter>& data, int level) {
  if (enableDebugging && engine::IsLogVerbose())
    DevLog::Log("[Analytics] LogEvent ", eventName, " ", JsonOf(data));
}

void Analytics::LogFirstSceneStart() { LogEvent("首场景启动", VeryHighLevel); }
void Analytics::LogLoginComplete(std::string_view data) { LogEvent("登录完成", data, VeryHighLevel); }
void Analytics::LogRvShow(const std::string& label) { LogLabelled("激励视频展示", label); }
void Analytics::LogRvComplete(const std::string& label) { LogLabelled("激励视频完播", label); }
void Analytics::LogShareRequest(const std::string& label) { LogLabelled("点击分享", label); }
void Analytics::LogShareComplete(const std::string& label) { LogLabelled("分享成功", label); }

}  // namespace Cloudmere
