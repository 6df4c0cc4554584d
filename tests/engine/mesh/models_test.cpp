/*
 * Tests that model files, characters and prefabs become scene objects with the right meshes,
 * children and colours. Tests write nodes as JSON, build them with Spawn(), and inspect the result
 * through the helpers of ModelsTest. Two sweeps build the listed models, people and garments and
 * check their bounds with ExpectSound(). The others put small files in place with SetContent() and
 * check mistakes, colours, inheritance and repeated copies.
 */
#include "engine/mesh/models.h"

#include <nlohmann/json.hpp>

#include "engine/assets/content.h"
#include "engine/graphics/renderer.h"
#include "engine/mesh/model_library.h"
#include "support/game_test.h"

namespace engine {
namespace {

class ModelsTest : public GameTestBase {
 protected:
  static const SharedMesh& MeshOf(const SceneObject* object) { return object->Need<Renderer>()->GetMesh(); }

  // Looks only at the object's own mesh, not at its children. The colour must be one that
  // ParseColour() knows, because its result is used unchecked. A vertex stores its colour as three
  // bytes, which are packed into one number for the comparison.
  static bool Shows(const SceneObject* object, std::string_view colour) {
    const Color wanted = *ParseColour(colour);
    return std::ranges::any_of(MeshOf(object)->Data().vertices, [&](const Vertex& vertex) {
      return Color::Hex(vertex.red << 16 | vertex.green << 8 | vertex.blue) == wanted;
    });
  }

  static std::vector<std::string> ChildNames(const SceneObject* object) {
    std::vector<std::string> names;
    for (const SceneObject* child : object->Children()) names.push_back(child->name);
    return names;
  }

  // A mesh's bounds are known before its vertices are created. They must enclose all vertices, without much
  // spare room.
  static void ExpectSound(const Renderer& renderer) {
    const Mesh& mesh = *renderer.GetMesh();
    const auto* skinned = dynamic_cast<const SkinnedMeshRenderer*>(&renderer);
    std::vector<Mat4> bones;
    for (size_t i = 0; i < mesh.Bones().size(); i++) {
      ASSERT_TRUE(skinned->Bones().at(i));
      // Vertices of a skinned mesh are stored relative to their bone. This matrix takes them
      // through the world into the object's own space, in which the bounds are given.
      bones.push_back(glm::inverse(renderer.Object()->WorldMatrix()) * skinned->Bones()[i]->WorldMatrix());
    }
    std::optional<Bounds> found;
    for (const Vertex& vertex : mesh.Data().vertices) {
      const Vec3 point = skinned ? Vec3(bones.at(vertex.bone) * Vec4(vertex.position, 1)) : vertex.position;
      // Starting with the first vertex, not with an empty box at zero, keeps the origin out of the
      // bounds unless the mesh reaches it.
      if (!found) found = Bounds{point, point};
      found->Include(point);
      // The reach of a bone is the greatest distance of its vertices from it, with 0.01 to spare.
      if (skinned && Length(vertex.position) > mesh.Bones()[vertex.bone].reach + 0.01f) FAIL() << "reach";
    }
    ASSERT_TRUE(found);
    // Room is what the told bounds have beyond the found ones, on both sides of each axis. A
    // vertex may stick out by 0.03 at most, and the spare room grows with the diagonal: for a cube
    // of 1 it may be 0.06 + 0.1 * 1.73 = 0.23.
    const Bounds& told = mesh.LocalBounds();
    for (int axis = 0; axis < 3; axis++)
      for (const float room : {told.max[axis] - found->max[axis], found->min[axis] - told.min[axis]}) {
        EXPECT_GT(room, -0.03f) << "axis " << axis;
        EXPECT_LT(room, 0.06f + 0.1f * Length(told.Size())) << "axis " << axis;
      }
    EXPECT_LE(mesh.Coarse().vertices.size(), mesh.Data().vertices.size());
  }

  void ExpectBuilds(const Json& node) {
    // Adds the node to each failure message, since one test builds hundreds of them.
    SCOPED_TRACE(node.dump());
    SceneObject* object = Spawn(node.dump());
    const std::vector<Renderer*> renderers = object->GetAllInChildren<Renderer>();
    EXPECT_THAT(renderers, testing::Not(IsEmpty()));
    for (const Renderer* renderer : renderers) ExpectSound(*renderer);
    // Taking the errors here ties them to this node and not to the next one.
    EXPECT_THAT(TakeErrors(), IsEmpty());
    DestroyNow(object);
  }
};

TEST_F(ModelsTest, EveryModelAndVariantBuilds) {
  const std::vector<std::string> names = ModelNames();
  // Without this check an empty list of names would pass the loop. The character is left to the
  // next test, which gives it a person or a garment.
  EXPECT_GT(names.size(), 300u);
  for (const std::string& name : names)
    if (name != "character") ExpectBuilds({{"model", name}});
}

TEST_F(ModelsTest, EveryPersonAndGarmentBuilds) {
  const auto people = ReadContentJson("models/people.json"), clothes = ReadContentJson("models/clothes.json");
  for (const auto& [who, person] : people->items()) ExpectBuilds({{"model", "character"}, {"who", who}});
  for (const auto& [name, parts] : clothes->items())
    ExpectBuilds({{"model", "character"}, {"wear", Json::array({name})}});
}

TEST_F(ModelsTest, MistakesAreNamedAndTheRestIsBuilt) {
  // A model is called by its file name without the folder, so this file includes itself, and
  // twice. The cases below expect exactly one message for each, so the second inclusion must not
  // be reported again.
  SetContent("models/test/loop.json", R"({"nodes": [{"model": "loop"}, {"model": "loop"}]})");
  SetContent("models/test/typo.json", R"({"parts": [{"box": [1, 1, 1], "colour": "mint", "egde": 0.1}]})");
  SetContent("models/test/shapeless.json", R"({"parts": [{"colour": "mint"}]})");
  SetContent("models/test/vase.json",
             R"({"parts": [{"lathe": "urn", "size": [1, 1, 1], "colour": "mint"}]})");
  // Three copies of the same wrong part still make one message.
  SetContent("models/test/row.json",
             R"({"nodes": [{"count": 3, "parts": [{"ball": [1, 1, 1], "colour": "mauve"}]}]})");
  SetContent("models/test/faded.json", R"({"colours": {"paint": "mauve"}})");
  // This replaces all styles, which leaves lv1 as the only one and makes lv9 unknown.
  SetContent("models/styles.json", R"({"lv1": {"wood": "mauve"}})");
  // A string in a garment's list names another garment. No sash is defined here, so robe fails at
  // its entry [0].
  SetContent("models/clothes.json",
             R"({"scarf": [{"bone": "head", "ball": [1, 1, 1], "colour": "mauve"}], "robe": ["sash"]})");
  const std::pair<std::string, std::string> cases[] = {
      {R"("model": "teapot")", "teapot"},
      {R"("model": "tree/upside")", "tree/upside"},
      {R"("model": "tree")", "only its variants"},
      {R"("model": "loop")", "includes itself"},
      {R"("model": "typo")", "models/test/typo.json, field parts[0].egde"},
      {R"("model": "lamp", "hide": ["bulb"])", "bulb"},
      {R"("model": "lamp", "colours": "lv1")", "models/styles.json, node lv1, field wood"},
      {R"("model": "lamp", "colours": "lv9")", "lv9"},
      {R"("model": "character", "who": "nobody")", "nobody"},
      {R"("model": "character", "wear": ["cape"])", "cape"},
      {R"("model": "character", "wear": ["scarf"])", "models/clothes.json, node scarf, field [0]: no colour"},
      {R"("model": "character", "wear": ["robe"])", "models/clothes.json, node robe, field [0]: no garment"},
      {R"("model": "row")", "models/test/row.json, field nodes[0].parts[0]: no colour is called \"mauve\""},
      {R"("model": "faded")", "models/test/faded.json, field colours.paint: no colour is called \"mauve\""},
      {R"("model": "shapeless")", "models/test/shapeless.json, field parts[0]: a part needs a size"},
      {R"("model": "vase")", "models/test/vase.json, field parts[0]: no outline"},
  };
  for (const auto& [keys, word] : cases) {
    // The navy box stands beside the faulty keys in the same node, so it shows whether the rest of
    // the node is still built.
    SceneObject* object = Spawn(R"({"parts": [{"box": [1, 1, 1], "colour": "navy"}], )" + keys + "}");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(word))) << keys;
    EXPECT_TRUE(Shows(object, "navy")) << keys;
  }
}

TEST_F(ModelsTest, NamedNodesBecomeChildrenAndEqualMeshesAreShared) {
  const SceneObject* table = Spawn(R"({"model": "餐桌/lv1", "layer": "Player"})");
  ASSERT_THAT(ChildNames(table), ElementsAre("chair", "chair"));
  // The children take over the layer that was given to the table.
  EXPECT_EQ(table->Child(1)->Layer(), table->Layer());
  EXPECT_EQ(MeshOf(table->Child(0)), MeshOf(table->Child(1)));
  // The position is not part of a mesh, so a moved table shares it, while other colours need a
  // mesh of their own.
  EXPECT_EQ(MeshOf(table), MeshOf(Spawn(R"({"model": "餐桌/lv1", "at": [3, 0, 0]})")));
  EXPECT_NE(MeshOf(table), MeshOf(Spawn(R"({"model": "餐桌/lv1", "colours": "lv3"})")));

  const SceneObject* merged = Spawn(R"({"model": "餐桌/lv1", "merge": true})");
  EXPECT_EQ(merged->ChildCount(), 0);
  // Merged, the chairs are part of the table's mesh, so it must reach as far along x as the
  // separate chair does. Both tables stand at the origin, so local and world bounds can be
  // compared.
  EXPECT_NEAR(MeshOf(merged)->LocalBounds().max.x, table->Child(1)->Need<Renderer>()->WorldBounds().max.x,
              1e-4);
  // Names are matched as a whole: hiding left does not hide left_door.
  EXPECT_THAT(ChildNames(Spawn(R"({"model": "墙壁/lv1", "hide": ["left", "right_door"]})")),
              ElementsAre("back", "left_door", "right"));
}

TEST_F(ModelsTest, TheOutermostColourDecidesAlsoAcrossFiles) {
  SetContent("models/test/cart.json",
             R"({"colours": {"paint": "coral"}, "parts": [{"box": [1, 1, 1], "colour": "paint"}]})");
  SetContent("van.prefab", R"({"model": "cart", "colours": {"paint": "mint"}})");
  EXPECT_TRUE(Shows(Spawn(R"({"model": "cart"})"), "coral"));
  EXPECT_TRUE(Shows(Spawn(R"({"like": "van.prefab"})"), "mint"));
  // The navy of yard must win over pink, set on the node itself, and over mint, set in the prefab.
  // The coral in cart.json counts only when nothing further out sets paint.
  const SceneObject* yard = Spawn(R"({"colours": {"paint": "navy"}, "nodes": [
      {"model": "cart", "colours": {"paint": "pink"}}, {"like": "van.prefab"}]})");
  for (const SceneObject* cart : yard->Children()) {
    EXPECT_TRUE(Shows(cart, "navy"));
    EXPECT_FALSE(Shows(cart, "pink") || Shows(cart, "mint"));
  }
}

TEST_F(ModelsTest, LikeChangesTheModelAndKeepsWhatIsAttachedToIt) {
  SetContent("tall.prefab", R"({"model": "character", "who": "owner_7", "nodes": [
      {"name": "tool", "below": "hand.R", "model": "hammer/1", "nodes": [{"name": "head", "tag": "Player"}]}]})");
  // The tool has the same name and bone as in tall.prefab, so it changes that tool instead of
  // adding a second one.
  const SceneObject* small = Spawn(R"({"like": "tall.prefab", "who": "owner_3", "nodes": [
      {"name": "tool", "below": "hand.R", "model": "hammer/3"}]})");

  EXPECT_NEAR(small->LocalScale().x, 0.9f, 1e-5);
  EXPECT_EQ(MeshOf(small), MeshOf(Spawn(R"({"model": "character", "who": "owner_3"})")));
  // One skeleton is left, and the tool hangs from a bone, so it is not a direct child.
  EXPECT_THAT(ChildNames(small), ElementsAre("skeleton"));
  for (const SceneObject* bone : small->Need<SkinnedMeshRenderer>()->Bones())
    EXPECT_TRUE(bone->IsWithin(small));
  const SceneObject* tool = small->NeedInChildren("hand.R")->Child(0);
  // The prefab's head node is joined with the hammer's own head: a single child that has the tag
  // from the prefab and the mesh of the new hammer.
  ASSERT_THAT(ChildNames(tool), ElementsAre("head"));
  EXPECT_EQ(tool->Child(0)->tag, "Player");
  EXPECT_EQ(MeshOf(tool->Child(0)), MeshOf(Spawn(R"({"model": "hammer/3"})")->Child(0)));

  // The chairs belong to the table's model and were not attached by the prefab, so they go when
  // the model is replaced.
  SetContent("table.prefab", R"({"model": "餐桌/lv1"})");
  EXPECT_EQ(Spawn(R"({"like": "table.prefab", "model": "lamp"})")->ChildCount(), 0);
}

TEST_F(ModelsTest, CopiesStepInTheParentsSpaceWhetherMergedOrNot) {
  // The step ignores the node's own turn and scale: the third copy lies at (1, 0, 0) + 2 * (0, 0,
  // 5) = (1, 0, 10). Turned and doubled, the row would run along x with gaps of 10.
  const std::string row = R"("at": [1, 0, 0], "turn": [0, 90, 0], "scale": 2, "count": 3, "step": [0, 0, 5])";
  const SceneObject* posts = Spawn(R"({"model": "fence/post", )" + row + "}");
  ASSERT_EQ(posts->ChildCount(), 3);
  EXPECT_LT(Distance(posts->Child(2)->Position(), {1, 0, 10}), 1e-4);

  const float end = posts->Child(2)->Need<Renderer>()->WorldBounds().max.z;
  // Merged copies have no positions to check, so the far end of the row is compared instead.
  const SceneObject* merged = Spawn(R"({"model": "fence/post", "merge": true, )" + row + "}");
  EXPECT_NEAR(merged->Need<Renderer>()->WorldBounds().max.z, end, 1e-4);

  // With copy, the whole inner node is repeated, so each copy has the tag.
  const SceneObject* tagged = Spawn(R"({"copy": {"model": "fence/post", "tag": "Player"}, )" + row + "}");
  ASSERT_EQ(tagged->ChildCount(), 3);
  EXPECT_EQ(tagged->Child(2)->tag, "Player");
  EXPECT_LT(Distance(tagged->Child(2)->Position(), {1, 0, 10}), 1e-4);
}

TEST_F(ModelsTest, ScatteredCopiesKeepApartAndOutOfRectangles) {
  // The excluded rectangle covers the half up to x = 3, so all 12 cans must fit into the other 3 x
  // 6 units.
  const SceneObject* litter = Spawn(R"({"model": "garbage/can", "from": [0, 0], "to": [6, 6], "count": 12,
                                        "apart": 0.8, "without": [[0, 0, 3, 6]]})");
  // Full count is required, so keeping apart must not cost any copies.
  ASSERT_EQ(litter->ChildCount(), 12);
  for (const SceneObject* one : litter->Children()) {
    EXPECT_GT(one->Position().x, 3);
    for (const SceneObject* other : litter->Children())
      EXPECT_TRUE(one == other || Distance(one->Position(), other->Position()) >= 0.8f);
  }
}

}  // namespace
}  // namespace engine
