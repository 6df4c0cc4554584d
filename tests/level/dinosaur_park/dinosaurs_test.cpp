/*
 * Plays park days among dinosaurs and checks what a blow does to the player, to his load and to
 * the end of the day. Many tests clear the park of some or all dinosaurs and cause the blow
 * themselves, by adding a stun and an impact, so that its moment and length are known. A lost load
 * moves from the carrier's list to the step's waiting items, and the tests check that each stack
 * is in just one of them. The last test watches the whole herd walk and measures its feet.
 */
#include "engine/animation/animator.h"
#include "level/companions/ai_works.h"
#include "level/companions/com_ai.h"
#include "level/dinosaur_park/park_test.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/back_carrier_manager.h"

namespace {

class Dinosaurs : public Park {};

TEST_F(Dinosaurs, ARaptorChasesAndKnocksDownAndTheLoadCanBeGatheredAgain) {
  Begin();
  Dinosaur& raptor = First("迅猛龙");
  KeepOnly("迅猛龙");
  // Its AI rests while the load is gathered, so that no early blow scatters it.
  raptor.aiCom->SetEnabled(false);
  const BackCarrierManager& carrier = *Player().Need<BackCarrierManager>();
  Ref<StickBot> stick = TakeTheStick();
  ASSERT_TRUE(MowUntil([&] { return carrier.CollectedCrashTilesCount() >= 6; }));
  DestroyNow(stick->Object());
  Finger::LetGo();
  PutPlayer(kZero);
  RunFor(1);
  // A copy, because the blow empties the carrier's own list.
  const std::vector<Ref<SceneObject>> load = carrier.CollectedCrashTiles;

  const SceneObject& mower = *Player().Object()->NeedInChildren("人物操作工具_草坪割草机");
  const float wheels = mower.Position().y;

  raptor.aiCom->SetEnabled(true);
  ASSERT_TRUE(WorkUntil([&] { return raptor.aiCom->_animator->IsInState("idle"); }));
  // About 3.2 units from the player at the origin, near enough for a chase to begin.
  raptor.Need<StaffMoveController>()->ForceSettingPosition({1.5f, 0, 2.8f});
  ASSERT_TRUE(WorkUntil([&] { return raptor.aiCom->_effect_chase->IsActive(); }, 4));
  RunFor(0.3f);
  KeepPicture("chase");
  ASSERT_TRUE(RunUntil(IsStunned, 4));
  const Vec3 hit = Player().Object()->Position();
  EXPECT_LT(Distance(hit, raptor.Object()->Position()), 1.5f);
  // The key stays down during the fall, so the 2.4 units measured below also show that walking
  // adds nothing to the throw.
  HoldKey("w");
  RunFor(0.3f);
  KeepPicture("hit");
  EXPECT_GT(Player().Object()->Position().y, 0.5f);
  RunFor(0.9f);
  KeepPicture("down");
  EXPECT_NEAR(mower.Position().y, wheels, 0.1f);
  EXPECT_NEAR(Length(Flat(Player().Object()->Position() - hit)), 2.4f, 0.2f);
  EXPECT_EQ(carrier.CollectedCrashTilesCount(), 0);
  EXPECT_TRUE(raptor.aiCom->_animator->IsInState("Prancing"));
  for (const Ref<SceneObject>& stack : load) {
    // Exactly once: a stack that is missing could never be fetched, and one that is listed twice
    // would be fetched twice.
    EXPECT_EQ(std::ranges::count(Step().WaitCollectedItems, stack), 1);
    EXPECT_NEAR(stack->Position().y, 0.2f, 0.4f);
  }
  const auto twinkles = [] {
    return std::ranges::count(LayerManager::Instance()->SceneLayer->Children(), "twinkle",
                              &SceneObject::name);
  };
  // Each stack on the ground has one twinkle, which goes when the stack is gathered again.
  EXPECT_EQ(twinkles(), std::ssize(load));
  raptor.aiCom->SetEnabled(false);  // so that it strikes only once
  ReleaseKey("w");
  ASSERT_TRUE(RunUntil([] { return !IsStunned(); }, 5));
  EXPECT_TRUE(GameManager::playerCanTouch());
  PutPlayer(Flat(load[0]->Position()));
  RunFor(0.3f);
  EXPECT_GT(carrier.CollectedCrashTilesCount(), 0);
  EXPECT_LT(twinkles(), std::ssize(load));
  EXPECT_EQ(mower.Parent()->name, "hand.L");
  EXPECT_NEAR(mower.Position().y, wheels, 0.1f);
}

TEST_F(Dinosaurs, BeforeThePlayersFirstStepTheyWalkAroundHim) {
  Prepare(1, Party::Alone);
  SpecLevelHandle::s_canEnter = true;
  ASSERT_TRUE(EnterLevel());
  Arrive();
  const Vec3 hero = Player().Object()->Position();
  for (const Ref<Dinosaur> dinosaur : Herd()) {
    // The dinosaur gets six seconds to walk about near a player who hasn't moved yet.
    dinosaur->Need<StaffMoveController>()->ForceSettingPosition(hero + kForward * 3.5f);
    RunFor(6);
    // Puts the dinosaur where its trigger reaches the player, but its body doesn't.
    const float length = dinosaur->Object()->NeedInChildren("恐龙碰撞")->LocalScale().z;
    // Without a rotation its length lies along z, so half of that length in front of the player
    // lets it just reach him.
    dinosaur->Object()->SetEulerAngles(kZero);
    dinosaur->Need<StaffMoveController>()->ForceSettingPosition(hero + kForward * length / 2.f);
    RunFor(0.2f);
    EXPECT_FALSE(IsStunned()) << dinosaur->_templateName;
  }
  EXPECT_FALSE(Player().beginWork);
}

TEST_F(Dinosaurs, TheyWalkAroundAPlayerOnTheGround) {
  Begin();
  KeepOnly("迅猛龙");
  const SceneObject& raptor = *First("迅猛龙").Object();
  PutPlayer(kZero);
  // Lasts longer than the 400 frames are meant to take, so the player lies there as an obstacle
  // the whole time.
  Player().Add<FightCom_Stun>()->SetRole(&Player())->SetStunDuration(8);
  raptor.Need<StaffMoveController>()->ForceSettingPosition({0, 0, 3.5f});
  float nearest = INFINITY;
  // Keeps the smallest distance over all frames, because a dinosaur that walked through the player
  // would be far away again at the end.
  for (int frame = 0; frame < 400; ++frame) {
    Frames();
    nearest = std::min(nearest, Length(Flat(raptor.Position() - Player().Object()->Position())));
  }
  EXPECT_GT(nearest, 1);
}

// After the mowing, the companion no longer goes to the can, so it must not pick up anything more.
TEST_F(Dinosaurs, TheFriendLeavesWhatThePlayerLosesAfterTheMowing) {
  Prepare(1, Party::Everybody);
  SpecLevelHandle::s_canEnter = true;
  ASSERT_TRUE(EnterLevel());
  Arrive();
  KeepOnly("");
  const BackCarrierManager& his = *Player().Need<BackCarrierManager>();
  const Ref<StickBot> stick = TakeTheStick();
  ASSERT_TRUE(MowUntil([&] { return his.CollectedCrashTilesCount() >= 6; }));
  DestroyNow(stick->Object());
  Finger::LetGo();
  // Ends the mowing at once, which lets the friend change over to its behaviour for the end of the
  // game.
  for (const auto& lawn : Step().stepJudgeInteractionUseCellList) lawn->SetAllInteracted();
  Src_PlayerControl& friendly = *Player().listEmployee.front();
  ASSERT_TRUE(WorkUntil([&] { return friendly.Get<AICom_GameEndBehaviour>() != nullptr; }, 60));
  RunFor(3);  // the friend comes to the player
  constexpr float kFence = 11.43f;
  // Only 0.2 units from the fence and with his back to it, so that the lost stacks would fly
  // across it if nothing held them.
  PutPlayer({kFence - 0.2f, 0, 4});
  Player().Object()->SetRotation(Euler(0, -90, 0));  // the player's back is towards the fence
  Player().Add<FightCom_Stun>()->SetRole(&Player())->SetStunDuration(3);
  Player().Add<SpecLevelImpact>();
  ASSERT_TRUE(RunUntil([&] { return friendly.isMoving(); }));
  Frames(2);
  EXPECT_TRUE(IsStunned() && friendly.ani->IsInState("walk_base"));
  RunFor(4);
  EXPECT_EQ(friendly.Need<BackCarrierManager>()->CollectedCrashTilesCount(), 0);
  for (const Ref<SceneObject>& stack : Step().WaitCollectedItems) EXPECT_LT(stack->Position().x, kFence);
}

TEST_F(Dinosaurs, TheAutomaticPlayerFetchesWhatHeLosesAfterTheMowing) {
  GameTest::s_isPlayAuto = true;
  Begin();
  KeepOnly("");
  const BackCarrierManager& his = *Player().Need<BackCarrierManager>();
  ASSERT_TRUE(MowUntil([&] { return his.CollectedCrashTilesCount() >= 4; }));
  for (const auto& lawn : Step().stepJudgeInteractionUseCellList) lawn->SetAllInteracted();
  // The load can be lost after the mowing only when no work is left and no stack is waiting.
  const auto hasNothingToDo = [] {
    return !Player().Get<AIWorkCom_Common>() && Step().WaitCollectedItems.empty();
  };
  ASSERT_TRUE(MowUntil(hasNothingToDo));
  Frames(2);
  // He must still carry something, or the blow would scatter nothing and the last check would
  // prove nothing.
  ASSERT_GT(his.CollectedCrashTilesCount(), 0);
  Player().Add<FightCom_Stun>()->SetRole(&Player())->SetStunDuration(1);
  Player().Add<SpecLevelImpact>();
  RunFor(1);
  ASSERT_FALSE(Step().WaitCollectedItems.empty());
  EXPECT_TRUE(MowUntil([] { return Step().WaitCollectedItems.empty(); })) << Where();
}

TEST_F(Dinosaurs, APlayerKnockedDownWhileRunningGetsUpStandingStill) {
  Begin();
  KeepOnly("");
  HoldKey("w");
  RunFor(0.5f);
  ASSERT_TRUE(Sounds("割草坪"));
  Time::SetScale(0);
  Frames(2);
  EXPECT_FALSE(Sounds("割草坪")) << "the mower must be silent behind an advert";
  Time::SetScale(1);
  Player().Add<FightCom_Stun>()->SetRole(&Player())->SetStunDuration(1);
  RunFor(0.5f);
  EXPECT_FALSE(Sounds("割草坪"));
  ReleaseKey("w");
  const SceneObject* head = Player().ani->Object()->NeedInChildren("head");
  // Taken anew each frame, so a rise of less than 0.1 per frame is smooth, while a jump from
  // sitting to standing fails.
  float height = head->Position().y;
  ASSERT_TRUE(RunUntil([&] {
    EXPECT_LT(head->Position().y - height, 0.1f) << "the player sits, and stands in the next frame";
    height = head->Position().y;
    return !IsStunned();
  }));
  // He must stand still from the first frame on, not take up the run that the blow interrupted.
  for (int frame = 0; frame < 20; ++frame) {
    ASSERT_EQ(Player().ani->StateName(), "idle_base") << frame;
    Frames();
  }
}

TEST_F(Dinosaurs, APlayerKnockedDownStaysDownWhileTheDayIsBeingFinished) {
  Begin();
  KeepOnly("");
  Player().Add<FightCom_Stun>()->SetRole(&Player())->SetStunDuration(2);
  RunFor(0.8f);
  // Finishing begins in the middle of the two seconds of stun, and must not lift the player before
  // they are over.
  Step().StartRoutine(Step().QuickFinish());
  Frames(3);
  EXPECT_EQ(Player().ani->StateName(), "Fall");
}

TEST_F(Dinosaurs, ADinosaurThatIsPushedAgainAndAgainStillLeaves) {
  Begin();
  KeepOnly("雷龙");
  Dinosaur& giant = First("雷龙");
  int blows = 0;
  const auto walksOn = [&] {
    // As soon as the player is up again, he is put in the dinosaur's way once more.
    if (!IsStunned()) {
      PutPlayer(giant.Object()->Position() - kForward * 0.5f);
      blows++;
    }
    // At least two blows are asked for, so that a dinosaur that leaves after the first push
    // doesn't count.
    return blows > 1 && giant.aiCom->_animator->GetInt("State") == 12;
  };
  EXPECT_TRUE(RunUntil(walksOn, 15));
}

TEST_F(Dinosaurs, AStunThatEndsBetweenTwoWavesLeavesEachStackCarriedOrWaitingButNotBoth) {
  Begin();
  KeepOnly("");
  const BackCarrierManager& carrier = *Player().Need<BackCarrierManager>();
  const Ref<StickBot> stick = TakeTheStick();
  ASSERT_TRUE(MowUntil([&] { return carrier.CollectedCrashTilesCount() >= 6; }));
  DestroyNow(stick->Object());
  Finger::LetGo();
  const std::vector<Ref<SceneObject>> load = carrier.CollectedCrashTiles;
  // So short that the stun ends when only a part of the stacks has been thrown off.
  Player().Add<FightCom_Stun>()->SetRole(&Player())->SetStunDuration(0.15f);
  Player().Add<SpecLevelImpact>();
  RunFor(0.45f);
  for (const Ref<SceneObject>& stack : load) {
    const bool onBack = stack->IsWithin(Player().Object());
    // The bool counts as 1 or 0, so a stack on the back must be carried once and not be waiting,
    // and a fallen one the other way round.
    EXPECT_EQ(std::ranges::count(carrier.CollectedCrashTiles, stack), onBack);
    EXPECT_EQ(std::ranges::count(Step().WaitCollectedItems, stack), !onBack);
  }
  // The first stack still on the back and the last one gone show that the stun really ended
  // between two waves.
  EXPECT_TRUE(load.front()->IsWithin(Player().Object()));
  EXPECT_FALSE(load.back()->IsWithin(Player().Object()));
}

TEST_F(Dinosaurs, NeitherGettingUpNorADinosaurSpoilsTheEnd) {
  Begin();
  KeepOnly("雷龙");
  Dinosaur& giant = First("雷龙");
  giant.aiCom->Impact();
  RunFor(0.2f);
  Step().Success();  // as if a companion had cut the last grass
  ASSERT_TRUE(RunUntil([] { return !IsStunned(); }, 5));
  Frames(2);
  // Getting up must not replace the pose for success that began while he lay there.
  EXPECT_EQ(Player().ani->StateName(), "success");

  giant.Need<StaffMoveController>()->ForceSettingPosition(Player().Object()->Position());
  EXPECT_FALSE(RunUntil(IsStunned, 0.5f));
}

TEST_F(Dinosaurs, APlayerWhoGetsUpDuringTheTimeOutStaysPutUntilTimeIsBought) {
  Begin();
  KeepOnly("雷龙");
  First("雷龙").aiCom->Impact();
  // Time runs out while he is down, so he gets up when the game already waits for the player's
  // choice.
  RunOutOfTime();
  ASSERT_TRUE(RunUntil([] { return !IsStunned(); }, 5));
  const Vec3 place = Player().Object()->Position();
  Walk("w", 0.5f);
  EXPECT_LT(Distance(Player().Object()->Position(), place), 0.02f);
  ASSERT_TRUE(TapOn("more_time"));
  ASSERT_TRUE(RunUntil([] { return Clock()._timeCD > 0; }));
  Walk("w", 0.5f);
  EXPECT_GT(Distance(Player().Object()->Position(), place), 0.5f);
}

TEST_F(Dinosaurs, TheShieldHoldsForAsLongAsTheBoost) {
  Begin();
  KeepOnly("雷龙");
  const SceneObject& shield = *Player().Need<PlayerAttributeFx>()->_effectOnRole;
  // Starts three units from where the dinosaur is now and tells whether walking on leads to a stun
  // within 1.5 seconds, so the same attempt can be made with and without the shield.
  const auto walkIntoIt = [&] {
    PutPlayer(First("雷龙").Object()->Position() - kForward * 3.f);
    HoldKey("w");
    const bool stunned = RunUntil(IsStunned, 1.5f);
    ReleaseKey("w");
    return stunned;
  };
  EXPECT_FALSE(shield.IsActive());
  SkillBuffManager::Instance()->Using(ESkillBuffType::属性提升);
  ASSERT_TRUE(RunUntil([&] { return shield.IsActive(); }, 2));
  EXPECT_FALSE(walkIntoIt());
  EXPECT_TRUE(Logged(Concat("other", Player().Object()->name)));
  KeepPicture("shield");
  PutPlayer({0, 0, -10.5f});
  ASSERT_TRUE(WorkUntil([&] { return !shield.IsActive(); }));
  ASSERT_TRUE(RunUntil([] { return First("雷龙").aiCom->_animator->IsInState("Prancing"); }, 15));
  First("雷龙").Need<StaffMoveController>()->ForceSettingPosition(kZero);
  // The same walk now ends in a stun, so it was the shield that held before.
  EXPECT_TRUE(walkIntoIt());
}

// A foot on the ground stays where it is while the body moves on.
TEST_F(Dinosaurs, AllKindsRoamTheParkAroundEachOtherAndTheirFeetDontSlide) {
  Begin(5);
  PutPlayer({0, 0, -10.8f});
  struct Tally {
    Vec3 body, foot;
    std::vector<float> slips;  // how far the foot moved, as a share of the body's movement
  };
  std::vector<Tally> tallies(Herd().size());
  for (int frame = 0; frame < 1500; ++frame) {
    Frames();
    for (size_t i = 0; i < tallies.size(); ++i) {
      SceneObject& body = *Herd()[i]->Object();
      const SceneObject& leg = *body.NeedInChildren("leg_back.L");
      // Finds the foot by going down along the leg from its joint, by the heights of the leg and
      // its parent added together.
      const Vec3 foot = leg.Position() - leg.Up() * (leg.Parent()->LocalPosition().y + leg.LocalPosition().y);
      Tally& tally = tallies[i];
      const float distance = Length(Flat(body.Position() - tally.body));
      // The first frame has no earlier place to compare with, and a body that hardly moves would
      // make the share meaningless. If the body moves 0.05 and the foot 0.01, the slip is 0.2.
      if (frame > 0 && distance > 0.01f) tally.slips.push_back(Length(Flat(foot - tally.foot)) / distance);
      tally.body = body.Position();
      tally.foot = foot;
      ASSERT_LT(std::max(std::abs(tally.body.x), std::abs(tally.body.z)), 11.5f);
      // Compares with the earlier ones only, whose places are already those of this frame; so each
      // pair is checked once.
      for (size_t other = 0; other < i; ++other)
        ASSERT_GT(Distance(tally.body, tallies[other].body), 2.4f) << i << " and " << other;
    }
  }
  for (size_t i = 0; i < tallies.size(); ++i) {
    std::vector<float>& slips = tallies[i].slips;
    ASSERT_GT(slips.size(), 150u) << Herd()[i]->_templateName;
    // Sorted, the entry at a quarter of the list bounds the lowest quarter: of 200 slips, it is
    // the one at index 50.
    std::ranges::sort(slips);
    // A foot is on the ground at least 40 % of the time, so the lowest quarter of its slips must be small.
    EXPECT_LT(slips[slips.size() / 4], 0.25f) << Herd()[i]->_templateName;
  }
  if (!PicturesAreKept()) return;
  PutPlayer({0, 0, 5});
  // Lines them up for the picture on alternating sides, each 1.8 units nearer than the last: z is
  // 8, 6.2, 4.4 and so on.
  for (int i = 0; i < std::ssize(Herd()); ++i)
    Herd()[i]->Need<StaffMoveController>()->ForceSettingPosition({i % 2 ? 2.6f : -2.6f, 0, 8.f - 1.8f * i});
  RunFor(0.8f);
  KeepPicture("gate");
}

}  // namespace
