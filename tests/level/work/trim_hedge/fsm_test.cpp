/*
 * Drives a small state machine through two states and an interrupting any-state, and checks the
 * order of its calls. Each state appends to a shared diary: +a on entering, -a on leaving, plain a
 * on updating. The test sets next to steer the machine and then compares what a single update
 * wrote.
 */
#include "level/work/trim_hedge/fsm.h"

#include "support/game_test.h"

namespace {

template <char kName>
struct Step : IFsmState {
  explicit Step(std::string& diary) : diary(diary) {}
  void OnEnter() override { diary += {'+', kName}; }
  void OnExit() override { diary += {'-', kName}; }
  void UpdateState(float) override { diary += kName; }
  FsmStateType ShouldExit() override { return next; }

  std::string& diary;
  FsmStateType next = nullptr;
};

struct Interrupt : IFsmAnyState {
  // Hands out the request once, so that it doesn't fire again on the next update.
  FsmStateType ShouldExit() override { return std::exchange(next, nullptr); }
  FsmStateType next = nullptr;
};

using FsmTest = GameTestBase;

TEST_F(FsmTest, ChangesBeforeTheUpdateAndRefusesUnknownStates) {
  std::string diary;
  const auto a = std::make_shared<Step<'a'>>(diary);
  const auto b = std::make_shared<Step<'b'>>(diary);
  const auto any = std::make_shared<Interrupt>();
  Fsm machine;
  machine.Init(a, {a, b, a}, any);
  EXPECT_EQ(machine.StateCount(), 2);
  const auto update = [&] {
    machine.UpdateState(0.1f);
    return std::exchange(diary, {});
  };
  EXPECT_EQ(update(), "");
  machine.OnEnter();
  a->next = &typeid(Step<'a'>);
  EXPECT_EQ(update(), "+aa");
  a->next = &typeid(Step<'b'>);
  EXPECT_EQ(update(), "-a+bb");
  any->next = &typeid(Step<'a'>);
  // The any-state forces b to a, but a still asks for b, so one update changes twice and then
  // updates b.
  EXPECT_EQ(update(), "-b+a-a+bb");
  b->next = &typeid(Interrupt);
  EXPECT_EQ(update(), "b");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("State Interrupt is not in state list of Fsm Fsm")));
}

}  // namespace
