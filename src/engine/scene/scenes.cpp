/*
 * Queues requested scene changes and carries them out later in one place. LoadScene and
 * LoadSceneHeld append requests, and a request is due once its template is there and activation is
 * allowed. When SceneChangeIsDue reports one, ChangeScene swaps the scenes and calls the
 * listeners. The queue, the active name and the listeners all live in `scenes`.
 */
#include "engine/scene/scenes.h"

#include <malloc.h>

#include "engine/assets/assets.h"
#include "engine/assets/template.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/ordered_map.h"
#include "engine/scene/per_run.h"
#include "engine/scene/project.h"

namespace engine {
namespace {

constexpr float kProgressWhenLoaded = 0.9f;

struct Request {
  std::string name;
  std::shared_ptr<Template> file;  // null while it loads
  std::shared_ptr<SceneLoad> load;

  bool IsDue() const { return file && load->allowActivation; }
};

struct Scenes {
  std::string activeName;
  std::vector<Request> requests;
  OrderedMap<int, std::function<void(const std::string&)>> listeners;
  int lastToken = 0;
};

PerRun<Scenes> scenes;

std::string AddressOf(std::string_view name) { return Concat("scenes/", name, ".scene"); }

SceneObject* FindBelow(const std::vector<SceneObject*>& roots, std::string_view name) {
  for (SceneObject* root : roots) {
    if (root->name == name) return root;
    if (SceneObject* found = root->FindInChildren(name)) return found;
  }
  return nullptr;
}

// Returns free memory to the system. Otherwise the process would keep all the memory that the old scene used.
void ReturnFreeMemory() {
#ifdef __GLIBC__
  malloc_trim(0);
#endif
}

}  // namespace

void LoadScene(std::string_view name) {
  // The template is there before the request is queued, so the request is due at once. If it can't
  // be loaded, nothing is queued and the present scene stays.
  if (auto file = LoadNow<Template>(AddressOf(name))) {
    auto load = std::make_shared<SceneLoad>(SceneLoad{.allowActivation = true});
    scenes->requests.push_back({std::string(name), file, std::move(load)});
  }
}

void LoadScene(int index) {
  const std::vector<std::string>& names = Project::Current().scenes;
  if (index < 0 || index >= std::ssize(names)) return Error("There is no scene number ", index);
  LoadScene(names[index]);
}

std::shared_ptr<SceneLoad> LoadSceneHeld(std::string_view name) {
  auto load = std::make_shared<SceneLoad>();
  // Queued before loading starts, because the callback looks up its request by `load` and must
  // find it.
  scenes->requests.push_back({std::string(name), nullptr, load});
  LoadAsset(AddressOf(name), [load](std::shared_ptr<Asset> asset) {
    const auto request = std::ranges::find(scenes->requests, load, &Request::load);
    request->file = AssetAs<Template>(asset);
    load->progress = kProgressWhenLoaded;
    // A failed load ends here: without a file its request would never be due, so ChangeScene would
    // never remove it.
    if (request->file) return;
    load->isDone = true;
    scenes->requests.erase(request);
  });
  return load;
}

const std::string& ActiveSceneName() { return scenes->activeName; }
const std::vector<SceneObject*>& SceneRoots() { return Lifecycle::SceneRoots(); }
SceneObject* FindInScene(std::string_view name) { return FindBelow(SceneRoots(), name); }

SceneObject* FindAnywhere(std::string_view name) {
  SceneObject* found = FindInScene(name);
  return found ? found : FindBelow(Lifecycle::KeptRoots(), name);
}

int AddSceneLoadedListener(std::function<void(const std::string&)> listener) {
  ++scenes->lastToken;
  scenes->listeners[scenes->lastToken] = std::move(listener);
  return scenes->lastToken;
}

void RemoveSceneLoadedListener(int token) { scenes->listeners.Remove(token); }

bool detail::SceneChangeIsDue() { return std::ranges::any_of(scenes->requests, &Request::IsDue); }

// Call it only while SceneChangeIsDue is true; otherwise `last` has no template to open.
void detail::ChangeScene() {
  // If several scenes are due in the same frame, only the last one is opened.
  Request last;
  for (const Request& request : scenes->requests) {
    if (!request.IsDue()) continue;
    *request.load = {.progress = 1, .allowActivation = true, .isDone = true};
    // This copy keeps the template alive after its request is erased. The order of the requests
    // counts, not the order in which they finished loading: if A and then B were requested and
    // both are due, both are marked done but only B opens.
    last = request;
  }
  std::erase_if(scenes->requests, [](const Request& request) { return request.load->isDone; });

  Lifecycle::EndScene();
  ReturnFreeMemory();
  // Set before the new objects wake, so that ActiveSceneName already gives them the new name.
  scenes->activeName = last.name;
  Lifecycle::BeginScene(last.file->Root());
  // Goes through a copy, since a listener may add or remove listeners. One that was removed
  // meanwhile is skipped, and one added now is first called for the next scene.
  for (const auto& [token, listener] : OrderedMap(scenes->listeners)) {
    if (scenes->listeners.Contains(token)) Guarded(nullptr, [&] { listener(last.name); });
  }
}

}  // namespace engine
