#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include <cmath>
#include <cstdint>

// Space: +x right, +y up, +z forward, left-handed. Angles are degrees; Euler angles turn about z, x, then y.
// GLM leaves values uninitialised: write `Vec3 v{}` and `Quat q = kNoRotation`.
namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kDegToRad = kPi / 180;
inline constexpr float kRadToDeg = 180 / kPi;

inline constexpr Vec3 kZero{0, 0, 0};
inline constexpr Vec3 kOne{1, 1, 1};
inline constexpr Vec3 kRight{1, 0, 0};
inline constexpr Vec3 kUp{0, 1, 0};
inline constexpr Vec3 kDown{0, -1, 0};
inline constexpr Vec3 kForward{0, 0, 1};
inline constexpr Quat kNoRotation{1, 0, 0, 0};

// In sRGB, as written in content files, 0 to 1. A material's emission may be above 1, and then glows.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
    return {(rgb >> 16 & 255) / 255.f, (rgb >> 8 & 255) / 255.f, (rgb & 255) / 255.f, alpha};
  }
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  bool operator==(const Color&) const = default;
};

struct Ray {
  Vec3 origin{};
  Vec3 direction = kForward;

  Vec3 At(float distance) const { return origin + direction * distance; }
};

// An axis-aligned box.
struct Bounds {
  Vec3 min{};
  Vec3 max{};

  static Bounds Around(Vec3 centre, Vec3 size) { return {centre - size * 0.5f, centre + size * 0.5f}; }
  Vec3 Centre() const { return (min + max) * 0.5f; }
  Vec3 Size() const { return max - min; }
  Vec3 Extents() const { return (max - min) * 0.5f; }
  bool Contains(Vec3 point) const;
  bool Intersects(const Bounds& other) const;
  void Include(Vec3 point) { *this = {glm::min(min, point), glm::max(max, point)}; }
  void Include(const Bounds& other) { *this = {glm::min(min, other.min), glm::max(max, other.max)}; }
  Bounds Transformed(const Mat4& matrix) const;  // the box around the moved corners
};

// Truncates and clamps to int's range; NaN becomes 0. The three functions below it round first.
constexpr int ToInt(double value) {
  if (value != value) return 0;
  return value >= 2147483647.0 ? INT32_MAX : value <= -2147483648.0 ? INT32_MIN : static_cast<int>(value);
}
inline int FloorToInt(float value) { return ToInt(std::floor(value)); }
inline int CeilToInt(float value) { return ToInt(std::ceil(value)); }
inline int RoundToInt(float value) { return ToInt(std::nearbyint(value)); }  // 2.5 becomes 2, 3.5 becomes 4

constexpr float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }
constexpr float ShareOf(float part, float whole) { return whole == 0 ? 0 : part / whole; }

// These clamp t to between 0 and 1.
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
inline Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * Clamp01(t); }
inline Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * Clamp01(t); }
Color Lerp(Color a, Color b, float t);
Quat Slerp(Quat a, Quat b, float t);
constexpr float InverseLerp(float a, float b, float value) {
  return a == b ? 0 : Clamp01((value - a) / (b - a));
}

float MoveTowards(float from, float to, float maxStep);
Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep);
Quat RotateTowards(Quat from, Quat to, float maxDegrees);
float DeltaAngle(float from, float to);  // the short way round, -180 to 180

inline float Length(Vec2 v) { return glm::length(v); }
inline float Length(Vec3 v) { return glm::length(v); }
inline float SquaredLength(Vec3 v) { return glm::dot(v, v); }
inline float Distance(Vec2 a, Vec2 b) { return glm::distance(a, b); }
inline float Distance(Vec3 a, Vec3 b) { return glm::distance(a, b); }
inline Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }
Vec2 Normalise(Vec2 v);  // zero if the length is below 1e-5
Vec3 Normalise(Vec3 v);
inline bool SamePosition(Vec3 a, Vec3 b) { return SquaredLength(a - b) < 1e-10f; }
float Angle(Vec3 a, Vec3 b);  // 0 if one of them has almost no length
float SignedAngle(Vec3 a, Vec3 b, Vec3 axis);
float Angle(Quat a, Quat b);

Quat Euler(Vec3 degrees);
inline Quat Euler(float x, float y, float z) { return Euler(Vec3{x, y, z}); }
Vec3 ToEuler(Quat rotation);  // each from 0 up to 360
Quat AngleAxis(float degrees, Vec3 axis);
Quat FromToRotation(Vec3 from, Vec3 to);
Quat LookRotation(Vec3 forward, Vec3 up = kUp);  // also valid if both are parallel, or forward is zero
Mat4 Compose(Vec3 position, Quat rotation, Vec3 scale);

}  // namespace engine
