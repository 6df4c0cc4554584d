// A small state machine whose states are identified by their classes.
#pragma once

#include <memory>
#include <typeinfo>
#include <vector>

using FsmStateType = const std::type_info*;  // null to stay in the current state

class IFsmState {
 public:
  virtual ~IFsmState() = default;
  virtual void OnEnter() = 0;
  virtual void OnExit() = 0;
  virtual void UpdateState(float deltaTime) = 0;
  virtual FsmStateType ShouldExit() = 0;
};

// Can end any state: its ShouldExit is called before the current state's.
class IFsmAnyState {
 public:
  virtual ~IFsmAnyState() = default;
  virtual FsmStateType ShouldExit() = 0;
};

// A machine can itself be a state of another one. If a state asks for a change, it is made at the start of
// the next update.
class Fsm : public IFsmState {
 public:
  // Of several states of one class only the first is kept.
  void Init(std::shared_ptr<IFsmState> initialState, std::vector<std::shared_ptr<IFsmState>> allStates,
            std::shared_ptr<IFsmAnyState> anyState);

  // Both overloads log an error if they return false.
  bool Contain(const IFsmState& state) const { return Contain(typeid(state)); }
  bool Contain(const std::type_info& type) const;

  IFsmState* CurrentState() const { return _currentState; }  // null before OnEnter
  int StateCount() const { return static_cast<int>(_states.size()); }

  void OnEnter() override;
  void OnExit() override;
  void UpdateState(float deltaTime) override;  // does nothing before OnEnter
  FsmStateType ShouldExit() override { return nullptr; }

 private:
  IFsmState* Find(const std::type_info& type) const;
  void ChangeTo(FsmStateType type);

  std::vector<std::shared_ptr<IFsmState>> _states;
  IFsmState* _currentState = nullptr;
  std::shared_ptr<IFsmAnyState> _anyState;
  std::shared_ptr<IFsmState> _initialState;
};
