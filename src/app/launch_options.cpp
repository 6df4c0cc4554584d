/*
 * Turns the command line into a LaunchOptions and answers questions about the result. Parse looks
 * each argument up in one of two tables: a switch sets a flag, while an option passes the argument
 * after it to its reader, which stores the value and says whether it is acceptable. Only when all
 * arguments are read does Parse check how they go together and fill in a time for the screenshot.
 * SaveFolder and EndsByItself then derive from the options where to save and whether the run stops
 * without a person.
 */
#include "app/launch_options.h"

#include "engine/assets/numbers.h"
#include "framework/const_strings.h"
#include "framework/engine_names.h"
#include "state/game_config.h"

namespace {

constexpr float kUsualSecondsBeforeShot = 2;
constexpr int kLongestSide = 8192;
constexpr char kVideoFolder[] = "video";
constexpr char kLevelDemo[] = "LawnEffectsDemo", kLevelDemoFolder[] = "demo";

// Written by hand, apart from the tables that Parse uses, so a new entry there needs its line here
// as well. The default of 2 seconds for --shot repeats kUsualSecondsBeforeShot.
constexpr std::string_view kHelp = R"(Greenhold. Play with the mouse; the arrow keys and WASD also walk.

  --headless       no window and no sound, as fast as possible; the same input gives the same results.
                   It needs --play-days, --after or --shot, or --stage with --scene GameScene
  --data DIR       folder of the save (default: greenhold in your data folder, ~/.local/share)
  --scene NAME     start with this scene of content/scenes/
  --park           with --scene GameScene: play the next special order instead of the day
  --build NAME     build type for this run, such as Test for the debug panels
  --play-days N    play N levels automatically, print a line for each, and exit
  --career         with --play-days: also do the tasks, from the first furniture to the farm
  --shot FILE      save a PNG screenshot before exiting; also works headless
  --stage DIR      save screenshots at three screen sizes: one every half second, or with --scene GameScene
                   the day's greeting and result
  --after SECONDS  exit after this time (default with --shot: 2)
  --record FILE    with --headless: save the sound as WAV, and print when each part of the day begins
  --size WxH       size of the window or screenshot (default: 9:16; headless 1080x1920)
  --verbose        print all log lines, not only warnings and errors
  --help           print this text

Scenes to try:
  Look_Level, Look_Room            how a level and a room should look
  DragDemo, ClickDemo, BoardDemo   carry, scroll, tap and place things
  GrassDemo                        single blades of grass, piles of cash, a camera that renders to an image
  LawnEffectsDemo                  flying cash, grass and clippings on day 4; the default save is in demo/
  SkinDemo, DinoDemo, TreeDemo     combined clothes; a dinosaur's ages; trees in the wind
  DogDemo, DogButtonsDemo          control a dog by keyboard or by buttons
  DevTest, AddressableTest         tiles, a brush and an advert; load times
  SdkDemo, SdkTest                 the SDK
--build Video --scene GameScene plays day 1 for filming; its default save is in video/ of the data folder.
)";

PerRun<LaunchOptions> current;

// On failure `number` becomes 0 and the result is false, so callers must look at the result and
// not at the number: a 0 that was typed in looks the same.
template <class Number>
bool ReadNumber(std::string_view text, Number& number) {
  const std::optional<Number> read = engine::ParseNumber<Number>(text);
  number = read.value_or(0);
  return read.has_value();
}

// Accepts 1 to kLongestSide, both included. The number is written even when it is refused.
bool ReadSide(std::string_view text, int& pixels) {
  return ReadNumber(text, pixels) && pixels > 0 && pixels <= kLongestSide;
}

// The member is a template argument, so that every text option gets a plain function of the type
// that Option::read holds, without a reader of its own.
template <std::string LaunchOptions::* member>
bool ReadName(std::string_view text, LaunchOptions& options) {
  options.*member = text;
  // Refusing a leading "--" catches a forgotten value: in `--data --headless`, the second word
  // gives an error instead of becoming the name of a folder.
  return !text.empty() && !text.starts_with("--");
}

bool ReadDays(std::string_view text, LaunchOptions& options) {
  // Zero is refused, which leaves playDays == 0 free to mean that the option was not given. Parse
  // relies on that below.
  return ReadNumber(text, options.playDays) && options.playDays > 0;
}

bool ReadSeconds(std::string_view text, LaunchOptions& options) {
  // emplace() creates the number inside the optional and hands it to ReadNumber to fill. After a
  // failure the optional is left holding 0, which does no harm because Parse then returns no
  // options at all. Zero seconds is a valid time.
  return ReadNumber(text, options.afterSeconds.emplace()) && *options.afterSeconds >= 0;
}

bool ReadSize(std::string_view text, LaunchOptions& options) {
  const size_t cross = text.find('x');
  // In "1080x1920" the cross is at 4, which gives "1080" and "1920". The test for npos has to come
  // first, since without a cross there are no two parts to cut.
  return cross != text.npos && ReadSide(text.substr(0, cross), options.width) &&
         ReadSide(text.substr(cross + 1), options.height);
}

struct Switch {
  std::string_view name;
  bool LaunchOptions::* member;
};

struct Option {
  std::string_view name;
  // Completes the error message "--size takes ...", so it has to read as a noun with its article.
  std::string_view takes;
  bool (*read)(std::string_view text, LaunchOptions& options);
};

constexpr Switch kSwitches[] = {{"--help", &LaunchOptions::help},
                                {"--career", &LaunchOptions::career},
                                {"--headless", &LaunchOptions::headless},
                                {"--park", &LaunchOptions::park},
                                {"--verbose", &LaunchOptions::verbose}};

constexpr Option kOptions[] = {{"--data", "a folder", ReadName<&LaunchOptions::dataFolder>},
                               {"--scene", "a scene's name", ReadName<&LaunchOptions::scene>},
                               {"--build", "a build type", ReadName<&LaunchOptions::build>},
                               {"--shot", "a file", ReadName<&LaunchOptions::shotFile>},
                               {"--record", "a file", ReadName<&LaunchOptions::recording>},
                               {"--stage", "a folder", ReadName<&LaunchOptions::stageFolder>},
                               {"--play-days", "a number of days from 1", ReadDays},
                               {"--after", "a number of seconds", ReadSeconds},
                               {"--size", "a size such as 1080x1920", ReadSize}};

}  // namespace

std::filesystem::path LaunchOptions::SaveFolder(const std::filesystem::path& playersFolder) const {
  // The order decides: --data beats everything, and the demo scene beats the video build. An
  // unknown build name does not equal Video and gets the ordinary folder here; the name itself is
  // checked later, in Play.
  if (!dataFolder.empty()) return dataFolder;
  if (scene == kLevelDemo) return playersFolder / kLevelDemoFolder;
  const bool isFilmed = engine::ParseEnum<EBuildType>(build) == EBuildType::Video;
  return isFilmed ? playersFolder / kVideoFolder : playersFolder;
}

bool LaunchOptions::EndsByItself() const {
  const bool takesDay = !stageFolder.empty() && scene == ConstSceneName::GameScene;
  // What counts is whether afterSeconds is set, not its value, so `--after 0` also ends by itself.
  return playDays > 0 || afterSeconds || takesDay;
}

LaunchOptions& LaunchOptions::Current() { return *current; }

std::optional<LaunchOptions> LaunchOptions::Parse(std::span<const char* const> arguments,
                                                  std::string& error) {
  LaunchOptions options;
  // The loop has no step of its own: a switch moves `next` on by one and an option by two. If an
  // argument is repeated, the later value replaces the earlier one.
  for (size_t next = 0; next < arguments.size();) {
    const std::string_view name = arguments[next++];
    if (const Switch* found = std::ranges::find(kSwitches, name, &Switch::name);
        found != std::end(kSwitches)) {
      options.*found->member = true;
      continue;
    }
    const Option* option = std::ranges::find(kOptions, name, &Option::name);
    if (option == std::end(kOptions)) {
      error = Concat("There is no option ", name, "; --help lists them.");
      return std::nullopt;
    }
    // The end is tested first, so an option in last place gets the same message as one with a bad
    // value, and nothing is read past the arguments.
    if (next == arguments.size() || !option->read(arguments[next++], options)) {
      error = Concat(name, " takes ", option->takes, ".");
      return std::nullopt;
    }
  }
  // Help goes before the checks on combinations, so `--career --help` still prints the text. An
  // unknown argument beside --help has already been refused in the loop.
  if (options.help) return options;
  if (options.career && options.playDays == 0) {
    error = "--career needs --play-days.";
    return std::nullopt;
  }
  if (!options.recording.empty() && !options.headless) {
    error = "--record needs --headless.";
    return std::nullopt;
  }
  // Without a time, take the screenshot after a few seconds. An automatic run takes it when it ends.
  if (!options.shotFile.empty() && !options.afterSeconds && options.playDays == 0) {
    options.afterSeconds = kUsualSecondsBeforeShot;
  }
  // Has to follow the step that fills in the time: `--headless --shot a.png` passes only because
  // afterSeconds is 2 by now.
  if (options.headless && !options.EndsByItself()) {
    error = "--headless needs --play-days, --after or --shot, or --stage with --scene GameScene.";
    return std::nullopt;
  }
  return options;
}

std::string_view LaunchOptions::Help() { return kHelp; }
