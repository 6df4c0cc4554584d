// The beginning of every garden day in the level table.
#include "characters/staff_move_controller.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/ground.h"
#include "engine/graphics/renderer.h"
#include "engine/host/screen.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/collider.h"
#include "framework/tessel/launch_coms.h"
#include "level/challenges/game_task_handler.h"
#include "level/plot/garden_names.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config.h"
#include "level/plot/src_environment.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "state/tables/new_config.h"
#include "support/covers.h"
#include "support/day_test.h"
#include "support/frame_budget.h"
#include "support/ground_patches.h"

namespace {

// DressedDay starts its search this far below the ground's lowest z, so with a ground 30 deep the
// places run from z = -20 instead of -15.
constexpr float kFrontYard = 5;
// Offsets from a place on the ground to the player's face and to the camera. For the place (2, 0,
// 3) the tested line runs from (2, 14, -8.6) to (2, 1.35, 3).
constexpr Vec3 kFace{0, 1.35f, 0}, kLens{0, 14, -11.6f};

// Opens the day given as the parameter and judges its layout from the points where work waits.
// PavedDay, DressedDay and DayByCells are aliases of this fixture, but GoogleTest treats each name
// as a suite of its own, so each can have its own list of days.
class GardenDay : public DayTest, public testing::WithParamInterface<int> {
 protected:
  static const Src_GardenLogic& Garden() { return *Level().gardenLogic; }

  // A few hundred points at which there is work to do.
  static std::vector<Vec3> PlacesOfWork() {
    // Takes 16 by 16 samples from each grid instead of visiting each cell.
    constexpr int kAcross = 16;
    std::vector<Vec3> places;
    for (const auto& grid : Step().stepJudgeInteractionUseCellList) {
      for (int i = 0; i < kAcross * kAcross; ++i) {
        // Spreads the samples from the first row to the last: with 31 rows, i = 16 gives 30 * 1 /
        // 15 = 2 and i = 255 gives 30. A grid with fewer than 16 rows yields some cells twice,
        // which does no harm to the searches for extremes and contacts.
        const int row = (grid->row() - 1) * (i / kAcross) / (kAcross - 1);
        const int column = (grid->column() - 1) * (i % kAcross) / (kAcross - 1);
        // Cells that are already done are left out, so the list has to be taken before the work
        // starts.
        if (!grid->IsInteracted(row, column)) places.push_back(Flat(grid->GetWorldPos(row, column)));
      }
    }
    for (const auto& things : Step().stepJudgeInteractionUseObjList) {
      for (const auto& [thing, state] : things->objDic()) places.push_back(Flat(thing->Position()));
    }
    return places;
  }

  static bool CanBeReached(Vec3 place) {
    engine::NavPath path;
    // A path that was found may still end short of its goal, so its last corner must also lie
    // within 0.1 of the place, measured without height.
    return engine::Navigation::FindPath(Garden().playerBornPos, place, path) &&
           Length(Flat(path.corners.back() - place)) < 0.1f;
  }

  // Whether the station touches the rectangle of kerb stones. It should be completely inside or outside it.
  static bool StandsOn(const SceneObject& station, const SceneObject* kerb) {
    // The width by which the rectangle shrinks on each side. If the kerb spans 0 to 10, the inside
    // spans 0.3 to 9.7: a box from 0.5 to 1 is inside, one from 0.2 to 1 stands on the stones.
    constexpr Vec3 kStone{0.3f, 0, 0.3f};
    // A day without this kerb, or with the kerb switched off, has nothing to stand on.
    if (!kerb || !kerb->IsActive()) return false;
    const std::vector<engine::Renderer*> stones = kerb->GetAllInChildren<engine::Renderer>();
    // Starts from a real stone, because a default box could draw the origin into the bounds.
    Bounds outer = stones.at(0)->WorldBounds();
    for (const engine::Renderer* stone : stones) outer.Include(stone->WorldBounds());
    return std::ranges::any_of(station.GetAllInChildren<Collider>(), [&](const Collider* solid) {
      Bounds box = solid->WorldBounds();
      // Moves the box to the middle height of the stones, so that the tests below decide by x and
      // z alone.
      box.min.y = box.max.y = outer.Centre().y;
      const Bounds inner{outer.min + kStone, outer.max - kStone};
      return !solid->IsTrigger() && box.Intersects(outer) &&
             !(inner.Contains(box.min) && inner.Contains(box.max));
    });
  }

  void Picture(std::string_view moment) {
    if (!PicturesAreKept()) return;
    const Vec2 size = engine::Screen::Size();
    engine::Screen::SetSize(405, 720);
    Frames();
    // Pads the day to two digits, as in day07_1_start, so that the pictures sort by day.
    KeepPicture(Concat("day", GetParam() < 10 ? "0" : "", GetParam(), "_", moment));
    engine::Screen::SetSize(ToInt(size.x), ToInt(size.y));
  }
};

TEST_P(GardenDay, HasClearWorkReachablePointsAndAllViewsWithinTheBudget) {
  ASSERT_TRUE(OpenDay(GetParam(), Party::Everybody));
  // Created after the day has opened, so that loading lies outside the budget's lifetime.
  const FrameBudget budget;
  const Ref<GameTaskHandler> challenge = LaunchComs::GetCom<GameTaskHandler>();
  // The task must exist on exactly those days whose task_type is something other than 无, "none".
  EXPECT_EQ(!!challenge->gameTaskLaunchCom, NewConfig::data_Level().Level.At(GetParam()).task_type != "无");
  ASSERT_TRUE(HearGreeting());
  ExpectOnePatchOfGroundAtEachHeight();
  EXPECT_LT(Step().progress, 0.01f);
  EXPECT_LT(Distance(Player().Object()->Position(), Garden().houseMasterBornPos), 2.5f);
  DayBot::ClosePopUp();
  RunFor(0.3f);
  Picture("1_start");

  const std::vector<Vec3> work = PlacesOfWork();
  // The search for the outermost points needs at least one point, and the check for contacts would
  // pass without proving anything if there were none.
  ASSERT_FALSE(work.empty());
  const Ref<SceneObject> dressing = Garden().GardenContainerTs()->NeedChild(garden::kDecorativeHouse);
  for (const Collider* solid : dressing->GetAllInChildren<Collider>()) {
    const auto touches = [&](Vec3 place) { return Length(Flat(solid->ClosestPoint(place) - place)) < 0.2f; };
    EXPECT_TRUE(std::ranges::none_of(work, touches))
        << solid->Object()->Path() << solid->Object()->Position().x;
  }
  for (const SceneObject* area : Garden().currPeripheralTriggerAreaTs->Children()) {
    if (!area->IsActive()) continue;
    EXPECT_TRUE(CanBeReached(area->Position())) << area->name;
    for (const char* kerb : {"front kerb", "back kerb"})
      EXPECT_FALSE(StandsOn(*area, dressing->FindInChildren(kerb))) << area->name << " on the " << kerb;
  }

  // Compares by x but returns whole points, so left and right also carry a z that is not used.
  const auto [left, right] = std::ranges::minmax(work, {}, [](Vec3 place) { return place.x; });
  const auto [near, far] = std::ranges::minmax(work, {}, [](Vec3 place) { return place.z; });
  // The second corner never lies nearer than the first. With work from z = 4 to 20 they are at 1.5
  // and 17; with work from 4 to 4.2 both are at 1.5.
  const std::pair<const char*, Vec3> corners[] = {
      {"2_near_left", {left.x + 1, 0, near.z - 2.5f}},
      {"3_far_right", {right.x - 1, 0, std::max(far.z - 3, near.z - 2.5f)}}};
  for (const auto& [name, corner] : corners) {
    Player().MoveCtr()->ForceSettingPosition(corner);
    RunFor(PicturesAreKept() ? 1.8f : 0.6f);
    DayBot::ClosePopUp();
    Picture(name);
  }
  ASSERT_TRUE(PressFinish());
  Picture("4_result");

  const engine::Camera& camera = *engine::Camera::Main();
  EXPECT_LT(camera.WorldToScreen(engine::FindInScene("house")->Position() + kUp * 2.f).y,
            engine::Screen::Size().y)
      << "the house is hardly in view";
}

using PavedDay = GardenDay;

TEST_P(PavedDay, FillsItsKerb) {
  ASSERT_TRUE(OpenDay(GetParam()));
  const std::vector<Vec3> work = PlacesOfWork();
  const auto [left, right] = std::ranges::minmax(work, {}, [](Vec3 place) { return place.x; });
  const auto [near, far] = std::ranges::minmax(work, {}, [](Vec3 place) { return place.z; });
  for (const char* name : {"front soil", "back soil"}) {
    const SceneObject* soil = engine::FindInScene(name);
    const Vec3 middle = soil->Position();
    if (middle.z < near.z || middle.z > far.z) continue;  // this soil belongs to another day's work
    // The patch is flat: the y of its size is its depth along z.
    const Vec2 half = soil->Need<engine::GroundPatch>()->size / 2.f;
    // Each gap is the soil left over beyond the outermost work on one side. With an edge at -2 and
    // work from -1.4 the gap is 0.6 and passes; a negative gap means work outside the soil.
    for (const float gap : {left.x - (middle.x - half.x), middle.x + half.x - right.x,
                            near.z - (middle.z - half.y), middle.z + half.y - far.z})
      EXPECT_THAT(gap, testing::AllOf(testing::Gt(0), testing::Lt(1))) << name;
  }
}
INSTANTIATE_TEST_SUITE_P(Days, PavedDay, testing::Values(5, 6, 21, 22));

using DressedDay = GardenDay;

// Tall things may stand in front of the player, because they turn transparent.
TEST_P(DressedDay, NeverHidesHisFace) {
  ASSERT_TRUE(OpenDay(GetParam()));
  ExpectOnePatchOfGroundAtEachHeight();
  ASSERT_TRUE(HearGreeting());
  const Ref<SceneObject> dressing = Garden().GardenContainerTs()->NeedChild(garden::kDecorativeHouse);
  const Vec3 half = MainGameScene::instance->houseGeneractor->levelConfig->groundSize / 2.f;
  for (float z = -half.z - kFrontYard; z < half.z; ++z) {
    for (float x = -half.x; x < half.x; ++x) {
      const Vec3 place{x, 0, z};
      if (!CanBeReached(place)) continue;
      // The frames after the move give tall things the chance to change to the transparent
      // material before it is checked.
      Player().MoveCtr()->ForceSettingPosition(place);
      Frames();
      for (const engine::Renderer* thing : dressing->GetAllInChildren<engine::Renderer>()) {
        if (thing->SharedMaterial() != Level().environment->transMat &&
            Covers(*thing, place + kLens, place + kFace))
          ADD_FAILURE() << thing->Object()->Path() << " hides his face at " << Concat(place);
      }
    }
  }
}
INSTANTIATE_TEST_SUITE_P(Days, DressedDay, testing::Range(1, 33), testing::PrintToStringParamName());

using DayByCells = GardenDay;

TEST_P(DayByCells, StaysWithinTheBudgetAndLeavesNothingUndoneInItsPhoto) {
  ASSERT_TRUE(OpenDay(GetParam(), Party::Everybody, [] { GameConfig::instance->isGoogleDevice = true; }));
  const FrameBudget budget;
  LetHimWork();
  // Stops early, so that much of the work is still undone when the day is finished.
  ASSERT_TRUE(WorkUntil([] { return Step().progress > 0.2f; })) << Where();
  Picture("by_cells_1_work");
  ASSERT_TRUE(PressFinish());
  Picture("by_cells_2_result");
  const CellGrass& grass =
      *MainGameScene::instance->houseGeneractor->CellGrassOf(MainGameScene::instance->stepType);
  // Counts the children in the wrong state: the inactive ones if this grass grows, the active ones
  // if it does not.
  EXPECT_EQ(std::ranges::count(grass.parent->Children(), !grass.grows, &SceneObject::IsActiveSelf), 0);
}
INSTANTIATE_TEST_SUITE_P(Days, DayByCells, testing::Values(4, 7, 10, 11), testing::PrintToStringParamName());

class DogsAtHeel : public DayTest {};

TEST_F(DogsAtHeel, RunAndRestApart) {
  ASSERT_TRUE(OpenDay(2, Party::Everybody));
  ASSERT_TRUE(HearGreeting());
  std::vector<Ref<SceneObject>> dogs;
  for (const Ref<Src_PlayerControl> role : Player().listEmployee) {
    if (role->relationship == ERelationship::Dog) dogs.push_back(role->Object());
  }
  // The comparisons below index exactly three dogs.
  ASSERT_EQ(dogs.size(), 3);
  const auto expectApart = [&](std::string_view moment) {
    KeepPicture(moment);
    // Compares each pair once: 0 with 1, 1 with 2, and 2 with 0.
    for (int i = 0; i < 3; ++i)
      EXPECT_GT(Distance(dogs[i]->Position(), dogs[(i + 1) % 3]->Position()), 0.6f) << moment;
  };
  Walk("s", 2.5f);
  expectApart("dogs_run");
  RunFor(6);  // one dog may still be walking around another
  expectApart("dogs_rest");
}

// Range leaves out its upper bound, so these are days 1 to 12, and 17 to 28 below. Two
// instantiations of one suite need different names.
INSTANTIATE_TEST_SUITE_P(First, GardenDay, testing::Range(1, 13), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(Second, GardenDay, testing::Range(17, 29), testing::PrintToStringParamName());

}  // namespace
