#pragma once

#include <string>
#include <vector>

#include "framework/engine_names.h"
#include "sdk/handler_list.h"
#include "sdk/orb_enums.h"

namespace Cloudmere {

using TextMap = OrderedMap<std::string, std::string>;
using TextAction = std::function<void(const std::string&)>;

namespace Impl {

// The host's data about the player and about how the game was opened.
struct HostState {
  RuntimeOS OS = RuntimeOS::Unknown;
  RuntimeEnv Env = RuntimeEnv::Develop;
  RuntimeHost Host = RuntimeHost::Debugging;
  engine::Date FirstLoginDay;
  std::string AppVersion;
  std::string BaseLibraryVersion;
  std::string AppId;
  std::string OpenId;   // the player's id at the host
  std::string UnionId;  // the player's id across the host's apps
  std::string SessionKey;
  std::string KeelId;  // the player's id in advert tracking
  std::string ClickId;
  std::string Aid;
  bool IsInitialized = false;
  int64_t LoginDays = 0;
  UserSourceEnum UserSource = UserSourceEnum::Unknown;
  int DailyShareCount = 0;
  int LifeTimeShareCount = 0;
  bool isActivationReported = false;
  bool isConversionReported = false;
  bool IsFromShare = false;
  TextMap FromShareQuery;
  bool IsFromSidebar = false;
  bool IsFromDesktop = false;
  bool IsFromFavorite = false;
  bool IsOfficialAccountJustFollowed = false;
  bool HasRemoteKeelId = false;
  float LastRecordingDuration = 0;
};

// The base class for the platforms that the game can run on. Orb owns one and forwards its calls to it.
class AbstractImplementation {
 public:
  virtual ~AbstractImplementation() = default;

  const HostState& State() const { return state_; }
  bool IsLoggedIn() const { return !state_.OpenId.empty(); }

  virtual int OnShow(Action handler) { return onShow.Add(std::move(handler)); }
  virtual void OffShow(int token) { onShow.Remove(token); }
  virtual int OnHide(Action handler) { return onHide.Add(std::move(handler)); }
  virtual void OffHide(int token) { onHide.Remove(token); }

  virtual Routine Init() = 0;
  virtual Routine Login(bool forceLogin) = 0;
  virtual bool LoginLocally(bool forceLoginOnce);
  virtual void Share(std::string_view templateId, std::string_view title, std::string_view desc,
                     std::string_view imageUrl, std::string_view query, Action onSuccess, Action onFail) = 0;
  virtual void ReportEnterFromShare(std::string shareQuery);
  virtual void GetShareCount(Action onSuccess, Action onFail);

  virtual void StartRecording() = 0;
  virtual void StopRecording() = 0;
  virtual void ShareRecording(Action onSuccess, Action onFail) = 0;
  virtual void ShowGameClubButton(int left, int top, int width, int height) = 0;
  virtual void HideGameClubButton() = 0;
  virtual Task<> SetLeaderboardScore(int score, std::string_view name) = 0;
  virtual void ShowLeaderboard(const engine::Asset* texture, int x, int y, int width, int height) = 0;
  virtual void HideLeaderboard() = 0;
  virtual void FollowOfficialAccount(Action onSuccess, Action onFail) = 0;
  virtual Task<bool> HasFollowedOfficialAccount() = 0;
  virtual void AddToDesktop(Action onSuccess, Action onFail) = 0;
  virtual Task<bool> HasAddedToDesktop() = 0;
  virtual void AddToFavorite(Action onSuccess, Action onFail) = 0;
  virtual Task<bool> HasAddedToFavorite() = 0;
  virtual void NavigateToSideBar() = 0;
  virtual Task<bool> IsSideBarUsable() = 0;
  virtual void ShowToast(std::string_view message) = 0;
  virtual void ShowLoading(std::string_view title, bool mask) = 0;
  virtual void HideLoading() = 0;
  virtual void PullBack(float delay) = 0;
  virtual void VibrateShort() = 0;
  virtual void VibrateLong() = 0;
  virtual void ShowKeyboard(std::string_view defaultValue, double maxLength, std::string_view confirmType,
                            Action onSuccess, Action onFail) = 0;
  virtual void HideKeyboard(Action onSuccess, Action onFail) = 0;
  virtual void OnKeyboardComplete(TextAction onSuccess) = 0;
  virtual void CheckSession(Action onSuccess, Action onFail) = 0;
  virtual void RequirePrivacyAuthorize(Action onSuccess, Action onFail) = 0;

  virtual Task<bool> SubscribeMessage(const std::vector<std::string>& templateIds);
  virtual Task<bool> IsMessageSubscribed(const std::vector<std::string>& templateIds);

  // If the value is already known, these run the handler once, immediately. Otherwise they run it each time
  // the value is set.
  void OnGetOpenId(Action handler);
  void OnGetUnionId(Action handler);
  void OnGetKeelId(Action handler);
  void OnGetClickId(Action handler);
  void OnGetAid(Action handler);
  void OnGetUserSource(Action handler);
  void OnGetOS(Action handler);
  void OnInitialize(Action handler);  // before Init has ended, this drops the handler; use Orb::OnInitialize

  // Runs the handler each time the key is set, but not for a key that is already known.
  int OnGetSessionKey(Action handler) { return onGetSessionKey_.Add(std::move(handler)); }
  void OffGetSessionKey(int token) { onGetSessionKey_.Remove(token); }

  // These run the handler at each event in their name, and also immediately if it has already happened.
  void OnEnterFromShare(const std::function<void(const TextMap&)>& handler);
  void OnEnterFromSidebar(const Action& handler);
  void OnEnterFromDesktop(const Action& handler);
  void OnEnterFromFavorite(const Action& handler);
  void OnOfficialAccountJustFollowed(const Action& handler);

  void SetUserSource(UserSourceEnum userSource);
  void SetOpenId(std::string openId);
  void SetUnionId(std::string unionId);
  void SetSessionKey(std::string sessionKey);
  void SetKeelId(std::string keelId);
  void SetClickId(std::string clickId);
  void SetAid(std::string aid);
  void SetOS(RuntimeOS os);

  HandlerList<> onShow, onHide;

 protected:
  static constexpr std::string_view kOpenIdKey = "Orb.OpenId";
  static constexpr std::string_view kSessionKeyKey = "Orb.SessionKey";

  void SetupLoginDays();

  HostState state_;
  std::vector<std::string> subscribedMessages_;
  HandlerList<> onInitialize_;
  HandlerList<> onGetOpenId_, onGetUnionId_, onGetSessionKey_, onGetKeelId_, onGetClickId_;
  HandlerList<> onGetUserSource_, onGetAid_, onGetOS_;
  HandlerList<const TextMap&> onEnterFromShare_;
  HandlerList<> onEnterFromSidebar_, onEnterFromDesktop_, onEnterFromFavorite_,
      onOfficialAccountJustFollowed_;
};

}  // namespace Impl
}  // namespace Cloudmere
