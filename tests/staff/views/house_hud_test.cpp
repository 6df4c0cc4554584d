/*
 * Plays the house's main screen with simulated taps, walks and elapsed time, then checks what is
 * visible. HouseHud enters the house in its constructor, so its tests begin in a running scene;
 * those that need other saved state write it and relaunch. Much depends on HudHold: HideMainUI,
 * HideAllUI and StartUnlockRoom each return one, and the hidden parts return when the last hold on
 * them ends. Windows queued with OpenInTurn wait until the HUD is free. The Pages tests at the end
 * need no house and build a PageView from a JSON scene.
 */
#include "characters/staff_touch_joystick.h"
#include "engine/interface/image.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/slider.h"
#include "engine/interface/text.h"
#include "engine/scene/scenes.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/shop/staff_view_multi_benifit_money.h"
#include "staff/stories/staff_view_guide.h"
#include "staff/tasks/staff_task_manager.h"
#include "staff/views/staff_hud_panels.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/views/staff_ui_special_order_button.h"
#include "staff/views/staff_ui_top_progress_bar.h"
#include "staff/wardrobe/staff_ui_item_popup.h"
#include "staff/wardrobe/staff_view_change_skin.h"
#include "state/game_config.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_task_data.h"
#include "support/shopping_test.h"
#include "views/page_view.h"
#include "views/view_tool_tip_ui.h"
#include "views/world_step_ui.h"

namespace {

// The smallest StaffPopup that can take a real window's place. Show and Hide only switch the
// object, without telling the HUD, so a test sees what the HUD notices by itself.
class PlainPopup : public StaffPopup {
 public:
  void Show() override { Object()->SetActive(true); }
  void Hide() override { Object()->SetActive(false); }
};

class HouseHud : public ShoppingTestBase {
 protected:
  HouseHud() { EnterAndWait(); }

  static StaffView_MainUI& Ui() { return *StaffView_MainUI::Instance(); }
  // The result of the search is used at once, so the name must exist below the main UI. Use this
  // for objects that are switched off, not for ones that may have been destroyed.
  static bool Shows(std::string_view name) { return Ui().Object()->NeedInChildren(name)->IsActive(); }
  static StaffPopup* NewPopup() {
    SceneObject* window = SceneObject::Create("window");
    // Switched off before the component is added, so the popup starts closed and first appears
    // through Show.
    window->SetActive(false);
    return window->Add<PlainPopup>();
  }
};

TEST_F(HouseHud, ShowsOnlyButtonsThatLeadSomewhereFromTheFirstDay) {
  for (const char* name : {"btnPlay", "settingBtn", "eye", "houseSwitchBtn"})
    EXPECT_TRUE(engine::FindControl(name)) << name;
  // Asked through Shows, because with FindControl a misspelt name would pass as a hidden button.
  for (const char* name : {"btnSkin", "btnTask", "btnHouseTask", "moneyMultipleBtn"}) {
    EXPECT_FALSE(Shows(name)) << name;
  }
  // The race's button appears once its files are loaded.
  EXPECT_TRUE(RunUntil([] { return engine::FindControl("raceEventBtn"); }, kMaxLoadSeconds));
  EXPECT_TRUE(Shows("ButtonShopUnlock"));
  for (const char* silent : {"gameShopBtn", "eye", "next"}) {
    // The tap goes to the object's place on the screen without asking whether it is a control,
    // since here the tap must have no visible effect: no tool tip, and a HUD that still shows
    // after the loop.
    Tap(engine::ScreenPositionOf(Ui().Object()->NeedInChildren(silent)).value());
    EXPECT_FALSE(UI::getView<View_ToolTipUI>()) << silent;
  }
  EXPECT_TRUE(HudShows()) << "the shop must stay closed";
  ASSERT_TRUE(TapOn("settingBtn"));
  RunFor(0.5f);
  EXPECT_TRUE(StaffView_MainUI::View_Setting->IsActive());
  EXPECT_FALSE(engine::FindControl("btnPlay"));
  // Walking input while the settings are open must not win the joystick back; only closing the
  // window may do that.
  Walk("d", 0.1f);
  EXPECT_FALSE(StaffTouchJoystick::CanTouch());
  Ui().HideAllPopUI();
  EXPECT_TRUE(StaffTouchJoystick::CanTouch());
}

TEST_F(HouseHud, ASecondTapIsNotForTheWindowThatTheFirstHasOpened) {
  ItemDataSystem::AddStackableItem(11107, 1);  // a hat
  // The constructor has already entered the house without the hat. The new start lets the HUD
  // build itself from a save that contains a skin, which the taps on btnSkin below rely on.
  Relaunch();
  EnterAndWait();
  const auto tapTwice = [&](std::string_view button) {
    // Worked out once, before the first tap, because the button may no longer be found when its
    // window is open. The second tap then hits the same point 0.12 seconds later, when the new
    // window may already lie under it.
    const Vec2 point = engine::TapPointOf(engine::FindControl(button)).value();
    Tap(point);
    RunFor(0.12f);
    Tap(point);
    RunFor(0.5f);
  };
  tapTwice("settingBtn");
  EXPECT_TRUE(StaffView_MainUI::View_Setting->IsActive());
  Tap({540, 60});  // outside the settings
  EXPECT_FALSE(StaffView_MainUI::View_Setting->IsActive());
  tapTwice("btnSkin");
  EXPECT_TRUE(StaffView_MainUI::View_ChangeSkin->Object()->IsActive());
  EXPECT_FALSE(StaffView_MainUI::View_ChangeSkin->staffUI_ItemPopup->Object()->IsActive());
}

TEST_F(HouseHud, TheLetterIsShownWithTheMailboxAndIsLockedUntilThereAreOrders) {
  // The locked round must come first: the unlocking is saved and outlasts the relaunch.
  for (const bool unlocked : {false, true}) {
    if (unlocked) {
      StaffSaveData::UnlockSpecialOrder();
      Relaunch();
      EnterAndWait();
    }
    const auto* letter = House()->MailBoxTrans->GetInChildren<StaffUI_SpecialOrderButton>();
    ASSERT_TRUE(letter);
    // The letter hangs at the mailbox in the house, not in the HUD, and must still follow the
    // HUD's holds.
    const HudHold hold = Ui().HideMainUI();
    EXPECT_FALSE(letter->Object()->IsActive());
    hold.Release();
    EXPECT_EQ(letter->unlock_obj->IsActive(), unlocked);
    EXPECT_EQ(letter->lock_obj->IsActive(), !unlocked);
    // A single child shows that hiding and showing have not left a second letter at the mailbox.
    EXPECT_EQ(House()->MailBoxTrans->ChildCount(), 1);
    EXPECT_FALSE(Ui().Special_Order_Button->IsActive());
  }
}

TEST_F(HouseHud, AWindowOnlyDelaysTheAutomaticRun) {
  Relaunch();
  // Set between Relaunch and Enter, so that it is in place when the house starts. Enter is used
  // instead of EnterAndWait to have the photo window open before the automatic run can begin.
  GameTest::isAutoRunDay = true;
  Enter();
  Ui().ShowPhotoPop();
  RunFor(3);
  Ui().HidePhotoPop();
  EXPECT_TRUE(RunUntil([] { return StaffView_MainUI::UI_ButtonDownProp->IsLeaving(); }, 3));
}

TEST_F(HouseHud, StaysHiddenUntilTheLastHoldEnds) {
  const HudHold first = Ui().HideMainUI(), second = Ui().HideMainUI();
  first.Release();
  // Releasing the same hold again must count for nothing. If each call lowered a counter, these
  // two would use up the share of the second hold as well, and the HUD would return too early.
  first.Release();
  RunFor(0.3f);
  EXPECT_FALSE(Shows("btnPlay"));
  EXPECT_FALSE(Shows("UI_TopProgressBar"));
  EXPECT_FALSE(Bubble(Group(kLiving, kFloor)));
  second.Release();
  RunFor(0.3f);
  EXPECT_TRUE(Shows("btnPlay"));
  EXPECT_TRUE(Shows("UI_TopProgressBar"));
  EXPECT_TRUE(Bubble(Group(kLiving, kFloor)));

  // This hold hides the buttons but leaves the progress bar. The full hold taken and ended inside
  // it hides the bar too, so the HUD has to track for each part which holds still cover it.
  const HudHold opening = Ui().StartUnlockRoom();
  EXPECT_TRUE(!Shows("btnPlay") && Shows("UI_TopProgressBar"));
  Ui().HideMainUI().Release();
  opening.Release();
  EXPECT_TRUE(Shows("btnPlay") && Shows("UI_TopProgressBar"))
      << "the HUD must come back in whichever order the holds end";

  // The calls are unpaired on purpose: one hide with nothing open, then two shows. If each show
  // took a hold of its own, the single HideAllPopUI below could leave btnPlay hidden.
  Ui().HideTaskAchievePop();
  Ui().ShowTaskAchievePop();
  Ui().ShowTaskAchievePop();
  EXPECT_FALSE(Shows("btnPlay"));
  Ui().HideAllPopUI();
  EXPECT_TRUE(Shows("btnPlay"));
}

TEST_F(HouseHud, ComesBackIfItsHolderVanishesWithoutReleasingIt) {
  using Cameras = StaffVirtualCameraManager;
  // Waits a few frames before the first check, so that a hold which is dropped too early is
  // noticed. Then end removes the holder, and the HUD must return without any call of Release from
  // the test.
  const auto expectBackAfter = [&](const std::function<void()>& end) {
    Frames(3);
    EXPECT_FALSE(HudShows());
    end();
    Frames();
    EXPECT_TRUE(HudShows());
  };
  // The test keeps no copy of the hold; it lives in the callback alone. If the callback is dropped
  // uncalled, the hold goes with it, and that must have the same effect as Release.
  Cameras::ActiveStaffGuideLookAtObject(
      kOne, [hold = Ui().HideMainUI()] { hold.Release(); }, /*canNotOperate=*/false);
  expectBackAfter([] { Cameras::UnActiveStaffGuideVcam({}); });

  StaffPopup* window = NewPopup();
  window->Show();
  // The release is tied to a delayed call of the window, which is not yet due when the window is
  // hidden.
  Delay(window, 5, [hold = Ui().HideAllUI()] { hold.Release(); });
  expectBackAfter([&] { window->Hide(); });

  // With the plain popup in the shop's place, the HUD must notice by itself that the window has
  // gone, first when it is hidden and then when its object is destroyed while open.
  StaffView_MainUI::View_GameShop = window;
  Ui().ShowGameShop();
  expectBackAfter([&] { window->Hide(); });
  Ui().ShowGameShop();
  expectBackAfter([&] {
    Destroy(window->Object());
    Frames();
  });
}

TEST_F(HouseHud, AWindowThatOpensByItselfWaitsForItsTurnAndKeepsIt) {
  const auto shows = [](std::string_view view) {
    return Tessel::UI::container()->FindInChildren(view) != nullptr;
  };
  const std::string offer = StaffView_MultiBenifitMoney::kPath;
  Res::ReleaseRes({offer});  // so that the offer must be loaded before it can open
  Hub()->ConvertScene(2);
  Ui().OpenInTurn(offer);
  // Four requests are made in all, two for the offer by its path and two for the photo by
  // callback, but only three windows may open: asking again for the same path adds none.
  Ui().OpenInTurn(offer);
  Ui().OpenInTurn([] { Ui().ShowPhotoPop(); });
  ASSERT_TRUE(RunUntil([&] { return shows("StaffView_MultiBenifitMoney") || Shows("View_PhotoPop"); }));
  // No window may open in the middle of the move: as soon as one shows, the new house must already
  // be set.
  EXPECT_EQ(Hub()->houseId, 2);
  RunFor(2.5f);  // a change of house blocks all taps for 2.4 seconds
  Ui().OpenInTurn([] { Ui().ShowPhotoPop(); });

  // The windows must open one after the other, and each only once.
  int windows = 0;
  // Ends when the HUD is back. The limit of five stops the test if a window keeps coming back.
  for (; !HudShows() && windows < 5; ++windows) {
    RunFor(0.5f);
    const Vec3 stands = PlayerAt();
    Walk("w", 0.3f);
    EXPECT_EQ(Flat(PlayerAt()), Flat(stands));
    ASSERT_TRUE(TapOn("close"));
    // After the last window there is no close button left, so these checks apply only between two
    // windows. The node two levels above the button holds both window and shade.
    if (const SceneObject* next = engine::FindControl("close")) {
      const auto alpha = [&](std::string_view part) {
        return next->Parent()->Parent()->NeedChild(part)->Need<engine::CanvasGroup>()->Alpha();
      };
      EXPECT_LT(alpha("window"), 1) << "the window must fade in";
      EXPECT_EQ(alpha("shade"), 1) << "the world must stay dark";
    }
    RunFor(0.5f);
  }
  EXPECT_EQ(windows, 3);

  for (const char* button : {"settingBtn", "raceEventBtn"}) {
    ASSERT_TRUE(RunUntil([&] { return engine::FindControl(button); }, kMaxLoadSeconds)) << button;
    ASSERT_TRUE(TapOn(button));
    RunFor(0.5f);
    // A window that the player has opened holds up the queue as well. Closing it opens the photo
    // within the same call of HideAllPopUI, so a second call is needed to close the photo.
    Ui().OpenInTurn([] { Ui().ShowPhotoPop(); });
    EXPECT_FALSE(Shows("View_PhotoPop")) << button;
    Ui().HideAllPopUI();
    EXPECT_TRUE(Shows("View_PhotoPop")) << button;
    Ui().HideAllPopUI();
  }
}

TEST_F(HouseHud, ABrokenWindowLetsTheNextHaveItsTurn) {
  // The hold keeps both requests waiting, so they are worked off inside Release. The exception of
  // the first must neither reach the caller nor stop the second; it is only reported, and
  // TakeErrors picks it up.
  const HudHold hold = Ui().HideMainUI();
  Ui().OpenInTurn([] { throw std::runtime_error("broken"); });
  Ui().OpenInTurn([] { Ui().ShowPhotoPop(); });
  EXPECT_NO_THROW(hold.Release());
  EXPECT_TRUE(Shows("View_PhotoPop"));
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("broken")));
}

TEST_F(HouseHud, TheRowOfDaysShowsAlsoForASingleOne) {
  for (const int days : {4, 1}) {
    Ui().Object()->NeedInChildren("steps")->Need<World_StepUI>()->UpdateStepIcon(1, days);
    KeepPicture(Concat("hud_days_", days));
    EXPECT_TRUE(Shows("steps"));
  }
}

TEST_F(HouseHud, TheSideButtonsAppearWithTheirWindows) {
  StaffView_MainUI::View_GameShop = NewPopup();
  ItemDataSystem::AddStackableItem(11107, 2);
  StaffUI_ButtonDownProp& bar = *StaffView_MainUI::UI_ButtonDownProp;
  bar.RefreshSkinBtn(false);
  EXPECT_TRUE(bar.btnSkin->NeedChild("dot")->IsActive());

  // The button must show for a task in progress and for a finished one, the dot only for the
  // finished one.
  for (const auto state : {StaffTaskStatusEnum::进行中, StaffTaskStatusEnum::已完成}) {
    StaffTaskData::SaveTaskData(1, {1, state, 0});
    (*StaffTaskManager::refreshEvent)(nullptr, 1);
    EXPECT_TRUE(Shows("btnTask"));
    EXPECT_EQ(bar.btnTaskAchieveRoot->NeedChild("dot")->IsActive(), state == StaffTaskStatusEnum::已完成);
  }

  // ShowFunc alone must leave the shop locked; the button can be tapped only after the unlock has
  // been saved and ShowGameShopBtn called.
  StaffView_MainUI::UI_LeftUpPanel->ShowFunc();
  EXPECT_TRUE(Shows("ButtonShopUnlock"));
  StaffSaveData::SaveFunctionUnlock(EFunction::商城系统);
  StaffView_MainUI::UI_LeftUpPanel->ShowGameShopBtn();
  ASSERT_TRUE(TapOn("gameShopBtn"));
  EXPECT_FALSE(HudShows());
}

TEST_F(HouseHud, TheExperienceBarEndsEveryRefreshOnce) {
  StaffUI_TopProgressBar& bar = *StaffView_MainUI::UI_TopProgressBar;
  const auto& rooms = StaffExcelConfig::RoomsOf(1);
  std::string done;
  bar.Refresh(2, rooms, 10, 40, /*isInit=*/false, [&] { done += "a"; });
  RunFor(0.2f);
  // Starts 0.2 seconds into the first refresh, which must then end at once: its callback runs now
  // and not again later, and the bar jumps to its goal of 10/40 = 0.25.
  bar.Refresh(3, rooms, 15, 30, /*isInit=*/false, [&] { done += "b"; });
  EXPECT_EQ(done, "a");
  EXPECT_FLOAT_EQ(bar.slider_progressBar->Value(), 0.25f);
  // The level has gone from 2 to 3, so the bar does not go straight from 0.25 to 15/30 = 0.5 but
  // runs up to 1 first. After 0.46 seconds it must be close to the top.
  RunFor(0.46f);
  EXPECT_GT(bar.slider_progressBar->Value(), 0.9f) << "a new level must first fill the bar to the top";
  RunFor(1);
  EXPECT_EQ(done, "ab");
  EXPECT_EQ(bar.txt_exp->GetText(), "15/30");

  // 0 of 0 gives no fraction, so the bar must simply be full. There is no next room to show, and
  // the label stays at 4 although 5 is passed.
  bar.Refresh(5, rooms, 0, 0, /*isInit=*/true);
  EXPECT_EQ(bar.text->GetText(), "4");
  EXPECT_FALSE(bar.img_nextRoomIcon->Object()->IsActive());
  EXPECT_EQ(bar.slider_progressBar->Value(), 1);
}

TEST_F(HouseHud, FireworksLastThreeSecondsFromTheLastCall) {
  Ui().ShowFireworksParticle();
  RunFor(2);
  // Starts the three seconds anew at second 2, so they end at 5: the fireworks still show at 4.9
  // and are gone at 5.1. Had the first call's time run on, they would have ended at 3.
  Ui().ShowFireworksParticle();
  RunFor(2.9f);
  EXPECT_TRUE(Shows("fireworks"));
  RunFor(0.2f);
  EXPECT_FALSE(Shows("fireworks"));
}

TEST_F(HouseHud, PlayIsPressedOnceAndLeadsToTheLevel) {
  const Vec2 play = *engine::TapPointOf(engine::FindControl("btnPlay"));
  for (int tap = 0; tap < 3; tap++) Tap(play);
  // The presses are counted by the line that each accepted one leaves in the log.
  EXPECT_EQ(std::ranges::count(logLines, "OnClickGamePlay"), 1);
  ASSERT_TRUE(RunUntil([] { return engine::ActiveSceneName() == "GameScene"; }, kMaxLoadSeconds));
  Frames(2);
  EXPECT_FALSE(StaffView_MainUI::Instance());
}

class Pages : public GameTestBase {
 protected:
  // The view is 600 wide and the content 600 for each page, so the scroll position runs from 0 at
  // the first page to 1 at the last. Three dots are named however many pages there are.
  void Make(int pages) {
    std::string list;
    for (int page = 0; page < pages; page++)
      list += Concat(page ? "," : "", R"({"name": "p)", page, R"(", "size": [9, 9]})");
    SceneObject* root = Spawn(Concat(R"({"canvas": "screen", "nodes": [
      {"name": "view", "clip": [600, 400], "at": [540, 960], "scroll": "x",
       "components": [{"type": "PageView", "PageList": "view/content", "LeftButton": "left", "RightButton": "right",
                       "curPage": "number", "PagePoints": ["dot0", "dot1", "dot2"]}],
       "nodes": [{"name": "content", "size": [)",
                                     600 * pages, R"(, 400], "nodes": [)", list, R"(]}]},
      {"name": "left", "use": "round", "at": [100, 960], "click": true},
      {"name": "right", "use": "round", "at": [980, 960], "click": true},
      {"name": "number", "text": "", "at": [540, 100]}, {"name": "dot0"}, {"name": "dot1"}, {"name": "dot2"}]})"));
    view = root->GetInChildren<PageView>();
    Frames();
  }
  float Position() const { return view->Need<engine::ScrollView>()->NormalizedPosition().x; }

  Ref<PageView> view;
};

TEST_F(Pages, SnapToTheNearestAndStopAtTheEnds) {
  Make(3);
  ASSERT_TRUE(TapOn("left"));
  EXPECT_EQ(view->CurrentPage(), 0);
  Press({800, 960});
  DragTo({780, 960});
  // The finger has moved 400 to the left, two thirds of a page, so page 1 is the nearest. Of three
  // pages it rests at 1 / (3 - 1) = 0.5. Pages count from 0, in the label too.
  DragTo({400, 960});
  Release();
  RunFor(1);
  EXPECT_NEAR(Position(), 0.5f, 1e-3f);
  EXPECT_EQ(view->curPage->GetText(), "当前页码：1");
  EXPECT_TRUE(view->PagePoints[1]->IsActive() && !view->PagePoints[0]->IsActive());

  // From page 1 there is only one page to the right, so the second tap must change nothing.
  for (int tap = 0; tap < 2; tap++) ASSERT_TRUE(TapOn("right"));
  EXPECT_EQ(view->CurrentPage(), 2);
  // There is no page 7; the view must still find its way back to page 0 afterwards.
  view->FanYe(7);
  view->FanYe(0);
  RunFor(1);
  EXPECT_NEAR(Position(), 0, 1e-3f);
}

TEST_F(Pages, ASinglePageStaysPut) {
  Make(1);
  // With one page there is nothing to scroll, and a position worked out as page / (pages - 1)
  // would be 0 / 0. The resulting NaN would show up in the content's position.
  view->pageTo(0);
  RunFor(1);
  EXPECT_FALSE(std::isnan(view->Object()->Child(0)->LocalPosition().x));
}

}  // namespace
