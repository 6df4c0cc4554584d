/*
 * Starts the game from the command line and reports the outcome as an exit code. main parses the
 * arguments and either prints the help or hands them to Play, which creates the engine, checks
 * that it can save, settles clock, build type and scene, attaches the bots and recorders that were
 * asked for, and runs the main loop. The order in Play matters: the engine comes before the saved
 * data is read, and the settings that a scene may look at come before it is loaded.
 */
#include <cstdio>
#include <cstdlib>
#include <ctime>

#include "app/career_bot.h"
#include "app/day_bot.h"
#include "app/launch_options.h"
#include "app/moment_logger.h"
#include "app/stage_pictures.h"
#include "app/story_bot.h"
#include "app/types.h"
#include "app/watcher.h"
#include "engine/assets/content.h"
#include "engine/engine.h"
#include "engine/host/desktop_adverts.h"
#include "engine/host/main_loop.h"
#include "engine/host/window.h"
#include "engine/scene/project.h"
#include "engine/scene/scenes.h"
#include "engine/storage/saves.h"
#include "framework/const_strings.h"
#include "level/main_game_scene.h"
#include "sdk/adverts/ferrow_sdk_listener.h"
#include "state/game_config.h"
#include "state/save/game_data.h"
#include "state/spec_level_handle.h"

namespace {

// Differs from EXIT_FAILURE, so that a script can tell a mistyped command from a run that failed.
constexpr int kWrongUsage = 2;
constexpr const char* kTitle = "Greenhold";

int Refuse(std::string_view why) {
  Error(why);
  return kWrongUsage;
}

std::filesystem::path UsersDataFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  // An empty XDG_DATA_HOME counts as unset. With HOME at /home/me the result is then
  // /home/me/.local/share/greenhold, and without HOME it lies below the current folder.
  if (data && *data) return std::filesystem::path(data) / "greenhold";
  return std::filesystem::path(home ? home : ".") / ".local/share/greenhold";
}

std::string BuildTypes() {
  std::string names;
  // Each name brings its own space in front, which is why the message in Play has none after
  // "only".
  for (const EBuildType type : engine::EnumValues<EBuildType>()) names += Concat(" ", type);
  return names;
}

// A headless run's clock starts at a fixed date. This sets it to the time at which the game was last left, or
// the player would lose a race that is still going on.
void GoOnFromLastMoment() {
  const int64_t last = GameData::LastPlayTimeStamp();
  // Zero means that no time was saved, and the fixed date stays. The smaller of the two times is
  // taken so that a save from a clock that ran ahead can't start the run in the future.
  if (last > 0) Time::Script(std::min<int64_t>(last, std::time(nullptr)));
}

void Print(const std::string& line) {
  std::puts(line.c_str());
  // Output to a pipe or a file is held back in a buffer; flushing makes each line appear when its
  // day or task is over.
  std::fflush(stdout);
}

void PlayDays(int days, bool withCareer, std::optional<HumanTraits> person) {
  Watcher::Begin();
  DayBot* player = DayBot::Begin(days, person);
  player->onDay = [](const PlayedDay& day) { Print(day.Line()); };
  player->stories->onStory = [](const std::string& name) { Print(Concat("story ", name, " played")); };
  if (withCareer) {
    player->career = player->Add<CareerBot>();
    player->career->onTask = [](int taskId) { Print(Concat("task ", taskId, " done")); };
  }
  player->onEnd = [player] {
    // A run that stops at any stage but Done asks for EXIT_FAILURE, so an unfinished run can be
    // noticed without reading its lines.
    engine::Quit(player->stage() == DayBot::Stage::Done ? EXIT_SUCCESS : EXIT_FAILURE);
  };
}

int Play(const LaunchOptions& options) {
  engine::SetLogVerbose(options.verbose);
  engine::Engine game({.headless = options.headless,
                       .dataFolder = options.SaveFolder(UsersDataFolder()).string(),
                       .types = GameTypes()});
  // An empty text means that saving works. The alert is only for runs with a window; a headless
  // run has nobody to close it, so the log has to do.
  if (const std::string why = engine::Saves::WhyNotSaving(); !why.empty()) {
    Error("The game can't start because it couldn't save anything.");
    if (!options.headless)
      engine::Window::Alert(kTitle,
                            Concat("The game can't start because it couldn't save anything:\n", why, "."));
    return EXIT_FAILURE;
  }
  if (options.headless) GoOnFromLastMoment();
  LaunchOptions::Current() = options;
  engine::Host::SetApplication(std::make_unique<engine::DesktopAdverts>(FerrowSDKListener::kObjectName));

  if (!options.build.empty()) {
    // The result is stored first and tested afterwards. A wrong name ends the run here, before any
    // scene is loaded.
    GameConfig::buildTypeOfRun = engine::ParseEnum<EBuildType>(options.build);
    if (!*GameConfig::buildTypeOfRun)
      return Refuse(Concat("There is no build type '", options.build, "', only", BuildTypes(), "."));
  }
  const std::vector<std::string>& scenes = engine::Project::Current().scenes;
  // Without --scene the project's first scene is taken. If the project lists none, the name stays
  // empty and goes through the same check as a mistyped one.
  const std::string scene = options.scene.empty() && !scenes.empty() ? scenes.front() : options.scene;
  if (!engine::HasAddress(Concat("scenes/", scene, ".scene"))) {
    return Refuse(Concat("There is no scene '", scene, "' in content/scenes/."));
  }
  MainGameScene::mayStartAlone = true;
  SpecLevelHandle::s_canEnter = options.park;
  engine::LoadScene(scene);
  const bool isRecorded = !options.recording.empty();
  // In a recording, the bot steers all day like a person, but without faults. Otherwise the character works
  // by itself.
  const std::optional<HumanTraits> steady = isRecorded ? std::optional(HumanTraits()) : std::nullopt;
  if (options.playDays > 0) PlayDays(options.playDays, options.career, steady);
  if (isRecorded) {
    MomentLogger::Begin()->onMoment = [](float second, const std::string& moment) {
      Print(Concat("at ", second, " ", moment));
    };
  }
  if (!options.stageFolder.empty())
    StagePictures::Begin(options.stageFolder, scene == ConstSceneName::GameScene);

  // A run that ends by itself goes on while its window is in the background; otherwise it would
  // wait for a person to come back.
  const int exitCode = engine::RunMainLoop(game, {.headless = options.headless,
                                                  .title = kTitle,
                                                  .width = options.width,
                                                  .height = options.height,
                                                  .pausesWithoutFocus = !options.EndsByItself(),
                                                  .endAfterSeconds = options.afterSeconds,
                                                  .screenshotAtEnd = options.shotFile,
                                                  .recording = options.recording});
  // The last save is part of the result: if it can't be written, even a run that went well returns
  // EXIT_FAILURE.
  return engine::Saves::Flush() ? exitCode : EXIT_FAILURE;
}

}  // namespace

int main(int count, char** arguments) {
  std::string error;
  const std::optional<LaunchOptions> options =
      LaunchOptions::Parse({arguments + 1, arguments + count}, error);
  if (!options) return Refuse(error);
  if (!options->help) return Play(*options);
  // Written with its length, as a string_view does not promise a closing zero.
  std::fwrite(LaunchOptions::Help().data(), 1, LaunchOptions::Help().size(), stdout);
  return EXIT_SUCCESS;
}
