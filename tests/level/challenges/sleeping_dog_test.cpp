/*
 * Plays a day with a sleeping dog, once with a whole party at work and once with the player alone.
 * The seeded test works on until most of the step is done and counts for how long helpers keep
 * walking near the dog while it stirs. The other test wakes the dog by setting its percentage,
 * then follows it through a pausing window and past the step's success. Both go through the same
 * fixture, which registers the challenge before it opens the day.
 */
#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "level/challenges/game_task_handler.h"
#include "level/challenges/game_task_sleep_man.h"
#include "level/challenges/open_params_game_task.h"
#include "level/companions/ai_dog_behaviours.h"
#include "level/layer_manager.h"
#include "level/pause_game.h"
#include "support/day_test.h"
#include "support/tables.h"

namespace {

class DogDay : public DayTest {
 protected:
  [[nodiscard]] bool OpenDayWithDog(Party party) {
    constexpr int kDay = 12;
    SetChallenge(kDay, Constants_GameTaskType::瞌睡点位, /*gift=*/2001, /*giftCount=*/1);
    return OpenDay(kDay, party);
  }
};

class SleepingDog : public DogDay, public testing::WithParamInterface<int> {
 protected:
  // Whether somebody in the party makes a noise while everybody should stand still.
  static bool IsDisturbed(const GameTaskObjCom_SleepMan& dog) {
    const OpenParams_GameTask& tuning = *GameTaskHandler::op_gameTask();
    // Only the range between the two limits counts: below the first, helpers may still walk, and
    // from kAwakePercent on the dog is already awake.
    if (dog.wakePercent < tuning.sleepManAIStopWorkPercent ||
        dog.wakePercent >= GameTaskObjCom_SleepMan::kAwakePercent)
      return false;
    return std::ranges::any_of(Player().listEmployee, [&](const Ref<Src_PlayerControl>& helper) {
      return helper->isMoving() && Length(Flat(helper->Object()->Position() - dog.Object()->Position())) <
                                       tuning.sleepManWakeRadius;
    });
  }
};

TEST_P(SleepingDog, IsNotWokenByThoseWhoHelp) {
  ASSERT_TRUE(OpenDayWithDog(Party::Everybody));
  Random::Seed(GetParam());
  TakeTheStick()->person = kClumsyPlayer;
  Ref<GameTaskObjCom_SleepMan> dog;
  ASSERT_TRUE(RunUntil([&] {
    dog = LayerManager::Instance()->SceneLayer->GetInChildren<GameTaskObjCom_SleepMan>();
    return dog != nullptr;
  }));
  int frames = 0, maxFrames = 0;
  ASSERT_TRUE(WorkUntil([&] {
    // A quiet check resets the run, so disturbed, disturbed, quiet, disturbed counts 1, 2, 0, 1
    // and leaves maxFrames at 2.
    frames = IsDisturbed(*dog) ? frames + 1 : 0;
    maxFrames = std::max(maxFrames, frames);
    return Step().progress > 0.75f;
  }));
  EXPECT_LE(maxFrames, 5) << "somebody walked on";
}

using WokenDog = DogDay;

TEST_F(WokenDog, RestsBehindAWindowAndStaysOutOfThePhoto) {
  ASSERT_TRUE(OpenDayWithDog(Party::Alone));
  ASSERT_TRUE(MeetOwner());
  const Ref<GameTaskObjCom_SleepMan> dog =
      LayerManager::Instance()->SceneLayer->NeedInChildren<GameTaskObjCom_SleepMan>();
  // Twice the needed value, because the dog calms down a little before the next check.
  dog->wakePercent = 2 * GameTaskObjCom_SleepMan::kAwakePercent;
  RunFor(3);
  ASSERT_TRUE(dog->Get<AICom_SleepDog>());

  // The player stands four units off, so that the dog has somewhere to run once the window is
  // gone.
  Player().MoveCtr()->ForceSettingPosition(dog->Object()->Position() + kRight * 4.f);
  const Ref<PauseGameCom_AwakeAndDestroy> window =
      SceneObject::Create("window")->Add<PauseGameCom_AwakeAndDestroy>();
  RunFor(0.1f);
  const Vec3 rests = dog->Object()->Position();
  RunFor(3);
  EXPECT_LT(Distance(dog->Object()->Position(), rests), 0.1f);
  EXPECT_TRUE(dog->NeedInChildren<engine::Animator>()->IsInState("Dog_idle"));
  DestroyNow(window->Object());
  RunFor(2);
  EXPECT_GT(Distance(dog->Object()->Position(), rests), 1);

  Step().Success();
  RunFor(1);
  KeepPicture("woken_dog");
  EXPECT_FALSE(dog->Object()->IsActive());
}

// Range leaves out its end, so the seeds are 1 to 10.
INSTANTIATE_TEST_SUITE_P(Seeds, SleepingDog, testing::Range(1, 11));

}  // namespace
