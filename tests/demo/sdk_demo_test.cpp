/*
 * Pushes its way through the SDK demo and the SDK test page against local web servers, and then
 * asks which buttons were left out. Push notes the controls it managed to tap, PushAllOf walks
 * over the buttons of a page and closes the dialogs they open, and NeverPushed compares the notes
 * with the buttons that exist. That comparison is only meaningful after all the pages have been
 * visited. The log and the requests that reached the servers then show what the buttons did. Two
 * small tests at the end check an advert label and a spinner.
 */
#include <set>

#include "demo/sdk/modals.h"
#include "demo/sdk/sdk_test_page.h"
#include "demo/sdk/test_manager.h"
#include "demo/sdk/test_panels.h"
#include "engine/audio/audio_source.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/image.h"
#include "engine/scene/scenes.h"
#include "sdk/adverts/iaa.h"
#include "support/web_test.h"

namespace {

using namespace Cloudmere::Demo;

class SdkDemoTest : public WebTest {
 protected:
  SdkDemoTest() {
    SetServices(Address("storageUrl", server.Url()), ",", GroupAddress("logStoreUrls", secure.Url()));
    // Acts as a small storage: a POST that matches none of the paths leaves its body in kept, and
    // an unmatched request gets kept back as a JSON string. The order of the checks matters, since
    // a POST to /test is answered before it could overwrite the stored text. Matching by prefix
    // lets addresses with a query through.
    server.Answer(
        [kept = std::string(), picture = APicture(), sound = AnMpegSound()](const Request& request) mutable {
          if (request.target == "/texture.jpg") return Reply{picture};
          if (request.target == "/audioclip.mp3") return Reply{sound};
          if (request.target.starts_with("/test")) return Reply{R"({"hello": ")" + request.method + "\"}"};
          if (request.target.starts_with("/share")) return Reply{R"({"data": {"daily": 1, "lifeTime": 2}})"};
          if (request.method == "POST") kept = request.body;
          return Reply{R"({"data": )" + engine::ToJsonText(kept) + "}"};
        });
  }

  bool Push(SceneObject* control) {
    if (!TapOn(control)) return false;
    // Noted only after a successful tap, so a button that can't be reached stays in the list of
    // NeverPushed.
    pushed.insert(control);
    Pass(0.3f);
    return true;
  }
  bool Push(std::string_view name) { return Push(engine::FindControl(name)); }

  void PushAllOf(const SceneObject* page, std::string_view closer) {
    for (const engine::Button* button : page->GetAllInChildren<engine::Button>()) {
      EXPECT_TRUE(Push(button->Object())) << button->Object()->Path();
      // Waits until the host's advert is over.
      if (button->Object()->Path().find("Rewarded") != std::string::npos) Pass(3);
      // Most of the work below is for buttons that opened something. Without a closer or a confirm
      // button on screen there is nothing to close.
      if (!engine::FindControl(closer) && !engine::FindControl("confirm")) continue;
      KeepPicture("demo_dialog_" + button->Object()->Parent()->Parent()->name + button->Object()->name);
      // Some dialogs can only be confirmed. The dialog must go either way, or it would be in front
      // of the next button.
      if (!Push(closer)) Push("confirm");
    }
  }

  std::vector<std::string> NeverPushed(std::string_view root) {
    std::vector<std::string> paths;
    // The argument true includes hidden buttons, so buttons on pages that are closed now are
    // counted as well.
    for (const engine::Button* button : engine::FindAnywhere(root)->GetAllInChildren<engine::Button>(true)) {
      if (!pushed.contains(button->Object())) paths.push_back(button->Object()->Path());
    }
    return paths;
  }

  void ExpectLogged(std::initializer_list<std::string_view> pieces) {
    for (const std::string_view piece : pieces) EXPECT_TRUE(Logged(piece)) << piece;
    // Neither the open ID nor the session key may appear in the log, whatever else was asked for.
    EXPECT_FALSE(Logged(Orb::OpenId()) || Logged(Orb::SessionKey()));
  }

  // Holds objects and not names, so two buttons with the same name must both be pushed.
  std::set<const SceneObject*> pushed;
};

TEST_F(SdkDemoTest, EveryButtonOfTheDemoWorks) {
  OpenScene("SdkDemo");
  Pass(0.3f);
  const Ref<TestManager> manager = *TestManager::Instance;
  ASSERT_TRUE(Push("menu_button"));
  KeepPicture("demo_menu");
  ASSERT_TRUE(Push("menu/shade"));
  ASSERT_EQ(manager->menuContainer->ChildCount(), 9);
  for (SceneObject* item : manager->menuContainer->Children()) {
    // The menu is opened again for each item.
    ASSERT_TRUE(Push("menu_button") && Push(item)) << item->name;
    const std::vector<Panel*> shown = manager->testContainer->GetAllInChildren<Panel>();
    // Choosing an item must leave one panel showing. The next line relies on it.
    ASSERT_EQ(shown.size(), 1);
    PushAllOf(shown[0]->Object(), "picture/close");
    KeepPicture("demo_" + item->name);
  }
  PushAllOf(engine::FindAnywhere("ranking"), "picture/close");
  (*Modal::Instance)->Show("Title", "Message", "Yes", "No", {});
  // The dialog was opened from code, so that its cancel button gets pushed too before the
  // leftovers are listed.
  Pass(0.3f);
  EXPECT_TRUE(Push("cancel"));

  EXPECT_THAT(NeverPushed("demo"), IsEmpty());
  ExpectLogged({"[TestManager] Got share count: daily=1 lifetime=2", "[Analytics] LogEvent LevelFail",
                R"([CloudStorageTest] Load test succeeded: {"count":1})", "[Debugging.CustomAd] Hide",
                "SetFeedShow:called:0", "track event: game_addiction", "Share succeeded.",
                "TestAddDesktop: Already added", "TestIsSubscribed: False",
                "[Orb] SetLeaderboardScore: leaderboard", "[Orb] HideLeaderboard"});
  EXPECT_THAT((*Modal::Instance)->Object()->NeedInChildren("image")->Need<engine::Image>()->GetSprite(),
              testing::NotNull());
  EXPECT_THAT(manager->testContainer->NeedInChildren("BaseUrl")->Need<InfoRow>()->Content(),
              HasSubstr("&\nappid=greenhold&\n"));

  // The buttons were all pushed by now. This second visit is for a picture of the adverts while
  // they are enabled.
  ASSERT_TRUE(Push("menu_button"));
  ASSERT_TRUE(Push("IAA Test"));
  ASSERT_TRUE(Push("Enable"));
  ASSERT_TRUE(Push("Custom Ad - single/Show"));
  KeepPicture("demo_fake_adverts");
}

TEST_F(SdkDemoTest, EveryButtonOfTheTestPageWorks) {
  OpenScene("SdkTest");
  const Ref<SdkTest> page = engine::FindAnywhere("page")->Need<SdkTest>();
  // Has to be set before the first request is sent, so that the page talks to the test's server.
  page->baseUrl = server.Url();
  Pass(0.3f);
  ASSERT_TRUE(TapOn("message"));
  KeepPicture("page_dropdown");
  // This choice and the number below come back in the Load line that is checked at the end.
  ASSERT_TRUE(TapOn("你好！"));
  ASSERT_TRUE(TapOn("num"));
  ASSERT_TRUE(TapOn("2"));
  for (size_t i = 0; i < page->tabs.size(); ++i) {
    // tabs and tabButtons run in parallel, so button i must belong to tab i.
    ASSERT_TRUE(Push(page->tabButtons[i]->Object()));
    EXPECT_EQ(std::ranges::count_if(page->tabs, [](SceneObject* tab) { return tab->IsActive(); }), 1);
    PushAllOf(page->tabs[i], "close");
    KeepPicture("page_" + page->tabs[i]->name);
  }

  EXPECT_THAT(NeverPushed("page"), IsEmpty());
  ExpectLogged({R"([SDKTest] Load: {"message":"你好！","num":2})", R"([SDKTest] {"hello":"DELETE"})",
                "[SDKTest] texture size: ", "OnRewardedVideoClose: is ended? True", "[Orb] PullBack 10.00",
                "[SDKTest] Share succeeded"});
  EXPECT_FALSE(Logged("is ended? False"));
  // Each request must arrive exactly twice. The text travels percent-encoded in an address (你 is
  // E4 BD A0 in UTF-8) but unchanged in a JSON body.
  for (const char* line : {"GET /test?hello=%E4%BD%A0%E5%A5%BD", R"(POST /test {"hello":"你好"})",
                           R"(PUT /test {"hello":"你好"})", "DELETE /test?hello=%E4%BD%A0%E5%A5%BD",
                           "GET /texture.jpg", "GET /audioclip.mp3"})
    EXPECT_THAT(server.Lines(), testing::Contains(line).Times(2));
  EXPECT_THAT(secure.Lines(), testing::Contains(HasSubstr("&event=StartGame&data=")));

  // From here on the server has nothing to give, and the same buttons must cope with a 404: no
  // dialog, no sound, and null in the log.
  server.Answer({"", 404});
  ASSERT_TRUE(Push("tab_HTTP"));
  ASSERT_TRUE(Push("GetAudioClipRoutine"));
  ASSERT_TRUE(Push("GetTextureAsync"));
  ASSERT_TRUE(Push("GetAsync"));
  EXPECT_FALSE(page->audioClipDialog->IsActive() || page->audioSource->IsPlaying());
  EXPECT_TRUE(Logged("[SDKTest] null"));
  EXPECT_EQ(TakeErrors().size(), 4);
}

TEST_F(SdkDemoTest, TheSmallestDivisorNamesTheAdvertUnit) {
  // 12 can be divided by 3 and 4, 20 by 4 and 5, 35 by 5 and 7, and the smaller divisor decides in
  // each case. That is why 35 gets another label than 7.
  const std::pair<int, const char*> cases[] = {
      {2, ""}, {7, "video-aaaa"}, {12, "video-revive"}, {20, "video-energy"}, {35, "video-role"}};
  for (const auto& [press, label] : cases) EXPECT_EQ(IaaTest::UnitLabel(press), label);
}

TEST_F(SdkDemoTest, TheSpinnerCatchesUpInSteps) {
  const Ref<SceneObject> mark = SceneObject::Create("mark");
  mark->Add<Spinner>();
  // The results fit steps of 30 degrees every 0.1 seconds. 0.35 seconds hold three steps, -90. The
  // rest of 0.05 is carried into the next frame, whose ten steps lead to -390, which reads as -30.
  Frames(1, 0.35f);
  EXPECT_EQ(mark->LocalEuler().z, -90);
  Frames(1, 1);
  EXPECT_EQ(mark->LocalEuler().z, -30);
}

}  // namespace
