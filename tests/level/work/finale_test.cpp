// Tests what looks the same on every day: the can and its arrow, the client, and the final view.
#include "characters/staff_move_controller.h"
#include "engine/graphics/camera.h"
#include "engine/physics/collider.h"
#include "level/challenges/game_task_com_house_master_trigger.h"
#include "level/layer_manager.h"
#include "level/plot/can_fill.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/work/grass/cut_grass_data.h"
#include "support/frame_budget.h"
#include "support/hud_test.h"
#include "support/party.h"

namespace {

// Every helper here reads the running level through Step(), Player() or the scene, so a test may
// call them only once it has entered the level.
class DaysPicture : public HudTest {
 protected:
  static SceneObject& Client() {
    return *LayerManager::Instance()->RopeLayer->NeedInChildren<GameTaskCom_HouseMasterTrigger>()->Object();
  }
  static SceneObject& Can() { return *Step().gardenLogic->currGabageBarrelObjTs; }
  // Measures along the ground only: two objects at different heights but the same x and z are 0
  // apart.
  static float Apart(const SceneObject& a, const SceneObject& b) {
    return Length(Flat(a.Position() - b.Position()));
  }
  static void Put(Vec3 place, float yaw) {
    Player().MoveCtr()->ForceSettingPosition(place)->ForceSettingAngle({0, yaw, 0});
  }
  // The picture spans -1 to 1 half-heights, so a lower bound of -0.4 leaves out its bottom 30
  // percent.
  static bool IsAboveTheSheet(Vec3 point) { return IsSeen(point, -0.4f); }
  // Moves the point into camera space and compares it with the edges of a 9:16 portrait view at
  // that depth. With a 60 degree field of view and a depth of 10, half is 5.77, so x may reach
  // 3.25 to either side. Behind the camera half turns negative and the result is false. Objects
  // standing in between are ignored: the point is within the frame, not necessarily uncovered.
  static bool IsSeen(Vec3 point, float lowest = -1) {
    const engine::Camera& camera = *engine::Camera::Main();
    const Vec3 seen = camera.Object()->ToLocal(point);
    const float half = seen.z * std::tan(glm::radians(camera.fieldOfView / 2));
    return std::abs(seen.x) < half * 9 / 16 && seen.y < half && seen.y > lowest * half;
  }

  void FillTheBack() {
    JudgeInteractionUseCell& lawn = *Step().stepJudgeInteractionUseCellList.at(0);
    // Must be set before the cells are marked as cut, because the stacks that follow from the
    // cutting appear here, where the player is put next.
    CutGrassData::grassDropPos = lawn.GetWorldPos(128, 128);
    lawn.SetAllInteracted();
    Put(Flat(*CutGrassData::grassDropPos), 0);
    RunFor(1);
    // Iterates over a copy, since collecting a stack takes it off WaitCollectedItems.
    for (const Ref<SceneObject> stack : std::vector(Step().WaitCollectedItems))
      Step().CollectSceneObject(stack, &Player());
    RunFor(6);
    ASSERT_TRUE(Player().Need<BackCarrierManager>()->IsFull());
  }
};

TEST_F(DaysPicture, AtTheGreetingTheCompanionsMowerDoesNotHideThePlayer) {
  BringCompanions();
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(MeetOwner());
  RunFor(2);
  const Src_PlayerControl& companion = *Player().listEmployee.at(0);
  // The two limits belong together: the companion stands close to the player, yet the mower it
  // pushes has to keep its distance.
  EXPECT_LT(Apart(*companion.Object(), *Player().Object()), 1.3f);
  EXPECT_GT(Apart(*companion.roleToolsField->cutGrassLandArtObj, *Player().Object()), 0.7f);
}

TEST_F(DaysPicture, TheMarkerIsOverTheCanWhichFillsOnceTheMowerIsInItsRing) {
  Begin(1);
  const SceneObject& heap = *Can().NeedInChildren<CanFill>()->Object()->NeedChild(0);
  FillTheBack();
  // At yaw 180 the player looks down the z axis at the can, so holding "s" below brings the mower
  // straight to it.
  Put(Can().Position() + Vec3(0, 0, 6), 180);
  RunFor(0.6f);
  KeepPicture("arrows");
  EXPECT_FALSE(heap.IsActive());
  EXPECT_LT(Apart(*Player().ArrowTargetTrans, Can()), 0.01f);
  EXPECT_TRUE(Player().ArrowTrans->IsActive());

  HoldKey("s");
  const SceneObject& mower = *Player().roleToolsField->cutGrassLandArtObj;
  while (Step().throwGarbageNum == 0) {
    // Checked before each frame, so the first throw has to come while the mower is still more than
    // 1.1 away. With the limit of 1.73 after the loop, this pins the start of throwing from both
    // sides.
    ASSERT_GT(Apart(mower, Can()), 1.1f) << "the mower is well inside the ring";
    Frames();
  }
  EXPECT_LT(Apart(mower, Can()), 1.3f + 0.43f) << "the mower's nose isn't in the ring yet";
  RunFor(0.7f);
  KeepPicture("throw");
  EXPECT_TRUE(heap.IsActive());
}

TEST_F(DaysPicture, TheDayBeginsInFrontOfTheHouseAndTheClientFacesTheCameraAfterWaving) {
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(HearGreeting());
  RunFor(0.8f);
  KeepPicture("greeting");
  for (const Vec3 place :
       {Player().Object()->Position(), Client().Position(), engine::FindInScene("house")->Position()})
    EXPECT_TRUE(IsSeen(place));
  // During the greeting the client must still be turned away from the camera by more than 20
  // degrees; otherwise the check after the waving would prove nothing.
  EXPECT_GT(Angle(Client().Forward(), -kForward), 20);
  RunFor(5.5f);
  EXPECT_LT(Angle(Client().Forward(), -kForward), 1);
  EXPECT_TRUE(Level().cameraNode->Vcam_Player->IsActive());
  Walk("w", 1);
  KeepPicture("from_behind");
}

struct Ending {
  const char* name;
  // Is added to the can's position. With z 2.25 and yaw 180 the player stands before the can and
  // looks at it.
  Vec3 fromCan;
  float yaw;
  bool withParty;
};
class LastPicture : public DaysPicture, public testing::WithParamInterface<Ending> {};

TEST_P(LastPicture, ShowsPlayerClientAndHouseWithoutProps) {
  if (GetParam().withParty) BringCompanions();
  Begin(1);
  Step().stepJudgeInteractionUseCellList.at(0)->SetAllInteracted();
  Step().CleanAllGrassRenderer();
  Put(Can().Position() + GetParam().fromCan, GetParam().yaw);
  RunFor(GetParam().withParty ? 2 : 0.5f);
  const Ref<SceneObject> mower = Player().roleToolsField->cutGrassLandArtObj;
  // Noted before Success() so that the mower can be shown to stay where it was left, even though
  // it is hidden by then.
  const Vec3 parked = mower->Position();

  const FrameBudget budget;
  Step().Success();
  RunFor(1.1f);
  KeepPicture(Concat(GetParam().name, "_cheer"));
  EXPECT_LT(Distance(engine::Camera::Main()->Object()->Position(), Player().Object()->Position()), 14)
      << "the final view must be a close-up";
  RunFor(2);
  KeepPicture(Concat(GetParam().name, "_result"));

  EXPECT_LT(Distance(mower->Position(), parked), 0.01f);
  // One unit above the house's origin has to clear the sheet, not just the ground it stands on.
  EXPECT_TRUE(
      IsAboveTheSheet(Step().gardenLogic->GardenContainerTs()->NeedInChildren("house")->Position() + kUp));
  for (const SceneObject* figure : {Player().Object(), &Client()}) {
    SCOPED_TRACE(figure->name);
    EXPECT_TRUE(IsAboveTheSheet(figure->Position()));
    EXPECT_LT(Angle(figure->Forward(), -kForward), 15);
  }
  for (const SceneObject* prop : {&Can(), mower.Get()}) EXPECT_FALSE(prop->IsActive()) << prop->name;
  EXPECT_GT(Apart(*Player().Object(), Client()), 0.9f);
}

// The prefix is empty, so the tests are listed under LastPicture with the ending's name as suffix.
// The same name starts the picture files, as in at_the_can_cheer, so it must be unique.
INSTANTIATE_TEST_SUITE_P(, LastPicture,
                         testing::Values(Ending{"at_the_can", {0, 0, 2.25f}, 180, false},
                                         Ending{"near_the_house", {0, 0, 19}, 0, true}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
