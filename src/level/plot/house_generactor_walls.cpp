// The houses that can be entered: a floor and four walls each.

#include "engine/assets/template.h"
#include "engine/graphics/primitives.h"
#include "engine/graphics/renderer.h"
#include "level/plot/house_generactor.h"
#include "level/plot/pieces.h"
#include "level/plot/src_environment.h"

using namespace construction;

namespace {

constexpr float kGapBetweenHouses = 0.01f;  // so that two walls never flicker through each other
constexpr float kDoorstepHeight = -0.13f;
// The greatest distance between the lines of two facing walls at which ResetOverlapWall still
// opens a doorway through them.
constexpr float kMaxGapToJoin = 1;
// A remnant of a wall up to this length is dropped, so rounding differences between two matching
// ends don't produce slivers.
constexpr float kShortestWall = 0.001f;

// Flipping the lowest bit swaps 0 with 1 and 2 with 3, so HouseSide must keep Front next to Back
// and Left next to Right.
HouseSide NegationSide(HouseSide side) { return static_cast<HouseSide>(static_cast<int>(side) ^ 1); }
bool IsSide(HouseSide side) { return side >= HouseSide::Front && side <= HouseSide::Right; }
Vec3 Along(HouseSide side) { return RunsAlongX(side) ? kRight : kForward; }

// The wall reaches one thickness past the floor at both ends to close the corners: a floor 6 wide
// with a thickness of 0.2 has a front wall of 6.4.
float WallLength(const HouseData& house, float thickness, HouseSide side) {
  return 2 * thickness + glm::dot(house.houseSize, Along(side));
}

// Outward has one non-zero component, so the product keeps just the axis across the wall: for a
// floor 4 deep and a thickness of 0.2, the back wall is at z = 2.2.
Vec3 WallPlace(const HouseData& house, float thickness, HouseSide side) {
  return Outward(side) * (house.houseSize / 2.f + thickness);
}

}  // namespace

// Houses are finished in index order, because PlaceOfHouse reads the position of an earlier one.
void HouseGeneractor::GenerateHouse() {
  for (int i = 0; i < std::ssize(Houses); ++i) {
    const HouseData& house = houseDatas[i];
    Houses[i] = SceneObject::Create(FormatText("House {0}", i), houseParent);

    SceneObject* floor = engine::CreatePlane(Houses[i]);
    floor->name = "地面_基础";
    floor->SetLocalScale({house.houseSize.x / kPlaneSide, 1, house.houseSize.z / kPlaneSide});
    auto* renderer = floor->Need<engine::Renderer>();
    renderer->SetMaterial(houseConfigs[i]->planeMat);
    renderer->OwnMaterial()->SetColour("_Color", houseConfigs[i]->planeColor);
    housePlaneObjs[i] = floor;

    for (const HouseSide side : kSides)
      GenerateWall(i, house.wallWithDoor.At(side), house.wallWithWindow.At(side), side);
    if (i > 0) Houses[i]->SetPosition(PlaceOfHouse(i));
  }
}

Vec3 HouseGeneractor::PlaceOfHouse(int house) const {
  const HouseData& own = houseDatas[house];
  // The base must already be in its final place, so a house can't adjoin itself or a later one.
  if (own.baseHouseIndex < 0 || own.baseHouseIndex >= house) {
    ThrowLayoutError(Concat("an earlier house as the base of house ", house));
  }
  const Vec3 base = Houses[own.baseHouseIndex]->Position();
  if (!IsSide(own.houseSide)) {
    // A bad side is logged but doesn't stop the build; the house then shares its base's position.
    Error(FormatText("第{0}个房间给了错误的方向", house));
    return base;
  }
  // Floors 8 and 6 wide, side by side with a thickness of 0.2, get centres 4 + 3 + 0.2 + 0.01 =
  // 7.21 apart: room for one wall's thickness, not two.
  const Vec3 apart = (houseDatas[own.baseHouseIndex].houseSize + own.houseSize) / 2.f + wallThickness[0];
  return base + Outward(own.houseSide) * (apart + kGapBetweenHouses) + Along(own.houseSide) * own.offset;
}

// The root is named after its side, and ResetOverlapWall finds it by that name.
void HouseGeneractor::GenerateWall(int house, bool withDoor, bool withWindow, HouseSide side) {
  const HouseConfig& config = *houseConfigs[house];
  const Vec3 place = WallPlace(houseDatas[house], wallThickness[house], side);
  SceneObject* root = CreateNode(EnumName(side), Houses[house], place, YawOf(side));

  float openings = 0;
  if (withDoor) {
    SceneObject* door = Place(config.Door, root, kZero, config.Door->Root()->LocalScale());
    openings += doorWidth[house];
    // The doorstep belongs to the ground: it stays when the door is taken away or the wall turns see-through.
    if (SceneObject* doorstep = door->Child(door->ChildCount() - 1)) {
      doorstep->SetParent(Houses[house]);
      doorstep->SetPosition(Flat(doorstep->Position()) + kUp * kDoorstepHeight);
    }
  }
  if (withWindow && withDoor) {
    // Each window touches the door's edge: a door of 1 and windows of 2 give x = 1.5, so a window
    // spans 0.5 to 2.5.
    const float x = (doorWidth[house] + windowWidth[house]) / 2;
    for (const float hand : {1, -1}) Copy(config.Window, root)->SetLocalPosition({hand * x, 0, 0});
    openings += 2 * windowWidth[house];
  } else if (withWindow) {
    Copy(config.Window, root);
    openings += windowWidth[house];
  }

  LayWallPieces(root, house, WallLength(houseDatas[house], wallThickness[house], side), openings);
  if (side == HouseSide::Front && environment) environment->AddIntersectWalls(house, {root});
}

// Lays the pieces from both corners inward, up to the openings in the middle.
void HouseGeneractor::LayWallPieces(SceneObject* root, int house, float length, float openings) const {
  const std::shared_ptr<Template>& wall = houseConfigs[house]->Wall;
  const float whole = wallWidth[house];
  // The length to fill on each side of the openings, which are centred on the wall.
  const float half = (length - openings) / 2;
  if (half <= 0) return;

  const auto layPair = [&](float x, float width) {
    const Vec3 scale = wall->Root()->LocalScale() * Vec3(width / whole, 1, 1);
    for (const float hand : {1, -1}) Place(wall, root, {hand * x, 0, 0}, scale);
  };
  // SplitRun returns a count of 0 and an overlong piece for a very short length, so anything up to
  // one piece gets a single piece squeezed to fit.
  const Run run = half <= whole ? Run{1, half} : SplitRun(half, whole);
  layPair(length / 2 - run.fitted / 2, run.fitted);
  // With length 9, openings 1 and pieces of 1.5, each half is 4 and splits into a fitted piece of
  // 1 at x = 4 and whole ones at 2.75 and 1.25. The last ends at 0.5, the edge of the opening.
  for (int j = 1; j < run.count; ++j) layPair(length / 2 - run.fitted - (j - 0.5f) * whole, whole);
}

// Opens a doorway wherever a house and its base share a stretch of wall. Needs the houses in their
// final places, since it compares world positions.
void HouseGeneractor::ResetOverlapWall() {
  int rebuilt = 0;
  for (int i = 1; i < std::ssize(Houses); ++i) {
    const int base = houseDatas[i].baseHouseIndex;
    const HouseSide side = houseDatas[i].houseSide;
    if (!IsSide(side)) continue;

    struct Wall {
      int house;
      HouseSide side;
      SceneObject* root;
      float from = 0, to = 0;  // the wall's ends, in world coordinates along the wall
    };
    const auto wallOf = [&](int house, HouseSide at) {
      const float middle = glm::dot(Houses[house]->Position(), Along(at));
      const float half = WallLength(houseDatas[house], wallThickness[house], at) / 2;
      return Wall{house, at, Houses[house]->FindChild(EnumName(at)), middle - half, middle + half};
    };
    const Wall theirs = wallOf(base, side), own = wallOf(i, NegationSide(side));
    if (!theirs.root || !own.root) continue;  // this wall is already open to another neighbour

    // The product keeps the coordinate across the wall and zeroes the others, height included.
    const Vec3 line = theirs.root->Position() * glm::abs(Outward(side));
    const float apart = Distance(line, own.root->Position() * glm::abs(Outward(side)));
    // The shared stretch: walls from -4 to 4 and from 1 to 7 overlap from 1 to 4, which leaves -4
    // to 1 of the first and 4 to 7 of the second to rebuild.
    const float from = std::max(theirs.from, own.from), to = std::min(theirs.to, own.to);
    if (apart > kMaxGapToJoin || to <= from) continue;

    for (const Wall& wall : {theirs, own}) {
      // The whole wall goes, with its door and windows. The doorstep remains, as GenerateWall gave
      // it to the house.
      DestroyNow(wall.root);
      if (from - wall.from > kShortestWall) {
        CreateResetWall(wall.house, wall.side, wall.from, from, rebuilt);
        ++rebuilt;
      }
      if (wall.to - to > kShortestWall) {
        CreateResetWall(wall.house, wall.side, to, wall.to, rebuilt);
        ++rebuilt;
      }
    }
    const Vec3 middle = line + Along(side) * ((from + to) / 2);
    CreateDoorMarker("Door", middle);
    floorDoorCenter[i] = middle - Outward(side) * (wallThickness[base] / 2);
    floorDoorSize[i] = Along(side) * (to - from) + kUp + glm::abs(Outward(side)) * wallThickness[i];
  }
}

// Rebuilds a wall beside a doorway, at half its thickness, because the neighbour's wall is right behind it.
void HouseGeneractor::CreateResetWall(int house, HouseSide side, float from, float to, int number) {
  // The ends are world coordinates, but the root is placed relative to its house: 6 to 8 in a
  // house at 5 gives 2.
  const float along = (from + to) / 2 - glm::dot(Houses[house]->Position(), Along(side));
  const Vec3 place = WallPlace(houseDatas[house], wallThickness[house] / 2, side) + Along(side) * along;
  // The number keeps the name different from a plain side name, so ResetOverlapWall doesn't take a
  // rebuilt part for an untouched wall.
  SceneObject* root = CreateNode(Concat(EnumName(side), number), Houses[house], place, YawOf(side));
  root->SetLocalScale({1, 1, 0.5f});
  LayWallPieces(root, house, to - from, 0);
  if (RunsAlongX(side) && environment) environment->AddIntersectWalls(house, {root});
}
