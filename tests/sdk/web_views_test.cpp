// The notice board and the feedback form, against real servers.
#include "engine/assets/template.h"
#include "engine/host/device.h"
#include "engine/input/input.h"
#include "engine/interface/pointer.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "engine/interface/text_field.h"
#include "engine/scene/scenes.h"
#include "sdk/http.h"
#include "sdk/web/feedback.h"
#include "sdk/web/feedback_content.h"
#include "sdk/web/game_notice_canvas.h"
#include "sdk/web/toast.h"
#include "staff/house/staff_manager.h"
#include "support/web_test.h"

namespace {

// Serves the notice, its pictures and the feedback replies from the secure server and works the
// views by taps. SwitchOn has to come before a view is opened, as the views take their address
// from the settings.
class WebViewsTest : public WebTest {
 protected:
  void SwitchOn() { SetServices(Address("gameServiceHost", secure.Host())); }

  // Shows a house behind the views, but only if pictures are kept, because it takes long to load.
  void Backdrop() {
    if (PicturesAreKept()) OpenScene("Look_Room");
  }

  void Publish(const std::vector<std::string>& images) {
    const std::string notice = Concat(R"({"errCode": 0, "data": {"date": "2026-01-01T00:00:00", "images": )",
                                      engine::ToJsonText(images), "}}");
    // The reply is chosen by path: /game/ gets the notice, /a.png the picture, and other paths the
    // same picture with a 404. The texts are captured by value because the server uses them after
    // Publish has returned.
    secure.Answer([notice, picture = APicture()](const Request& request) {
      return request.target.starts_with("/game/") ? Reply{notice}
                                                  : Reply{picture, request.target == "/a.png" ? 200 : 404};
    });
  }
  Ref<GameNoticeCanvas> OpenBoard() {
    const Ref<GameNoticeCanvas> board = Copy(engine::BuiltIn("GameNotice"))->Need<GameNoticeCanvas>();
    Pass(0.3f);
    return board;
  }

  Ref<FeedbackContent> OpenForm() {
    Spawn(R"({"name": "button", "components": [{"type": "FeedbackButton"}]})")
        ->Need<FeedbackButton>()
        ->Click();
    // The button creates the form but leaves it hidden, so the test has to show it by hand.
    EXPECT_FALSE(Form()->IsActive()) << "the game doesn't offer feedback yet";
    Show(Form()->Need<Feedback>());
    return Form()->NeedInChildren<FeedbackContent>(true);
  }
  void Show(Feedback* form) {
    form->SetEnabled(false);  // or it would hide itself again
    form->Object()->SetActive(true);
    RunFor(0.3f);
  }
  static Ref<SceneObject> Form() { return engine::FindAnywhere("FeedBack"); }
  void Write(std::string_view field, std::string_view text) {
    // The tap gives the field the focus, without which the typed text would have no place to go.
    ASSERT_TRUE(TapOn(field));
    engine::Input::FeedText(text);
    Frames();
  }
  std::string Submit(FeedbackContent* page) {
    EXPECT_TRUE(TapOn("submit"));
    Pass(0.3f);
    // Returns an empty string when no toast is showing, so a missing message can't pass for an
    // expected one.
    return page->Toast->content->Object()->IsActive() ? page->Toast->toastMsg->GetText() : "";
  }
};

TEST_F(WebViewsTest, TheNoticeIsFetchedOnceAndItsPicturesScroll) {
  SwitchOn();
  Backdrop();
  Publish({secure.Url() + "/a.png", secure.Url() + "/a.png"});
  const Ref<GameNoticeCanvas> board = OpenBoard();
  KeepPicture("notice");
  EXPECT_EQ(secure.Lines().at(0), "GET /game/notice/api/latest?appId=com.greenhold.game&version=" +
                                      engine::Device::Info().appVersion);
  EXPECT_FALSE(board->spinner->IsActive() || board->noNotice->IsActive());
  const Vec2 picture = board->content->Object()->NeedChild("notice-1")->Need<engine::Rectangle>()->Size();
  // Two pictures of equal size are stacked without a gap, so the content is as wide as one and
  // twice as high.
  EXPECT_EQ(board->content->Size(), picture * Vec2(1, 2));
  EXPECT_EQ(board->scrollView->Size().y, 1200);

  Press({540, 600});
  DragTo({540, 1200});
  Release();
  EXPECT_LT(board->viewPort->Need<engine::ScrollView>()->NormalizedPosition().y, 0.9f);
  ASSERT_TRUE(TapOn("close"));
  EXPECT_FALSE(board);
  EXPECT_EQ(OpenBoard()->content->Object()->ChildCount(), 2);
  // One request for the notice and two for pictures on each of the two boards make 5: the notice
  // is remembered, but the pictures are loaded again.
  EXPECT_EQ(secure.Requests().size(), 5);
}

TEST_F(WebViewsTest, AFailedNoticeIsRequestedAgainAndABadPictureEndsTheList) {
  SwitchOn();
  for (const Reply& reply :
       {Reply{R"({"errCode": 4, "errMsg": "none"})"}, Reply{"{}", 500}, Reply{"{}"}, Reply{""}}) {
    secure.Answer(reply);
    const Ref<GameNoticeCanvas> board = OpenBoard();
    EXPECT_TRUE(board->noNotice->IsActive() && !board->spinner->IsActive());
    KeepPicture("notice_none");
    // The old board has to go before the next one opens, and the failure isn't remembered, so the
    // next board asks the server again.
    DestroyNow(board->Object());
  }
  EXPECT_TRUE(Logged("[GameNoticeCanvas] Failed to load game notice: 4 - none"));

  Publish({});
  EXPECT_EQ(OpenBoard()->scrollView->Size().y, 400);
  for (const std::string& bad : {secure.Url() + "/missing.png", std::string("file:///etc/passwd")}) {
    // The notice outlives its board, so without this reset the new list would never be fetched.
    GameNoticeCanvas::notice->reset();
    Publish({secure.Url() + "/a.png", bad, secure.Url() + "/a.png"});
    // Only the picture before the bad one is shown, although the third is good. The missing
    // picture logs an error, the file address doesn't.
    EXPECT_EQ(OpenBoard()->content->Object()->ChildCount(), 1);
  }
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("404")));
}

TEST_F(WebViewsTest, FeedbackKeepsItsTextUntilItHasArrived) {
  SwitchOn();
  Backdrop();
  StartUp();
  Cloudmere::Http::EnableLogging();
  const Ref<FeedbackContent> page = OpenForm();
  KeepPicture("feedback_types");
  // Tapping "type" brings the list back after a choice, and the later choice is the one that is
  // sent.
  ASSERT_TRUE(TapOn("types/fault") && TapOn("type"));
  ASSERT_TRUE(TapOn("types/idea"));
  EXPECT_EQ(Submit(page), "请您输入反馈内容");
  KeepPicture("feedback_empty");
  EXPECT_THAT(secure.Requests(), IsEmpty());
  RunFor(2);
  EXPECT_FALSE(page->Toast->content->Object()->IsActive());

  // The braces and the size tag look like markup, but have to reach the server unchanged.
  const std::string text = "割草机很好玩！希望以后可以给小狗也换上衣服，再多几种花。{<size=9>}";
  Write("detail/field", text);
  EXPECT_FALSE(page->DetailInputPlaceHolder->IsActive());
  EXPECT_EQ(page->DetailInputField->Get<engine::Graphic>(), page->DetailInputField.Get())
      << "the field itself must be drawn there";
  secure.Answer({"{}", 500});
  EXPECT_EQ(Submit(page), "反馈失败，请稍后再试");
  Write("number/field", "13812345678");
  for (const Reply& reply :
       {Reply{R"({"errCode": 2, "errMsg": "13812345678 is barred"})"}, Reply{""}, Reply{"<html>"}}) {
    // Lets the previous toast disappear first. The messages are the same, so an old one still
    // showing would hide a missing new one.
    RunFor(2.1f);
    secure.Answer(reply);
    EXPECT_EQ(Submit(page), "反馈失败，请稍后再试");
  }
  KeepPicture("feedback_failed");
  EXPECT_EQ(TakeErrors().size(), 1);

  secure.Answer({R"({"errCode": 0})"});
  EXPECT_EQ(Submit(page), "反馈成功");
  // A second tap after the success must not send again: one 500, three failures and one success
  // make the 5 requests counted below.
  ASSERT_TRUE(TapOn("submit"));
  Pass(1.5f);
  EXPECT_FALSE(Form());

  // The body is compared in two halves because the contact stands between them and is left out
  // while its field is empty.
  const std::string start = R"(POST /game/misc/api/feedback {"appId":"greenhold","content":")" + text +
                            R"(","platform":"其他","type":"玩法建议",)";
  const std::string end = R"("openId":")" + Orb::OpenId() + R"("})";
  ASSERT_EQ(secure.Lines().size(), 5);
  EXPECT_EQ(secure.Lines().front(), start + end);
  EXPECT_EQ(secure.Lines().back(), start + R"("contact":"13812345678",)" + end);
  EXPECT_TRUE(Logged(R"("contact":"***5678")"));
  EXPECT_FALSE(Logged("13812345678") || Logged(Orb::OpenId()));
}

TEST_F(WebViewsTest, TheFormMayBeChosenFromEarlyAndClosedWhileItSends) {
  SwitchOn();
  const Ref<Feedback> form = Copy(engine::BuiltIn("FeedBack"))->Need<Feedback>();
  const Task<> loaded = form->Init();
  // The choice is made while the form is still loading and must not be lost: the request at the
  // end carries the type chosen here.
  form->SelectFeedbackType(4);
  EXPECT_TRUE(form->Loading->IsActiveSelf());
  Await(loaded);
  Show(form);
  EXPECT_FALSE(form->Loading->IsActive());

  secure.Answer({.body = R"({"errCode": 0})", .isHeld = true});
  Write("detail/field", "x");
  ASSERT_TRUE(TapOn("submit"));
  // The reply is still held after three seconds, so the form must show that it is sending and
  // refuse a second tap.
  RunFor(3);
  KeepPicture("feedback_sending");
  EXPECT_FALSE(TapOn("submit"));
  EXPECT_TRUE(engine::FindAnywhere("sending")->IsActive());
  ASSERT_TRUE(TapOn("close"));
  // The reply arrives after the form was closed, and handling it must do no harm. No start took
  // place in this test, so the body has the default app id and no open id.
  secure.Release();
  Pass(2);
  EXPECT_THAT(
      secure.Lines(),
      ElementsAre(
          R"(POST /game/misc/api/feedback {"appId":"Cloudmere","content":"x","platform":"其他","type":"其他"})"));
}

TEST_F(WebViewsTest, TheSettingsDontOfferFeedbackYet) {
  SwitchOn();
  OpenScene("Staff_MainScene");
  // The panel is added only once the scene has finished setting itself up.
  ASSERT_TRUE(RunUntil([] { return StaffManager::Instance() && StaffManager::Instance()->curStaffScene; }));
  // The order of 10 puts the panel above the scene, so the missing button can't be explained by
  // something covering it.
  Spawn(R"({"name": "top", "canvas": "screen", "components": [{"type": "Canvas", "order": 10}],
      "nodes": [{"like": "Assets/Greenhold/base/Panel_Setting.prefab", "active": true}]})");
  RunFor(0.3f);
  KeepPicture("settings_without_feedback");
  EXPECT_FALSE(TapOn("feedback"));
}

}  // namespace
