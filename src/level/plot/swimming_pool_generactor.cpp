/*
 * Replaces the previous pool by four copies of one wall template, stretched to the room's size.
 * The wall is measured first, because the half sizes and all wall places are derived from its
 * thickness. The finished pool is then sunk by one wall height, and the foundation is moved to its
 * centre.
 */
#include "level/plot/swimming_pool_generactor.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "level/main_game_scene.h"
#include "level/plot/pieces.h"
#include "state/step_facts.h"

using namespace construction;

void SwimmingPoolGeneractor::GenerateSwimmingPool() {
  DestroyNow(House);
  const Vec3 wall = SizeOf(Required(houseConfig, "a houseConfig for its pool")->Wall, "Wall");
  wallZ = wall.z;
  halfX = wallZ + RoomLenght / 2;
  halfZ = wallZ / 2 + RoomWidth / 2;
  Generate();

  const Vec3 middle{Offset.x, 0, Offset.y};
  House->SetPosition(middle + kDown * wall.y);
  const MainGameScene* level = MainGameScene::instance;
  if (!level || StepFacts::Of(level->stepType).isInPool) door->SetPosition(middle - kForward * halfZ);
  foundation->SetPosition(middle);
  foundation->SetLocalScale(Vec3(std::min(RoomLenght, RoomWidth) / kPlaneSide));
}

void SwimmingPoolGeneractor::Generate() {
  House = SceneObject::Create("SwimmingPool", Object());
  doorX = SizeOf(houseConfig->Door, "Door").x;

  const float scale = houseConfig->Wall->Root()->LocalScale().y;
  const float whole = SizeOf(houseConfig->Wall, "Wall").x;
  const auto wall = [&](HouseSide side, Vec3 place, float yaw, float length) {
    SceneObject* root = CreateNode(EnumName(side), House, place, yaw);
    // `whole` is measured at the template's own scale, so its x scale must equal its y scale: at
    // scale 0.5, a wall 2 long needs 1.5 to become 6 long.
    Place(houseConfig->Wall, root, kZero, {scale * length / whole, scale, scale});
  };
  wall(HouseSide::Front, {0, 0, -wallZ / 2 - halfZ}, 0, RoomLenght);
  wall(HouseSide::Back, {0, 0, halfZ - wallZ / 2}, 0, RoomLenght);
  // The side walls are longer by two thicknesses, so that they close the corners.
  wall(HouseSide::Left, {-halfX, 0, 0}, YawOf(HouseSide::Left), RoomWidth + 2 * wallZ);
  wall(HouseSide::Right, {halfX, 0, 0}, YawOf(HouseSide::Right), RoomWidth + 2 * wallZ);
}

void SwimmingPoolGeneractor::Describe(Type<SwimmingPoolGeneractor>& type) {
  type.Fields<&SwimmingPoolGeneractor::RoomLenght, &SwimmingPoolGeneractor::RoomWidth,
              &SwimmingPoolGeneractor::houseConfig, &SwimmingPoolGeneractor::Offset,
              &SwimmingPoolGeneractor::door, &SwimmingPoolGeneractor::foundation,
              &SwimmingPoolGeneractor::House>();
  type.Calls<&SwimmingPoolGeneractor::GenerateSwimmingPool>();
}
DESCRIBED(SwimmingPoolGeneractor);
