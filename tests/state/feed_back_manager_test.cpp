/*
 * Checks that sound, music and vibration follow their switches and that loops start, keep time and
 * stop. Sounds are read from the mixer and vibrations from the log, where each one leaves a line.
 */
#include "state/feed_back_manager.h"

#include "engine/audio/mixer.h"
#include "framework/tessel/core.h"
#include "state/save/game_data.h"
#include "state/scene_common.h"
#include "state/tables/new_config.h"
#include "support/game_test.h"

namespace {

class FeedBack : public GameTestBase {
 protected:
  FeedBack() {
    SceneCommon::Init();
    Tessel::Entrance();
  }
  // Removes the lines that it counts, so each call tells only what has happened since the one
  // before.
  int TakeVibrations() {
    return std::erase_if(logLines,
                         [](const std::string& line) { return line.find("VibrateShort") != line.npos; });
  }
};

TEST_F(FeedBack, AClickObeysEachSwitchByItself) {
  for (const auto& [sound, vibration] :
       {std::pair{true, true}, {true, false}, {false, true}, {false, false}}) {
    GameData::isSoundOn = sound;
    GameData::isVibrateOn = vibration;
    FeedBackManager::Instance()->ClickBtn();
    EXPECT_EQ(!engine::Mixer::Audible().empty(), sound);
    EXPECT_EQ(TakeVibrations(), vibration);
    // Lets the click fade out, or the next case would still hear it.
    RunFor(0.5f);
  }
}

TEST_F(FeedBack, MusicStartsOnlyWhenItIsOnButAlwaysStops) {
  for (bool music : {false, true}) {
    GameData::isMusicOn = music;
    FeedBackManager::Instance()->Loop_BGM(NewConfig::data_GamePlayAudios().背景音乐_主界面);
    EXPECT_EQ(!engine::Mixer::Audible().empty(), music);
  }
  // The second pass left the music playing. Switching it off first shows that stopping doesn't
  // depend on the switch.
  GameData::isMusicOn = false;
  FeedBackManager::Instance()->StopLoop_BGM();
  RunFor(0.2f);
  EXPECT_TRUE(engine::Mixer::Audible().empty());
}

TEST_F(FeedBack, ALoopOfVibrationsBeginsAtOnceAndKeepsItsPace) {
  FeedBackManager::Instance()->Loop_Vibrate();
  // A loop already runs, so this request for a much shorter interval must neither add a second
  // loop nor change the pace.
  VibrateManager::Instance()->PlayLoopVibrate(0.05f);
  Frames();
  EXPECT_EQ(TakeVibrations(), 1);
  RunFor(1);
  EXPECT_EQ(TakeVibrations(), 3);

  // Switching off ends the loop, and switching on again must not revive it.
  for (bool enabled : {false, true}) VibrateManager::Instance()->SetEnabled(enabled);
  RunFor(1);
  EXPECT_EQ(TakeVibrations(), 0);
}

}  // namespace
