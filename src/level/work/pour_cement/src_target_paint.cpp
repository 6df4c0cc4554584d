/*
 * Lets one plane show the paint that collects on another object. StartPaint takes over the mesh of
 * objPaint, binds its mask to this plane's material and turns the painted renderer off, so the
 * floor isn't drawn twice while the hidden sheet keeps taking paint. Glitter has its own mask,
 * limited by the paint's. Clearing, layers and colliders are handled for both sheets alike, and a
 * missing one is skipped.
 */
#include "level/work/pour_cement/src_target_paint.h"

#include "engine/assets/describe.h"
#include "engine/painting/paintable.h"
#include "engine/physics/collider.h"

using engine::Paintable;
using engine::Renderer;

void Src_TargetPaint::StartPaint(float bumpNoiseScale) {
  Need<Renderer>()->OwnMaterial()->SetFloat("_BumpNoiseScale", bumpNoiseScale);
  StartPaint();
}

void Src_TargetPaint::StartPaint() {
  Renderer& shown = *Need<Renderer>();
  Renderer& painted = *objPaint->Need<Renderer>();
  shown.SetMesh(painted.GetMesh());
  shown.OwnMaterial()->SetTexture("_MaskTexture", objPaint->Need<Paintable>()->Mask());
  shown.SetEnabled(true);
  painted.SetEnabled(false);
}

void Src_TargetPaint::StartPaint(Color, Color) {
  Need<Renderer>()->OwnMaterial()->SetTexture("_MaskTexture", objPaint->Need<Paintable>()->Mask());
}

void Src_TargetPaint::StartPowder() {
  Paintable& powder = *objPowder->Need<Paintable>();
  // Reads the masks of both sheets, so unlike the loops below this needs objPowder to be set.
  powder.limit = objPaint->Need<Paintable>()->Mask();
  Need<Renderer>()->OwnMaterial()->SetTexture("_GlitterMask", powder.Mask());
}

void Src_TargetPaint::SetPaintTools(Color baseColor, Color emissionColor) {
  engine::Material& shown = *Need<Renderer>()->OwnMaterial();
  shown.SetColour("_CustomColor", baseColor);
  shown.SetColour("_EmissionColor", emissionColor);
}

void Src_TargetPaint::ClearPaintAndPowder() {
  for (SceneObject* sheet : {objPaint, objPowder}) {
    if (sheet) sheet->Need<Paintable>()->Clear();
  }
}

void Src_TargetPaint::SetPrintable(bool isOpen, int group) {
  for (SceneObject* sheet : {objPaint, objPowder}) {
    // A sheet without a mesh collider is passed over here but still moves to the new layer below.
    if (auto* collider = sheet ? sheet->Get<engine::MeshCollider>() : nullptr) collider->SetEnabled(isOpen);
  }
  SetGroup(group);
}

void Src_TargetPaint::SetGroup(int group) {
  for (SceneObject* sheet : {objPaint, objPowder}) {
    if (sheet) sheet->SetLayer(group);
  }
}

void Src_TargetPaint::Describe(Type<Src_TargetPaint>& type) {
  type.Fields<&Src_TargetPaint::objPaint, &Src_TargetPaint::objPowder>();
}
DESCRIBED(Src_TargetPaint);
