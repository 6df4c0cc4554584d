// The garden's containers, points and garbage, and the parts that it shows on each day.
#include "engine/graphics/shell_grass.h"
#include "engine/painting/paintable.h"
#include "engine/physics/rigid_body.h"
#include "framework/tag_layer.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/work/crash_tile_fragment.h"
#include "plot_test.h"
#include "state/spec_level_handle.h"
#include "support/tables.h"

namespace {

using enum EnumGameStepType;
using engine::Renderer;
using engine::ShellGrass;

class Garden : public PlotTest {
 protected:
  // The templates are registered by short names and used as test/name.prefab, so each test's
  // layout names just those that it needs.
  Garden() {
    SetTemplate(
        "lawn",
        R"({"like": "Assets/Greenhold/base/Surface.prefab", "nodes": [{"name": "surface", "plane": [3, 3]}]})");
    SetTemplate("floor", R"({"nodes": [{"name": "地面", "at": [0.5, 0.004, 0], "plane": [2, 3]}]})");
    SetTemplate("paper", R"({"parts": [{"colour": "stone", "box": [0.2, 0.1, 0.3]}]})");
    SetTemplate(
        "shrubs",
        R"({"nodes": [{"name": "BallPlatform", "turn": [90, 0, 0], "scale": 2, "parts": [{"colour": "stone", "box": [1, 1, 0.01]}]},
      {"nodes": [{"name": "shrub", "at": [1, 0, 0], "parts": [{"colour": "stone", "box": [0.5, 1, 0.25]}], "components": [{"type": "ShellGrass"}]}]}]})");
    SetTemplate(
        "polish",
        R"({"nodes": [{"name": "抛光地板", "at": [1, 0, 1], "parts": [{"colour": "stone", "box": [2, 0.1, 3]}]}]})");
    SetTemplate(
        "mirror",
        R"({"active": false, "nodes": [{"name": "Plane_抛光反射"}, {"name": "抛光反射遮罩", "active": false}, {"name": "clean"},
      {"name": "Plane_抛光地板", "plane": [10, 10], "components": [{"type": "Paintable"}]}],
      "components": [{"type": "Src_LevelNode", "groundBurnishingObj": "Plane_抛光反射", "groundBurnishingMask": "抛光反射遮罩",
        "Plane_PaintDirtyFloor": "Plane_抛光地板", "Plane_TempPaintCleanFloor": "clean"}]})");
  }

  // A piece of the layout's JSON without a closing comma, so further fields must begin with one.
  static constexpr char kLawn[] = R"("template_cutGrassLandObj": "test/lawn.prefab")";
};

// Counts entries only: staying inside an area adds nothing, while leaving and entering again does.
struct EnterCounter : Component {
  int entered = 0;
  void OnTriggerEnter(Collider*) override { ++entered; }
};

TEST_F(Garden, SavedPositionsMovePointsMakeSpotsAndSurviveBeingSavedAgain) {
  // A name is a path read from the leaf up, with "under" between the nodes. Of two entries for the
  // same point the later wins: the player starts at (1, 0, 2), not at (9, 9, 9). 花1 is made from
  // its entry, whereas 狗 and 房主出生 are reported as unknown. The entry for 抛光 is passed over in
  // silence, as this layout has no container for that step.
  Build(Concat(
      kLawn,
      R"(, "template_tilingObj": "test/empty.prefab", "collectGabageNum": 2, "list_savePos_byNeedList": [
    {"name": "玩家出生点under割草_草坪_点位配置", "pos": [9, 9, 9]}, {"name": "玩家出生点under割草_草坪_点位配置", "pos": [1, 0, 2]},
    {"name": "花1under花花点位under割草_草坪_点位配置", "pos": [3, 0, 0]}, {"name": "狗under瞌睡点位under割草_草坪_点位配置", "pos": [0, 0, 0]},
    {"name": "玩家出生点under抛光_点位配置", "pos": [0, 0, 0]}, {"name": "房主出生under铺地板_点位配置", "pos": [0, 0, 0]}, {"name": "垃圾回收触发区域under触发区under割草_草坪_点位配置", "pos": [-1, 0, 0]},
    {"name": "特殊关卡垃圾桶1under特殊关卡垃圾桶点位under割草_草坪_点位配置", "pos": [0, 0, 1]}])"));
  EXPECT_THAT(TakeErrors(),
              ElementsAre("test/layout_0.asset, node 狗under瞌睡点位under割草_草坪_点位配置, field "
                          "list_savePos_byNeedList: 瞌睡点位 has no 狗",
                          HasSubstr("铺地板_点位配置 has no 房主出生, only 触发区, 房主出生点, ")));
  for (const char* round : {"as written", "as saved"}) {
    SCOPED_TRACE(round);
    EXPECT_THAT(NamesIn(At("GardenContainer")),
                ElementsAre("装饰性房屋", "割草_草坪", "铺地板", "割草_草坪_点位配置", "铺地板_点位配置"));
    EXPECT_THAT(NamesIn(InGarden("割草_草坪_点位配置/花花点位")), ElementsAre("花1"));
    EXPECT_THAT(InGarden("割草_草坪_点位配置/花花点位/花1").Position(), IsAt(3, 0, 0));
    EXPECT_EQ(InGarden("割草_草坪_点位配置/瞌睡点位").ChildCount(), 0);

    const Src_GardenLogic* garden = OpenGarden();
    EXPECT_THAT(garden->playerBornPos, IsAt(1, 0, 2));
    EXPECT_THAT(garden->houseMasterBornPos, IsAt(0, 0, -3));  // at the main door: the layout sets no point
    // In order: the collecting area that the list moves, one left at the origin, and the bin of
    // the special level.
    EXPECT_THAT(garden->allGarbageBarrelPos, ElementsAre(IsAt(-1, 0, 0), IsAt(0, 0, 0), IsAt(0, 0, 1)));
    // Writes the list anew from the objects, then builds from it. The second round must find the
    // same places, or each save would change the layout.
    builder->SavePosByNeedList();
    builder->InitHouse();
  }
}

TEST_F(Garden, ShowsOnlyTodaysContainerAndAreas) {
  // The areas can be missing: 倒水泥 has a container and points but no area, and 抛光 shows nothing of
  // its own.
  const struct {
    EnumGameStepType today;
    std::vector<std::string> shown, areas;
  } kCases[] = {
      {割草_草坪, {"装饰性房屋", "割草_草坪", "割草_草坪_点位配置"}, {"垃圾回收触发区域"}},
      {铺地板, {"装饰性房屋", "铺地板", "铺地板_点位配置"}, {"铺地板区域"}},
      {倒水泥, {"装饰性房屋", "倒水泥", "倒水泥_点位配置"}, {}},
      {抛光, {"装饰性房屋"}, {}},
  };
  const auto shownIn = [](const SceneObject* parent) {
    std::vector<std::string> names;
    for (int i = 0; parent && i < parent->ChildCount(); ++i) {
      if (parent->Child(i)->IsActive()) names.push_back(parent->Child(i)->name);
    }
    return names;
  };
  for (const auto& [today, shown, areas] : kCases) {
    level->stepType = today;
    Build(Concat(kLawn, R"(, "template_tilingObj": "test/empty.prefab")"));
    Src_GardenLogic* garden = OpenGarden();
    EXPECT_EQ(shownIn(garden->GardenContainerTs()), shown);
    EXPECT_EQ(shownIn(garden->currPeripheralTriggerAreaTs), areas);
    EXPECT_EQ(garden->currGabageBarrelObjTs != nullptr, today != 抛光);
    EXPECT_THAT(garden->allGarbageBarrelPos, IsEmpty());
    // Nothing is checked after this call: it just has to cope with the days that have no area.
    garden->DoQuickSH();
  }
}

TEST_F(Garden, OtherDaysOfTheHouseShowDoneOrWaitingButNotInASpecialLevel) {
  SetTemplate("tiles",
              R"({"nodes": [{"name": "laid", "nodes": [{"name": "tile"}]}, {"name": "方地板提示"}]})");
  SetTemplate(
      "seats",
      R"({"nodes": [{"name": "g", "nodes": [{"name": "s", "nodes": [{"name": "家具位置提示"}, {"name": "家具", "active": false}]}]}]})");
  level->stepType = 铲地板;
  // 清洁泳池 has no template in this layout and must simply be skipped.
  level->curHouseCompleteStep = {割草_草坪, 长草_草坪, 割草_灌木, 铺地板, 放家具, 吸垃圾, 清洁泳池};
  level->curHouseWaitStep = {抛光, 破碎地面, 铲草皮};
  Build(Concat(
      kLawn,
      R"(, "template_addGrassLandObj": "test/lawn.prefab", "template_shovelGrassObj": "test/lawn.prefab",
    "template_cutGrassBushObj": "test/shrubs.prefab", "template_tilingObj": "test/tiles.prefab",
    "template_putFurnitureObj": "test/seats.prefab", "template_AbsorbGarbageObj": "test/floor.prefab",
    "template_breakGroundObj": "test/floor.prefab",
    "template_PolishGroundObj": "test/polish.prefab", "template_PolishGroundRealObj": "test/mirror.prefab")"));
  Src_GardenLogic* garden = OpenGarden();

  // In a special level both calls must leave the other steps hidden. This has to be tested first,
  // since the calls below show them and nothing hides them again.
  SpecLevelHandle::s_canEnter = true;
  garden->InitWaitStep();
  garden->InitCompleteStepRes();
  EXPECT_FALSE(InGarden("割草_草坪").IsActive() || InGarden("抛光").IsActive());

  SpecLevelHandle::s_canEnter = false;
  garden->InitWaitStep();
  garden->InitCompleteStepRes();
  // Finished work shows its result: tiles and furniture appear without their hints, and the
  // garbage is gone. Waiting work shows its starting state, such as the floor that is still to be
  // polished or broken up; only the lawn that is still to be shovelled stays hidden.
  for (const char* path : {"割草_草坪", "割草_灌木", "铺地板/laid", "放家具/g/s/家具",
                           "抛光/mirror/Plane_抛光地板", "破碎地面"}) {
    EXPECT_TRUE(InGarden(path).IsActive()) << path;
  }
  for (const char* path :
       {"铺地板/方地板提示", "放家具/g/s/家具位置提示", "吸垃圾", "抛光/mirror/Plane_抛光反射", "铲草皮"}) {
    EXPECT_FALSE(InGarden(path).IsActive()) << path;
  }
  const auto materialOf = [&](const char* path) {
    return InGarden(path).NeedInChildren<Renderer>()->SharedMaterial();
  };
  EXPECT_EQ(materialOf("割草_草坪")->GetFloat("_CutAll"), 0);
  EXPECT_EQ(materialOf("铲草皮")->GetFloat("_CutAll"), 1);  // uncut: the mown lawn has its own material
  EXPECT_EQ(materialOf("长草_草坪")->GetFloat("_GrowAll"), 1);
  // The mown lawn keeps just two shells of grass, and the cut shrubs show none.
  EXPECT_EQ(InGarden("割草_草坪").NeedInChildren<ShellGrass>()->shellCount, 2);
  EXPECT_FALSE(InGarden("割草_灌木").GetInChildren<ShellGrass>());
  // The templates have no colliders, so the builder adds them: a box for a laid tile, and a mesh
  // collider for the ground.
  EXPECT_TRUE(InGarden("铺地板/laid/tile").Get<engine::BoxCollider>());
  EXPECT_TRUE(InGarden("破碎地面/地面").Get<engine::MeshCollider>());
}

TEST_F(Garden, PlatformsPaintPlanesAndThePolishSetAreFitted) {
  SetTemplate(
      "hedge",
      R"({"nodes": [{"name": "GrassWall", "at": [0, 1.5, 0], "parts": [{"colour": "stone", "box": [4, 3, 0.5]}]}]})");
  Build(R"("template_cutGrassBushObj": "test/shrubs.prefab", "template_cutGrassWallObj": "test/hedge.prefab",
    "template_PolishGroundObj": "test/polish.prefab", "template_PolishGroundRealObj": "test/mirror.prefab",
    "list_savePos_byNeedList": [{"name": "割草_灌木", "pos": [0, 0, 1]}])");
  EXPECT_EQ(std::ranges::count(NamesIn(InGarden("割草_灌木")), "BallPlatform"), 1);
  // The platform takes the shrub's footprint of 0.5 x 0.25 in spite of its own scale of 2. It
  // follows the shrub to x = 1 and, as the layout moves the container, to z = 1.
  const Bounds platform = InGarden("割草_灌木/BallPlatform").Need<Renderer>()->WorldBounds();
  EXPECT_THAT(platform.Centre(), IsAt(1, 1, 1));
  EXPECT_THAT(platform.Size(), IsAt(0.5, 0.01, 0.25));
  EXPECT_THAT(InGarden("割草_灌木/paint_plane").Position(), IsAt(0, 1, 1));
  EXPECT_THAT(InGarden("割草_草墙/paint_plane").LocalScale(), IsAt(0.5, 1, 0.4));

  const SceneObject& dirty = InGarden("抛光/mirror/Plane_抛光地板");
  // The floor is 0.1 thick and centred at height 0, so its top is at 0.05, and the dirty plane
  // lies 0.002 above that. The reflection's scale is the floor's 2 x 3 divided by 10.
  EXPECT_THAT(dirty.Position(), IsAt(1, 0.052, 1));
  EXPECT_THAT(InGarden("抛光/mirror/Plane_抛光反射").LocalScale(), IsAt(0.2, 0.01, 0.3));
  // Painting stays off while polishing isn't today's work. Below, with 抛光 as the step, it is on
  // and the mask is shown.
  EXPECT_FALSE(dirty.Need<engine::Paintable>()->IsEnabled());

  SetTemplate(
      "round",
      R"({"nodes": [{"name": "抛光地板", "at": [1, 0, 0]}, {"parts": [{"colour": "stone", "cylinder": [3, 0.02, 3]}]}]})");
  level->stepType = 抛光;
  Build(
      R"("template_PolishGroundObj": "test/round.prefab", "template_PolishGroundRealObj": "test/mirror.prefab")");
  const SceneObject& round = InGarden("抛光/mirror/Plane_抛光地板");
  // For a floor that isn't a rectangle, the dirty plane takes over the floor's own mesh. It lies
  // at the marker's x = 1, not at the cylinder's 0.
  EXPECT_THAT(round.Need<engine::MeshCollider>()->WorldBounds().Centre(), IsAt(1, 0.002, 0));
  EXPECT_EQ(round.Need<Renderer>()->GetMesh(), InGarden("抛光").Child(1)->Need<Renderer>()->GetMesh());
  EXPECT_TRUE(round.Need<engine::Paintable>()->IsEnabled());
  EXPECT_TRUE(InGarden("抛光/mirror/抛光反射遮罩").IsActive());
}

TEST_F(Garden, GrassByCellsBelongsToItsOwnContainer) {
  // Selects grass made of single objects in cells. This and the finished steps are set before
  // Build, which makes the cells.
  GameConfig::instance->isGoogleDevice = true;
  level->curHouseCompleteStep = {铲草皮, 长草_草坪};
  Build(Concat(
      kLawn,
      R"(, "template_addGrassLandObj": "test/lawn.prefab", "template_shovelGrassObj": "test/lawn.prefab",
    "template_cutGrassBushObj": "test/shrubs.prefab")"));
  Src_GardenLogic* garden = OpenGarden();

  const CellGrass& lawn = *builder->CellGrassOf(割草_草坪);
  EXPECT_EQ(InGarden("割草_草坪/Grass parent").ChildCount(), 128 * 128);
  EXPECT_TRUE(lawn.grassObjs.At(2, 4)->IsWithin(garden->currStepTs));
  // Grass stands exactly at the position of its cell. Not every cell has some: (2, 4) does and (2,
  // 3) doesn't, so a lookup may come back empty.
  const Vec3 corner = lawn.judgeInteractionUseCells.at(0)->GetWorldPos(2, 4);
  EXPECT_THAT(lawn.grassObjs.At(2, 4)->Position(), IsAt(corner.x, corner.y, corner.z));
  EXPECT_FALSE(lawn.grassObjs.At(2, 3));
  // The cells take the place of the shells, so these are switched off, and the surface gets the
  // same material value as a mown lawn.
  EXPECT_FALSE(garden->currStepTs->NeedInChildren<ShellGrass>()->IsEnabled());
  EXPECT_EQ(InGarden("割草_草坪/surface").Need<Renderer>()->SharedMaterial()->GetFloat("_CutAll"), 0);

  EXPECT_FALSE(builder->CellGrassOf(铲草皮));
  EXPECT_THAT(NamesIn(InGarden("铲草皮")), ElementsAre("surface"));
  // Of the 12 x 6 cells, only those in every third row and column have a child.
  EXPECT_EQ(InGarden("割草_灌木/Grass parent").ChildCount(), 4 * 2);

  // Grown grass is made in advance but stays hidden until InitCompleteStepRes shows the finished
  // steps.
  const SceneObject* grown = builder->CellGrassOf(长草_草坪)->grassObjs.At(0, 0);
  EXPECT_FALSE(grown->IsActiveSelf());
  garden->InitCompleteStepRes();
  EXPECT_TRUE(grown->IsActive());
  EXPECT_FLOAT_EQ(grown->WorldScale().y, 0.25f) << "it would hide the places for the furniture";
}

TEST_F(Garden, GarbageHasLandedBeforeTheCurtainOpens) {
  constexpr int kDarkFrames = 9;
  Spawn(R"({"components": [{"type": "PlayManager", "enabled": false}]})");
  Build(
      R"("template_AbsorbGarbageObj": "test/floor.prefab", "list_template_garbageObj": ["test/paper.prefab"])");
  // The garbage gets no time beyond these frames, so all that is checked below must be true by
  // then.
  Frames(kDarkFrames);
  const SceneObject& garbage = InGarden("吸垃圾/garbageContainer");
  ASSERT_EQ(garbage.ChildCount(), kGarbage);
  EXPECT_EQ(garbage.Child(7)->name, "paper_7");
  for (const SceneObject* piece : garbage.Children()) {
    const Vec3 at = piece->Position();
    // The box is centred on the floor at x = 0.5 and is larger than its 2 x 3, so pieces may roll
    // a little but not fall through or fly off.
    EXPECT_TRUE(Bounds::Around({0.5, 0.2, 0}, {3, 0.35, 4}).Contains(at))
        << at.x << " " << at.y << " " << at.z;
    EXPECT_LT(Length(piece->Need<engine::RigidBody>()->Velocity()), 0.1);
    EXPECT_EQ(piece->Layer(), TagLayer::layer_PHY_Player_Interact());
    EXPECT_TRUE(piece->Need<CrashTileFragment>()->isReadyRecycling);
  }
  EXPECT_TRUE(Logged("物理迭代结束"));

  // The plot's ground covers this sunken floor, so no ray from above finds a point for garbage on it.
  SetTemplate("sunk", R"({"nodes": [{"at": [0, -0.2, 0], "plane": [2, 2]}]})");
  Build(
      R"("template_AbsorbGarbageObj": "test/sunk.prefab", "list_template_garbageObj": ["test/paper.prefab"])");
  EXPECT_EQ(InGarden("吸垃圾/garbageContainer").ChildCount(), 0);
}

TEST_F(Garden, APreviewScattersGarbageInTheHouseAndMeasuresTheGround) {
  SetTemplate(
      "wall",
      R"({"parts": [{"colour": "stone", "box": [1, 3, 0.2]}], "components": [{"type": "BoxCollider"}]})");
  engine::SetContent("test/house.asset",
                     R"({"type": "HouseConfig", "Wall": "test/wall.prefab", "Window": "test/wall.prefab",
    "Door": "test/wall.prefab", "garbageTemplates": ["test/paper.prefab"], "garbageTotalCount": 5, "cockroachTotalCount": 0})");
  Choose(R"("levelDatas": [{"houseConfig": "test/house.asset", "houseData": {"houseSize": [3, 0, 3]}}])");
  // The area is measured without the scale: 2 x 3 gives the 6 expected below, whereas a scale of 5
  // each way would make it 150.
  builder->obj = Spawn(R"({"plane": [2, 3], "scale": 5})");
  builder->isShowGarbage = true;
  builder->Preview();
  ASSERT_EQ(builder->garbageParentTrans[0]->ChildCount(), 5);
  EXPECT_LT(builder->garbageParentTrans[0]->Child(4)->Position().y, 0.3);
  EXPECT_NEAR(builder->totalArea, 6, 0.001);
}

TEST_F(Garden, ASkillLetsAWorkerEnterTheSupplyAreaAnew) {
  level->stepType = 铺地板;
  Build(R"("template_tilingObj": "test/empty.prefab")");
  Src_GardenLogic* garden = OpenGarden();
  // The body is kinematic and the test never moves it, so a second entry can only come from the
  // area.
  const auto* worker = Spawn(R"({"layer": "Player", "components": [{"type": "SphereCollider", "radius": 0.2},
    {"type": "RigidBody", "kinematic": true}]})")
                           ->Add<EnterCounter>();
  Frames(3);
  ASSERT_EQ(worker->entered, 1);

  garden->DoQuickSH();
  Frames(2);
  // Called again just two frames after the first call. Together they must give one new entry, not
  // two, and leave the area where it began.
  garden->DoQuickSH();
  RunFor(0.3f);
  EXPECT_EQ(worker->entered, 2);
  EXPECT_THAT(garden->currPaperBoxAreaTs->Child(0)->LocalPosition(), IsAt(0, 0, 0));
}

}  // namespace
