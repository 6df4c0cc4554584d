#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The scene NAME is the file scenes/NAME.scene: a template whose top nodes become the scene's roots.
// Loading destroys the old scene, wakes the new objects, calls the scene-loaded listeners and then OnStart.
namespace engine {

class SceneObject;

struct SceneLoad {
  float progress = 0;  // stops at 0.9 until activation is allowed
  bool allowActivation = false;
  bool isDone = false;  // also when the scene could not be loaded
};

void LoadScene(std::string_view name);  // changes the scene at the end of the frame
void LoadScene(int index);              // by its index in the list "scenes" of project.json
// Loads in the background, and changes the scene once the caller has set `allowActivation`.
std::shared_ptr<SceneLoad> LoadSceneHeld(std::string_view name);

const std::string& ActiveSceneName();
const std::vector<SceneObject*>& SceneRoots();     // in order, without objects kept across scenes
SceneObject* FindInScene(std::string_view name);   // depth first, inactive objects too
SceneObject* FindAnywhere(std::string_view name);  // the scene first, then the kept objects

// Listeners run in the order they were added; one may remove itself. Returns a token for
// RemoveSceneLoadedListener.
int AddSceneLoadedListener(std::function<void(const std::string& name)> listener);
void RemoveSceneLoadedListener(int token);

namespace detail {
bool SceneChangeIsDue();
void ChangeScene();
}  // namespace detail

}  // namespace engine
