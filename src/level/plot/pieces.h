// Shared by the builder's files: measuring templates and putting copies of them in place.
#pragma once

#include "level/plot/level_config.h"

namespace engine {
class Renderer;
}

namespace construction {

inline constexpr float kPlaneSide = 10;  // the length of a plane's sides at scale 1
inline constexpr HouseSide kSides[] = {HouseSide::Front, HouseSide::Back, HouseSide::Left, HouseSide::Right};

std::string LayoutLacks(std::string_view what);  // the error message for a missing part of the layout

// These throw an error with the message of LayoutLacks.
[[noreturn]] void ThrowLayoutError(std::string_view what);
template <class Pointer>
const Pointer& Required(const Pointer& pointer, std::string_view what) {
  if (!pointer) ThrowLayoutError(what);
  return pointer;
}
engine::Renderer* RendererOf(const SceneObject* object, std::string_view what);  // its own or a child's
Vec3 SizeOf(const std::shared_ptr<Template>& piece, std::string_view what);

// Whole pieces in a row, and one more that is scaled by 0.5 to 1.5 to fill the rest of the length.
struct Run {
  int count = 0;     // includes the fitted piece; 0 for a length of up to half a piece
  float fitted = 0;  // the fitted piece's length
};
Run SplitRun(float length, float pieceWidth);

SceneObject* CreateNode(std::string name, SceneObject* parent, Vec3 localPosition, float yaw = 0);
SceneObject* Place(const std::shared_ptr<Template>& piece, SceneObject* parent, Vec3 localPosition,
                   Vec3 scale, float yaw = 0);
const std::shared_ptr<Template>& OneOf(const std::vector<std::shared_ptr<Template>>& kinds,
                                       std::string_view what);

constexpr bool RunsAlongX(HouseSide side) { return side == HouseSide::Front || side == HouseSide::Back; }
Vec3 Outward(HouseSide side);
float YawOf(HouseSide side);  // turns a wall or fence so that its +z faces inward

void Show(SceneObject* object, bool shown);  // does nothing for null

// If a floor has several patterns, the pieces of each have a parent of their own. This removes these parents,
// so that all pieces are direct children of the floor.
void DissolveGrids(SceneObject* floor);

void MakeBoxesObstacles(const SceneObject* root);  // makes paths avoid all active boxes below it

}  // namespace construction
