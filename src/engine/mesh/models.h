#pragma once

#include <memory>
#include <vector>

#include "engine/assets/json.h"
#include "engine/scene/scene_object.h"

namespace engine {

struct BuiltNode;
struct ModelNode;
class Template;

// Lets the nodes of templates show models, and ParseColour accept names of the palette. content/README.md has
// the format.
void AddModelReader();

// Makes the object show the model that `node` describes, with the same keys as in a template: adds a
// renderer, and children for the model's named nodes. A second call changes only what `node` mentions. The
// caller must apply the keys that don't describe a model, such as `at`.
void BuildModel(SceneObject* object, const Json& node, const JsonPlace& place = {});

// Keeps a node's description of its model. With it, a template that is `like` another can change the model or
// its colours, and keep whatever was added below the model's children. BuildModel adds this component.
class ModelSource : public Component {
 public:
  void OnCopied(const Component& original) override;
  static void Describe(Type<ModelSource>& type);

 private:
  friend void BuildModel(SceneObject* object, const Json& node, const JsonPlace& place);
  enum class Placing { Keep, Reset };
  struct Refit;

  static void RecolourBelow(SceneObject* object);
  void Read(const Json& node, const JsonPlace& place);
  void Build(Placing placing);
  void Fit(SceneObject* object, const BuiltNode& built, Refit& refit, std::vector<Ref<SceneObject>>& bones);
  void CopyTemplate();

  std::shared_ptr<const ModelNode> node_;
  std::shared_ptr<Template> copied_;    // the template that `copy` names
  std::vector<Ref<SceneObject>> made_;  // the children that came from the model, at every depth
  Vec3 personScale_ = kOne;             // the size of the person shown; a factor of the object's scale
};

}  // namespace engine
