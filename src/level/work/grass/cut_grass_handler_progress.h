#pragma once

#include "framework/engine_names.h"
#include "level/work/grass/cut_grass_data.h"

class BaseStepClass;
struct OpenParams_CutGrass;

// Says from which side a step's grass is worked on.
class GrassInteractionCamera : public Component {
 public:
  float angle = 0;  // 0 faces a wall, 90 looks down

  static void Describe(Type<GrassInteractionCamera>& type);
};

// Turns the cutting half of a garden step's progress into stacks of grass, which pop out where was last cut.
// The step adds it to its own object and begins it, after it has said which way its grass grows.
class CutGrassHandler_Progress : public Component {
 public:
  Ref<SceneObject> grassFragmentContainerTs;  // the parent of the stacks on the ground

  void Begin(const GrassWork& work);
  int CheckWhetherDropGrassStack();  // how many are due; they count as dropped
  void DropGrassStack();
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
