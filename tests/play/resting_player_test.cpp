// The player rests somewhere while his party works on.
#include "characters/staff_move_controller.h"
#include "engine/host/screen.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "support/day_test.h"
#include "support/kinds.h"

namespace {

constexpr float kSecondsWatched = 60;
constexpr float kMinShare = 0.6f;  // share of the usual work; low, because chance plays a part
constexpr float kBesideHim = 1.5f;
constexpr float kMaxSecondsOnTheSpot = 2.5f;
constexpr Vec3 kOddSpots[] = {{1.5f, 0, 4}, {-2, 0, 8}};  // relative to the player's starting point

struct RestingPlace {
  std::string name;
  Vec3 position{};
};

// Measures how long somebody walks without getting anywhere.
struct Treading {
  Vec3 place{};
  float seconds = 0;

  // Meant to be called once per frame. The place stays put while he is stuck, so small steps add
  // up: at 0.1 per frame he is free after about three. Someone who stands still on purpose is not
  // counted.
  void Note(const Src_PlayerControl& role) {
    const Vec3 now = role.Object()->Position();
    const bool isStuck = role.isMoving() && Distance(now, place) < 0.3f;
    seconds = isStuck ? seconds + Time::FrameSeconds() : 0;
    if (!isStuck) place = now;
  }
};

// Plays the same day afresh for each resting place and compares the party's progress after a
// minute with that of a day on which the player stays at his starting point.
class RestingPlayer : public DayTest, public testing::WithParamInterface<PlayedKind> {
 protected:
  [[nodiscard]] bool Begin() {
    Relaunch();
    engine::Screen::SetSize(540, 960);
    if (!OpenDay(GetParam().day, Party::Everybody)) return false;
    const auto isHis = [] {
      return Player().metRoomMaster && !Player().IsPlannerOn() && GameManager::playerCanTouch();
    };
    // Waits until the owner has been met, no planner is on and touches count, since the walk below
    // must really move him.
    if (!WorkUntil(isHis, 30)) return false;
    Walk("s", 0.4f);
    return Player().beginWork;
  }

  // Needs an open day. Names and positions are copied, so the list outlasts the relaunch in each
  // WatchFrom.
  static std::vector<RestingPlace> Places() {
    std::vector<RestingPlace> places;
    const Src_GardenLogic& garden = *Step().gardenLogic;
    if (const SceneObject* areas = garden.currPeripheralTriggerAreaTs) {
      for (const SceneObject* area : areas->Children()) {
        if (area->IsActive()) places.push_back({area->name, area->Position()});
      }
    }
    if (const SceneObject* station = Step().toolsTriggerArea)
      places.push_back({station->name, station->Position()});
    if (const Src_LevelNode* room = Step().levelNode) places.push_back({"door", room->doorObj->Position()});
    for (const Vec3 offset : kOddSpots)
      places.push_back({Concat("odd ", offset.x), garden.playerBornPos + offset});
    return places;
  }

  // Makes the player rest at this place, and returns how much work the party has done after a minute.
  float WatchFrom(const RestingPlace& place) {
    // Not an ASSERT, which cannot be used in a function that returns a value.
    EXPECT_TRUE(Begin());
    Player().MoveCtr()->ForceSettingPosition(Flat(place.position));
    std::vector<Treading> treading(Player().listEmployee.size());
    float longest = 0;
    const float end = Time::Game() + kSecondsWatched;
    EXPECT_TRUE(WorkUntil([&] {
      // Notes everybody in each frame, but lets the time count only while he is within 1.5 of the
      // player, as delays elsewhere are not the player's doing.
      for (size_t i = 0; i < treading.size(); ++i) {
        const Src_PlayerControl& role = *Player().listEmployee[i];
        treading[i].Note(role);
        if (Distance(role.Object()->Position(), Player().Object()->Position()) < kBesideHim)
          longest = std::max(longest, treading[i].seconds);
      }
      return Time::Game() > end;
    }));
    EXPECT_LT(longest, kMaxSecondsOnTheSpot) << "somebody runs on the spot beside the player";
    KeepPicture(Concat("resting_", GetParam().name, "_", place.name));
    return Step().progress;
  }
};

TEST_P(RestingPlayer, KeepsNobodyFromWork) {
  ASSERT_TRUE(Begin());
  const std::vector<RestingPlace> places = Places();
  const float usual = WatchFrom({"aside", Step().gardenLogic->playerBornPos});
  // A party that does nothing even undisturbed gives no measure to compare with.
  ASSERT_GT(usual, 0);
  for (const RestingPlace& place : places) {
    SCOPED_TRACE(place.name);
    // If the usual progress is 0.5, each place must allow more than 0.3.
    EXPECT_GT(WatchFrom(place), usual * kMinShare);
  }
}

INSTANTIATE_TEST_SUITE_P(Days, RestingPlayer, testing::ValuesIn(kPlayedKinds),
                         testing::PrintToStringParamName());

}  // namespace
