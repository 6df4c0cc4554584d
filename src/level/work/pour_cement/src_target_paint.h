#pragma once

#include "framework/engine_names.h"

// On the plane that shows a cement floor. What is poured on `objPaint` appears on it.
class Src_TargetPaint : public Component {
 public:
  Ref<SceneObject> objPaint;

  void StartPaint(float bumpNoiseScale);
  void StartPaint();

  static void Describe(Type<Src_TargetPaint>& type);
};
