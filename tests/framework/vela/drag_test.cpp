/*
 * Feeds touches to demo scenes and checks where dragged, scrolled and tapped objects end up.
 * Open() loads a scene, lets two frames pass and then subscribes to the drag and click events,
 * whose names are collected in order of arrival. Swipe, or Press with DragTo, leaves the finger
 * down until Release(), so an object can be examined during the hold as well as after RunFor() has
 * let its movement finish.
 */
#include "engine/input/input.h"
#include "framework/vela/drag/drag_coms.h"
#include "framework/vela/drag/drag_scroll.h"
#include "framework/vela/drag/scroll_drag_obj.h"
#include "framework/vela/drag/touch_movers.h"
#include "support/scene_test.h"

namespace {

using namespace Vela::Drag;

class DragTest : public SceneTest {
 protected:
  void Open(std::string_view scene) {
    OpenScene(scene);
    Frames(2);
    for (const char* name :
         {"Drag_Begin", "Drag_Moving", "Drag_End", "Click_Down", "Click_Success", "Click_Up"})
      EventUtil::AddListener(name, [this](const EventArgs& event) { heard.emplace_back(event.type); }, this);
  }

  std::vector<std::string> heard;
};

TEST_F(DragTest, ACarriedThingRisesAndGrowsAndReturnsWhenLetGo) {
  Open("DragDemo");
  SceneObject* plant = Named("plant");
  const Vec3 home = plant->Position();
  Swipe(home + kUp * 0.5f, {0, 0, 3});
  RunFor(0.5f);
  KeepPicture("DragDemo");
  EXPECT_THAT(plant->Position(), IsAround(Vec3(0, 0.6f, 3), 0.02f));
  EXPECT_EQ(plant->LocalScale(), Vec3(1.5f));
  Release();
  RunFor(0.5f);
  EXPECT_EQ(plant->Position(), home);
  EXPECT_EQ(plant->LocalScale(), kOne);
  ASSERT_GT(heard.size(), 2u);
  EXPECT_THAT((std::array{heard[0], heard[1], heard.back()}),
              ElementsAre("Drag_Moving", "Drag_Begin", "Drag_End"));

  // While the plant is in the air, a second finger grabs it too.
  Swipe(home + kUp * 0.5f, {0, 0, 3});
  RunFor(0.5f);
  const Vec2 top = PixelOf(plant->Position() + kUp * 0.8f);
  using enum engine::TouchPhase;
  // Finger 5 comes and goes while the first is still down. The return must lead to the spot before
  // the first grab, not to the mid-air place where the second finger took hold.
  engine::Input::FeedTouch({5, Down, top});
  Frames();
  engine::Input::FeedTouch({5, Move, top + Vec2(60, 0)});
  Frames();
  engine::Input::FeedTouch({5, Up, top + Vec2(60, 0)});
  Release();
  RunFor(1);
  EXPECT_EQ(plant->Position(), home);
}

TEST_F(DragTest, TheStripIgnoresATapGlidesOnAndStopsAtItsEnds) {
  Open("DragDemo");
  const auto* strip = Named("strip")->Need<Vela_ScrollDragObj>();
  const auto swipe = [&](float from, float to) {
    Swipe({from, 0.3f, -2.5f}, {to, 0.3f, -2.5f});
    Release();
    // Read before the wait below, which ends just when the strip is at rest.
    const bool glided = strip->isMoving;
    EXPECT_TRUE(RunUntil([&] { return !strip->isMoving; }));
    return glided;
  };
  Swipe({-1, 0, 0.5f}, {-1, 0.3f, -2.5f});
  DragTo(PixelOf({2, 0.3f, -2.5f}));
  Release();
  EXPECT_FALSE(strip->isMoving) << "the first finger went down elsewhere";
  // Travel of 0.09 is below what counts as a drag, while the swipe of 4 units further down runs
  // into the end at 1.
  EXPECT_FALSE(swipe(0, 0.09f));
  EXPECT_EQ(strip->Object()->Position().x, 0);
  EXPECT_TRUE(swipe(-2, 2));
  EXPECT_FLOAT_EQ(strip->Object()->Position().x, 1);
  for (int i = 0; i < 2; i++) swipe(2, -2);
  EXPECT_FLOAT_EQ(strip->Object()->Position().x, -5.5f) << "the strip must stop at its last item";
}

TEST_F(DragTest, TheStripLaysOutByWidthsAndClosesTheGapOfAHiddenItem) {
  SceneObject* row =
      Spawn(R"({"scale": 3, "nodes": [{"name": "a"}, {"name": "b"}, {"name": "c"}, {"name": "d"}]})");
  const auto places = [&] {
    std::vector<float> all;
    for (const SceneObject* item : row->Children()) all.push_back(item->LocalPosition().x);
    return all;
  };
  auto* strip = row->Add<Vela_ScrollDragObj>();
  strip->ResetObjList();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("物品尺寸未传入")));
  strip->SetSizeList({1, 2, 1, 2})->ResetObjList();
  // Neighbours stand half of each width apart: 1 - (0.5 + 1) = -0.5, then -0.5 - (1 + 0.5) = -2.
  // These are local positions, so the parent's scale of 3 does not enter.
  EXPECT_THAT(places(), ElementsAre(1, -0.5f, -2, -3.5f));

  row->NeedChild("b")->SetActive(false);
  int calls = 0;
  strip->UpdateObjList([&] { calls++; });
  RunFor(1);
  EXPECT_EQ(calls, 1);
  // The hidden b keeps its place but no longer takes up room: c moves to 1 - (0.5 + 0.5) = 0 and d
  // to 0 - (0.5 + 1) = -1.5.
  EXPECT_THAT(places(), ElementsAre(1, -0.5f, 0, -1.5f));

  strip->SetSizeList({1})->ResetObjList();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("more items than widths")));
  EXPECT_EQ(row->ChildCount(), 3);
}

TEST_F(DragTest, ATouchIsJudgedByHowFarItWent) {
  Open("ClickDemo");
  Named("settings")->Need<Src_ClickMoveObj>()->SetEnabled(false);
  DestroyNow(Named("plant")->Get<Vela_TouchScreenMoveObj>());
  const Vec3 on = Named("plant")->Position() + kUp * 0.2f;
  // Sideways the limit lies between 0.4 and 0.5, while 1.2 upward still passes and 1 downward
  // fails, so the reach is not the same in all directions.
  const struct {
    Vec3 offset;
    bool succeeds;
  } rows[] = {
      {kZero, true}, {kRight * 0.4f, true}, {kRight * 0.5f, false}, {kUp * 1.2f, true}, {kDown, false}};
  for (const auto& row : rows) {
    heard.clear();
    Press(PixelOf(on));
    DragTo(PixelOf(on + row.offset));
    Release();
    EXPECT_EQ(std::ranges::count(heard, "Click_Success") > 0, row.succeeds) << Concat(row.offset);
    // Down and Up arrive whether or not the touch counts as a click.
    EXPECT_EQ(heard.at(0), "Click_Down");
    EXPECT_EQ(heard.back(), "Click_Up");
  }
}

TEST_F(DragTest, ATappedThingFliesToItsPlaceAndSlidesAlongTheLimit) {
  Open("ClickDemo");
  SceneObject* plant = Named("plant");
  Tap(PixelOf(plant->Position() + kUp * 0.5f));
  RunFor(0.6f);
  EXPECT_THAT(plant->Position(), IsAround(Named("place")->Position(), 0.001f));
  EXPECT_TRUE(Named("settings")->Need<Src_ClickMoveObj>()->operateEnd);

  Swipe({-2, 0, -3}, {2, 0, -1});
  KeepPicture("ClickDemo");
  EXPECT_NEAR(plant->EulerAngles().z, 12, 0.1f);
  EXPECT_NEAR(plant->Position().x, 1.9f, 0.11f) << "at the terrace's edge";
  EXPECT_GT(plant->Position().z, 2.3f) << "it must slide on along the edge";
  Release();

  plant->Need<Vela_TouchScreenMoveObj>()->SetCircleData(EDragAxis::XZ_Circle, Named("terrace"), -1);
  Swipe({-2, 0, -3}, {2, 0, -3});
  // The swipe asks for 4 units along x, but the circle holds the plant 1.8 from the terrace's
  // centre, measured on the ground plane.
  EXPECT_NEAR(Length(Flat(plant->Position() - Named("terrace")->Position())), 1.8f, 0.01f);
}

TEST_F(DragTest, ItemsLeaveTheBoardForTheirRingsAndThenTheBoardLeaves) {
  Open("BoardDemo");
  RunFor(1.5f);
  Swipe({0, 0.2f, -2.9f}, {-1, 0.2f, -2.9f});
  Release();
  // Read once, after the swipe has shifted the row: as an item leaves, the next has to move up to
  // this x.
  const float firstSlot = Named("plant")->Position().x;
  EXPECT_NEAR(firstSlot, -1.3f - 20 * 1.5f * kFrame, 0.01f);

  float ring = -1.6f;
  for (const char* name : {"plant", "dog", "lamp"}) {
    SceneObject* item = Named(name);
    EXPECT_NEAR(item->Position().x, firstSlot, 0.01f) << name << " should have moved up";
    Swipe(item->Position(), {ring, 0, 1});
    Release();
    RunFor(3);
    EXPECT_THAT(item->Position(), IsAround(Vec3(ring, 0, 1), 0.08f)) << name;
    EXPECT_NEAR(item->LocalScale().x, 1.4f, 0.01f);
    if (ring < 0) KeepPicture("BoardDemo");
    ring += 1.6f;
  }
  EXPECT_FALSE(Named("board")->IsActive());
  // The controller looks up names that differ from the scene's: "puppy" is the dog, and the lamp's
  // name contains "floor".
  EXPECT_EQ(DragController::GetDragObjByName("puppy"), Named("dog"));
  EXPECT_EQ(DragController::GetDragObjContainName("floor"), Named("lamp"));
}

TEST_F(DragTest, APickedItemFliesToItsDestinationIfItHasOne) {
  Open("BoardDemo");
  RunFor(1.5f);
  auto* board = Named("board")->Need<DragScroll>();
  board->bl_drag = board->bl_playDropDown = board->bl_absorbToDest = board->bl_reposition = false;
  board->bl_flyToDest = board->bl_showLine = true;
  board->destRotationList = {{0, 90, 0}};
  Tap(PixelOf(Named("lamp")->Position() + kUp * 0.3f));
  RunFor(1.2f);
  // Destinations go by order of picking: the lamp, tapped first, lands at -1.6, where the plant's
  // ring is in the test above, and takes the first rotation. The dog, as pick 2, finds none.
  EXPECT_THAT(Named("lamp")->Position(), IsAround(Vec3(-1.6f, 0, 1), 0.01f));
  EXPECT_NEAR(Named("lamp")->EulerAngles().y, 90, 0.1f);
  EXPECT_TRUE(Named("lamp")->Get<DragCom_Move>());
  Named("lamp")->Need<DragCom_Assemble>()->Dispose();
  Tap(PixelOf(Named("dog")->Position() + kUp * 0.3f));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no destination for pick 2")));
}

}  // namespace
