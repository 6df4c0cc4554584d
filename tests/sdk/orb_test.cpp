/*
 * Runs the Orb calls and the helpers around them through simulated launches and checks their
 * results, saved values and log lines. StartUp drives InitAsync to its end, and Relaunch followed
 * by StartUp acts as the next launch with the saves kept. Tests that depend on the date script the
 * clock with a UTC time and an offset, so that the local day can differ from the UTC day.
 */
#include "engine/assets/content.h"
#include "engine/host/device.h"
#include "engine/scene/scenes.h"
#include "engine/storage/saves.h"
#include "sdk/adverts/debug_canvas.h"
#include "sdk/debugging_features.h"
#include "sdk/host/ferrow_implementation.h"
#include "sdk/remote_config.h"
#include "sdk/sdk.h"
#include "support/game_test.h"

namespace {

using Cloudmere::DebuggingFeatures;
using engine::Saves;

constexpr int kHour = 3600;

int64_t At(int month, int day, int hour) { return engine::SecondsOf({2026, month, day, hour}); }

class OrbTest : public GameTestBase {
 protected:
  void StartUp() {
    const Task<> started = Orb::InitAsync();
    // ASSERT_TRUE leaves only StartUp when it fails, and it needs a function that returns void.
    ASSERT_TRUE(RunUntil([&] { return started.IsDone(); }, 0.1f));
  }

  std::vector<std::string> Ids() { return {Orb::UserId(), Orb::OpenId(), Orb::SessionKey()}; }
};

TEST_F(OrbTest, IdsAreMadeOnceAndStayOutOfTheLog) {
  StartUp();
  const std::vector<std::string> first = Ids();
  EXPECT_THAT(first, testing::Each(testing::MatchesRegex("[0-9a-f-]{36}")));
  EXPECT_TRUE(Orb::IsInitialized() && Orb::IsLoggedIn());
  EXPECT_EQ(Orb::AppId(), "greenhold");
  EXPECT_TRUE(Logged("[IAA.Tracking] track event: active"));

  Relaunch();
  StartUp();
  EXPECT_EQ(Ids(), first);
  Orb::SetOpenId(first[1]);
  Orb::SetSessionKey(first[2]);
  EXPECT_FALSE(Logged(first[1]) || Logged(first[2]));
}

TEST_F(OrbTest, DebugSwitchesActAtTheNextStartOnly) {
  StartUp();
  const std::string user = Orb::UserId();
  Saves::Player().Set("chapter", 4);
  // Both switches are only noted here. The next start replaces the user id but keeps the player's
  // progress, and the start after that finds the switches used up, so the new id stays and the
  // source is Unknown again.
  DebuggingFeatures::ClearData();
  DebuggingFeatures::DebugIaaTracking("keel-7");

  Relaunch();
  StartUp();
  EXPECT_NE(Orb::UserId(), user);
  EXPECT_EQ(Saves::Player().Get("chapter", 0), 4);
  EXPECT_EQ(Orb::KeelId() + " " + Orb::ClickId(), "keel-7 debugging-click-id");
  const std::string newUser = Orb::UserId();

  Relaunch();
  StartUp();
  EXPECT_EQ(Orb::UserId(), newUser);
  EXPECT_EQ(Orb::UserSource(), Orb::UserSourceEnum::Unknown);
}

TEST_F(OrbTest, ASecondInitDoesNotWaitAndHandlersRunOnce) {
  int runs = 0;
  Orb::OnInitialize([&] { ++runs; });
  const Task<> first = Orb::InitAsync();
  EXPECT_TRUE(Orb::InitAsync().IsDone());
  EXPECT_FALSE(first.IsDone());
  EXPECT_EQ(runs, 0);
  Frames(3);
  EXPECT_EQ(runs, 1);
  // Registered after the first start, this handler adds 10 once. A total of 12 would mean that the
  // first handler had run again.
  Orb::OnInitialize([&] { runs += 10; });
  StartUp();
  EXPECT_EQ(runs, 11);
}

TEST_F(OrbTest, LoginDaysCountLocalCalendarDays) {
  // The clock stands at 23:00 UTC on 1 March, which is 01:00 on 2 March locally. From 27 February
  // that makes 3 days, and the old value 5 is ignored because a newer one exists. An impossible
  // date or unreadable text starts again from today. The old value for 19 February, 16:00 UTC
  // counts as the 20th, which takes at least eight hours of offset, not the scripted two; from
  // there to 2 March is 10 days.
  const struct {
    std::string stored, old, firstDay;
    int days;
  } cases[] = {{"", "", "2026-03-02", 0},
               {"2026-03-01", "", "2026-03-01", 1},
               {"2026-02-27", "5", "2026-02-27", 3},
               {"2026-02-30", "", "2026-03-02", 0},
               {"", Concat(At(2, 19, 16)), "2026-02-20", 10},
               {"", "soon", "2026-03-02", 0}};
  for (const auto& row : cases) {
    Relaunch();
    Time::Script(At(3, 1, 23), 2 * kHour);
    Saves::Preferences().Set("Orb.FistLoginDay", row.stored);
    Saves::Preferences().Set("Analytics.FistLoginDay", row.old);
    StartUp();
    EXPECT_EQ(Orb::LoginDays(), row.days) << row.stored << row.old;
    EXPECT_EQ(Saves::Preferences().Get("Orb.FistLoginDay", ""), row.firstDay);
    // An old value that was consulted is removed, so that it can't be taken over a second time.
    if (row.stored.empty()) EXPECT_EQ(Saves::Preferences().Get("Analytics.FistLoginDay", ""), "");
  }
}

TEST_F(OrbTest, ComparesVersions) {
  // Parts compare as numbers, and a missing or unreadable part counts as 0: 1.x.3 is read as 1.0.3
  // and beats 1.0.2. A part too large for an int makes the whole comparison a tie.
  const std::tuple<const char*, const char*, int> cases[] = {
      {"3", "2.29.1", 1}, {"2.29", "2.29.1", -1}, {"1.2", "1.2.0", 0},        {"1.x.3", "1.0.2", 1},
      {"", "2.29.1", -1}, {"1.10", "1.9", 1},     {"1.99999999999", "1.5", 0}};
  for (const auto& [a, b, order] : cases) {
    EXPECT_EQ(Orb::CompareVersion(a, b), order) << a;
    EXPECT_EQ(Orb::CompareVersion(b, a), -order) << a;
  }
}

TEST_F(OrbTest, AHandlerIsKeptOnlyWhileItsValueIsUnknown) {
  std::string calls;
  Orb::OnGetOpenId([&] { calls += "early "; });
  StartUp();
  Orb::OnGetOpenId([&] { calls += "late "; });
  const int token = Orb::OnGetSessionKey([&] { calls += "session "; });
  Orb::SetOpenId("other");
  Orb::SetSessionKey("a");
  Orb::OffGetSessionKey(token);
  Orb::SetSessionKey("b");
  // The early handler runs at the start and again for "other", while the late one runs once, when
  // it is registered. The session handler waits for "a" and has been removed before "b".
  EXPECT_EQ(calls, "early late early session ");
}

TEST_F(OrbTest, LocalLoginNeedsBothReportsAndAnOpenId) {
  Cloudmere::Impl::Ferrow::Implementation host;
  // Each check comes before its key is set, so login is tried with no report and with one, and
  // after the loop with both but no open id.
  for (const char* key : {"Orb.IsActiveReported", "Orb.IsConversionReported"}) {
    EXPECT_FALSE(host.LoginLocally(false));
    Saves::Preferences().Set(key, 1);
  }
  EXPECT_FALSE(host.LoginLocally(false));
  Saves::Preferences().Set("Orb.OpenId", "somebody");
  EXPECT_FALSE(host.LoginLocally(true));
  EXPECT_TRUE(host.LoginLocally(false));
  EXPECT_EQ(host.State().OpenId, "somebody");
}

TEST_F(OrbTest, SharingSucceedsOnlyWithTheDebugCanvas) {
  Analytics::EnableDebugging();
  int shared = 0;
  Orb::Share("title", "", "", "结算", [&] { ++shared; });
  EXPECT_EQ(shared, 0);
  Spawn(R"({"name": "canvas", "components": [{"type": "DebugCanvas"}]})");
  Orb::Share("title", "", "", "结算", [&] { ++shared; });
  EXPECT_EQ(shared, 1);
  EXPECT_TRUE(Logged(R"([Analytics] LogEvent 分享成功 {"label":"结算"})"));
}

TEST_F(OrbTest, AMessageIsSubscribedWhenAnyOfItsIdsIs) {
  Orb::SubscribeMessage({"A", "B"});
  EXPECT_TRUE(Orb::IsMessageSubscribed({"C", "B"}).Result());
  EXPECT_FALSE(Orb::IsMessageSubscribed({"C"}).Result());
  EXPECT_FALSE(Orb::IsMessageSubscribed({}).Result());
}

// The loop never ends by itself, so a handle that no longer runs means the routine was stopped.
// The counter must outlive the routine, which writes through the pointer.
Routine CountFrames(int* frames) {
  for (;; ++*frames) co_await NextFrame();
}

TEST_F(OrbTest, TheRunnerOutlivesScenesAndIsRecreatedWhenDestroyed) {
  int frames = 0;
  const RoutineHandle first = RoutineRunner::StartRoutine(CountFrames(&frames));
  engine::SetContent("scenes/Empty.scene", "{}");
  OpenScene("Empty");
  Frames(2);
  EXPECT_TRUE(first.IsRunning());

  DestroyNow(engine::FindAnywhere("RoutineRunner"));
  EXPECT_FALSE(first.IsRunning());
  EXPECT_TRUE(RoutineRunner::StartRoutine(CountFrames(&frames)).IsRunning());
}

TEST_F(OrbTest, TheDesktopGiftCountsForItsLocalDay) {
  Saves::Preferences().Set("HasTodayGotGift", "2026-03-02");
  // With two hours added, 21:00 is still 1 March and 23:00 is already 2 March, the stored day. In
  // UTC both are 1 March.
  for (const int hour : {21, 23}) {
    Time::Script(At(3, 1, hour), 2 * kHour);
    MiniGameTool* tool = SceneObject::Create("tool")->Add<MiniGameTool>();
    MiniGameTool::Instance()->CheckDate();
    EXPECT_EQ(tool->HasTodayGotGift, hour == 23);
  }
}

TEST_F(OrbTest, TheHooksAnswerAtOnceAndEachCallbackCountsOnce) {
  std::string calls;
  SdkWrap::_isTriggerActive = 1;
  // Before Init a trigger point leaves the flag unset, even with the trigger active.
  SdkWrap::NotifyUiTriggerPoint();
  EXPECT_FALSE(*SdkWrap::IsInterstitialAdsTrigged);
  for (int i = 0; i < 2; ++i) SdkWrap::Init([&] { calls += "ready "; });
  SdkWrap::NotifyUiTriggerPoint();
  EXPECT_TRUE(*SdkWrap::IsInterstitialAdsTrigged);

  const auto advert = std::make_shared<SdkWrap::AdCbk>();
  advert->onFail = [&] { calls += "fail "; };
  advert->onClose = [&] { calls += "close "; };
  engine::Device::Info().networkReachable = false;
  SdkWrap::ShowRewardedVideo(advert, "");
  // The failed advert has already had its answer, so closing it afterwards adds no "close".
  advert->CallOnClose();
  EXPECT_EQ(calls, "ready ready fail ");
}

}  // namespace
