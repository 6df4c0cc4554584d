// The choice of the next story, and the speech bubble and the guiding finger on their own.
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/rectangle.h"
#include "engine/interface/text.h"
#include "staff/people/staff_animator_controller.h"
#include "staff/people/staff_friend_ctr.h"
#include "staff/stories/road_barrier.h"
#include "staff/stories/staff_story_dialog.h"
#include "staff/views/staff_hud_panels.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "state/game_config.h"
#include "state/save/item_data_system.h"
#include "support/story_test.h"

namespace {

using StoryChoice = StoryTestBase;

// All rows run in one entered house, and each row overwrites the day, gold, story status and
// furniture before it asks for a new choice. Nothing takes the clothes back after the row that
// gives them, so the rows below it run with them too. Mind this when you add or move rows.
TEST_F(StoryChoice, DependsOnTheDayAndOnThePlayersPossessions) {
  enum Has { kNothing, kFurniture, kClothes };
  struct Case {
    const char* what;
    std::vector<int> saved;
    int day, gold;
    Has has;
    int plays;  // the story that plays, or 0 for none
    std::vector<int> savedThen;
  };
  // `saved` and `savedThen` hold a story's number and its status. On day 2 after story 1, 99 gold
  // leaves {2, 0} and nothing plays, while 100 gold plays story 2 and leaves {2, 1}. A number can
  // also be passed over: clothes turn {4, 1} into {6, 0}. The unknown story 77 stays as it was.
  const Case kCases[] = {
      {"a new player", {1, 0}, 1, 0, kNothing, 1, {1, 1}},
      {"too poor for the floor", {1, 1}, 2, 99, kNothing, 0, {2, 0}},
      {"just rich enough", {1, 1}, 2, 100, kNothing, 2, {2, 1}},
      {"he has bought by himself", {1, 0}, 2, 500, kFurniture, 3, {3, 1}},
      {"the day of the floor has passed", {2, 0}, 3, 0, kNothing, 4, {4, 1}},
      {"he has clothes", {4, 1}, 3, 0, kClothes, 0, {6, 0}},
      {"a save from before there were stories", {1, 0}, 40, 500, kFurniture, 0, {5, 0}},
      {"a story that this version lacks", {77, 1}, 1, 0, kNothing, 0, {77, 1}},
  };
  NewSave(1, 0);
  EnterAndWait();
  for (const Case& row : kCases) {
    SCOPED_TRACE(row.what);
    GameData::SetCurrLevel(row.day);
    // Only an amount can be added, so this is the difference to the row's gold. It is negative
    // when the row before was richer: from 500 to 0 it is -500, which is why the cast to a signed
    // type is needed.
    GameData::GoldIncrease(row.gold - static_cast<int>(SavedGold()));
    StaffSaveData::SetStoryStatus(row.saved[0], row.saved[1]);
    // The sofa is locked again explicitly, or the row after a furnished one would still count as
    // furnished.
    StaffSaveData::SetFurnitureStatue(
        Group(kLiving, kSofa)->GroupId(), 1,
        row.has == kFurniture ? EFurnitureStatue::UnLock : EFurnitureStatue::Lock);
    if (row.has == kClothes) ItemDataSystem::OpenGiftBag(2001, /*isGet=*/true);
    Stories().RefreshStory();
    Frames(2);
    EXPECT_EQ(StaffStoryManager::IsPlaying() ? Stories().currentStoryID : 0, row.plays);
    EXPECT_EQ(StaffSaveData::CurStoryData(), row.savedThen);
    EXPECT_EQ(HudShows(), row.plays == 0);
  }
}

// The numbered story 1 is due, but the player stands in house 2, where it doesn't play. The named
// story asks for house 1, so the game has to move there first. On arrival only the named one
// plays, yet story 1 is saved as {1, 1} and won't follow it.
TEST_F(StoryChoice, ANamedStoryGoesToItsHouseAndReplacesTheNumberedOneThere) {
  NewSave(1, 0);
  StaffSaveData::AddUnlockHouseList(2);
  StaffSaveData::SaveCurrentHouseId(2);
  EnterWithStories();
  ASSERT_FALSE(StaffStoryManager::IsPlaying());

  StaffSaveData::SaveFunctionUnlock(EFunction::女友系统);
  Stories().CreateStory("GirlfriendArrives", 1);
  ASSERT_TRUE(RunUntil([] { return StaffStoryManager::IsPlaying(StaffStoryManager::kNamedStory); }));
  EXPECT_EQ(Hub()->houseId, 1);
  EXPECT_THAT(StaffSaveData::CurStoryData(), ElementsAre(1, 1));
  EXPECT_FALSE(Hub()->friendCtr->Object()->IsActive()) << "the companion would meet herself";
  ASSERT_TRUE(TapThrough());
  EXPECT_TRUE(Hub()->friendCtr->Object()->IsActive());
  ExpectAllGivenBack();
}

// Four runs cover both kinds of card and both saved states of story 2. The finger starts on the
// first card and follows the chosen one, but it doesn't bind the player: the third card is bought
// while the finger still points at the second.
TEST_F(StoryChoice, TheFirstPurchaseWorksWithBothKindsOfCardAndAnyOfThem) {
  for (const bool isHotel : {true, false}) {
    for (const int state : {0, 1}) {
      SCOPED_TRACE(Concat("hotel ", isHotel, ", state ", state));
      PrepareSave(0);
      NewSave(2, 100);
      StaffSaveData::SetStoryStatus(2, state);
      ABTestSetting::IsHotelMode = isHotel;
      EnterWithStories();
      ASSERT_TRUE(TapUntil(IsChoosing));
      RunFor(1);
      EXPECT_FALSE(TapOn("btn_close"));
      // The control is asked for again at each check, because the guide moves on when another card
      // is chosen.
      const auto control = [] { return StaffView_Guide::Shown()->Control(); };
      EXPECT_EQ(control(), engine::FindControl("card1/btn_select"));
      ASSERT_TRUE(TapOn("card2/normal"));
      Frames(2);
      EXPECT_EQ(control(), engine::FindControl("card2/btn_select"));
      ASSERT_TRUE(TapOn("card3/btn_select"));
      // The HUD is checked at every poll, not just at the end, so that even a short appearance
      // between the two stories fails the test.
      ASSERT_TRUE(RunUntil([] {
        EXPECT_FALSE(HudShows()) << "the player could leave before the next story";
        return StaffStoryManager::IsPlaying(3);
      }));
      ASSERT_TRUE(TapThrough());
      EXPECT_TRUE(StaffStoryManager::IsPlaying(3));
      EXPECT_TRUE(Room(kLiving)->IsUsing(kFloor, 3));
    }
  }
}

TEST_F(StoryChoice, TheStreetsBarriersAreUpForTheCarAndDownAfterwards) {
  // The y of a boom's forward direction tells its angle: 1 is straight up and 0 is level. The
  // count is checked as well, since the loop would pass without a single boom.
  const auto expectTipsAt = [](float height) {
    const std::vector booms = House()->houseTrans->GetAllInChildren<RoadBarrier>();
    EXPECT_EQ(booms.size(), 4);
    for (const RoadBarrier* boom : booms) EXPECT_NEAR(boom->Object()->Forward().y, height, 0.01f);
  };
  NewSave(1, 0);
  EnterWithStories();
  ASSERT_TRUE(RunUntil([] { return StaffStoryManager::IsPlaying(); }));
  RunFor(0.25f);
  expectTipsAt(1);
  KeepPicture("barriers_up");
  // Skipping must lower the booms too, not only a story that was watched to its end.
  Stories().SkipStory();
  RunFor(1.5f);
  expectTipsAt(0);
}

TEST_F(StoryChoice, TheOldOwnerWavesToHisGuestAndTheTalkWaitsForTheCarToLeave) {
  NewSave(1, 0);
  EnterWithStories();
  ASSERT_TRUE(RunUntil([] { return StaffStoryManager::IsPlaying(); }));
  const SceneObject* story = Stories().currentStory->Object();
  const auto waves = [owner = story->NeedChild("old_owner")] {
    return owner->Need<StaffAnimatorController>()->AniState() == ERoleAniStatus::Wave;
  };
  // The player's figure stays hidden at the start and must be there by the time the owner waves.
  EXPECT_FALSE(Hub()->roleLogic->Object()->IsActive());
  ASSERT_TRUE(RunUntil(waves));
  EXPECT_TRUE(Hub()->roleLogic->Object()->IsActive());
  RunFor(1.9f);
  EXPECT_TRUE(waves());
  ASSERT_TRUE(RunUntil([] { return StaffView_Dialog::Shown() != nullptr; }));
  EXPECT_FALSE(waves());
  // A screen position left of 0 is outside the picture, so the car is gone when the talk begins.
  EXPECT_LT(Hub()->main_camera->WorldToScreen(story->NeedChild("car")->Position()).x, 0);
}

TEST_F(StoryChoice, TheCameraStaysOnThemWhileTheCouponsFly) {
  NewSave(9, 0);
  StaffSaveData::SaveFunctionUnlock(EFunction::女友系统);
  EnterWithStories();
  Stories().CreateStory("GetAdsCoupon", 1);
  const auto says = [](std::string_view piece) {
    const Ref<StaffView_Dialog> dialog = StaffView_Dialog::Shown();
    return dialog && dialog->_text->GetText().find(piece) != std::string::npos;
  };
  ASSERT_TRUE(TapUntil([&] { return says("拿着"); }));
  RunFor(1);  // until the camera has come to rest
  const auto height = [] { return Hub()->main_camera->Object()->Position().y; };
  const float before = height();
  // The height is compared at every poll between the two lines, so a camera that leaves and comes
  // back in time is caught as well.
  ASSERT_TRUE(TapUntil([&] {
    EXPECT_NEAR(height(), before, 0.1f);
    return says("有了它");
  }));
}

TEST_F(StoryChoice, NoneBeginsOnTheWayToWork) {
  NewSave(9, 0);
  EnterWithStories();
  // The tap is repeated until the play button accepts it. From then on a new story must be
  // refused.
  ASSERT_TRUE(RunUntil([&] { return TapOn("btnPlay"); }));
  Stories().CreateStory("ReadyToHouse2", 1);
  EXPECT_FALSE(StaffStoryManager::IsPlaying());
}

class StoryViews : public StoryTestBase {
 protected:
  StoryViews() { EnterAndWait(); }

  static SceneObject* Player() { return Hub()->roleLogic->Object(); }
  static engine::Text& Line() { return *StaffView_Dialog::Instance()->_text; }
  void TapScreen() { Tap({540, 400}); }

  // Counts the callbacks. Where several could run, each adds a different amount, so that the total
  // tells which of them did.
  int calls_ = 0;
};

// The first tap completes a line that is still being typed, and the next one leaves it. The second
// line belongs to the NPC, for whom null is passed, so the talk goes from the first line straight
// to the third.
TEST_F(StoryViews, ALineTypesForASecondAndEachTapGoesOneStepOn) {
  const StoryLines lines{
      {EStoryRole::Major, "一二三四五六七八九十"}, {EStoryRole::NPC, "没有人"}, {EStoryRole::Major, "完"}};
  StaffStoryDialog::Dialog(Player(), nullptr, lines, 0, [&] { ++calls_; });
  RunFor(0.8f);
  EXPECT_NEAR(Line().VisibleLetters(), 5, 1);
  TapScreen();
  EXPECT_EQ(Line().VisibleLetters(), engine::Text::kAllLetters);
  RunFor(3);
  EXPECT_EQ(Line().GetText(), lines[0].Content) << "it must wait for the second tap";

  // Only the first of these five taps may count. If the others did, they would also finish the
  // last line and call back too early.
  for (int tap = 0; tap < 5; ++tap) TapScreen();  // taps while the bubble closes must not count
  EXPECT_FALSE(engine::FindControl("StaffView_Dialog/next"));
  RunFor(3);
  EXPECT_EQ(Line().GetText(), "完") << "the line of an absent actor must be left out";
  EXPECT_EQ(calls_, 0);
  TapScreen();
  RunFor(1.1f);
  EXPECT_EQ(calls_, 1);
  ExpectAllGivenBack();
}

TEST_F(StoryViews, TheBubbleAppearsWithItsFirstLetters) {
  StaffStoryDialog::Dialog(Player(), "一二三四五六七八九十", {});
  SceneObject* root = Line().Object()->Parent()->Parent();
  const auto& fade = *root->GetOrAdd<engine::CanvasGroup>();
  float empty = 0;
  // Adds up the time in which the bubble is more than half visible but still without letters.
  for (float time = 0; time < 1; time += Time::FrameSeconds(), Frames())
    if (fade.Alpha() > 0.5f && Line().VisibleLetters() == 0) empty += Time::FrameSeconds();
  EXPECT_LT(empty, 0.2f);
  EXPECT_EQ(fade.Alpha(), 1);
}

// The callbacks add 10, 1 and 100. A total of 1 proves that only the second ran: the first was
// replaced and the third hidden before its end.
TEST_F(StoryViews, ALineThatIsReplacedOrHiddenNeverCallsBack) {
  StaffStoryDialog::Dialog(Player(), "一", [&] { calls_ += 10; });
  StaffStoryDialog::Dialog(Player(), "二", [&] { ++calls_; });
  ASSERT_TRUE(TapUntil([&] { return calls_ > 0; }));
  StaffStoryDialog::Dialog(Player(), "三", [&] { calls_ += 100; });
  StaffStoryDialog::HideDialog();
  RunFor(1.1f);
  EXPECT_EQ(calls_, 1);
  EXPECT_FALSE(StaffView_Dialog::Shown());
}

TEST_F(StoryViews, ASpeakersMouthMovesOnlyWhileTheLettersAppear) {
  const SceneObject* openMouth = Player()->NeedInChildren("mouth_open");
  const auto framesOpen = [&](float seconds) {
    int frames = 0;
    for (float time = 0; time < seconds; time += Time::FrameSeconds(), Frames()) {
      // The open mouth is moved forward to be seen, so its depth tells whether it shows in this
      // frame.
      if (openMouth->LocalPosition().z > 0.19f) ++frames;
    }
    return frames;
  };
  StaffStoryDialog::Dialog(Player(), "一二三四五六七八九十", {});
  EXPECT_GT(framesOpen(1.3f), 10);
  // Lets the last movement end. The bubble then stays, as nobody taps, but the mouth must rest.
  RunFor(0.3f);
  EXPECT_EQ(framesOpen(2), 0);
}

TEST_F(StoryViews, OnlyTheGuidedControlTakesATapAndItGoesBackToItsPlace) {
  const Ref<SceneObject> settings = StaffView_MainUI::UI_LeftUpPanel->settingBtn;
  const Ref<SceneObject> panel = settings->Parent();
  const int index = settings->Index();
  const Vec2 fromCorner = settings->Need<engine::Rectangle>()->AnchoredPosition();
  const Ref<StaffView_Guide> guide = StaffView_Guide::Instance();
  guide->ShowForceGuide(settings, [&] { ++calls_; });
  // The screen changes its size during the guide, so the button must return to its distance from
  // the panel's corner. A remembered screen position would be wrong by now.
  engine::Screen::SetSize(1536, 2048);
  Frames(2);
  EXPECT_FALSE(TapOn("btnPlay"));
  const Vec2 guidedAt = engine::ScreenPositionOf(settings).value();

  ASSERT_TRUE(TapOn(settings));
  // Ending the guide after its control was tapped must not run the callback a second time.
  guide->ExitGuide();
  EXPECT_EQ(calls_, 1);
  EXPECT_TRUE(StaffView_MainUI::View_Setting->IsActive());
  EXPECT_TRUE(settings->Parent() == panel && settings->Index() == index);
  EXPECT_LT(Distance(settings->Need<engine::Rectangle>()->AnchoredPosition(), fromCorner), 0.1f);
  EXPECT_LT(Distance(engine::ScreenPositionOf(settings).value(), guidedAt), 2);
}

TEST_F(StoryViews, AGuideMayBeginTheNextAndEndsWithItsControl) {
  const Ref<SceneObject> play = StaffView_MainUI::UI_ButtonDownProp->btnPlay;
  const Ref<SceneObject> eye = engine::FindControl("tips/eye"),
                         houses = engine::FindControl("houseSwitchBtn");
  const Ref<StaffView_Guide> guide = StaffView_Guide::Instance();
  // The second guide ends the first, whose callback hides `eye`. The second must show `eye` again.
  guide->ShowWeakGuide(play, [&] { eye->SetActive(false); });
  // The callback itself starts a third guide. The second must therefore be finished before it
  // calls back, or its clearing up would end the new guide.
  guide->ShowForceGuide(eye, [&] { guide->ShowForceGuide(houses, [&] { ++calls_; }); });
  Frames(2);
  ASSERT_TRUE(TapOn(eye));
  EXPECT_EQ(guide->Control(), houses.Get());

  // A guide whose control disappears must end and call back, or the player would be stuck with
  // nothing to tap.
  Destroy(houses);
  Frames(2);
  EXPECT_EQ(calls_, 1);
  EXPECT_TRUE(play->IsWithin(StaffView_MainUI::Instance()->Object()));
  ExpectAllGivenBack();
}

}  // namespace
