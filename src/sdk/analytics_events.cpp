/*
 * Gives each of the SDK's own moments its event name and data, then hands it to the general
 * LogEvent. Plain events pass only a name, text events go out under "label", and events with
 * several values go through LogNamed. Level events share one start second: LogLevelStart sets it,
 * and quit, complete and fail measure from it, so a start has to come before an end. The session's
 * duration takes a separate way, past the level check's argument and the store.
 */
#include <cstdio>

#include "framework/engine_names.h"
#include "sdk/analytics.h"

namespace Cloudmere {
namespace {

// Holds the start of the latest level only. A second LogLevelStart overwrites it, so two levels
// can't be timed at once.
PerRun<double> levelStartSecond;

// Passes the level explicitly because LogEvent's default is 0, which SetLogLevel could filter out.
// Whole numbers land in the int64_t side of Parameter's variant and labels in the string side.
void LogNamed(std::string_view eventName, std::initializer_list<Analytics::Parameter> data) {
  Analytics::LogEvent(eventName, data, Analytics::VeryHighLevel);
}

// Started at second 100 and ended at second 142, a level reports a duration of 42. The start
// second is left as it was, so a second end event for the same level counts from the same start.
void LogLevelEnd(std::string_view eventName, int level) {
  LogNamed(eventName, {{"level", level}, {"duration", ToInt(Time::Real() - *levelStartSecond)}});
}

}  // namespace

void Analytics::LogFirstSceneStart() { LogEvent("首场景启动", VeryHighLevel); }
void Analytics::LogGameStart() { LogEvent("进入游戏", VeryHighLevel); }
void Analytics::LogKeyBehaviour() { LogEvent("关键行为", VeryHighLevel); }
void Analytics::LogLoginRequest() { LogEvent("请求登录", VeryHighLevel); }
void Analytics::LogRemoteConfigLoadComplete() { LogEvent("云控获取成功", VeryHighLevel); }
void Analytics::LogRemoteConfigLoadFail() { LogEvent("云控获取失败", VeryHighLevel); }
void Analytics::LogAddDesktopClick() { LogEvent("点击加桌", VeryHighLevel); }
void Analytics::LogAddDesktopSuccess() { LogEvent("加桌成功", VeryHighLevel); }
void Analytics::LogDesktopEnter() { LogEvent("通过加桌进入", VeryHighLevel); }
void Analytics::LogAddFavoriteClick() { LogEvent("点击收藏", VeryHighLevel); }
void Analytics::LogAddFavoriteSuccess() { LogEvent("收藏游戏成功", VeryHighLevel); }
void Analytics::LogFavoriteEnter() { LogEvent("通过收藏进入", VeryHighLevel); }
void Analytics::LogFollowComplete() { LogEvent("关注官方账号成功", VeryHighLevel); }
void Analytics::LogSidebarShow() { LogEvent("侧边栏展示", VeryHighLevel); }
void Analytics::LogSidebarClaimReward() { LogEvent("侧边栏领取奖励", VeryHighLevel); }
// The count becomes part of the event's name, not its data: 3 gives "重复用户-3", so each count is an
// event of its own.
void Analytics::LogDuplicatedUser(int count) { LogEvent(Concat("重复用户-", count), VeryHighLevel); }

void Analytics::LogUIClick(const std::string& label) { LogNamed("功能点击", {{"label", label}}); }
void Analytics::LogRvRequest(const std::string& label) { LogNamed("激励视频点击", {{"label", label}}); }
void Analytics::LogRvShow(const std::string& label) { LogNamed("激励视频展示", {{"label", label}}); }
void Analytics::LogRvComplete(const std::string& label) { LogNamed("激励视频完播", {{"label", label}}); }
void Analytics::LogInterstitialShow(const std::string& label) { LogNamed("插屏展示", {{"label", label}}); }
void Analytics::LogInterstitialClose(const std::string& label) { LogNamed("插屏关闭", {{"label", label}}); }
void Analytics::LogShareRequest(const std::string& label) { LogNamed("点击分享", {{"label", label}}); }
void Analytics::LogShareComplete(const std::string& label) { LogNamed("分享成功", {{"label", label}}); }

// The text overload wraps the data, so a login with "local" is sent as {"label": "local"}.
void Analytics::LogLoginComplete(std::string_view data) { LogEvent("登录完成", data, VeryHighLevel); }
void Analytics::LogLoginFail(std::string_view serverResponse) {
  LogEvent("登录失败", serverResponse, VeryHighLevel);
}
void Analytics::LogTrackingSend(std::string_view eventType) {
  LogEvent("直投上报", eventType, VeryHighLevel);
}
void Analytics::LogTrackingResponse(std::string_view eventType) {
  LogEvent("直投上报结果", eventType, VeryHighLevel);
}

void Analytics::LogLevelStart(int level) {
  // Revive and restart don't touch this value. After either, the duration still counts from here
  // unless LogLevelStart is called again.
  levelStartSecond = Time::Real();
  LogNamed("开始关卡", {{"level", level}});
}
void Analytics::LogLevelQuit(int level) { LogLevelEnd("退出关卡", level); }
void Analytics::LogLevelComplete(int level) { LogLevelEnd("关卡胜利", level); }
void Analytics::LogLevelFail(int level) { LogLevelEnd("关卡失败", level); }
void Analytics::LogLevelRevive(int level) { LogNamed("关卡复活", {{"level", level}}); }
void Analytics::LogLevelRestart(int level) { LogNamed("关卡重试", {{"level", level}}); }
void Analytics::LogLevelUseBooster(const std::string& label, int level) {
  LogNamed("关卡使用道具", {{"label", label}, {"level", level}});
}
void Analytics::LogAnythingLevel(const std::string& label, int level) {
  LogNamed("等级数据", {{"label", label}, {"level", level}});
}
void Analytics::LogUserGuide(const std::string& label, int step) {
  LogNamed("新手引导", {{"label", label}, {"step", step}});
}

void Analytics::LogPlayTime(int duration) { LogNamed("在线时长", {{"duration", duration}}); }
// Sends the clock's reading as bare text with two decimals, so 12.5 seconds becomes "12.50". As
// nothing is stored, a failed send loses this reading.
void Analytics::LogSessionDuration() {
  char seconds[32];
  std::snprintf(seconds, sizeof seconds, "%.2f", Time::Real());
  LogEventImmediately("时长", seconds);
}

}  // namespace Cloudmere
