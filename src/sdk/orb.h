/*
 * Gives the game one static entry point to the host, so that callers need not know which
 * implementation is behind it. Current() supplies the implementation. Most inline members read a
 * value from its State() or hand their arguments on unchanged, while the address tables come from
 * Services instead. Code that needs Init to have ended registers with OnInitialize. Operations
 * that take time report in one of two ways: through a success and a failure callback, or through a
 * Task that the caller awaits.
 */
#pragma once

#include "sdk/host/abstract_implementation.h"
#include "sdk/services.h"

namespace Cloudmere {

// The game's access to the platform that it runs on, except for adverts. See host/abstract_implementation.h
// for the functions that are forwarded.
class Orb {
 public:
  using RuntimeHost = Cloudmere::RuntimeHost;
  using RuntimeEnv = Cloudmere::RuntimeEnv;
  using RuntimeOS = Cloudmere::RuntimeOS;
  using UserSourceEnum = Cloudmere::UserSourceEnum;
  using ProjectGroup = Cloudmere::ProjectGroup;

  static constexpr std::string_view Version = "1.0.0";

  // Start it on the RoutineRunner, so that it outlives the loading scene. A second call ends at once.
  static Routine Init();
  static Task<> InitAsync();
  static Task<> Login(bool forceLogin = false);
  static void OnInitialize(Action handler);  // runs at the end of Init, or immediately if Init has ended
  // Even a plain query goes through Current(). Asking before Init therefore creates the
  // implementation and reads its state as it stands, instead of failing on a missing object.
  static bool IsInitialized() { return Current().State().IsInitialized; }
  static bool IsLoggedIn() { return Current().IsLoggedIn(); }
  static const std::string& UserId();

  // Whole seconds, not milliseconds: two calls a minute apart differ by 60.
  static int64_t GetTimestamp() { return Time::UtcSeconds(); }
  static int CompareVersion(std::string_view a, std::string_view b);  // 1 when a is newer, -1 when b is

  // Maps each ProjectGroup to an address. Services adds an empty entry for each group that its
  // file lacks, so a service that isn't set up reads as an empty text. Callers have to test for
  // that, as RemoteConfig::Load does.
  static const Services::Table& LogStoreUrls() { return Services::Current().logStoreUrls; }
  // These entries stay as the file gives them. The other four tables are checked on load, and an
  // invalid address in them is emptied.
  static const Services::Table& AliStorageBuckets() { return Services::Current().aliStorageBuckets; }
  static const Services::Table& CdnDomains() { return Services::Current().cdnDomains; }
  // RemoteConfig::Load tries this host first. It turns to the one from VolcCdnDomains if this one
  // is unset or its request fails.
  static const Services::Table& AliCdnDomains() { return Services::Current().aliCdnDomains; }
  static const Services::Table& VolcCdnDomains() { return Services::Current().volcCdnDomains; }

  // What the host knows

  static RuntimeOS OS() { return Current().State().OS; }
  static RuntimeEnv Env() { return Current().State().Env; }
  static RuntimeHost Host() { return Current().State().Host; }
  static engine::Date FirstLoginDay() { return Current().State().FirstLoginDay; }
  static int64_t LoginDays() { return Current().State().LoginDays; }
  // The text getters return references to the state's own strings, not copies. Copy the value if
  // it must stay the same while the state changes.
  static const std::string& AppId() { return Current().State().AppId; }
  static const std::string& AppVersion() { return Current().State().AppVersion; }
  static const std::string& BaseLibraryVersion() { return Current().State().BaseLibraryVersion; }
  static const std::string& OpenId() { return Current().State().OpenId; }
  static const std::string& UnionId() { return Current().State().UnionId; }
  static const std::string& SessionKey() { return Current().State().SessionKey; }
  static const std::string& KeelId() { return Current().State().KeelId; }
  static const std::string& ClickId() { return Current().State().ClickId; }
  static const std::string& Aid() { return Current().State().Aid; }
  static UserSourceEnum UserSource() { return Current().State().UserSource; }
  static int DailyShareCount() { return Current().State().DailyShareCount; }
  static int LifeTimeShareCount() { return Current().State().LifeTimeShareCount; }
  static bool IsFromSidebar() { return Current().State().IsFromSidebar; }
  static bool IsFromDesktop() { return Current().State().IsFromDesktop; }
  static bool IsFromFavorite() { return Current().State().IsFromFavorite; }
  static bool IsOfficialAccountJustFollowed() { return Current().State().IsOfficialAccountJustFollowed; }
  static bool HasRemoteKeelId() { return Current().State().HasRemoteKeelId; }
  static float LastRecordingDuration() { return Current().State().LastRecordingDuration; }
  static bool IsActivationReported() { return Current().State().isActivationReported; }
  static bool IsConversionReported() { return Current().State().isConversionReported; }

  // Changes go through the implementation's own setters. This class hands out no writable State(),
  // so a caller can't change a field without the implementation taking part.
  static void SetUserSource(UserSourceEnum userSource) { Current().SetUserSource(userSource); }
  static void SetOS(RuntimeOS os) { Current().SetOS(os); }
  static void SetOpenId(const std::string& openId) { Current().SetOpenId(openId); }
  static void SetUnionId(const std::string& unionId) { Current().SetUnionId(unionId); }
  static void SetSessionKey(const std::string& sessionKey) { Current().SetSessionKey(sessionKey); }
  static void SetKeelId(const std::string& keelId) { Current().SetKeelId(keelId); }
  static void SetClickId(const std::string& clickId) { Current().SetClickId(clickId); }
  static void SetAid(const std::string& aid) { Current().SetAid(aid); }

  // Notifications

  static const HandlerList<>& OnAppShow() { return Current().onShow; }
  static const HandlerList<>& OnAppHide() { return Current().onHide; }
  // Keep the returned token, because OffShow takes nothing else: without it the handler can't be
  // removed through this class. A handler that captures an object should be removed before that
  // object is destroyed. The same holds for OnHide and OnGetSessionKey.
  static int OnShow(const Action& handler) { return Current().OnShow(handler); }
  static void OffShow(int token) { Current().OffShow(token); }
  static int OnHide(const Action& handler) { return Current().OnHide(handler); }
  static void OffHide(int token) { Current().OffHide(token); }
  static int OnGetSessionKey(const Action& handler) { return Current().OnGetSessionKey(handler); }
  static void OffGetSessionKey(int token) { Current().OffGetSessionKey(token); }
  // This registration and the ones below return no token and have no Off function here. Whatever a
  // handler captures must therefore stay valid for as long as the handler might be called.
  static void OnGetOpenId(const Action& handler) { Current().OnGetOpenId(handler); }
  static void OnGetUnionId(const Action& handler) { Current().OnGetUnionId(handler); }
  static void OnGetKeelId(const Action& handler) { Current().OnGetKeelId(handler); }
  static void OnGetClickId(const Action& handler) { Current().OnGetClickId(handler); }
  static void OnGetUserSource(const Action& handler) { Current().OnGetUserSource(handler); }
  static void OnGetAid(const Action& handler) { Current().OnGetAid(handler); }
  static void OnGetOS(const Action& handler) { Current().OnGetOS(handler); }
  static void OnEnterFromSidebar(const Action& handler) { Current().OnEnterFromSidebar(handler); }
  static void OnEnterFromDesktop(const Action& handler) { Current().OnEnterFromDesktop(handler); }
  static void OnEnterFromFavorite(const Action& handler) { Current().OnEnterFromFavorite(handler); }
  static void OnOfficialAccountJustFollowed(const Action& handler) {
    Current().OnOfficialAccountJustFollowed(handler);
  }
  // The map is lent to the handler by reference, so a handler that needs an entry later has to
  // copy it.
  static void OnEnterFromShare(const std::function<void(const TextMap&)>& handler) {
    Current().OnEnterFromShare(handler);
  }

  // What the host can do

  static void Share(std::string_view templateId, std::string_view title, std::string_view desc,
                    std::string_view imageUrl, std::string_view query, const std::string& label,
                    const Action& onSuccess, const Action& onFail);
  // For shares without a template or description, which are passed on as empty texts. Share("T",
  // "img", "q", "lbl") becomes Share("", "T", "", "img", "q", "lbl", {}, {}). The longer overload
  // has no default arguments, so the number of arguments decides between the two.
  static void Share(std::string_view title, std::string_view imageUrl, std::string_view query,
                    const std::string& label, const Action& onSuccess = {}, const Action& onFail = {}) {
    Share("", title, "", imageUrl, query, label, onSuccess, onFail);
  }
  // Opens the keyboard with no initial text, a maxLength of 0 and "done" as the confirm type. The
  // five arguments select the overload further down, which is visible here because member bodies
  // are compiled once the class is complete.
  static void ShowKeyboard(const Action& onSuccess = {}, const Action& onFail = {}) {
    ShowKeyboard("", 0, "done", onSuccess, onFail);
  }
  // The callbacks only tell whether the request worked and aren't given a number. The counts that
  // this class offers are DailyShareCount and LifeTimeShareCount.
  static void GetShareCount(const Action& onSuccess = {}, const Action& onFail = {}) {
    Current().GetShareCount(onSuccess, onFail);
  }
  static void StartRecording() { Current().StartRecording(); }
  static void StopRecording() { Current().StopRecording(); }
  static void ShareRecording(const Action& onSuccess = {}, const Action& onFail = {}) {
    Current().ShareRecording(onSuccess, onFail);
  }
  // The rectangle is passed on without conversion, so it must already be in the units and origin
  // that the host expects.
  static void ShowGameClubButton(int left, int top, int width, int height) {
    Current().ShowGameClubButton(left, top, width, height);
  }
  static void HideGameClubButton() { Current().HideGameClubButton(); }
  static Task<> SetLeaderboardScore(int score, std::string_view name) {
    return Current().SetLeaderboardScore(score, name);
  }
  // A raw pointer carries no ownership, so the caller keeps the texture alive for as long as the
  // leaderboard may use it.
  static void ShowLeaderboard(const engine::Asset* texture, int x, int y, int width, int height) {
    Current().ShowLeaderboard(texture, x, y, width, height);
  }
  static void HideLeaderboard() { Current().HideLeaderboard(); }
  static void FollowOfficialAccount(const Action& onSuccess = {}, const Action& onFail = {}) {
    Current().FollowOfficialAccount(onSuccess, onFail);
  }
  // Yes-or-no questions return a Task<bool> to await, while the matching action, here
  // FollowOfficialAccount, reports through callbacks.
  static Task<bool> HasFollowedOfficialAccount() { return Current().HasFollowedOfficialAccount(); }
  static void AddToDesktop(const Action& onSuccess = {}, const Action& onFail = {}) {
    Current().AddToDesktop(onSuccess, onFail);
  }
  static Task<bool> HasAddedToDesktop() { return Current().HasAddedToDesktop(); }
  static void AddToFavorite(const Action& onSuccess = {}, const Action& onFail = {}) {
    Current().AddToFavorite(onSuccess, onFail);
  }
  static Task<bool> HasAddedToFavorite() { return Current().HasAddedToFavorite(); }
  static void NavigateToSideBar() { Current().NavigateToSideBar(); }
  static Task<bool> IsSideBarUsable() { return Current().IsSideBarUsable(); }
  static void ShowToast(std::string_view message) { Current().ShowToast(message); }
  static void ShowLoading(std::string_view title, bool mask) { Current().ShowLoading(title, mask); }
  static void HideLoading() { Current().HideLoading(); }
  static void PullBack(float delay) { Current().PullBack(delay); }
  static void VibrateShort() { Current().VibrateShort(); }
  static void VibrateLong() { Current().VibrateLong(); }
  static void ShowKeyboard(std::string_view defaultValue, double maxLength, std::string_view confirmType,
                           const Action& onSuccess = {}, const Action& onFail = {}) {
    Current().ShowKeyboard(defaultValue, maxLength, confirmType, onSuccess, onFail);
  }
  static void HideKeyboard(const Action& onSuccess = {}, const Action& onFail = {}) {
    Current().HideKeyboard(onSuccess, onFail);
  }
  // This handler takes a text, unlike the onSuccess of ShowKeyboard, which is a plain Action. Code
  // that wants the player's input registers here as well as opening the keyboard.
  static void OnKeyboardComplete(const TextAction& onSuccess) { Current().OnKeyboardComplete(onSuccess); }
  static void CheckSession(const Action& onSuccess = {}, const Action& onFail = {}) {
    Current().CheckSession(onSuccess, onFail);
  }
  static void RequirePrivacyAuthorize(const Action& onSuccess = {}, const Action& onFail = {}) {
    Current().RequirePrivacyAuthorize(onSuccess, onFail);
  }
  // Gives a single bool for the whole list. A caller who needs to know the result for each
  // template has to ask with one id at a time. The same is true of IsMessageSubscribed.
  static Task<bool> SubscribeMessage(const std::vector<std::string>& templateIds) {
    return Current().SubscribeMessage(templateIds);
  }
  static Task<bool> IsMessageSubscribed(const std::vector<std::string>& templateIds) {
    return Current().IsMessageSubscribed(templateIds);
  }

 private:
  // Created at first use, since a scene that is started on its own never runs Init.
  static Impl::AbstractImplementation& Current();
};

}  // namespace Cloudmere

using Cloudmere::Orb;
