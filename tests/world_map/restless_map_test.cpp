// Two fingers tap anything on the map at any moment. After that, a calm player must still be able to start a
// day's work.
#include <random>

#include "engine/input/input.h"
#include "engine/scene/lifecycle.h"
#include "engine/storage/saves.h"
#include "framework/const_strings.h"
#include "support/map_test.h"
#include "views/currency_tools.h"

namespace {

// The parameter seeds chance_, which makes all the random choices here, so a seed repeats the same
// draws as long as the game answers them alike.
class RestlessMap : public MapTest, public testing::WithParamInterface<int> {
 protected:
  // A value listed twice is drawn about twice as often: {1, 1, 2} gives 2 in a third of the draws.
  // The list must not be empty, because its size is the divisor.
  template <class T>
  T OneOf(std::initializer_list<T> choices) {
    return choices.begin()[chance_() % choices.size()];
  }

  static std::vector<Vec2> Controls() {
    std::vector<Vec2> points;
    for (const SceneObject* root : std::vector(engine::Lifecycle::KeptRoots())) {
      for (engine::PointerHandler* handler : root->GetAllInChildren<engine::PointerHandler>()) {
        if (!handler->Handles(engine::PointerEventKind::Click)) continue;
        if (const auto point = engine::TapPointOf(dynamic_cast<Component*>(handler)->Object()))
          points.push_back(*point);
      }
    }
    return points;
  }

  // The second finger may stay down while the first one's tap takes effect.
  int TapOneOrTwo() {
    // The points are fixed before the first touch. If that touch changes the scene, the later
    // events still land on the old places.
    const std::vector<Vec2> controls = Controls();
    if (controls.empty()) return 0;
    std::vector<Vec2> points(OneOf({1, 1, 2}));
    for (Vec2& point : points) point = controls[chance_() % controls.size()];
    // With two fingers the order is down 0, down 1, up 0, up 1. A draw of 0 frames lets the next
    // event follow with no frame between them.
    for (const auto phase : {engine::TouchPhase::Down, engine::TouchPhase::Up}) {
      for (int finger = 0; finger < std::ssize(points); ++finger) {
        engine::Input::FeedTouch({.id = finger, .phase = phase, .position = points[finger]});
        Frames(OneOf({0, 0, 1, 20}));
      }
    }
    return std::ssize(points);
  }

  // A failed ASSERT leaves only this helper, so the loop that calls it also has to look at
  // HasFailure().
  void GoBackToTheMap() {
    ASSERT_TRUE(ReachLevel());
    RunFor(0.5f);
    PlayManager::instance->gameUI->CloseGame();
    ASSERT_TRUE(ReachMap());
  }

  std::mt19937 chance_{static_cast<unsigned>(GetParam())};
};

TEST_P(RestlessMap, BreaksNothingAndLeadsToWork) {
  ASSERT_TRUE(OpenMap(OneOf({1, 8, 13, 17, 33}), [] {
    GameData::DiamondIncrease(300);
    GameData::SkinUnlockPointIncrease(9);
    engine::Saves::Player().Set(ConstStrings::lastPlayTimeStamp, Time::UtcSeconds() - 9000);
  }));
  int taps = 0;
  for (int round = 0; round < 200 && !HasFailure(); ++round) {
    Adverts().outcome = OneOf({engine::AdvertOutcome::Earned, engine::AdvertOutcome::Failed});
    if (WorldSceneManager::IsInitialized()) {
      taps += TapOneOrTwo();
      Frames(OneOf({1, 1, 10, 40}));
    } else {
      GoBackToTheMap();
    }
  }
  // Without this, a run that found almost nothing to tap would pass.
  EXPECT_GT(taps, 20);

  // Clears away what the taps left open, with at most one tap a second on the first name in the
  // list that can be tapped.
  for (int second = 0; WorldSceneManager::IsInitialized() && !engine::FindControl("btnPlay"); ++second) {
    ASSERT_LT(second, kMaxLoadSeconds);
    for (const char* wayOn : {"Panel_OffLine/collect", "drive_on", "close", "btn_close", "btnMap"}) {
      if (TapOn(wayOn)) break;
    }
    RunFor(1);
  }
  // The random taps may already have led into a level, and then there is no map left to compare or
  // to tap.
  if (WorldSceneManager::IsInitialized()) {
    EXPECT_EQ(*CurrencyTools::targetGoldCount, GameData::CurrGold());
    EXPECT_EQ(View().diamond->GetText(), Concat(GameData::CurrDiamond()));
    ASSERT_TRUE(TapOn("btnPlay"));
  }
  EXPECT_TRUE(ReachLevel());
}

// Range leaves out its end, so the seeds are 1 to 4.
INSTANTIATE_TEST_SUITE_P(Seeds, RestlessMap, testing::Range(1, 5));

}  // namespace
