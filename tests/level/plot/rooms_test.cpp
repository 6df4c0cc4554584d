// The nodes of rooms, in the real level with two plain houses on its plot.
#include "engine/assets/content.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/texture.h"
#include "engine/painting/paintable.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config_data.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "support/level_test.h"

namespace {

using enum EnumGameStepType;
using engine::Renderer;
using Days = std::vector<EnumGameStepType>;

class RoomsTest : public LevelTest {
 protected:
  // The text ends with a comma because it is pasted in before another field of the layout.
  static constexpr char kHouses[] = R"("levelDatas": [
    {"houseConfig": "test/house.asset", "houseData": {"houseSize": [4, 0, 6], "wallWithDoor": {"front": true}}},
    {"houseData": {"houseSize": [2, 0, 2], "houseSide": "Back"}}], )";

  [[nodiscard]] bool Enter(std::string_view houses) {
    return EnterPlot(
        "GD_1_1",
        Concat(houses, R"("template_PolishGroundRealObj": "Assets/Greenhold/garden/room_set.prefab", )"));
  }

  [[nodiscard]] bool EnterPlot(std::string_view name, std::string_view more) {
    engine::SetContent("test/wall.prefab", R"({"parts": [{"colour": "stone", "box": [1, 2, 0.2]}]})");
    engine::SetContent("test/door.prefab", R"({"like": "test/wall.prefab"})");
    engine::SetContent("test/house.asset", R"({"type": "HouseConfig",
      "Wall": "test/wall.prefab", "Window": "test/wall.prefab", "Door": "test/door.prefab",
      "polishTexture2D": "Assets/Greenhold/garden/dirt/clay.png"})");
    const std::string layout = Concat("Assets/Game/ArtAsset/房间_关卡/Garden/", name, ".asset");
    std::string text = engine::ReadContent(layout).value();
    // `more` goes right before groundSize, so it must be empty or consist of whole members, each
    // followed by a comma. If the layout had no such field, insert would throw. The changed text
    // has to be in place before EnterLevel loads the plot.
    text.insert(text.find("\"groundSize\""), more);
    engine::SetContent(layout, text);
    return EnterLevel();
  }

  // Rewrites the house's schedule in a level that is already running and makes the rooms anew. The
  // full list of steps is put together in order: those done, today's, then those waiting. Returns
  // the first house's room.
  static Src_LevelNode& MakeRooms(const Days& done, EnumGameStepType today, const Days& waiting) {
    MainGameScene& level = *MainGameScene::instance;
    level.curHouseCompleteStep = level.houseAllStep = done;
    level.stepType = level.houseAllStep.emplace_back(today);
    level.curHouseWaitStep = waiting;
    level.houseAllStep.insert(level.houseAllStep.end(), waiting.begin(), waiting.end());
    // The old rooms are dropped first, so that index 0 is a room made for the new schedule.
    Level().levelLogic.clear();
    Level().InitRooms();
    return *Level().levelLogic.at(0);
  }

  static Vec3 SizeOf(const SceneObject* plane) { return plane->Need<Renderer>()->WorldBounds().Size(); }
};

TEST_F(RoomsTest, EachHouseGetsANodeThatFitsItsFloor) {
  ASSERT_TRUE(Enter(kHouses));
  // The doorway has to be registered before MakeRooms, since the rooms read it when they are made.
  LevelConfigData::levelDataArray->at(1).floorDoorCenter = {0, 0, 3};
  LevelConfigData::levelDataArray->at(1).floorDoorSize = {1, 0, 0.5f};
  const Src_LevelNode& front = MakeRooms({}, 倒水泥, {});
  ASSERT_EQ(Level().levelLogic.size(), 2);
  const Src_LevelNode& back = *Level().levelLogic[1];
  EXPECT_EQ(front.doorObj->name, "door");
  EXPECT_LT(front.doorObj->Position().z, -3);
  // The floor is 4 x 6, so (2, -3) is its very corner and still counts as inside. A point far
  // below the floor is outside, even in the middle of the room.
  EXPECT_FALSE(front.IsObjectOutRoom({2, 0, -3}));
  EXPECT_TRUE(front.IsObjectOutRoom({2.01f, 0, 0}) && front.IsObjectOutRoom({0, -6, 0}));
  EXPECT_TRUE(!back.IsObjectOutRoom({0, 0, 4.2f}) && back.IsObjectOutRoom(kZero));

  const SceneObject* poured = back.Plane_PaintPouringCementRootFloor->NeedChild(0);
  EXPECT_LT(Distance(SizeOf(poured), {2, 0, 2}), 0.001f);
  EXPECT_EQ(Flat(poured->Position()), Flat(back.roomCenterPos));
  RunFor(0.4f);
  const SceneObject& doorway = *back.Object()->NeedChild("门口_1");
  // The doorway's plane is 0.1 larger than the opening of 1 x 0.5 in both directions.
  EXPECT_LT(Distance(SizeOf(doorway.NeedChild(1)), {1.1f, 0, 0.6f}), 0.001f);
  // Both planes of the doorway share one mask, so what is painted on the first shows on the
  // second. The room's floor must have another, or painting one would mark the other.
  const auto& doorwayMask = doorway.NeedChild(0)->Need<engine::Paintable>()->Mask();
  EXPECT_EQ(doorway.NeedChild(1)->Need<Renderer>()->SharedMaterial()->Mask(), doorwayMask);
  EXPECT_NE(poured->Need<engine::Paintable>()->Mask(), doorwayMask);
}

TEST_F(RoomsTest, AHousesOwnDirtLiesOnItsFloorOnTheDayOfPolishingToo) {
  SceneCommon::Init();
  GameData::SetCurrLevel(8);
  // EnterPlot is used directly to keep the layout's own template for the floor, which Enter would
  // replace.
  ASSERT_TRUE(EnterPlot("GD_1_2", kHouses));
  const SceneObject* floor = Level().gardenLogic->currStepTs->NeedInChildren("Plane_脏地板");
  EXPECT_EQ(floor->Need<Renderer>()->SharedMaterial()->GetTexture("_Texture_2")->address,
            "Assets/Greenhold/garden/dirt/clay.png");
}

TEST_F(RoomsTest, APlotWithoutHousesIsOneRoom) {
  ASSERT_TRUE(Enter(""));
  const Src_LevelNode& room = MakeRooms({倒水泥}, 清洁泳池, {});
  // Without houses the whole ground serves as the room, and its door is in the middle of the front
  // edge, at -25 / 2 = -12.5.
  EXPECT_LT(Distance(room.roomSize, {14, 0, 25}), 0.001f);
  EXPECT_LT(Distance(room.doorObj->Position(), {0, 0, -12.5f}), 0.001f);
}

TEST_F(RoomsTest, TheFloorShowsWhatOtherDaysDoToIt) {
  // `shown` lists the layers that must be visible, and an empty text means none of the three.
  // Steps still waiting add nothing by themselves: dirt appears only once 倒水泥 or 铺地板 is done and
  // 抛光 is today or still to come. A finished 铺地板 hides the cement.
  const struct {
    Days done;
    EnumGameStepType today;
    Days waiting;
    std::string_view shown;
  } kCases[] = {
      {{}, 砸家具, {倒水泥}, ""},
      {{倒水泥}, 砸家具, {}, "cement"},
      {{倒水泥, 铺地板}, 砸家具, {}, "shine"},
      {{抛光}, 砸家具, {}, "shine"},
      {{铺地板}, 砸家具, {抛光}, "dirt shine"},
      {{}, 砸家具, {铺地板, 抛光}, ""},
      {{}, 铺地板, {抛光}, ""},
      {{倒水泥}, 抛光, {}, "dirt shine"},
  };
  ASSERT_TRUE(Enter(kHouses));
  for (const auto& [done, today, waiting, shown] : kCases) {
    SCOPED_TRACE(Concat(done.size(), EnumName(today), waiting.size()));
    const Src_LevelNode& room = MakeRooms(done, today, waiting);
    const auto wants = [&](std::string_view what) { return shown.find(what) != shown.npos; };
    EXPECT_EQ(room.groundBurnishingObj->IsActive(), wants("shine"));
    EXPECT_EQ(room.Plane_PaintDirtyFloor->IsActive(), wants("dirt"));
    const SceneObject& cement = *room.Plane_PaintPouringCementRootFloor->NeedChild(1);
    ASSERT_EQ(cement.IsActive(), wants("cement"));
    // Cement from an earlier day must be there in full from the start, not waiting to be painted.
    if (wants("cement")) EXPECT_EQ(cement.Need<Renderer>()->SharedMaterial()->Mask()->Pixel(0, 0).a, 1);
  }
}

}  // namespace
