// People don't collide; the picture makes room.
#include "characters/elbow_room.h"

#include "characters/staff_move_controller.h"
#include "engine/physics/step_smoothing.h"
#include "level/challenges/game_task_com_house_master_trigger.h"
#include "level/layer_manager.h"
#include "staff/people/staff_ai_random_move.h"
#include "staff/people/staff_friend_ctr.h"
#include "support/day_test.h"
#include "support/kinds.h"
#include "support/paying_test.h"

namespace {

constexpr float kMostWay = 0.8f, kOnTheSpot = 0.3f;
constexpr float kSecondsWatched = 1.2f;

class ElbowRoomTest : public DayTest, public testing::WithParamInterface<PlayedKind> {
 protected:
  static std::vector<SceneObject*> Others() {
    std::vector<SceneObject*> others{
        LayerManager::Instance()->RopeLayer->GetInChildren<GameTaskCom_HouseMasterTrigger>(true)->Object()};
    for (const Ref<Src_PlayerControl>& role : Player().listEmployee) others.push_back(role->Object());
    return others;
  }
  static Vec3 Seen(const SceneObject* body) { return Flat(engine::DrawnPosition(body)); }
};

TEST_P(ElbowRoomTest, NobodyRunsOnTheSpotBesideHim) {
  ASSERT_TRUE(OpenDay(GetParam().day, Party::Everybody));
  ASSERT_TRUE(PassGreeting());
  RunFor(5);  // the owner goes home, and all have found something to do
  for (const SceneObject* body : Others()) {
    for (const float distance : {0.4f, 0.8f, 1.2f}) {
      Player().MoveCtr()->ForceSettingPosition(Flat(body->Position()) + Flat(body->Forward()) * distance);
      const Vec3 start = Seen(body);
      float way = 0, reach = 0;
      Vec3 last = start;
      for (float seconds = 0; seconds < kSecondsWatched; seconds += Time::Frame()) {
        Frames();
        way += Distance(Seen(body), std::exchange(last, Seen(body)));
        reach = std::max(reach, Distance(last, start));
      }
      EXPECT_FALSE(way > kMostWay && reach < kOnTheSpot)
          << body->Path() << " from " << distance << ": " << way << " within " << reach;
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Days, ElbowRoomTest, testing::ValuesIn(kPlayedKinds),
                         testing::PrintToStringParamName());

TEST_F(ElbowRoomTest, WhoStandsInSomebodyIsDrawnBesideHim) {
  ASSERT_TRUE(OpenDay(1, Party::Everybody));
  ASSERT_TRUE(PassGreeting());
  SceneObject* companion = Player().listEmployee.front()->Object();
  const Vec3 place = Player().Object()->Position();
  for (int frame = 0; frame < 30; ++frame) {
    companion->SetPosition(place);
    Frames();
  }
  EXPECT_LT(Distance(companion->Position(), place), 0.2f) << "she was pushed";
  EXPECT_GT(Distance(Seen(companion), Seen(Player().Object())), 0.4f);
  EXPECT_LT(Distance(Seen(Player().Object()), Flat(place)), 0.05f) << "he gives way";
}

class ElbowRoomAtHome : public PayingTestBase {};

TEST_F(ElbowRoomAtHome, WhoRestsWhereThePlayerStopsIsDrawnBesideHimUntilHeGoes) {
  MeetCompanion();
  RunFor(1);
  const SceneObject* companion = Hub()->friendCtr->Object();
  Hub()->friendCtr->npcAI()->RefreshStatus(EAIStatus::Idle);
  PutPlayer(companion->Position());
  const auto aside = [&] { return Length(Flat(engine::DrawnPosition(companion) - companion->Position())); };
  RunFor(0.3f);
  EXPECT_GT(aside(), 0.4f);
  PutPlayer(companion->Position() + kRight);
  RunFor(0.4f);
  EXPECT_LT(aside(), 0.05f);
}

}  // namespace
