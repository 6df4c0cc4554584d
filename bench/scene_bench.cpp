#include "bench.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"

namespace scene_bench {

constexpr int kMany = 10'000;
constexpr int kTemplateNodes = 500;
constexpr int kBranches = 4;

struct Counter : Component {
  static void Describe(Type<Counter>& type) { type.Fields<&Counter::sum, &Counter::target>(); }
  void OnFrame() override { sum += 1; }

  float sum = 0;
  Ref<SceneObject> target;
};

namespace {

// The simplest scene: a tree of heap nodes that is always traversed completely.
struct PlainBehaviour {
  virtual ~PlainBehaviour() = default;
  virtual void OnFrame() { sum += 1; }
  virtual std::unique_ptr<PlainBehaviour> Clone() const { return std::make_unique<PlainBehaviour>(*this); }

  float sum = 0;
};

struct PlainNode {
  void Place(const engine::Mat4& above) {
    world = above * engine::Compose(position, rotation, scale);
    for (const auto& child : children) child->Place(world);
  }
  std::unique_ptr<PlainNode> Clone() const {
    auto copy = std::make_unique<PlainNode>(name, position, rotation, scale);
    for (const auto& behaviour : behaviours) copy->behaviours.push_back(behaviour->Clone());
    for (const auto& child : children) copy->children.push_back(child->Clone());
    return copy;
  }

  std::string name = "node";
  Vec3 position = kRight;
  Quat rotation = kNoRotation;
  Vec3 scale = kOne;
  engine::Mat4 world{1};
  std::vector<std::unique_ptr<PlainBehaviour>> behaviours;
  std::vector<std::unique_ptr<PlainNode>> children;
};

// The same tree as SceneObjects and as PlainNodes, with one behaviour per node.
struct Trees {
  explicit Trees(int count) {
    for (int i = 0; i < count; ++i) {
      ours.push_back(SceneObject::Create("node", i > 0 ? ours[(i - 1) / kBranches] : nullptr));
      ours[i]->SetLocalPosition(kRight);
      ours[i]->Add<Counter>()->target = ours[0];
    }
    for (int i = 0; i < count; ++i) {
      plain.push_back(i > 0 ? plain[(i - 1) / kBranches]->children.emplace_back(new PlainNode).get()
                            : &plainRoot);
      plain[i]->behaviours.push_back(std::make_unique<PlainBehaviour>());
    }
  }

  BenchGame game;
  std::vector<SceneObject*> ours;
  PlainNode plainRoot;
  std::vector<PlainNode*> plain;
};

void TenThousandOnFrame(benchmark::State& state) {
  Trees trees(kMany);
  std::vector<PlainBehaviour*> flatList;
  for (const PlainNode* node : trees.plain) flatList.push_back(node->behaviours[0].get());
  Compare(
      state, [&] { trees.game.Frame(); },
      [&] {
        for (PlainBehaviour* behaviour : flatList) behaviour->OnFrame();
      });
}
BENCHMARK(TenThousandOnFrame);

// Times moving one node and then reading every world matrix. Node 0 is the root; node 5 has about a
// seventh of the tree below it.
void MovingTree(benchmark::State& state) {
  Trees trees(kMany);
  const size_t moving = state.range();
  float x = 0;
  Compare(
      state,
      [&] {
        ++x;
        trees.ours[moving]->SetLocalPosition({x, 0, 0});
        for (const SceneObject* node : trees.ours) benchmark::DoNotOptimize(node->Position());
      },
      [&] {
        trees.plain[moving]->position.x = x;
        trees.plainRoot.Place(engine::Mat4(1));
        for (const PlainNode* node : trees.plain) benchmark::DoNotOptimize(Vec3(node->world[3]));
      });
}
BENCHMARK(MovingTree)->Arg(0)->Arg(5);

// Unlike PlainNode, the engine also wakes the copy, redirects references and runs the frame that frees it.
void CopyFiveHundredNodes(benchmark::State& state) {
  Trees trees(kTemplateNodes);
  trees.ours[0]->SetActive(false);
  Compare(
      state,
      [&] {
        SceneObject* copy = Copy(trees.ours[0]);
        copy->SetActive(true);
        DestroyNow(copy);
        trees.game.Frame();
      },
      [&] { benchmark::DoNotOptimize(trees.plainRoot.Clone()); });
}
BENCHMARK(CopyFiveHundredNodes);

}  // namespace
}  // namespace scene_bench
