#include "level/work/pour_cement/src_target_paint.h"

#include "engine/assets/describe.h"
#include "engine/painting/paintable.h"

using engine::Renderer;

void Src_TargetPaint::StartPaint(float bumpNoiseScale) {
  Need<Renderer>()->OwnMaterial()->SetFloat("_BumpNoiseScale", bumpNoiseScale);
  StartPaint();
}

void Src_TargetPaint::StartPaint() {
  Renderer& shown = *Need<Renderer>();
  Renderer& painted = *objPaint->Need<Renderer>();
  shown.SetMesh(painted.GetMesh());
  shown.OwnMaterial()->SetTexture("_MaskTexture", objPaint->Need<engine::Paintable>()->Mask());
  shown.SetEnabled(true);
  painted.SetEnabled(false);
}

void Src_TargetPaint::Describe(Type<Src_TargetPaint>& type) {
  type.Field("objPaint", &Src_TargetPaint::objPaint);
}
DESCRIBED(Src_TargetPaint);
