#pragma once

#include <memory>
#include <vector>

#include "framework/vela/singleton.h"

namespace engine {
class Canvas;
}
class Src_PlayerControl;
class View_VideoUI;

// For the build that records promotional footage: each upgrade is one of a few fixed stages, with its own
// tool and speed. Only that build has it, from builtin/VideoStudio.prefab.
class TestVideoManager : public SingletonBehaviour<TestVideoManager> {
 public:
  using Models = std::vector<std::shared_ptr<Template>>;

  void Init(Src_PlayerControl* levelPlayer);
  bool JudgeUpgradeMax() const { return upgradeLimit == upgradeCount + 1; }
  void ShowUpgrade(int stage, bool isInit);
  void ShowUI();  // while the player stands in the upgrade area
  void HideUI();
  void UpgradeTools(const Template* tool, const Template* bag = nullptr);
  void UpgradeRole(const Template* roleModel);

  // One entry for each stage.
  std::vector<float> playerSpeedList{2, 2, 2, 2, 4}, playerWorkSpeedList{1, 2, 2, 3, 3};
  std::vector<float> playerCapacityList{100, 250, 500, 750, 1000}, playerCutGrassRadiusList{1, 2, 3, 4, 5};
  std::vector<float> PaintToolRadiusList{1, 1, 1, 1, 1}, CleanFloorToolRadiusList{1, 1, 1, 1, 1};
  std::vector<float> CollectGarbageToolRadiusList{1, 1, 1, 1, 1};
  std::vector<float> CollectGarbageToolShrinkTimeList{0.2f, 0.2f, 0.2f, 0.2f, 0.2f};
  Models LandToolList, WallToolList, BushToolList;
  Models PaintToolList, CollectGarbageToolList, CollectGarbageBackList, CleanOldFloorToolList;

  Ref<SceneObject> videoVcamObj;
  Ref<engine::Canvas> UICanvas;
  Ref<View_VideoUI> videoUI;
  std::shared_ptr<Template> levelUpParticle;
  float speed = 5;         // the critters' speed; no level has critters
  int garbageCount = 100;  // not read, like garbagesTemplates; VideoStudio.prefab may set both
  Models garbagesTemplates;

  Ref<SceneObject> particleObj;
  Ref<Src_PlayerControl> player;
  int upgradeCount = 0;  // the stage, from 0
  int upgradeLimit = 0;  // the number of stages

  static void Describe(Type<TestVideoManager>& type);
  void OnFrame() override;

 private:
  const Models* ModelsOfTheDay() const;  // null for work whose tool never changes
  void ApplyReach();
  void PlayLevelUp();
};
