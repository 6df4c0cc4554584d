// The SDK's overlay, its fake adverts and the sidebar guide.
#include "engine/assets/template.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/scene/scenes.h"
#include "sdk/adverts/fake_adverts.h"
#include "sdk/debugging_ui.h"
#include "sdk/host/sidebar_guide.h"
#include "sdk/remote_config.h"
#include "sdk/sdk.h"
#include "support/game_test.h"

namespace {

namespace Fake = Cloudmere::IAA::Impl::Debugging;
using namespace Cloudmere::DebugCanvas;

class SdkToolsTest : public GameTestBase {
 protected:
  void StartUp() {
    Orb::InitAsync();
    Frames(3);
  }

  // The display's left, top, right and bottom, in pixels from the top left.
  static std::string PixelsOf(const Component* display) {
    // Screen heights count from the bottom, so the corner {0, 1} is the top left, and 1920 - y
    // turns a height into a distance from the top. The display must map to the screen, because the
    // results are dereferenced unchecked.
    const engine::Rect rect = display->Need<engine::Rectangle>()->Local();
    const Vec2 from = *engine::LocalToScreen(display->Object(), rect.At({0, 1}));
    const Vec2 to = *engine::LocalToScreen(display->Object(), rect.At({1, 0}));
    return Concat(RoundToInt(from.x), " ", RoundToInt(1920 - from.y), " ", RoundToInt(to.x), " ",
                  RoundToInt(1920 - to.y));
  }
};

TEST_F(SdkToolsTest, TheOverlaySetsTheSwitches) {
  StartUp();
  EXPECT_FALSE(engine::FindAnywhere("DebuggingUI")) << "the shipped game must have no overlay";
  const std::string user = Orb::UserId();
  Relaunch();
  if (PicturesAreKept()) OpenScene("Look_Room");
  // Must be set before StartUp, since the overlay is made during the start.
  RemoteConfig::Instance()->disableDebuggingFeatures = false;
  StartUp();
  const Ref<Cloudmere::DebuggingUI> overlay =
      engine::FindAnywhere("DebuggingUI")->Need<Cloudmere::DebuggingUI>();
  // The panel is still folded away, so its buttons can't be tapped until toggle has opened it.
  EXPECT_FALSE(TapOn("ClearData"));
  ASSERT_TRUE(TapOn("toggle"));
  RunFor(0.3f);

  ASSERT_TRUE(TapOn("keelId/field"));
  engine::Input::FeedText("渠道-7");
  // Three taps end on On, so the request further down is made with the fakes switched on.
  for (const char* state : {"On", "Off", "On"}) {
    ASSERT_TRUE(TapOn("FakeAd"));
    EXPECT_EQ(overlay->fakeAdState->GetText(), state);
  }
  ASSERT_TRUE(TapOn("DebugIaaTracking") && TapOn("ClearData"));
  EXPECT_TRUE(Logged("[Orb] ShowKeyboard.") && Logged("[Orb] HideKeyboard."));
  KeepPicture("overlay");

  ASSERT_TRUE(TapOn("toggle"));
  const Task<bool> unanswerable = IAA::RewardedVideo("test");
  EXPECT_TRUE(unanswerable.IsDone() && !unanswerable.Result()) << "fakes are only made at the start";

  Relaunch();
  StartUp();
  // The typed id outlives ClearData, which was tapped after it was entered, while the user id is
  // replaced.
  EXPECT_EQ(Orb::KeelId(), "渠道-7");
  EXPECT_NE(Orb::UserId(), user);
}

TEST_F(SdkToolsTest, FakeAdvertsAppearWhereRealOnesWould) {
  EXPECT_EQ(Fake::BannerAd("early", BannerAdSize::MaxSizeBanner).Y(), 0)
      << "without a canvas it has no display";
  const Ref<SceneObject> canvas = Copy(engine::BuiltIn("DebugCanvas"));
  Fake::BannerAd banner("b", BannerAdSize::MaxSizeBanner);
  // A hidden banner reports 844. Showing it moves the value up by its height, 844 - 130 = 714.
  EXPECT_EQ(banner.Y(), 844);
  banner.Show();
  EXPECT_EQ(banner.Y(), 714);
  EXPECT_EQ(PixelsOf(canvas->NeedInChildren<BannerAdDebugDisplay>()), "0 1624 1080 1984");

  BannerAdDebugDisplay* small = DebugCanvas::Instance()->CreateBannerAd(BannerAdSize::MinSizeBanner);
  const auto style = [&] { return Concat(small->Left(), " ", small->Width(), " ", small->Height()); };
  EXPECT_EQ(style(), "45 300 100");
  // The width is held between 300 and 390, so 200 becomes 300 and 1000 becomes 390. Setting it
  // also works out the height anew, 104 for 300 and 135 for 390, while the left edge stays at 45.
  small->SetWidth(200);
  EXPECT_EQ(style(), "45 300 104");
  small->SetWidth(1000);
  EXPECT_EQ(style(), "45 390 135");

  RemoteConfig::Instance()->adIdConfig.customAdIds = {
      {.label = "grid", .type = Cloudmere::CustomAdType::Multiple, .rows = 2, .columns = 3}};
  // The second placeholder asks for entry 1, but the list has only entry 0. Showing it must do
  // nothing, which leaves one advert in the map.
  const SceneObject* view = Spawn(R"({"canvas": "screen", "nodes": [
      {"box": [100, 100], "at": [150, 250], "components": [{"type": "CustomAdPlaceholder"}]},
      {"box": [100, 100], "components": [{"type": "CustomAdPlaceholder", "configIdx": 1}]}]})");
  for (CustomAdPlaceholder* place : view->GetAllInChildren<CustomAdPlaceholder>()) place->Show();
  ASSERT_EQ(DebugCanvas::Instance()->customAdMap.size(), 1);
  const Ref<CustomAdDebugDisplay> custom = DebugCanvas::Instance()->customAdMap.Get("grid");
  // The placeholder's box is 100 wide and high around (150, 250), so its top left corner is (100,
  // 200), and the advert starts there. Its size is its own, 598 by 532.
  EXPECT_EQ(PixelsOf(custom), "100 200 698 732");
  EXPECT_TRUE(custom->Object()->IsActive() && !custom->closeButton->IsActive());
  view->NeedInChildren<CustomAdPlaceholder>()->Hide();
  EXPECT_FALSE(custom->Object()->IsActive());

  int closed = 0;
  Fake::InterstitialAd interstitial("i");
  interstitial.onClose = [&] { ++closed; };
  interstitial.Show();
  RunFor(0.3f);
  // The first tap closes the advert and takes its button away, so the second finds nothing to tap
  // and onClose runs once.
  EXPECT_TRUE(TapOn("close") && !TapOn("close"));
  EXPECT_EQ(closed, 1);
}

TEST_F(SdkToolsTest, TheSidebarGuideHidesOnOurHostAndWorksWhenShown) {
  const Ref<SceneObject> view =
      Spawn(R"({"canvas": "screen", "components": [{"type": "SidebarGuide", "gotoSidebar": true,
      "gameIconImage": "icon", "gameNameText": "name", "gotoSidebarButton": "go", "gotItButton": "ok", "onClose": [{"call": "Hide"}]},
      {"type": "CustomAdDebugDisplay"}], "nodes": [{"name": "icon", "use": "home"}, {"name": "name", "text": ""},
      {"name": "go", "use": "button", "click": "NavigateToSidebar"}, {"name": "ok", "use": "button", "click": "Close"}]})");
  // The guide deactivates its object by itself within these frames, so the rest of the test has to
  // call Show.
  Frames();
  EXPECT_FALSE(view->IsActive());
  const Ref<Cloudmere::SidebarGuide> guide = view->Need<Cloudmere::SidebarGuide>();
  guide->Show();
  guide->UpdateUI();
  EXPECT_EQ(guide->gameNameText->GetText(), "Greenhold");
  EXPECT_EQ(guide->gameIconImage->Colour(), (Color{0, 0, 0, 1}));
  // gotoSidebar is true for this guide, so it offers go and not ok.
  EXPECT_FALSE(TapOn("ok"));
  EXPECT_TRUE(TapOn("go"));
  EXPECT_TRUE(Logged("[Orb] Navigate to sidebar."));
  // The button's click names only NavigateToSidebar, so it is the navigation that must close the
  // guide as well.
  EXPECT_FALSE(view->IsActive());
}

}  // namespace
