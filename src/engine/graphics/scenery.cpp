/*
 * Merges the qualifying meshes below an object into two vertex buffers, a fine one for the camera
 * and a coarse one for shadows, and draws ranges of them. UpdateAll comes first in a frame: it
 * merges where needed, drops members that have changed and publishes the boxes where shadows are
 * out of date. Cull then marks the fine pieces that DrawSeen draws, while DrawCasters picks coarse
 * pieces by itself. A renderer's isMerged_ flag says who draws it, so it has to be cleared
 * whenever its member is given up.
 */
#include "engine/graphics/scenery.h"

#include "engine/assets/describe.h"
#include "engine/graphics/look.h"
#include "engine/graphics/mesh_buffers.h"
#include "engine/graphics/renderer.h"
#include "engine/parallel_for.h"
#include "engine/scene/active_list.h"

namespace engine {
namespace {

// Size of the grid cells along which large meshes are cut into pieces.
constexpr float kBandWidth = 2.5f, kRowDepth = 1.5f;
constexpr float kLargestWhole = 2;
constexpr float kLongestPart = 5;          // longer parts cross many bands, so they share a band of their own
constexpr int kVerticesWorthACall = 1500;  // drawing this many hidden vertices costs as much as a draw call
constexpr float kMinCaster = 0.35f;  // smaller things, like flowers, cast no shadow: blurring would hide it
constexpr float kMinCastingPart = 0.14f;
constexpr size_t kVerticesSentAtOnce = 8192;

// Merge, Update and Dissolve note boxes in `coming`. UpdateAll moves them to `told`, which stays
// readable until the next update. A change noted between updates, as by OnDisable, is therefore
// told at the next one.
struct Changed {
  std::vector<Bounds> coming, told;
};
PerRun<Changed> changed;

// True if the box is longer than `size` along at least one axis.
bool IsLarger(const Bounds& box, float size) { return glm::any(glm::greaterThan(box.Size(), Vec3(size))); }

struct Member {
  Ref<Renderer> renderer;  // null once it has moved or changed, and is no longer merged
  SharedMesh mesh;         // null once the renderer is no longer merged
  Mat4 matrix;
  Vec4 tint;
  Bounds bounds;
};

// Consecutive parts of a member's mesh that are in the same cell of the grid.
struct Piece {
  // An index into Merged::members. It stays valid because dropped members are only emptied, not
  // erased.
  size_t member;
  std::pair<int, int> cell;  // band and row; also the sort key, see CellOf
  Bounds bounds;
  SubMesh vertices, indices;                 // in the member's mesh
  uint32_t firstVertex = 0, firstIndex = 0;  // in the merged mesh
  bool isSeen = false;
};

// Returns the band and the row of a box. Rows ascend in one band and descend in the next, so that
// neighbouring pieces are also neighbours when sorted.
std::pair<int, int> CellOf(const Bounds& box) {
  const int band = FloorToInt(box.Centre().x / kBandWidth), row = FloorToInt(box.Centre().z / kRowDepth);
  // The highest band sorts these after all others.
  if (IsLarger(box, kLongestPart)) return {INT32_MAX, row};
  // A centre at x = 3, z = 4 is in band 1, row 2, and gives {1, -2}. Band 0 ends with its highest
  // row, and band 1 begins with its highest.
  return {band, band % 2 ? -row : row};
}

void BakeMeshes(std::span<const Member> members) {
  std::vector<const Mesh*> meshes;
  for (const Member& member : members) {
    // Leaves out combined bodies: they read the meshes of their pieces, which another thread may be baking.
    if (!member.mesh->IsBaked() && member.mesh->Bones().empty()) meshes.push_back(member.mesh.get());
  }
  // Members often share a mesh. Removing duplicates keeps two threads from baking the same one.
  std::ranges::sort(meshes);
  meshes.erase(std::ranges::unique(meshes).begin(), meshes.end());
  ParallelFor(meshes.size(), [&](size_t i) {
    meshes[i]->Data();
    meshes[i]->Coarse();
  });
}

// Turns one member into pieces. A part stores only where its vertices and indices end, so it
// begins where the part before it ended. Neighbouring parts in the same cell extend one piece.
void CutUp(std::span<const Member> members, size_t index, Detail detail, std::vector<Piece>& pieces) {
  const Member& member = members[index];
  const MeshData& data = member.mesh->Data(detail);
  if (data.parts.empty()) {
    pieces.push_back({index,
                      CellOf(member.bounds),
                      member.bounds,
                      {0, uint32_t(data.vertices.size())},
                      {0, uint32_t(data.indices.size())}});
    return;
  }
  // All parts of a small member get the member's own cell, so they aren't scattered over several
  // pieces.
  const bool staysWhole = !IsLarger(member.bounds, kLargestWhole);
  MeshPart last;
  bool followsPiece = false;
  for (const MeshPart& part : data.parts) {
    // This must come before the size check, so that a skipped part still sets the start of the
    // next one.
    const MeshPart before = std::exchange(last, part);
    const Bounds bounds = part.bounds.Transformed(member.matrix);
    if (detail == Detail::Coarse && !IsLarger(bounds, kMinCastingPart)) {
      // The next part has to start a new piece, or its range would include the skipped part. With
      // vertex ends 24, 48 and 60 and the middle part skipped, the pieces hold vertices 0 to 23
      // and 48 to 59.
      followsPiece = false;
      continue;
    }
    const std::pair cell = CellOf(staysWhole ? member.bounds : bounds);
    if (!followsPiece || pieces.back().cell != cell)
      pieces.push_back({index, cell, bounds, {before.vertexEnd, 0}, {before.indexEnd, 0}});
    followsPiece = true;
    Piece& piece = pieces.back();
    piece.bounds.Include(bounds);
    piece.vertices.count = part.vertexEnd - piece.vertices.first;
    piece.indices.count = part.indexEnd - piece.indices.first;
  }
}

// A rotation times its transpose is the identity, so whatever remains is scaling or shear.
bool OnlyTurns(const glm::mat3& turn) {
  const glm::mat3 off = glm::transpose(turn) * turn - glm::mat3(1);
  return Length(off[0]) + Length(off[1]) + Length(off[2]) < 1e-3f;
}

void AppendVertices(std::vector<Vertex>& to, const Piece& piece, const Member& member, Detail detail) {
  const auto from =
      std::span(member.mesh->Data(detail).vertices).subspan(piece.vertices.first, piece.vertices.count);
  const std::span added(to.insert(to.end(), from.begin(), from.end()), to.end());
  for (Vertex& vertex : added) vertex.position = member.matrix * Vec4(vertex.position, 1);
  // Shadow depths need only positions; normals and colours are left as they are.
  if (detail == Detail::Coarse) return;

  if (const glm::mat3 turn(member.matrix); turn != glm::mat3(1)) {
    const glm::mat3 forNormals = glm::transpose(glm::inverse(turn));
    // With an even scale, the inverse transpose is the rotation divided by that scale. Multiplying
    // by the scale restores unit length, so these normals need no normalising. Uneven scales take
    // the other branch.
    if (const float scale = Length(turn[0]); OnlyTurns(turn / scale)) {
      for (Vertex& vertex : added) vertex.SetUnitNormal(forNormals * (vertex.Normal() * scale));
    } else {
      for (Vertex& vertex : added) vertex.SetNormal(forNormals * vertex.Normal());
    }
  }
  if (Vec3(member.tint) == kOne) return;
  // The tint is linear but is multiplied into gamma-encoded bytes, so it is encoded first. A tint
  // of 0.5 becomes about 0.73 and turns 200 into 146. Tints above 1 are held at 255.
  const Vec3 tint = glm::pow(Vec3(member.tint), Vec3(1 / 2.2f));
  for (Vertex& vertex : added) {
    const glm::u8vec3 colour(glm::min(Vec3(vertex.red, vertex.green, vertex.blue) * tint + 0.5f, 255.f));
    vertex.red = colour.r;
    vertex.green = colour.g;
    vertex.blue = colour.b;
  }
}

void AppendIndices(std::vector<uint32_t>& to, const Piece& piece, const Member& member, Detail detail) {
  const auto from =
      std::span(member.mesh->Data(detail).indices).subspan(piece.indices.first, piece.indices.count);
  const std::span added(to.insert(to.end(), from.begin(), from.end()), to.end());
  // Moves indices from the member's mesh to the merged one. If the piece's vertices began at 48
  // and now begin at 10, index 50 becomes 12; the unsigned difference wraps around, and the
  // addition wraps it back.
  for (uint32_t& index : added) index += piece.firstVertex - piece.vertices.first;
}

// All members in one level of detail, on the GPU.
struct Layer {
  Layer(std::span<const Member> members, Detail detail) {
    for (size_t index = 0; index < members.size(); index++) {
      if (detail == Detail::Fine || IsLarger(members[index].bounds, kMinCaster))
        CutUp(members, index, detail, pieces);
    }
    // Later members first: they decorate earlier ones, and hide parts of them.
    std::ranges::sort(pieces, {}, [](const Piece& piece) {
      return std::tuple(piece.cell, -std::ptrdiff_t(piece.member), piece.indices.first);
    });
    // Places are handed out after sorting, so pieces that are neighbours in the list are also
    // neighbours in the buffers. DrawSeen relies on this to join them.
    uint32_t vertexCount = 0, indexCount = 0;
    for (Piece& piece : pieces) {
      piece.firstVertex = vertexCount;
      piece.firstIndex = indexCount;
      vertexCount += piece.vertices.count;
      indexCount += piece.indices.count;
    }

    // The coarse layer needs no indices: DrawCasters uploads those of the pieces that it draws.
    const bool keepsIndices = detail == Detail::Fine;
    buffers.emplace(vertexCount, keepsIndices ? indexCount : 0);
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    for (const Piece& piece : pieces) {
      AppendVertices(vertices, piece, members[piece.member], detail);
      if (keepsIndices) AppendIndices(indices, piece, members[piece.member], detail);
      if (vertices.size() < kVerticesSentAtOnce && &piece != &pieces.back()) continue;
      // The waiting vertices end where this piece ends, so their start is found by counting back.
      // With firstVertex 9000, a count of 500 and 9000 vertices waiting, they go to 500.
      buffers->Fill(piece.firstVertex + piece.vertices.count - vertices.size(), vertices);
      if (keepsIndices) buffers->Fill(piece.firstIndex + piece.indices.count - indices.size(), indices);
      vertices.clear();
      indices.clear();
    }
  }

  std::vector<Piece> pieces;
  std::optional<MeshBuffers> buffers;
};

PerRun<std::vector<uint32_t>> pickedIndices;

}  // namespace

struct Scenery::Merged {
  explicit Merged(std::vector<Member> all) : members(std::move(all)) {}

  std::vector<Member> members;
  // Both layers read `members` while being built, so they must be declared after it.
  Layer fine{members, Detail::Fine}, coarse{members, Detail::Coarse};
  int context = gpu::Context();
  bool isStale = false;
};

Scenery::Scenery() = default;
Scenery::~Scenery() = default;

void Scenery::Refresh() {
  if (merged_) merged_->isStale = true;
}

void Scenery::Dissolve() {
  if (!merged_) return;
  for (const Member& member : merged_->members) {
    if (member.renderer) member.renderer->isMerged_ = false;
    // Members without a mesh were already noted when they dropped out.
    if (member.mesh) changed->coming.push_back(member.bounds);
  }
  merged_.reset();
}

// Checked when merging and again at each update, so a member that stops qualifying drops out.
// Renderers without shadows are refused because DrawCasters draws from the same members as the
// camera.
bool Scenery::CanMerge(const Renderer& renderer) const {
  const Material& material = *renderer.SharedMaterial();
  return renderer.IsActive() && renderer.GetMesh() && renderer.castsShadow && renderer.MaterialCount() == 1 &&
         material.shader == Shader::Solid && !material.Mask() &&
         renderer.Object()->Layer() == Object()->Layer();
}

// Merges all meshes that qualify. Notes where some were added or removed, because shadows only have to be
// redrawn there.
void Scenery::Merge() {
  std::vector<Member> members, before;
  if (merged_) {
    before = std::move(merged_->members);
    merged_.reset();
  }
  // The flags must be cleared before the search below, which passes over merged renderers. Those
  // still flagged then belong to another Scenery.
  for (const Member& member : before) {
    if (member.renderer) member.renderer->isMerged_ = false;
  }
  for (MeshRenderer* renderer : Object()->GetAllInChildren<MeshRenderer>()) {
    const Mat4& matrix = renderer->Object()->WorldMatrix();
    const Vec4 tint = renderer->LinearTint();
    // Glowing meshes stay out, and so do mirrored ones, whose triangles would turn their backs
    // once the matrix is baked into the vertices.
    if (renderer->isMerged_ || !CanMerge(*renderer) || tint.w > 0 || glm::determinant(matrix) <= 0) continue;
    renderer->isMerged_ = true;
    members.push_back({renderer, renderer->GetMesh(), matrix, tint, renderer->WorldBounds()});
    // The same mesh at the same place casts the same shadow, even in a new tint, so nothing is
    // noted. Clearing the old mesh makes each old member match only once; those that keep theirs
    // are gone.
    const auto same = std::ranges::find_if(
        before, [&](const Member& old) { return old.mesh == renderer->GetMesh() && old.matrix == matrix; });
    if (same == before.end())
      changed->coming.push_back(members.back().bounds);
    else
      same->mesh = nullptr;
  }
  for (const Member& gone : before) {
    if (gone.mesh) changed->coming.push_back(gone.bounds);
  }
  BakeMeshes(members);
  merged_ = std::make_unique<Merged>(std::move(members));
}

void Scenery::UpdateAll() {
  for (Scenery* scenery : ActiveList<Scenery>::All()) scenery->Update();
  changed->told.assign(changed->coming.begin(), changed->coming.end());
  changed->coming.clear();
}

std::span<const Bounds> Scenery::Changes() { return changed->told; }

void Scenery::Update() {
  // Buffers belong to the context they were made in. Dissolving leaves merged_ empty, so the next
  // line merges again.
  if (merged_ && merged_->context != gpu::Context()) Dissolve();
  if (!merged_ || merged_->isStale) Merge();
  for (Member& member : merged_->members) {
    if (!member.mesh) continue;
    Renderer* renderer = member.renderer;
    if (renderer && CanMerge(*renderer) && renderer->GetMesh() == member.mesh &&
        renderer->Object()->WorldMatrix() == member.matrix && renderer->LinearTint() == member.tint) {
      continue;
    }
    if (renderer) renderer->isMerged_ = false;
    member.renderer = nullptr;
    member.mesh = nullptr;
    changed->coming.push_back(member.bounds);
    // Only the fine layer needs this: a run in DrawSeen may span these indices, whereas
    // DrawCasters leaves out members without a mesh.
    for (const Piece& piece : merged_->fine.pieces) {
      if (&merged_->members[piece.member] == &member)
        merged_->fine.buffers->Collapse({piece.firstIndex, piece.indices.count});
    }
  }
}

// Needs merged_, so an update must have come before the first call.
void Scenery::Cull(const Frustum& frustum) {
  for (Piece& piece : merged_->fine.pieces) piece.isSeen = frustum.Touches(piece.bounds);
}

// Joins visible pieces into runs, drawing across small hidden gaps to save calls. With 600
// visible, 1000 hidden and 400 visible vertices there is one call for 2000; with 1600 hidden there
// are two, for 600 and 400.
void Scenery::DrawSeen(const gpu::Buffer& identity) {
  SubMesh run;
  int inRun = 0, passedOver = 0;  // vertices of the run, and of the hidden pieces after it
  const auto drawRun = [&] {
    merged_->fine.buffers->Draw(run, inRun, identity);
    run = {};
    inRun = 0;
  };
  for (const Piece& piece : merged_->fine.pieces) {
    if (!merged_->members[piece.member].mesh) continue;
    if (!piece.isSeen) {
      passedOver += piece.vertices.count;
      continue;
    }
    if (passedOver > kVerticesWorthACall) drawRun();
    if (run.count == 0) {
      run.first = piece.firstIndex;
      // Hidden pieces before the start of a run are not drawn, so they don't count.
      passedOver = 0;
    }
    run.count = piece.firstIndex + piece.indices.count - run.first;
    inRun += passedOver + piece.vertices.count;
    passedOver = 0;
  }
  drawRun();
}

// Ignores isSeen, because things outside the camera's view can still cast shadows into it. The
// index buffer is refilled at each call, so the draw must follow before the next light's pieces
// replace it.
void Scenery::DrawCasters(Sight light, const Frustum& box, const gpu::Buffer& identity) {
  std::vector<uint32_t>& indices = *pickedIndices;
  indices.clear();
  int vertices = 0;
  for (const Piece& piece : merged_->coarse.pieces) {
    const Member& member = merged_->members[piece.member];
    if (!member.mesh || !(LightsReaching(piece.bounds) & light) || !box.Touches(piece.bounds)) continue;
    AppendIndices(indices, piece, member, Detail::Coarse);
    vertices += piece.vertices.count;
  }
  if (indices.empty()) return;
  merged_->coarse.buffers->ReplaceIndices(indices);
  merged_->coarse.buffers->Draw({0, uint32_t(indices.size())}, vertices, identity);
}

// Merging waits for the next update.
void Scenery::OnEnable() { ActiveList<Scenery>::Add(this); }

void Scenery::OnDisable() {
  ActiveList<Scenery>::Remove(this);
  Dissolve();
}
DESCRIBED(Scenery);

}  // namespace engine
