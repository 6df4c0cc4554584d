/*
 * Steps a tree of selectors and tasks until a task runs, and moves on when its time is up. Loop
 * calls doLoop at each interval, and doLoop follows the node that check returns: a task to run, or
 * a parent when a child fails or has no more children. Nodes keep their state, child index and
 * pass number between steps, so a step resumes at currNode. Before begin, set the root, register
 * the condition functions and pass them to the nodes with conditionRegisterToNode.
 */
#include "framework/tessel/behaviour_tree.h"

#include <stdexcept>

#include "framework/tessel/core.h"

namespace Tessel::BehaviourTree {
namespace {
constexpr float kSampleTaskSeconds = 2;
}

using Node = BehaviourTreeBaseNode;

Node::Shared Node::addNode(std::vector<Shared> nodes) {
  childrenNodes = std::move(nodes);
  // The parent owns its children, so the link back is a plain pointer; a shared one would keep
  // both alive forever.
  for (const Shared& child : childrenNodes) child->parentNode = this;
  return shared_from_this();
}

Node::Shared Node::setCondition(int number) {
  conditionType = ConditionType::hasCondition;
  conditionEnum = number;
  return shared_from_this();
}

Node::Shared Node::setConditionFunc(ConditionEventHandler func) {
  _conditionFunc = std::move(func);
  return shared_from_this();
}

Node* Node::check() {
  // A pass number that differs from the parent's means the state is left over from an earlier
  // pass.
  if (!parentNode || loopIdx != parentNode->loopIdx) nodeState = NodeState::next;
  if (parentNode) loopIdx = parentNode->loopIdx;
  // The condition's result replaces the stored state. A number without a registered function
  // leaves `_conditionFunc` empty, and calling that throws std::bad_function_call.
  if (conditionType == ConditionType::hasCondition)
    nodeState = _conditionFunc() ? NodeState::next : NodeState::back;
  if (nodeState == NodeState::back) return GoBack();
  BTDebug::Debug("====>" + nodeName);
  return BehaviourCheck();
}

Node* Node::TryChildren() {
  while (currIdx < childrenNodes.size()) {
    // The index moves on before the check. A failed child returns this node, doLoop checks it
    // again, and the next child gets its turn.
    Node* result = childrenNodes[currIdx++]->check();
    if (result->nodeState != NodeState::back) return result;
  }
  nodeState = NodeState::back;
  return GoBack();
}

Node* Node::GoBack() {
  if (parentNode) BTDebug::Debug(parentNode->nodeName + "<====" + nodeName);
  currIdx = 0;
  return parentNode;
}

// Call this first in a chain, as createBT1 does: the other setters return the base type, which has
// no setDuration.
Node::Shared TaskNode::setDuration(float seconds) {
  duration = seconds;
  return shared_from_this();
}

Node* TaskNode::BehaviourCheck() {
  nodeState = NodeState::running;
  return this;
}

// Both routines hold a plain pointer to this tree, so neither may outlive it.
BehaviourTreeSingle::~BehaviourTreeSingle() {
  _beginCoro.Stop();
  timer_.Stop();
}

void BehaviourTreeSingle::addRootNode(Node::Shared node) {
  rootNode = std::move(node);
  currNode = rootNode.get();
}

void BehaviourTreeSingle::setConditionFunc(ConditionEventHandler func, int number) {
  if (!_dic_conditionFunc.emplace(number, std::move(func)).second)
    throw std::logic_error(Concat("condition ", number, " is registered twice"));
}

void BehaviourTreeSingle::conditionRegisterToNode(const Node* node) {
  for (const Node::Shared& child : (node ? node : rootNode.get())->childrenNodes) {
    if (const auto found = _dic_conditionFunc.find(child->conditionEnum); found != _dic_conditionFunc.end())
      child->setConditionFunc(found->second);
    conditionRegisterToNode(child.get());
  }
}

Node* BehaviourTreeSingle::doLoop() {
  // Finishes the current pass through the tree. If that finds no task, tries one complete pass from the root.
  for (int passesEnded = 0; passesEnded < 2;) {
    // A running task is checked again at each step, so it is left early once its own condition
    // fails. Its ancestors' conditions are not asked again.
    currNode = currNode->check();
    if (!currNode) {
      BTDebug::Debug("tree loop end");
      currNode = rootNode.get();
      // Children compare their number with their parent's, so the new one spreads down from the
      // root and clears old `back` states.
      ++rootNode->loopIdx;
      BTDebug::Debug(Concat("this.rootNode.loopIdx:", rootNode->loopIdx));
      passesEnded++;
    } else if (currNode->nodeState == NodeState::running) {
      BTDebug::Debug(currNode->nodeName + " running");
      StartTimer(dynamic_cast<const TaskNode&>(*currNode));
      return currNode;
    }
  }
  throw std::logic_error(rootNode->nodeName + " has no task that can run");
}

// Starts the task's timer, unless it is already running: a second timer would end the next task.
void BehaviourTreeSingle::StartTimer(const TaskNode& task) {
  if (timed_ == &task && timer_.IsRunning()) return;
  timed_ = &task;
  timer_.Stop();
  timer_ = BehaviourSubstitute::SSStartRoutine(EndTaskAfter(this, task.duration));
}

Routine BehaviourTreeSingle::EndTaskAfter(BehaviourTreeSingle* tree, float seconds) {
  co_await Seconds(seconds);
  // Cleared first, or StartTimer could take this ending timer for a live one when the same task
  // runs again.
  tree->timed_ = nullptr;
  tree->currNode->nodeState = NodeState::back;
  tree->begin(tree->loopInterval);
}

void BehaviourTreeSingle::begin(float interval) {
  loopInterval = interval;
  _beginCoro.Stop();
  _beginCoro = BehaviourSubstitute::SSStartRoutine(Loop(this));
}

Routine BehaviourTreeSingle::Loop(BehaviourTreeSingle* tree) {
  for (;;) {
    tree->doLoop();
    co_await Seconds(tree->loopInterval);
  }
}

// If foundOpponent fails, the root goes on to DefaultNode and Idle runs for 2 s. Then both are
// exhausted, loopIdx rises from 0 to 1, and the second pass starts at foundOpponent again.
Node::Shared BehaviourTreeDefine::createBT1() {
  const auto task = [](const char* name) {
    return std::make_shared<TaskNode>(name)->setDuration(kSampleTaskSeconds);
  };
  return std::make_shared<RootNode>("bt1RootNode")
      ->addNode({std::make_shared<SelectNode>("FoundOpponentSelectNode")
                     ->setCondition(foundOpponent)
                     ->addNode({task("MoveTo")->setCondition(MoveToTest), task("RunTo")}),
                 std::make_shared<SelectNode>("DefaultNode")->addNode({task("Idle")})});
}

}  // namespace Tessel::BehaviourTree
