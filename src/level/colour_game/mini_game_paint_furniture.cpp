#include "level/colour_game/mini_game_paint_furniture.h"

#include "engine/assets/describe.h"
#include "engine/painting/paint_brush.h"
#include "engine/painting/paintable.h"
#include "framework/tag_layer.h"

namespace {

constexpr Vec3 kBrushAtRest{0, 10, 0};
// As multiples of the furniture's height: how far the brush reaches up and down from its centre, and how far
// its stroke starts above and ends below the furniture's centre.
constexpr float kBrushHeight = 0.1f, kStrokeFrom = 0.6f, kStrokeTo = 0.5f;
constexpr int kBackgroundTexels = 512;

}  // namespace

DESCRIBED(MiniGame_PaintFurniture);

void MiniGame_PaintFurniture::FindFurniture() {
  furniture = Object()->NeedChild(0);
  furnitureMeshRenderer = furniture->Need<engine::MeshRenderer>();
}

void MiniGame_PaintFurniture::OnStart() {
  FindFurniture();
  // Makes the paint mask cover the front. On furniture that is deeper than high it would otherwise cover the
  // top, and the brush would paint everything at once.
  furnitureMeshRenderer->OwnMaterial()->SetKeyword("UPRIGHT", true);
  engine::MakePaintable(furniture);
  furniture->SetLayer(TagLayer::layer_TargetPaint());

  SceneObject* tool = SceneObject::Create("PaintTool", Object());
  tool->SetLocalPosition(kBrushAtRest);
  paintSphere = tool->Add<engine::PaintBrush>();
  paintSphere->layers = 1u << TagLayer::layer_TargetPaint();
  paintSphere->blend = engine::PaintBlend::Replace;
  paintSphere->radius = 1;
  paintSphere->softness = 0;

  const Bounds box = furnitureMeshRenderer->WorldBounds();
  const Vec3 size = box.Size();
  const float width = std::max(size.x, size.z);
  paintSphere->scale = {width, size.y * kBrushHeight, width};
  startPos = box.Centre() + kUp * size.y * kStrokeFrom;
  targetPos = box.Centre() - kUp * size.y * kStrokeTo;
}

void MiniGame_PaintFurniture::PlayPaint(Color color, float paintTime) {
  paintSphere->Object()->SetLocalPosition(kBrushAtRest);
  paintSphere->color = color;
  StopAllRoutines();
  StartRoutine(Stroke(paintTime));
}

Routine MiniGame_PaintFurniture::Stroke(float paintTime) {
  for (float t = 0; t <= paintTime; t += Time::FrameSeconds()) {
    paintSphere->Hit(Lerp(startPos, targetPos, paintTime > 0 ? t / paintTime : 1));
    engine::Material& material = *furnitureMeshRenderer->OwnMaterial();
    material.SetTexture("_EmissionMap", material.GetTexture("_MainTex"));
    co_await NextFrame();
  }
}

void MiniGame_PaintFurniture::UpdateBackground(Color color) {
  const SceneObject* background = Object()->Child(1);
  if (!background) return;
  const auto texture = std::make_shared<engine::Texture>(kBackgroundTexels, kBackgroundTexels, color);
  if (!furniture) FindFurniture();
  const Color emission = furnitureMeshRenderer->SharedMaterial()->GetColour("_Emission");
  for (engine::MeshRenderer* renderer : background->GetAllInChildren<engine::MeshRenderer>()) {
    engine::Material& material = *renderer->OwnMaterial();
    material.SetTexture("_MainTex", texture);
    material.SetTexture("_EmissionMap", texture);
    material.SetColour("_Emission", emission);
  }
}
