/*
 * Decides what to draw and draws it in batches. Gather keeps the sceneries on shown layers and the
 * renderers that the camera or a light can see, sorts the resulting items by batch, and marks some
 * shadow casters for one joint batch. The drawing methods of the queue work from these lists, so
 * Gather must come before them. Draw picks the items for one pass and joins neighbours of the same
 * batch where it can; DrawBatch sets the uniforms and culling for each such call.
 */
#include "engine/graphics/render_queue.h"

#include "engine/graphics/casters.h"
#include "engine/graphics/material_uniforms.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/scenery.h"
#include "engine/graphics/texture.h"
#include "engine/graphics/wild_leaves.h"

namespace engine {
namespace {

// Posing up to this many vertices on the CPU is cheaper than two more draw calls, one for the sun's shadow
// map and one for the sky's.
constexpr size_t kVerticesWorthTwoCalls = 1500;

gpu::PerContext<gpu::Buffer> looseInstances;

void SetBones(const gpu::Program& program, const SkinnedMeshRenderer& renderer) {
  Vec4 rows[kMaxBones * 3];
  const size_t count = std::min<size_t>(renderer.GetMesh()->Bones().size(), kMaxBones);
  // MeshInstance turns each matrix into three rows, so bone 2 fills rows 6 to 8. Bones beyond
  // kMaxBones are left out.
  for (size_t bone = 0; bone < count; bone++) {
    std::ranges::copy(MeshInstance(renderer.BoneMatrix(bone)).rows, rows + bone * 3);
  }
  program.Set("uBones", std::span(rows, count * 3));
}

SubMesh Whole(const MeshData& data) { return {0, uint32_t(data.indices.size())}; }

void BeginLightPass(Sight light, const Mat4& view, ProgramName program) {
  UseProgram(program, view).Set("uTop", Look::Current().block.skyMapTop);
  // The sun's pass draws only front faces, the sky's pass both sides.
  gpu::SetCull(light == kBySun ? gpu::Cull::Back : gpu::Cull::Off);
}

}  // namespace

RenderQueue::RenderQueue() {
  // For geometry whose vertices are already in world space, such as the caster batch: it still
  // needs one instance to be drawn.
  const MeshInstance identity(Mat4(1));
  identity_.Upload(&identity, sizeof identity);
}

void RenderQueue::Gather(std::span<Renderer* const> renderers, std::span<Scenery* const> sceneries,
                         const DrawView& view, Detail detail) {
  detail_ = detail;
  const Frustum frustum(view.viewProjection);
  sceneries_.clear();
  for (Scenery* scenery : sceneries) {
    if (!view.Shows(scenery->Object()->Layer())) continue;
    scenery->Cull(frustum);
    sceneries_.push_back(scenery);
  }

  items_.clear();
  for (const Renderer* renderer : renderers) {
    if (renderer->IsMerged() || !renderer->GetMesh() || !view.Shows(renderer->Object()->Layer())) continue;
    uint8_t sight = frustum.SightOf(renderer->WorldBounds());
    // `sight` has one bit per viewer. A renderer that casts no shadow keeps at most the camera's
    // bit, so the light passes skip it.
    if (!renderer->castsShadow) sight &= kByCamera;
    if (!sight) continue;
    // With one material the whole mesh is a single item; otherwise each sub-mesh becomes an item
    // with its own material slot.
    if (renderer->MaterialCount() == 1) {
      Add(*renderer, kWholeMesh, sight);
    } else {
      for (int subMesh = 0; subMesh < renderer->GetMesh()->SubMeshCount(); subMesh++)
        Add(*renderer, subMesh, sight);
    }
  }
  // GatherCasterBatch and Draw find batches by comparing neighbours, so both need this order.
  std::ranges::sort(items_, {}, &Item::Batch);
  GatherCasterBatch();
}

void RenderQueue::GatherCasterBatch() {
  casterBatch_.Clear();
  const auto casts = [](const Item& item) { return item.sight & (kBySun | kBySky); };
  for (auto first = items_.begin(), end = first; first != items_.end(); first = end) {
    end = std::find_if(first, items_.end(), [&](const Item& item) { return item.Batch() != first->Batch(); });
    const size_t casters = std::count_if(first, end, casts);
    if (casters == 0 || first->isMirrored || first->subMesh != kWholeMesh) continue;
    const bool isPlain =
        first->kind == Kind::Plain || first->kind == Kind::Painted || first->kind == Kind::SeeThrough;
    // The casters of the run count together: 10 casters of 150 vertices make 1500 and still
    // qualify, 11 make 1650 and don't.
    const bool isSmall = isPlain && casters * first->mesh->Coarse().vertices.size() <= kVerticesWorthTwoCalls;
    // Skinned items are taken whatever their size, since Draw would otherwise need a separate call
    // with its own bones for each.
    if (!first->isSkinned && !isSmall) continue;
    for (Item& item : std::span(first, end)) {
      // Draw skips marked items in the light passes only; the camera passes still draw them.
      item.isInCasterBatch = casts(item);
      if (item.isInCasterBatch) casterBatch_.Add(*item.renderer, item.isSkinned);
    }
  }
}

void RenderQueue::Add(const Renderer& renderer, int subMesh, uint8_t sight) {
  const Mesh& mesh = *renderer.GetMesh();
  Item item{.renderer = &renderer, .mesh = &mesh, .subMesh = subMesh, .sight = sight, .alpha = 1};
  item.isSkinned = !mesh.Bones().empty() && dynamic_cast<const SkinnedMeshRenderer*>(&renderer);
  // A negative determinant, as from a scale of (-1, 1, 1), means that the winding of the triangles
  // is reversed; DrawBatch then culls the other side.
  item.isMirrored = glm::determinant(glm::mat3(renderer.Object()->WorldMatrix())) < 0;
  const Material& material = *renderer.SharedMaterial(item.Slot());
  switch (material.shader) {
    case Shader::Solid:
      item.kind = material.Mask() ? Kind::Painted : Kind::Plain;
      break;
    case Shader::SeeThrough:
      item.kind = Kind::SeeThrough;
      item.alpha = material.GetColour("_Color").a;
      break;
    case Shader::Lawn:
      item.kind = Kind::Lawn;
      break;
    case Shader::Surface:
      item.kind = Kind::Surface;
      break;
    case Shader::Water:
      item.kind = Kind::Water;
      break;
    case Shader::Leaves:
      // Leaves painted on a sheet are left out once that sheet's _CutAll is 0 or less. Without a
      // sheet they are drawn like plain meshes.
      if (const WildLeaves* leaves = renderer.Get<WildLeaves>()) item.sheet = leaves->paintedOn;
      if (item.sheet && item.sheet->SharedMaterial()->GetFloat("_CutAll", 1) <= 0) return;
      item.kind = item.sheet ? Kind::Leaves : Kind::Plain;
      item.isSkinned = false;
      break;
    case Shader::Hidden:
      return;
  }
  if (item.kind == Kind::Lawn || item.kind == Kind::Surface || item.kind == Kind::Water) {
    // Floors and water cast no shadows. `lowness` grows as the top sinks: a top at height 2 gives
    // -2, one at 0 gives 0.
    item.sight &= kByCamera;
    item.isSkinned = false;
    item.lowness = -renderer.WorldBounds().max.y;
  }
  items_.push_back(item);
}

// Reports what shapes a shadow: the mesh and where it stands, the revision of the sheet's mask for
// leaves, and the bones of skinned items. Those get the identity as their matrix, because the bone
// matrices place their vertices. Items in the caster batch are listed too.
void RenderQueue::List(Sight sight, Casters& casters) const {
  for (const Item& item : items_) {
    if (!(item.sight & sight)) continue;
    casters.Add(*item.mesh, item.subMesh, item.isSkinned ? Mat4(1) : item.renderer->Object()->WorldMatrix());
    if (const Texture* mask = item.sheet ? item.sheet->SharedMaterial()->Mask().get() : nullptr)
      casters.AddMask(mask->Revision());
    if (!item.isSkinned) continue;
    for (size_t bone = 0; bone < item.mesh->Bones().size(); bone++) {
      casters.AddBone(static_cast<const SkinnedMeshRenderer*>(item.renderer)->BoneMatrix(bone));
    }
  }
}

void RenderQueue::Draw(const Pass& pass, const Mat4& view) {
  chosen_.clear();
  instances_.clear();
  for (const Item& item : items_) {
    // A pass without a kind, as the lights use, takes items of all kinds.
    if (!(item.sight & pass.sight) || (pass.kind && item.kind != pass.kind)) continue;
    if (pass.sight != kByCamera && item.isInCasterBatch) continue;
    chosen_.push_back(&item);
    // Entry n of instances_ belongs to entry n of chosen_, so `first` serves as the index into
    // both.
    instances_.emplace_back(item.isSkinned ? Mat4(1) : item.renderer->Object()->WorldMatrix(),
                            pass.kind ? item.renderer->LinearTint(item.Slot()) : Vec4(1));
  }
  if (chosen_.empty()) return;
  instanceBuffer_.Upload(instances_);

  const gpu::Program* program = nullptr;
  for (size_t first = 0, end = 0; first < chosen_.size(); first = end) {
    end = first + 1;
    const Item& item = *chosen_[first];
    // Bones, masks and the like are uniforms, which hold for a whole draw call, so these items are
    // drawn one by one. Plain, see-through and leaf items that aren't skinned can share a call.
    const bool hasOwnUniforms =
        item.isSkinned ||
        (item.kind != Kind::Plain && item.kind != Kind::SeeThrough && item.kind != Kind::Leaves);
    while (!hasOwnUniforms && end < chosen_.size() && chosen_[end]->Batch() == item.Batch()) end++;
    // Uniforms belong to a program, so uTop is set again after each switch.
    if (first == 0 || pass.ProgramFor(item) != pass.ProgramFor(*chosen_[first - 1])) {
      program = &UseProgram(pass.ProgramFor(item), view);
      program->Set("uTop", Look::Current().block.skyMapTop);
    }
    DrawBatch(pass, *program, first, end - first);
  }
}

void RenderQueue::DrawBatch(const Pass& pass, const gpu::Program& program, size_t first, size_t count) {
  const Item& item = *chosen_[first];
  const Renderer& renderer = *item.renderer;
  if (item.isSkinned) SetBones(program, static_cast<const SkinnedMeshRenderer&>(renderer));
  if (pass.kind == Kind::Painted && item.isSkinned) {
    SetPictureUniforms(program, renderer, item.Slot());
  } else if (pass.kind == Kind::Painted) {
    SetMaskUniforms(program, renderer, item.Slot());
  }
  if (item.kind == Kind::Leaves) SetLeavesUniforms(program, *renderer.Need<WildLeaves>(), *item.mesh);
  if (pass.kind == Kind::Lawn) SetGrassUniforms(program, renderer, item.Slot());
  if (pass.kind == Kind::Surface) SetSurfaceUniforms(program, renderer, item.Slot());
  if (pass.kind == Kind::Water) {
    SetWaterUniforms(program, renderer, item.Slot());
  } else if (pass.kind) {
    program.Set("uAlpha", item.alpha);
  }
  gpu::SetCull(pass.sight == kBySky ? gpu::Cull::Off : item.isMirrored ? gpu::Cull::Front : gpu::Cull::Back);

  const Detail detail = pass.sight == kByCamera ? detail_ : Detail::Coarse;
  const MeshData& data = item.mesh->Data(detail);
  // Guards against a level of detail with fewer sub-meshes than Gather counted; the item is then
  // left out of this pass.
  if (item.subMesh >= std::ssize(data.subMeshes)) return;
  const SubMesh stretch = item.subMesh == kWholeMesh ? Whole(data) : data.subMeshes[item.subMesh];
  // A stretch can't use more vertices than it has indices: 36 indices in a mesh of 5000 vertices
  // give the bound 36.
  MeshBuffers::Of(*item.mesh, detail)
      .Draw(stretch, std::min<size_t>(data.vertices.size(), stretch.count), instanceBuffer_, first, count);
}

void RenderQueue::DrawCasterBatch(Sight light, const Mat4& view, ProgramName program) {
  if (casterBatch_.IsEmpty()) return;
  BeginLightPass(light, view, program);
  casterBatch_.Draw(identity_);
}

void RenderQueue::DrawSceneryIn(Sight light, const Mat4& view, ProgramName program) {
  if (sceneries_.empty()) return;
  BeginLightPass(light, view, program);
  const Frustum box(view);
  for (Scenery* scenery : sceneries_) scenery->DrawCasters(light, box, identity_);
}

void RenderQueue::DrawShadows(const Mat4& shadowView) {
  Draw({kBySun, {}, ProgramName::Depth, ProgramName::SkinnedDepth, ProgramName::LeavesDepth}, shadowView);
  DrawCasterBatch(kBySun, shadowView, ProgramName::Depth);
}

void RenderQueue::DrawHeights(const Mat4& skyView) {
  Draw({kBySky, {}, ProgramName::Height, ProgramName::SkinnedHeight, ProgramName::LeavesHeight}, skyView);
  DrawCasterBatch(kBySky, skyView, ProgramName::Height);
}

void RenderQueue::DrawOpaque(const Mat4& view) {
  Draw({kByCamera, Kind::Plain, ProgramName::Solid, ProgramName::Skinned}, view);
  Draw({kByCamera, Kind::Leaves, ProgramName::Leaves}, view);
  Draw({kByCamera, Kind::Painted, ProgramName::Painted, ProgramName::Pictured}, view);
  if (sceneries_.empty()) return;
  // The program keeps its uniforms between uses, and DrawSeeThrough may have left a lower alpha in
  // it.
  UseProgram(ProgramName::Solid, view).Set("uAlpha", 1.f);
  gpu::SetCull(gpu::Cull::Back);
  for (Scenery* scenery : sceneries_) scenery->DrawSeen(identity_);
}

void RenderQueue::DrawFloors(const Mat4& view) {
  Draw({kByCamera, Kind::Lawn, ProgramName::Lawn}, view);
  Draw({kByCamera, Kind::Surface, ProgramName::Surface}, view);
}

void RenderQueue::DrawWater(const Mat4& view) { Draw({kByCamera, Kind::Water, ProgramName::Water}, view); }

// The first pass writes only the depth, so that the second blends only the nearest face: a wall fades as a
// whole, without its inner sides.
void RenderQueue::DrawSeeThrough(const Mat4& view) {
  // Both draws use the same pass and view, so their depths match. Afterwards alpha blending is
  // still on and depth writing off, so later drawing must set its own state.
  const Pass pass{kByCamera, Kind::SeeThrough, ProgramName::Solid, ProgramName::Skinned};
  gpu::SetBlend(gpu::Blend::NoColour);
  gpu::SetDepth(gpu::Depth::TestAndWrite);
  Draw(pass, view);
  gpu::SetBlend(gpu::Blend::Alpha);
  gpu::SetDepth(gpu::Depth::Test);
  Draw(pass, view);
}

void DrawInstances(const DrawView& view, const Mesh& mesh, std::span<const MeshInstance> instances,
                   const SkinnedMeshRenderer* pose) {
  if (instances.empty()) return;
  looseInstances->Upload(instances);
  const gpu::Program& program =
      UseProgram(pose ? ProgramName::Skinned : ProgramName::Solid, view.viewProjection);
  program.Set("uAlpha", 1.f);
  if (pose) SetBones(program, *pose);
  // Sets blending, depth and culling itself, so the call doesn't depend on what the pass before it
  // left behind.
  gpu::SetBlend(gpu::Blend::Off);
  gpu::SetDepth(gpu::Depth::TestAndWrite);
  gpu::SetCull(gpu::Cull::Back);
  MeshBuffers::Of(mesh, Detail::Fine)
      .Draw(Whole(mesh.Data()), mesh.Data().vertices.size(), *looseInstances, 0, instances.size());
}

}  // namespace engine
