// Checks the houses against their tables and against what the code expects in them.
#include "engine/animation/animator.h"
#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/texture.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "state/addressable_manager.h"
#include "state/staff_global_data.h"
#include "support/frame_budget.h"
#include "support/house_test.h"
#include "support/tables.h"

namespace {

// Styles are counted from 0, so the last one is kStyles - 1.
constexpr int kStyles = 4;

class Houses : public HouseTestBase {
 protected:
  // Runs the check in every house. Building a house logs an error for each name that is missing from the
  // tables, and that fails the test.
  void InEachHouse(const std::function<void(int houseId)>& check) {
    Enter();
    // Houses are numbered from 1 without gaps, and the first missing address ends the loop. A new
    // house with the next number is checked without a change here.
    for (int id = 1; engine::HasAddress(AddressableManager::GetStaffHouseRes(id)); ++id) {
      SCOPED_TRACE(Concat("house ", id));
      Hub()->ConvertScene(id);
      // The change of house takes several frames, and House() must not be used for the check
      // before it has ended.
      ASSERT_TRUE(RunUntil([] { return Hub()->isConvertEnd; }));
      check(id);
    }
  }

  // Looked up anew in each call, since the pointers belong to the house that is current at the
  // time.
  static std::vector<StaffFurnitureNode*> Groups() {
    return House()->Object()->GetAllInChildren<StaffFurnitureNode>();
  }

  void Furnish(int style) {
    OpenAllRooms();
    for (StaffFurnitureNode* group : Groups()) group->Using2(style);
    // Until then one could still walk through the new furniture, and the checks of paths would
    // prove nothing.
    RunFor(kUntilFurnitureIsSolid);
  }

  static void ExpectPicturesWithinBudget() {
    engine::Display::TakeScreenshot();  // draws the new icons, so that the next screenshot doesn't have to
    engine::Display::TakeScreenshot();
    EXPECT_LE(engine::Graphics::LastFrame().drawCalls, kAnyFrame.drawCalls);
    EXPECT_LE(engine::Graphics::LastFrame().vertices, kAnyFrame.vertices);
  }
};

TEST_F(Houses, EveryRowHasItsRoomOrGroupWithVariantsAndIcons) {
  InEachHouse([](int id) {
    const StaffResPath_SO& folders = StaffGlobalData::ResPath();
    // Equal counts together with the search for each row mean that the house has no room that the
    // table doesn't know. The groups of furniture are checked in the same way below.
    EXPECT_EQ(std::ssize(House()->rooms), StaffExcelConfig::RoomsOf(id).size());
    for (const Meta房间经验表_Entity& row : StaffExcelConfig::RoomsOf(id)) {
      ASSERT_TRUE(Room(row.id)) << row.roomId;
      EXPECT_TRUE(Room(row.id)->LockCenterTrans());
      EXPECT_FALSE(Room(row.id)->PlaneTransList().empty());
      EXPECT_TRUE(engine::LoadNow<engine::Sprite>(Concat(folders.RoomIconPath, "/Icon", row.roomId, ".png")));
    }

    EXPECT_EQ(std::ssize(Groups()), StaffExcelConfig::FurnitureOf(id).size());
    for (const meta家具表_Entity& row : StaffExcelConfig::FurnitureOf(id)) {
      SCOPED_TRACE(row.item_name);
      const StaffFurnitureNode* group =
          House()->GetFurnitureNode(StaffExcelConfig::GetLocalFurnitureID(id, row.id));
      // The heading is row 1 of the table, so the row with id 5 is reported as row 6.
      ASSERT_TRUE(group) << TableAddress(Concat("meta家具表_", id)) << ", row " << row.id + 1
                         << ", column item_name: the house has no " << row.item_name;
      // A group carries the name of its room in front, as 客厅_地板 does with 客厅. One that hangs in
      // the wrong room is found here.
      EXPECT_TRUE(group->GroupName().starts_with(group->staffRoom->Object()->name));
      EXPECT_TRUE(group->staffRoom->InThisRoom(group->uiTipsPos3D, 0));
      EXPECT_EQ(group->SubFurnitureCount(), kStyles);
      // House 4 takes its furniture icons from a different folder than the other houses.
      const std::string& folder = id == 4 ? folders.FurnitureIconPath : folders.FurnitureBIconPath;
      for (const std::string& name : group->GetBuyFurnitureNameArray()) {
        EXPECT_TRUE(engine::LoadNow<engine::Sprite>(Concat(folder, "/", name, ".png"))) << name;
      }
    }

    const auto* mailbox = House()->Object()->NeedInChildren("交互_信箱")->GetInChildren<engine::Animator>();
    House()->OpenMailBoxAni();
    EXPECT_EQ(mailbox->GetInt("open"), 1);
  });
}

TEST_F(Houses, InEveryStyleOneCanWalkToAllPlacesAndNearEveryTip) {
  InEachHouse([&](int id) {
    OpenGate();
    for (int style = 0; style < kStyles; ++style) {
      SCOPED_TRACE(Concat("style ", style));
      Furnish(style);
      for (const char* place : {"玩家出生点", "女友出生点", "宠物出生点", "宠物的窝", "路边"}) {
        EXPECT_TRUE(IsReachable(House()->Object()->NeedInChildren(place)->Position())) << place;
      }
      for (const StaffFurnitureNode* group : Groups()) {
        engine::NavPath path;
        // A tip may float above furniture, where nobody can stand. The path then ends beside it,
        // so what counts is the distance on the ground from the last corner to the tip, which must
        // be less than innerRadius.
        ASSERT_TRUE(engine::Navigation::FindPath(PlayerAt(), Flat(group->uiTipsPos3D), path));
        EXPECT_LT(Length(Flat(path.corners.back() - group->uiTipsPos3D)),
                  StaffExcelConfig::metaConfig()->innerRadius)
            << group->GroupName();
      }
    }
  });
}

TEST_F(Houses, EveryRoomIsDrawnWithinTheBudget) {
  // An upright picture of 9:16. The budget counts draw calls and vertices, not pixels, so a small
  // one will do.
  engine::Screen::SetSize(135, 240);
  InEachHouse([&](int id) {
    // The house is measured once as it is on arrival, and then room by room with all rooms open
    // and the last style in place.
    ExpectPicturesWithinBudget();
    Furnish(kStyles - 1);
    for (const StaffRoom* room : House()->rooms) {
      SCOPED_TRACE(room->Object()->name);
      PutPlayer(room->Object()->Position() - kForward * 1.5f);
      // The game runs on after the jump, so that the picture shows the room as a player standing
      // there sees it and not the moment of arrival.
      RunFor(1.5f);
      ExpectPicturesWithinBudget();
    }
  });
}

}  // namespace
