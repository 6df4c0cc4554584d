// The numbers of content/look/light.json, and the block of them that all shaders share.
#pragma once

#include <span>

#include "engine/scene/maths.h"

namespace engine {

// The block `Look` of look.glsl. Each vec3 shares 16 bytes with the float behind it.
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

  LookBlock block{};  // as it is without shadow and sky map
  Color fog;
  int shadowSize = 0, skySize = 0;
  float shadowOffsetTexels = 0;
  Vec2 shadowSlope{};
  Vec2 skyRadii{};  // near and far
  struct Grass {
    Color root, tall, tip, mown;
    float height, mownHeight, halfWidth, lean, mownPart, stripe;
  } grass{};
  struct Background {  // colours of the screen, not linear
    Color top, middle, horizon, cloud, cloudFoot, farHills, nearHills, walls, roofs;
    Vec3 heights;
  } background{};
};

// What the two maps cover. Both move by whole texels, or every shadow's edge would crawl as the camera
// follows.
struct ShadowFit {
  // `fineness` multiplies the side of the shadow map.
  static ShadowFit Around(std::span<const Vec3> points, int fineness = 1);
  static ShadowFit InSightOf(const Mat4& viewProjection, int fineness = 1);

  // From the world to where each map's x and y lie, with z along the light; the views only cut boxes out of
  // them.
  static Mat4 FromSun();
  static Mat4 FromAbove();

  Mat4 shadowView, skyView;
  int shadowSize;     // texels a side
  float shadowTexel;  // its width in the world
  Vec2 skyCorner, skySize;
};

// The passes that a thing may matter to; bits.
enum Sight : uint8_t { kByCamera = 1, kBySun = 2, kBySky = 4 };

uint8_t LightsReaching(const Bounds& box);  // the maps in which it is high enough to count

// The six planes of a view.
class Frustum {
 public:
  explicit Frustum(const Mat4& viewProjection);

  // Whether the box is seen itself, and whether its shadow or the darkening around it can be.
  uint8_t SightOf(const Bounds& box) const;
  bool Touches(const Bounds& box, Vec3 sweep = kZero) const;

 private:
  Vec4 planes_[6];
  Vec3 shadowPerHeight_;
  float skyReach_;
};

}  // namespace engine
