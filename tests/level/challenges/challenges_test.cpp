// The three challenges on shipped lawns, each won and lost.
#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/texture.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/launch_coms.h"
#include "level/challenges/game_task_flower.h"
#include "level/challenges/game_task_sleep_man.h"
#include "level/challenges/open_params_game_task.h"
#include "level/companions/ai_signals.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/skills/skill_buff_manager.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"
#include "support/day_test.h"
#include "support/tables.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

using Face = View_GameTaskPopup::Face;

constexpr int kFlowerDay = 11, kDogDay = 18;  // lawns with places for flowers and for a dog
constexpr int kWhiteGift = 2001, kGreenGift = 2002;

// Opens a day with a chosen challenge and plays it by walking, tapping and waiting. Helpers that
// can fail return bool, because an ASSERT can only leave a void function; the tests wrap them in
// ASSERT_TRUE.
class Challenges : public DayTest {
 protected:
  Challenges() { engine::Screen::SetSize(540, 960); }

  // Destroys a box that is open, then gives the greeting up to 20 seconds. It makes no step
  // itself, so tests can still look at what waits for the first one.
  [[nodiscard]] bool GetControl() {
    if (Box()) DestroyNow(Box()->Object());
    return WorkUntil([] { return Player().metRoomMaster && Hud().OperateTips->IsActive(); }, 20);
  }
  // The short walk is the first step, the one that sets beginWork. Its result is returned so that
  // a test stops here if the work hasn't begun.
  [[nodiscard]] bool BeginWork() {
    if (!GetControl()) return false;
    Walk("s", 0.1f);
    return Player().beginWork;
  }
  // One minute is short enough for a test to let the clock run out.
  [[nodiscard]] bool OpenDayAgainstTheClock() {
    SetChallenge(1, Constants_GameTaskType::限时, kWhiteGift, /*giftCount=*/2, /*minutes=*/1);
    return OpenDay(1);
  }
  [[nodiscard]] bool OpenDayWithFlowers() {
    SetChallenge(kFlowerDay, Constants_GameTaskType::花花点位, kWhiteGift, /*giftCount=*/1);
    return OpenDay(kFlowerDay);
  }
  [[nodiscard]] bool OpenDayWithDog(Party party = Party::Alone) {
    SetChallenge(kDogDay, Constants_GameTaskType::瞌睡点位, kGreenGift, /*giftCount=*/1);
    return OpenDay(kDogDay, party);
  }

  // Sets the position directly instead of walking, which keeps the way there out of the test.
  void StandAt(Vec3 place, float seconds) {
    Player().MoveCtr()->ForceSettingPosition(place);
    RunFor(seconds);
  }
  // The sound is sampled 0.2 seconds after arrival and kept in isSquashHeard, since another 0.4
  // seconds pass before the test can look.
  void Trample(int flower) {
    const Ref<SceneObject> spots = Task<GameTaskCom_Flower>()->flowerPosContainerTs;
    StandAt(spots->NeedChild(flower)->Position(), 0.2f);
    isSquashHeard = Sounds("花被踩扁");
    RunFor(0.4f);
  }
  // Tramples as many flowers as the challenge forgives, from the start of the row.
  void TrampleAllThatAreForgiven() {
    for (int flower = 0; flower < MostForgiven(); ++flower) Trample(flower);
  }
  void TrampleOneTooMany() {
    TrampleAllThatAreForgiven();
    Trample(MostForgiven());
  }
  // The largest loss that stays below the failing percentage. It takes the ceiling minus one and
  // not the floor, because reaching the percentage exactly already loses. With 8 flowers and 50
  // percent, 50 / 100 * 8 = 4, so 3 are forgiven; with 30 percent, 2.4 rounds up to 3, so 2 are.
  static int MostForgiven() {
    const int flowers = Task<GameTaskCom_Flower>()->flowerPosContainerTs->ChildCount();
    return CeilToInt(GameTaskHandler::op_gameTask()->flowerFailedPercent / 100 * flowers) - 1;
  }
  // One round is a quarter of a second each way, so he makes steps for half a second and ends
  // about where he began, still near the dog.
  void PaceBesideTheDog(int rounds) {
    StandAt(Dog()->Object()->Position() - kForward * 1.5f, 0);
    for (int i = 0; i < rounds; ++i) {
      for (const char* key : {"a", "d"}) Walk(key, 0.25f);
    }
  }

  // Ends the day and counts the gift where it is kept, at home; a count of 0 stands for a lost
  // challenge. A failed ASSERT leaves only this method and not the test, so call it last.
  void ExpectGiftAtHome(int gift, int count) {
    ASSERT_TRUE(PressFinish());
    RunFor(3);
    EXPECT_FALSE(Sounds("房主任务_狗"));
    Hud().CloseGame();
    ASSERT_TRUE(ComeHome());
    Frames(2);
    EXPECT_EQ(ItemDataSystem::GetStackCount(gift), count);
    EXPECT_FALSE(Popup());
  }

  // Looks the com up anew on each call, so that no test holds on to one from before a retry or
  // relaunch.
  template <class T>
  static Ref<T> Task() {
    return LaunchComs::GetCom<GameTaskHandler>()->gameTaskLaunchCom->Get<T>();
  }
  static Ref<GameTaskObjCom_SleepMan> Dog() {
    return Task<GameTaskCom_SleepMan>()->sleepDogTs->Need<GameTaskObjCom_SleepMan>();
  }
  static Ref<View_GameTaskPopup> Popup() { return UI::getView<View_GameTaskPopup>(); }
  // The value of the enum serves as the child's index, so the icons must stay in the order of
  // Face.
  static bool Shows(Face face) {
    return Popup()->flowerIconContainerTs->NeedChild(static_cast<int>(face))->IsActive();
  }
  static std::string PictureOnCard() { return Popup()->img_bigWindowIcon->GetSprite()->address; }
  // Goes by the retry button of the fail view, so it tells whether that view is there and not what
  // the challenge has stored.
  static bool IsLost() { return engine::FindControl("View_GameTaskChallengeFail/retry") != nullptr; }
  static std::string Clock() { return Popup()->txt_timeCountDown_small->GetText(); }

  bool isSquashHeard = false;
};

TEST_F(Challenges, AFewTrampledFlowersAreForgiven) {
  ASSERT_TRUE(OpenDayWithFlowers());
  ASSERT_TRUE(RunUntil([] { return Level().cameraNode->Vcam_GameTask_Flower->IsActive(); }));
  RunFor(1.2f);
  KeepPicture("flowers_1_shown");
  EXPECT_EQ(PictureOnCard(), "Assets/Greenhold/challenges/flower.png");
  ASSERT_TRUE(BeginWork());
  Trample(0);
  EXPECT_TRUE(isSquashHeard);
  // The same flower again: one that is already flat must neither sound nor count twice.
  Trample(0);
  EXPECT_FALSE(isSquashHeard);
  EXPECT_TRUE(Shows(Face::Calm));
  // Begins at flower 0 once more, so the total is exactly the forgiven number and not one above
  // it.
  TrampleAllThatAreForgiven();
  EXPECT_TRUE(Shows(Face::Worried));
  RunFor(1);
  KeepPicture("flowers_2_trampled");
  // The 8 is the number of flowers on this lawn. If 3 are forgiven, 1 - 3 / 8 = 0.625 must be
  // left.
  EXPECT_EQ(Task<GameTaskCom_Flower>()->existFlowerPercent(), 1 - MostForgiven() / 8.f);
  ExpectGiftAtHome(kWhiteGift, 1);
}

TEST_F(Challenges, FlowersLeaveTheWayStraightAheadFree) {
  std::vector<int> days;
  // The level table is read before any day is opened, so Init has to come first.
  SceneCommon::Init();
  for (const 新关卡表_Entity& day : NewConfig::data_Level().Level) {
    // Only the ids are kept, so the second loop holds nothing of the tables across a Relaunch.
    if (day.task_type == Constants_GameTaskType::花花点位) days.push_back(day.id);
  }
  for (const int day : days) {
    SCOPED_TRACE(day);
    Relaunch();
    // Uses GetControl and not BeginWork, whose short walk back would shift the start of the
    // straight line.
    ASSERT_TRUE(OpenDay(day) && GetControl());
    Walk("w", 4);
    EXPECT_EQ(Task<GameTaskCom_Flower>()->existFlowerPercent(), 1) << Where();
  }
}

TEST_F(Challenges, TheCardIsLargeUntilASecondAfterHisFirstStep) {
  ASSERT_TRUE(OpenDayWithFlowers() && GetControl());
  const engine::Animator& window = *Popup()->animator_PopWindow;
  // Ten seconds without a step show that the card waits for the step and not for a time.
  RunFor(10);
  EXPECT_TRUE(window.IsInState("taskpopupShow"));
  Walk("s", 0.1f);
  // Counted from the start of the step, this is 0.8 seconds, still within the second. The next 0.3
  // make it 1.1, and the card must be small.
  RunFor(0.7f);
  EXPECT_TRUE(window.IsInState("taskpopupShow"));
  RunFor(0.3f);
  EXPECT_TRUE(window.IsInState("taskpopupOff"));
}

TEST_F(Challenges, OneFlowerTooManyLosesTheGiftAndTheWorkGoesOn) {
  ASSERT_TRUE(OpenDayWithFlowers() && BeginWork());
  TrampleOneTooMany();
  ASSERT_TRUE(IsLost());
  EXPECT_TRUE(Player().IsFrozen());
  const SceneObject* mouth = Player().ani->Object()->NeedInChildren("mouth");
  // The sad face is the mouth turned upside down, so its up axis points downwards.
  const auto isSad = [&] { return mouth->Up().y < 0; };
  RunFor(0.3f);
  EXPECT_TRUE(isSad());
  KeepPicture("flowers_3_lost");
  ASSERT_TRUE(TapOn("continue"));
  EXPECT_FALSE(Player().IsFrozen());
  // Gives the face time to change back after the view has closed.
  RunFor(0.3f);
  EXPECT_FALSE(isSad());

  // A tap opens the large window. The window is stamped as lost, and closes a second after the next touch.
  RunFor(1);
  ASSERT_TRUE(TapOn(Popup()->clickArea_small));
  EXPECT_TRUE(RunUntil([] { return Sounds("敲章"); }, 2));
  RunFor(2);
  EXPECT_TRUE(Popup()->animator_bigWindowSuccessOrFail->IsInState("TagNo"));
  EXPECT_TRUE(Popup()->animator_PopWindow->IsInState("taskpopupOn"));
  EXPECT_FALSE(Hud().SkillBuffPopup->IsActive()) << "it would cover the card";
  KeepPicture("flowers_4_stamp");
  Tap({270, 300});
  RunFor(1.1f);
  EXPECT_TRUE(Popup()->animator_PopWindow->IsInState("taskpopupOff"));
  ExpectGiftAtHome(kWhiteGift, 0);
}

TEST_F(Challenges, ARetryBeginsTheDayAnewAndItsGiftCanStillBeWon) {
  ASSERT_TRUE(OpenDayWithFlowers() && BeginWork());
  TrampleOneTooMany();
  // Refers to the player of the first try and turns false once he is destroyed. Without it,
  // gameStart could still answer for the old day and the wait would end too early.
  const Ref<Src_PlayerControl> first = &Player();
  ASSERT_TRUE(TapTwice("retry"));
  ASSERT_TRUE(RunUntil([&] { return !first && GameManager::gameStart(); }));
  ASSERT_TRUE(BeginWork());
  // Once for the opened day and once for the retry; a third would mean that the scene was built
  // again needlessly.
  EXPECT_EQ(TimesLogged("PlayManager Awake"), 2);
  EXPECT_EQ(GameData::CurrLevel(), kFlowerDay);
  EXPECT_EQ(Task<GameTaskCom_Flower>()->existFlowerPercent(), 1);
  ExpectGiftAtHome(kWhiteGift, 1);
}

TEST_F(Challenges, NoFlowerIsTrampledOnceTheWorkIsDone) {
  ASSERT_TRUE(OpenDayWithFlowers() && BeginWork());
  TrampleAllThatAreForgiven();
  // The work ends while a single further flower would lose the challenge. He is then put on
  // exactly that flower, and the gift must still be due.
  Step().Success();
  RunFor(1);
  Player().Object()->SetPosition(
      Task<GameTaskCom_Flower>()->flowerPosContainerTs->NeedChild(MostForgiven())->Position());
  ASSERT_TRUE(WorkUntil([] { return Result() != nullptr; }, 10));
  EXPECT_TRUE(LaunchComs::GetCom<GameTaskHandler>()->needSendToMeta);
}

TEST_F(Challenges, ADayWithoutFlowerSpotsHasNoChallenge) {
  // Day 1 has no places for flowers, so the challenge named in the table is dropped without a
  // card, and finishing brings no gift.
  SetChallenge(1, Constants_GameTaskType::花花点位, kWhiteGift, /*giftCount=*/1);
  ASSERT_TRUE(OpenDay(1) && BeginWork());
  EXPECT_FALSE(Popup());
  ExpectGiftAtHome(kWhiteGift, 0);
}

TEST_F(Challenges, TheDogStirsAtStepsAndSleepsOnWhenItIsQuiet) {
  ASSERT_TRUE(OpenDayWithDog());
  ASSERT_TRUE(RunUntil([] { return Level().cameraNode->Vcam_GameTask_SleepMan->IsActive(); }));
  RunFor(1.2f);
  KeepPicture("dog_1_shown");
  EXPECT_EQ(PictureOnCard(), "Assets/Greenhold/challenges/dog.png");
  ASSERT_TRUE(BeginWork());
  StandAt(Dog()->Object()->Position() - kForward * 1.5f, 1.5f);
  EXPECT_EQ(Dog()->wakePercent, 0) << "standing still must make no noise";
  EXPECT_TRUE(Sounds("狗睡眠"));
  // Four rounds are two seconds of steps and take the dog about half way.
  PaceBesideTheDog(4);
  EXPECT_NEAR(Dog()->wakePercent, 50, 10);
  EXPECT_TRUE(Sounds("狗警觉"));
  KeepPicture("dog_2_stirs");
  // Far from the dog the noise dies away: 0.7 seconds here and 1.8 below are enough to go from
  // about 50 back to nothing.
  StandAt({-4, 0, -8}, 0.7f);
  const SceneObject* bar = Dog()->NeedInChildren<View_SleepMan>()->PopNode->NeedChild("bar");
  const engine::Rect screen{{}, engine::Screen::Size()}, box = bar->Need<engine::Rectangle>()->Local();
  // Two opposite corners on the screen suffice, since they bound the whole bar.
  for (const Vec2 corner : {box.min, box.max})
    EXPECT_TRUE(screen.Contains(*engine::LocalToScreen(bar, corner)))
        << "the bar must stay on the screen even if the dog isn't";
  RunFor(1.8f);
  EXPECT_LE(Dog()->wakePercent, 0);
  // The dog has calmed down, but the face on the card stays worried.
  EXPECT_TRUE(Shows(Face::Worried));

  PaceBesideTheDog(2);
  StandAt(Dog()->Object()->Position() - kRight * 3.5f, 0.6f);
  KeepPicture("dog_2_at_his_right");
  // Gives the place as a share of the screen's width, so the tolerance of 0.01 is one hundredth of
  // the width.
  const auto across = [](const SceneObject* object) {
    return engine::Camera::Main()->WorldToScreen(object->Position()).x / engine::Screen::Size().x;
  };
  EXPECT_NEAR(across(bar), across(Dog()->Object()), 0.01f) << "the bar must stay above the dog";

  SkillBuffManager::Instance()->Item(ESkillBuffType::属性提升)->ChangeStatus(ESkillItemLiveState::Using);
  // At the rate seen above, two rounds would bring about 25, so a value of 0 or less shows that
  // the boost swallows the steps.
  PaceBesideTheDog(2);
  EXPECT_LE(Dog()->wakePercent, 0) << "the boost is silent";
  ExpectGiftAtHome(kGreenGift, 1);
}

TEST_F(Challenges, TheWokenDogChasesThePlayerAndTheGiftIsLost) {
  ASSERT_TRUE(OpenDayWithDog() && BeginWork());
  // Ten rounds are five seconds of steps, more than twice what brought the dog to about 50 in the
  // test before.
  PaceBesideTheDog(10);
  ASSERT_TRUE(RunUntil(IsLost, 2));
  ASSERT_TRUE(TapOn("continue"));
  // Puts him far away, so the gap can only fall below 2.6 if the dog really runs after him.
  StandAt({-4, 0, -8}, 0);
  const auto gap = [] { return Distance(Dog()->Object()->Position(), Player().Object()->Position()); };
  ASSERT_TRUE(RunUntil([&] { return Sounds("狗生气跑动"); }, 10));
  ASSERT_TRUE(RunUntil([&] { return gap() < 2.6f; }, 10));
  RunFor(1);
  EXPECT_TRUE(Dog()->NeedInChildren<engine::Animator>()->IsInState("Dog_bark"));
  EXPECT_TRUE(Sounds("狗生气静止"));
  KeepPicture("dog_3_barks");
  ExpectGiftAtHome(kGreenGift, 0);
}

TEST_F(Challenges, ThePartyHoldsStillBeforeTheDogWakes) {
  ASSERT_TRUE(OpenDayWithDog(Party::Everybody));
  LetHimWork();
  ASSERT_TRUE(WorkUntil([] { return Step().progress > 0.05f; }));
  const Ref<Src_PlayerControl> companion = Player().listEmployee.front();
  companion->MoveCtr()->ForceSettingPosition(Dog()->Object()->Position() - kForward * 1.2f);
  // Sets the percentage by hand so that the companion, placed close to the dog, has to react
  // within two seconds without a long approach.
  Dog()->wakePercent = 49;
  ASSERT_TRUE(RunUntil([&] { return companion->Get<AIInterruptCom_SleepMan90>() != nullptr; }, 2));
  RunFor(0.5f);
  EXPECT_FALSE(companion->isMoving());
  // Holding still must not last for good: the party has to get half of the first part done, and
  // the dog must have slept through it.
  ASSERT_TRUE(WorkUntil([] { return Step().progressPart1 >= 0.5f; })) << Where();
  EXPECT_FALSE(*GameTaskLaunchCom_SleepMan::isWaked);
}

TEST_F(Challenges, PressingFinishInTimeBeatsTheClock) {
  ASSERT_TRUE(OpenDayAgainstTheClock() && GetControl());
  // Two seconds without a step would already show on a clock that ran.
  RunFor(2);
  KeepPicture("clock_1_shown");
  EXPECT_EQ(PictureOnCard(), "Assets/Greenhold/challenges/clock.png");
  EXPECT_EQ(Clock(), "01:00") << "the clock must wait for the first step";
  // The angle brackets belong to the tags around the number, so this also checks that the
  // percentage is set off from the other words.
  EXPECT_THAT(Popup()->txt_tasking->GetText(), HasSubstr(">80%<"));
  TakeTheStick();
  ASSERT_TRUE(WorkUntilFinishShows());
  RunFor(0.1f);
  EXPECT_TRUE(Popup()->txt_taskFinished->Object()->IsActiveSelf());
  RunFor(0.8f);
  KeepPicture("clock_2_won");
  ExpectGiftAtHome(kWhiteGift, 2);
}

TEST_F(Challenges, TheClockStopsBehindTheSettingsAndRunsOut) {
  ASSERT_TRUE(OpenDayAgainstTheClock() && BeginWork());
  // With the first step of 0.1 seconds, about 1.6 have passed. The 58.4 left are rounded up to 59.
  RunFor(1.5f);
  EXPECT_EQ(Clock(), "00:59");
  ASSERT_TRUE(TapOn("gear"));
  RunFor(5);
  EXPECT_EQ(Clock(), "00:59");
  ASSERT_TRUE(TapOn("Panel_Setting/close"));
  // Time behind the settings doesn't count, so about 38.6 seconds are used and 21.4 left. Three
  // seconds later 18.4 are left, and the face must have changed in between.
  RunFor(37);
  EXPECT_TRUE(Shows(Face::Calm));
  RunFor(3);
  EXPECT_TRUE(Shows(Face::Worried));
  KeepPicture("clock_3_late");
  ASSERT_TRUE(RunUntil(IsLost, 20));
  EXPECT_EQ(Clock(), "00:00");
  // Losing doesn't end the day: the work can still be finished, only the gift is gone.
  TakeTheStick();
  ASSERT_TRUE(WorkUntilFinishShows());
  ExpectGiftAtHome(kWhiteGift, 0);
}

// Opens the card during the work, when the challenge ends, and afterwards.
TEST_F(Challenges, TheCardClosesWheneverItWasOpened) {
  ASSERT_TRUE(OpenDayAgainstTheClock() && BeginWork());
  const auto isIn = [](std::string_view state) { return Popup()->animator_PopWindow->IsInState(state); };
  // The card closes a second after a touch, so 1.2 seconds are just enough.
  const auto closes = [&] {
    Tap({270, 600});
    RunFor(1.2f);
    return isIn("taskpopupOff");
  };
  const auto opensAndCloses = [&] {
    if (!TapOn(Popup()->clickArea_small)) return false;
    RunFor(2);
    return isIn("taskpopupOn") && closes();
  };
  RunFor(1.5f);
  EXPECT_TRUE(opensAndCloses());

  // Leaves the card open while the clock runs out; 70 seconds are more than the whole minute.
  ASSERT_TRUE(TapOn(Popup()->clickArea_small));
  ASSERT_TRUE(RunUntil(IsLost, 70));
  ASSERT_TRUE(TapOn("continue"));
  RunFor(2);
  // The card may have closed along with the fail view. If it hasn't, a touch must still close it.
  EXPECT_TRUE(isIn("taskpopupOff") || closes());
  for (int time = 0; time < 2; ++time) EXPECT_TRUE(opensAndCloses());

  // Opens the card just before the work succeeds, so that the success has to close it by itself.
  ASSERT_TRUE(TapOn(Popup()->clickArea_small));
  RunFor(0.5f);
  Step().Success();
  RunFor(1);
  EXPECT_TRUE(isIn("taskpopupOff")) << "it would cover the cheering faces";
  // The tap may find nothing to hit, so its result is dropped; what counts is that the card stays
  // closed.
  std::ignore = TapOn(Popup()->clickArea_small);
  RunFor(0.5f);
  EXPECT_TRUE(isIn("taskpopupOff"));
  ASSERT_TRUE(RunUntil([] { return Result() != nullptr; }, 10));
  RunFor(0.1f);
  EXPECT_FALSE(Popup());
}

TEST_F(Challenges, TheBoostForTheDayStaysAndTheCardOnlyCoversIt) {
  ASSERT_TRUE(OpenDayWithFlowers() && BeginWork());
  const auto isOffered = [] { return Hud().SkillBuffPopup->IsActive(); };
  ASSERT_TRUE(RunUntil(isOffered, 5));
  // A long wait, to show that the offer doesn't go away by itself.
  RunFor(15);
  ASSERT_TRUE(isOffered());
  ASSERT_TRUE(TapOn(Popup()->clickArea_small));
  RunFor(1);
  EXPECT_FALSE(isOffered());
  KeepPicture("card_over_offer");
  // This touch closes the card, after which the covered offer must come back without being earned
  // anew.
  Tap({270, 600});
  RunFor(2);
  ASSERT_TRUE(isOffered());
  ASSERT_TRUE(TapOn("SkillBuffPopup/close"));
  RunFor(1);
  EXPECT_FALSE(isOffered());
}

TEST_F(Challenges, TheBoostForTheDayTakesOverFromOneThatRuns) {
  SetLawnDays();
  ASSERT_TRUE(OpenDay(4, Party::Alone, [] { ItemDataSystem::AddStackableItem(103, 1); }));
  if (Box()) DestroyNow(Box()->Object());
  ASSERT_TRUE(PassGreeting());
  Walk("a", 0.2f);
  ASSERT_TRUE(RunUntil([] { return Hud().SkillBuffPopup->IsActive(); }, 5));
  SkillBuffItem& boost = *SkillBuffManager::Instance()->Item(ESkillBuffType::属性提升);
  // Starts the boost the ordinary way, so that the collected one meets a boost that is already
  // running.
  SkillBuffManager::Instance()->Using(ESkillBuffType::属性提升);
  RunFor(1);
  ASSERT_TRUE(boost.IsUsing());
  ASSERT_TRUE(TapOn("SkillBuffPopup/collect"));
  RunFor(3);
  EXPECT_FALSE(Hud().SkillBuffPopup->IsActive());
  // Infinity means that the boost no longer runs down. The collected one must take effect at once
  // and not go into the stock, so the count is 0.
  EXPECT_EQ(boost.remainTime(), INFINITY);
  EXPECT_EQ(boost.TotalCount(), 0);
}

TEST_F(Challenges, TheBoostForTheDayIsOfferedFromDayFourOnceHeIsAtWork) {
  SetLawnDays();
  ASSERT_TRUE(OpenDay(3));
  EXPECT_FALSE(Hud().SkillBuffPopup->IsActive());
  Relaunch();
  SetLawnDays();
  const auto neverFoundOne = [] {
    GameData::SaveSkillBuffPopWindowDic({{ESkillBuffType::属性提升, true}});
    StaffSaveData::CoinsIncrease(5);
  };
  ASSERT_TRUE(OpenDay(4, Party::Alone, neverFoundOne));
  if (Box()) DestroyNow(Box()->Object());
  ASSERT_TRUE(HearGreeting());
  RunFor(4);
  EXPECT_FALSE(Hud().SkillBuffPopup->IsActive()) << "it must not interrupt the greeting";
  Walk("a", 0.2f);
  // About 2.7 seconds after the step began there is no offer yet; 0.8 seconds later it is in the
  // picture.
  RunFor(2.5f);
  EXPECT_FALSE(Hud().SkillBuffPopup->IsActive());
  RunFor(0.8f);
  KeepPicture("boost_offer");
  const Vec2 coins = *engine::ScreenPositionOf(View_GoldAndDiamondUI::Instance()->coins_Obj);
  EXPECT_LT(engine::ScreenPositionOf(Hud().SkillBuffPopup->NeedChild("close"))->y, coins.y - 80);
  const Vec3 from = Player().Object()->Position();
  // The press starts on the card and is held 240 further right, so he would stand still if the
  // card kept the touch to itself.
  Press({320, 1480});  // on the card
  DragTo({400, 1480});
  DragTo({560, 1480});
  RunFor(0.4f);
  Release();
  EXPECT_GT(Player().Object()->Position().x, from.x + 0.5f) << "the stick must also work through the card";
  const float capacity = Player().capacity;
  // The cancelled advert comes first, because the second turn needs the offer to be there still.
  for (const auto outcome : {engine::AdvertOutcome::Cancelled, engine::AdvertOutcome::Earned}) {
    Adverts().outcome = outcome;
    ASSERT_TRUE(TapOn("SkillBuffPopup/collect")) << "a cancelled advert must not remove the offer";
    RunFor(outcome == engine::AdvertOutcome::Earned ? 2.5f : 12);
  }
  EXPECT_FALSE(Hud().SkillBuffPopup->IsActive());
  // After 40 more seconds the capacity must still exceed the value read before the adverts.
  RunFor(40);
  EXPECT_GT(Player().capacity, capacity);
}

}  // namespace
