/*
 * Follows the owner of the lawn from the greeting to the player's first step and beyond, with and
 * without a challenge. A fake challenge takes the place of the real kinds and logs the calls it
 * receives, so their order can be compared with what the owner says. Stand places the player
 * relative to the owner, whose words and wave are read from the scene.
 */
#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/assets/content.h"
#include "engine/interface/text.h"
#include "framework/tessel/launch_coms.h"
#include "level/challenges/game_task_com_house_master_trigger.h"
#include "level/challenges/game_task_handler.h"
#include "level/challenges/staff_task_content.h"
#include "level/layer_manager.h"
#include "support/level_test.h"
#include "support/tables.h"

namespace {

// Global because the challenge is made from its type during the launch, so a test has no object to
// ask.
PerRun<std::vector<std::string>> told;

class Challenge : public IGameTaskLaunchCom {
 public:
  void InitTaskData() override {
    LaunchComs::GetCom<GameTaskHandler>()->SetRoomMasterDialogueContent("快点！");
  }
  void AddView() override { told->push_back("view"); }
  void CameraHandle(std::function<void()> afterHandle) override {
    told->push_back("camera");
    // Holds the continuation back for a second, as a camera's move would, so that a launch that
    // doesn't wait for it shows.
    Delay(this, 1, std::move(afterHandle));
  }
  void ViewLogicBegin() override { told->push_back("begin"); }
};

class CancelledChallenge : public Challenge {
  // Gives up before any view is added. The handler's reference is cleared first, so that it
  // doesn't point to a com about to be destroyed.
  void InitTaskData() override {
    GameTaskHandler::SetLaunchComNull();
    Destroy(this);
  }
};

class HouseMasterTest : public LevelTest {
 protected:
  static SceneObject& Owner() {
    return *Ref(LayerManager::Instance()->RopeLayer->GetInChildren<GameTaskCom_HouseMasterTrigger>())
                ->Object();
  }
  static bool Waves() { return Owner().NeedInChildren<engine::Animator>()->IsInState("animat_HandWave"); }
  static std::string Says() {
    const engine::Text* text = Owner().GetInChildren<engine::Text>();
    return text ? std::string(text->GetText()) : "";
  }
  // Measured from where the owner is at this moment, so a later call follows him if he has walked.
  void Stand(float distanceFromOwner, float seconds) {
    Player().MoveCtr()->ForceSettingPosition(Owner().Position() - kRight * distanceFromOwner);
    RunFor(seconds);
  }
  template <class Kind>
  void EnterWithChallenge() {
    SetChallenge(1, Constants_GameTaskType::限时, /*gift=*/7, /*giftCount=*/2, /*minutes=*/60);
    // Must be set before the level is entered, since the launch picks the challenge from this list
    // by its type.
    GameTaskHandler::kinds = std::vector{GameTaskLaunchComAttribute::Of<Kind>(Constants_GameTaskType::限时)};
    ASSERT_TRUE(EnterLevel());
  }
};

TEST_F(HouseMasterTest, ABubbleWithoutItsScriptIsNamed) {
  // An empty prefab gives a bubble without its script; every error logged must then name the
  // script.
  engine::SetContent("Assets/GameStaff/Prefab/UI/StaffView_TaskContent.prefab", "{}");
  EnterWithChallenge<Challenge>();
  EXPECT_THROW(Vela::Staff::StaffTaskContent::ShowTaskContent(&Owner(), "快点！"), std::runtime_error);
  EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("StaffView_TaskText")));
}

TEST_F(HouseMasterTest, GoesHomeLookingAheadWheneverThePlayerSetsOut) {
  // The pauses let the player set out at different moments of the greeting, during the wave and
  // after it.
  for (const float pause : {0.f, 0.7f, 1.3f, 3.f}) {
    SCOPED_TRACE(pause);
    ASSERT_TRUE(EnterLevel());
    ASSERT_TRUE(HearGreeting());
    RunFor(pause);
    Walk("s", 0.35f);
    const Vec3 start = Owner().Position();
    Stand(0.5f, 0.2f);  // the player runs after the owner
    EXPECT_GT(Distance(Owner().Position(), start), 0.5f);
    // He must look where he goes, within 3 degrees, and not turn round to the player behind him.
    EXPECT_LT(Angle(Owner().Forward(), Owner().Position() - start), 3);
    EXPECT_FALSE(Waves());
    Relaunch();
  }
}

TEST_F(HouseMasterTest, WalksThePlayerUpGreetsHimAndHandsOver) {
  SetChallenge(1, "无");
  ASSERT_TRUE(EnterLevel());
  Frames(2);
  EXPECT_EQ(Says(), "");
  ASSERT_TRUE(HearGreeting());
  EXPECT_NEAR(Distance(Player().Object()->Position(), Owner().Position()), 0.95f, 0.1f);
  EXPECT_EQ(Says(), "草都快高过我啦，帮我剪剪草坪吧！");
  EXPECT_TRUE(Waves());
  EXPECT_FALSE(Player().IsPlannerOn());

  RunFor(1);
  EXPECT_LT(Angle(Owner().Forward(), Flat(Player().Object()->Position() - Owner().Position())), 1);
  RunFor(1);
  EXPECT_FALSE(Waves());
  // Two seconds of waiting don't begin the work; only the step below does.
  EXPECT_FALSE(Player().beginWork);
  Walk("a", 0.5f);
  EXPECT_TRUE(Player().beginWork);
}

TEST_F(HouseMasterTest, SpeaksAgainWheneverThePlayerComesBack) {
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(HearGreeting());
  // 2 is out of the owner's reach and 0.8 within it. Half a second is too short for the bubble to
  // close, while the 1.1 seconds further down are enough.
  Stand(2, 0.5f);
  Stand(0.8f, 2);  // the player is back before the bubble has closed
  EXPECT_NE(Says(), "");
  Stand(2, 1.1f);
  EXPECT_EQ(Says(), "");
  Stand(0.8f, 0.2f);
  EXPECT_NE(Says(), "");
  EXPECT_TRUE(Waves());
  // The search includes inactive objects, so a second bubble would be found even if hidden: the
  // first must be used again.
  EXPECT_EQ(Owner().GetAllInChildren<StaffView_TaskText>(true).size(), 1);
  EXPECT_FALSE(Player().IsPlannerOn());
  Step().Success();
  Frames();
  EXPECT_EQ(Says(), "") << "the bubble is still open in the day's last picture";
}

TEST_F(HouseMasterTest, AnOwnerOutOfReachStillStartsTheLevel) {
  ASSERT_TRUE(EnterLevel());
  // The player can't reach him up there, and the greeting must come all the same.
  Owner().SetPosition(Owner().Position() + kUp * 3.f);
  EXPECT_TRUE(HearGreeting());
}

TEST_F(HouseMasterTest, AChallengeIsShownFirstAndBeginsWithTheFirstStep) {
  EnterWithChallenge<Challenge>();
  EXPECT_EQ(GameTaskHandler::data().giftId, 7);
  EXPECT_EQ(GameTaskHandler::data().giftNum, 2);
  ASSERT_TRUE(MeetOwner());
  // Longer than the second in CameraHandle, so the owner has spoken, while "begin" still waits for
  // the step.
  RunFor(1.5f);
  EXPECT_EQ(Says(), "快点！");
  EXPECT_THAT(*told, ElementsAre("view", "camera"));
  Walk("a", 0.2f);
  EXPECT_THAT(*told, ElementsAre("view", "camera", "begin"));
}

TEST_F(HouseMasterTest, TheOwnersWordsCanBeReadBeforeTheCardCoversThem) {
  constexpr int kDay = 7;
  SetChallenge(kDay, Constants_GameTaskType::花花点位, /*gift=*/2001, /*giftCount=*/1);
  SceneCommon::Init();
  GameData::SetCurrLevel(kDay);
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(MeetOwner());
  const auto isSeen = [] { return Owner().NeedInChildren<StaffView_TaskText>()->root->IsActive(); };
  RunFor(2.5f);  // the bubble takes a second to vanish
  EXPECT_TRUE(isSeen());
  RunFor(0.8f);
  EXPECT_FALSE(isSeen()) << "it would cover the challenge's card";
}

TEST_F(HouseMasterTest, ACancelledChallengeLeavesAnOrdinaryDay) {
  EnterWithChallenge<CancelledChallenge>();
  ASSERT_TRUE(HearGreeting());
  Walk("a", 0.2f);
  EXPECT_TRUE(Player().beginWork);
  // The cancelled challenge inherits the logging methods, so an empty log proves that none of them
  // was called.
  EXPECT_THAT(*told, IsEmpty());
  EXPECT_FALSE(LaunchComs::GetCom<GameTaskHandler>()->needSendToMeta);
}

TEST(GameTaskToolsTest, BracesBecomeRed) {
  EXPECT_EQ(GameTaskTools::SetContentRed("别踩坏{花}！"), "别踩坏<color=#ff1111>花</color>！");
  EXPECT_EQ(GameTaskTools::SetContentRed("加油"), "加油");
}

}  // namespace
