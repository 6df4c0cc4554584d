// The surroundings of the built area: fence, roads, meadows and invisible walls.

#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "level/plot/house_generactor.h"
#include "level/plot/pieces.h"
#include "level/work/clean_pool/src_swimming_pool_obj.h"

using namespace construction;

namespace {

constexpr float kPoolLift = 0.1f;
// Distance along z from the plot's front edge, which is at min.z, to the pool's.
constexpr float kPoolBehindEdge = 1;
constexpr float kRoadLength = 200;
constexpr float kSideRoadLift = 0.008f;  // keeps the side roads above the other two, where they cross
constexpr float kFootpathHeight = -0.14f;
constexpr float kAirWallHeight = 20;
constexpr float kFenceWallThickness = 0.1f;
constexpr float kOuterWallThickness = 1;
constexpr float kSlabThickness = 1;
// Indexed by the numeric value of HouseSide, so the order here must follow that enum.
constexpr const char* kSideWords[] = {"前", "后", "左", "右"};

const char* WordOf(HouseSide side) { return kSideWords[static_cast<int>(side)]; }

// The walls are not rotated but stretched along x or z, so length and thickness trade places
// between the sides.
Vec3 AirWallScale(HouseSide side, float length, float thickness) {
  return RunsAlongX(side) ? Vec3(length, kAirWallHeight, thickness) : Vec3(thickness, kAirWallHeight, length);
}

float SideLength(Vec3 size, HouseSide side) { return RunsAlongX(side) ? size.x : size.z; }

}  // namespace

// The order matters. The pool comes first because it may enlarge the bounds that all later steps
// use, and the fences come before the air walls, which read the lengths left and right of each
// gate. Obstacles are made last, when the walls' box colliders exist.
void HouseGeneractor::GenerateHouseOutside() {
  Bounds built = Bounds::Around(kZero, levelConfig->groundSize);
  for (size_t i = 0; i < Houses.size(); ++i) {
    built.Include(Bounds::Around(Houses[i]->Position(), houseDatas[i].houseSize));
  }
  if (levelConfig->hasSwimmingPool) GenerateSwimmingPool(built);

  // The four parents stand at the centre of the built area, so the steps below can place their
  // pieces symmetrically around a local zero.
  houseLocalCenterPos = Flat(built.Centre());
  for (const Ref<SceneObject> parent : {fenceParent, roadParent, grassParent, airWallParent}) {
    parent->SetLocalPosition(houseLocalCenterPos);
  }
  GenerateFences(built);
  GenerateRoadAndZebraCrossing(built);
  GenerateGrass(built);
  GenerateAirWall(built);
  MakeBoxesObstacles(Object());
}

// Widens the caller's bounds by the moved pool, so that fences and roads go around it as well. The
// pool is measured where its template puts it and then shifted as a whole.
void HouseGeneractor::GenerateSwimmingPool(Bounds& bounds) {
  SceneObject* room = Copy(Required(levelConfig->SwimmingPoolTemplate, "SwimmingPoolTemplate"), Object());
  swimmingPool = Required(room->Get<Src_SwimmingPoolObj>(), "a Src_SwimmingPoolObj on its pool");

  const SceneObject* floor = Required(swimmingPool->floor, "a floor in its pool");
  Bounds pool = Bounds::Around(floor->Position(), floor->LocalScale() * kPlaneSide);
  const SceneObject* walls = Required(room->FindChild("墙"), "a child 墙 in its pool");
  // The last child of `walls` is only an invisible collider, without a mesh to measure.
  for (int i = 0; i < walls->ChildCount() - 1; ++i) {
    pool.Include(RendererOf(walls->Child(i), "each wall of its pool")->WorldBounds());
  }

  // Brings the pool's front edge to 1 behind the plot's: with bounds.min.z at -10 and pool.min.z
  // at -3 the shift is -6, which leaves the pool's edge at -9.
  const Vec3 shift{0, kPoolLift, bounds.min.z - pool.min.z + kPoolBehindEdge};
  room->SetPosition(room->Position() + shift);
  swimmingPoolBounds = {pool.min + shift, pool.max + shift};
  bounds.Include(swimmingPoolBounds);
  if (SceneObject* surroundings = room->FindChild("泳池周围")) surroundings->SetActive(false);
}

void HouseGeneractor::GenerateFences(const Bounds& bounds) {
  // Sides without a gate never write their lengths, so values from an earlier run have to be
  // cleared.
  fenceLeftLength = fenceRightLength = {};
  // A built area of 20 by 12 with a distance of 2 is fenced at 24 by 16: the front fence is then
  // 24 long and stands 8 from the centre.
  const Vec3 fenced = bounds.Size() + 2 * houseOutsideConfig->fenceToHouseDistance;
  for (const HouseSide side : kSides) {
    GenerateFence(SideLength(fenced, side), (RunsAlongX(side) ? fenced.z : fenced.x) / 2, side);
  }
}

// Panels have their pivot at the +x end, so each reaches from its position towards -x.
void HouseGeneractor::GenerateFence(float totalWidth, float offset, HouseSide side) {
  const HouseOutsideConfig& outside = *houseOutsideConfig;
  const float whole = SizeOf(outside.FenceStraight, "FenceStraight").x;
  const float half = totalWidth / 2;
  // The root carries the side's offset and yaw, so everything below works along a local x from
  // -half to half.
  SceneObject* root = CreateNode(EnumName(side), fenceParent, Outward(side) * offset, YawOf(side));

  const auto post = [&](float x) {
    Copy(Required(outside.FencePost, "FencePost"), root)->SetLocalPosition({x, 0, 0});
  };
  // A panel brings a post for its +x end only. The far -x end of a side needs none, as the
  // neighbouring side ends there with its own.
  const auto panel = [&](float x, float width) {
    Place(outside.FenceStraight, root, {x, 0, 0}, {width / whole, 1, 1});
    post(x);
  };

  const std::optional<float> gate =
      side == HouseSide::Front ? doors[0]->Position().x : levelConfig->OtherDoorAt(side);
  if (!gate) {
    // The fitted panel goes to the +x end and whole ones follow. If a side of 10 is split into 3
    // panels with whole 4 and fitted 2, the pivots are at 5, 3 and -1, and the last panel reaches
    // -5.
    const Run run = SplitRun(totalWidth, whole);
    if (run.count > 0) panel(half, run.fitted);
    for (int k = 1; k < run.count; ++k) panel(half - run.fitted - whole * (k - 1), whole);
    return;
  }

  const float middle = fenceParent->Position().x;
  // What remains of the side on either hand of the footpath. For a front gate at x 3, a footpath 2
  // wide, middle 1 and half 10, this gives 11 on the left and 7 on the right, together 20 less the
  // opening.
  const float leftLength = (*gate - outside.footpathWidth / 2) - (middle - half);
  const float rightLength = (half + middle) - (*gate + outside.footpathWidth / 2);
  fenceLeftLength[static_cast<int>(side)] = leftLength;
  fenceRightLength[static_cast<int>(side)] = rightLength;

  const Run left = SplitRun(leftLength, whole);
  // The fitted panel is at the outer corner. A left length of 11, split into 3 panels with whole 4
  // and fitted 3, puts pivots at -7, -3 and 1 for half 10, so the last post stands at the gate.
  for (int k = 0; k < left.count; ++k) panel(left.fitted - half + whole * k, k == 0 ? left.fitted : whole);

  const Run right = SplitRun(rightLength, whole);
  if (right.count == 0) return;
  // The gate's right edge is the -x end of a panel, so no panel would set a post here.
  post(half - rightLength);
  for (int k = 1; k < right.count; ++k) panel(half - rightLength + whole * k, whole);
  panel(half, right.fitted);
}

void HouseGeneractor::GenerateRoadAndZebraCrossing(const Bounds& bounds) {
  const float piece = SizeOf(houseOutsideConfig->Road, "Road").x;
  // One measure serves both axes, so the road piece has to be square.
  const Vec3 scale{kRoadLength / piece, 1, houseOutsideConfig->roadWidth / piece};
  const Vec3 edge = bounds.Extents() + houseOutsideConfig->grassWidth;
  const float end = kRoadLength / 2;
  // Each road is placed by its end, 100 from the middle, and turned so that it runs back across to
  // the other side.
  GenerateRoad({end, 0, -edge.z}, {0, 0, 0}, scale, "马路_前");
  GenerateRoad({-end, 0, edge.z}, {0, 180, 0}, scale, "马路_后");
  GenerateRoad({-edge.x, kSideRoadLift, -end}, {0, 90, 0}, scale, "马路_左");
  GenerateRoad({edge.x, kSideRoadLift, end}, {0, -90, 0}, scale, "马路_右");
}

void HouseGeneractor::GenerateRoad(Vec3 pos, Vec3 eulerAngles, Vec3 size, std::string name) {
  const Ref<SceneObject> road = Copy(houseOutsideConfig->Road, roadParent);
  road->name = std::move(name);
  road->SetLocalPlacement(pos, Euler(eulerAngles), size);
}

// Covers the eight blocks around the plot, on the other side of the roads, with grass.
void HouseGeneractor::GenerateGrass(const Bounds& bounds) {
  // With a built width of 20, grassWidth 5 and roadWidth 6, a block is 30 wide and the step 36.
  // The next block starts at 21, which leaves exactly the road between 15 and 21.
  const Vec3 block = bounds.Size() + 2 * houseOutsideConfig->grassWidth;
  const Vec3 step = block + houseOutsideConfig->roadWidth;
  for (int i = -1; i <= 1; ++i) {
    for (int j = -1; j <= 1; ++j) {
      if (i == 0 && j == 0) continue;
      Place(Required(houseOutsideConfig->Grass, "Grass"), grassParent, step * Vec3(i, 0, j),
            {block.x / kPlaneSide, 1, block.z / kPlaneSide});
    }
  }
}

// Must run after GenerateFences, whose lengths shape the gaps. An inner ring follows the fence and
// lets people through at the gates, and an outer ring beyond the roads is closed.
void HouseGeneractor::GenerateAirWall(const Bounds& bounds) {
  const Vec3 fence = bounds.Extents() + houseOutsideConfig->fenceToHouseDistance;
  for (const HouseSide side : kSides) {
    const auto wall = [&](std::string_view number, float along, float length) {
      const Vec3 alongFence = glm::cross(Outward(side), kUp);  // the local +x of that fence
      // The extra thickness makes neighbouring walls overlap at the corners. It also narrows a
      // gate's opening by 0.1 in all.
      InsitiantAirWall(Concat("栅栏碰撞 ", WordOf(side), number), Outward(side) * fence + alongFence * along,
                       AirWallScale(side, length + kFenceWallThickness, kFenceWallThickness));
    };
    if (side == HouseSide::Front || levelConfig->OtherDoorAt(side)) {
      const float half = SideLength(fence, side);
      const float left = fenceLeftLength[static_cast<int>(side)],
                  right = fenceRightLength[static_cast<int>(side)];
      // A wall is placed by its centre. With half 10, left 11 and right 7 the centres are at -4.5
      // and 6.5, which leaves the opening from 1 to 3.
      wall("1", left / 2 - half, left);
      wall("2", half - right / 2, right);
    } else {
      wall("", 0, 2 * SideLength(fence, side));
    }
  }

  // Nobody can walk off the world: the outer walls meet at the corners, and the slab reaches under them.
  const Vec3 outer = fence + houseOutsideConfig->roadWidth;
  const Vec3 whole = outer * 2.f + kOuterWallThickness;
  // Half the thickness down, so that the slab's upper face is at the parent's height.
  slab_ = InsitiantAirWall("地面", kDown * (kSlabThickness / 2), {whole.x, kSlabThickness, whole.z});
  for (const HouseSide side : kSides) {
    InsitiantAirWall(Concat("空气墙 ", WordOf(side)), Outward(side) * outer,
                     AirWallScale(side, SideLength(whole, side), kOuterWallThickness));
  }
}

// Just a scaled box collider with no renderer, which makes it invisible. Scale equals size as long
// as the collider keeps a unit box.
SceneObject* HouseGeneractor::InsitiantAirWall(std::string name, Vec3 pos, Vec3 scale) {
  SceneObject* wall = CreateNode(std::move(name), airWallParent, pos);
  wall->SetLocalScale(scale);
  wall->Add<engine::BoxCollider>();
  return wall;
}

// Runs from 1 behind the door to the near edge of the front road. With the door at z -4,
// bounds.min.z -10 and grassWidth 5, the length is 12 and the centre -9, so it covers -15 to -3.
void HouseGeneractor::GenerateFootpathFromDoorToRoad(const Bounds& bounds) {
  const float door = doors.at(0)->Position().z;
  const float length = std::abs(bounds.min.z - door) + houseOutsideConfig->grassWidth + 1;
  footpath = Copy(Required(houseOutsideConfig->Footpath, "Footpath"), Object(),
                  Vec3(0, kFootpathHeight, door - length / 2 + 1));
  footpath->SetLocalScale({houseOutsideConfig->footpathWidth / kPlaneSide, 1, length / kPlaneSide});
}

SceneObject* HouseGeneractor::GenerateZebraCrossing(Vec3 pos, Vec3 eulerAngles, Vec3 size, std::string name) {
  SceneObject* crossing = CreateNode(std::move(name), roadParent, pos);
  crossing->SetLocalEuler(eulerAngles);
  const Vec3 first = Vec3(1.5f, 0, 0.5f) * houseOutsideConfig->roadWidth;
  // Four crossings around one junction, each the first one turned about its centre. For a
  // roadWidth of 4 the first is at (6, 0, 2) and the one at 180 degrees at (-6, 0, -2).
  for (const float yaw : {0, 90, 180, 270}) {
    Place(Required(houseOutsideConfig->ZebraCrossing, "ZebraCrossing"), crossing, Euler(0, yaw, 0) * first,
          size, yaw);
  }
  return crossing;
}
