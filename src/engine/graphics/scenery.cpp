#include "engine/graphics/scenery.h"

#include "engine/assets/describe.h"
#include "engine/graphics/casters.h"
#include "engine/graphics/live_list.h"
#include "engine/graphics/look.h"
#include "engine/graphics/mesh_buffers.h"
#include "engine/graphics/renderer.h"

namespace engine {
namespace {

constexpr float kBandWidth = 5;
constexpr int kVerticesWorthACall = 3000;  // fewer out of sight between two in sight are drawn along
constexpr float kLeastCaster = 0.35f;      // the shade of a flower is lost in the blur of the light's maps

struct Member {
  struct Stretch {
    SubMesh indices{};
    int vertices = 0;
  };

  bool Casts() const { return glm::any(glm::greaterThan(bounds.Size(), Vec3(kLeastCaster))); }

  Ref<Renderer> renderer;  // none once it has dropped out
  SharedMesh mesh;
  Mat4 matrix;
  Vec4 tint;
  Bounds bounds;
  uint8_t sight = 0;
  Stretch stretches[2] = {};  // by Detail
};

Member::Stretch Append(MeshData& all, const MeshData& data, const Mat4& matrix, Vec3 linearTint) {
  const Member::Stretch stretch{{uint32_t(all.indices.size()), uint32_t(data.indices.size())},
                                int(data.vertices.size())};
  const uint32_t firstVertex = all.vertices.size();
  for (const uint32_t index : data.indices) all.indices.push_back(firstVertex + index);

  const glm::mat3 forNormals = glm::transpose(glm::inverse(glm::mat3(matrix)));
  const Vec3 tint = glm::pow(linearTint, Vec3(1 / 2.2f));
  for (Vertex vertex : data.vertices) {
    vertex.position = matrix * Vec4(vertex.position, 1);
    vertex.SetNormal(glm::normalize(forNormals * vertex.Normal()));
    const glm::u8vec3 colour(glm::min(Vec3(vertex.red, vertex.green, vertex.blue) * tint + 0.5f, 255.f));
    vertex.red = colour.r;
    vertex.green = colour.g;
    vertex.blue = colour.b;
    all.vertices.push_back(vertex);
  }
  return stretch;
}

}  // namespace

struct Scenery::Merged {
  std::vector<Member> members;  // up one band along z and down the next: those in sight lie side by side
  std::optional<MeshBuffers> buffers[2];
  int context = gpu::Context();
};

Scenery::Scenery() = default;
Scenery::~Scenery() = default;

void Scenery::Refresh() {
  if (!merged_) return;
  for (const Member& member : merged_->members) {
    if (member.renderer) member.renderer->isMerged_ = false;
  }
  merged_.reset();
}

bool Scenery::CanMerge(const Renderer& renderer) const {
  const Material& material = *renderer.SharedMaterial();
  return renderer.IsLive() && renderer.GetMesh() && renderer.castsShadow && renderer.MaterialCount() == 1 &&
         material.shader == Shader::Solid && !material.Mask() &&
         renderer.Object()->Layer() == Object()->Layer();
}

void Scenery::Merge() {
  merged_ = std::make_unique<Merged>();
  std::vector<Member>& members = merged_->members;
  for (MeshRenderer* renderer : Object()->GetAllInChildren<MeshRenderer>()) {
    const Mat4& matrix = renderer->Object()->WorldMatrix();
    const Vec4 tint = renderer->LinearTint();
    if (renderer->isMerged_ || !CanMerge(*renderer) || tint.w > 0 || glm::determinant(matrix) <= 0) continue;
    renderer->isMerged_ = true;
    members.push_back({renderer, renderer->GetMesh(), matrix, tint, renderer->WorldBounds()});
  }
  std::ranges::sort(members, {}, [](const Member& member) {
    const Vec3 centre = member.bounds.Centre();
    const int band = FloorToInt(centre.x / kBandWidth);
    return std::pair(band, band % 2 ? -centre.z : centre.z);
  });

  for (const Detail detail : {Detail::Fine, Detail::Coarse}) {
    MeshData all;
    for (Member& member : members) {
      if (detail == Detail::Coarse && !member.Casts()) continue;
      member.stretches[int(detail)] = Append(all, DataOf(*member.mesh, detail), member.matrix, member.tint);
    }
    merged_->buffers[int(detail)].emplace(all);
  }
}

void Scenery::Update() {
  if (merged_ && merged_->context != gpu::Context()) Refresh();
  if (!merged_) Merge();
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
    for (const int detail : {0, 1}) merged_->buffers[detail]->Collapse(member.stretches[detail].indices);
  }
}

void Scenery::Cull(const Frustum& frustum) {
  for (Member& member : merged_->members) {
    member.sight = frustum.SightOf(member.bounds);
    if (member.stretches[int(Detail::Coarse)].vertices == 0) member.sight &= kByCamera;
  }
}

void Scenery::List(Sight sight, Casters& casters) const {
  for (const Member& member : merged_->members) {
    if (member.mesh && member.sight & sight) casters.Add(member.mesh.get(), 0, member.matrix);
  }
}

void Scenery::Draw(Sight sight, const gpu::Buffer& identity) {
  const Detail detail = sight == kByCamera ? Detail::Fine : Detail::Coarse;
  Member::Stretch run;
  const auto drawRun = [&] {
    merged_->buffers[int(detail)]->Draw(run.indices, run.vertices, identity, 0, 1);
    run = {};
  };
  int passedOver = 0;
  for (const Member& member : merged_->members) {
    if (!member.mesh) continue;
    const Member::Stretch& stretch = member.stretches[int(detail)];
    if (!(member.sight & sight)) {
      passedOver += stretch.vertices;
      continue;
    }
    if (passedOver > kVerticesWorthACall) drawRun();
    if (run.indices.count == 0) {
      run.indices.first = stretch.indices.first;
      passedOver = 0;
    }
    run.indices.count = stretch.indices.first + stretch.indices.count - run.indices.first;
    run.vertices += std::exchange(passedOver, 0) + stretch.vertices;
  }
  drawRun();
}

void Scenery::OnEnable() { LiveList<Scenery>::Add(this); }

void Scenery::OnDisable() {
  LiveList<Scenery>::Remove(this);
  Refresh();
}
DESCRIBED(Scenery);

}  // namespace engine
