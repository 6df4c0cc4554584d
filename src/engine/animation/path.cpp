/*
 * Evaluates a Catmull-Rom curve through waypoints, giving points and directions in the world.
 * PathFollower moves its object to the clamped position first and turns it afterwards, because
 * LookAt aims at a point measured from the new place.
 */
#include "engine/animation/path.h"

#define GLM_ENABLE_EXPERIMENTAL
#include <glm/gtx/spline.hpp>

#include "engine/assets/describe.h"

namespace engine {
namespace {

constexpr float kLookAhead = 0.05f;  // the direction is measured this far ahead and behind, in waypoints

}  // namespace

void Path::Describe(Type<Path>& type) { type.Fields<&Path::waypoints>(); }

Vec3 Path::PointAt(float position) const {
  if (waypoints.empty()) return Object()->Position();
  position = std::clamp(position, 0.f, End());
  const int from = FloorToInt(position);
  // The spline needs four points, so the end waypoints are repeated. With 4 waypoints and position
  // 2.5, `from` is 2 and the indices are 1, 2, 3 and 3.
  const auto at = [&](int step) { return waypoints[std::clamp(from + step, 0, ToInt(End()))]; };
  return Object()->ToWorld(glm::catmullRom(at(-1), at(0), at(1), at(2), position - static_cast<float>(from)));
}

Vec3 Path::DirectionAt(float position) const {
  position = std::clamp(position, 0.f, End());
  // PointAt clamps both samples, so at an end the difference covers one side only.
  return Normalise(PointAt(position + kLookAhead) - PointAt(position - kLookAhead));
}

void PathFollower::Describe(Type<PathFollower>& type) { type.Fields<&PathFollower::path>(); }

void PathFollower::SetPosition(float position) {
  position_ = std::clamp(position, 0.f, path->End());
  Object()->SetPosition(path->PointAt(position_));
  Object()->LookAt(Object()->Position() + path->DirectionAt(position_));
}

}  // namespace engine

DESCRIBED(engine::Path);
DESCRIBED(engine::PathFollower);
