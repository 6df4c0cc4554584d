#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/json.h"
#include "engine/scene/scene_object.h"

namespace engine {

// A .prefab or .scene file: a tree of objects outside any scene, whose components don't run. The tree can be
// searched and measured like one in a scene. content/README.md has the format.
class Template : public Asset {
 public:
  explicit Template(SceneObject* root) : root_(root) {}
  Template(const Template&) = delete;
  ~Template() override { DestroyNow(root_); }

  SceneObject* Root() const { return root_; }

 private:
  Ref<SceneObject> root_;
};

// Works like Copy for live objects in scene_object.h.
template <class... Placing>
Ref<SceneObject> Copy(const std::shared_ptr<Template>& original, Placing&&... placing) {
  return Copy(original ? original->Root() : nullptr, std::forward<Placing>(placing)...);
}

std::shared_ptr<Template> BuiltIn(std::string_view name);  // loads builtin/NAME.prefab at once

// Reads a template from a node inside some other file.
std::shared_ptr<Template> ReadTemplate(const Json& node, const JsonPlace& place);

// Lets a module add keys to the nodes of templates, such as "model". For a node with any of `keys`, `read`
// runs after "like", name, placement, layer and flags, so the object already has everything that "like"
// copies from another file. The node's "components" and "nodes" are read afterwards, and can change the
// components and children that `read` has created.
struct NodeReader {
  std::vector<std::string> keys;
  std::function<void(SceneObject* object, const Json& node, const JsonPlace& place)> read;
  // If this returns true for a node, the reader handles "at", "turn" and "scale" itself, and runs even if the
  // node has none of its keys.
  std::function<bool(SceneObject* object, const Json& node)> places;
};

void AddNodeReader(NodeReader reader);  // until the game ends; readers run in the order they were added

namespace detail {
void AddTemplateLoaders();
}

}  // namespace engine
