/*
 * Plays the pet through the menu and all four houses and checks which one is adopted, where it
 * roams and sleeps, and how stories hold it. The fixture's helpers reach the dog through the hub's
 * pet controller, so a pet has to exist before they are used. The first test adopts one in the
 * menu, the others call Adopt(). After that the tests mostly let game time run and judge the dog
 * by its place and status.
 */
#include "engine/animation/animator.h"
#include "staff/people/staff_pet_ctr.h"
#include "staff/people/staff_pet_random_action.h"
#include "staff/views/staff_small_popups.h"
#include "support/frame_budget.h"
#include "support/paying_test.h"

namespace {

class Pet : public PayingTestBase {
 protected:
  static StaffPetRandomAction& Dog() { return *Hub()->petCtr->npcAI(); }
  static Vec3 DogAt() { return Dog().Object()->Position(); }
  static bool SleepsAtKennel() {
    // The status alone would also fit a dog that fell asleep elsewhere, so the distance to the
    // kennel counts as well.
    return Dog().curStatus == EPetStatus::Sleep &&
           Length(Flat(DogAt() - House()->PetHouseTrans->Position())) < 0.3f;
  }
  static void Adopt() {
    StaffSaveData::UnlockRolePets(103);
    Hub()->CreatePets(kZero);
  }
};

TEST_F(Pet, OneOfThreeIsAdoptedAndStays) {
  const Ref<SceneObject> menu = StaffView_MainUI::Instance()->OpenView(StaffView_PetsMenu::kPath);
  menu->Need<StaffView_PetsMenu>()->Show();
  RunFor(0.4f);
  EXPECT_FALSE(TapOn("pet102/Button_select")) << "nobody has seen the dogs yet";
  RunFor(1);
  ASSERT_TRUE(TapOn("pet102/Button_select"));
  EXPECT_FALSE(TapOn("pet101/Button_select"));
  EXPECT_TRUE(RunUntil([] { return Sounds("敲章"); }, 0.3f));
  RunFor(0.5f);
  KeepPictures("pets_menu");
  EXPECT_FALSE(HudShows());
  RunFor(0.6f);
  EXPECT_FALSE(menu->IsActive());
  EXPECT_TRUE(HudShows());

  ComeBackAfter(0);
  EXPECT_THAT(GameData::PetList(), ElementsAre(102));
  EXPECT_TRUE(Hub()->petCtr->Object()->FindChild("德牧"));
  KeepPicture("pet_at_home");
}

TEST_F(Pet, InEveryHouseItRoamsSleepsAtItsKennelAndComesBackWithoutSliding) {
  MeetCompanion();
  Adopt();
  for (const int house : {1, 2, 3, 4}) {
    SCOPED_TRACE(house);
    SwitchTo(house);
    OpenAllRooms();
    const Ref<engine::Animator> legs = Dog().NeedInChildren<engine::Animator>();
    // `walked` is the ground covered in the two walking clips and `strides` what the legs account
    // for in them. `slid` sums the movement in other clips, and `slide` remembers the last such
    // step.
    float walked = 0, strides = 0, slid = 0, slide = 0;
    Vec3 last = DogAt();
    const auto watch = [&] {
      const float step = Length(Flat(DogAt() - last));
      last = DogAt();
      if (legs->IsInState("walk") || legs->IsInState("bow")) {
        walked += step;
        // The speed at which the legs walk in these two clips: `stride` / `length` in dog.motion.
        strides += kFrame * legs->Speed() * (legs->IsInState("walk") ? 1 : 0.99f / 0.3f);
        slide = 0;
      } else {
        // Taking the smaller of two neighbouring steps drops a lone jump: steps of 0, 0.2, 0 add
        // nothing, while 0.2, 0.2, 0.2 add 0.4.
        slid += std::min(step, slide);  // a slide that lasts only one frame can't be seen and doesn't count
        slide = step;
      }
    };
    const auto fallsAsleep = [&] {
      watch();
      return SleepsAtKennel();
    };
    const auto wakesUp = [&] {
      watch();
      return Dog().curStatus == EPetStatus::Idle;
    };
    ASSERT_TRUE(RunUntil(fallsAsleep, 60)) << Concat(DogAt());
    EXPECT_NEAR(Dog().Object()->EulerAngles().y, 180, 1);
    ASSERT_TRUE(RunUntil(wakesUp, 30));
    EXPECT_NE(Hub()->GetInRoomId(DogAt(), 0), -1);
    EXPECT_GT(walked, 20);
    // Above 1 the body glides further than the legs stride, below 1 the legs tread on the spot.
    EXPECT_NEAR(walked / strides, 1, 0.1f);
    EXPECT_LT(slid, 0.02f * walked);
    const FrameBudget budget;
    Frames(3);
  }
}

TEST_F(Pet, ItAlsoRoamsARoomThatHasJustOpened) {
  Adopt();
  // Looked up before the rooms open, because curLockRoomId may name another room afterwards.
  const Ref<StaffRoom> room = House()->GetRoomByRoomId(House()->curLockRoomId);
  OpenAllRooms();
  EXPECT_TRUE(RunUntil([&] { return Hub()->GetInRoomId(DogAt(), 0) == room->RoomId(); }, 300));
}

TEST_F(Pet, OnTheFarmItStaysInsideTheGateAndSeldomUsesTheDoor) {
  Adopt();
  SwitchTo(4);
  OpenAllRooms();
  const float door = House()->houseTrans->NeedInChildren("Door")->Position().z;
  int passes = 0;
  bool wasInside = DogAt().z > door;
  // The wait is expected to time out. Its condition also counts the crossings of the door's line,
  // so going out and back makes two passes.
  EXPECT_FALSE(RunUntil(
      [&] {
        const bool isInside = DogAt().z > door;
        if (isInside != wasInside) ++passes;
        wasInside = isInside;
        return House()->IsShutOut(DogAt());
      },
      300));
  EXPECT_LT(passes, 15);
}

TEST_F(Pet, AStoryHoldsItWhereItIsAndItGoesOnFromThere) {
  Adopt();
  Dog().action_time_offset = 0;
  RunFor(0.6f);
  Hub()->petCtr->StartStory_Idle();
  const Vec3 held = DogAt();
  RunFor(6);
  EXPECT_EQ(DogAt(), held);
  Hub()->petCtr->EndStory_Idle();
  ASSERT_TRUE(RunUntil([] { return Dog().curStatus == EPetStatus::Idle; }));

  RunFor(0.5f);
  Hub()->petCtr->StartStory_Idle();
  RunFor(6);
  Hub()->petCtr->EndStory_Idle();
  // The story's 6 seconds must not count as rest. With the 0.5 before the story, the dog has now
  // idled for idle_Time - 0.1, and 0.2 later for idle_Time + 0.1.
  RunFor(Dog().idle_Time - 0.6f);
  EXPECT_EQ(Dog().curStatus, EPetStatus::Idle);
  RunFor(0.2f);
  EXPECT_NE(Dog().curStatus, EPetStatus::Idle);

  // No frame runs between start and end, and the dog must still find its way to the kennel.
  Hub()->petCtr->StartStory_Move();
  Hub()->petCtr->EndStory_Move();
  EXPECT_TRUE(RunUntil(SleepsAtKennel));
  PutPlayer({1.9f, 0, -1.9f});
  RunFor(1.5f);
  KeepPicture("pet_asleep");
}

}  // namespace
