/*
 * Decides which advert to show at a given moment of the game and passes the request to the SDK
 * listener. TryShowAD turns the moment into one or two numbered chances, and ShowPercentageAd
 * makes a draw against each. ChanceOf takes the chance from the listener's custom event or falls
 * back to the manager's default, and ShowAd calls the listener for the type that came out. The
 * components at the end skip the draw and show their advert whenever they are enabled.
 */
#include "sdk/adverts/ferrow_admanager.h"

#include "engine/assets/describe.h"
#include "sdk/adverts/ferrow_sdk_listener.h"
#include "sdk/texts.h"

namespace {

using VideoType = FerrowAdmanager::VideoType;

constexpr float kMinRoll = 0.001f;  // so that a chance of 0 never wins
constexpr float kMaxRoll = 100;
constexpr std::string_view kNoSuchType = "No Suit Type Here, do nothing";

// One numbered chance: its default, its log lines and the advert that a win shows. The pointer to
// member lets the table be constant while the percentage itself is read from the manager at each
// draw.
struct PercentageAd {
  float FerrowAdmanager::* defaultPercent;
  std::string_view drawLine, chanceLine, shownLine;
  VideoType shown;
};

// Indexed by FerrowSDKListener::CustomEventID.
constexpr PercentageAd kPercentageAds[] = {{&FerrowAdmanager::AD0DefaultPercent, "AD0计算概率",
                                            "AD0自定义概率", "概率满足展示全屏", VideoType::FullScreen},
                                           {&FerrowAdmanager::AD1DefaultPercent, "AD1计算概率:",
                                            "AD1自定义概率:", "AD1概率满足展示插屏2", VideoType::Insert2},
                                           {&FerrowAdmanager::AD2DefaultPercent, "AD2计算概率",
                                            "AD2自定义概率", "AD2概率满足展示插屏2", VideoType::Insert2},
                                           {&FerrowAdmanager::AD3DefaultPercent, "AD3计算概率",
                                            "AD3自定义概率", "概率满足展示信息流", VideoType::MessageFlow}};

PerRun<FerrowAdmanager> instance;

void Say(const auto&... pieces) { Log(FerrowAdmanager::Lable, ":", pieces...); }

// The event counts only if the listener exists, knows it, has its switch on and its value parses
// as a number; otherwise the result is `otherwise`. The number isn't limited to a percentage: a
// negative one can't win a draw, and one above 100 can't lose.
float ChanceOf(FerrowSDKListener::CustomEventID id, float otherwise) {
  const FerrowSDKListener* listener = FerrowSDKListener::Instance();
  FerrowSDKListener::CustomEvent event;
  if (!listener || !listener->GetCustomDataWithEventID(id, event)) return otherwise;
  if (!event.eventSwitch) {
    Say("开关未打开:", event.ToString());
    return otherwise;
  }
  const std::optional<float> chance = Cloudmere::ParseNumber<float>(event.eventValue);
  if (!chance) Say("转化不成功:", event.ToString());
  return chance.value_or(otherwise);
}

}  // namespace

FerrowAdmanager* FerrowAdmanager::Instance() { return &*instance; }

// Only Reward passes `callBack` on; for the other types it is dropped and won't be called.
void FerrowAdmanager::ShowAd(VideoType videoType, std::function<void(bool)> callBack) {
  switch (videoType) {
    case VideoType::ScreenOpen:
      Say("开屏 展示");
      // Only logs, because the opening advert is configured on the Android side.
      return Say("不需要客户端调用，需要在andoid端配置，这里仅作提醒");
    case VideoType::Reward:
      Say("激励视频 展示");
      return FerrowSDKListener::ShowRewardVideoAd(std::move(callBack));
    case VideoType::Insert1:
      Say("插屏1 展示");
      return FerrowSDKListener::ShowInterstitialAd1();
    case VideoType::Insert2:
      Say("插屏2 展示");
      return FerrowSDKListener::ShowInterstitialAd2();
    case VideoType::FullScreen:
      Say("全屏 展示");
      return FerrowSDKListener::ShowFullVideoAd();
    case VideoType::MessageFlow:
      Say("信息流 展示");
      return FerrowSDKListener::SetFeedShow(1);
    case VideoType::MessageFlow2:
      Say("信息流2 展示");
      return FerrowSDKListener::SetFeed2Show(1);
    case VideoType::Banner:
      Say("Banner 展示");
      return FerrowSDKListener::SetBannerShow(1);
  }
  // Every case returns, so this is reached only by a value that has no case.
  Error(kNoSuchType);
}

void FerrowAdmanager::TryShowAD(VideoPoint videoPoint) {
  const auto tryAds = [this](std::string_view line, std::initializer_list<int> numbers) {
    Say(line);
    // Each number gets a draw of its own, so {1, 3} can lead to two adverts, one or none.
    for (const int number : numbers) ShowPercentageAd(number);
  };
  switch (videoPoint) {
    case VideoPoint::chestProgress:
      return tryAds("宝箱进度 调用", {3});
    case VideoPoint::freeTry:
      return tryAds("免费试用 调用", {1, 3});
    case VideoPoint::ticket:
      return tryAds("兑换券 调用", {1, 3});
    case VideoPoint::freeGold:
      return tryAds("免费金币 调用", {1, 3});
    case VideoPoint::levelPass:
      return tryAds("通关 调用", {0});
    case VideoPoint::reborn:
      return tryAds("复活 调用", {0});
    case VideoPoint::enter:
      Say("进入游戏 调用");
      return ShowAd(VideoType::ScreenOpen);
  }
  Error(kNoSuchType);
}

// These three undo ShowAd for the adverts that stay on screen: 0 closes what 1 shows.
void FerrowAdmanager::CloseMessageFlow() { FerrowSDKListener::SetFeedShow(0); }
void FerrowAdmanager::CloseMessageFlow2() { FerrowSDKListener::SetFeed2Show(0); }
void FerrowAdmanager::CloseBanner() { FerrowSDKListener::SetBannerShow(0); }

// `number` picks the table row and doubles as the event id, so it must be from 0 to 3.
void FerrowAdmanager::ShowPercentageAd(int number) {
  const PercentageAd& ad = kPercentageAds[number];
  const float draw = Random::Range(kMinRoll, kMaxRoll);
  Say(ad.drawLine, draw);
  const float chance =
      ChanceOf(static_cast<FerrowSDKListener::CustomEventID>(number), this->*ad.defaultPercent);
  Say(ad.chanceLine, chance);
  // A chance of 30 wins against a draw of 12.5 and loses against 45. An equal draw wins too, so
  // 100 is certain.
  if (chance >= draw) {
    Say(ad.shownLine);
    ShowAd(ad.shown);
  } else if (number == 0) {
    // Number 0 leads to an advert either way: a lost draw gives the first interstitial rather than
    // nothing.
    Say("AD0概率满足展示插屏1");
    ShowAd(VideoType::Insert1);
  }
}

void FerrowFullScreen::OnEnable() { FerrowAdmanager::Instance()->ShowAd(VideoType::FullScreen); }
DESCRIBED(FerrowFullScreen);

void FerrowInterstitialAd::OnEnable() {
  // Any `type` other than 1 means the second interstitial.
  FerrowAdmanager::Instance()->ShowAd(type == 1 ? VideoType::Insert1 : VideoType::Insert2);
}

void FerrowInterstitialAd::Describe(Type<FerrowInterstitialAd>& description) {
  description.Field("adType", &FerrowInterstitialAd::type);  // "type" in a file names the component
}
DESCRIBED(FerrowInterstitialAd);

void FerrowMessageFlowAd::OnEnable() {
  // Here 1 means the second message flow and any other value the first, the reverse of
  // FerrowInterstitialAd.
  FerrowAdmanager::Instance()->ShowAd(type == 1 ? VideoType::MessageFlow2 : VideoType::MessageFlow);
}

void FerrowMessageFlowAd::OnDisable() {
  // This test must match the one in OnEnable, or the wrong feed would be closed and the shown one
  // would stay. `type` is read afresh, so it mustn't change while the component is enabled.
  if (type == 1) {
    FerrowSDKListener::SetFeed2Show(0);
  } else {
    FerrowSDKListener::SetFeedShow(0);
  }
}

void FerrowMessageFlowAd::Describe(Type<FerrowMessageFlowAd>& description) {
  description.Field("adType", &FerrowMessageFlowAd::type);
}
DESCRIBED(FerrowMessageFlowAd);
