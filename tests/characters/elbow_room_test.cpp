// Characters walk through each other, but are drawn side by side.
#include "characters/elbow_room.h"

#include "characters/staff_move_controller.h"
#include "engine/navigation/navigation.h"
#include "engine/scene/drawn_place.h"
#include "level/challenges/game_task_com_house_master_trigger.h"
#include "level/layer_manager.h"
#include "level/roles/tool_bumper.h"
#include "staff/people/staff_ai_random_move.h"
#include "staff/people/staff_friend_ctr.h"
#include "support/day_test.h"
#include "support/kinds.h"
#include "support/paying_test.h"

namespace {

// Somebody runs on the spot if he walks further than kMaxWalked, but stays within kOnTheSpot of his start.
// Turning round once at work is allowed.
constexpr float kOnTheSpot = 0.3f, kMaxWalked = 4 * kOnTheSpot;
// Covering kMaxWalked (1.2) in this time takes an average speed of about 1 per second, so slow
// shuffling does not count as running.
constexpr float kSecondsWatched = 1.2f;

// Only the TEST_P test may call GetParam(), since the TEST_F tests on this fixture have no
// parameter.
class ElbowRoomTest : public DayTest, public testing::WithParamInterface<PlayedKind> {
 protected:
  // The client comes first and the employees follow. The test with the pushed tool relies on this
  // order when it takes front().
  static std::vector<SceneObject*> Others() {
    std::vector<SceneObject*> others{
        LayerManager::Instance()->RopeLayer->NeedInChildren<GameTaskCom_HouseMasterTrigger>(true)->Object()};
    for (const Ref<Src_PlayerControl>& role : Player().listEmployee) others.push_back(role->Object());
    return others;
  }
  // Where the body is drawn, which may differ from its Position(). Height is left out, so
  // distances are measured on the ground.
  static Vec3 Seen(const SceneObject* body) { return Flat(engine::DrawnPosition(body)); }
};

TEST_P(ElbowRoomTest, NobodyRunsOnTheSpotBesideThePlayer) {
  ASSERT_TRUE(OpenDay(GetParam().day, Party::Everybody));
  ASSERT_TRUE(PassGreeting());
  RunFor(5);  // until the owner has gone home and everybody has found something to do
  for (const SceneObject* body : Others()) {
    for (const float distance : {0.4f, 0.8f, 1.2f}) {
      // Puts the player right in the body's way. The body's place and direction are read anew for
      // each distance, as it may have moved on.
      Player().MoveCtr()->ForceSettingPosition(Flat(body->Position()) + Flat(body->Forward()) * distance);
      const Vec3 start = Seen(body);
      float walked = 0, reach = 0;
      Vec3 last = start;
      for (float seconds = 0; seconds < kSecondsWatched; seconds += Time::FrameSeconds()) {
        Frames();
        walked += Distance(Seen(body), last);
        last = Seen(body);
        // The farthest point counts, not the last, so somebody who walks off and comes back is not
        // taken for running on the spot.
        reach = std::max(reach, Distance(last, start));
      }
      // Both conditions are needed. Standing still gives a small reach but also a short walk, and
      // walking away gives a long walk but a large reach. A walk of 1.5 within 0.2 fails.
      EXPECT_FALSE(walked > kMaxWalked && reach < kOnTheSpot)
          << body->Path() << " from " << distance << ": " << walked << " within " << reach;
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Days, ElbowRoomTest, testing::ValuesIn(kPlayedKinds),
                         testing::PrintToStringParamName());

TEST_F(ElbowRoomTest, CharactersInOnePlaceAreDrawnSideBySideWithoutAJump) {
  ASSERT_TRUE(OpenDay(1, Party::Everybody));
  ASSERT_TRUE(PassGreeting());
  std::vector<SceneObject*> party;
  for (const Ref<Src_PlayerControl>& role : Player().listPlayerAndEmployee) party.push_back(role->Object());
  const Vec3 place = party.front()->Position();
  // How far the drawing is shifted from the real place.
  const auto aside = [&](const SceneObject* body) { return Seen(body) - Flat(body->Position()); };
  for (int frame = 0; frame < 50; ++frame) {
    std::vector<Vec3> before;
    for (SceneObject* body : party) {
      // Everybody is put back on the same spot in each frame, so only the drawing can part them.
      body->SetPosition(place);
      before.push_back(aside(body));
    }
    Frames();
    // The shift has to grow gradually. A change of 0.2 or more in one frame would be seen as a
    // jump.
    for (size_t i = 0; i < party.size(); ++i) EXPECT_LT(Distance(aside(party[i]), before[i]), 0.2f);
  }
  EXPECT_LT(Distance(Seen(party.front()), Flat(place)), 0.1f) << "the player gave way";
  for (size_t i = 0; i < party.size(); ++i) {
    // The bodies were last put back one frame ago, so 0.2 leaves room for a single step of their
    // own.
    EXPECT_LT(Distance(Flat(party[i]->Position()), Flat(place)), 0.2f) << "somebody was really moved";
    for (size_t j = 0; j < i; ++j)
      EXPECT_GT(Distance(Seen(party[i]), Seen(party[j])), 0.4f) << party[i]->Path() << party[j]->Path();
  }
}

TEST_F(ElbowRoomTest, DogsThatWaitBehindEachOtherAreDrawnSideBySide) {
  ASSERT_TRUE(OpenDay(1, Party::Everybody));
  ASSERT_TRUE(PassGreeting());
  std::vector<SceneObject*> dogs;
  for (const Ref<Src_PlayerControl>& role : Player().listEmployee) {
    if (role->relationship == ERelationship::Dog) dogs.push_back(role->Object());
  }
  const Vec3 place = Player().Object()->Position() + kRight * 4.f;
  for (int frame = 0; frame < 50; ++frame) {
    for (size_t i = 0; i < dogs.size(); ++i) {
      // The dogs stand in a line, 0.6 apart, all facing along it. The gap checked below is
      // therefore across the line, in x, where their real places do not differ.
      dogs[i]->SetPosition(place + kForward * (0.6f * static_cast<float>(i)));
      dogs[i]->SetRotation(kNoRotation);
    }
    Frames();
  }
  for (size_t i = 1; i < dogs.size(); ++i)
    EXPECT_GT(std::abs(Seen(dogs[i]).x - Seen(dogs[i - 1]).x), 0.35f) << i;

  const Vec3 seen = Seen(dogs[0]);
  // The second dog runs straight through the first, from 1.5 behind to 1.5 ahead, at 3 per second.
  for (float way = -1.5f; way < 1.5f; way += 3 * kFrame) {
    dogs[0]->SetPosition(place);
    dogs[1]->SetPosition(place + kForward * way);
    Frames();
  }
  EXPECT_LT(Distance(Seen(dogs[0]), seen), 0.15f) << "a resting dog slid aside for a running one";
}

TEST_F(ElbowRoomTest, AnOvertakenCompanionStepsAsideRatherThanAhead) {
  ASSERT_TRUE(OpenDay(1, Party::Everybody));
  ASSERT_TRUE(PassGreeting());
  SceneObject* companion = Player().listEmployee.front()->Object();
  const Vec3 start = Player().Object()->Position() - kForward * 1.5f;  // away from the others
  float ahead = 0, beside = 0;
  for (float seconds = 0; seconds < 3; seconds += kFrame) {
    // The player moves at 2.5 per second and the companion at 1.8 with a lead of 0.9. The gap
    // shrinks by 0.7 per second, so she is overtaken after about 1.3 of the 3 seconds.
    Player().MoveCtr()->ForceSettingPosition(start + kRight * (2.5f * seconds));
    companion->SetPosition(start + kRight * (0.9f + 1.8f * seconds));
    companion->SetRotation(Euler(0, 90, 0));
    Frames();
    const Vec3 aside = Seen(companion) - Flat(companion->Position());
    // Both walk along x, so x is ahead and z is to the side. Falling back gives a negative x and
    // doesn't count, while a step to either side does.
    ahead = std::max(ahead, aside.x);
    beside = std::max(beside, std::abs(aside.z));
  }
  EXPECT_GT(beside, ahead);
}

TEST_F(ElbowRoomTest, NobodyIsDrawnBeyondTheEdgeOfTheGroundOrInAPushedTool) {
  ASSERT_TRUE(OpenDay(1));
  ASSERT_TRUE(PassGreeting());
  Walk("w", 0.2f);  // the player picks up the mower
  RunFor(3);        // the client goes home
  SceneObject* client = Others().front();
  const Vec3 here = Flat(Player().Object()->Position());
  // MoveAlongSurface gives the part of the long way to the right that the ground allows, so adding
  // it to the start yields the edge.
  const Vec3 edge = here + engine::Navigation::MoveAlongSurface(here, kRight * 100.f);
  client->SetPosition(edge - kRight * 0.1f);
  // The player stands 0.2 further inside than the client, so the plain way to part them would lead
  // over the edge. The client must still be shifted, but may not be drawn past it.
  Player().MoveCtr()->ForceSettingPosition(edge - kRight * 0.3f);
  RunFor(0.5f);
  EXPECT_GT(Distance(Seen(client), Flat(client->Position())), 0.05f);
  EXPECT_LT(Seen(client).x, edge.x + 0.01f);

  Player().MoveCtr()->ForceSettingPosition(here);
  Frames(2);
  const auto* tool = Player().Object()->NeedInChildren<ToolBumper>();
  const Vec3 middle = Flat(tool->Object()->ToWorld(tool->centre));
  // The client is really inside the tool now, and must be drawn outside its radius with 0.2 to
  // spare.
  client->SetPosition(middle);
  RunFor(0.5f);
  EXPECT_GT(Distance(Seen(client), middle), tool->radius + 0.2f);
}

class ElbowRoomAtHome : public PayingTestBase {};

TEST_F(ElbowRoomAtHome, ARestingCompanionIsDrawnBesideThePlayerUntilSheWalksOn) {
  MeetCompanion();
  RunFor(1);
  const SceneObject* companion = Hub()->friendCtr->Object();
  Hub()->friendCtr->npcAI()->RefreshStatus(EAIStatus::Idle);
  PutPlayer(companion->Position());
  const auto aside = [&] { return Length(Flat(engine::DrawnPosition(companion) - companion->Position())); };
  RunFor(0.3f);
  EXPECT_GT(aside(), 0.4f);
  // The player is no longer in the way, but a companion at rest must keep her shift. Only walking
  // may end it.
  PutPlayer(companion->Position() + kRight * 2.f);
  RunFor(0.4f);
  EXPECT_GT(aside(), 0.4f) << "she slid back";
  Hub()->friendCtr->npcAI()->RefreshStatus(EAIStatus::Moving);
  // Waits for at most 1440 frames of 1/144 second, which is 10 seconds. At this rate a walking
  // step in one frame is tiny and could pass for rest.
  for (int frame = 0; frame < 1440 && aside() >= 0.1f; ++frame) Frames(1, 1 / 144.f);
  EXPECT_LT(aside(), 0.1f) << "at a high frame rate she seems to rest while she walks";
}

TEST_F(ElbowRoomAtHome, ARestingCompanionMakesWaySmoothlyForASlowPlayer) {
  MeetCompanion();
  RunFor(1);
  SceneObject* companion = Hub()->friendCtr->Object();
  Hub()->friendCtr->StartStory_Idle();
  companion->SetRotation(kNoRotation);
  const Vec3 place = Flat(companion->Position());
  Vec3 seen = place;
  float fastest = 0;
  for (float x = -1; x < 1; x += 0.45f * kFrame) {
    // The sideways wobble stays between -0.026 and -0.014, so the player passes almost through her
    // middle but always on the same side.
    PutPlayer(place + Vec3(x, 0, 0.006f * std::sin(x * 20) - 0.02f));  // as with an unsteady thumb
    Frames();
    const Vec3 last = std::exchange(seen, Flat(engine::DrawnPosition(companion)));
    // The way drawn in one frame divided by its length gives a speed. It must stay below 1 per
    // second while the player passes at 0.45.
    fastest = std::max(fastest, Distance(seen, last) / kFrame);
  }
  EXPECT_LT(fastest, 1);
}

}  // namespace
