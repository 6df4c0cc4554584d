// Tiled floors, their fragments, and furniture slots.
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/mesh/shatter.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/physics/rigid_body.h"
#include "framework/tag_layer.h"
#include "framework/tessel/res.h"
#include "framework/vela/mesh_tool.h"
#include "level/plot/level_config_data.h"
#include "level/plot/src_tile_new.h"
#include "level/plot/tiling_floor.h"
#include "level/work/crash_tile_fragment.h"
#include "plot_test.h"
#include "state/global_data.h"

namespace {

using engine::BoxCollider;
using engine::Renderer;
using enum FloorTilingType;

// Floors made by Lay are centred at the origin, with the width along x and the depth along z. The
// expected edges and positions below follow from that.
class TiledFloors : public PlotTest {
 protected:
  // The slanted patterns end in triangles, whose templates are put into Res::objDic here, before
  // any floor is laid.
  TiledFloors() {
    for (const char* name : {GlobalData::tile_triangle, GlobalData::breaked_tile_triangle}) {
      const std::string& address = GlobalData::GetTemplatePath(name);
      (*Res::objDic)[address] = engine::LoadNow<Template>(address);
    }
  }

  SceneObject* Sheet(Vec2 size) { return Spawn(Concat(R"({"plane": [)", size.x, ", ", size.y, "]}")); }

  TilingFloor::Tiles Lay(FloorTilingType pattern, Vec2 floor, Vec2 tile) {
    return TilingFloor::InstantiateTilingTile(Sheet(floor), Spawn("{}"), pattern, Sheet(tile), false);
  }

  static Bounds BoundsOf(const TilingFloor::Tiles& tiles) {
    Bounds all;
    for (const SceneObject* tile : tiles) all.Include(tile->Need<Renderer>()->WorldBounds());
    return all;
  }

  // Chooses a plot with one house of 4 x 3. `fields` are added to the house's configuration.
  void ChooseHouse(std::string_view fields) {
    // One template serves as wall, window and door, since these tests look at the floor and the
    // furniture. The extra fields follow a comma, so at least one must be given.
    SetTemplate("wall", R"({"parts": [{"colour": "stone", "box": [1, 3, 0.2]}]})");
    engine::SetContent("test/house.asset", Concat(R"({"type": "HouseConfig", "Wall": "test/wall.prefab",
      "Window": "test/wall.prefab", "Door": "test/wall.prefab", )",
                                                  fields, "}"));
    Choose(R"("levelDatas": [{"houseConfig": "test/house.asset", "houseData": {"houseSize": [4, 0, 3]}}])");
  }
};

TEST_F(TiledFloors, EachPatternCoversItsFloor) {
  // A tile's second side runs along x. On the 10 x 6 floor, tiles of 3 x 2 make 10 / 2 = 5 columns
  // and 6 / 3 = 2 rows, so 10 tiles. Depth 7 needs a third row, which then reaches from -3.5 to
  // 5.5. Width 9 doesn't fit, so 5 x 3 tiles are shrunk to end at 4.5 and 3.5.
  const struct {
    FloorTilingType pattern;
    Vec2 floor, tile;
    size_t count;
    float rightEdge, backEdge;
  } kCases[] = {
      {平铺, {10, 6}, {3, 2}, 10, 5, 3},
      {平铺, {10, 7}, {3, 2}, 15, 5, 5.5f},  // the width fits, so no tile is resized: the back row sticks out
      {平铺, {9, 7}, {3, 2}, 15, 4.5f, 3.5f},
      {工字铺, {10, 12}, {3, 2}, 22, 5, 6},  // each of the two shifted rows has an extra tile
      {步步高铺, {10, 15}, {3, 2}, 29, 5, 7.5f},
  };
  for (const auto& [pattern, floor, tile, count, rightEdge, backEdge] : kCases) {
    SCOPED_TRACE(Concat(EnumName(pattern), " ", floor.x, " x ", floor.y));
    const TilingFloor::Tiles tiles = Lay(pattern, floor, tile);
    EXPECT_EQ(tiles.size(), count);
    EXPECT_THAT(BoundsOf(tiles).max, IsAt(rightEdge, 0, backEdge));
  }
  // Tiles are numbered along the depth first: tiles 0 and 1 fill the first column at x = -4, so
  // tile 2 opens the next one at x = -2.
  const SceneObject& third = *Lay(平铺, {10, 6}, {3, 2})[2];
  EXPECT_EQ(third.name, "Tile_2");
  EXPECT_THAT(third.Position(), IsAt(-2, 0, -1.5f));

  EXPECT_EQ(Lay(斜铺, {4, 4}, {1, 1}).size(), 5u + 5 + 3 + 3 + 1 + 1);
  // This pattern isn't laid here: the result is empty, and one error is reported.
  EXPECT_THAT(Lay(人字铺, {4, 4}, {1, 1}), IsEmpty());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("地板铺设失败")));
}

TEST_F(TiledFloors, SlantedPlanksFitWholeColumnsAndEndInTriangles) {
  const Vec2 plank{0.5f, 2};  // columns are 1.06 wide before they are stretched to fill the floor
  const TilingFloor::Tiles tiles = Lay(鱼骨铺, {4.5f, 4}, plank);
  // 4.5 / 1.06 gives 4 whole columns, each stretched to 1.125. They hold 4 planks each, and 8
  // triangles follow. The first of these, at index 16, is on the border of the first two columns:
  // -2.25 + 1.125 = -1.125.
  ASSERT_EQ(tiles.size(), 4u * 4 + 8);
  EXPECT_NEAR(TilingFloor::tileWidth, 4.5f / 4, 1e-4f);
  // The first plank of the second column lies upside down: turning a plank over mirrors its slant.
  EXPECT_THAT(tiles[4]->Up(), IsAt(0, -1, 0));
  EXPECT_THAT(tiles[16]->Position(), IsAt(-1.125f, 0, -2));

  EXPECT_EQ(TilingFloor::TilingHerringboneTile(Sheet({4.5f, 4}), Sheet(plank), Spawn("{}")).size(), 16u);
  // Twelve whole tiles would cover the floor of 4 x 3; with halves among them it takes 14 pieces.
  SceneObject* half = Sheet({1, 0.5f});
  EXPECT_EQ(TilingFloor::TilingAllTile(Sheet({4, 3}), Sheet({1, 1}), half, half, Spawn("{}")).size(), 14u);

  for (const SceneObject* tile : TilingFloor::InstantiateBreakableTile(Sheet({4.5f, 4}), Spawn("{}"), 鱼骨铺,
                                                                       Sheet(plank), Sheet(plank)))
    EXPECT_THAT(tile->NeedChild(0)->ChildCount(), testing::AllOf(testing::Ge(3), testing::Le(8)));
}

TEST_F(TiledFloors, ShardsFillTheWholeAndFaceOutwards) {
  for (const char* model : {"old_tile/whole", "tile/corner"}) {
    const engine::Mesh& whole = *Spawn(Concat(R"({"model": ")", model, R"("})"))->Need<Renderer>()->GetMesh();
    const Vec3 size = whole.LocalBounds().Size();
    const bool isOld = model == std::string_view("old_tile/whole");
    const float box = size.x * size.y * size.z * (isOld ? 1 : 0.5f);
    for (int pieces = 3; pieces <= 8; ++pieces) {
      SCOPED_TRACE(Concat(model, " in ", pieces));
      const std::vector<engine::Shard> shards = engine::Shatter(whole, pieces, pieces);
      ASSERT_EQ(std::ssize(shards), pieces);
      // Equal arguments must cut the mesh in the same places, whatever was cut before.
      EXPECT_EQ(shards.back().place, engine::Shatter(whole, pieces, pieces).back().place);
      float volume = 0;
      for (const auto& [mesh, place] : shards) {
        SceneObject* shard = Spawn("{}");
        shard->Add<engine::MeshRenderer>()->SetMesh(mesh);
        // No shard may be a mere splinter: each has more than a sixth of the average share.
        EXPECT_GT(MeshExtend::GetVolume(shard), box / pieces / 6);
        volume += MeshExtend::GetVolume(shard);
        if (isOld)
          EXPECT_EQ(mesh->Data().vertices[0].red, 0xC4) << "a shard must have the colour of the ornament";
        // Normals are compared with the direction from a point at half the height above the
        // shard's own origin. A product that isn't positive would mean a face turned inwards.
        for (const engine::Vertex& corner : mesh->Data().vertices)
          EXPECT_GT(glm::dot(corner.Normal(), corner.position - kUp * (size.y / 2)), 0);
      }
      // Together the shards fill 78 to 102 percent of the solid, so small gaps between them are
      // allowed.
      EXPECT_NEAR(volume / box, 0.9f, 0.12f);
    }
  }
}

TEST_F(TiledFloors, AnOldFloorIsLaidForItsDayWithHiddenFragments) {
  SetTemplate("old", R"({"model": "old_tile/whole"})");
  ChooseHouse(R"("oldTileShapeTemplate": "test/old.prefab", "breakedTileShapeTemplate": "test/old.prefab")");
  builder->Init();
  EXPECT_FALSE(LevelConfigData::levelDataArray->at(0).cleanTileParentTrans);

  level->stepType = EnumGameStepType::铲地板;
  builder->Init();
  const SceneObject& floor = *LevelConfigData::levelDataArray->at(0).cleanTileParentTrans;
  ASSERT_GE(floor.ChildCount(), 12);
  // The argument includes inactive objects. The next search leaves them out and finds nothing, so
  // the fragments are all there but hidden.
  EXPECT_EQ(floor.GetAllInChildren<CrashTileFragment>(true).size(), 3u * floor.ChildCount());
  EXPECT_FALSE(floor.GetInChildren<CrashTileFragment>());

  EXPECT_EQ(floor.Child(5)->tag, "Tile");
  Spawn(R"({"components": [{"type": "PlayManager", "enabled": false}]})");
  // Showing the first child of each tile releases its fragments. Two seconds must be enough for
  // them to come to rest on the ground near their tile.
  for (const SceneObject* each : floor.Children()) each->Child(0)->SetActive(true);
  RunFor(2);
  for (const auto* body : floor.GetAllInChildren<engine::RigidBody>()) {
    const SceneObject* fragment = body->Object();
    EXPECT_TRUE(body->IsSleeping());
    EXPECT_LT(Length(fragment->LocalPosition()), 0.6f);
    EXPECT_NEAR(fragment->Position().y, 0, 0.02f);
  }
}

TEST_F(TiledFloors, NewTilesAreLaidOnceAndStayDirtyWhileThePolishWaits) {
  SetTemplate("正方", R"({"plane": [1, 1]})");
  engine::SetContent("test/dirty.mat", R"({"floats": {"shine": 0}})");
  engine::SetContent("test/clean.mat", R"({"floats": {"shine": 1}})");
  ChooseHouse(R"("newTileShapeTemplate": "test/正方.prefab", "isRandomRotate": true,
    "newTileMaterial": "test/dirty.mat", "newPolishTileMaterial": "test/clean.mat")");
  builder->InitHouse();
  using enum EnumGameStepType;
  // The clean material is expected when no polish is waiting, except on the polishing day itself
  // without isCreateRT.
  const struct {
    EnumGameStepType today;
    bool polishWaits, isCreateRT, shines;
  } kCases[] = {{抛光, false, false, false},
                {抛光, false, true, true},
                {铺地板, true, true, false},
                {放家具, false, false, true}};
  for (const auto& [today, polishWaits, isCreateRT, shines] : kCases) {
    level->stepType = today;
    // The bool serves as a count, so the list holds one step or none.
    level->curHouseWaitStep.assign(polishWaits, 抛光);
    builder->PullTile(0, isCreateRT);
    const auto tiles = builder->Object()->GetAllInChildren<Src_TileNew>();
    // One tile for each square of the 4 x 3 house. A round that laid a second set over the first
    // would show as 24.
    ASSERT_EQ(tiles.size(), 12u);
    EXPECT_EQ(tiles.back()->Need<Renderer>()->SharedMaterial()->GetFloat("shine"), shines);
  }
}

TEST_F(TiledFloors, FurnitureBecomesSlotsOnceAndRugsStayOutOfTheWay) {
  SetTemplate("hint",
              R"({"components": [{"type": "BoxCollider", "trigger": true}], "nodes": [{"name": "sign"}]})");
  (*Res::objDic)["Assets/Game/ArtAsset/触发区域/家具位置提示.prefab"] =
      engine::LoadNow<Template>("test/hint.prefab");
  SceneObject* room = Spawn(R"({"nodes": [
    {"name": "sofa", "at": [3, 0, 1], "turn": [0, 90, 0], "parts": [{"colour": "stone", "box": [2, 1, 1], "at": [0, 0.5, 0]}]},
    {"name": "rug", "parts": [{"colour": "stone", "box": [2, 0.15, 3]}]}]})");
  // The second pass must recognise the slots of the first and not wrap them again.
  for (int fit = 0; fit < 2; ++fit) builder->SetBoxColliderAndNavObsNew(room, 1.2f);

  ASSERT_THAT(NamesIn(*room), ElementsAre("家具_0", "家具_1"));
  const SceneObject& sofa = *room->Child(0);
  EXPECT_THAT(NamesIn(sofa), ElementsAre("家具", "家具位置提示", "放家具触发器接收器", "放家具触发器接收器"));
  EXPECT_THAT(sofa.NeedChild("家具/sofa")->Position(), IsAt(3, 0, 1));
  EXPECT_THAT(sofa.NeedChild("家具/sofa")->Forward(), IsAt(1, 0, 0));
  // The sofa of 2 x 1 is turned by 90 degrees, so with the factor 1.2 its world box is 1.2 wide
  // and 2.4 deep. The obstacle's size is local and stays 2.4 x 1.2. Both are 3 high, though the
  // sofa is only 1.
  EXPECT_THAT(sofa.Child(0)->Need<BoxCollider>()->WorldBounds().Size(), IsAt(1.2f, 3, 2.4f));
  EXPECT_THAT(sofa.Child(0)->Need<engine::NavObstacle>()->Size(), IsAt(2.4f, 3, 1.2f));
  EXPECT_THAT(sofa.Child(2)->Need<BoxCollider>()->WorldBounds().Size(), IsAt(2.1f, 2.1f, 2.1f));
  EXPECT_EQ(sofa.Child(2)->Layer(), TagLayer::layer_TransformFurniture());
  const SceneObject& rug = *room->NeedChild("家具_1/家具");
  // Flat furniture mustn't block the way, so the rug, 0.15 high, gets neither a collider nor an
  // obstacle. It is also lifted a little off the floor.
  EXPECT_FALSE(rug.Get<Collider>() || rug.Get<engine::NavObstacle>());
  EXPECT_GE(rug.Position().y, 0.05f);
}

TEST_F(TiledFloors, OldFurnitureGetsLowBoxesAndADoorwayItsFloor) {
  SetTemplate("old", R"({"nodes": [{"nodes": [{"at": [1, 0, 0], "nodes": [{"name": "家具位置提示"},
    {"name": "家具模型节点", "parts": [{"colour": "stone", "box": [1, 2, 0.6], "at": [0, 1, 0]}]}]}]}]})");
  ChooseHouse(R"("brokeFurnitureTemplate": "test/old.prefab")");
  level->stepType = EnumGameStepType::砸家具;
  builder->Init();
  const SceneObject& old = *LevelConfigData::levelDataArray->at(0).oldFurnitureParentTrans;
  const Bounds box = old.NeedInChildren("家具模型节点")->Need<Collider>()->WorldBounds();
  // The box keeps the model's width and depth, but ends at a height of 0.51 although the model is
  // 2 high.
  EXPECT_THAT(box.min, IsAt(0.5f, 0.01f, -0.3f));
  EXPECT_THAT(box.max, IsAt(1.5f, 0.51f, 0.3f));

  // No floor is made before the door has a size. With one, the plane is 0.1 larger each way: 2 x 1
  // becomes 2.1 x 1.1.
  builder->SetDoorPlane(0, false);
  EXPECT_FALSE(builder->Object()->FindInChildren("门口地面"));
  builder->floorDoorSize[0] = {2, 0, 1};
  builder->SetDoorPlane(0, false);
  EXPECT_THAT(builder->Object()->NeedInChildren("门口地面")->Need<Renderer>()->WorldBounds().Size(),
              IsAt(2.1f, 0, 1.1f));
}

}  // namespace
