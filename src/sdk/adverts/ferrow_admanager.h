#pragma once

#include <functional>

#include "framework/engine_names.h"

// Asks the host application to show adverts. TryShowAD lets chance decide what to show at a certain moment,
// such as a finished level.
class FerrowAdmanager {
 public:
  // Don't rename these: the host application uses their names.
  enum class VideoType {
    ScreenOpen,
    Reward,
    Insert1,
    Insert2,
    FullScreen,
    MessageFlow,
    MessageFlow2,
    Banner
  };
  enum class VideoPoint { chestProgress, freeTry, ticket, freeGold, levelPass, reborn, enter };

  static constexpr std::string_view Lable = "Rowfer";

  static FerrowAdmanager* Instance();

  void ShowAd(VideoType videoType, std::function<void(bool)> callBack = {});  // only Reward calls back
  void DirectCallShowAd(std::function<void(bool)> callBack) {
    ShowAd(VideoType::Reward, std::move(callBack));
  }
  void TryShowAD(VideoPoint videoPoint);
  void CloseMessageFlow();
  void CloseMessageFlow2();
  void CloseBanner();

  // Chances in percent, used unless the host's custom data sets others.
  float AD0DefaultPercent = 20;
  float AD1DefaultPercent = 30;
  float AD2DefaultPercent = 50;
  float AD3DefaultPercent = 30;

 private:
  void ShowPercentageAd(int number);
};

DESCRIBED_ENUM(FerrowAdmanager::VideoType, ScreenOpen, Reward, Insert1, Insert2, FullScreen, MessageFlow,
               MessageFlow2, Banner)

// These components show an advert each time they are enabled.

class FerrowFullScreen : public Component {
 private:
  void OnEnable() override;
};

class FerrowInterstitialAd : public Component {
 public:
  int type = 1;

  static void Describe(Type<FerrowInterstitialAd>& description);

 private:
  void OnEnable() override;
};

class FerrowMessageFlowAd : public Component {
 public:
  int type = 1;  // 1 shows the second feed advert, any other value the first

  static void Describe(Type<FerrowMessageFlowAd>& description);

 private:
  void OnEnable() override;
  void OnDisable() override;
};
