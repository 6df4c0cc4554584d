#pragma once

#include "framework/engine_names.h"

// Added to the plane that shows a cement floor. Cement that is poured on `objPaint` appears on this plane.
class Src_TargetPaint : public Component {
 public:
  Ref<SceneObject> objPaint;
  Ref<SceneObject> objPowder;  // a layer of glitter; may be null

  void StartPaint(float bumpNoiseScale);
  void StartPaint();
  void StartPaint(Color baseColor, Color emissionColor);  // only sets the mask; ignores the colours
  void StartPowder();                                     // glitter only sticks where there is paint
  void SetPaintTools(Color baseColor, Color emissionColor);
  void ClearPaintAndPowder();

  // `group` is the objects' new layer. A brush only paints objects in the layers it is set to.
  void OpenPrintable(int group) { SetPrintable(true, group); }
  void ClosePrintable(int group) { SetPrintable(false, group); }
  void SetGroup(int group);

  static void Describe(Type<Src_TargetPaint>& type);

 private:
  void SetPrintable(bool isOpen, int group);
};
