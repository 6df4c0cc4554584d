// A player does anything at any moment, then plays calmly and must still get through a day. A seed always
// plays the same game. To hunt for faults set GREENHOLD_WILD="FIRST_SEED COUNT MINUTES", which also prints
// the whole diary of a game that fails.
#include <cstdlib>
#include <random>
#include <sstream>

#include "app/finger.h"
#include "app/stick_bot.h"
#include "app/story_bot.h"
#include "engine/debug/debug_gui.h"
#include "engine/graphics/renderer.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "engine/interface/text.h"
#include "engine/scene/scenes.h"
#include "framework/tessel/format.h"
#include "level/main_game_scene.h"
#include "level/pause_game.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/back_carrier_manager.h"
#include "level/work/base_step_class.h"
#include "staff/staff_debugger.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/wardrobe/staff_ui_skin_node.h"
#include "staff/wardrobe/staff_view_activity_skin_exchange.h"
#include "state/global_data.h"
#include "state/save/item_data_system.h"
#include "state/spec_level_handle.h"
#include "support/careers.h"
#include "support/in_bounds_test.h"
#include "support/party.h"
#include "views/view_gold_and_diamond_ui.h"
#include "world_map/world_scene_manager.h"

namespace {

using engine::Input;
using engine::Screen;
using engine::TouchPhase;

// Plays seeded random games with touches, keys, resizes and relaunches. Begin builds a save and
// launches, DoSomething draws one habit after another until the game's minutes are over, and
// CalmDown then has to finish an ordinary day. Time passes through PlayFrame, which advances the
// game and clock_ and checks bounds and errors after each frame. The test's random choices come
// from chance_, so adding, removing or reordering a draw changes the rest of the game for a seed.
// Once something has failed the checks and the diary stop, and TearDown prints the diary's end.
constexpr int kThumb = 0, kOtherFinger = 1;
constexpr float kShortestFrame = 1 / 144.f, kLongestFrame = 0.1f;
constexpr float kSettleSeconds = 4;
constexpr float kLaneWidth = 0.9f;
constexpr size_t kDiaryLinesTold = 30;

struct Game {
  int seed;
  float minutes;
};

// "5 3 10" gives seeds 5, 6 and 7 with ten minutes each. Values left out at the end keep their
// defaults, so "5" alone plays seeds 5 to 14 for two minutes.
std::vector<Game> Games() {
  int first = 1, count = 10;
  float minutes = 2;
  if (const char* wish = std::getenv("GREENHOLD_WILD")) std::istringstream(wish) >> first >> count >> minutes;
  std::vector<Game> games;
  for (int seed = first; seed < first + count; ++seed) games.push_back({seed, minutes});
  return games;
}

// Besides feeding chance_, the seed fixes some traits by its remainders: even seeds start in a
// career, multiples of 3 run as a test build, multiples of 7 live on the map, and seeds ending in
// 5 open in the park. Seed 42 combines the first three.
class WildPlayer : public InBoundsTestBase, public testing::WithParamInterface<Game> {
 protected:
  // Actions

  void Begin() {
    // The amounts at the top of the range let income run into the limit of the type.
    PrepareSave(OneOf<uint64_t>({0, 7, 130, 900, 5000, 5000, 5000, UINT64_MAX - 20, UINT64_MAX}));
    SaveTasksAsNew();
    SaveStoriesAsNew();
    engine::Saves::Player().Set("chapter", OneOf({1, 1, 2, 3, 4, 5, 6, 7, 8, 9}));
    if (Chance(0.3f)) engine::Saves::Player().Set("adCoupon", "2");
    if (GetParam().seed % 2 == 0)
      SaveACareer();
    else if (Chance(0.3f))
      BringCompanions();
    homesickness_ = OneOf({0.5f, 0.8f, 0.97f});
    // Has to be set before Restart, which reads it for this launch and for the later ones.
    isTestBuild_ = GetParam().seed % 3 == 0;
    Restart();
  }

  // Starts seeds 2, 4, 6 and 8 in the four houses, each on one of the days that a career spends there.
  void SaveACareer() {
    // Five entries bound four houses, each range ending before the next entry. Seed 2 gives (1 +
    // 3) % 4 = 0 and a day from 2 to 10; seed 8 gives 3 and a day from 37 to 48.
    constexpr int kFirstDays[] = {2, 11, 25, 37, 49};
    const int house = (GetParam().seed / 2 + 3) % 4;
    const int day = kFirstDays[house] + chance_() % (kFirstDays[house + 1] - kFirstDays[house]);
    Note("has come to day ", day);
    SaveCareerOn(day);
    StaffSaveData::AddExp(OneOf({0, 20, 1000}));
    StaffSaveData::CoinsIncrease(OneOf({0, 300}));
    for (const int pack : {2001, 2002}) ItemDataSystem::AddStackableItem(pack, 1);
    for (const int skin : ItemDataSystem::GetTypeItems(ItemTypeEnum::皮肤))
      ItemDataSystem::AddStackableItem(skin, 3);  // so that the player can exchange some
  }

  void DoSomething() {
    // The percentages must add up to 100. With less, some picks would do nothing and play no
    // frame; with more, the last habits would lose their share. A pick of 35 falls to 11, 3 and
    // then -3, which is TapTwoControls.
    const std::pair<int, void (WildPlayer::*)()> kHabits[] = {
        {24, &WildPlayer::TapAControl}, {8, &WildPlayer::TapAnywhere}, {6, &WildPlayer::TapTwoControls},
        {10, &WildPlayer::Scribble},    {6, &WildPlayer::HitAKey},     {6, &WildPlayer::Dawdle},
        {22, &WildPlayer::GetOn},       {4, &WildPlayer::RunOff},      {3, &WildPlayer::LookAway},
        {2, &WildPlayer::Resize},       {3, &WildPlayer::ChangeLuck},  {3, &WildPlayer::Rest},
        {2, &WildPlayer::Watch},        {1, &WildPlayer::Restart}};
    float pick = Between(0, 100);
    for (const auto& [percent, habit] : kHabits) {
      pick -= percent;
      if (pick < 0) return (this->*habit)();
    }
  }

  void Restart() {
    const bool opensInPark = GetParam().seed % 10 == 5;
    const char* home = LivesOnTheMap() ? "WorldScene" : "Staff_MainScene";
    const char* scene = opensInPark
                            ? "GameScene"
                            : OneOf({"LoadingScene", "LoadingScene", "LoadingScene", home, "GameScene"});
    Note("launches ", scene, isTestBuild_ ? " as a test build" : "");
    Relaunch();
    // The game's own random numbers get their seed from chance_ too, or a game couldn't be
    // repeated. This and the settings below stand between Relaunch and LoadScene, so that the
    // scene starts with them.
    Random::Seed(chance_());
    if (isTestBuild_) GameConfig::buildTypeOfRun = EBuildType::Test;
    MainGameScene::mayStartAlone = true;
    SpecLevelHandle::s_canEnter = opensInPark;
    if (LivesOnTheMap()) {
      SceneCommon::Init();
      GameConfig::instance->mainSceneType = EMainSceneType::World_Map;
    }
    engine::LoadScene(scene);
    PlayFrame();
  }

  void TapAControl() {
    const std::optional<Vec2> point = AnyControl();
    if (!point) return Dawdle();
    const int finger = OneOf({kThumb, kOtherFinger});
    // The point is found once, so the later taps hit whatever has appeared there after the first.
    for (int taps = OneOf({1, 1, 1, 2, 2, 5}); taps > 0; --taps) Poke(*point, finger);
  }

  void TapAnywhere() {
    const Vec2 point = Anywhere();
    Note("taps at ", point);
    for (int taps = OneOf({1, 2}); taps > 0; --taps) Poke(point, OneOf({kThumb, kOtherFinger}));
  }

  // Puts both fingers down before lifting either.
  void TapTwoControls() {
    // The argument of value_or is evaluated even if there is a control, so Anywhere uses up its
    // two draws either way. Both points may be on the same control.
    const Vec2 one = AnyControl().value_or(Anywhere()), other = AnyControl().value_or(Anywhere());
    Note("... both at once");
    PutDown(one, kThumb);
    PutDown(other, kOtherFinger);
    Wait(OneOf({0.f, 0.05f, 0.8f}));
    Lift(kThumb);
    Wait(OneOf({0.f, 0.f, 0.05f, 0.5f}));
    Lift(kOtherFinger);
    PlayFrame();
  }

  // Drags a finger about. It may stay down during the next action.
  void Scribble() {
    Note("scribbles");
    const int finger = OneOf({kThumb, kOtherFinger});
    PutDown(Anywhere(), finger);
    for (int strokes = OneOf({1, 2, 5}); strokes > 0; --strokes) {
      // Reaches a tenth beyond each edge: on a width of 1080, x runs from -108 to 1188.
      Feed(TouchPhase::Move, Anywhere() * 1.2f - Screen::Size() * 0.1f, finger);
      Wait(Between(0, 0.6f));
    }
    if (Chance(0.7f)) Feed(OneOf({TouchPhase::Up, TouchPhase::Cancel}), fingerAt_[finger], finger);
  }

  void HitAKey() {
    const char* key = OneOf({"w", "a", "s", "d", "up", "left", "down", "right", "space", "escape", "return"});
    Note("holds ", key);
    HoldKey(key);
    Input::FeedWheel(OneOf({0.f, 0.f, -3.f, 3.f}));
    Wait(Between(0, 1));
    if (Chance(0.8f)) ReleaseKey(key);
  }

  void Dawdle() { Wait(Between(0.02f, 1)); }

  // Runs in one direction for some seconds, sliding along obstacles.
  void RunOff() {
    if (!Walker()) return;
    const Vec3 target = Walker()->Position() + Normalise(Vec3(Between(-1, 1), 0, Between(-1, 1))) * 40.f;
    Note("runs towards ", target);
    Steer({target}, Between(2, 7));
  }

  void LookAway() {
    Note("loses the focus");
    game->SetPaused(true);
    Time::Skip(OneOf({1, 100, 90'000}));
    game->SetPaused(false);
    PlayFrame();
  }

  void Resize() {
    const glm::ivec2 size =
        OneOf<glm::ivec2>({{1080, 1920}, {1080, 2400}, {1536, 2048}, {270, 480}, {1920, 1080}, {700, 700}});
    Note("resizes to ", size.x, " x ", size.y);
    Screen::SetSize(size.x, size.y);
  }

  // Draws a frame, because the renderer keeps lists of its own, which the player's actions might corrupt. The
  // screenshot is small, because drawing is slow here.
  void Watch() {
    Note("looks at the picture");
    // Resize may have changed the window, so the size is remembered instead of going back to a
    // default.
    const int width = Screen::Width(), height = Screen::Height();
    Screen::SetSize(54, 96);
    PlayFrame();
    EXPECT_FALSE(engine::Display::TakeScreenshot().pixels.empty());
    Screen::SetSize(width, height);
  }

  void ChangeLuck() {
    using enum engine::AdvertOutcome;
    Adverts().outcome = OneOf({Earned, Earned, Cancelled, Failed});
    pace_ = OneOf({kShortestFrame, 1 / 60.f, 1 / 60.f, 1 / 30.f, 1 / 30.f, 0.f, 0.f, kLongestFrame});
    Note("adverts end as ", static_cast<int>(Adverts().outcome), ", frames take ", pace_);
  }

  void Rest() {
    Note("rests");
    LetGo();
    Wait(kSettleSeconds);
    // The gold is compared only if Play is in reach both before and after the second wait; a
    // window or a story that is still open skips the check.
    if (!MayGoToWork()) return;
    Wait(kSettleSeconds);
    if (MayGoToWork()) ExpectGoldAgrees();
  }

  // Does one thing that a sensible player would do now.
  void GetOn() {
    // The order is the priority, and a chance is drawn only if the conditions before it hold. At
    // home with no card to choose and a homesickness of 0.5, 0.75 * 0.9 * 0.5, or about a third of
    // the calls, get past the home branches; with 0.97 it is about 2%.
    if (StoryBot::WantsAttention()) return WorkOn();
    if (AtHome() && Chance(0.25f)) return DoATask();
    if (AtHome() && IsChoosing() && Chance(0.8f)) return TakeACard();
    if (AtHome() && Chance(0.1f)) return SwapClothes();
    if (AtHome() && Chance(homesickness_)) return Reach("btnPlay") ? Shop() : Dawdle();
    if (AtTheColourGame()) return MixAColour();
    if (AtMap() && Chance(homesickness_)) return Dawdle();
    if (AtWork() && Chance(0.3f)) {
      Note("may finish early");  // otherwise few days would end
      PlayManager::instance->currentStepClass->quickFinishPopProgress = 0;
    }
    for (int steps = OneOf({1, 1, 3}); steps > 0; --steps) WorkOn();
  }

  void DoATask() {
    Note("turns to task ", StaffTaskData::GetFirstTaskId());
    if (Chance(0.7f)) StaffTaskData::GM_AddAmount(20);  // otherwise few tasks would be done
    // Short-circuiting matters here and below: the second control is tried only if the first is
    // out of reach.
    if (Use("btnTask") || Use("btnHouseTask")) Wait(OneOf({0.f, 0.15f, 0.7f}));
    if (!Use("task_book/buy") && !Use("task_book/go")) Use(OneOf({"task_book/collect", "task_book/reward"}));
  }

  void TakeACard() {
    const char* card = OneOf({"card1/", "card2/", "card3/"});
    for (const char* button : {"btn_select", "btn_money", "btn_reward"}) Use(Concat(card, button));
  }

  void SwapClothes() {
    Note("turns to his clothes");
    for (const char* button : {"btnSkin", "btn_exchange"}) {
      if (Use(button)) Wait(OneOf({0.f, 0.5f, 1.f}));
    }
    const Ref<StaffView_Activity_SkinExchange> exchange = StaffView_MainUI::View_SkinExchangePop;
    if (!exchange) return;
    // Loops over a copy, because each Use plays frames in which the game may change the list. For
    // the same reason each card is tested again just before its use.
    for (const Ref<StaffUI_SkinNode> card : std::vector(exchange->list->skinNodes)) {
      if (card && Chance(0.8f)) Use(card->Object());
    }
    Use("btn_swap");
  }

  void MixAColour() {
    for (const char* control : {"pots/red", "pots/yellow", "pots/blue", "pots/white", "paint_it"}) {
      if (Chance(0.6f)) Use(control);
    }
    Dawdle();
  }

  void Shop() {
    // A curLockRoomId of kLiving + 2 means two open rooms. It must be above kLiving, because
    // openRooms serves as a divisor below.
    const int openRooms = House()->curLockRoomId - kLiving;
    const StaffRoom* room = Room(kLiving + chance_() % openRooms);
    if (!room->GetFirstNotBoughtFurnitureGroup()) room = Room(openRooms);
    Ref<StaffFurnitureNode> group = room->GetFirstNotBoughtFurnitureGroup();
    // The group is null if the room is fully bought. Then, and in a fifth of the other cases, any
    // group of the room will do, even one that is already bought.
    if (!group || Chance(0.2f))
      group = room->StaffFurnitureNodes()[chance_() % room->StaffFurnitureNodes().size()];
    Note("shops for ", group->GroupName());
    WalkTo(Flat(Lerp(group->uiTipsPos3D, room->Object()->Position(), 0.6f)) - kForward);
    Wait(0.5f);
    // Frames have passed during the walk, so the group may be gone by now and is tested again.
    if (!group || !Bubble(group)) return;
    if (const std::optional<Vec2> tip = engine::ScreenPositionOf(Bubble(group))) Poke(*tip, kThumb);
    Wait(OneOf({0.1f, 0.6f, 0.95f, 1.7f, 1.7f, 1.7f}));
    if (Chance(0.7f)) TakeACard();
  }

  void WorkOn() {
    // The first control that can be tapped ends the call. The last two conditions protect the code
    // below, which needs a level with a current step.
    if (CloseAWindow() || Use("btnPlay") || Use("btn_quickFinish") ||
        Use(Chance(0.6f) ? "View_CompletedUI/reward" : "View_CompletedUI/no_thanks") || !AtWork() ||
        AtTheColourGame()) {
      return Wait(0.4f);
    }
    const PlayManager& level = *PlayManager::instance;
    const SceneObject* box = engine::FindInScene("Prop_Box");
    const BackCarrierManager* back = level.player->Get<BackCarrierManager>();
    if (box && Chance(0.5f)) {
      Note("fetches the box");
      WalkTo(box->Position());
    } else if (back && (back->IsFull() || (back->CollectedCrashTilesCount() > 0 && Chance(0.15f)))) {
      Note("goes to the can");
      // A step with a place of its own for the load takes precedence over the barrel in the
      // garden.
      const SceneObject* roomsCan = level.currentStepClass->toolsTriggerArea;
      WalkTo((roomsCan ? roomsCan : level.gardenLogic->currGabageBarrelAreaTs.Get())->Position());
      Wait(0.6f);
    } else {
      const Vec3 start = level.gardenLogic->playerBornPos;  // every day's work is around there
      MowALane({start + Vec3(-4.5f, 0, 4), start + Vec3(5.5f, 0, 13)});
    }
  }

  void MowALane(const Bounds& lawn) {
    // A lawn 8.5 deep gives 8.5 / 0.9 = 9.4, rounded up to ten lanes, and lane 3 runs 3.5 / 10 of
    // the way in. Since lane_ lives on between calls, the next call takes the neighbouring lane
    // and wraps round after the last.
    const int lanes = CeilToInt(lawn.Size().z / kLaneWidth);
    const float z = Lerp(lawn.min.z, lawn.max.z, (lane_++ % lanes + 0.5f) / lanes);
    Note("mows along z ", z, " with a progress of ", PlayManager::instance->currentStepClass->progress);
    Vec3 from{lawn.min.x + 0.3f, 0, z}, to{lawn.max.x - 0.3f, 0, z};
    // Starts from the end that is nearer to the player.
    if (Walker()->Position().x > lawn.Centre().x) std::swap(from, to);
    WalkTo(from);
    WalkTo(to);
  }

  // The cards for newly bought furniture can't be closed, so this selects the first card.
  bool CloseAWindow() {
    // Play is left to the callers: tapping it here would send the player off to work while GetHome
    // is trying to keep him at home.
    if (SceneObject* next = StoryBot::NextTap(); next && next->name != "btnPlay" && Use(next)) return true;
    return Use("View_SkillBuffUnlock/collect") || Use(OneOf({"continue", "continue", "retry"})) ||
           Use("btn_goOn") || Use("btn_next") || Use("btn_close") || Use("close") ||
           Use("card1/btn_select") || Use("View_SpecLevel_TimeOut/no_thanks") ||
           Use("View_SpecLevel_Finished/no_thanks");
  }

  // Plays calmly: goes home first, then plays one whole day.
  void CalmDown() {
    Note("calms down");
    LetGo();
    pace_ = kFrame;
    GameTest::isAutoRunDay = false;  // the testers' panel may have made the days run by themselves
    // In a landscape window, the test build's panel covers the finish button.
    if (isTestBuild_) Screen::SetSize(Screen::kDefaultWidth, Screen::kDefaultHeight);
    // A fatal failure in there leaves only GetHome; the loop below then stops at its own
    // HasFailure check.
    GetHome();
    const int day = GameData::CurrLevel();
    // A purse at UINT64_MAX can't grow, which is why the check of the pay lets that value pass.
    const uint64_t gold = SavedGold();
    const float end = clock_ + 400;
    for (; GameData::CurrLevel() == day; Wait(1)) {
      ASSERT_TRUE(clock_ < end && !HasFailure()) << "The day doesn't end.";
      Finger::LetGo();
      if (CloseAWindow() || Use("btnPlay") || Use("btn_quickFinish")) continue;
      // Runs again every second, hence GetOrAdd, which keeps to one bot per level.
      if (AtWork()) PlayManager::instance->Object()->GetOrAdd<StickBot>();
    }
    // Checked before the player goes home, where a story may spend the pay.
    EXPECT_TRUE(SavedGold() > gold || gold == UINT64_MAX) << "The day paid nothing.";
    GetHome();
    // The test build's panel can set the day back.
    EXPECT_TRUE(GameData::CurrLevel() == day + 1 || isTestBuild_);
  }

  void GetHome() {
    float quiet = 0;  // seconds for which Play has been in reach; at first, a level may still be loading
    const float end = clock_ + 60;
    for (; quiet < kSettleSeconds; Wait(0.5f)) {
      ASSERT_TRUE(clock_ < end && !HasFailure()) << "There is no way home.";
      if (auto* panel = AtHome() ? Hub()->Get<StaffDebugger>() : nullptr) panel->OpenGM = false;
      // Play must be in reach in eight rounds in a row, 8 * 0.5 = 4 seconds. A single miss starts
      // the count again, so a window that pops up late is still dealt with.
      quiet = MayGoToWork() ? quiet + 0.5f : 0;
      if (Use("unlock_ui/drive_on") || (GlobalData::IsMapEnd && Use("btnMap"))) continue;
      if (Use("in_level/home") || CloseAWindow() || Use("View_CompletedUI/no_thanks")) continue;
      // The gear opens the way to in_level/home, which a later round taps.
      if (!Use("View_CompletedUI/reward") && AtWork()) Use("gear");
    }
    ExpectGoldAgrees();
    // Every view that paused the game must have given its pause back, and time must run at normal
    // speed, or the next level would start frozen or slowed.
    EXPECT_EQ(*PauseGame::pauseGameViewNum, 0);
    EXPECT_EQ(Time::Scale(), 1);

    if (!AtHome() || StaffStoryManager::IsPlaying()) return;  // a story is pointing at the Play button
    float furthest = 0;
    const Vec3 start = PlayerAt();
    // Tries four directions and keeps the greatest distance from the start, so walls on some sides
    // are no failure; he is stuck only if none of them moves him.
    for (const Vec3 direction : {kRight, kForward, -kRight, -kForward}) {
      Steer({PlayerAt() + direction * 5.f}, 0.3f);
      furthest = std::max(furthest, Distance(start, PlayerAt()));
    }
    // Goes home again and repeats the walk from there, because movement can't be judged while
    // something covers the HUD.
    if (!HudShows()) return GetHome();  // the player has walked into a gift box
    EXPECT_GT(furthest, 0.2f) << "He can't walk at " << Concat(start);
  }

  // Checks

  void ExpectGoldAgrees() {
    EXPECT_EQ(ShownGold(), SavedGold());
    EXPECT_EQ(View_GoldAndDiamondUI::Instance()->gold->GetText(), Format::numToKMB(SavedGold()));
    EXPECT_EQ(*CurrencyTools::targetAdCouponCount, GameData::CurrAdCoupon());
  }

  // Where the player is

  static bool LivesOnTheMap() { return GetParam().seed % 7 == 0; }
  static bool AtMap() { return WorldSceneManager::IsInitialized() && WorldSceneManager::Instance()->worldUI; }
  // A level without a current step is taken for the colour game, so code that has ruled this out
  // at work may use currentStepClass.
  static bool AtTheColourGame() { return AtWork() && !PlayManager::instance->currentStepClass; }
  static bool MayGoToWork() { return (AtHome() || AtMap()) && Reach("btnPlay"); }

  // Controls within reach

  static std::optional<Vec2> Reach(std::string_view control) { return Reach(engine::FindControl(control)); }
  static std::optional<Vec2> Reach(SceneObject* control) { return engine::TapPointOf(control); }

  std::optional<Vec2> AnyControl() {
    std::vector<std::pair<std::string, Vec2>> controls;
    for (SceneObject* control : Finger::ControlsInReach())
      controls.emplace_back(control->Path(), *engine::TapPointOf(control));
    if (isTestBuild_ && Chance(0.3f)) {
      // Searches by chance for a point on the panel. The last hit replaces the whole list, so the
      // panel is sure to be tapped; without a hit the ordinary controls remain.
      for (int tries = 0; tries < 100; ++tries) {
        if (const Vec2 point = Anywhere(); engine::DebugGui::Covers(point))
          controls = {{Concat("the debug panel at ", point / Screen::Size()), point}};
      }
    }
    if (controls.empty()) return std::nullopt;
    const auto& [path, point] = controls[chance_() % controls.size()];
    // Otherwise the player would leave for work before getting anything done at home.
    if (path.ends_with("/btnPlay") && Chance(homesickness_)) return std::nullopt;
    Note("taps ", path);
    return point;
  }

  // Fingers

  void Feed(TouchPhase phase, Vec2 point, int finger) {
    // Remembered for Lift, which must raise the finger where it last was.
    fingerAt_[finger] = point;
    Input::FeedTouch({.id = finger, .phase = phase, .position = point});
  }
  void Lift(int finger) { Feed(TouchPhase::Up, fingerAt_[finger], finger); }
  void PutDown(Vec2 point, int finger) {
    // Scribble may have left this finger down, so it is lifted before it touches again. The game
    // therefore also gets lifts of fingers that are already up.
    Lift(finger);
    Feed(TouchPhase::Down, point, finger);
  }
  void Poke(Vec2 point, int finger) {
    PutDown(point, finger);
    // A wait of 0 plays no frame, so the touch and its release reach the game within the same one.
    Wait(OneOf({0.f, 0.01f, 0.1f}));
    Lift(finger);
    Wait(OneOf({0.01f, 0.01f, 0.15f}));
  }
  void LetGo() {
    Input::ReleaseAll();
    PlayFrame();
  }

  bool Use(std::string_view control) { return Use(engine::FindControl(control)); }
  // Returns whether the control was tapped, not whether that had an effect. Poke plays frames, so
  // pointers to scene objects may be stale afterwards.
  bool Use(SceneObject* control) {
    const std::optional<Vec2> point = Reach(control);
    if (!point) return false;
    Note("uses ", control->Path());
    Poke(*point, kThumb);
    return true;
  }

  void WalkTo(Vec3 target) {
    if (!Walker()) return;
    engine::NavPath path;
    if (!engine::Navigation::FindPath(Walker()->Position(), target, path)) return Steer({target}, 1);
    // Allows 8 seconds for a target 10 away. The limit follows the straight distance, so a long
    // detour may be cut short.
    Steer(path.corners, 1 + Distance(Walker()->Position(), target) * 0.7f);
  }

  void Steer(const std::vector<Vec3>& corners, float maxSeconds) {
    // Held as a Ref and tested in the loop, because the walker can vanish when a frame changes the
    // scene.
    const Ref<SceneObject> walker = Walker();
    const Vec2 thumb = Screen::Size() * Vec2(0.5f, 0.35f);
    // One deadline covers all corners; once it has passed, the remaining ones are skipped without
    // a frame.
    const float end = clock_ + maxSeconds;
    Lift(kOtherFinger);
    PutDown(thumb, kThumb);
    Feed(TouchPhase::Move, thumb + Vec2(0, 30), kThumb);
    PlayFrame();
    for (const Vec3 corner : corners) {
      while (walker && clock_ < end && Length(Flat(corner - walker->Position())) > 0.3f) {
        const Vec3 offset = corner - walker->Position();
        Feed(TouchPhase::Move, thumb + Normalise(Vec2(offset.x, offset.z)) * 400.f, kThumb);
        PlayFrame();
      }
    }
    Lift(kThumb);
    PlayFrame();
  }

  // Time and chance

  void PlayFrame() {
    const float seconds = pace_ > 0 ? pace_ : Between(kShortestFrame, kLongestFrame);
    game->Advance(seconds);
    clock_ += seconds;
    // The checks stop after the first failure, so that its consequences don't bury it in the
    // report.
    if (HasFailure()) return;
    ExpectEverybodyInBounds();
    EXPECT_THAT(TakeErrors(), IsEmpty());
  }
  void Wait(float seconds) {
    // The last frame may run past the end by up to its own length, so long frames stretch short
    // waits.
    const float end = clock_ + seconds;
    while (clock_ < end) PlayFrame();
  }

  // Written by hand, because the standard's distributions differ between libraries.
  float Between(float from, float to) { return Lerp(from, to, (chance_() >> 8) / 0x1p24f); }
  bool Chance(float share) { return Between(0, 1) < share; }
  // Braces fix the order of the two draws, x before y; function arguments could be evaluated
  // either way round.
  Vec2 Anywhere() { return Screen::Size() * Vec2{Between(0, 1), Between(0, 1)}; }
  // Repeating a choice gives it more weight: {1, 1, 1, 2, 2, 5} yields 1 half of the time. The
  // list must not be empty.
  template <class T>
  T OneOf(std::initializer_list<T> choices) {
    return choices.begin()[chance_() % choices.size()];
  }

  void Note(const auto&... pieces) {
    // Nothing is added after a failure, so the diary's last line is the last thing noted before
    // it.
    if (!HasFailure()) diary_.push_back(Concat(clock_, " s, ", engine::ActiveSceneName(), ": ", pieces...));
  }
  void TearDown() override {
    const bool isHunt = std::getenv("GREENHOLD_WILD");
    if (!HasFailure()) return;
    if (game) KeepPicture(Concat("wild_", GetParam().seed));
    // A hunt prints the whole diary, an ordinary run only the last 30 lines.
    const size_t told = isHunt ? diary_.size() : std::min(diary_.size(), kDiaryLinesTold);
    for (const std::string& line : std::span(diary_).last(told)) std::puts(line.c_str());
  }

  float clock_ = 0;  // seconds of play, over all launches

 private:
  std::mt19937 chance_{static_cast<unsigned>(GetParam().seed)};
  float pace_ = 1 / 50.f;  // seconds per frame; 0 for random ones
  bool isTestBuild_ = false;
  float homesickness_ = 0;  // the chance of staying at home instead of going to work
  int lane_ = 0;
  Vec2 fingerAt_[2]{};
  std::vector<std::string> diary_;
};

TEST_P(WildPlayer, BreaksNothing) {
  // The clock runs on through relaunches, so two minutes mean 120 seconds of play in total. The
  // last habit may overrun them.
  Begin();
  while (clock_ < GetParam().minutes * 60 && !HasFailure()) DoSomething();
  if (!HasFailure()) CalmDown();
}

// Each test is named by its seed, so a failure under 7 can be played again with "7 1 2", as long
// as it ran for the default two minutes.
INSTANTIATE_TEST_SUITE_P(Seeds, WildPlayer, testing::ValuesIn(Games()),
                         [](const auto& game) { return std::to_string(game.param.seed); });

}  // namespace
