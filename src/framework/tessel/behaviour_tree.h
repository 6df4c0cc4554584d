// Behaviour trees. Selectors try their children in order, and the first task whose conditions hold runs for
// its duration.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/engine_names.h"

namespace Tessel::BehaviourTree {

enum class NodeState { next, back, running };
enum class ConditionType { noCondition, hasCondition };
enum ConditionEnum { foundOpponent, MoveToTest };  // the conditions in the sample tree of createBT1

using ConditionEventHandler = std::function<bool()>;

class BehaviourTreeBaseNode : public std::enable_shared_from_this<BehaviourTreeBaseNode> {
 public:
  using Shared = std::shared_ptr<BehaviourTreeBaseNode>;

  explicit BehaviourTreeBaseNode(std::string name = "noNameNode") : nodeName(std::move(name)) {}
  virtual ~BehaviourTreeBaseNode() = default;

  Shared addNode(std::vector<Shared> nodes);  // replaces its children
  Shared setCondition(int number);
  Shared setConditionFunc(ConditionEventHandler func);

  // Both return the node to continue with; null when the root has no more children to try.
  BehaviourTreeBaseNode* check();
  virtual BehaviourTreeBaseNode* BehaviourCheck() = 0;

  std::string nodeName;
  int loopIdx = 0;  // number of the last pass in which it was checked
  BehaviourTreeBaseNode* parentNode = nullptr;
  std::vector<Shared> childrenNodes;
  NodeState nodeState = NodeState::next;
  ConditionType conditionType = ConditionType::noCondition;
  int conditionEnum = -999;

 protected:
  BehaviourTreeBaseNode* TryChildren();

 private:
  BehaviourTreeBaseNode* GoBack();

  ConditionEventHandler _conditionFunc;
  size_t currIdx = 0;  // the child to try next
};

class RootNode : public BehaviourTreeBaseNode {
 public:
  using BehaviourTreeBaseNode::BehaviourTreeBaseNode;
  BehaviourTreeBaseNode* BehaviourCheck() override { return TryChildren(); }
};

class CompositeNode : public BehaviourTreeBaseNode {
 public:
  using BehaviourTreeBaseNode::BehaviourTreeBaseNode;
  BehaviourTreeBaseNode* BehaviourCheck() override { return this; }
};

class SelectNode : public CompositeNode {
 public:
  using CompositeNode::CompositeNode;
  BehaviourTreeBaseNode* BehaviourCheck() override { return TryChildren(); }
};

class TaskNode : public BehaviourTreeBaseNode {
 public:
  using BehaviourTreeBaseNode::BehaviourTreeBaseNode;
  Shared setDuration(float seconds);
  BehaviourTreeBaseNode* BehaviourCheck() override;

  float duration = 0;
};

struct NodeData {
  NodeState nodeState = NodeState::next;
  BehaviourTreeBaseNode* node = nullptr;
};

struct BTDebug {
  static void Debug(std::string_view message) { Log(message); }
};

// Runs one tree: `begin` starts a routine that steps it until this object is destroyed.
class BehaviourTreeSingle {
 public:
  BehaviourTreeSingle() = default;
  BehaviourTreeSingle(const BehaviourTreeSingle&) = delete;
  ~BehaviourTreeSingle();

  void addRootNode(BehaviourTreeBaseNode::Shared node);
  void setConditionFunc(ConditionEventHandler func, int number);  // throws when the number is taken
  // Sets the condition functions of all nodes below `node` (by default the root), according to their
  // condition numbers.
  void conditionRegisterToNode(const BehaviourTreeBaseNode* node = nullptr);
  NodeState getCurrState() const { return currNode->nodeState; }

  BehaviourTreeBaseNode* doLoop();  // returns the running task; throws if none can run
  void begin(float interval);

  BehaviourTreeBaseNode* currNode = nullptr;
  BehaviourTreeBaseNode::Shared rootNode;
  float loopInterval = 0;

 private:
  static Routine Loop(BehaviourTreeSingle* tree);
  static Routine EndTaskAfter(BehaviourTreeSingle* tree, float seconds);
  void StartTimer(const TaskNode& task);

  std::map<int, ConditionEventHandler> _dic_conditionFunc;
  RoutineHandle _beginCoro, timer_;
  const TaskNode* timed_ = nullptr;
};

struct BehaviourTreeDefine {
  static constexpr char bt1[] = "bt1";
  static BehaviourTreeBaseNode::Shared createBT1();
};

}  // namespace Tessel::BehaviourTree
