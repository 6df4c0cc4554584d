#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/engine_names.h"

// The place to connect a publisher's SDK. None is connected: PlayRewardEasy reports success at once, and
// ShowRewardedVideo plays nothing. Real adverts go through IAA.
class SdkWrap {
 public:
  class AdCbk {
   public:
    std::function<void()> onFail = [] {};
    std::function<void()> onOpen = [] {};
    std::function<void()> onClose = [] {};
    std::function<void()> onReward = [] {};
    std::string tag;

    void CallOnFail();  // only the first call of this or CallOnClose counts
    void CallOnClose();
    void CallOnReward();  // only the first call counts
    bool IsFinish() const { return _rsp; }
    bool IsReward() const { return _reward; }

   private:
    bool _rsp = false;
    bool _reward = false;
  };

  static inline PerRun<int> _isTriggerActive;  // NotifyUiTriggerPoint does nothing unless this is 1
  static inline PerRun<bool> IsInterstitialAdsTrigged;
  static inline PerRun<bool> IsAdReady{true};  // only used by the house's debug panel

  static void Init(const std::function<void()>& cbk);

  static void OnLevelStart(int lv, std::string name = "");
  static void OnLevelFinish();
  static void OnLevelFailed();
  static void OnLevelSkiped();
  static void OnRVMissedAfterLeverCompleted();
  static void NotifyUiTriggerPoint();

  static bool IsRewardReady() { return true; }
  static bool IsNetworkReachable();
  static void PlayRewardEasy(const std::function<void(bool)>& cbk, std::string_view RV_Name);
  static void ShowRewardedVideo(std::shared_ptr<AdCbk> cbk, std::string_view RV_Name);

  static void OpenPrivacy() {}
  static void InitEngineGamingServices() {}
  static Task<> InitializeEngineGamingServices() { return Task<>::Done(); }
};
