#pragma once

#include "framework/engine_names.h"
#include "level/work/grass/cut_grass_data.h"

class BaseStepClass;
struct OpenParams_CutGrass;

// Marks the side from which a step's grass is worked on.
class GrassInteractionCamera : public Component {
 public:
  float angle = 0;  // 0 faces a wall, 90 looks down

  static void Describe(Type<GrassInteractionCamera>& type);
};

// Drops stacks of cut grass while a garden step is being worked on: the more is cut, the more stacks. They
// pop out where grass was last cut. The step adds this to its own object and calls Begin, after
// SetGrassUpDirection.
class CutGrassHandler_Progress : public Component {
 public:
  Ref<SceneObject> grassFragmentContainerTs;  // the parent of the stacks on the ground

  void Begin(const GrassWork& work);
  int CheckWhetherDropGrassStack();  // returns how many are due, and counts them as dropped
  void DropGrassStack();
  // These two set up the camera and the shader for the side on which the grass grows.
  static void CheckCameraUpDirection(GrassInteractionCamera* camera);
  static void CheckShaderUpDirection(SceneObject* grass);

  void OnFrame() override;
  void OnDestroy() override;

 private:
  Vec3 PushFor(Vec3 place) const;

  GrassWork work_;
  Ref<BaseStepClass> step_;
  std::shared_ptr<Template> grassStackTemplate;
  std::shared_ptr<OpenParams_CutGrass> _op;
  int levelDrop_ = 0;
  int _currDropGrassStackNum = 0;
};
