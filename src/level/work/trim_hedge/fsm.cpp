/*
 * Keeps one object per state class and moves between them by looking up the class that a
 * ShouldExit returns. Init has to come before OnEnter, which picks the first state, and
 * UpdateState then makes changes before it updates the state that is current by then.
 */
#include "level/work/trim_hedge/fsm.h"

#include "engine/assets/type_info.h"
#include "framework/engine_names.h"

namespace {
// For a reference to a polymorphic type, typeid gives the class of the object itself, not
// IFsmState.
const std::type_info& ClassOf(const IFsmState& state) { return typeid(state); }
}  // namespace

void Fsm::Init(std::shared_ptr<IFsmState> initialState, std::vector<std::shared_ptr<IFsmState>> allStates,
               std::shared_ptr<IFsmAnyState> anyState) {
  _initialState = std::move(initialState);
  _anyState = std::move(anyState);
  for (std::shared_ptr<IFsmState>& state : allStates) {
    if (!Find(ClassOf(*state))) _states.push_back(std::move(state));
  }
}

IFsmState* Fsm::Find(const std::type_info& type) const {
  const auto found =
      std::ranges::find_if(_states, [&](const auto& state) { return ClassOf(*state) == type; });
  return found == _states.end() ? nullptr : found->get();
}

bool Fsm::Contain(const std::type_info& type) const {
  if (Find(type)) return true;
  Error(FormatText("State {0} is not in state list of Fsm {1}", engine::NameOfClass(type),
                   engine::NameOfClass(typeid(*this))));
  return false;
}

void Fsm::OnEnter() {
  if (!_initialState || !Contain(*_initialState)) return;
  // OnExit keeps the current state, so a machine that is entered again resumes there and not at
  // the initial state.
  if (!_currentState) _currentState = Find(ClassOf(*_initialState));
  _currentState->OnEnter();
}

void Fsm::OnExit() {
  if (_currentState) _currentState->OnExit();
}

void Fsm::UpdateState(float deltaTime) {
  if (!_currentState) return;
  if (_anyState) ChangeTo(_anyState->ShouldExit());
  // Asks the state that is current after the line above, so one update can make two changes.
  ChangeTo(_currentState->ShouldExit());
  _currentState->UpdateState(deltaTime);
}

void Fsm::ChangeTo(FsmStateType type) {
  // A request for the current class is ignored and doesn't restart the state.
  if (!type || !Contain(*type) || *type == ClassOf(*_currentState)) return;
  _currentState->OnExit();
  _currentState = Find(*type);
  _currentState->OnEnter();
}
