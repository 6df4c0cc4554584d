/*
 * Turns a tree of model nodes into a tree of objects with meshes. BuildNodes links the outer
 * colours into a chain of scopes and hands it to a Builder, which walks down the tree with a
 * cursor. AddContent gathers a node's model, parts and walls into the current recipe, then AddNode
 * decides whether each node below joins that recipe, becomes a bone in it or starts an object with
 * its own. Finish makes the mesh once a recipe is complete. Each level works on its own copy of
 * the cursor, so what it changes there reaches only the nodes below.
 */
#include "engine/mesh/model_builder.h"

#include <algorithm>
#include <set>

#include "engine/debug/log.h"
#include "engine/mesh/model_library.h"

namespace engine {
namespace {
using Kind = ModelPart::Kind;

constexpr float kGloss = 0.12f, kShade = 0.1f;
constexpr uint32_t kLeafSeed = 7;
constexpr uint32_t kSeedStride = 0x9E3779B9;  // added to the seed for each part, so that their leaves differ
constexpr int kDeepestModel = 12;
constexpr float kSmallestLeaf = 0.01f;
constexpr float kColourPower = 2.2f;
constexpr Rgb kMissingColour{255, 0, 255};

Mat4 PlaceOf(const ModelNode& node) { return Compose(node.at, Euler(node.turn), node.scale.value); }

// The offset is applied last, in the parent's space, so the node's turn and scale don't affect it.
// Yaw and size are applied first, so each copy turns and grows around its own origin.
Mat4 PlaceOf(const CopySpot& spot, const Mat4& node) {
  return Compose(spot.offset, kNoRotation, kOne) * node *
         Compose(kZero, Euler(0, spot.yaw, 0), Vec3(spot.size));
}

// Splits a matrix into position, rotation and scale. A mirrored one gets a negative x scale,
// because a quaternion can only hold a pure rotation. If an axis has no length, the divisions give
// no usable turn, so the rotation is left out.
BuiltNode Placed(std::string name, const Mat4& place) {
  const glm::mat3 axes(place);
  Vec3 scale(Length(axes[0]), Length(axes[1]), Length(axes[2]));
  if (glm::determinant(axes) < 0) scale.x = -scale.x;
  const glm::mat3 turn(axes[0] / scale.x, axes[1] / scale.y, axes[2] / scale.z);
  const bool isFlat = scale.x * scale.y * scale.z == 0;
  return {std::move(name), Vec3(place[3]), isFlat ? kNoRotation : glm::normalize(glm::quat_cast(turn)),
          scale};
}

Mat4 CapsulePlace(Vec3 from, Vec3 to) {
  const Vec3 y = SamePosition(from, to) ? kUp : glm::normalize(to - from);
  // The helper axis must not be parallel to `y`, or the cross product would have no direction;
  // hence the switch for capsules that stand nearly upright.
  const Vec3 x = glm::normalize(glm::cross(std::abs(y.y) > 0.99f ? kForward : kUp, y));
  return {Vec4(x, 0), Vec4(y, 0), Vec4(glm::cross(x, y), 0), Vec4((from + to) / 2.0f, 1)};
}

// Reads the kind, size and position of a part. Empty if the node doesn't say what it is.
std::optional<ModelPart> FormOf(const PartNode& node) {
  if (node.capsule) {
    const float radius = *node.capsule;
    // The caps reach one radius beyond both ends: ends 2 apart with a radius of 0.5 give a half
    // height of 1.5.
    return ModelPart{Kind::Capsule,
                     CapsulePlace(node.from, node.to),
                     {radius, Distance(node.from, node.to) / 2 + radius, radius},
                     radius};
  }
  const auto form = [&](Kind kind, Vec3 size, float edge) {
    return ModelPart{kind, Compose(node.at, Euler(node.turn), kOne), size / 2.0f, edge, node.taper};
  };
  // If the node names several shapes, the first in this order wins.
  if (node.box) return form(Kind::Box, *node.box, node.edge);
  if (node.cylinder) return form(Kind::Cylinder, *node.cylinder, node.edge);
  if (node.ball) return form(Kind::Ball, *node.ball, 0);
  if (node.ring) return form(Kind::Ring, *node.ring, 0);
  if (node.blade) return form(Kind::Blade, *node.blade, 0);
  if (node.leaves) return form(node.edge > 0 ? Kind::Hedge : Kind::Crown, *node.leaves, node.edge);
  if (!node.lathe.empty()) return form(Kind::Lathe, node.size, 0);
  if (!node.prism.empty()) return form(Kind::Prism, node.size, node.edge);
  return std::nullopt;
}

// The nodes around the one being built, the innermost first.
struct Scope {
  const Scope* outer = nullptr;
  const ColourSet* colours = nullptr;
  const ModelNode* node = nullptr;  // null if this only adds colours
};

// Decides what a named node becomes.
enum class Naming { Object, Bone, Nothing };

// The current state while walking through a model: where the results go, and what nodes inherit.
struct Cursor {
  const Scope* scope = nullptr;
  BuiltNode* object = nullptr;  // named nodes become its children
  Recipe* recipe = nullptr;     // parts are added to it
  Naming naming = Naming::Object;
  Mat4 place{1};               // in the space of the object
  Mat4 rest{1};                // from the object to the recipe's space; only used for bones
  std::vector<Mat4> shapes{};  // one per morph: how it transforms the parts, in the same space as `place`
  float gloss = kGloss, shade = kShade, brightness = 1;
  uint32_t seed = kLeafSeed;
  const OrderedMap<std::string, Vec3>* bonePlaces = nullptr;
  int depth = 0;
};

class Builder {
 public:
  // A node with a count has two forms. Merged, all copies go into one mesh, so their brightness is
  // worked into the colours. Otherwise one object is built and the copies share its mesh, each
  // keeping its brightness beside it.
  BuiltNode Build(const ModelNode& node, const Scope* outer) {
    BuiltNode root;
    if (!node.count) {
      FillObject(root, node, {.scope = outer});
    } else if (node.merge) {
      Recipe recipe;
      for (const BuiltNode& copy : PlaceCopies(node))
        AddContent(node, {.scope = outer,
                          .object = &root,
                          .recipe = &recipe,
                          .naming = Naming::Nothing,
                          .place = Compose(copy.position, copy.rotation, copy.scale),
                          .brightness = copy.brightness});
      Finish(root, node, std::move(recipe));
    } else {
      BuiltNode one;
      FillObject(one, node, {.scope = outer});
      root.children = PlaceCopies(node);
      for (BuiltNode& copy : root.children) {
        copy.mesh = one.mesh;
        copy.bone = one.bone;
        copy.scale *= one.scale;
        copy.children = one.children;
      }
    }
    for (const std::string& name : node.hide) ExpectMet(name, "hide", node.source);
    for (const auto& [name, turn] : node.turns) ExpectMet(name, "turns", node.source);
    return root;
  }

 private:
  // Reports each mistake once, however many parts or copies have it.
  void Fail(const JsonPlace& source, const std::string& what) {
    if (reported_.insert(what).second) source.Fail(what);
  }

  void ExpectMet(const std::string& name, std::string_view key, const JsonPlace& source) {
    if (!metNames_.contains(name))
      Fail(source, Concat("\"", key, "\" names \"", name, "\", which the model doesn't have"));
  }

  // Reports an unknown model name only once.
  FoundModel ModelOf(const ModelNode& node) {
    if (node.model.empty() || missingModels_.contains(node.model)) return {};
    const FoundModel found = FindModel(node.model, node.source);
    if (!found.file) missingModels_.insert(node.model);
    return found;
  }

  static void Finish(BuiltNode& object, const ModelNode& node, Recipe recipe) {
    size_t shapes = 0;
    for (const ModelPart& part : recipe.parts) shapes = std::max(shapes, part.shapes.size());
    recipe.shapeWeights.resize(shapes);
    if (!recipe.parts.empty())
      object.mesh = MeshFromRecipe(node.model.empty() ? node.name : node.model, std::move(recipe));
    else if (node.plane)
      object.mesh = PlaneMesh(*node.plane);
  }

  // Gives the object a mesh of its own.
  void FillObject(BuiltNode& object, const ModelNode& node, Cursor at) {
    const ModelNode* file = ModelOf(node).file;
    const bool isSkinned = node.skinned.value_or(file && file->skinned.value_or(false));
    Recipe recipe;
    at.object = &object;
    at.recipe = &recipe;
    // Merging wins over skinning: names below then make neither objects nor bones.
    at.naming = node.merge ? Naming::Nothing : isSkinned ? Naming::Bone : Naming::Object;
    // The object carries its own placement, so its content starts at the identity. Inherited
    // shapes are in the space of the outer object and would be wrong here.
    at.place = at.rest = Mat4(1);
    at.shapes.clear();
    AddContent(node, at);
    Finish(object, node, std::move(recipe));
  }

  // Adds everything in a node; `at` already includes the node's placement.
  void AddContent(const ModelNode& node, Cursor at) {
    const Scope scope{at.scope, &node.colours, &node};
    at.scope = &scope;
    at.gloss = node.gloss.value_or(at.gloss);
    at.shade = node.shade.value_or(at.shade);
    if (node.seed) at.seed = *node.seed;
    if (!node.name.empty()) AddShapes(node.name, at);

    // The order matters: the model's bones must be in the recipe before the node's own parts can
    // name them.
    if (const FoundModel model = ModelOf(node); model.file) AddModel(model, node, at);
    for (const PartNode& part : node.parts) AddPart(part, at);
    if (node.walls)
      for (const PartNode& part : node.walls->Parts(node.source.Field("walls"))) AddPart(part, at);
    for (const ModelNode& below : node.nodes) AddNode(below, at);
  }

  // Each shape is applied in the node's own space: if a morph doubles a node at x = 2, a point at
  // x = 3 becomes 1 there, then 2, and ends at 4. Morphs are matched by index across the
  // surrounding nodes, and one that doesn't name this node leaves its matrix as it was.
  static void AddShapes(const std::string& name, Cursor& at) {
    for (const Scope* scope = at.scope; scope; scope = scope->outer) {
      if (!scope->node) continue;
      for (size_t i = 0; i < scope->node->morphs.size(); i++) {
        if (at.shapes.size() <= i) at.shapes.resize(i + 1, Mat4(1));
        if (const NodeShape* shape = scope->node->morphs[i].Find(name))
          at.shapes[i] *= at.place * Compose(shape->move, Euler(shape->turn), shape->scale.value) *
                          glm::inverse(at.place);
      }
    }
  }

  void AddModel(const FoundModel& model, const ModelNode& user, Cursor at) {
    // Counts the models around this one, not all models. Past the limit, the name joins the
    // missing ones, so ModelOf finds nothing for it from then on, and a model that includes itself
    // several times can't multiply the work at every level.
    if (++at.depth > kDeepestModel) {
      missingModels_.insert(user.model);
      return Fail(user.source, "the model \"" + user.model + "\" includes itself");
    }
    const Person* person = user.who.empty() ? nullptr : FindPerson(user.who, user.source);
    // The outermost colour wins, so this order lets the user's colours beat the person's, those
    // beat the variant's, and those the file's.
    const Scope personScope{at.scope, person ? &person->colours : nullptr};
    const Scope variantScope{&personScope, model.variant ? &model.variant->colours : nullptr};
    const Scope fileScope{&variantScope, &model.file->colours};
    at.scope = &fileScope;
    // The user's gloss and shade stop here; a model starts from its own or the defaults.
    at.gloss = model.file->gloss.value_or(kGloss);
    at.shade = model.file->shade.value_or(kShade);
    if (person) {
      at.bonePlaces = FindBody(person->body, person->source);
      if (at.naming == Naming::Bone) at.object->scale *= person->scale;
    }

    AddContent(*model.file, at);
    for (const PartNode* part : WornParts(person, user.wear, user.source)) AddPart(*part, at);
    if (!model.variant) return;
    at.place *= PlaceOf(*model.variant);
    AddContent(*model.variant, at);
  }

  void AddNode(const ModelNode& node, const Cursor& outer) {
    Vec3 position = node.at, turn = node.turn;
    if (!node.name.empty()) {
      // Noted before the check for hiding, or Build would report a hidden node as one that the
      // model lacks.
      metNames_.insert(node.name);
      for (const Scope* scope = outer.scope; scope; scope = scope->outer) {
        if (!scope->node) continue;
        if (std::ranges::count(scope->node->hide, node.name) > 0) return;
        // The loop goes on, so the outermost turn wins, and a `hide` further out still counts.
        if (const Vec3* wanted = scope->node->turns.Find(node.name)) turn = *wanted;
      }
      if (const Vec3* own = outer.bonePlaces ? outer.bonePlaces->Find(node.name) : nullptr) position = *own;
    }
    const Mat4 own = Compose(position, Euler(turn), node.scale.value);
    for (const CopySpot& spot : node.Spots()) {
      Cursor at = outer;
      at.place *= node.count ? PlaceOf(spot, own) : own;
      at.brightness *= spot.brightness;
      if (node.name.empty() || at.naming == Naming::Nothing) {
        AddContent(node, at);
        continue;
      }
      BuiltNode object = Placed(node.name, at.place);
      if (at.naming == Naming::Bone)
        FillBone(object, node, at);
      else
        FillObject(object, node, at);
      outer.object->children.push_back(std::move(object));
    }
  }

  // The order matters: `rest` takes in the placement before that is reset, and the bone is added
  // before the content, so it precedes the bones below it.
  void FillBone(BuiltNode& object, const ModelNode& node, Cursor at) {
    at.object = &object;
    at.rest *= at.place;
    at.place = Mat4(1);
    at.shapes.clear();
    GetOrAddBone(at, node.source);
    AddContent(node, at);
  }

  // The cursor's object becomes a bone when it is first needed as one.
  int GetOrAddBone(const Cursor& at, const JsonPlace& source) {
    if (at.object->bone >= 0) return at.object->bone;
    if (at.recipe->bones.size() == kMaxBones) {
      Fail(source, Concat("a skinned model has at most ", kMaxBones, " bones"));
      // Bone 0 exists by now, so the part still gets a valid index.
      return 0;
    }
    at.recipe->bones.push_back({at.object->name, at.rest});
    at.object->bone = int(at.recipe->bones.size()) - 1;
    return at.object->bone;
  }

  void AddPart(const PartNode& node, const Cursor& at) {
    std::optional<ModelPart> part = FormOf(node);
    if (!part || !glm::all(glm::greaterThan(part->half, kZero)))
      return Fail(node.source,
                  "a part needs a size as box, cylinder, capsule, ball, ring, blade, lathe, prism or leaves");
    if (part->kind == Kind::Lathe || part->kind == Kind::Prism) {
      part->outline =
          FindOutline(part->kind, part->kind == Kind::Lathe ? node.lathe : node.prism, node.source);
      if (!part->outline) return;
    }
    part->colour = ColourOf(node.colour, node, at);
    part->gloss = node.gloss.value_or(at.gloss);
    part->shade = part->kind == Kind::Ring ? 0 : node.shade.value_or(at.shade);
    part->glow = node.glow;
    // Needs the colour from above, which leaves without a `trimmed` colour share.
    if (node.leaves && !AddLeaves(*part, node, at)) return;

    if (!node.bone.empty()) {
      // A part that names a bone is placed in that bone's space, so the nodes around it don't move
      // it. The bone must already be in the recipe.
      const auto bone = std::ranges::find(at.recipe->bones, node.bone, &Recipe::Bone::name);
      if (bone == at.recipe->bones.end()) return Fail(node.source, "no bone is called \"" + node.bone + "\"");
      part->bone = uint8_t(bone - at.recipe->bones.begin());
    } else {
      part->place = at.place * part->place;
      if (at.naming == Naming::Bone) part->bone = uint8_t(GetOrAddBone(at, node.source));
    }
    part->picture = node.picture;
    for (const Mat4& shape : at.shapes) part->shapes.push_back(shape * part->place);
    at.recipe->parts.push_back(*std::move(part));
  }

  bool AddLeaves(ModelPart& part, const PartNode& node, const Cursor& at) {
    if (node.leaf * node.gap < kSmallestLeaf) {
      Fail(node.source, "leaves need a \"leaf\" size");
      return false;
    }
    // The recipe doesn't hold this part yet, so the size of its list is the part's index: the
    // first part uses the seed itself. Overflow just wraps round.
    part.leaves = {node.leaf,
                   node.count,
                   node.gap,
                   node.wild,
                   node.trimmed ? ColourOf(*node.trimmed, node, at) : part.colour,
                   at.seed + kSeedStride * uint32_t(at.recipe->parts.size())};
    // Shifts these points so that they count from the part's position: 3 becomes 2 for a part at
    // 1.
    for (const Scope* scope = at.scope; scope; scope = scope->outer)
      if (scope->node)
        for (const auto& [from, to, reach] : scope->node->done)
          part.leaves.done.push_back({from - Vec2(node.at), to - Vec2(node.at), reach});
    return true;
  }

  Rgb ColourOf(const Paint& paint, const PartNode& part, const Cursor& at) {
    const Rgb colour = Mixed(paint, at.scope, part.source);
    if (at.brightness == 1) return colour;
    // Colours are sRGB, so brightness needs the inverse power: 0.5 gives a factor of 0.73, which
    // takes 200 to 146. A negative value counts as 0, since its power would be NaN.
    const float factor = std::pow(std::max(at.brightness, 0.0f), 1 / kColourPower);
    return Rgb(glm::min(Vec3(colour) * factor + 0.5f, 255.0f));
  }

  Rgb Mixed(const Paint& paint, const Scope* scope, const JsonPlace& source) {
    const Rgb first = Named(paint.first, scope, source);
    return paint.second.empty() ? first : MixRgb(first, Named(paint.second, scope, source), paint.share);
  }

  // If several nodes define this colour, the outermost one wins. Names in its definition are looked up in the
  // palette only. ColourSet has already reported those that the palette lacks.
  Rgb Named(const std::string& name, const Scope* scope, const JsonPlace& source) {
    const Paint* decided = nullptr;
    for (const Scope* around = scope; around; around = around->outer)
      if (const Paint* paint = around->colours ? around->colours->Find(name) : nullptr) decided = paint;
    // Without a scope, the next lookup can't come back to a definition, so a colour that names
    // itself doesn't loop.
    if (decided) return Mixed(*decided, nullptr, source);
    if (const std::optional<Color> plain = ParseColour(name))
      return Rgb(Vec3(plain->r, plain->g, plain->b) * 255.0f + 0.5f);
    if (scope) Fail(source, "no colour is called \"" + name + "\"");
    return kMissingColour;
  }

  std::set<std::string> reported_, missingModels_;
  // Views of names in the model nodes, which must outlive the builder.
  std::set<std::string_view> metNames_;
};
}  // namespace

BuiltNode BuildNodes(const ModelNode& node, std::span<const ColourSet* const> outerColours) {
  // Sized in advance, as the scopes point to each other and must not move.
  std::vector<Scope> scopes(outerColours.size());
  const Scope* outer = nullptr;
  for (size_t i = 0; i < scopes.size(); i++) {
    scopes[i] = {outer, outerColours[i]};
    outer = &scopes[i];
  }
  return Builder().Build(node, outer);
}

std::vector<BuiltNode> PlaceCopies(const ModelNode& node) {
  // `step` is in the parent's space, whichever way the node is turned.
  const Mat4 own = PlaceOf(node);
  if (glm::determinant(own) == 0) return {};
  // Undoes the turn and scale that the caller applies later: for a node scaled by 2, an offset of
  // 4 is stored as 2.
  const glm::mat3 intoNode = glm::inverse(glm::mat3(own));
  // Without a slash, `find` gives npos and adding 1 wraps to 0, which keeps the whole name.
  // "tree/oak" gives "oak1", "oak2" and so on.
  const std::string name = node.model.substr(node.model.find('/') + 1);
  std::vector<BuiltNode> copies;
  for (const CopySpot& spot : node.Spots())
    copies.push_back({Concat(name, copies.size() + 1), intoNode * spot.offset, Euler(0, spot.yaw, 0),
                      Vec3(spot.size), spot.brightness});
  return copies;
}

}  // namespace engine
