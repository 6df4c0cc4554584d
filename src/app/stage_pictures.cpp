/*
 * Runs one of two coroutines on an object that outlives scenes: TakeDay() follows a level from its
 * start to its result and then quits, while Film() loops without an end of its own. Both call
 * Shoot(), which saves the current moment once for each entry of kDevices. The game keeps running
 * during a shot, so the pictures of one moment are a few frames apart.
 */
#include "app/stage_pictures.h"

#include <cstdlib>

#include "app/day_bot.h"
#include "app/finger.h"
#include "app/story_bot.h"
#include "engine/host/display.h"
#include "engine/host/main_loop.h"
#include "engine/host/screen.h"
#include "framework/tessel/ui.h"
#include "level/dinosaur_park/spec_level_views.h"
#include "level/gold_manager.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/views/view_completed_ui.h"
#include "level/views/view_game_ui.h"
#include "level/work/base_step_class.h"
#include "state/game_config.h"
#include "state/spec_level_handle.h"

namespace {

struct Device {
  const char* name;
  int width, height;
};
// The last entry's size stays in force after each shot, so the game is played at 768 x 1024
// between pictures.
constexpr Device kDevices[] = {{"tall", 540, 1200}, {"phone", 540, 960}, {"tablet", 768, 1024}};
constexpr int kWages = 285;
constexpr float kLongestWork = 150;  // seconds
constexpr int kFramesToSettle = 4;   // until the interface has adapted to a new screen size
constexpr float kSecondsApart = 0.5f;
constexpr int kPicturesPerLine = 3;

}  // namespace

void StagePictures::Begin(std::string folder, bool isAtWork) {
  SceneObject* object = SceneObject::Create("StagePictures");
  object->KeepAcrossScenes();
  auto* pictures = object->Add<StagePictures>();
  // Set before the routine starts, because Shoot() builds its file paths from it.
  pictures->folder_ = std::move(folder);
  pictures->StartRoutine(isAtWork ? pictures->TakeDay() : pictures->Film());
}

Routine StagePictures::Film() {
  int waited = 0;
  for (int taken = 0;; ++taken) {
    // Taken before the shot, so that the time spent on saving counts towards the half second. If a
    // shot takes longer than that, the next one follows without a pause.
    const double next = Time::Real() + kSecondsApart;
    // Pads to two digits, giving 00, 01 and so on to 99, so that up to a hundred pictures sort by
    // name in the order taken.
    co_await Shoot(Concat(taken < 10 ? "0" : "", taken));
    // Counts the pictures in a row for which there was something to tap; one without a control
    // starts the count again.
    waited = StoryBot::NextTap() ? waited + 1 : 0;
    // Taps after the third such picture, so that a line of speech is on screen long enough to be
    // read. If the tap fails, the count stays at three or more and the tap is tried again after
    // the next picture.
    if (waited >= kPicturesPerLine && Finger::Tap(StoryBot::NextTap())) waited = 0;
    co_await Until([next] { return Time::Real() >= next; });
  }
}

Routine StagePictures::TakeDay() {
  // The level and its player appear only some time after the scene starts, and everything below
  // relies on both.
  co_await Until([] { return PlayManager::instance && PlayManager::instance->player; });
  const Ref<Src_PlayerControl> hero = PlayManager::instance->player;
  co_await Seconds(0.4f);
  co_await Shoot("1_owner");
  co_await Until([hero] { return hero->metRoomMaster; });
  // Passes at once in an ordinary level. In a park it waits for the tips view, which is then
  // removed so that it doesn't cover the greeting.
  co_await Until([] { return !SpecLevelHandle::s_canEnter || UI::getView<View_SpecLevel_GameplayTips>(); });
  UI::destroyView<View_SpecLevel_GameplayTips>();
  co_await Seconds(0.6f);
  co_await Shoot("2_greeting");
  co_await Seconds(1.1f);
  co_await Shoot("3_challenge");
  co_await Seconds(3);  // the camera moves to the work
  co_await Shoot("4_work");
  // Works until the finish button appears, so that the last pictures also show whether carried goods and the
  // mud on the dogs are gone.
  GameTest::s_isPlayAuto = true;
  const Ref<SceneObject> finish = PlayManager::instance->gameUI->btn_quickFinish;
  // Gives up after kLongestWork seconds, so that the run still reaches its last pictures if the
  // button never appears.
  for (float worked = 0; !finish->IsActive() && worked < kLongestWork; worked += Time::FrameSeconds()) {
    DayBot::ClosePopUp();
    co_await NextFrame();
  }
  GoldManager::instance->levelGetGold = kWages;  // for a park, whose result view opens in Success()
  // Completes the step by hand, whether the loop ended through the button or through the time
  // limit.
  PlayManager::instance->currentStepClass->progress = 1;
  PlayManager::instance->currentStepClass->Success();
  GoldManager::instance->levelGetGold = kWages;  // for a day, whose result view opens after the cheer
  co_await Seconds(0.4f);
  co_await Shoot("5_cheer");
  // A day and a park end in different views, so either one will do.
  co_await Until([] { return UI::getView<View_CompletedUI>() || UI::getView<View_SpecLevel_Finished>(); });
  co_await Seconds(1);
  co_await Shoot("6_result");
  engine::Quit(EXIT_SUCCESS);
}

Routine StagePictures::Shoot(std::string moment) {
  // Shoot("1_owner") writes 1_owner_tall.png, 1_owner_phone.png and 1_owner_tablet.png. With four
  // frames to settle for each size, one call takes at least twelve frames.
  for (const Device& device : kDevices) {
    engine::Screen::SetSize(device.width, device.height);
    for (int frame = 0; frame < kFramesToSettle; ++frame) co_await NextFrame();
    if (!engine::Display::SaveScreenshot(Concat(folder_, "/", moment, "_", device.name, ".png")))
      engine::Quit(EXIT_FAILURE);
  }
}
