// Checks the cost of every frame of a day, alone and with the whole party.
#include "engine/host/screen.h"
#include "engine/interface/pointer.h"
#include "level/roles/back_carrier_manager.h"
#include "state/game_config.h"
#include "state/save/game_data.h"
#include "support/frame_budget.h"
#include "support/level_test.h"
#include "support/party.h"
#include "support/tables.h"

namespace {

struct Device {
  const char* name;
  int width, height;
};
constexpr Device kDevices[] = {{"tablet", 1536, 2048}, {"tall", 1080, 2400}, {"phone", 1080, 1920}};

class LevelPictures : public LevelTest, public testing::WithParamInterface<std::tuple<int, bool>> {
 protected:
  LevelPictures() { SetLawnDays(); }

  static int Day() { return std::get<0>(GetParam()); }
  static bool WithParty() { return std::get<1>(GetParam()); }

  void Look(std::string_view moment) {
    if (!PicturesAreKept()) return;
    for (const Device& device : kDevices) {
      engine::Screen::SetSize(device.width / 2, device.height / 2);
      game->GameFrame(0);
      KeepPicture(Concat("day", Day(), WithParty() ? "_party_" : "_alone_", device.name, "_", moment));
    }
    engine::Screen::SetSize(FrameBudget::kWidth, FrameBudget::kHeight);
  }

  [[nodiscard]] bool WorkUntil(const std::function<bool()>& done) {
    return RunUntil(
        [&] {
          engine::FeedTap(engine::FindControl("View_SkillBuffUnlock/collect"));
          return done();
        },
        200);
  }
};

TEST_P(LevelPictures, StayWithinTheBudget) {
  if (WithParty()) BringCompanions();
  SceneCommon::Init();
  GameData::SetCurrLevel(Day());
  GameTest::s_isPlayAuto = true;  // the level reads it when it begins
  ASSERT_TRUE(EnterLevel());
  const FrameBudget budget(kMowingFrame);
  Frames(2);
  GameTest::s_isPlayAuto = false;  // off again, so that the player first listens to the owner
  ASSERT_TRUE(HearGreeting());
  RunFor(0.6f);
  Look("1_greeting");

  GameTest::s_isPlayAuto = true;
  const BackCarrierManager& back = *Player().Get<BackCarrierManager>();
  ASSERT_TRUE(WorkUntil([] { return Step().progressPart1 >= 0.25f; }));
  Look("2_half");
  if (!WithParty()) {  // the dogs leave the player too little for a full load
    ASSERT_TRUE(WorkUntil([&] { return back.IsFull(); }));
    RunFor(0.5f);
    Look("3_full");
  }
  ASSERT_TRUE(WorkUntil([&] { return back.IsPull; }));
  RunFor(0.25f);
  Look("4_can");

  ASSERT_TRUE(WorkUntil([] { return engine::FindControl("btn_quickFinish") != nullptr; }));
  RunFor(0.5f);
  Look("5_finish");
  ASSERT_TRUE(WorkUntil([this, frame = 0]() mutable {  // a new skill may be shown first
    if (frame++ % 60 == 0) (void)TapOn("btn_quickFinish");
    return engine::FindControl("View_CompletedUI/reward") != nullptr;
  }));
  RunFor(1);
  Look("6_reward");
}

INSTANTIATE_TEST_SUITE_P(Days, LevelPictures, testing::Combine(testing::Values(1, 2, 3), testing::Bool()));

}  // namespace
