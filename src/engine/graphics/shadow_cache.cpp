/*
 * Keeps the depth of the scenery as seen from one light, in square tiles fixed in the light's
 * space, so that a moving view can reuse them. Cover draws the tiles under a view that aren't held
 * yet, and CopyToBound then converts the covered area to the depths of that view. Invalidate drops
 * the tiles under a changed box, and the next Cover that needs them draws them again. CopyToBound
 * relies on a successful Cover for the same view.
 */
#include "engine/graphics/shadow_cache.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/graphics/render_queue.h"

namespace engine {
namespace {

constexpr float kSunTileSide = 2.75f, kSkyTileSide = 3.5f;
constexpr float kReach = 64;  // along the light, to either side of the world's origin
constexpr int kSunTexels = 2048, kSkyTexels = 1024;
constexpr float kFreshShare = 0.75f;
// If a cached texel covers more texels of the map than this, its corners show through the blur.
constexpr float kCoarsestCopy = 1.7f;

}  // namespace

ShadowCache::ShadowCache(Sight light)
    : light_(light),
      space_(light == kBySun ? ShadowFit::FromSun() : ShadowFit::FromAbove()),
      tileSide_(light == kBySun ? kSunTileSide : kSkyTileSide),
      texture_(gpu::Format::PlainDepth, glm::ivec2(light == kBySun ? kSunTexels : kSkyTexels)) {}

Bounds ShadowCache::BoxOf(const Mat4& view) const {
  return Bounds{-kOne, kOne}.Transformed(space_ * glm::inverse(view));
}

ShadowCache::Tiles ShadowCache::TilesUnder(const Bounds& lit) const {
  // The end is one past the last tile. With a side of 2.75, a box from 3 to 6 touches tiles 1 and
  // 2, so the range is 1 to 3.
  const Vec3 min = lit.min / tileSide_, max = lit.max / tileSide_;
  return {{FloorToInt(min.x), FloorToInt(min.y)}, {CeilToInt(max.x), CeilToInt(max.y)}};
}

// Returns the tile's place in the texture. The world's origin is in the middle, so that most areas never
// cross the texture's edge.
glm::ivec2 ShadowCache::SlotOf(glm::ivec2 tile) { return (tile + kTiles / 2) & (kTiles - 1); }

// Tiles that are kTiles apart share a slot, so callers must compare the result with the tile they
// want.
std::optional<glm::ivec2>& ShadowCache::HeldFor(glm::ivec2 tile) {
  return held_[SlotOf(tile).y * kTiles + SlotOf(tile).x];
}

void ShadowCache::Invalidate(const Bounds& box) {
  if (!(LightsReaching(box) & light_)) return;
  const auto [first, end] = TilesUnder(box.Transformed(space_));
  for (std::optional<glm::ivec2>& tile : held_) {
    if (tile && tile->x >= first.x && tile->x < end.x && tile->y >= first.y && tile->y < end.y) tile.reset();
  }
}

void ShadowCache::Forget() { held_ = {}; }

bool ShadowCache::Cover(const Mat4& view, int texels, RenderQueue& queue) {
  isFresh_ = false;
  const Bounds box = BoxOf(view);
  const float side = std::max(box.Size().x, box.Size().y), keptTexel = tileSide_ * kTiles / texture_.Size().x;
  // A box that isn't aligned to the tiles can touch one more than its length suggests. The limit
  // of kTiles - 1 keeps two tiles of one view from needing the same slot.
  const bool fits = side <= tileSide_ * (kTiles - 1) && box.min.z > -kReach && box.max.z < kReach;
  if (!fits || keptTexel > kCoarsestCopy * side / texels) return false;

  const auto [first, end] = TilesUnder(box);
  int drawn = 0;
  for (glm::ivec2 tile = first; tile.y < end.y; tile.y++) {
    for (tile.x = first.x; tile.x < end.x; tile.x++) {
      if (HeldFor(tile) == tile) continue;
      const Tiles lacking = MissingFrom(tile, end);
      Draw(lacking, queue);
      drawn += lacking.Count();
    }
  }
  // Of 12 tiles, drawing 9 is not enough, but 10 is.
  isFresh_ = drawn > Tiles{first, end}.Count() * kFreshShare;
  return true;
}

// A rectangle of missing tiles that starts at `first` and doesn't wrap around the texture's edge.
ShadowCache::Tiles ShadowCache::MissingFrom(glm::ivec2 first, glm::ivec2 end) {
  // Stops at the texture's edge; Cover's loop finds the rest later. The rectangle grows along the
  // first row, then by complete rows, so no held tile is drawn again.
  end = glm::min(end, first + kTiles - SlotOf(first));
  const auto lacks = [this](glm::ivec2 tile) { return HeldFor(tile) != tile; };
  glm::ivec2 reached = first + 1;
  while (reached.x < end.x && lacks({reached.x, first.y})) reached.x++;
  for (; reached.y < end.y; reached.y++) {
    for (int x = first.x; x < reached.x; x++) {
      if (!lacks({x, reached.y})) return {first, reached};
    }
  }
  return {first, reached};
}

void ShadowCache::Draw(Tiles tiles, RenderQueue& queue) {
  const int tileTexels = texture_.Size().x / kTiles;
  const Vec2 min = Vec2(tiles.first) * tileSide_, max = Vec2(tiles.end) * tileSide_;
  target_.Bind(SlotOf(tiles.first) * tileTexels, (tiles.end - tiles.first) * tileTexels);
  gpu::ClearDepth();
  // Uses the full reach instead of the view's depth range, so that a tile suits later views too.
  queue.DrawSceneryIn(light_, glm::orthoLH_NO(min.x, max.x, min.y, max.y, -kReach, kReach) * space_,
                      ProgramName::Depth);
  for (glm::ivec2 tile = tiles.first; tile.y < tiles.end.y; tile.y++) {
    for (tile.x = tiles.first.x; tile.x < tiles.end.x; tile.x++) HeldFor(tile) = tile;
  }
}

void ShadowCache::CopyToBound(const Mat4& view) const {
  const Bounds box = BoxOf(view);
  const Vec2 toLightSpace(2 * kReach, -kReach);
  const gpu::Program& program = UseProgram(ProgramName::ShadowCache, Mat4(1));
  texture_.Bind(0);
  program.Set("uArea", Vec4(Vec2(box.min), Vec2(box.Size())) / (tileSide_ * kTiles) + Vec4(0.5f, 0.5f, 0, 0));
  // Stored depth d means z = 128 d - 64 in light space. This factor and offset turn d into the
  // view's own depth, from 0 at box.min.z to 1 at box.max.z.
  program.Set("uToDepth", (toLightSpace - Vec2(0, box.min.z)) / box.Size().z);
  program.Set("uToHeight", -toLightSpace / Look::Current().block.skyMapTop);
  gpu::SetCull(gpu::Cull::Off);
  noBuffers_.DrawTriangles(3);
}

}  // namespace engine
