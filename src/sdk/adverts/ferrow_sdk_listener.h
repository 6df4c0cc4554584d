#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/host/host.h"
#include "framework/engine_names.h"

// Calls the host application's methods.
class FerrowCallAndroid {
 public:
  static void CallStatic(std::string_view mName, std::optional<int> argument = {}) {
    engine::Host::Call(mName, argument);
  }
};

// Connects the game with the host application's adverts, in both directions. Its object is kept until the
// game ends.
class FerrowSDKListener : public Component {
 public:
  // Don't rename the values of these three enums: the host application uses their names.
  enum class AndroidMethod {
    ShowRewardVideoAd,
    ShowInterstitialAd1,
    ShowInterstitialAd2,
    ShowFullVideoAd,
    SetFeedShow,
    SetFeed2Show,
    SetBannerShow
  };
  enum class ADStateCode { onAdShow, onAdFailed, onAdReady, onAdClick, onAdDismissed, onAdReward };
  enum class CustomEventID { AD_0, AD_1, AD_2, AD_3 };

  struct CustomEvent {
    bool eventSwitch = false;
    std::string eventId;
    std::string eventValue;

    std::string ToString() const;
    static void Describe(Type<CustomEvent>& type);
  };

  struct CustomEvents {
    std::vector<CustomEvent> customEvents;

    static void Describe(Type<CustomEvents>& type);
  };

  static constexpr const char* kObjectName = "FerrowSDKListener";

  // Both run at each event of a rewarded video, onRewardedVideoEvent first.
  static inline PerRun<std::function<void(bool)>> RewardOnAdRewardAction;
  static inline PerRun<std::function<void(ADStateCode)>> onRewardedVideoEvent;

  static FerrowSDKListener* Instance();  // logs an error and returns null if there is none

  static void ShowRewardVideoAd(std::function<void(bool)> callBack);
  static void ShowInterstitialAd1() { CallAndroidMethod(AndroidMethod::ShowInterstitialAd1); }
  static void ShowInterstitialAd2() { CallAndroidMethod(AndroidMethod::ShowInterstitialAd2); }
  static void ShowFullVideoAd() { CallAndroidMethod(AndroidMethod::ShowFullVideoAd); }
  // 1 shows the advert, 0 hides it.
  static void SetFeedShow(int control) { CallAndroidMethod(AndroidMethod::SetFeedShow, control); }
  static void SetFeed2Show(int control) { CallAndroidMethod(AndroidMethod::SetFeed2Show, control); }
  static void SetBannerShow(int control) { CallAndroidMethod(AndroidMethod::SetBannerShow, control); }
  static void CallAndroidMethod(AndroidMethod androidMethod, std::optional<int> integer = {});

  bool GetCustomDataWithEventID(CustomEventID customEventID, CustomEvent& customEvent) const;

  // Messages from the host.
  void OnVideoEvent(std::string_view param);  // such as "Reward-onAdReward"
  void OnRequestCustomDataSucceed(std::string_view json);
  void OnRequestCustomDataFailed(std::string_view json);

  static void Describe(Type<FerrowSDKListener>& type);

 private:
  void OnWake() override;

  std::map<std::string, CustomEvent> eventId_eventData_;
  bool customDataInited_ = false;
};

DESCRIBED_ENUM(FerrowSDKListener::AndroidMethod, ShowRewardVideoAd, ShowInterstitialAd1, ShowInterstitialAd2,
               ShowFullVideoAd, SetFeedShow, SetFeed2Show, SetBannerShow)
DESCRIBED_ENUM(FerrowSDKListener::ADStateCode, onAdShow, onAdFailed, onAdReady, onAdClick, onAdDismissed,
               onAdReward)
DESCRIBED_ENUM(FerrowSDKListener::CustomEventID, AD_0, AD_1, AD_2, AD_3)
