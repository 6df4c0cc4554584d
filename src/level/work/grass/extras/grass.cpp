/*
 * Sows a field of single blades at random places on a plane and cuts those that come near the
 * eraser. OnStart picks the plane's axes from grassUp and sows; OnFrame then tests the standing
 * blades and notes the index of each one it cuts. CheckNewCutPos turns those indices into
 * positions and forgets them. CutGrassHandler_CS loads such a field from a prefab and fits it to a
 * platform in the scene.
 */
#include "level/work/grass/extras/grass.h"

#include "engine/assets/describe.h"
#include "engine/graphics/blades.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/texture.h"
#include "engine/scene/scenes.h"
#include "framework/tessel/res.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"

namespace {

constexpr char kField[] = "Assets/Game/Prefab/CutGrass/ComputeShader/Grass.prefab";

// The width and height axes span the plane on which the roots lie; `up` is perpendicular to both.
struct Axes {
  Vec3 up, width, height;
};
// The order must follow the enum, because its value is used as the index without a check.
constexpr Axes kAxes[] = {  // indexed by GrassUp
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
  const Axes& axes = kAxes[static_cast<int>(grassUp)];
  _grassUpDirection = axes.up;
  blades_ = Add<engine::Blades>();
  blades_->up = axes.up;
  blades_->downwind = axes.width;
  blades_->material = _grassMaterial;
  Sow();
}

void Grass::Sow() {
  const Axes& axes = kAxes[static_cast<int>(grassUp)];
  std::vector<engine::Blades::Blade> blades;
  for (int i = 0; i < _grassCount; i++) {
    const Vec2 share{Random::Value(), Random::Value()}, lean = Normalise(Random::InsideCircle());
    // Shares run from 0 to 1 and are centred here, so offset is the middle: with a width of 10, a
    // share of 0.25 lies 2.5 units to one side.
    const Vec3 root =
        offset + axes.width * ((share.x - 0.5f) * width) + axes.height * ((share.y - 0.5f) * height);
    const bool grows =
        !maskTexture ||
        maskTexture->Pixel(ToInt(share.x * maskTexture->Width()), ToInt(share.y * maskTexture->Height())).a >
            0.5f;
    // Blades on bare ground are added too, but not standing, so the field always has _grassCount
    // entries. OnFrame skips them.
    blades.push_back({_level == Level::矩形 ? root : kZero, grows ? 1.f : 0.f,
                      axes.width * lean.x + axes.height * lean.y});
  }
  blades_->Grow(std::move(blades));
}

void Grass::OnFrame() {
  if (!eraser) return;
  // Blanks out the axis along which the grass grows: up (0, 1, 0) gives (1, 0, 1). The absolute
  // value makes this work for negative directions too.
  const Vec3 place = eraser->Position(), across = kOne - glm::abs(_grassUpDirection);
  const std::vector<engine::Blades::Blade>& blades = blades_->All();
  for (size_t i = 0; i < blades.size(); i++) {
    const Vec3 fromEraser = (blades[i].root - place) * across;
    // Compares squared lengths, which saves a square root per blade.
    if (blades[i].stands == 0 || glm::dot(fromEraser, fromEraser) > _eraserRadius * _eraserRadius) continue;
    blades_->Cut(i);
    _list_cutIdx.push_back(ToInt(i));
  }
}

std::optional<std::vector<Vec3>> Grass::CheckNewCutPos() {
  if (_list_cutIdx.empty()) return std::nullopt;
  std::vector<Vec3> roots;
  for (const int index : std::exchange(_list_cutIdx, {})) roots.push_back(blades_->All()[index].root);
  return roots;
}

void CutGrassHandler_CS::OnStart() {
  const Ref<SceneObject> platform = engine::FindInScene("BallPlatform");
  const Vec3 size = platform->Need<engine::Renderer>()->WorldBounds().Size();
  // The prefab may arrive after this component is gone, hence the check of `self`. Position and
  // size are captured by value, so the platform isn't needed by then.
  Res::loadAddressableRes(kField, [self = Ref(this), middle = platform->Position(), size] {
    if (!self) return;
    const Ref<Grass> field = self->_com_grass = Res::createObj(kField, self->Object())->Need<Grass>();
    // These values must be set before the field's OnStart, which sows with them. Taking x and z as
    // width and height suits a field that grows up or down.
    field->offset = middle;
    field->width = size.x;
    field->height = size.z;
    field->eraser = PlayManager::instance->player->Object();
  });
}
DESCRIBED(CutGrassHandler_CS);
