/*
 * Checks how command line arguments become LaunchOptions. Parse returns an empty optional and
 * fills the error text when it refuses, so these tests look at both. The arguments start with the
 * first option, without the program's name.
 */
#include "app/launch_options.h"

#include "support/game_test.h"

namespace {

TEST(LaunchOptionsTest, ReadsEveryOption) {
  const char* arguments[] = {"--headless", "--data",      "a b",    "--scene",  "GameScene", "--build",
                             "Test",       "--play-days", "3",      "--shot",   "a.png",     "--after",
                             "0.5",        "--size",      "90x160", "--record", "a.wav"};
  std::string error;
  const std::optional<LaunchOptions> options = LaunchOptions::Parse(arguments, error);
  ASSERT_TRUE(options) << error;
  EXPECT_TRUE(options->headless);
  EXPECT_FALSE(options->verbose);
  EXPECT_FALSE(options->help);
  // One joined text compares the remaining values at once. "90x160" must come out as width 90 and
  // height 160.
  EXPECT_EQ(Concat(options->dataFolder, "|", options->scene, "|", options->build, "|", options->playDays, "|",
                   options->shotFile, "|", *options->afterSeconds, "|", options->width, "|", options->height,
                   "|", options->recording),
            "a b|GameScene|Test|3|a.png|0.5|90|160|a.wav");
}

TEST(LaunchOptionsTest, TheVideoBuildAndTheLevelDemoKeepOffThePlayersSave) {
  // A folder given by the user wins over the build: "Video" alone saves in mine/video, but with
  // "film" it saves in film itself. Of the scenes here, GameScene keeps the player's folder and
  // LawnEffectsDemo gets mine/demo.
  const struct {
    const char *build, *data, *folder, *scene = "";
  } rows[] = {
      {"", "", "mine"},          {"Test", "", "mine"},          {"Video", "", "mine/video"},
      {"Video", "film", "film"}, {"", "", "mine", "GameScene"}, {"", "", "mine/demo", "LawnEffectsDemo"}};
  for (const auto& row : rows) {
    LaunchOptions options;
    options.build = row.build;
    options.dataFolder = row.data;
    options.scene = row.scene;
    EXPECT_EQ(options.SaveFolder("mine"), row.folder);
  }
}

TEST(LaunchOptionsTest, NamesWhatItRefuses) {
  // An option that needs a value must not swallow the next option, as in "--data --headless". The
  // value "nan" has its own row because every ordered comparison with it is false, so a test for
  // "less than zero" would let it pass.
  const std::vector<const char*> cases[] = {
      {"--fly"},          {"--data"},           {"--data", "--headless"}, {"--record", "a.wav"},
      {"--size", "1080"}, {"--size", "0x10"},   {"--size", "9x9x9"},      {"--after", "-1"},
      {"--after", "nan"}, {"--play-days", "0"}, {"--play-days", "2.5"}};
  for (const std::vector<const char*>& arguments : cases) {
    std::string error;
    EXPECT_FALSE(LaunchOptions::Parse(arguments, error)) << arguments.back();
    // The message must name the option at fault, which stands first in each row.
    EXPECT_THAT(error, HasSubstr(arguments.front()));
  }
}

TEST(LaunchOptionsTest, AHeadlessRunMustHaveAnEnd) {
  // A recording or a stage alone does not end a run. The stage counts once GameScene is named too,
  // and a screenshot is enough by itself.
  const struct {
    std::vector<const char*> arguments;
    bool hasEnd;
  } rows[] = {{{"--headless"}, false},
              {{"--headless", "--record", "a.wav"}, false},
              {{"--headless", "--stage", "a"}, false},
              {{"--headless", "--stage", "a", "--scene", "GameScene"}, true},
              {{"--headless", "--shot", "a.png"}, true}};
  for (const auto& row : rows) {
    std::string error;
    EXPECT_EQ(LaunchOptions::Parse(row.arguments, error).has_value(), row.hasEnd) << row.arguments.back();
  }
}

}  // namespace
