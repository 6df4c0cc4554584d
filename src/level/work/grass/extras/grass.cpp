#include "level/work/grass/extras/grass.h"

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

struct Axes {
  Vec3 up, width, height;
};
constexpr Axes kAxes[] = {  // by GrassUp
    {kUp, kRight, kForward}, {kDown, kRight, kForward}, {{-1, 0, 0}, kForward, kUp},
    {kRight, kForward, kUp}, {kForward, kRight, kUp},   {{0, 0, -1}, kRight, kUp}};

}  // namespace

void Grass::Describe(Type<Grass>& type) {
  type.Field("_level", &Grass::_level);
  type.Field("width", &Grass::width);
  type.Field("height", &Grass::height);
  type.Field("grassUp", &Grass::grassUp);
  type.Field("offset", &Grass::offset);
  type.Field("eraser", &Grass::eraser);
  type.Field("_eraserRadius", &Grass::_eraserRadius);
  type.Field("_grassMaterial", &Grass::_grassMaterial);
  type.Field("_grassCount", &Grass::_grassCount);
  type.Field("maskTexture", &Grass::maskTexture);
}
DESCRIBED(Grass);

void Grass::OnStart() {
  Log("grass offset:", offset);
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
    blades_.push_back(
        {_level == Level::矩形 ? root : kZero, axes.width * lean.x + axes.height * lean.y, grows});
  }
}

void Grass::OnFrame() {
  if (!eraser) return;
  const size_t cutBefore = _list_cutIdx.size();
  const Vec3 place = eraser->Position(), across = kOne - glm::abs(_grassUpDirection);
  for (int i = 0; i < std::ssize(blades_); i++) {
    if (!blades_[i].stands || Length((blades_[i].root - place) * across) > _eraserRadius) continue;
    blades_[i].stands = false;
    _list_cutIdx.push_back(i);
  }
  if (_list_cutIdx.size() > cutBefore) BuildMesh();
}

void Grass::BuildMesh() {
  engine::MeshData data;
  const engine::Mat4 toLocal = glm::inverse(Object()->WorldMatrix());
  for (const Blade& blade : blades_) {
    if (!blade.stands) continue;
    const uint32_t first = data.vertices.size();
    const Vec3 side = glm::cross(_grassUpDirection, blade.lean) * kBladeWidth;
    for (const Vec2 point : kOutline) {
      const Vec3 place = blade.root + side * (point.x - 0.5f) + _grassUpDirection * (kBladeHeight * point.y) +
                         blade.lean * (kBladeLean * point.y * point.y);
      const auto colour = engine::Texel::Of(Lerp(kRootColour, kTipColour, point.y));
      data.vertices.push_back(
          {.position = toLocal * glm::vec4(place, 1), .red = colour.r, .green = colour.g, .blue = colour.b});
      data.vertices.back().SetNormal(_grassUpDirection);  // lit like the ground, from either side
    }
    for (const uint32_t corner : kTriangles) data.indices.push_back(first + corner);
    for (size_t i = std::size(kTriangles); i-- > 0;) data.indices.push_back(first + kTriangles[i]);
  }
  auto* renderer = Object()->GetOrAdd<engine::MeshRenderer>();
  renderer->castsShadow = false;
  if (_grassMaterial) renderer->SetMaterial(_grassMaterial);
  renderer->SetMesh(data.vertices.empty() ? nullptr
                                          : std::make_shared<engine::Mesh>("blades", std::move(data)));
}

std::optional<std::vector<Vec3>> Grass::CheckNewCutPos() {
  if (_list_cutIdx.empty()) return std::nullopt;
  std::vector<Vec3> roots;
  for (const int index : std::exchange(_list_cutIdx, {})) roots.push_back(blades_[index].root);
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
