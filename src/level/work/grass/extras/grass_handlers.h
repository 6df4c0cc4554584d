// Handlers that no step adds. They only work in scenes and templates that contain them.
#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
struct Screenshot;
}  // namespace engine
class JudgeInteractionUseCell;

// Shows a burst of clippings at each point that the event "AutoCutLeftGrass_SetClearPoint" reports, once the
// progress has reached 5 %.
class CutGrassHandler_AutoCutLeftGrass : public Component {
 public:
  CutGrassHandler_AutoCutLeftGrass* SetCellInfo(int row, int column,
                                                std::shared_ptr<JudgeInteractionUseCell> grid);
  void SetClearPoint(Vec3 point) { _list_v3.push_back(point); }

  static void Describe(Type<CutGrassHandler_AutoCutLeftGrass>& type);
  void OnStart() override;
  void OnDestroy() override;

 private:
  Routine ShowClearPoints();

  std::shared_ptr<JudgeInteractionUseCell> _JudgeInteractionUseCell;
  std::set<std::pair<int, int>> _dic_hasChecked;  // the cells that were open when SetCellInfo was called
  std::vector<Vec3> _list_v3;
};

// Piles up cash on the positions of a container's children, layer by layer. The first child is the template.
class CutGrassHandler_Cash : public Component {
 public:
  CutGrassHandler_Cash* SetCashGenerateContainer(SceneObject* container);
  void GenerateCash(int num) { StartRoutine(Generate(num)); }

  Ref<SceneObject> cashContainerTs;  // the parent of the pieces

  static void Describe(Type<CutGrassHandler_Cash>& type);
  void OnStart() override;

 private:
  Routine Generate(int num);

  Ref<SceneObject> _cashGenerateContainerTs, _cashTemplate;
  std::vector<Vec3> _list_cashPos;
  float _cashHeight = 0.1f;
};

// Pays out a pile of CutGrassHandler_Cash, makes it fly to the player piece by piece, and removes itself.
class SrcOnObj_FlyCashToRole : public Component {
 public:
  SrcOnObj_FlyCashToRole* SetCashContainer(SceneObject* container) {
    cashContainerTs = container;
    return this;
  }
  void OnStart() override { StartRoutine(Collect()); }

 private:
  Routine Collect();

  Ref<SceneObject> cashContainerTs;
};

// Thins the ShellGrass of "BallPlatform" while the frame rate is low.
class CutGrassHandler_Performance : public Component {
 public:
  void OnStart() override { StartRoutine(FitLayers()); }
  void OnFrame() override;

 private:
  Routine FitLayers();

  float smoothedFrame_ = 0;
  float _fps = 60;
};

// When space is pressed, saves the view of "CameraForTexture" as a picture. Pixels with little red become
// transparent.
class CutGrassHandler_ShaderToTexture : public Component {
 public:
  // Saves the picture in the folder of the saved games.
  static void SaveTextureToFile(const engine::Screenshot& texture, const std::string& filename);

  void OnLateFrame() override;

 private:
  static void Capture();
};
