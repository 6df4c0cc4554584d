/*
 * Fills the demo's menu with panels, one for each area of the SDK, and runs the operations behind
 * their buttons. Each test asks the test manager for a panel when it starts, then adds rows whose
 * buttons call the SDK directly or start a routine. Results go to the log, a modal or an info row.
 * Callbacks that touch a component after a wait mostly hold a Ref and check it, as the component
 * may be gone by then. The leaderboard test stands apart: its controls are in the scene, and it
 * has to convert positions for the host.
 */
#include "demo/sdk/test_panels.h"

#include "demo/sdk/modals.h"
#include "demo/sdk/test_manager.h"
#include "engine/assets/assets.h"
#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/storage/saves.h"
#include "sdk/adverts/debug_canvas.h"
#include "sdk/adverts/tracking.h"
#include "sdk/remote_config.h"
#include "sdk/sdk.h"
#include "sdk/web/cloud_storage.h"

namespace Cloudmere::Demo {
namespace {

using Cloud = CloudStorage::CloudStorage;
using engine::Screen;
using Adverts = IAA::IAA;
using VideoType = FerrowAdmanager::VideoType;

constexpr char kSamplePicture[] = "Assets/Plugins/Cloudmere/Demo/Misc/Textures/sample-picture.jpg";
constexpr char kCloudKey[] = "Test";
constexpr float kSpacerHeight = 50;
constexpr int kBurstOfEvents = 20;
constexpr int kLogLevels = 3;

// Needs the manager's instance, so a test must not create its panel before the manager has woken.
Panel* NewPanel(const std::string& title) { return (*TestManager::Instance)->CreateTest(title); }
void AddTestRow(Panel* panel, const std::string& title, Action onClick) {
  panel->AddControlRow(title)->AddButton("Test", std::move(onClick));
}

// Keeps its own copy of the line. The text is fixed when Logging is called, not when the action
// runs.
Action Logging(std::string line) {
  return [line] { DevLog::Log(line); };
}
// Looks up the advert manager at each press, not when the panel is built.
Action Showing(VideoType kind) {
  return [kind] { FerrowAdmanager::Instance()->ShowAd(kind); };
}

// Breaks the address after each '?' and '&', which stay at the end of their lines. "a?b=1&c=2"
// becomes the three lines "a?", "b=1&" and "c=2". An address with neither stays on one line.
std::string BaseUrlInLines() {
  std::string lines;
  for (const char letter : Analytics::BaseUrl()) {
    lines += letter;
    if (letter == '?' || letter == '&') lines += '\n';
  }
  return lines;
}

}  // namespace

void AddressableAssetTest::CreateTest() {
  AddTestRow(NewPanel("Addressable Assets Test"), "Load Sprite", [this] { StartRoutine(LoadSprite()); });
}

Routine AddressableAssetTest::LoadSprite() {
  (*LoadingModal::Instance)->Show();
  const auto sprite = engine::AssetAs<engine::Sprite>(co_await engine::LoadAsset(kSamplePicture));
  // A failed load gives no sprite and shows no picture, but the loading modal is still hidden
  // below.
  if (sprite) (*ImageModal::Instance)->Show(sprite);
  (*LoadingModal::Instance)->Hide();
}

void AnalyticsTest::CreateTest() {
  Panel* panel = NewPanel("Analytics Test");
  logLevelInfo = panel->AddInfoRow("Log Level", Concat(logLevel));
  ControlRow* levels = panel->AddControlRow("Set Log Level");
  for (int level = 0; level < kLogLevels; level++)
    levels->AddButton(Concat("Level ", level), [this, level] {
      // Changes the number shown and nothing else: the events logged from this panel are sent with
      // level 0 whatever is chosen. The level is captured by value, so each button keeps its own.
      logLevel = level;
      logLevelInfo->SetContent(Concat(level));
    });
  // The buttons capture the pointer, not the text. That works because the names are string
  // literals, which last as long as the program.
  for (const char* name : LogEvents)
    panel->AddControlRow(name)->AddButton("Log Event", [name] { Analytics::LogEvent(name, 0); });
  // The label spells out the value of kBurstOfEvents, so change the two together.
  AddTestRow(panel, "Add 20 Events", [] {
    for (int i = 0; i < kBurstOfEvents; i++) Analytics::LogEvent("TestEvent", 0);
  });
  panel->AddSpacer(kSpacerHeight);
  baseUrl = panel->AddInfoRow("BaseUrl", BaseUrlInLines());
  baseUrl->contentText->SetAlign(engine::Text::Align::Left);
  // The address may change after the panel is gone, so the handler holds a Ref to the row and
  // checks it. It captures the row itself and doesn't need this component.
  Analytics::onBaseUrlChange().Add([row = baseUrl] {
    if (row) row->SetContent(BaseUrlInLines());
  });
  Analytics::EnableDebugging();
}

void CloudStorageTest::CreateTest() {
  Panel* panel = NewPanel("Cloud Storage Test");
  AddTestRow(panel, "Save", [this] { Save(); });
  AddTestRow(panel, "Load", [this] { Load(); });
}

void CloudStorageTest::Save() {
  // Counts before saving, so the first save stores 1. The success line is also built now and shows
  // the count sent with this press, even if another press raises it before the answer. A failed
  // save doesn't take the count back.
  ++data.count;
  Cloud::Save(kCloudKey, data,
              Logging("[CloudStorageTest] Save test succeeded: " + JsonExtension::Serialize(data)),
              Logging("Fail"));
}

void CloudStorageTest::Load() {
  const auto onLoaded = [self = Ref<CloudStorageTest>(this)](const SaveData& loaded) {
    // The next save goes on from the loaded count: after loading 5, it stores 6. If the component
    // is gone, the result is still logged.
    if (self) self->data = loaded;
    DevLog::Log("[CloudStorageTest] Load test succeeded: ", JsonExtension::Serialize(loaded));
  };
  Cloud::Load<SaveData>(kCloudKey, onLoaded, Logging("Fail"));
}

void CloudStorageTest::SaveData::Describe(Type<SaveData>& type) { type.Fields<&SaveData::count>(); }

// The game isn't connected to this analytics service, so the buttons do nothing.
void GravityEngineTest::CreateTest() {
  Panel* panel = NewPanel("GravityEngine Test");
  // An empty action is skipped by the button, so pressing it has no effect.
  AddTestRow(panel, "Track RV Show", {});
  AddTestRow(panel, "Track Order", {});
}

void IaaTest::CreateTest() {
  Panel* panel = NewPanel("IAA Test");
  panel->AddControlRow("Rewarded Video Ad")->AddButton("Show", [this] {
    StartRoutine(ShowRewardedVideoAd());
  });
  panel->AddControlRow("Interstitial Ad")
      ->AddButton("ShowAd1", Showing(VideoType::Insert1))
      ->AddButton("ShowAd2", Showing(VideoType::Insert2));
  panel->AddControlRow("Banner Ad")
      ->AddButton("Show", [] { Adverts::ShowBannerAd(BannerAdSize::MaxSizeBanner); })
      ->AddButton("Hide", Adverts::HideBannerAd);
  panel->AddControlRow("Message Flow")
      ->AddButton("Show", Showing(VideoType::MessageFlow))
      ->AddButton("Hide", [] { FerrowAdmanager::Instance()->CloseMessageFlow(); });
  // Takes a copy of each Ref, which the two buttons then capture. They don't depend on the
  // customAds list staying as it is.
  for (const Ref<DebugCanvas::CustomAdPlaceholder> place : customAds) {
    const CustomAdIdConfig* config = place->GetConfig();
    // A placeholder without a configuration has no label to show, so it gets no row.
    if (!config) continue;
    panel->AddControlRow("Custom Ad - " + config->label)
        ->AddButton("Show", [place] { place->Show(); })
        ->AddButton("Hide", [place] { place->Hide(); });
  }
  panel->AddControlRow("Debugging")
      ->AddButton("Enable", Adverts::EnableDebugging)
      ->AddButton("Disable", Adverts::DisableDebugging);
}

// The first matching period wins, so the order of the table matters. Press 12 is divisible by 3
// and 4 and gives "video-revive", 20 gives "video-energy", 35 gives "video-role", and 1, 2 and 11
// give an empty label. Count presses from 1, since 0 would match the first entry. The views refer
// to string literals and stay valid after the local table is gone.
std::string_view IaaTest::UnitLabel(int press) {
  constexpr std::pair<int, std::string_view> kEvery[] = {
      {3, "video-revive"}, {4, "video-energy"}, {5, "video-role"}, {7, "video-aaaa"}};
  for (const auto& [period, label] : kEvery) {
    if (press % period == 0) return label;
  }
  return "";
}

Routine IaaTest::ShowRewardedVideoAd() {
  // Counts before choosing the label, so the first press is 1. The counter is static, so all
  // instances of this test share it.
  ++*showRewardedVideoAdTimes;
  // The label is worked out before the wait, so a further press during the advert doesn't change
  // this request.
  const bool isEnded = co_await Adverts::RewardedVideo("", UnitLabel(*showRewardedVideoAdTimes));
  (*Modal::Instance)
      ->Show("Rewarded Video Ad Closed",
             Concat("Rewarded video ad closed, did it finish playing? ", isEnded ? "Yes!" : "No"), "OK");
}

void IaaTest::ShowInterstitialAd() {
  Adverts::ShowInterstitialAd(
      [] { (*Modal::Instance)->Show("Interstitial Ad Closed", "Interstitial Ad Closed", "OK"); });
}

void IaaTest::Describe(Type<IaaTest>& type) { type.Fields<&IaaTest::customAds>(); }

void IaaTrackingTest::CreateTest() {
  Panel* panel = NewPanel("IAA Tracking Test");
  AddTestRow(panel, "Track Active", Tracking::TrackActive);
  AddTestRow(panel, "TrackKeyBehaviour", Tracking::TrackKeyBehaviour);
  // Reads the stored values once, while the panel is being built. Values stored later don't
  // appear, and a missing one shows as empty. "Aid", for example, is read from "IAA.Tracking.Aid".
  for (const char* name : {"TraceId", "Aid", "Channel"})
    panel->AddInfoRow(name, engine::Saves::Preferences().Get(Concat("IAA.Tracking.", name), ""));
}

void MiscTest::CreateTest() {
  Panel* panel = NewPanel("Misc Test");
  AddTestRow(panel, "Share", [] {
    Orb::Share("", "", "", "", "", "test", Logging("Share succeeded."), Logging("Share failed."));
  });
  AddTestRow(panel, "Add Favorite", [this] { StartRoutine(TestAddFavorite()); });
  AddTestRow(panel, "Add Desktop", [this] { StartRoutine(TestAddDesktop()); });
  AddTestRow(panel, "Sidebar", Orb::NavigateToSideBar);
  AddTestRow(panel, "Follow", [] {
    Orb::FollowOfficialAccount(Logging("[MiscTest] Follow official account succeeded."),
                               Logging("[MiscTest] Follow official account failed."));
  });
  panel->AddControlRow("Game Club Button")
      ->AddButton("Show", [] { Orb::ShowGameClubButton(100, 100, 100, 100); })
      ->AddButton("Hide", Orb::HideGameClubButton);
  panel->AddControlRow("Toast")->AddButton("Show", [] { Orb::ShowToast("Test message toast."); });
}

// Asks first and adds only if the answer is no. The early return keeps the "already added" line
// for the other case. TestAddDesktop follows the same pattern.
Routine MiscTest::TestAddFavorite() {
  if (!co_await Orb::HasAddedToFavorite()) co_return Orb::AddToFavorite();
  DevLog::Log("[MiscTest] TestAddFavorite: Already added to Favorite, doing nothing.");
}

Routine MiscTest::TestAddDesktop() {
  if (!co_await Orb::HasAddedToDesktop()) co_return Orb::AddToDesktop();
  DevLog::Log("[MiscTest] TestAddDesktop: Already added to Desktop, doing nothing.");
}

// Some hosts ask the player for the subscription between press and release. Ours don't, so nothing happens.
void SubscribeMessageTest::CreateTest() {
  Panel* panel = NewPanel("Subscribe Message Test");
  // The click is the empty action here. The other two do nothing either, but they are real
  // functions that the button calls on pointer down and cancel.
  panel->AddControlRow("Subscribe")->AddButton("Test", {}, [] {}, [] {});
  AddTestRow(panel, "IsSubscribed", [this] { StartRoutine(TestIsSubscribed()); });
}

Routine SubscribeMessageTest::TestIsSubscribed() {
  const bool isSubscribed = co_await Orb::IsMessageSubscribed({"test"});
  DevLog::Log("[SubscribeMessageTest] TestIsSubscribed: ", isSubscribed);
}

// Replaces the base class's immediate creation, because the panel reads the SDK's values once and
// doesn't refresh them. If the SDK becomes ready after the other tests have started, this panel's
// menu item comes after theirs.
void SystemInfoTest::OnStart() {
  Orb::OnInitialize([self = Ref<SystemInfoTest>(this)] {
    if (self) self->CreateTest();
  });
}

void SystemInfoTest::CreateTest() {
  DevLog::Log("[SystemInfoTest] CreateTest");
  Panel* panel = NewPanel("System Info");
  // The size at the time of creation. Resizing the screen later doesn't update the row.
  panel->AddInfoRow("Greenhold Screen Size", Concat(Screen::Width(), " * ", Screen::Height()));
  panel->AddSpacer(kSpacerHeight);
  panel->AddInfoRow("AppId", Orb::AppId());
  panel->AddInfoRow("AppVersion", Orb::AppVersion());
  panel->AddInfoRow("OpenId", Orb::OpenId());
  panel->AddInfoRow("UnionId", Orb::UnionId());
  panel->AddInfoRow("Host Platform", EnumName(Orb::Host()));
  panel->AddInfoRow("Env", EnumName(Orb::Env()));
}

void RankingTest::SetScore() { Orb::SetLeaderboardScore(Random::Range(1, 1000), "leaderboard"); }

void RankingTest::ShowRanking() {
  const auto show = [self = Ref<RankingTest>(this)] {
    if (self) self->Show();
  };
  // Passes the same callback twice, so the leaderboard is shown whichever of the two is called.
  Orb::RequirePrivacyAuthorize(show, show);
}

void RankingTest::Show() {
  // Converts canvas units to screen pixels. On a screen 1080 wide with a reference width of 720
  // the scale is 1.5, so an image of 400 by 600 is passed on as 600 by 900. The width's ratio is
  // used for the height as well, which assumes a canvas scaled by its width.
  const float scale = Screen::Width() / NeedInParents<engine::Canvas>()->Scaler().reference.x;
  // Without a screen position it falls back to (0, 0), which is passed to the host as y = the full
  // screen height.
  const Vec2 place = engine::LocalToScreen(RankBody->Object()).value_or(Vec2(0));
  const Vec2 size = RankBody->Need<engine::Rectangle>()->Size() * scale;
  const std::shared_ptr<engine::Sprite>& sprite = RankBody->GetSprite();
  // Flips the y axis, as the host is given the distance from the opposite edge: at a height of
  // 1920, a y of 1500 becomes 420. The texture is passed as a plain pointer, null if the image has
  // no sprite, and still belongs to the sprite.
  Orb::ShowLeaderboard(sprite ? sprite->texture.get() : nullptr, ToInt(place.x),
                       ToInt(Screen::Height() - place.y), ToInt(size.x), ToInt(size.y));
  RankBody->Object()->SetActive(true);
}

void RankingTest::HideRanking() { Orb::HideLeaderboard(); }

void RankingTest::Describe(Type<RankingTest>& type) {
  type.Fields<&RankingTest::panel, &RankingTest::RankBody>();
  type.Calls<&RankingTest::SetScore, &RankingTest::ShowRanking, &RankingTest::HideRanking>();
}

}  // namespace Cloudmere::Demo

DESCRIBED(Cloudmere::Demo::AddressableAssetTest);
DESCRIBED(Cloudmere::Demo::AnalyticsTest);
DESCRIBED(Cloudmere::Demo::CloudStorageTest);
DESCRIBED(Cloudmere::Demo::GravityEngineTest);
DESCRIBED(Cloudmere::Demo::IaaTest);
DESCRIBED(Cloudmere::Demo::IaaTrackingTest);
DESCRIBED(Cloudmere::Demo::MiscTest);
DESCRIBED(Cloudmere::Demo::SubscribeMessageTest);
DESCRIBED(Cloudmere::Demo::SystemInfoTest);
DESCRIBED(Cloudmere::Demo::RankingTest);
