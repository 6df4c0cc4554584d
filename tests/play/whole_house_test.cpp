// Furnishes each house completely with one finger, and the cottage on a phone, a tall phone and a tablet.
#include <set>

#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/programs.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/scene/active_list.h"
#include "framework/tessel/ui.h"
#include "state/save/saved_amount.h"
#include "support/frame_budget.h"
#include "support/shopping_test.h"
#include "views/screen_claim.h"
#include "views/ui_loading_canvas.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

using engine::Rect;

// Plays the shopping part of the game through simulated touches and checks what the player sees
// and keeps. The WholeHouse tests run once for each pair of house and screen size. One buys the
// furniture group by group and checks gold and rooms again after a relaunch; the other sets the
// player on five spots in each open room and looks for signs that overlap or are cut off. Both
// call Begin first, so that save and screen size are ready before a scene opens. The HouseLaunch
// tests watch loading: shader programs, the bar and the first frame's cost.
struct Visit {
  int house, width, height;
};

class WholeHouse : public ShoppingTestBase, public testing::WithParamInterface<Visit> {
 protected:
  void Begin(uint64_t gold) {
    PrepareSave(gold);
    engine::Screen::SetSize(GetParam().width, GetParam().height);
  }

  // The width isn't part of the name, so no two visits may share both house and height, or their
  // pictures would get the same names.
  static void Picture(std::string_view name) {
    KeepPicture(Concat("house", GetParam().house, "_", GetParam().height, "_", name));
  }

  // Follows the path to the target, but gives up on each corner after six seconds.
  void WalkTo(Vec3 target) {
    const Vec2 thumb = engine::Screen::Size() * Vec2(0.5f, 0.3f);
    engine::NavPath path;
    ASSERT_TRUE(engine::Navigation::FindPath(PlayerAt(), target, path));
    Press(thumb);
    DragTo(thumb + Vec2(0, 30));
    for (const Vec3 corner : path.corners) {
      // The limit counts anew for each corner. Running out of frames is no failure here; the
      // caller notices it by checking which room the player is in.
      for (int frame = 0; frame < 300 && Length(Flat(corner - PlayerAt())) > 0.12f; frame++) {
        const Vec3 offset = corner - PlayerAt();
        DragTo(thumb + Normalise(Vec2(offset.x, offset.z)) * 300.0f);
      }
    }
    Release();
    RunFor(1);
  }

  // One group with an alpha of exactly 0 among the node and its ancestors hides it. A sign that is
  // still fading counts as shown.
  static bool Shows(const SceneObject* node) {
    for (; node; node = node->Parent()) {
      if (const auto* group = node->Get<engine::CanvasGroup>(); group && group->Alpha() == 0) return false;
    }
    return true;
  }

  static void ExpectSignsWholeAndFree() {
    std::vector<std::pair<const ScreenClaim*, Rect>> shown;
    for (const ScreenClaim* claim : engine::ActiveList<ScreenClaim>::All()) {
      const SceneObject* node = claim->Object();
      // The factor 0.9 forgives a slight touch: a sign 200 pixels wide is tested as 180, so 10
      // pixels on each side may be covered or off the screen.
      const Vec2 size = node->Need<engine::Rectangle>()->Size() * Vec2(node->LocalScale()) * 0.9f *
                        UI::canvas()->ScaleFactor();
      const std::optional<Vec2> centre = engine::LocalToScreen(node);
      if (centre && size.x > 0 && Shows(node)) shown.emplace_back(claim, Rect::Around(*centre, size));
    }
    const Rect screen{{}, engine::Screen::Size()};
    for (const auto& [sign, box] : shown) {
      // Hud claims aren't tested themselves, but they stay in the list, so the other signs must
      // keep clear of them.
      if (sign->rank == ScreenClaim::Rank::Hud) continue;
      SCOPED_TRACE(Concat(sign->rank, " with the player at ", PlayerAt()));
      EXPECT_TRUE(screen.Contains(box.min) && screen.Contains(box.max));
      for (const auto& [other, otherBox] : shown) {
        // Boxes overlap only if the shared part is positive on both axes. With x ranges 0 to 100
        // and 80 to 200 they share 20, but if one ends at y 50 where the other begins, shared.y is
        // 0 and they pass.
        const Vec2 shared = glm::min(box.max, otherBox.max) - glm::max(box.min, otherBox.min);
        EXPECT_FALSE(other != sign && shared.x > 0 && shared.y > 0)
            << sign->Object()->Path() << " and " << other->Object()->Path();
      }
    }
  }
};

TEST_P(WholeHouse, IsBoughtRoomByRoomAndIsStillThereNextTime) {
  // Must cover the prices of the whole house, because spent is subtracted from it without a sign.
  constexpr uint64_t kGold = 15'000;
  Begin(kGold);
  std::optional<FrameBudget> budget;
  if (GetParam().height == FrameBudget::kHeight)
    budget.emplace(GetParam().house == 4 ? kFarmFrame : kHouseFrame);
  OpenScene("LoadingScene");
  Frames(5);
  Picture("0_loading");
  ASSERT_TRUE(RunUntil([] { return Hub() && Hub()->curStaffScene; }));
  SwitchTo(GetParam().house);
  Picture("0_new");
  uint64_t spent = 0;
  for (int room = 1; room <= std::ssize(House()->rooms); room++) {
    for (StaffFurnitureNode* group : Room(room)->StaffFurnitureNodes()) {
      SCOPED_TRACE(group->GroupName());
      spent += ParseAmount(group->FurnitureData().unlockAll_cost);
      const Vec3 middle = Room(room)->Object()->Position();
      // The usual spot is 60% of the way from the group's tip to the middle of the room, then a
      // step back: a tip at x 5 and a middle at x 0 give x 2.
      WalkTo(Room(room)->Object()->name == "house4_菜园"
                 ? middle + kRight * 1.8f
                 : Flat(Lerp(group->uiTipsPos3D, middle, 0.6f)) - kForward);
      EXPECT_EQ(Hub()->PlayerInRoomId(), room);
      ExpectSignsWholeAndFree();
      OpenChoice(group);
      const Vec2 piece(Hub()->main_camera->WorldToScreen(group->Middle()));
      // On a screen of 1080 x 2400 the piece must be within about 22 pixels of x 540 and within
      // 120 pixels of y 1584.
      EXPECT_NEAR(piece.x / GetParam().width, 0.5f, 0.02f);
      EXPECT_NEAR(piece.y / GetParam().height, 0.66f, 0.05f)
          << "it must be in the middle of the space above the sheet";
      if (group == Room(room)->StaffFurnitureNodes().back()) Picture(Concat(room, "_choice"));
      ASSERT_TRUE(TapOn("card1/btn_select"));
      ASSERT_TRUE(RunUntil(HudShows, 15));
      RunFor(1);
      ExpectSignsWholeAndFree();
    }
    Picture(Concat(room, "_room"));
  }
  EXPECT_EQ(ShownGold(), kGold - spent);

  // Ends the budget before the relaunch, so that it spans only the shopping.
  budget.reset();
  Relaunch();
  EnterAndWait();
  EXPECT_EQ(SavedGold(), kGold - spent);
  // With every room open, the locked room's id is one past the last: 6 in a house of five rooms.
  EXPECT_EQ(House()->curLockRoomId, std::ssize(House()->rooms) + 1);
  for (const StaffRoom* room : House()->rooms) EXPECT_FALSE(room->GetFirstNotBoughtFurnitureGroup());
}

TEST_P(WholeHouse, NoSignIsUnderTheCountersOrOverlapsAnotherWhereverThePlayerStands) {
  Begin(UINT64_MAX);
  EnterAndWait();
  SwitchTo(GetParam().house);
  View_GoldAndDiamondUI* bar = View_GoldAndDiamondUI::Instance();
  StaffSaveData::CoinsIncrease(128'500'000);
  bar->Init();
  for (engine::CanvasGroup* counter : {bar->adCouponRoot, bar->diamondRoot}) bar->ShowCurrency(counter, true);
  const TableRows<Meta房间经验表_Entity>& rooms = StaffExcelConfig::RoomsOf(GetParam().house);
  for (int room = 1; room < rooms.size(); room++)
    StaffSaveData::AddExp(rooms.At(room).lvExp);  // the last room stays locked, with its sign
  House()->RefreshExp(kZero, /*isInit=*/true);

  int stop = 0;
  for (const Ref<StaffRoom>& room : House()->rooms) {
    if (room->RoomId() == House()->curLockRoomId) break;
    for (const Vec2 offset : {Vec2(-1, -1.2f), {1.9f, -1.2f}, {-1.9f, 0.6f}, {1.9f, 1.9f}, {0, 0}}) {
      const Vec3 spot = room->Object()->Position() + Vec3(offset.x, 0, offset.y);
      PutPlayer({spot.x, PlayerAt().y, spot.z});
      RunFor(1.3f);
      ExpectSignsWholeAndFree();
      ++stop;
      // Each room has five stops, so this takes stops 1, 6, 11 and so on, the first spot of each
      // room.
      if (stop % 5 == 1) Picture(Concat("signs_", stop));
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Screens, WholeHouse,
                         testing::Values(Visit{1, 1080, 1920}, Visit{1, 1080, 2400}, Visit{1, 1536, 2048},
                                         Visit{2, 1080, 2400}, Visit{3, 1080, 2400}, Visit{4, 1080, 2400}),
                         [](const auto& info) {
                           return Concat("house", info.param.house, "_", info.param.height);
                         });

using HouseLaunch = ShoppingTestBase;

TEST_F(HouseLaunch, AllShaderProgramsAreMadeBehindTheBar) {
  OpenScene("LoadingScene");
  ASSERT_TRUE(RunUntil([] {
    if (Hub() && Hub()->curStaffScene) return true;
    // Drawing stops as soon as the house is there, so a program that is still to be made then was
    // missed during loading.
    engine::Display::DrawDry();
    return false;
  }));
  const engine::gpu::DryRun dry;
  EXPECT_FALSE(engine::MakeNextProgram());
}

TEST_F(HouseLaunch, TheBarFillsStepByStepAndTheFirstFrameKeepsTheBudget) {
  engine::Screen::SetSize(54, 96);
  OpenScene("LoadingScene");
  std::vector<float> fills;
  ASSERT_TRUE(RunUntil([&] {
    // Sampled before the scene is checked, so the last entry is the fill at the moment when
    // loading ends.
    fills.push_back(UI_LoadingCanvas::Instance()->loadingBar->Fill());
    return Hub() && Hub()->curStaffScene;
  }));
  EXPECT_TRUE(std::ranges::is_sorted(fills));
  // Equal neighbours pass the sorting check, so this asks for five different values: 0, 0, 0.3,
  // 0.6, 0.8, 1 is enough.
  EXPECT_GE(std::set(fills.begin(), fills.end()).size(), 5u);
  EXPECT_EQ(fills.back(), 1);

  // The screenshot draws the frame whose figures are read below, so it has to come first.
  ASSERT_FALSE(engine::Display::TakeScreenshot().pixels.empty());
  EXPECT_LE(engine::Graphics::LastFrame().drawCalls, kAnyFrame.drawCalls);
  EXPECT_LE(engine::Graphics::LastFrame().vertices, kAnyFrame.vertices);
}

}  // namespace
