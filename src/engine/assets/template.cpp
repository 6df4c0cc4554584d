/*
 * Builds a Template, a tree of SceneObjects outside any scene, from the JSON of a .prefab or
 * .scene file or of a node inside another file. For each node, Begin makes the object, empty or as
 * a copy of its "like". Apply then runs flags, node readers, components and child nodes in that
 * order, and ReadChild calls Apply again for the level below. Component fields are queued in
 * unread_ during this walk, and Read fills them in at its end. Entries can also modify or remove
 * the children and components that a "like" has brought.
 */
#include "engine/assets/template.h"

#include <nlohmann/json.hpp>

#include "engine/assets/assets.h"
#include "engine/assets/value_type.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/per_run.h"
#include "engine/scene/project.h"

namespace engine {
namespace {

// RunReaders reports a key that is neither here nor among the keys of a registered reader, so a
// key that TemplateReader starts to read must be added here.
constexpr std::string_view kNodeKeys[] = {"name", "like",   "at",    "turn",   "scale", "layer",
                                          "tag",  "active", "below", "remove", "nodes", "components"};

PerRun<std::vector<NodeReader>> nodeReaders;

bool IsRemoved(const Json& json, const JsonPlace& place) {
  bool removed = false;
  ReadMember(removed, json, "remove", place);
  return removed;
}

// The elements of the list `key`. Empty if it is missing or, with an error, if it isn't a list.
std::span<const Json> ListOf(const Json& node, std::string_view key, const JsonPlace& place) {
  const Json* list = FindMember(node, key);
  // The span points into `node`, which must outlive it.
  if (list && list->is_array()) return list->get_ref<const Json::array_t&>();
  if (list) place.Field(key).Expected("a list", *list);
  return {};
}

// Builds one file. The components' fields are read last, when all nodes that they may refer to exist.
class TemplateReader {
 public:
  std::shared_ptr<Template> Read(const Json& node, JsonPlace place) {
    if (!node.is_object()) {
      place.Expected("a node", node);
      return nullptr;
    }
    // Object references are looked up from place.root, so it must be set before Apply copies the
    // place into the queue.
    SceneObject* root = place.root = Begin(node, nullptr, place);
    // The Template owns the tree from here on, so an exception further down destroys the tree too.
    auto result = std::make_shared<Template>(root);
    // Without a slash, rfind gives npos, and npos + 1 is 0, so the whole address is used.
    // "props/lamp.prefab" names the root "lamp", unless the node has a "name".
    const std::string_view file = std::string_view(place.file).substr(place.file.rfind('/') + 1);
    root->name = file.substr(0, file.rfind('.'));
    ReadMember(root->name, node, "name", place);
    Apply(root, node, place);
    for (const Unread& unread : unread_) {
      // A later entry such as "arm/hand" with "remove" can destroy an object whose components are
      // already queued.
      if (!unread.component) continue;
      // ReadComponents has dealt with these three keys, which would otherwise be reported as
      // unknown fields.
      ReadRecord(*unread.type, unread.component, *unread.json, unread.place, {"type", "enabled", "remove"});
    }
    return result;
  }

 private:
  // `json` points into the document passed to Read, so an entry is valid only during that call.
  struct Unread {
    Ref<Component> component;
    const TypeInfo* type;
    const Json* json;
    JsonPlace place;
  };

  static SceneObject* Begin(const Json& node, SceneObject* parent, const JsonPlace& place) {
    std::shared_ptr<Template> like;
    ReadMember(like, node, "like", place);
    // If "like" is missing or can't be loaded, the node starts as an empty object.
    if (like) return Lifecycle::CopyIntoTemplate(like->Root(), parent);
    return parent ? SceneObject::Create("", parent) : Lifecycle::CreateTemplateRoot();
  }

  void Apply(SceneObject* object, const Json& node, const JsonPlace& place) {
    ReadFlags(object, node, place);
    RunReaders(object, node, place);
    ReadComponents(object, node, place);
    // Several nodes may have the same name, so each entry modifies the first node of its name that no earlier
    // entry has used or created. If there is none, the entry creates a node.
    std::vector<SceneObject*> taken;
    // With two inherited children named "lamp", the first "lamp" entry modifies one, the second
    // entry the other, and a third creates a new node.
    for (const Json& child : ListOf(node, "nodes", place)) ReadChild(object, child, taken, place);
  }

  static void ReadFlags(SceneObject* object, const Json& node, const JsonPlace& place) {
    // Each setter runs only if its key was read, so a missing key leaves what the object got from
    // "like".
    if (bool active = true; ReadMember(active, node, "active", place)) object->SetActive(active);
    if (std::string layer; ReadMember(layer, node, "layer", place)) {
      if (const int number = LayerNumber(layer); number >= 0) {
        object->SetLayer(number);
      } else {
        place.Field("layer").Expected("a layer of project.json", layer);
      }
    }
    if (std::string tag; ReadMember(tag, node, "tag", place)) {
      if (std::ranges::count(Project::Current().tags, tag) > 0) {
        object->tag = tag;
      } else {
        place.Field("tag").Expected("a tag of project.json", tag);
      }
    }
  }

  static void RunReaders(SceneObject* object, const Json& node, const JsonPlace& place) {
    const std::vector<NodeReader>& readers = *nodeReaders;
    for (const auto& [key, value] : node.get_ref<const Json::object_t&>()) {
      const auto knows = [&](const NodeReader& reader) { return std::ranges::count(reader.keys, key) > 0; };
      if (std::ranges::count(kNodeKeys, key) == 0 && std::ranges::none_of(readers, knows)) {
        place.Field(key).Fail("a node has no such key");
      }
    }
    // The first reader that claims the placement gets it, and later ones aren't asked.
    const auto placer = std::ranges::find_if(
        readers, [&](const NodeReader& reader) { return reader.places && reader.places(object, node); });
    if (placer == readers.end()) {
      if (Vec3 at{}; ReadMember(at, node, "at", place)) object->SetLocalPosition(at);
      if (Vec3 turn{}; ReadMember(turn, node, "turn", place)) object->SetLocalEuler(turn);
      if (Vec3 scale{}; ReadMember(scale, node, "scale", place)) object->SetLocalScale(scale);
    }
    for (auto reader = readers.begin(); reader != readers.end(); ++reader) {
      const auto isGiven = [&](const std::string& key) { return FindMember(node, key) != nullptr; };
      if (reader != placer && std::ranges::none_of(reader->keys, isGiven)) continue;
      try {
        reader->read(object, node, place);
      } catch (const std::exception& failure) {
        // An exception ends just this reader. The remaining readers, the components and the child
        // nodes are still read.
        place.Fail(failure.what());
      }
    }
  }

  void ReadComponents(SceneObject* object, const Json& node, const JsonPlace& place) {
    // This is a copy, because Add and DestroyNow change the object's own list. It has what "like"
    // and the node readers created, but not what this loop adds.
    std::vector<Component*> inherited = object->Components();
    for (const Json& json : ListOf(node, "components", place)) {
      const Json* typeName = FindMember(json, "type");
      const TypeInfo* type =
          typeName && typeName->is_string() ? FindType(typeName->get<std::string>()) : nullptr;
      if (!type || !type->componentClass || !type->componentClass->create) {
        place.Field("components").Expected("a component of the table of types", typeName ? *typeName : json);
        continue;
      }
      const JsonPlace inner = place.Field(type->name);
      // The class must be exactly the same; a derived one doesn't match. With one inherited Light,
      // a first Light entry modifies it and a second adds another.
      const auto same = std::ranges::find_if(inherited, [&](const Component* component) {
        return component && component->Class().id == *type->id;
      });
      Component* component = nullptr;
      if (same != inherited.end()) component = std::exchange(*same, nullptr);  // match each component once
      if (IsRemoved(json, inner)) {
        if (!component) inner.Fail("there is no such component to remove");
        DestroyNow(component);
        continue;
      }
      if (!component) component = object->Add(*type);
      if (bool enabled = true; ReadMember(enabled, json, "enabled", inner)) component->SetEnabled(enabled);
      unread_.push_back({component, type, &json, inner});
    }
  }

  void ReadChild(SceneObject* parent, const Json& node, std::vector<SceneObject*>& taken,
                 const JsonPlace& above) {
    if (!node.is_object()) {
      above.Field("nodes").Expected("a node", node);
      return;
    }
    std::string path;
    // The name can be a path: "arm/hand" means a node named "hand" under "arm". Errors show an
    // unnamed node by its parent's current child count, such as "#2".
    const bool isNamed = ReadMember(path, node, "name", above);
    const JsonPlace place = above.Node(isNamed ? path : Concat("#", parent->ChildCount()));
    const std::string name = path.substr(path.rfind('/') + 1);
    parent = FindParent(parent, node, path, place);
    if (!parent) return;

    // An unnamed entry matches nothing and so creates a node. `taken` also covers children of
    // other parents, so "arm/hand" twice in one list stands for two nodes.
    const auto namesake = std::ranges::find_if(parent->Children(), [&](SceneObject* child) {
      return isNamed && child->name == name && std::ranges::count(taken, child) == 0;
    });
    SceneObject* object = namesake == parent->Children().end() ? nullptr : *namesake;
    if (IsRemoved(node, place)) {
      if (!object) place.Fail("there is no such node to remove");
      return DestroyNow(object);
    }
    if (!object || FindMember(node, "like")) {  // a "like" replaces the inherited node
      SceneObject* replaced = object;
      // The new object is made first, because the old one must still exist to tell its place among
      // the children.
      object = Begin(node, parent, place);
      if (replaced) object->SetIndex(replaced->Index());
      DestroyNow(replaced);
    }
    if (isNamed) object->name = name;
    taken.push_back(object);
    Apply(object, node, place);
  }

  // Finds the parent that "below" and the path in the node's name lead to.
  static SceneObject* FindParent(SceneObject* parent, const Json& node, const std::string& path,
                                 const JsonPlace& place) {
    // The path starts from the node that "below" finds. If either search fails, the error is
    // reported here and ReadChild skips the entry with everything in it.
    if (std::string below; ReadMember(below, node, "below", place)) {
      parent = parent->FindInChildren(below);
      if (!parent) place.Field("below").Expected("the name of a descendant", below);
    }
    if (const size_t slash = path.rfind('/'); parent && slash != std::string::npos) {
      parent = parent->FindChild(path.substr(0, slash));
      if (!parent) place.Field("name").Expected("a path through nodes that exist", path);
    }
    return parent;
  }

  std::vector<Unread> unread_;
};

}  // namespace

std::shared_ptr<Template> ReadTemplate(const Json& node, const JsonPlace& place) {
  // Each call has a reader of its own, so a read that starts in the middle of another has a
  // separate queue.
  return TemplateReader().Read(node, place);
}

std::shared_ptr<Template> BuiltIn(std::string_view name) {
  return LoadNow<Template>(Concat("builtin/", name, ".prefab"));
}

// RunReaders iterates over this list, so a `read` or `places` function must not add readers.
void AddNodeReader(NodeReader reader) { nodeReaders->push_back(std::move(reader)); }

void detail::AddTemplateLoaders() {
  for (const char* extension : {".prefab", ".scene"}) {
    AddAssetLoader({.extension = extension,
                    .load = [](AssetSource& source) { return ReadTemplate(*source.json, source.File()); }});
  }
}

}  // namespace engine
