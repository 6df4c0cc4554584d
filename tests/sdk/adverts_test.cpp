/*
 * Exercises advert requests against three hosts: the desktop panel steered by Adverts().outcome,
 * no application at all, and one that answers inside the call. Where the host is silent, the tests
 * play its part and post texts such as Reward-onAdReward to FerrowSDKListener, which settle a
 * waiting Task or call the registered callback. Posted text is handled in a frame, so frames must
 * run between posting and checking. The fixture gathers what the host was asked in calls, and what
 * the callbacks heard in answers. The later tests cover placements, views, custom adverts and
 * fakes that never reach the host.
 */
#include "engine/assets/content.h"
#include "engine/input/input.h"
#include "sdk/adverts/debug_canvas.h"
#include "sdk/adverts/ferrow_sdk_listener.h"
#include "sdk/remote_config.h"
#include "sdk/sdk.h"
#include "support/game_test.h"

namespace {

using engine::AdvertOutcome;
using engine::Host;
using VideoPoint = FerrowAdmanager::VideoPoint;

// A host application that answers each request for an advert before Call returns.
struct HastyHost : engine::HostApplication {
  explicit HastyHost(std::vector<std::string>* record) : calls(record) {}
  void Call(std::string_view method, std::optional<int> argument) override {
    // An argument follows the method after a space, as in "SetFeedShow 1"; without one the bare
    // method name is recorded.
    calls->push_back(Concat(method, argument ? Concat(" ", *argument) : ""));
    if (method == "ShowRewardVideoAd") Host::Post("FerrowSDKListener", "OnVideoEvent", "Reward-onAdShow");
  }

  // A plain pointer into the fixture, so the record must outlive the last call that the host
  // receives.
  std::vector<std::string>* calls;
};

class AdvertsTest : public GameTestBase {
 protected:
  void UseHastyHost() { Host::SetApplication(std::make_unique<HastyHost>(&calls)); }

  void Send(const std::string& text, const std::string& method = "OnVideoEvent") {
    Host::Post("FerrowSDKListener", method, text);
    // Posting only queues the text; the listener gets it when a frame runs.
    Frames();
  }

  IAA::OnClose Record() {
    // Each call appends a letter, so the string shows how many answers came and in which order.
    // The callback holds this and must not be called after the fixture is gone.
    return [this](bool earned) { answers += earned ? "T" : "F"; };
  }
  IAA::OnNumber RecordCount() {
    // Counts are joined without a separator: 1, 2 and 1 read 121, which is clear only while they
    // have one digit.
    return [this](int count) { answers += Concat(count); };
  }

  // The object's name is "any", yet messages for "FerrowSDKListener" must reach it, so delivery
  // may not depend on the name given here.
  Ref<SceneObject> listener = Spawn(R"({"name": "any", "components": [{"type": "FerrowSDKListener"}]})");
  std::vector<std::string> calls;
  std::string answers;
};

TEST_F(AdvertsTest, ARewardedVideoGivesOneAnswerAndADoubleTapPaysOnce) {
  // The last row repeats the first, so a failed or cancelled advert that left something behind
  // would show up there.
  const std::tuple<AdvertOutcome, bool, float> cases[] = {{AdvertOutcome::Earned, true, 2},
                                                          {AdvertOutcome::Failed, false, 0},
                                                          {AdvertOutcome::Cancelled, false, 2},
                                                          {AdvertOutcome::Earned, true, 2}};
  // Game time stands still, so an advert that counted it would never end. The seconds below are
  // therefore measured in real time.
  Time::SetScale(0);
  for (const auto& [outcome, earned, seconds] : cases) {
    Adverts().outcome = outcome;
    const float began = Time::Real();
    const Task<bool> answer = IAA::RewardedVideo("商城");
    // The first request is still open, so this one is refused at once with false and must leave
    // the first one's answer alone.
    EXPECT_FALSE(IAA::RewardedVideo("商城").Result());
    ASSERT_TRUE(RunUntil([&] { return answer.IsDone(); }));
    EXPECT_EQ(answer.Result(), earned);
    EXPECT_NEAR(Time::Real() - began, seconds, 0.1f);
    Frames();
  }
}

TEST_F(AdvertsTest, ASilentHostGivesTheGameBackAndItsVideosStillEarn) {
  // A covered game gets no touches, so a press that leaves Touches empty means that an advert
  // holds the screen. The release makes the next probe start afresh.
  const auto isCovered = [this] {
    Press({10, 10});
    const bool covered = engine::Input::Touches().empty();
    Release();
    return covered;
  };
  Host::SetApplication(nullptr);
  const Task<bool> early = IAA::RewardedVideo("early");
  RunFor(9.8f);
  EXPECT_TRUE(isCovered());
  // 9.8 + 0.3 = 10.1 seconds without a word from the host: the cover has gone by now, but the
  // request stays open for a late event.
  RunFor(0.3f);
  EXPECT_FALSE(isCovered() || early.IsDone());

  // Two requests are open from here on. The reward settles the newer one, and early needs a
  // further video.
  const Task<bool> late = IAA::RewardedVideo("late");
  for (const char* event : {"onAdShow", "onAdReward"}) Send(Concat("Reward-", event));
  EXPECT_TRUE(late.IsDone() && late.Result())
      << "the video that the player is waiting for must be answered first";
  // Once onAdShow has come, the limit of about ten seconds no longer applies: 100 frames of one
  // second each leave the cover up.
  Frames(100, 1);
  EXPECT_TRUE(isCovered()) << "a video may take this long";
  Send("Reward-onAdDismissed");
  Frames(2);
  EXPECT_FALSE(isCovered() || early.IsDone());

  for (const char* event : {"onAdShow", "onAdReward", "onAdDismissed"}) Send(Concat("Reward-", event));
  EXPECT_TRUE(early.IsDone() && early.Result());

  const Task<bool> failed = IAA::RewardedVideo("failed");
  RunFor(10.1f);
  const Task<bool> watched = IAA::RewardedVideo("watched");
  // With two requests open a failure settles the older one, whereas the reward above went to the
  // newer.
  Send("Reward-onAdFailed");
  EXPECT_TRUE(failed.IsDone());
  EXPECT_FALSE(failed.Result());
  EXPECT_FALSE(watched.IsDone()) << "only the video asked for first has failed";
  for (const char* event : {"onAdShow", "onAdReward", "onAdDismissed"}) Send(Concat("Reward-", event));
  EXPECT_TRUE(watched.IsDone() && watched.Result());

  const Task<bool> overdue = IAA::RewardedVideo("overdue");
  Frames(9, 1);
  // Posted without running a frame, so that onAdShow is handled in the very frame that brings the
  // wait to ten seconds. Send would deliver it earlier and miss this case.
  Host::Post("FerrowSDKListener", "OnVideoEvent", "Reward-onAdShow");
  Frames(1, 1);
  Frames();
  EXPECT_TRUE(isCovered()) << "a video that begins late must still cover the game";
  EXPECT_EQ(Time::FrameSeconds(), 0);
}

TEST_F(AdvertsTest, TheDesktopsPanelTakesAllTouchesAndTheGamesTimeWhileItShows) {
  IAA::RewardedVideo("商城");
  Frames();
  Press({10, 10});
  EXPECT_TRUE(engine::Input::Touches().empty());
  EXPECT_EQ(Time::FrameSeconds(), 0);
  Release();
  RunFor(2.1f);
  Press({10, 10});
  EXPECT_FALSE(engine::Input::Touches().empty());
  EXPECT_GT(Time::FrameSeconds(), 0);
}

TEST_F(AdvertsTest, WithoutAListenerNobodyIsLeftWaiting) {
  // The listener is the way back for an answer, so without it the request must end at once with
  // false.
  DestroyNow(listener);
  EXPECT_FALSE(IAA::RewardedVideo("商城").Result());
  EXPECT_THAT(TakeErrors(), ElementsAre("Can not found:FerrowSDKListener"));
}

TEST_F(AdvertsTest, AnAnswerInsideTheCallReachesTheNewCallback) {
  UseHastyHost();
  // Plays a callback left over from an earlier request. ShowRewardedVideoAd must replace it, or
  // the event posted during the call would end up here.
  FerrowSDKListener::RewardOnAdRewardAction = [](bool) { ADD_FAILURE() << "the old callback was called"; };
  IAA::ShowRewardedVideoAd(Record(), "商城");
  EXPECT_EQ(answers, "");
  Frames();
  // onAdShow already calls the callback, with false, so a first false doesn't mean that the video
  // is over.
  EXPECT_EQ(answers, "F");
}

TEST_F(AdvertsTest, TheCallbackHearsEveryRewardedEvent) {
  // In the first row the dismissal drops the callback, so the reward after it isn't heard. In the
  // second a failure keeps it, and "1-5-more" is accepted: numbers may replace names, and a third
  // part does no harm. The third row's events for other adverts are ignored, and the malformed
  // ones in the fourth call nothing.
  const std::pair<std::vector<std::string>, const char*> cases[] = {
      {{"Reward-onAdShow", "Reward-onAdReward", "Reward-onAdDismissed", "Reward-onAdReward"}, "FTF"},
      {{"Reward-onAdFailed", "1-5-more"}, "FFT"},
      {{"Insert1-onAdDismissed", "Banner-onAdReward", "Reward-onAdReward"}, "T"},
      {{"Reward", "reward-onAdReward", "Reward-"}, ""}};
  Host::SetApplication(nullptr);
  for (const auto& [events, expected] : cases) {
    answers.clear();
    IAA::ShowRewardedVideoAd(Record(), "商城");
    for (const std::string& event : events) Send(event);
    EXPECT_EQ(answers, expected) << events.front();
  }
  // One error for each event of the last row: no dash, a kind in the wrong case, and an empty
  // event name. The unreadable part stands in front of the message, so the third has nothing
  // there.
  EXPECT_THAT(TakeErrors(),
              ElementsAre("Data Error", "rewardCannot convert to enum", "Cannot convert to enum"));
}

TEST_F(AdvertsTest, AnAdvertRequestedAtTheDismissalKeepsItsCallback) {
  Host::SetApplication(nullptr);
  // The next advert is requested while the dismissal is still being handled. If the listener
  // dropped its callback only after calling it, Record would be lost and the reward below would go
  // unheard.
  IAA::ShowRewardedVideoAd([this](bool) { IAA::ShowRewardedVideoAd(Record(), "second"); }, "first");
  Send("Reward-onAdDismissed");
  Send("Reward-onAdReward");
  EXPECT_EQ(answers, "T");
}

TEST_F(AdvertsTest, ACountedRequestCountsAndNeverCallsAnEarlierCaller) {
  Adverts().outcome = AdvertOutcome::Failed;
  IAA::ShowRewardedVideoAd(Record(), "earlier");
  Frames(3);
  for (const auto outcome : {AdvertOutcome::Earned, AdvertOutcome::Cancelled, AdvertOutcome::Earned}) {
    Adverts().outcome = outcome;
    IAA::ShowRewardedVideoAdWithCount(RecordCount(), "商城");
    RunFor(2.2f);
  }
  IAA::ClearRewardedVideoCount("商城");
  IAA::ShowRewardedVideoAdWithCount(RecordCount(), "商城");
  RunFor(2.2f);
  // The failed advert gives FF. Then the earned one counts 1, the cancelled one reports nothing,
  // the next counts 2, and after the clearing the count restarts at 1. More letters would mean
  // that the earlier callback was called again.
  EXPECT_EQ(answers, "FF121");
}

TEST_F(AdvertsTest, FakeAdvertsAreClosedByHand) {
  using Cloudmere::DebugCanvas::RewardedVideoAdDebugDisplay;
  engine::SetContent("fake.prefab",
                     R"({"name": "fake", "components": [{"type": "RewardedVideoAdDebugDisplay"}]})");
  const SceneObject* canvas = Spawn(R"({"name": "canvas", "nodes": [{"name": "layer"}], "components": [
      {"type": "DebugCanvas", "rewardedVideoAdLayer": "layer", "rewardedVideoAdTemplate": "fake.prefab"}]})");
  // This host records whatever reaches it, so the empty calls at the end show that the fakes kept
  // every request to themselves.
  UseHastyHost();
  Analytics::EnableDebugging();
  IAA::EnableDebugging();
  // Debugging is on but Init hasn't run, so the request is answered with false at once and isn't
  // passed to the host either.
  EXPECT_FALSE(IAA::RewardedVideo("before the fakes are made").Result());
  IAA::Init();
  auto* display = canvas->GetInChildren<RewardedVideoAdDebugDisplay>(true);

  IAA::ShowRewardedVideoAd(Record(), "甲");
  display->Cancel();
  // The advert is closed already, so a second Cancel must add no answer.
  display->Cancel();
  for (const bool finishes : {true, false, true}) {
    IAA::ShowRewardedVideoAdWithCount(RecordCount(), "乙");
    if (finishes) {
      display->Complete();
    } else {
      display->Cancel();
    }
  }
  const Task<bool> answer = IAA::RewardedVideo("丙");
  display->Complete();

  // F is the cancelled first advert. The counted ones give 1, 1 and 2, because cancelling a fake
  // reports the unchanged count.
  EXPECT_EQ(answers, "F112");
  EXPECT_TRUE(answer.Result());
  EXPECT_TRUE(Logged(R"(激励视频展示 {"label":"甲"})") && Logged(R"(激励视频完播 {"label":"乙"})"));
  EXPECT_FALSE(Logged(R"(激励视频完播 {"label":"甲"})"));
  EXPECT_THAT(calls, IsEmpty());
}

TEST_F(AdvertsTest, PlacementsShowByChanceWhichTheHostCanTune) {
  const auto event = [](bool on, const char* value) {
    return Concat(R"({"eventId": "AD_3", "eventSwitch": )", on ? "true" : "false", R"(, "eventValue": ")",
                  value, "\"}");
  };
  // Draws such as 0.29 and 0.31 lie on either side of a default chance. An event that is switched
  // off, or whose value is no number, leaves the default in place. Of two events with the same id
  // the later wins, so 0 beats 100.
  const struct {
    VideoPoint point;
    std::string events;
    float draw;
    std::vector<std::string> shown;
  } cases[] = {{VideoPoint::levelPass, "", 0.19f, {"ShowFullVideoAd"}},
               {VideoPoint::levelPass, "", 0.21f, {"ShowInterstitialAd1"}},
               {VideoPoint::ticket, "", 0.29f, {"ShowInterstitialAd2", "SetFeedShow 1"}},
               {VideoPoint::ticket, event(true, "100"), 1, {"SetFeedShow 1"}},
               {VideoPoint::chestProgress, event(false, "100"), 0.31f, {}},
               {VideoPoint::chestProgress, event(true, "often"), 0.29f, {"SetFeedShow 1"}},
               {VideoPoint::chestProgress, event(true, "100") + "," + event(true, "0"), 0, {}},
               {VideoPoint::chestProgress, "broken", 0.29f, {"SetFeedShow 1"}}};
  UseHastyHost();
  for (const auto& row : cases) {
    calls.clear();
    // The data replaces that of the row before. The last row follows a chance of 0 and still shows
    // its advert at 0.29, so unreadable data brings the default back.
    Send(Concat(R"({"customEvents": [)", row.events, "]}"), "OnRequestCustomDataSucceed");
    // ticket decides on two adverts, so the scripted draw has to be there twice.
    for (int draws = row.point == VideoPoint::ticket ? 2 : 1; draws > 0; --draws) Random::Script({row.draw});
    FerrowAdmanager::Instance()->TryShowAD(row.point);
    EXPECT_EQ(calls, row.shown) << row.events << " " << row.draw;
  }
  EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(AdvertsTest, ViewsShowTheirAdvertsWhileTheyAreShown) {
  UseHastyHost();
  // Destroying the view right after spawning it runs both ends of its life: the final
  // "SetFeed2Show 0" comes from the destruction.
  DestroyNow(Spawn(R"({"name": "view", "components": [
      {"type": "FerrowFullScreen"}, {"type": "FerrowInterstitialAd", "adType": 2}, {"type": "FerrowMessageFlowAd"}]})"));
  EXPECT_THAT(calls,
              ElementsAre("ShowFullVideoAd", "ShowInterstitialAd2", "SetFeed2Show 1", "SetFeed2Show 0"));
}

TEST_F(AdvertsTest, ACustomAdvertNeedsItsEntryAndIsMadeOnce) {
  RemoteConfig::Instance()->adIdConfig.customAdIds.push_back({.label = "side"});
  // The check below compares the whole log, so lines written during the set-up must go.
  logLines.clear();
  IAA::ShowCustomAd("unknown", {1, 2});
  IAA::ShowCustomAd("side", {1, 2});
  // The advert exists by now, so it is only shown again and (3, 4) appears in no creation line.
  // The unknown label leaves no line at all.
  IAA::ShowCustomAd("side", {3, 4});
  IAA::HideAllCustomAds();
  EXPECT_THAT(logLines, ElementsAre("No custom ad with label 'side', create one.",
                                    "[Orb.IAA] Create custom ad: side (1, 2)", "[Debugging.CustomAd] Show",
                                    "[Debugging.CustomAd] Show", "[Debugging.CustomAd] Hide"));
}

}  // namespace
