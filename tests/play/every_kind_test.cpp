// Tests for every kind of work (support/kinds.h).
#include <iostream>
#include <set>

#include "characters/staff_ai_base.h"
#include "engine/audio/mixer.h"
#include "engine/graphics/material_uniforms.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/shell_grass.h"
#include "engine/host/screen.h"
#include "engine/physics/physics.h"
#include "engine/scene/drawn_place.h"
#include "flow/ui_settings.h"
#include "level/companions/ai_signals.h"
#include "level/pause_game.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/skills/skill_buff_manager.h"
#include "level/skills/ui_skill_side_btn.h"
#include "level/temp_game_data.h"
#include "level/work/grass/garden_views.h"
#include "state/save/item_data_system.h"
#include "state/step_facts.h"
#include "state/tables/tables.h"
#include "support/day_test.h"
#include "support/frame_budget.h"
#include "support/kinds.h"
#include "support/tables.h"

namespace {

using engine::Physics;
using enum ESkillBuffType;

constexpr float kLongestDayByStick = 400;  // the bot works less tidily than a person
constexpr float kFastest = 8;              // units per second; the drawn player may not move faster
constexpr int kLayerCount = 32;

// Settings that a level may change and must restore.
struct WorldSettings {
  Vec3 gravity = Physics::Gravity();
  float step = Time::StepSeconds(), sleepThreshold = Physics::SleepThreshold();
  int iterations = Physics::SolverIterations();
  // One entry for each ordered pair of the 32 layers, 1024 in all. Entry i belongs to layers i /
  // 32 and i % 32, so entry 70 is the pair 2 and 6.
  std::vector<bool> layersMeet;

  // The member initialisers and this loop read the live engine, so every new object is a snapshot
  // of the moment it is made.
  WorldSettings() {
    for (int i = 0; i < kLayerCount * kLayerCount; ++i)
      layersMeet.push_back(Physics::LayersCollide(i / kLayerCount, i % kLayerCount));
  }
  // Compares floats exactly: a level has to put back the very value it found, not one close to it.
  bool operator==(const WorldSettings&) const = default;
};

// Returns the audible sounds except the music, the cheer and the fountain, which continue after the work.
std::vector<std::string> SoundsOfWork() {
  std::vector<std::string> names;
  for (const engine::AudibleSound& sound : engine::Mixer::Audible()) {
    // The music is matched by the start of its name, the cheer and the fountain by the full name.
    if (!sound.name.starts_with("背景音乐") && sound.name != "角色欢呼" && sound.name != "环境_流水声")
      names.push_back(sound.name);
  }
  return names;
}

// Runs each test once for every PlayedKind. The parameter supplies the day to play and, through
// isWorstMoment, the moment at which a test interrupts the work. Tests that must pause the player
// keep the bot in stick.
class EveryKind : public DayTest, public testing::WithParamInterface<PlayedKind> {
 protected:
  static int Wages() { return GoldManager::instance->levelGetGold; }

  static void Picture(std::string_view moment) { KeepPicture(Concat(GetParam().name, "_", moment)); }

  // One sign of work is enough: the working flag, a load on the back or in the hands, a half-used
  // supply, or a grid cell that belongs to the role's ID. A supply of exactly 0 or 1 proves
  // nothing, so it doesn't count. A role may lack some of these components, hence the null checks.
  static bool IsHelping(Src_PlayerControl* role) {
    const BackCarrierManager* back = Step().BackCarrierManagerDic.Get(role);
    const auto* hands = role->Get<AIOutCom_Hand>();
    const auto* supply = role->Get<AIOutCom_Supply>();
    return role->playerMoveAndAnimatorController->isWorking ||
           (back && back->CollectedCrashTilesCount() > 0) || (back && back->IsFull()) ||
           (hands && hands->handObjCount > 0) ||
           (supply && supply->supplyPercent > 0 && supply->supplyPercent < 1) ||
           std::ranges::any_of(Step().stepJudgeInteractionUseCellList,
                               [&](const auto& grid) { return grid->GetBelongCount(role->ID) > 0; });
  }

  // Stops as soon as the kind's own isWorstMoment holds. A kind that names none stops at its first
  // wages. The result is false if the day doesn't open or the moment doesn't come, and stick is
  // left running for the caller.
  [[nodiscard]] bool PlayToTheWorstMoment() {
    if (!OpenDay(GetParam().day)) return false;
    stick = TakeTheStick();
    const auto isWorst = GetParam().isWorstMoment;
    return WorkUntil([&] { return isWorst ? isWorst(Step()) : Wages() > 0; });
  }

  static void ExpectNoWorkInTheLastPicture() {
    EXPECT_FALSE(Hud().isShownRoleHeadInfo()) << "the tip over the player's head is still there";
    const Ref<View_Common_Greenhold> charge = UI::getView<View_Common_Greenhold>();
    EXPECT_FALSE(charge && charge->Object()->IsActive()) << "the tool's charge is still there";
    // A step that brings goods may keep its things in view, so the search below is only for the
    // other steps.
    if (StepFacts::Of(Level().currentStepType).bringsGoods) return;
    for (const auto& judge : Step().stepJudgeInteractionUseObjList) {
      for (const auto& [thing, state] : judge->objDic())
        ASSERT_FALSE(thing && thing->IsActive()) << "some of the work is still there: " << thing->name;
    }
  }

  // Plays the start of day 1 after another kind of work, so anything that kind left behind shows
  // up here. The snapshot must come from before that work. The fatal assertions end only this
  // function, not the test that calls it.
  void ExpectACleanLawnDay(const WorldSettings& atLaunch) {
    GameData::SetCurrLevel(1);
    ASSERT_TRUE(EnterLevel());
    RunFor(0.2f);
    EXPECT_TRUE(WorldSettings() == atLaunch) << "gravity, solver or layers were not restored";
    EXPECT_EQ(*PauseGame::pauseGameViewNum, 0);
    EXPECT_EQ(Step().progress, 0);
    EXPECT_EQ(Wages(), 0);
    ASSERT_TRUE(HearGreeting());
  }

  Ref<StickBot> stick;
};

TEST_P(EveryKind, IsPlayedByTheAutomaticRun) {
  ASSERT_TRUE(OpenDay(GetParam().day));
  LetHimWork();
  ASSERT_TRUE(WorkUntilFinishShows()) << Where() << "; at 0 % its Init adds no AIStepHandler";
  EXPECT_GT(Wages(), 0);
}

TEST_P(EveryKind, TheWholePartyDoesItsShareWithinTheBudgetOfEveryFrame) {
  ASSERT_TRUE(OpenDay(GetParam().largestDay, Party::Everybody));
  LetHimWork();
  // Lives until the end of the test. It is created after OpenDay, so the loading of the level lies
  // outside its lifetime.
  const FrameBudget budget;
  ASSERT_EQ(Player().listEmployee.size(), 4);
  std::set<int> helpers;
  // Both waits below call this while they poll, because a helper may carry something only briefly.
  // Nothing counts before beginWork, and the set keeps one entry per ID however often a role is
  // seen.
  const auto watch = [&] {
    for (Src_PlayerControl* role : Player().listEmployee) {
      if (Player().beginWork && IsHelping(role)) helpers.insert(role->ID);
    }
  };
  ASSERT_TRUE(WorkUntil([&] {
    watch();
    return Step().progress > 0.4f;
  })) << Where();
  Picture("party");

  // An object with this component plays the part of an open window. It has to be destroyed before
  // the next wait, which needs the helpers to go on working.
  SceneObject* window = SceneObject::Create("window");
  window->Add<PauseGameCom_AwakeAndDestroy>();
  // Gives the pause time to take hold before the targets are recorded.
  Frames(2);
  const auto ways = [] {
    std::vector<Vec3> corners;
    for (Src_PlayerControl* role : Player().listEmployee)
      corners.push_back(role->AIController->CurPathPointPosition());
    return corners;
  };
  const std::vector<Vec3> before = ways();
  RunFor(4);
  const auto isSame = [](Vec3 one, Vec3 other) { return Distance(one, other) < 0.01f; };
  // Also fails if the number of targets differs, since std::ranges::equal compares the lengths
  // too.
  EXPECT_TRUE(std::ranges::equal(ways(), before, isSame)) << "behind a window nobody may choose a new target";
  DestroyNow(window);

  ASSERT_TRUE(WorkUntil([&] {
    watch();
    return Hud().btn_quickFinish->IsActive();
  })) << Where();
  // ID 1 is the companion and the other three are dogs, so the 3 below stands for the companion
  // and two dogs.
  EXPECT_TRUE(helpers.contains(1)) << "the companion did nothing";
  // The two quicker dogs may leave nothing for the third.
  if (GetParam().dogsHelp) EXPECT_GE(helpers.size(), 3) << "the dogs did too little";
  ASSERT_TRUE(PressFinish());
}

TEST_P(EveryKind, IsPlayedToTheEndByTheStickAlone) {
  engine::Screen::SetSize(540, 960);
  ASSERT_TRUE(OpenDay(GetParam().day));
  ASSERT_TRUE(MeetOwner());
  RunFor(0.6f);
  Picture("1_start");
  TakeTheStick();
  const double start = Time::ExactGame();
  // The drawn position is what a person sees, so it is the one that must not jump.
  Vec3 place = engine::DrawnPosition(Player().Object());
  float longestStep = 0;
  // Wraps the condition so that every poll also measures how far the drawn player has moved since
  // the last one. Height is ignored. The variable place outlives a single wait, so a jump between
  // the two waits is measured as well.
  const auto workUntil = [&](bool (*isDone)()) {
    const auto measureStep = [&] {
      const Vec3 last = place;
      place = engine::DrawnPosition(Player().Object());
      longestStep = std::max(longestStep, Distance(Flat(last), Flat(place)));
      return isDone();
    };
    return WorkUntil(measureStep, kLongestDayByStick);
  };
  ASSERT_TRUE(workUntil([] { return Step().progress >= 0.45f; })) << Where();
  Picture("2_half");
  // The result is asserted only further down, so that a day that runs out of time still leaves its
  // picture and its check for jumps.
  const bool isDone = workUntil([] { return Step().IsMainBarProgress100(); });
  Picture("3_done");
  // The longest way allowed in one frame: 8 units per second times the length of a frame.
  EXPECT_LT(longestStep, kFastest * kFrame) << "the player was thrown about";
  ASSERT_TRUE(isDone) << Where();
  if (PicturesAreKept()) std::cout << GetParam().name << ": " << Time::ExactGame() - start << " s by stick\n";
  // The planner must be off, or the day would not prove that the stick alone is enough.
  EXPECT_FALSE(Player().IsPlannerOn());
  ASSERT_TRUE(PressFinish());
  Picture("4_result");
  // Kinds without shell grass skip this loop. For the others the mask under the whole lawn must
  // read exactly 1, because even a small uncut rest would be visible.
  for (const auto* grass : Step().gardenLogic->currStepTs->GetAllInChildren<engine::ShellGrass>()) {
    const auto& lawn = *grass->Need<engine::Renderer>();
    EXPECT_EQ(engine::ShownMask(lawn).WorkedUnder(lawn.WorldBounds()).x, 1)
        << "the last patches would spoil the photo";
  }
  // Allows 5 % either way: for a pay of 200, anything from 190 to 210.
  EXPECT_NEAR(Wages(), Pay(), Pay() * 0.05f);
}

// The switches take effect on the next day. Helpers who are already there stay until the end.
TEST_P(EveryKind, SwitchingTheHelpersOffAtWorkCostsNothing) {
  ASSERT_TRUE(OpenDay(GetParam().day, Party::Everybody));
  TakeTheStick();
  ASSERT_TRUE(WorkUntil([] { return Step().progress > 0.3f; }, kLongestDayByStick)) << Where();
  auto& settings = *Hud().Panel_Setting->Need<UI_Settings>();
  settings.friendAIOnOff();
  settings.petAIOnOff();
  ASSERT_TRUE(WorkUntil([] { return Step().IsMainBarProgress100(); }, kLongestDayByStick)) << Where();
  ASSERT_TRUE(PressFinish());
  // The full pay is still due, although the helpers were switched off after about 30 % of the
  // work.
  EXPECT_NEAR(Wages(), Pay(), Pay() * 0.05f);
}

TEST_P(EveryKind, EachOfItsSkillsWorks) {
  SetTableCell("新关卡表", GetParam().day, "drop", 5000);  // so that even a single piece is worth a coin
  ASSERT_TRUE(OpenDay(GetParam().day, Party::Alone, [] {
    for (const int skill : {101, 102, 103}) ItemDataSystem::AddStackableItem(skill, 1);
    GameData::SaveSkillBuffPopWindowDic({{快速补给, false}, {快速回收, false}, {属性提升, false}});
  }));
  SkillBuffManager& skills = *SkillBuffManager::Instance();
  Hud().Panel_SkillBuffUI->SetActive(true);  // on the first days it only appears with the first skill box
  skills.CreateSkill();
  stick = TakeTheStick();
  ASSERT_TRUE(WorkUntil([] { return Player().beginWork; }, 30));
  // Waits until the skill would help and its item is ready, then taps it. The stick is switched
  // off before the tap, so the player's own work can't change what the caller measures next. It
  // stays off until the test enables it again. The last call of wouldHelp also records the value
  // to compare with.
  const auto use = [&](ESkillBuffType kind, const std::function<bool()>& wouldHelp) {
    const SkillBuffItem& item = *skills.Item(kind);
    if (!WorkUntil([&] { return wouldHelp() && item.State() == ESkillItemLiveState::Wait; })) return false;
    stick->SetEnabled(false);
    return WorkUntil([&] { return TapOn(item.uI_SkillSideBtn->ui_Has); }, 2);
  };
  // Gives a number of pieces if the player has a hand carrier, otherwise a ratio of the capacity.
  // The two scales differ, so a load is only meaningful next to an earlier one or a limit that
  // fits both.
  const auto load = [] {
    const Carrier* hands = Step().HandTileListDic.Get(&Player());
    return hands ? hands->HeldCount() : Step().basePlayerCurrentCapacityRatio();
  };

  // Not every kind offers this skill or the next one, so a missing item skips the block. The third
  // skill is used without such a check and must exist for every kind.
  if (skills.Item(快速回收)) {
    int before = 0;
    ASSERT_TRUE(use(快速回收, [&] {
      before = Wages();
      return load() > 0;
    })) << Where();
    EXPECT_TRUE(WorkUntil([&] { return Wages() > before; }, 1.5f)) << "the load was not paid for";
    EXPECT_EQ(load(), 0) << "the player was paid, but still carries the load";
  }
  if (skills.Item(快速补给)) {
    float before = 0;
    ASSERT_TRUE(use(快速补给, [&] {
      before = load();
      // Below 0.5 means less than half of a ratio, or no piece at all when pieces are counted.
      return Step().progress > 0 && before < 0.5f;
    })) << Where();
    EXPECT_TRUE(WorkUntil([&] { return load() > before; }, 2)) << "nothing was supplied";
  }
  const float capacity = Player().capacity;
  ASSERT_TRUE(use(属性提升, [] { return true; })) << Where();
  EXPECT_GT(Player().capacity, capacity);
  RunFor(0.4f);
  Picture("skill");
  stick->SetEnabled(true);
  const float progress = Step().progress;
  ASSERT_TRUE(WorkUntil([&] { return !skills.IsUsing(属性提升); }));
  // Once the skill has run out, the capacity must return to exactly its old value.
  EXPECT_EQ(Player().capacity, capacity);
  EXPECT_TRUE(WorkUntil([&] { return Step().progress > progress + 0.05f; }, 40)) << Where();
}

TEST_P(EveryKind, TheSettingsHoldTheWorkAndHomeInTheMiddleLeavesNothingBehind) {
  // Init comes before the snapshot, so whatever it sets belongs to the state that must be
  // restored.
  SceneCommon::Init();
  const WorldSettings atLaunch;
  ASSERT_TRUE(PlayToTheWorstMoment()) << Where();
  ASSERT_TRUE(WorkUntil([&] { return TapOn("gear"); }, 5));
  RunFor(1.5f);  // until everything in the air has landed
  const Vec3 place = Player().Object()->Position();
  const float progress = Step().progress;
  // Tries to walk for a second while the settings are open. Neither the place nor the progress may
  // react.
  Walk("a", 1);
  EXPECT_LT(Distance(Player().Object()->Position(), place), 0.01f);
  EXPECT_EQ(Step().progress, progress);
  ASSERT_TRUE(WorkUntil([&] { return TapOn("Panel_Setting/close"); }, 2));  // a skill's view may cover it
  ASSERT_TRUE(WorkUntil([&] { return Step().progress > progress + 0.03f; }, 40)) << Where();

  // Taps the gear until the settings are open, because a skill's view may get in between.
  const auto goesHome = [&] {
    if (TapOn("in_level/home")) return true;
    std::ignore = TapOn("gear");
    return false;
  };
  ASSERT_TRUE(WorkUntil(goesHome, 5));
  ASSERT_TRUE(ComeHome());
  RunFor(2);
  // Leaving early keeps the same day and pays nothing, even if wages had already been earned in
  // the level.
  EXPECT_EQ(GameData::CurrLevel(), GetParam().day);
  EXPECT_EQ(GameData::CurrGold(), 0);
  EXPECT_THAT(SoundsOfWork(), IsEmpty());
  ExpectACleanLawnDay(atLaunch);
}

TEST_P(EveryKind, FinishingAtTheWorstMomentPaysOnceAndFallsSilent) {
  SceneCommon::Init();
  const WorldSettings atLaunch;
  ASSERT_TRUE(PlayToTheWorstMoment()) << Where();
  Hud().ShowRoleHeadInfo();  // as if the player couldn't carry any more
  // Starts the finish directly and not through its button, so that it can fall on the worst
  // moment.
  Hud().StartRoutine(Step().QuickFinish());
  ASSERT_TRUE(WorkUntil([] { return Result() != nullptr; }, 10));
  // Read as soon as the result appears. A load that is paid for later would raise the wages during
  // the six seconds below, and a second payment would make the purse differ from them.
  const int wages = Wages();
  ExpectNoWorkInTheLastPicture();
  RunFor(6);
  EXPECT_EQ(Wages(), wages);
  EXPECT_EQ(GameData::CurrGold(), wages);
  EXPECT_EQ(GameData::CurrLevel(), GetParam().day + 1);
  EXPECT_THAT(SoundsOfWork(), IsEmpty());
  Hud().CloseGame();
  ASSERT_TRUE(ComeHome());
  RunFor(1);
  ExpectACleanLawnDay(atLaunch);
}

TEST_P(EveryKind, ABreakInTheMiddleOfTheWorkAllocatesNothing) {
  ASSERT_TRUE(PlayToTheWorstMoment()) << Where();
  ASSERT_TRUE(WorkUntil([] { return Step().progress > 0.1f; })) << Where();
  // Stick off, finger up and four seconds of rest: what is counted afterwards comes from the idle
  // level and not from the work.
  stick->SetEnabled(false);
  Finger::LetGo();
  RunFor(4);
  int quiet = 0;
  for (int frame = 0; frame < 60; ++frame) {
    if (CountAllocations([&] { Frames(); }) == 0) ++quiet;
  }
  EXPECT_GE(quiet, 55);  // a few frames may allocate, when a clock ticks or a hint appears
}

TEST_P(EveryKind, QuittingAtTheWorstMomentKeepsTheDayUnplayed) {
  ASSERT_TRUE(PlayToTheWorstMoment()) << Where();
  // Relaunches straight from the work, without finishing or going home, so day and gold must read
  // as they did before the day began.
  Relaunch();
  SceneCommon::Init();
  EXPECT_EQ(GameData::CurrLevel(), GetParam().day);
  EXPECT_EQ(GameData::CurrGold(), 0);
}

// GoogleTest builds the test names from the printed kind, so every kind must print as a unique
// name of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Days, EveryKind, testing::ValuesIn(kPlayedKinds), testing::PrintToStringParamName());

}  // namespace
