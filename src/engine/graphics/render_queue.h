#pragma once

#include <span>
#include <vector>

#include "engine/graphics/caster_batch.h"
#include "engine/graphics/look.h"
#include "engine/graphics/mesh_buffers.h"
#include "engine/graphics/programs.h"

namespace engine {

class Casters;
class Renderer;
class Scenery;

// The meshes of one view: culled, sorted, and equal ones gathered into instances.
class RenderQueue {
 public:
  RenderQueue();

  void Gather(std::span<Renderer* const> renderers, std::span<Scenery* const> sceneries, const DrawView& view,
              Detail detail);
  bool IsEmpty() const { return items_.empty() && sceneries_.empty(); }

  // For the shadow maps of the sun and the sky. The scenery is drawn separately, because its part of a map
  // can be cached.
  bool HasScenery() const { return !sceneries_.empty(); }
  void List(Sight sight, Casters& casters) const;
  void DrawShadows(const Mat4& shadowView);
  void DrawHeights(const Mat4& skyView);
  void DrawSceneryIn(Sight light, const Mat4& view, ProgramName program);  // all scenery in the view's box
  void DrawOpaque(const Mat4& view);
  void DrawFloors(const Mat4& view);  // lawns and surfaces; call this after drawing what covers them
  void DrawWater(const Mat4& view);
  void DrawSeeThrough(const Mat4& view);

 private:
  enum class Kind : uint8_t { Plain, Painted, Leaves, Lawn, Surface, Water, SeeThrough };
  static constexpr int kWholeMesh = -1;

  struct Item {
    const Renderer* renderer;
    const Mesh* mesh;
    int subMesh;
    Kind kind;
    uint8_t sight;
    bool isSkinned, isMirrored;
    float alpha;
    const Renderer* sheet = nullptr;  // for wild leaves: the renderer whose mask says which are cut
    bool isInCasterBatch = false;
    float lowness = 0;  // sorts floors: the highest is drawn first, to hide parts of the others

    // The sort key. Items with equal keys share a draw call, unless they need uniforms of their own. Skinned
    // bodies are drawn first, because they are usually in front of the house and hide parts of it.
    auto Batch() const {
      return std::tuple(kind, !isSkinned, lowness, mesh, subMesh, isMirrored, alpha, sheet);
    }
    int Slot() const { return std::max(subMesh, 0); }
  };
  struct Pass {
    Sight sight;
    std::optional<Kind> kind;  // empty: all kinds
    ProgramName still;
    ProgramName skinned = still;
    ProgramName leaves = still;

    ProgramName ProgramFor(const Item& item) const {
      return item.isSkinned ? skinned : item.kind == Kind::Leaves ? leaves : still;
    }
  };

  void Add(const Renderer& renderer, int subMesh, uint8_t sight);
  void GatherCasterBatch();
  void Draw(const Pass& pass, const Mat4& view);
  void DrawBatch(const Pass& pass, const gpu::Program& program, size_t first, size_t count);
  void DrawCasterBatch(Sight light, const Mat4& view, ProgramName program);

  std::vector<Item> items_;
  std::vector<Scenery*> sceneries_;
  Detail detail_ = Detail::Fine;  // for the camera; shadows always use Coarse
  CasterBatch casterBatch_;
  std::vector<const Item*> chosen_;  // items of the current pass, in the order of `instances_`
  std::vector<MeshInstance> instances_;
  gpu::Buffer instanceBuffer_, identity_;
};

}  // namespace engine
