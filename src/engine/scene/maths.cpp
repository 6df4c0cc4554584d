/*
 * Does the vector, quaternion, box and matrix arithmetic that the scene code builds on. Normalise
 * turns a vector too short to have a direction into kZero, and the functions that build rotations
 * compare with exactly that value. LookRotation falls back on FromToRotation, which ends in
 * AngleAxis, so the special cases meet there. Nothing here keeps state.
 */
#include "engine/scene/maths.h"

namespace engine {
namespace {

constexpr float kShortestLength = 1e-5f;
constexpr float kSmallestProduct = 1e-15f;
constexpr float kGimbalLockSine = 0.999999f;

float Wrap360(float degrees) {
  const float wrapped = degrees - 360 * std::floor(degrees / 360);
  return wrapped > 359.9999f ? 0 : wrapped;  // an angle just below 0 is really 0, with a rounding error
}

// The cross product with kUp vanishes for a vertical direction, so steep ones are crossed with
// kForward instead.
Vec3 AnyPerpendicular(Vec3 direction) {
  return Normalise(glm::cross(std::abs(direction.y) < 0.9f ? kUp : kForward, direction));
}

}  // namespace

bool Bounds::Contains(Vec3 point) const { return Intersects({point, point}); }

bool Bounds::Intersects(const Bounds& other) const {
  return glm::all(glm::lessThanEqual(min, other.max)) && glm::all(glm::lessThanEqual(other.min, max));
}

Bounds Bounds::Transformed(const Mat4& matrix) const {
  const Vec3 centre = matrix * Vec4(Centre(), 1);
  const Vec3 half = Extents();
  // The absolute values add up the farthest reach of the corners on each world axis. Half extents
  // of 1, turned 45 degrees about y, reach 0.71 + 0.71 = 1.41 along x.
  const Vec3 reach =
      glm::abs(matrix[0]) * half.x + glm::abs(matrix[1]) * half.y + glm::abs(matrix[2]) * half.z;
  return {centre - reach, centre + reach};
}

Color Lerp(Color a, Color b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

Quat Slerp(Quat a, Quat b, float t) { return glm::normalize(glm::slerp(a, b, Clamp01(t))); }

float MoveTowards(float from, float to, float maxStep) {
  return std::abs(to - from) <= maxStep ? to : from + (to > from ? maxStep : -maxStep);
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep) {
  const float distance = Distance(from, to);
  // The test for 0 matters when maxStep is negative: equal points would otherwise divide by zero.
  return distance <= maxStep || distance == 0 ? to : from + (to - from) / distance * maxStep;
}

Quat RotateTowards(Quat from, Quat to, float maxDegrees) {
  const float angle = Angle(from, to);
  return angle <= maxDegrees || angle == 0 ? to : Slerp(from, to, maxDegrees / angle);
}

float DeltaAngle(float from, float to) {
  // From 10 to 350 the wrapped difference is 340, which becomes -20.
  const float delta = Wrap360(to - from);
  return delta > 180 ? delta - 360 : delta;
}

Vec2 Normalise(Vec2 v) { return Normalise(Vec3(v, 0)); }

Vec3 Normalise(Vec3 v) {
  const float length = Length(v);
  return length > kShortestLength ? v / length : kZero;
}

float Angle(Vec3 a, Vec3 b) {
  const float lengths = Length(a) * Length(b);
  // Rounding can push the quotient slightly past 1, where acos would return NaN.
  return lengths < kSmallestProduct ? 0
                                    : std::acos(std::clamp(glm::dot(a, b) / lengths, -1.f, 1.f)) * kRadToDeg;
}

float SignedAngle(Vec3 a, Vec3 b, Vec3 axis) {
  return glm::dot(axis, glm::cross(a, b)) < 0 ? -Angle(a, b) : Angle(a, b);
}

float Angle(Quat a, Quat b) {
  const Quat between = glm::conjugate(a) * b;
  // A quaternion and its negative are the same rotation; dropping the sign of w picks the shorter
  // way, at most 180 degrees.
  return 2 * std::atan2(Length(Vec3(between.x, between.y, between.z)), std::abs(between.w)) * kRadToDeg;
}

Quat Euler(Vec3 degrees) {
  const Vec3 half = degrees * (kDegToRad / 2);
  return Quat(std::cos(half.y), 0, std::sin(half.y), 0) * Quat(std::cos(half.x), std::sin(half.x), 0, 0) *
         Quat(std::cos(half.z), 0, 0, std::sin(half.z));
}

Vec3 ToEuler(Quat rotation) {
  const glm::mat3 m = glm::mat3_cast(rotation);
  const float sine = -m[2].y;
  Vec3 radians{std::atan2(sine, std::hypot(m[2].x, m[2].z)), 0, 0};
  // Near the poles both arguments of these atan2 calls shrink to almost nothing, and yaw and roll
  // would be noise.
  if (std::abs(sine) < kGimbalLockSine) {
    radians.y = std::atan2(m[2].x, m[2].z);
    radians.z = std::atan2(m[0].y, m[1].y);
  } else {
    radians.y = std::atan2(-m[0].z, m[0].x);  // looking straight up or down: any roll counts as yaw
  }
  const Vec3 degrees = radians * kRadToDeg;
  return {Wrap360(degrees.x), Wrap360(degrees.y), Wrap360(degrees.z)};
}

Quat AngleAxis(float degrees, Vec3 axis) {
  const Vec3 unit = Normalise(axis);
  return unit == kZero ? kNoRotation : glm::angleAxis(degrees * kDegToRad, unit);
}

Quat FromToRotation(Vec3 from, Vec3 to) {
  const Vec3 axis = Normalise(glm::cross(Normalise(from), Normalise(to)));
  // Without an axis the vectors are parallel, opposite or zero. The angle is then 0, where the
  // axis doesn't matter, or 180, where any perpendicular one will do.
  return AngleAxis(Angle(from, to), axis == kZero ? AnyPerpendicular(Normalise(from)) : axis);
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  const Vec3 z = Normalise(forward);
  if (z == kZero) return kNoRotation;
  const Vec3 x = Normalise(glm::cross(Normalise(up), z));
  if (x == kZero) return FromToRotation(kForward, z);
  return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Mat4 Compose(Vec3 position, Quat rotation, Vec3 scale) {
  const glm::mat3 turn = glm::mat3_cast(rotation);
  return {Vec4(turn[0] * scale.x, 0), Vec4(turn[1] * scale.y, 0), Vec4(turn[2] * scale.z, 0),
          Vec4(position, 1)};
}

}  // namespace engine
