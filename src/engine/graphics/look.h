// The values of content/look/light.json, and the uniform block that the shaders of the world share.
#pragma once

#include <span>

#include "engine/scene/maths.h"

namespace engine {

// The block `Look` of look.glsl. Each vec3 shares 16 bytes with the float after it.
struct LookBlock {
  Mat4 shadowView;
  Vec4 skyMapArea, skyMapShade;
  Vec3 eye;
  float time;
  Vec3 sunDirection;
  float sunWrap;
  Vec3 sunColour;
  float sunShade;
  Vec3 skyColour;
  float fillTint;
  Vec3 bounceColour;
  float glow;
  Vec3 fogColour;
  float fogStrength;
  Vec2 fogRange;
  float shadowOffset, shadowRadius, shadowBias, skyMapTop, skyMapReach, skyMapWall;
  Vec4 gloss, rim, tone;
};

struct Look {
  static const Look& Current();

  LookBlock block{};  // the values for drawing without shadow maps
  Color fog;
  int shadowSize = 0, skySize = 0;
  float shadowOffsetTexels = 0;
  Vec2 shadowSlope{};
  Vec2 skyRadii{};  // of the two blurs of the sky's shadow map, near and far
  struct Grass {
    Color root, tall, tip, mown;
    float height, mownHeight, halfWidth, lean, mownPart, stripe;
  } grass{};
  struct Background {  // sRGB, not linear
    Color top, middle, horizon, cloud, cloudFoot, farHills, nearHills, walls, roofs;
    Vec3 heights;
  } background{};
};

// The areas that the shadow maps of the sun and the sky cover. Both move by whole texels, or the edges of
// shadows would crawl whenever the camera moves.
struct ShadowFit {
  // `fineness` multiplies the resolution of the sun's shadow map.
  static ShadowFit Around(std::span<const Vec3> points, int fineness = 1);
  static ShadowFit InSightOf(const Mat4& viewProjection, int fineness = 1);

  // From world space to the space of each map, with z along the light. `shadowView` and `skyView` cover a box
  // in these spaces.
  static Mat4 FromSun();
  static Mat4 FromAbove();

  Mat4 shadowView, skyView;
  int shadowSize;     // texels per side
  float shadowTexel;  // width of a texel in the world
  Vec2 skyCorner, skySize;
};

// The passes in which a thing may be visible, as bits.
enum Sight : uint8_t { kByCamera = 1, kBySun = 2, kBySky = 4 };

uint8_t LightsReaching(const Bounds& box);  // kBySun, kBySky: each if the box is high enough to cast shade

// The six planes of a view.
class Frustum {
 public:
  explicit Frustum(const Mat4& viewProjection);

  // Returns as bits which of these may be in view: the box itself, its shadow, the sky shade around it.
  uint8_t SightOf(const Bounds& box) const;
  bool Touches(const Bounds& box, Vec3 sweep = kZero) const;

 private:
  Vec4 planes_[6];
  Vec3 shadowPerHeight_;
  float skyReach_;
};

}  // namespace engine
