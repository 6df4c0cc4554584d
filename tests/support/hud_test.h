#pragma once

#include "engine/interface/pointer.h"
#include "engine/interface/text.h"
#include "framework/tessel/ui.h"
#include "level/gold_manager.h"
#include "level/skills/skill_box.h"
#include "level/views/view_completed_ui.h"
#include "level/views/view_game_ui.h"
#include "state/save/game_data.h"
#include "support/level_test.h"

// A level with the player in control, for tests of its views and skills.
class HudTest : public LevelTest {
 protected:
  // `prepare` changes the save. The day's skill box is removed unless `withBox` is set.
  void Begin(int day, const std::function<void()>& prepare = [] {}, bool withBox = false) {
    SceneCommon::Init();
    GameData::SetCurrLevel(day);
    prepare();
    ASSERT_TRUE(EnterLevel());
    if (day <= 3) ASSERT_TRUE(RunUntil([] { return Box() != nullptr; }));
    Frames(10);
    if (Box() && !withBox) DestroyNow(Box()->Object());
    ASSERT_TRUE(PassGreeting());
  }

  // Presses the finish button and returns once the result view is at rest.
  void Finish(int wages) {
    GoldManager::instance->levelGetGold = wages;
    Hud().ShowQuickFinishBtn();
    RunFor(0.3f);
    ASSERT_TRUE(TapTwice("btn_quickFinish"));
    ASSERT_TRUE(RunUntil([] { return Result() != nullptr; }));
    RunFor(1);
  }

  [[nodiscard]] bool TapTwice(std::string_view name) {
    SceneObject* control = engine::FindControl(name);
    const std::optional<Vec2> point = control ? engine::TapPointOf(control) : std::nullopt;
    for (int tap = 0; point && tap < 2; ++tap) Tap(*point);
    return point.has_value();
  }

  [[nodiscard]] bool ComeHome() {
    return RunUntil([] { return engine::ActiveSceneName() == "Staff_MainScene"; });
  }

  int TimesLogged(std::string_view piece) const {
    return std::ranges::count_if(logLines,
                                 [&](const std::string& line) { return line.find(piece) != line.npos; });
  }

  static View_GameUI& Hud() { return *Level().gameUI; }
  static View_CompletedUI* Result() { return UI::getView<View_CompletedUI>(); }
  static PropCom_SkillItemBox* Box() {
    const SceneObject* box = engine::FindInScene("Prop_Box");
    return box ? box->Get<PropCom_SkillItemBox>() : nullptr;
  }
};
