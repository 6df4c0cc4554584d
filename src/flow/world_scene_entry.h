#pragma once

#include "framework/vela/event_util.h"
#include "framework/vela/singleton.h"
#include "framework/vela/ui_progress.h"

namespace engine {
struct SceneLoad;
}

// A root object in each main scene. It starts the house or the map, loads the next level in the background,
// and takes the player there: call RequestEnterGameScene, fade to black, then call ShowLoadProgress with a
// callback that removes the old scene's views.
class WorldSceneEntry : public SingletonBehaviour<WorldSceneEntry> {
 public:
  void worldLoadedComplete();                             // call it when the main scene's files are loaded
  void RequestEnterGameScene();                           // only the first request counts
  void ShowLoadProgress(std::function<void()> callback);  // `callback` runs once the level scene has woken

  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  using Method = void (WorldSceneEntry::*)();

  void Load(std::vector<std::string> keys, Method done, float WorldSceneEntry::* progress = nullptr);
  Routine LoadGameRes(std::vector<std::string> keys);
  void gameResLoadedComplete();
  void LoadDynamicsRes();
  void dynamicsResLoadedComplete();
  Routine LoadGameSceneAsync();
  void DrawProgress();
  void TryComplete(const EventArgs& eventArgs);
  void OnSceneLoaded(const std::string& name);

  bool requestEnterGame_ = false;
  bool mayActivate_ = false;
  std::optional<UIProgressOneLevel> bar_;  // empty until the bar is on screen
  std::shared_ptr<engine::SceneLoad> sceneAsync_;
  float curResProgress_ = 0;
  float curSceneProgress_ = 0;
  float curDynamicsResProgress_ = 0;
  bool gameResLoaded_ = false;
  std::function<void()> cbk_;
  std::optional<int> sceneListener_;
};
