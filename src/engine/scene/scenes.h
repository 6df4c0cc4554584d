#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The scene NAME is the file scenes/NAME.scene: a template whose nodes are the scene's roots.
// A load goes: the old scene ends, the new objects wake, the scene-loaded notice, then starts.
namespace engine {

class SceneObject;

struct SceneLoad {
  float progress = 0;  // stops at 0.9 until activation is allowed
  bool allowActivation = false;
  bool isDone = false;  // also when the scene could not be loaded
};

void LoadScene(std::string_view name);  // at the end of the frame; the running step goes on
void LoadScene(int index);              // by its place in the list "scenes" of project.json
std::shared_ptr<SceneLoad> LoadSceneHeld(std::string_view name);  // in the background

const std::string& ActiveSceneName();
const std::vector<SceneObject*>& SceneRoots();     // in order, without what is kept across scenes
SceneObject* FindInScene(std::string_view name);   // depth first, inactive objects too
SceneObject* FindAnywhere(std::string_view name);  // the scene first, then what is kept

// Listeners run in order of adding; one may remove itself. The result is the token to remove it with.
int AddSceneLoadedListener(std::function<void(const std::string& name)> listener);
void RemoveSceneLoadedListener(int token);

namespace detail {
bool SceneChangeIsDue();
void ChangeScene();
}  // namespace detail

}  // namespace engine
