#pragma once

#include <functional>

#include "framework/vela/singleton.h"

class View_WorldUI;
class World_MapNode;
class World_StepUI;

// The hub of the world map's scene: it creates the city's map and the view on top of it, and starts the
// level.
class WorldSceneManager : public SingletonBehaviour<WorldSceneManager> {
 public:
  static inline PerRun<Ref<WorldSceneManager>> instance;
  static std::string MapPath(int city);

  void Init();      // called by the scene's entry object once the map's files are loaded
  void EnterMap();  // replaces the map with that of the city to show
  void EnterRoom();
  void ShowNextMapUI();
  void EnterTransition();  // starts the drive to the next city
  void Delay(float seconds, std::function<void()> action);

  Ref<SceneObject> mapLayer;
  std::shared_ptr<Template> upgradeTemplate;
  Ref<World_MapNode> mapNode;
  Ref<View_WorldUI> worldUI;
  Ref<World_StepUI> stepUI;
  bool showTransition = false;  // the map is still fading in after a level

  static void Describe(Type<WorldSceneManager>& type);
  void OnWake() override;

 private:
  void InitUI();
  void OfferOfflineEarnings();
  void RefreshPlayButton();
  bool IsAtRest() const;

  bool isLeaving_ = false;
};
