#include "level/work/grass/extras/grass.h"

#include <glm/gtc/constants.hpp>

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/texture.h"
#include "engine/scene/scenes.h"
#include "framework/tessel/res.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"

namespace {

constexpr char kField[] = "Assets/Game/Prefab/CutGrass/ComputeShader/Grass.prefab";
constexpr float kBladeWidth = 0.09f, kBladeHeight = 0.42f, kBladeLean = 0.18f;
constexpr Color kRootColour = Color::Hex(0x4F9A45), kTipColour = Color::Hex(0xB4E06E);

// A blade tapers in three bands from its base to its tip.
constexpr Vec2 kOutline[] = {
    {0, 0},   {1, 0}, {1 / 6.f, 1 / 3.f}, {5 / 6.f, 1 / 3.f}, {1 / 3.f, 2 / 3.f}, {2 / 3.f, 2 / 3.f},
    {0.5f, 1}};
constexpr uint32_t kTriangles[] = {0, 2, 3, 0, 3, 1, 2, 4, 5, 2, 5, 3, 4, 6, 5};

// The wind is a wave in a few steps. Each has a bone for each band, and one more bone holds all the roots.
constexpr int kGusts = 10, kBands = 3, kBones = 1 + kGusts * kBands;
static_assert(kBones <= engine::kMaxBones);
constexpr float kSway = 0.09f;      // of a tip
constexpr float kWindSpeed = 1.7f;  // radians a second, as on the lawns
constexpr Vec3 kWavesAUnit{0.3f, 0.2f, 0.2f};

int BoneOf(int gust, int band) { return band == 0 ? 0 : gust * kBands + band; }

engine::SharedMesh Skinned(engine::MeshData data, float reach) {
  data.subMeshes = {{0, static_cast<uint32_t>(data.indices.size())}};
  return std::make_shared<engine::Mesh>(
      engine::Mesh::Plan{.name = "blades",
                         .bounds = engine::Bounds::Around(kZero, Vec3(2 * reach)),
                         .bones = std::vector<engine::MeshBone>(kBones, {"wind", reach}),
                         .bake = [data = std::move(data)](engine::Detail) { return data; }});
}

struct Axes {
  Vec3 up, width, height;
};
constexpr Axes kAxes[] = {  // by GrassUp
    {kUp, kRight, kForward}, {kDown, kRight, kForward}, {{-1, 0, 0}, kForward, kUp},
    {kRight, kForward, kUp}, {kForward, kRight, kUp},   {{0, 0, -1}, kRight, kUp}};

}  // namespace

void Grass::Describe(Type<Grass>& type) {
  type.Fields<&Grass::_level, &Grass::width, &Grass::height, &Grass::grassUp, &Grass::offset, &Grass::eraser,
              &Grass::_eraserRadius, &Grass::_grassMaterial, &Grass::_grassCount, &Grass::maskTexture>();
}
DESCRIBED(Grass);

void Grass::OnStart() {
  Log("grass offset:", offset);
  for (int i = 0; i < kBones; i++) bones_.push_back(SceneObject::Create("wind", Object()));
  auto* renderer = Add<engine::SkinnedMeshRenderer>();
  renderer->SetBones(bones_);
  renderer->castsShadow = false;
  if (_grassMaterial) renderer->SetMaterial(_grassMaterial);
  Sow();
  BuildMesh();
}

void Grass::Sow() {
  const Axes& axes = kAxes[static_cast<int>(grassUp)];
  _grassUpDirection = axes.up;
  for (int i = 0; i < _grassCount; i++) {
    const Vec2 share{Random::Value(), Random::Value()}, lean = Normalise(Random::InsideCircle());
    const Vec3 root =
        offset + axes.width * ((share.x - 0.5f) * width) + axes.height * ((share.y - 0.5f) * height);
    const bool grows =
        !maskTexture ||
        maskTexture->Pixel(ToInt(share.x * maskTexture->Width()), ToInt(share.y * maskTexture->Height())).a >
            0.5f;
    _posList.push_back(_level == Level::矩形 ? root : kZero);
    _dirBuffer.push_back(axes.width * lean.x + axes.height * lean.y);
    _discardInts.push_back(grows);
  }
}

void Grass::OnFrame() {
  if (eraser) Erase();
  Sway();
}

void Grass::Erase() {
  const size_t cutBefore = _list_cutIdx.size();
  const Vec3 place = eraser->Position(), across = kOne - glm::abs(_grassUpDirection);
  for (int i = 0; i < std::ssize(_posList); i++) {
    if (!_discardInts[i] || Length((_posList[i] - place) * across) > _eraserRadius) continue;
    _discardInts[i] = 0;
    _list_cutIdx.push_back(i);
  }
  if (_list_cutIdx.size() > cutBefore) BuildMesh();
}

void Grass::Sway() {
  const Vec3 origin = Object()->Position(), downwind = kAxes[static_cast<int>(grassUp)].width;
  for (int gust = 0; gust < kGusts; gust++) {
    const float bend = kSway * std::sin(Time::Game() * kWindSpeed - glm::two_pi<float>() * gust / kGusts);
    for (int band = 1; band <= kBands; band++)
      bones_[BoneOf(gust, band)]->SetPosition(origin + downwind * (bend * band * band / (kBands * kBands)));
  }
}

void Grass::BuildMesh() {
  engine::MeshData data;
  const engine::Mat4 toLocal = glm::inverse(Object()->WorldMatrix());
  float reach = 0;
  for (size_t blade = 0; blade < _posList.size(); blade++) {
    if (!_discardInts[blade]) continue;
    const uint32_t first = data.vertices.size();
    const Vec3 root = _posList[blade], lean = _dirBuffer[blade];
    const Vec3 side = glm::cross(_grassUpDirection, lean) * kBladeWidth;
    const int gust = FloorToInt(glm::fract(glm::dot(root, kWavesAUnit)) * kGusts) % kGusts;
    for (const Vec2 point : kOutline) {
      const Vec3 place = root + side * (point.x - 0.5f) + _grassUpDirection * (kBladeHeight * point.y) +
                         lean * (kBladeLean * point.y * point.y);
      const auto colour = engine::Texel::Of(Lerp(kRootColour, kTipColour, point.y));
      engine::Vertex& vertex = data.vertices.emplace_back(engine::Vertex{
          .position = toLocal * glm::vec4(place, 1), .red = colour.r, .green = colour.g, .blue = colour.b});
      vertex.bone = BoneOf(gust, std::lround(point.y * kBands));
      vertex.SetNormal(_grassUpDirection);  // lit like the ground, from either side
      reach = std::max(reach, Length(vertex.position));
    }
    for (const uint32_t corner : kTriangles) data.indices.push_back(first + corner);
    for (size_t i = std::size(kTriangles); i-- > 0;) data.indices.push_back(first + kTriangles[i]);
  }
  Need<engine::Renderer>()->SetMesh(data.vertices.empty() ? nullptr : Skinned(std::move(data), reach));
}

std::optional<std::vector<Vec3>> Grass::CheckNewCutPos() {
  if (_list_cutIdx.empty()) return std::nullopt;
  std::vector<Vec3> roots;
  for (const int index : std::exchange(_list_cutIdx, {})) roots.push_back(_posList[index]);
  return roots;
}

void CutGrassHandler_CS::OnStart() {
  const Ref<SceneObject> platform = engine::FindInScene("BallPlatform");
  const Vec3 size = platform->Need<engine::Renderer>()->WorldBounds().Size();
  Res::loadAddressableRes(kField, [self = Ref(this), middle = platform->Position(), size] {
    if (!self) return;
    const Ref<Grass> field = self->_com_grass = Res::createObj(kField, self->Object())->Need<Grass>();
    field->offset = middle;
    field->width = size.x;
    field->height = size.z;
    field->eraser = PlayManager::instance->player->Object();
  });
}
DESCRIBED(CutGrassHandler_CS);
