#pragma once

#include <functional>

#include "framework/vela/singleton.h"

class View_WorldUI;
class World_MapNode;
class World_StepUI;

// The hub of the world map's scene: it puts up the city's map and the view over it, and leads into the level.
class WorldSceneManager : public SingletonBehaviour<WorldSceneManager> {
 public:
  static inline PerRun<Ref<WorldSceneManager>> instance;
  static std::string MapPath(int city);

  void Init();      // called by the scene's entry object once the map's files are loaded
  void EnterMap();  // of the city that is to be shown, in place of the last one
  void EnterRoom();
  void ShowNextMapUI();
  void EnterTransition();  // the drive to the next city
  void Delay(float seconds, std::function<void()> action);

  Ref<SceneObject> mapLayer;
  std::shared_ptr<Template> upgradeTemplate;
  Ref<World_MapNode> mapNode;
  Ref<View_WorldUI> worldUI;
  Ref<World_StepUI> stepUI;
  bool showTransition = false;  // the map is still coming out of the black after a level

  static void Describe(Type<WorldSceneManager>& type);
  void OnWake() override;

 private:
  void InitUI();
  void OfferOfflineEarnings();
  void RefreshPlayButton();
  bool IsAtRest() const;

  bool isLeaving_ = false;
};
