/*
 * Reads the light file into a Look, fits the maps of sun and sky to what a camera sees, and tests
 * boxes against a view. ShadowFit::InSightOf finds eight points at the limits of the view, and
 * Around encloses them in two orthographic boxes aligned to texels. Frustum tells whether a box,
 * its shadow or its sky shade may be visible. Both rely on Look::Current, which reads the file on
 * first use and keeps the result.
 */
#include "engine/graphics/look.h"

#include <glm/gtc/matrix_transform.hpp>
#include <nlohmann/json.hpp>

#include <array>

#include "engine/assets/content.h"
#include "engine/assets/value_type.h"
#include "engine/graphics/material.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

constexpr const char* kLightFile = "look/light.json";
constexpr float kHighestReceiver = 4;    // height up to which everything in view gets shadows
constexpr float kCasterReach = 14;       // how far away, towards the sun, things can still shade the view
constexpr float kShortestSight = 40;     // how far shadows reach when a camera looks at the horizon
constexpr float kSightPerHeight = 2.5f;  // shadow range of a high camera, as a multiple of its height
constexpr float kSizeStep = 2;  // map sizes are multiples of this, to stay constant while a camera sways
constexpr float kLowestCaster = 0.03f;  // floors and rugs cast no shadow
constexpr float kLowestUnderSky = 0.12f;
constexpr float kShadowBlur = 0.2f;
constexpr float kSkyReachShare = 0.7f;  // how far sky shade is visible, as a share of its blur's radius
constexpr float kSkyCeiling = 15, kSkyFloor = -5;

PerRun<std::optional<Look>> current;

class LightFile {
 public:
  // `path` is a JSON pointer without its leading slash, such as "sun/power". A key that is absent
  // from a loaded file is reported. Without a file, the result is V{} and nothing is reported
  // here.
  template <class V = float>
  V Get(const std::string& path) const {
    V value{};
    const Json::json_pointer pointer("/" + path);
    const JsonPlace place = JsonPlace{.file = kLightFile}.Field(path);
    if (json_ && json_->contains(pointer)) {
      Read(value, json_->at(pointer), place);
    } else if (json_) {
      place.Fail("is missing");
    }
    return value;
  }
  Vec3 Light(const std::string& name) const {
    // The power is applied after the conversion to linear, so doubling it doubles the light.
    return Linear(Get<Color>(name + "/colour")) * Get(name + "/power");
  }

 private:
  std::shared_ptr<const Json> json_ = ReadContentJson(kLightFile);
};

Look ReadLook() {
  const LightFile file;
  Look look{.fog = file.Get<Color>("fog/colour"),
            .shadowSize = std::max(file.Get<int>("shadowMap/size"), 1),
            .skySize = std::max(file.Get<int>("skyMap/size"), 1),
            .shadowOffsetTexels = file.Get("shadowMap/offset"),
            .shadowSlope = file.Get<Vec2>("shadowMap/slope"),
            .skyRadii = {file.Get("skyMap/near/radius"), file.Get("skyMap/far/radius")},
            .grass = {file.Get<Color>("grass/root"), file.Get<Color>("grass/long"),
                      file.Get<Color>("grass/tip"), file.Get<Color>("grass/mown"), file.Get("grass/height"),
                      file.Get("grass/mownHeight"), file.Get("grass/halfWidth"), file.Get("grass/lean"),
                      file.Get("grass/mownPart"), file.Get("grass/stripe")},
            .background = {file.Get<Color>("background/top"), file.Get<Color>("background/middle"),
                           file.Get<Color>("background/horizon"), file.Get<Color>("background/cloud"),
                           file.Get<Color>("background/cloudFoot"), file.Get<Color>("background/farHills"),
                           file.Get<Color>("background/nearHills"), file.Get<Color>("background/walls"),
                           file.Get<Color>("background/roofs"), file.Get<Vec3>("background/heights")}};
  Mat4 nowhere(0);  // puts every point outside the sun's shadow map
  // The last column is the translation. As the others are zero, every point lands on (2, 2, 2),
  // outside the clip range of -1 to 1.
  nowhere[3] = Vec4(2, 2, 2, 1);
  // `shadowRadius` turns a blur in texels into a share of the map: 2 texels of 1000 give 0.002.
  // The size is at least 1 by now, so the division is defined.
  look.block = {
      .shadowView = nowhere,
      .skyMapShade = {file.Get("skyMap/near/rate"), file.Get("skyMap/near/depth"),
                      file.Get("skyMap/far/rate"), file.Get("skyMap/far/depth")},
      .sunDirection = Euler(-file.Get("sun/height"), file.Get("sun/direction"), 0) * kForward,
      .sunWrap = file.Get("sun/wrap"),
      .sunColour = file.Light("sun"),
      .sunShade = file.Get("sun/shade"),
      .skyColour = file.Light("sky"),
      .fillTint = file.Get("fillTint"),
      .bounceColour = file.Light("bounce"),
      .glow = file.Get("glow"),
      .fogColour = Linear(look.fog),
      .fogStrength = file.Get("fog/strength"),
      .fogRange = {file.Get("fog/from"), file.Get("fog/to")},
      .shadowRadius = file.Get("shadowMap/blur") / look.shadowSize,
      .shadowBias = file.Get("shadowMap/bias"),
      .skyMapTop = file.Get("skyMap/top"),
      .skyMapReach = file.Get("skyMap/reach"),
      .skyMapWall = file.Get("skyMap/far/walls"),
      .gloss = {file.Get("gloss/dull"), file.Get("gloss/sharp"), file.Get("gloss/strength"), 0},
      .rim = {file.Get("rim/power"), file.Get("rim/amount"), file.Get("rim/gloss"), file.Get("rim/colour")},
      .tone = {file.Get("tone/exposure"), file.Get("tone/saturation"), file.Get("tone/knee"),
               file.Get("tone/power")}};
  return look;
}

// The points where the four edges of a view meet the ground and the height kHighestReceiver.
std::array<Vec3, 8> CornersInSight(const Mat4& viewProjection) {
  const Mat4 toWorld = glm::inverse(viewProjection);
  const auto rayThrough = [&](Vec2 place) {
    // Only the direction between the two points matters, so the second may lie at any depth beyond
    // the first. Dividing by w undoes the perspective.
    const Vec4 near = toWorld * Vec4(place, -1, 1), far = toWorld * Vec4(place, 0.9f, 1);
    return Ray{Vec3(near) / near.w, Normalise(Vec3(far) / far.w - Vec3(near) / near.w)};
  };
  std::array<Vec3, 8> corners;
  // The bits of `i` choose the side, the bottom or top edge, and the height. For example, 6 is the
  // left top corner at kHighestReceiver.
  for (int i = 0; i < 8; i++) {
    const Vec2 corner(i & 1 ? 1 : -1, i & 2 ? 1 : -1);
    const auto [start, direction] = rayThrough(corner);
    const float height = i & 4 ? kHighestReceiver : 0;
    // The reach of shadows is measured straight ahead, not along the corner's ray. Otherwise they would end
    // nearer in the corners of a wide screen than in its centre.
    const float sight = std::max(kShortestSight, start.y * kSightPerHeight) /
                        glm::dot(direction, rayThrough({0, corner.y}).direction);
    // A falling ray runs to its height but no farther than `sight`. From y = 10 with direction.y =
    // -0.5, it meets the ground after 20 and height 4 after 12. A level or rising ray never comes
    // down, so its ground point lies at full sight and its upper point at the start.
    const float distance = direction.y < 0 ? std::clamp((height - start.y) / direction.y, 0.f, sight)
                           : i & 4         ? 0
                                           : sight;
    corners[i] = start + direction * distance;
    // A ray that was cut short or rises can end far above the receivers. Clamping keeps its x and
    // z but stops it from stretching the box upwards.
    corners[i].y = std::clamp(corners[i].y, 0.f, kHighestReceiver);
  }
  return corners;
}

Bounds BoxAround(std::span<const Vec3> points, const Mat4& matrix = Mat4(1)) {
  Bounds box{Vec3(INFINITY), Vec3(-INFINITY)};
  for (const Vec3 point : points) box.Include(Vec3(matrix * Vec4(point, 1)));
  return box;
}

// The corner and size of a map that contains a rectangle and is aligned to whole texels.
std::pair<Vec2, Vec2> Snapped(Vec2 middle, Vec2 needed, int texels) {
  // An exact multiple also gets a further step, so the size is never zero. A need of 39.5 gives
  // 40, and with 1000 texels each is 0.04 wide. A middle of 10.01 then puts the corner at -9.99,
  // which is rounded to -10, a whole number of texels.
  const Vec2 size = (glm::floor(needed / kSizeStep) + 1.f) * kSizeStep;
  const Vec2 texel = size / float(texels);
  return {glm::round((middle - size * 0.5f) / texel) * texel, size};
}

}  // namespace

const Look& Look::Current() {
  if (!*current) current = ReadLook();
  return **current;
}

// Looks along the light from the world's origin, not from the camera. The texel grid therefore
// stays fixed in the world while the camera moves, which Snapped depends on.
Mat4 ShadowFit::FromSun() { return glm::lookAtLH(kZero, -Look::Current().block.sunDirection, kForward); }

// The numbers are columns: a point (x, y, z) becomes (x, z, -y). Depth grows downwards, which is
// why the ceiling and floor are negated in `skyView`.
Mat4 ShadowFit::FromAbove() { return {1, 0, 0, 0, 0, 0, -1, 0, 0, 1, 0, 0, 0, 0, 0, 1}; }

ShadowFit ShadowFit::Around(std::span<const Vec3> points, int fineness) {
  const Look& look = Look::Current();
  const int shadowSize = look.shadowSize * fineness;
  const Mat4 fromSun = FromSun();
  const Bounds lit = BoxAround(points, fromSun);
  const auto [corner, size] = Snapped(lit.Centre(), lit.Size(), shadowSize);

  const Bounds area = BoxAround(points);
  // The area is widened by the far blur radius, because things just outside it can still shade its
  // edge.
  const auto [skyCorner, skySize] = Snapped(
      {area.Centre().x, area.Centre().z}, Vec2(area.Size().x, area.Size().z) + look.skyRadii.y, look.skySize);

  // The near side is moved towards the sun by kCasterReach. Otherwise things outside the visible
  // area would lose the shadows they cast into it.
  return {.shadowView = glm::orthoLH_NO(corner.x, corner.x + size.x, corner.y, corner.y + size.y,
                                        lit.min.z - kCasterReach, lit.max.z + 1) *
                        fromSun,
          .skyView = glm::orthoLH_NO(skyCorner.x, skyCorner.x + skySize.x, skyCorner.y,
                                     skyCorner.y + skySize.y, -kSkyCeiling, -kSkyFloor) *
                     FromAbove(),
          .shadowSize = shadowSize,
          .shadowTexel = std::max(size.x, size.y) / shadowSize,
          .skyCorner = skyCorner,
          .skySize = skySize};
}

ShadowFit ShadowFit::InSightOf(const Mat4& viewProjection, int fineness) {
  return Around(CornersInSight(viewProjection), fineness);
}

uint8_t LightsReaching(const Bounds& box) {
  // A box whose top is at 0.05 casts a shadow in the sun but no sky shade.
  return (box.max.y > kLowestCaster ? kBySun : 0) | (box.max.y > kLowestUnderSky ? kBySky : 0);
}

Frustum::Frustum(const Mat4& viewProjection) {
  const Mat4 rows = glm::transpose(viewProjection);
  // A visible point has x, y and z between -w and w, so each pair of planes is w + row and w -
  // row. Their products with a point are not negative inside. The planes aren't normalised, which
  // is enough for testing signs.
  for (int i = 0; i < 6; i++) planes_[i] = rows[3] + (i & 1 ? -rows[i / 2] : rows[i / 2]);
  const Look& look = Look::Current();
  // Scaled to fall by 1, so a height times this is the way from there down to the ground. It needs
  // a sun that is off the horizon. With sunDirection (0.6, 0.8, 0) it is (-0.75, -1, 0).
  shadowPerHeight_ = -look.block.sunDirection / look.block.sunDirection.y;
  skyReach_ = look.skyRadii.y * kSkyReachShare;
}

uint8_t Frustum::SightOf(const Bounds& box) const {
  uint8_t sight = Touches(box) ? kByCamera : 0;
  const uint8_t lights = LightsReaching(box);
  if (lights & kBySun && Touches(box, shadowPerHeight_ * (box.max.y + kShadowBlur))) sight |= kBySun;
  if (lights & kBySky) {
    const Vec3 reach = Vec3(1, 0, 1) * skyReach_;
    // The shade spreads sideways by the reach and down from the underside to the ground. A box
    // that already reaches below the ground isn't swept.
    if (Touches({box.min - reach, box.max + reach}, kDown * std::max(box.min.y, 0.f))) sight |= kBySky;
  }
  return sight;
}

bool Frustum::Touches(const Bounds& box, Vec3 sweep) const {
  const Vec4 centre(box.Centre(), 1);
  const Vec3 extents = box.Extents();
  // For each plane this takes the corner that lies farthest inward, and adds the sweep only if it
  // leads inward too. False means that the swept box is wholly outside one plane. True may also
  // come for a box just past a corner of the view, which costs a needless draw but loses nothing.
  return std::ranges::all_of(planes_, [&](Vec4 plane) {
    const Vec3 inward = plane;
    return glm::dot(plane, centre) + glm::dot(glm::abs(inward), extents) +
               std::max(glm::dot(inward, sweep), 0.f) >=
           0;
  });
}

}  // namespace engine
