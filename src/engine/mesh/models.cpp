/*
 * Makes scene objects show the models their template nodes describe, and keeps them up to date
 * when later nodes change them. BuildModel decides what a node changes, merges it into the
 * object's ModelSource, and has that source build again. Build collects the colours of the sources
 * above, and Fit lays the resulting tree over the existing children, reusing those with the same
 * parent and name. Nodes with `copy` take another path: CopyTemplate puts copies of a whole
 * template at the node's spots. `made_` records what came from the model, so that a later build
 * knows which children it may reuse or destroy.
 */
#include "engine/mesh/models.h"

#include <nlohmann/json.hpp>

#include <algorithm>

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/mesh/model_builder.h"

namespace engine {
namespace {
constexpr float kColourPower = 2.2f;

// A node with one of these keys has a model.
constexpr std::string_view kShowingKeys[] = {"model", "parts", "walls", "plane", "copy"};
// These keys only say how a model looks. Some have another meaning in the interface, so on their own they
// don't make a node a model.
constexpr std::string_view kDetailKeys[] = {
    "merge", "skinned", "gloss", "shade", "hide",  "turns", "morphs", "seed",   "done",    "who", "wear",
    "count", "step",    "from",  "to",    "apart", "vary",  "chess",  "within", "without", "one", "quarter"};

bool HasAny(const Json& node, std::span<const std::string_view> keys) {
  return std::ranges::any_of(keys, [&](std::string_view key) { return FindMember(node, key); });
}

// Doesn't cover `copy`, which is kept in ModelSource::copied_ rather than in the node. BuildModel
// therefore tests both.
bool ShowsMesh(const ModelNode& node) {
  return !node.model.empty() || !node.parts.empty() || node.walls || node.plane;
}

bool IsBelowModel(const SceneObject* object) {
  // Starts at the parent, so that the object's own ModelSource doesn't count.
  return object->Parent() && object->Parent()->GetInParents<ModelSource>();
}

template <class Wanted>
Wanted* RendererOfKind(SceneObject* object) {
  // A renderer of the right kind is kept; one of another kind must go first, so that the object
  // isn't drawn by both.
  if (Wanted* wanted = object->Get<Wanted>()) return wanted;
  DestroyNow(object->Get<Renderer>());
  return object->Add<Wanted>();
}

void SetBrightness(SceneObject* object, float brightness) {
  // Brightness is linear but a tint is not, so 0.5 becomes a grey of about 0.73. Negative values
  // are cut off because their power would not be a number.
  const float grey = std::pow(std::max(brightness, 0.0f), 1 / kColourPower);
  for (Renderer* renderer : object->GetAllInChildren<Renderer>(true)) renderer->SetTint({grey, grey, grey});
}
}  // namespace

struct ModelSource::Refit {
  Placing placing;
  std::vector<Ref<SceneObject>> unused;  // children of the previous model, not reused so far

  // Clears the slot of the child it returns, so that it is neither handed out twice nor destroyed
  // at the end of Build. Children with equal names are matched in the order in which they were
  // made.
  SceneObject* Take(const SceneObject* parent, const std::string& name) {
    const auto same = std::ranges::find_if(
        unused, [&](SceneObject* old) { return old && old->Parent() == parent && old->name == name; });
    return same == unused.end() ? nullptr : std::exchange(*same, nullptr).Get();
  }
};

void AddModelReader() {
  SetPalette(PaletteColour);
  NodeReader reader{.keys = {"colours", "like", "layer", "scale"}, .read = BuildModel};
  reader.keys.insert(reader.keys.end(), std::begin(kShowingKeys), std::end(kShowingKeys));
  reader.keys.insert(reader.keys.end(), std::begin(kDetailKeys), std::end(kDetailKeys));
  AddNodeReader(std::move(reader));
}

void BuildModel(SceneObject* object, const Json& node, const JsonPlace& place) {
  ModelSource* source = object->Get<ModelSource>();
  // The template reader has just replaced the scale, so the shown person's size must be applied again.
  if (source && FindMember(node, "scale")) object->SetLocalScale(object->LocalScale() * source->personScale_);
  // Must be found before Read changes the node. A node with just `gloss` is left alone if it shows
  // nothing, but is built again if it already has a model.
  const bool showsAlready = source && (ShowsMesh(*source->node_) || source->copied_);
  const bool changesShape = HasAny(node, kShowingKeys) || (showsAlready && HasAny(node, kDetailKeys));
  const bool changesColours = FindMember(node, "colours");
  if (changesShape || changesColours) {
    // A node with colours but no model gets a source too: the models below find its colours there.
    if (!source) source = object->Add<ModelSource>();
    // Passes on the colours alone, as any detail keys on this node may be meant for the interface.
    if (!changesShape)
      source->Read({{"colours", node["colours"]}}, place);
    else
      source->Read(node, place);
  }
  if (changesShape) source->Build(ModelSource::Placing::Reset);
  // Models also take the colours of the nodes above them. So this node and those below are built again if it
  // sets colours, or if `like` has brought these nodes from another file, where others were above them.
  if (changesColours || (FindMember(node, "like") && IsBelowModel(object))) {
    if (source && !changesShape) source->Build(ModelSource::Placing::Keep);
    ModelSource::RecolourBelow(object);
  }
  // Fit gives the layer to new children, but reused ones and those of an unchanged model still
  // have the old one.
  if (source && FindMember(node, "layer"))
    for (SceneObject* made : source->made_)
      if (made) made->SetLayer(object->Layer());
}

void ModelSource::RecolourBelow(SceneObject* object) {
  for (int i = 0; i < object->ChildCount(); i++) {
    SceneObject* child = object->Child(i);
    // Builds the child before going below it, so the walk also meets the children this build has
    // just made. Sources inside copied templates are reached in the same way.
    if (ModelSource* source = child->Get<ModelSource>()) source->Build(Placing::Keep);
    RecolourBelow(child);
  }
}

void ModelSource::Read(const Json& node, const JsonPlace& place) {
  // Starts from the previous description, so keys that aren't mentioned keep their values. The old
  // one can't be edited in place, because copies of this component share it.
  ModelNode read = node_ ? *node_ : ModelNode{};
  read.source = place.ToKeep();
  const auto readField = [&](std::string_view key) {
    const Json* value = FindMember(node, key);
    // `copy` has no field in ModelNode, so it is skipped here and read as a template below.
    const TypeInfo::Field* field = value ? TypeOf<ModelNode>().FindField(key) : nullptr;
    if (field) ReadValue(*field->type, field->In(&read), *value, place.Field(key));
  };
  std::ranges::for_each(kShowingKeys, readField);
  std::ranges::for_each(kDetailKeys, readField);
  readField("colours");
  if (const Json* copy = FindMember(node, "copy")) copied_ = ReadTemplate(*copy, place.Field("copy"));

  // The copies' offsets are in the parent's space, so PlaceCopies also needs the node's own placement.
  read.name = Object()->name;
  read.at = Object()->LocalPosition();
  read.turn = Object()->LocalEuler();
  read.scale.value = Object()->LocalScale();
  node_ = std::make_shared<const ModelNode>(std::move(read));
}

void ModelSource::Build(Placing placing) {
  if (copied_) {
    // With Keep, the copies stay as they are; RecolourBelow builds the models inside them.
    if (placing == Placing::Reset) CopyTemplate();
    return;
  }
  if (!ShowsMesh(*node_)) return;

  // Ordered from the outermost node to the nearest.
  std::vector<const ColourSet*> outerColours;
  for (SceneObject* above = Object()->Parent(); above; above = above->Parent())
    if (const ModelSource* source = above->Get<ModelSource>())
      outerColours.insert(outerColours.begin(), &source->node_->colours);
  const BuiltNode built = BuildNodes(*node_, outerColours);

  // Replaces the old person's factor by the new one and keeps the rest of the scale: 3 with a
  // factor of 1.5 becomes 4 with a factor of 2.
  if (built.scale != personScale_)
    Object()->SetLocalScale(Object()->LocalScale() / personScale_ * built.scale);
  personScale_ = built.scale;
  // Fit moves children from `unused` back into `made_`. What is left has no place in the new
  // model, and is destroyed only after Fit has had the chance to reuse it.
  Refit refit{placing, std::exchange(made_, {})};
  std::vector<Ref<SceneObject>> noBones;
  Fit(Object(), built, refit, noBones);
  for (const Ref<SceneObject>& unused : refit.unused) DestroyNow(unused.Get());
}

// `bones` are those of the nearest skinned mesh above.
void ModelSource::Fit(SceneObject* object, const BuiltNode& built, Refit& refit,
                      std::vector<Ref<SceneObject>>& bones) {
  // A skinned mesh opens its own list of bones for the nodes below; other nodes pass on the list
  // from above. At the top that list is empty, so the range check drops bones that have no skinned
  // mesh above them.
  const bool isSkinned = built.mesh && !built.mesh->Bones().empty();
  std::vector<Ref<SceneObject>> ownBones(isSkinned ? built.mesh->Bones().size() : 0);
  std::vector<Ref<SceneObject>>& slots = isSkinned ? ownBones : bones;
  if (built.bone >= 0 && built.bone < std::ssize(slots)) slots[built.bone] = object;

  // New children go right after the previous child of the model, even among children added by
  // others. If [a, hat, c] has to fit a, b, c, then b is inserted at 1, giving [a, b, hat, c].
  int index = 0;
  for (const BuiltNode& below : built.children) {
    SceneObject* child = refit.Take(object, below.name);
    const bool isNew = !child;
    if (isNew) {
      child = SceneObject::Create(below.name, object);
      child->SetLayer(Object()->Layer());
      child->SetIndex(index);
    }
    index = child->Index() + 1;
    if (isNew || refit.placing == Placing::Reset)
      child->SetLocalPlacement(below.position, below.rotation, below.scale);
    made_.push_back(child);
    Fit(child, below, refit, slots);
  }

  // Has to follow the loop, which fills `ownBones` with the objects below.
  if (isSkinned) {
    SkinnedMeshRenderer* renderer = RendererOfKind<SkinnedMeshRenderer>(object);
    renderer->SetMesh(built.mesh);
    renderer->SetBones(std::move(ownBones));
  } else if (built.mesh) {
    RendererOfKind<MeshRenderer>(object)->SetMesh(built.mesh);
  } else {
    DestroyNow(object->Get<Renderer>());
  }
  // Comes last because it tints the renderers of the children as well.
  if (built.brightness != 1) SetBrightness(object, built.brightness);
}

void ModelSource::CopyTemplate() {
  for (const Ref<SceneObject>& old : std::exchange(made_, {})) DestroyNow(old.Get());
  for (const BuiltNode& spot : PlaceCopies(*node_)) {
    SceneObject* copy = Copy(copied_, Object());
    if (!copy) continue;
    // Adds the spot to the placement that the template's root has itself: a spot at (2, 0, 0) and
    // a root at (0, 1, 0) give (2, 1, 0).
    copy->SetLocalPlacement(spot.position + copy->LocalPosition(), spot.rotation * copy->LocalRotation(),
                            spot.scale * copy->LocalScale());
    if (spot.brightness != 1) SetBrightness(copy, spot.brightness);
    made_.push_back(copy);
  }
}

void ModelSource::OnCopied(const Component& original) {
  const auto& source = static_cast<const ModelSource&>(original);
  // The description is shared, not duplicated. `made_` isn't taken over here: with the original's
  // references, a build of this copy would reuse or destroy the original's children.
  node_ = source.node_;
  copied_ = source.copied_;
  personScale_ = source.personScale_;
}

void ModelSource::Describe(Type<ModelSource>& type) { type.Fields<&ModelSource::made_>(); }
DESCRIBED(ModelSource);

}  // namespace engine
