/*
 * Checks how JSON and CSV text turns into live data: templates copied into scene objects, tuning
 * records, tables, labels and operations called by name. Tests put text at an address with
 * SetContent, load it through LoadNow, LoadAsset or OpenScene, and compare what comes out.
 * Mistakes are expected as messages that TakeErrors hands over, while the undamaged rest of the
 * data stays usable. Pet, Kennel and Bell describe their fields or calls to the engine, and the
 * Assets fixture registers types before a test body names one in its text.
 */
#include "engine/assets/assets.h"

#include <nlohmann/json.hpp>

#include "engine/assets/content.h"
#include "engine/assets/describe.h"
#include "engine/assets/table.h"
#include "engine/assets/template.h"
#include "support/game_test.h"
#include "support/probe.h"

namespace assets_test {

// The gap in the values, 0 and then 5, tells a value from a position in the list: code that mixed
// them up would take 开心 for 1.
enum class Mood { 平静, 开心 = 5 };
DESCRIBED_ENUM(Mood, 平静, 开心)

struct Pet {
  int id = 0;
  std::string name;
  Mood mood = Mood::平静;
  std::vector<float> steps;

  static void Describe(Type<Pet>& type) { type.Fields<&Pet::id, &Pet::name, &Pet::mood, &Pet::steps>(); }
};

struct Kennel : engine::Asset {
  uint64_t gold = 0;
  Color paint;
  std::optional<Vec3> door;
  OrderedMap<Mood, std::vector<Pet>> pets;

  // The order in this list is the order in which the fields are written as JSON. The round trip
  // test compares whole texts, so moving a field here breaks it.
  static void Describe(Type<Kennel>& type) {
    type.Fields<&Kennel::gold, &Kennel::paint, &Kennel::door, &Kennel::pets>();
  }
};

struct Bell : Component {
  // Adds to the sum instead of setting it, so that a call too many shows: 2 times 开心 gives 2 * 5 =
  // 10, and a second such call would give 20.
  void Ring(int times, Mood how) { rung += times * static_cast<int>(how); }
  static void Describe(Type<Bell>& type) { type.Calls<&Bell::Ring>(); }

  int rung = 0;
};

namespace {

using engine::LoadNow;
using engine::SetContent;

// Probe and Kennel are named by "type" in the JSON of the tests, so they must be listed. Bell is
// added from code and needs no row.
constexpr engine::TypeRow kTypes[] = {&engine::TypeOf<Probe>, &engine::TypeOf<Kennel>};

class Assets : public GameTestBase {
 protected:
  Assets() { engine::AddTypes(kTypes); }
};

// The first Probe of role.prefab changes the inherited one, and the second has no counterpart in
// the base and is added. Nodes are matched by name or path in the same way, so "arm/hand" moves a
// node that exists.
TEST_F(Assets, ATemplateLikeAnotherChangesOnlyWhatItSays) {
  SetContent("t/base.prefab", R"({"layer": "UI", "at": [1, 0, 0],
    "components": [{"type": "Probe", "number": 1, "node": "arm/hand"}],
    "nodes": [{"name": "arm", "nodes": [{"name": "hand"}]}, {"name": "hat"}, {"name": "bag"}]})");
  SetContent("t/tool.prefab",
             R"({"components": [{"type": "Probe", "node": "tip"}], "nodes": [{"name": "tip"}]})");
  SetContent("t/role.prefab", R"({"like": "t/base.prefab",  // a comment
    "components": [{"type": "Probe", "number": 2, "others": ["arm/hand/tool:Probe"]}, {"type": "Probe", "number": 3}],
    "nodes": [{"name": "hat", "remove": true}, {"name": "arm/hand", "at": [0, 1, 0]},
              {"like": "t/tool.prefab", "below": "hand"}, {"name": "twin"}, {"name": "twin"}]})");

  const SceneObject* role = Copy(LoadNow<Template>("t/role.prefab"));
  std::vector<std::string> names;
  for (const SceneObject* child : role->Children()) names.push_back(child->name);
  // The inherited order stays, without the removed hat, and new nodes follow. Two nodes called
  // twin in one file are two nodes; the second doesn't change the first.
  EXPECT_THAT(names, ElementsAre("arm", "bag", "twin", "twin"));
  EXPECT_EQ(role->name, "role");
  EXPECT_EQ(role->Layer(), 5);
  const std::vector<Probe*> probes = role->GetAll<Probe>();
  ASSERT_EQ(probes.size(), 2u);
  EXPECT_EQ(probes[0]->number, 2);
  // The base puts its root at (1, 0, 0) and role.prefab moves the hand to (0, 1, 0), which adds up
  // to (1, 1, 0). The path "arm/hand" comes from the base and must lead to the hand of this copy.
  EXPECT_EQ(probes[0]->node->Position(), Vec3(1, 1, 0));
  // The included node has no name of its own and is called tool after its file, which is why the
  // path runs through it.
  EXPECT_EQ(probes[0]->others.at(0)->node, role->FindChild("arm/hand/tool/tip"));
  // The base must still have arm, hat and bag: removing the hat from role.prefab may not touch the
  // template that others share.
  EXPECT_EQ(LoadNow<Template>("t/base.prefab")->Root()->ChildCount(), 3);
}

TEST_F(Assets, AMistakeNamesFileNodeAndFieldAndTheRestStands) {
  // Each row is spliced into a node called 门 and must give exactly one error. 3000000000 is a
  // whole number, but above 2147483647, the largest 32-bit int, so its message goes on to name a
  // range.
  const struct {
    const char* node;
    const char* error;
  } cases[] = {
      {R"("components": [{"type": "Nope"}])", "field components: expected a component of the table of types"},
      {R"("components": [{"type": "Probe", "number": "3"}])", "field Probe.number: expected a whole number"},
      {R"("components": [{"type": "Probe", "number": 3000000000}])",
       "field Probe.number: expected a whole number from"},
      {R"("components": [{"type": "Probe", "numbr": 3}])", "field Probe.numbr: Probe has no such field"},
      {R"("components": [{"type": "Probe", "node": "x"}])", "field Probe.node: expected the path of a node"},
      {R"("components": [{"type": "Probe", "others": ["good"]}])",
       "field Probe.others[0]: expected the path of a node with a Probe"},
      {R"("components": [{"type": "Probe", "spawns": "../x.prefab"}])",
       "field Probe.spawns: expected the address of a Template"},
      {R"("like": "missing.prefab")", "field like: expected the address of a Template"},
      {R"("at": [1, "two", 3])", "field at: expected a list of 3 numbers"},
      {R"("layer": "Sky")", "field layer: expected a layer"},
      {R"("nodes": 5)", "field nodes: expected a list"},
      {R"("postion": 5)", "field postion: a node has no such key"},
  };
  for (const auto& c : cases) {
    const SceneObject* root =
        Spawn(Concat(R"({"nodes": [{"name": "门", )", c.node, R"(}, {"name": "good"}]})"));
    // The sibling "good" and the faulty node itself both survive, so a mistake costs no more than
    // the field or component it is in.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(Concat("spawned.prefab, node 门, ", c.error))));
    EXPECT_EQ(root->ChildCount(), 2) << c.node;
  }
}

// A missing reference is no error while loading, as nobody may ever use it. It must remember its
// origin instead, even through two copies, so that the exception on first use can name file, node
// and field.
TEST_F(Assets, AReferenceThatAFileLeavesOutIsNamedOnceItIsUsed) {
  SetContent("t/gate.prefab", R"({"nodes": [{"name": "门", "components": [{"type": "Probe"}]}]})");
  const Ref<SceneObject> gate = Copy(Copy(LoadNow<Template>("t/gate.prefab")));
  const Ref<SceneObject> node = gate->Child(0)->Need<Probe>()->node;
  EXPECT_FALSE(node);
  const std::function<void()> uses[] = {[&] { node->Position(); }, [&] { Copy(node, gate)->Position(); }};
  for (const auto& use : uses) {
    EXPECT_THAT(use, testing::ThrowsMessage<std::runtime_error>(HasSubstr(
                         "a SceneObject that is left out in t/gate.prefab, node 门, field Probe.node")));
  }
}

TEST_F(Assets, JsonIsReadAsTheLibraryReadsIt) {
  for (const char* text :
       {"7", "[]", "{}", R"({"z": 1, "a": [-2, 2.5, null, {"z": {}}, [[], true]], "m": "草"})",
        R"({"a": {"b": 1}, /* again */ "c": 2, "a": [3]})"}) {
    // The last two arguments let the library throw on errors and skip comments. Comparing dumps
    // also settles which value wins when a key such as "a" comes twice.
    EXPECT_EQ(engine::ParseJson(text, {})->dump(), engine::Json::parse(text, nullptr, true, true).dump());
  }
  // In turn: no value at all, text after the value, a number too large for a double, and brackets
  // that don't match.
  for (const char* text : {"", "{} 1", "[1e999]", R"({"a": [1}})"}) {
    EXPECT_FALSE(engine::ParseJson(text, {})) << text;
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken JSON")));
  }
}

TEST_F(Assets, FilesThatAreBrokenMissingOrIncludeThemselvesAreReported) {
  SetContent("cut.prefab", "{\n\"name\": \"a\",\n\"nodes\": [{");
  // Lists nested 50,000 deep must end in an error message; a parser that recursed without a limit
  // could run out of stack.
  SetContent("deep.prefab", std::string(50'000, '[') + std::string(50'000, ']'));
  SetContent("a.prefab", R"({"nodes": [{"like": "b.prefab"}, {"name": "own"}]})");
  SetContent("b.prefab", R"({"like": "a.prefab"})");
  // Probe is a registered type, but a component, so it can't be the type of an asset file.
  SetContent("odd.asset", R"({"type": "Probe"})");

  EXPECT_FALSE(LoadNow<Template>("cut.prefab"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("cut.prefab: broken JSON: parse error at line 3")));
  EXPECT_FALSE(LoadNow<Template>("deep.prefab"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("nested too deeply")));
  EXPECT_FALSE(engine::LoadAnyNow("odd.asset"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("odd.asset, field type: expected a tuning record")));
  // The circle is cut where a.prefab would come round again, and what stands beside it, the node
  // "own", is kept.
  EXPECT_TRUE(LoadNow<Template>("a.prefab")->Root()->FindChild("own"));
  EXPECT_THAT(TakeErrors(), testing::Contains("a.prefab includes itself: a.prefab -> b.prefab -> a.prefab"));

  // A scene that can't be found must leave the present one as it is, so this object has to outlive
  // the failed OpenScene.
  const Ref<SceneObject> standing = SceneObject::Create("standing");
  OpenScene("Nowhere");
  EXPECT_THAT(TakeErrors(), ElementsAre("scenes/Nowhere.scene: there is no such file"));
  EXPECT_TRUE(standing);
}

TEST_F(Assets, RecordsSurviveTheWayThroughJsonInTheirOrder) {
  // The number is 2^64 - 1, which a double would round. 开心 comes before 平静 although its value is
  // larger, so a map sorted by its keys would fail.
  const std::string text =
      R"({"gold":18446744073709551615,"paint":[1.0,0.5,0.0,1.0],"door":[0.1,2.0,3.0],"pets":{)"
      R"("开心":[{"id":-1,"name":"狗","mood":"开心","steps":[0.29]}],"平静":[]}})";
  // A catalog holds several assets in one file, each at an address below the catalog's folder.
  // substr(1) drops the opening brace of the text so that "type" can be put in front of its
  // fields.
  SetContent("k/catalog.json", Concat(R"({"a.asset": {"type": "Kennel", )", text.substr(1),
                                      R"(, "b.asset": {"like": "k/a.asset", "gold": 1, "door": null}})"));
  EXPECT_EQ(engine::ToJsonText(*LoadNow<Kennel>("k/a.asset")), text);
  const auto b = LoadNow<Kennel>("k/b.asset");
  EXPECT_EQ(b->gold, 1u);
  // Null in b.asset empties the door that a.asset set, while pets, which it doesn't mention, is
  // inherited with both keys.
  EXPECT_FALSE(b->door);
  EXPECT_EQ(b->pets.size(), 2);
  EXPECT_EQ(*engine::FieldByName<uint64_t>(*b, "gold"), 1u);
  // The type asked for must be that of the field: an int pointer to a uint64_t would read half of
  // it.
  EXPECT_EQ(engine::FieldByName<int>(*b, "gold"), nullptr);
  EXPECT_EQ(engine::ParseEnum<Mood>("5"), Mood::开心);
  EXPECT_EQ(engine::ParseEnum<Mood>("生气"), std::nullopt);
}

TEST_F(Assets, TablesAreReadAsSpreadsheetsWriteThem) {
  // The text has a byte order mark, Windows line ends, a quoted cell with a comma, doubled quotes
  // and a line break, and an empty line that makes no record. The mark must not become part of the
  // first column's name.
  SetContent("pets.csv",
             "\xEF\xBB\xBFid,name,mood,steps\r\n1,\"a, \"\"b\"\"\nc\",开心,\"5, 10\"\r\n\r\n2,007,,\r\n");
  const std::vector<Pet> pets = LoadNow<engine::Table>("pets.csv")->Records<Pet>();
  ASSERT_EQ(pets.size(), 2u);
  EXPECT_EQ(pets[0].name, "a, \"b\"\nc");
  EXPECT_EQ(pets[0].mood, Mood::开心);
  EXPECT_THAT(pets[0].steps, ElementsAre(5, 10));
  // The zeros survive because the column is text; read as a number first, the name would become 7.
  EXPECT_EQ(pets[1].name, "007");
  EXPECT_THAT(pets[1].steps, IsEmpty());
}

// Rows are counted from 1 with the header as row 1. The open quote in row 4 must not swallow the
// rows below it, or the last pet would be lost. Errors in the shape of the table come before those
// in its fields.
TEST_F(Assets, ABrokenTableNamesRowAndColumnAndKeepsItsGoodRows) {
  SetContent("pets.csv", "id,name,mood\n1,a\nx,b,平静\n3,\"c,平静\n4,d,生气\n5,e,开心");
  const std::vector<Pet> pets = LoadNow<engine::Table>("pets.csv")->Records<Pet>();
  EXPECT_THAT(TakeErrors(),
              ElementsAre("pets.csv, row 2: expected 3 cells, found 2", HasSubstr("pets.csv, row 4: a quote"),
                          "pets.csv, row 1, column steps: this column is missing",
                          "pets.csv, row 3, column id: expected a whole number, found \"x\"",
                          "pets.csv, row 5, column mood: expected one of 平静, 开心, found \"生气\""));
  EXPECT_EQ(pets.back().id, 5);
}

TEST_F(Assets, LookupsGiveTheUnionOfLabelsAndAddresses) {
  for (const char* address : {"l/a.prefab", "l/sub/b.prefab", "l/sub/c.prefab"}) SetContent(address, "{}");
  SetContent("labels.json", R"({"one": ["l/sub/c.prefab", "l/sub/"]})");
  const std::string keys[] = {"unknown", "one", "l/a.prefab", "l/sub/b.prefab"};
  // A label may list a folder, written with a slash at the end. "one" gives c, then b from the
  // folder, where c is dropped as a repeat; the address of a follows, and b is known already. The
  // unknown key adds nothing.
  EXPECT_THAT(engine::FindAddresses(keys), ElementsAre("l/sub/c.prefab", "l/sub/b.prefab", "l/a.prefab"));
}

TEST_F(Assets, EqualLoadsAreJoinedAndUnusedAssetsAreTrimmedLater) {
  for (const bool inBackground : {false, true}) {
    Relaunch();
    if (inBackground) engine::detail::StartAssets(true);
    SetContent("a.prefab", "{}");
    std::vector<std::shared_ptr<engine::Asset>> got;
    for (const char* address : {"a.prefab", "a.prefab", "missing.prefab"}) {
      engine::LoadAsset(address, [&](std::shared_ptr<engine::Asset> asset) { got.push_back(asset); });
    }
    // Callbacks wait for a later frame, even for a file that is quick to load, so callers can rely
    // on LoadAsset returning first.
    EXPECT_THAT(got, IsEmpty());
    // Without the background the three loads must be done within one frame. With it the limit is
    // generous, as the time a thread needs is not measured in frames.
    ASSERT_TRUE(RunUntil([&] { return got.size() == 3; }, inBackground ? 1e5f : kFrame));
    EXPECT_TRUE(got[0]);
    EXPECT_EQ(got[0], got[1]);
    EXPECT_FALSE(got[2]);
    EXPECT_THAT(TakeErrors(), ElementsAre("missing.prefab: there is no such file"));

    // A weak pointer watches the asset without keeping it alive, and clearing the list drops the
    // test's own owners, so that the cache alone decides. One trim must spare it and three must
    // not.
    const std::weak_ptr<engine::Asset> cached = got[0];
    got.clear();
    engine::TrimCaches();
    EXPECT_FALSE(cached.expired());
    engine::TrimCaches();
    engine::TrimCaches();
    EXPECT_TRUE(cached.expired());
  }
}

// Loading parts first could wait forever when a.prefab and b.prefab each wait for the other. The
// load must finish within a frame all the same.
TEST_F(Assets, ALoadTakesItsPartsFirstEvenIfTheyIncludeEachOther) {
  SetContent("whole.prefab", R"({"nodes": [{"name": "near", "like": "part.prefab"}, {"like": "a.prefab"}]})");
  SetContent("part.prefab", R"({"nodes": [{"name": "inner"}]})");
  SetContent("a.prefab", R"({"like": "b.prefab"})");
  SetContent("b.prefab", R"({"like": "a.prefab"})");
  std::shared_ptr<engine::Asset> whole;
  engine::LoadAsset("whole.prefab", [&](std::shared_ptr<engine::Asset> asset) { whole = asset; });
  ASSERT_TRUE(RunUntil([&] { return whole != nullptr; }, kFrame));

  EXPECT_TRUE(engine::AssetAs<Template>(whole)->Root()->FindChild("near/inner"));
  // a.prefab needs b.prefab, so b.prefab is loaded first, and the error names it.
  EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("b.prefab includes itself")));
}

TEST_F(Assets, OperationsAreCalledByNameWithCheckedArguments) {
  Bell* bell = SceneObject::Create("bell")->Add<Bell>();
  // Arguments are converted to the parameter types: the double 2.0 becomes the int 2, and the text
  // becomes the Mood of that name.
  const std::any fitting[] = {2.0, "开心"};
  EXPECT_TRUE(engine::CallByName(bell->Object(), "Ring", fitting));
  EXPECT_FALSE(engine::CallByName(bell->Object(), "Knock"));
  const std::any wrong[] = {"two", 5};
  engine::CallByName(bell, "Ring", wrong);
  engine::CallByName(bell, "Ring");
  // Still the 2 * 5 of the first call: neither the wrong arguments nor the missing ones reached
  // Ring.
  EXPECT_EQ(bell->rung, 10);
  EXPECT_THAT(TakeErrors(),
              ElementsAre(HasSubstr("expected an argument"), "bell: expected 2 arguments, found 0"));
}

}  // namespace
}  // namespace assets_test
