// What the builder's files share: measuring templates and putting copies of them in place.
#pragma once

#include "level/plot/level_config.h"

namespace engine {
class Renderer;
}

namespace construction {

inline constexpr float kPlaneSide = 10;  // of a plane at scale 1
inline constexpr HouseSide kSides[] = {HouseSide::Front, HouseSide::Back, HouseSide::Left, HouseSide::Right};

std::string LayoutLacks(std::string_view what);  // to be logged where the day can go on

// These throw it.
[[noreturn]] void ThrowLayoutError(std::string_view what);
template <class Pointer>
const Pointer& Required(const Pointer& pointer, std::string_view what) {
  if (!pointer) ThrowLayoutError(what);
  return pointer;
}
engine::Renderer* RendererOf(const SceneObject* object, std::string_view what);  // its own or the first below
Vec3 SizeOf(const std::shared_ptr<Template>& piece, std::string_view what);

// A length filled with whole pieces and one that is stretched or squeezed to between a half and one and a
// half.
struct Run {
  int count = 0;  // with the fitted one; 0 for up to half a piece
  float fitted = 0;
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

void Show(SceneObject* object, bool shown);  // none does nothing

// A floor of several patterns is authored as a grid for each, and worked on as one list of pieces.
void DissolveGrids(SceneObject* floor);

void MakeBoxesObstacles(const SceneObject* root);  // of those that are shown, as large as each box

}  // namespace construction
