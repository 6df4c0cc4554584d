#pragma once

#include "app/day_bot.h"
#include "app/stick_bot.h"
#include "state/game_config.h"
#include "support/hud_test.h"
#include "support/party.h"

// A day of the shipped level table, played by the game's own automatic run or with the stick.
class DayTest : public HudTest {
 protected:
  enum class Party { Alone, Everybody };
  static constexpr float kLongestDay = 180;

  // Returns once the level is loaded, before the greeting. `prepare` changes the save.
  [[nodiscard]] bool OpenDay(
      int day, Party party = Party::Alone, const std::function<void()>& prepare = [] {}) {
    if (party == Party::Everybody) BringCompanions();
    SceneCommon::Init();
    GameData::SetCurrLevel(day);
    prepare();
    return EnterLevel();
  }

  // Call one of these right after OpenDay, or steer with Walk.
  static void LetHimWork() { GameTest::s_isPlayAuto = true; }
  static StickBot* TakeTheStick() { return SceneObject::Create("StickBot")->Add<StickBot>(); }

  [[nodiscard]] bool TapOn(std::string_view name) { return TapOn(engine::FindControl(name)); }
  [[nodiscard]] bool TapOn(SceneObject* control) {
    if (control) Finger::LetGo();
    return HudTest::TapOn(control);
  }

  // Also closes views that open by themselves.
  [[nodiscard]] bool WorkUntil(const std::function<bool()>& done, float maxSeconds = kLongestDay) {
    int frame = 0;
    return RunUntil(
        [&] {
          if (++frame % kFramesBetweenGlances == 0) DayBot::ClosePopUp();
          return done();
        },
        maxSeconds);
  }
  [[nodiscard]] bool WorkUntilFinishShows() {
    return WorkUntil([] { return Hud().btn_quickFinish->IsActive(); });
  }

  // Shows the button first if it is still hidden. Returns once the result view is at rest.
  [[nodiscard]] bool PressFinish() {
    if (!Hud().btn_quickFinish->IsActive()) Hud().ShowQuickFinishBtn();
    if (!WorkUntil([&] { return TapOn("btn_quickFinish"); }, 5)) return false;
    if (!WorkUntil([] { return Result() != nullptr; }, 10)) return false;
    RunFor(1);
    return true;
  }

  // Describes the state of the work, for the messages of expectations.
  static std::string Where() {
    return Concat("at ", Step().progress * 100, " % (", Step().progressPart1, " + ", Step().progressPart2,
                  "), the player at ", Player().Object()->Position(), ", ", Step().WaitCollectedItems.size(),
                  " pieces wait");
  }

 private:
  static constexpr int kFramesBetweenGlances = 15;
};
