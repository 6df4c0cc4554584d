/*
 * Checks that saved values survive relaunches, damaged files, failing disks and sudden kills, by
 * working on real files in the test's data folder. A save is written to save.json.next, the
 * present save.json becomes save.json.previous, and the new file then takes the name save.json, so
 * the older copy is one save behind. Many tests save two different numbers, quit, spoil a file and
 * relaunch; the number that comes back tells which copy was loaded. A planted file must be in
 * place before Relaunch, because the copies are read at launch.
 */
#include <fcntl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <random>

#include "engine/assets/describe.h"
#include "engine/debug/debug_gui.h"
#include "engine/host/screen.h"
#include "engine/storage/save_file.h"
#include "engine/storage/saves.h"
#include "support/game_test.h"

namespace {
const char* refusedName = nullptr;  // renaming a file to this fails
}

// Replaces the system's function.
extern "C" int rename(const char* from, const char* to) noexcept {
  // Only the end of the path is compared, so "/save.json" refuses the move onto the save itself
  // but lets moves to save.json.next and save.json.previous through.
  if (refusedName && std::string_view(to).ends_with(refusedName)) {
    errno = EIO;
    return -1;
  }
  // Does the same work under another name; calling rename here would call this function again
  // without end.
  return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

namespace {

namespace fs = std::filesystem;
using engine::SavedKind;
using engine::Saves;
using testing::AllOf;

enum class Owned { 未买, 在用 };
DESCRIBED_ENUM(Owned, 未买, 在用)

struct Errand {
  int id = 0;
  Vec3 place{};
  OrderedMap<int, std::vector<Owned>> furniture{};

  bool operator==(const Errand&) const = default;
  static void Describe(Type<Errand>& type) { type.Fields<&Errand::id, &Errand::place, &Errand::furniture>(); }
};

class StorageTest : public GameTestBase {
 protected:
  // Two calls in a row leave the second number in save.json and the first in save.json.previous.
  void SaveGold(int gold) {
    Saves::Player().Set("gold", gold);
    Saves::Flush();
  }
  // No test saves -1 as gold, so a lost value can't pass for a saved one.
  int Gold() { return Saves::Player().Get("gold", -1); }

  // The planted texts carry no checksum, and the tests that use them still expect their sound
  // values to load.
  void LaunchWith(const std::string& save, const std::string& older) {
    Quit();
    std::ofstream(file) << save;
    std::ofstream(dataFolder / "save.json.previous") << older;
    Relaunch();
  }
  static std::string TextOf(const fs::path& path) {
    std::ifstream stream(path);
    return {std::istreambuf_iterator<char>(stream), {}};
  }

  const fs::path file = dataFolder / "save.json";
};

TEST_F(StorageTest, ValuesComeBackAtOnceAndAtTheNextLaunch) {
  // The map's keys are out of numeric order and one of its lists is empty, and 0.1f and 1e-7f have
  // no exact decimal form, so the comparison below is strict about details.
  const Errand errand{7, {0.1f, -2, 1e-7f}, {{9, {Owned::在用}}, {2, {}}, {5, {Owned::未买, Owned::在用}}}};
  Saves::Player().Set("most", UINT64_MAX);
  Saves::Player().Set("least", INT64_MIN);
  Saves::Player().Set("whole float", 3.f);
  Saves::Document("Item").Set("任务 \"1\"", errand);
  Saves::Preferences().Set("text", "第一行\n\\");
  Saves::Preferences().Set("gone", true);
  // The frame puts the removal of "gone" in a later frame than its setting.
  Frames();
  Saves::Preferences().Remove("gone");

  // The first pass reads the values as they were just set, the second reads them after a relaunch.
  for (int launch = 0; launch < 2; ++launch) {
    EXPECT_EQ(Saves::Player().Get<uint64_t>("most"), UINT64_MAX);
    EXPECT_EQ(Saves::Player().Get<int64_t>("least"), INT64_MIN);
    EXPECT_EQ(Saves::Player().KindOf("whole float"), SavedKind::Float);
    EXPECT_EQ(Saves::Document("Item").Get<Errand>("任务 \"1\""), errand);
    EXPECT_EQ(Saves::Preferences().Get("text", ""), "第一行\n\\");
    EXPECT_FALSE(Saves::Preferences().Has("gone"));
    Relaunch();
  }
  // The comparison is exact: a permission for the group or for others would fail it.
  EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

TEST_F(StorageTest, LookingForAnOldFormatChangesNothing) {
  engine::SaveDocument& player = Saves::Player();
  player.Set("text", "250");
  player.Set("big", int64_t{1} << 40);
  player.Set("half", 0.5f);
  player.Set("list", std::vector<std::string>{"a"});
  // None of these can be read as an int: a text, 2 to the power of 40, a fraction, a list and a
  // missing key. The checks below make sure that the failed tries left the stored values and their
  // kinds alone.
  for (const char* key : {"text", "big", "half", "list", "missing"})
    EXPECT_FALSE(player.TryGet<int>(key)) << key;
  EXPECT_EQ(player.Get("text", ""), "250");
  EXPECT_EQ(player.KindOf("big"), SavedKind::Integer);
  EXPECT_EQ(player.KindOf("list"), SavedKind::List);
}

TEST_F(StorageTest, TheSoundPartsOfABadValueAreKept) {
  using Errands = OrderedMap<int, Errand>;
  // A bad part is replaced on its own, first from the older copy, then by a default. With place
  // [1e300, 2, 3] the 1e300 doesn't fit a float, so the older copy's 1 is taken while id stays 7
  // from the newer. With nothing older, null becomes 0 and the unknown name 在月 becomes 未买, the
  // first of the enum. A number held in a text, "7", is read as 7. Entries whose key isn't a
  // number or whose value isn't an errand are dropped.
  const struct {
    const char* saved;
    const char* older;
    Errands read;
  } cases[] = {
      {R"({"1": {"id": 7, "place": [1, null, 3]}, "2": {"id": 8}})", "{}", {{1, {7, {1, 0, 3}}}, {2, {8}}}},
      {R"({"1": {"id": 7, "place": [1e300, 2, 3]}})",
       R"({"1": {"id": 6, "place": [1, 2, 3]}})",
       {{1, {7, {1, 2, 3}}}}},
      {R"({"1": {"id": "7"}})", R"({"1": {"id": 6}})", {{1, {7}}}},
      {R"({"one": {"id": 7}, "2": 5, "3": {"id": 9}})", "{}", {{3, {9}}}},
      {R"({"1": {"furniture": {"4": ["在月", "在用"]}}})",
       "{}",
       {{1, {.furniture = {{4, {Owned::未买, Owned::在用}}}}}}},
      {R"({"1": {"furniture": {"4": ["在月"]}}})",
       R"({"1": {"furniture": {"4": ["在用"]}}})",
       {{1, {.furniture = {{4, {Owned::在用}}}}}}},
      {"null", R"({"1": {"id": 6}, "2": []})", {{1, {6}}}},
      {"null", "5", {}},
  };
  int number = 0;
  for (const auto& [saved, older, read] : cases) {
    SCOPED_TRACE(saved);
    ++number;
    const std::string text = Concat(R"({"Player": {"gold": 5, "errands": )", saved, "}}");
    LaunchWith(text, Concat(R"({"Player": {"errands": )", older, "}}"));
    SaveGold(6);  // the two saves overwrite both copies before the damaged value is read
    SaveGold(7);
    EXPECT_EQ(Saves::Player().Get<Errands>("errands"), read);
    // The numbers run on because the files of earlier cases stay in the folder.
    const std::string aside = Concat("save.json.damaged", number);
    EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("Player/errands"), HasSubstr(aside))));
    // The file kept aside holds the text as it was at launch, although save.json has been
    // overwritten twice since then.
    EXPECT_EQ(TextOf(dataFolder / aside), text);

    Relaunch();  // repaired for good, so there is no second error
    EXPECT_EQ(Saves::Player().Get<Errands>("errands"), read);
  }
}

// The older copy's value must pass the same test before it is used. For a, -1 gives way to 5; for
// b, both -1 and -5 fail, so the key is dropped; c passes with 3, and its older 2 is ignored. In
// the list, -2 is replaced by the 2 at the same place and -3 is dropped because the older copy has
// -3 there too, which leaves 1, 2, 4.
TEST_F(StorageTest, ValuesThatFailTheirTestComeFromTheOlderCopyOrAreDropped) {
  LaunchWith(
      R"({"Player": {"a": -1, "b": -1, "c": 3, "list": [1, -2, -3, 4], "map": {"1": -1, "2": -2, "3": 3}}})",
      R"({"Player": {"a": 5, "b": -5, "c": 2, "list": [9, 2, -3, 9], "map": {"1": 1, "3": 9}}})");
  using Map = OrderedMap<int, int>;
  engine::SaveDocument& player = Saves::Player();
  const auto isPositive = [](int number) { return number > 0; };
  for (const char* key : {"a", "b", "c", "missing"}) player.Require<int>(key, "more than 0", isPositive);
  player.RequireEach<std::vector<int>>("list", "more than 0", isPositive);
  player.RequireEach<Map>("map", "more than 0", [](int, int number) { return number > 0; });

  EXPECT_EQ(player.Get("a", 0), 5);
  EXPECT_FALSE(player.Has("b"));
  EXPECT_EQ(player.Get("c", 0), 3);
  EXPECT_THAT(player.Get<std::vector<int>>("list"), ElementsAre(1, 2, 4));
  EXPECT_EQ(player.Get<Map>("map"), (Map{{1, 1}, {3, 3}}));
  // There is one error for each value with a fault, four in all; neither c nor the missing key
  // causes one.
  EXPECT_THAT(TakeErrors(),
              ElementsAre("Save: Player/a: expected more than 0, found -1; going on with 5; the file "
                          "is kept as save.json.damaged1",
                          HasSubstr("its default"), HasSubstr("list"), HasSubstr("damaged1")));
}

TEST_F(StorageTest, NotANumberIsSavedAsZero) {
  using Places = OrderedMap<int, Vec3>;
  // JSON has no way to write NaN or infinity. The error is already there after setting, before the
  // relaunch, and just the two bad coordinates become 0.
  Saves::Player().Set("places", Places{{1, {NAN, 2, INFINITY}}, {2, kOne}});
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Player/places")));
  Relaunch();
  EXPECT_EQ(Saves::Player().Get<Places>("places"), (Places{{1, {0, 2, 0}}, {2, kOne}}));
}

TEST_F(StorageTest, ASecondGameOnTheFolderReadsButNeverWrites) {
  // Looks for the warning at a point ten in from the left edge and ten short of the screen's
  // height, after a frame in which it can be drawn.
  const auto showsWarning = [&] {
    Frames();
    return engine::DebugGui::Covers({10, engine::Screen::Height() - 10});
  };
  SaveGold(1);
  EXPECT_FALSE(showsWarning());
  EXPECT_THAT(engine::SaveFile(dataFolder).WhyReadOnly(), HasSubstr("another running game"));
  Quit();
  {
    // This object owns the folder until the block ends, so the game relaunched below is the second
    // one. It must come after Quit, because the running game owned the folder until then.
    const engine::SaveFile firstGame(dataFolder);
    Relaunch();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("the save stays as it is")));
    EXPECT_THAT(Saves::WhyNotSaving(), HasSubstr("another running game"));
    EXPECT_TRUE(showsWarning());
    EXPECT_EQ(Gold(), 1);
    Saves::Player().Set("gold", 2);
    EXPECT_FALSE(Saves::Flush());
  }
  // With the first owner gone the game may write again, and the 2 that was set in the meantime has
  // not reached the disk.
  Relaunch();
  EXPECT_EQ(Gold(), 1);
  EXPECT_TRUE(Saves::Flush());
}

TEST_F(StorageTest, ASaveThatCannotBeOpenedIsLeftAlone) {
  SaveGold(1);
  SaveGold(2);
  Quit();
  // The newer save, with gold 2, is put out of the way unharmed, so the relaunch has to fall back
  // on the older copy with gold 1.
  fs::rename(file, dataFolder / "sound");
  fs::create_symlink("save.json", file);  // a loop, which even root can't open
  Relaunch();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("save.json cannot be opened")));
  EXPECT_EQ(Gold(), 1);
  SaveGold(3);
  Quit();
  EXPECT_TRUE(fs::is_symlink(file));

  // Once the sound file is back its 2 is loaded, not the 3 from the launch that couldn't open it.
  fs::rename(dataFolder / "sound", file);
  Relaunch();
  EXPECT_EQ(Gold(), 2);
}

TEST_F(StorageTest, ReadingAndSettingAnUnchangedValueAllocatesAndWritesNothing) {
  // A std::string made from this key would need the heap, so a lookup that copied the key would be
  // counted below.
  Saves::Player().Set("a key too long for a short string", "12345");
  SaveGold(5);
  Frames();
  // With the file gone, a needless write during the frame or at Quit would show by making it
  // again.
  fs::remove(file);
  EXPECT_EQ(CountAllocations([&] {
              Saves::Player().Get("a key too long for a short string", "");
              Saves::Player().Set("gold", Gold());
              Frames();
            }),
            0);
  Quit();
  EXPECT_FALSE(fs::exists(file));
}

TEST_F(StorageTest, APauseWaitsForTheDisk) {
  Saves::Player().Set("gold", 1);
  game->SetPaused(true);
  // The file must exist as soon as SetPaused returns, since no frame and no flush comes between.
  EXPECT_TRUE(fs::exists(file));
}

TEST_F(StorageTest, ADamagedSaveIsKeptAsideAndTheOneBeforeItIsLoaded) {
  const std::function<void()> damages[] = {
      [&] { fs::resize_file(file, fs::file_size(file) / 2); }, [&] { fs::resize_file(file, 0); },
      [&] { std::ofstream(file) << R"({"Player": 5})"; }, [&] { std::ofstream(file) << "{}"; },
      [&] {
        // The brackets are balanced, but a parser that calls itself for each level could run out
        // of stack at this depth. The escaped quote and bracket in the key and the lone quote in
        // the comment would mislead a scan that counts brackets without heeding strings and
        // comments.
        constexpr size_t kDepth = 200'000;
        std::ofstream(file) << R"({"Player": {"\"]": /* " */ )" << std::string(kDepth, '[')
                            << std::string(kDepth, ']') << R"(, "b": 1, "c": 2}})";
      }};
  int number = 0;
  for (const auto& damage : damages) {
    ++number;
    const std::string aside = Concat("save.json.damaged", number);
    // In the first round 10 ends up in the older copy and 11 in the newer, which is then damaged,
    // so 10 must come back.
    SaveGold(number * 10);
    SaveGold(number * 10 + 1);
    Quit();
    damage();
    Relaunch();
    EXPECT_EQ(Gold(), number * 10);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("kept as " + aside)));
    EXPECT_TRUE(fs::exists(dataFolder / aside));
  }
  EXPECT_TRUE(Logged("last good copy"));
}

// Each case replaces a piece of text in the newer copy of the save, and some also one in the older copy.
TEST_F(StorageTest, AChangedLetterIsNoticedAndACareerNeverLostToIt) {
  struct Change {
    const char *piece, *other;
  };
  // The empty piece of none is found at position 0 and replaced by nothing, which leaves the text
  // as it was.
  const Change none{"", ""}, key{"gold", "golf"}, value{"\"2\"", "\"6\""}, older{"\"1\"", "\"5\""};
  const Change cut{"}", ""}, sum{"\"checksum\": \"", "\"checksum\": \"x"}, name{"checksum", "chacksum"};
  // While the older copy is sound, it wins over a newer one that fails its check. When both fail,
  // the newer is still used if it can be read, so its changed "6" comes back. With its first
  // closing brace cut it can't be read, and the older copy's "5" is used.
  const struct {
    Change newer, older;
    const char* gold;
    size_t refused;
  } cases[] = {{key, none, "1", 1},    {value, none, "1", 1}, {sum, none, "1", 1}, {name, none, "1", 1},
               {value, older, "6", 2}, {sum, sum, "2", 2},    {cut, older, "5", 2}};
  const auto change = [](const fs::path& path, Change made) {
    std::string text = TextOf(path);
    // If the piece isn't in the file, find gives npos and replace throws, so a changed layout of
    // the save fails the test instead of slipping through.
    text.replace(text.find(made.piece), strlen(made.piece), made.other);
    std::ofstream(path) << text;
  };
  for (const auto& [newer, previous, gold, refused] : cases) {
    SCOPED_TRACE(Concat(newer.other, " ", previous.other));
    for (const char* earned : {"1", "2"}) {
      Saves::Player().Set("gold", earned);
      Saves::Flush();
    }
    Quit();
    change(file, newer);
    change(dataFolder / "save.json.previous", previous);
    Relaunch();
    EXPECT_EQ(Saves::Player().Get("gold", ""), gold);
    EXPECT_EQ(TakeErrors().size(), refused);
    EXPECT_EQ(Logged("every copy is damaged"), refused == 2);
    logLines.clear();

    Relaunch();  // writes the save again, with its checksum
    EXPECT_EQ(Saves::Player().Get("gold", ""), gold);
  }
}

TEST_F(StorageTest, ADocumentThatIsBrokenInBothCopiesIsLostAlone) {
  // With the same fault in both copies there is nothing sound to fall back on, so Item is given up
  // while Player keeps its 7.
  const char* save = R"({"Player": {"gold": 7}, "Item": 5})";
  LaunchWith(save, save);
  EXPECT_EQ(Gold(), 7);
  EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Item isn't a document; going on without it")));
}

TEST_F(StorageTest, AFolderThatIsRemovedWhilePlayingIsMadeAndOwnedAnew) {
  SaveGold(1);
  fs::remove_all(dataFolder);
  SaveGold(2);
  // Being refused here proves that the game owns the new folder, as it did the removed one.
  EXPECT_THAT(engine::SaveFile(dataFolder).WhyReadOnly(), HasSubstr("another running game"));

  fs::remove_all(dataFolder);
  // Takes the new folder before the game's next save can, so that save must fail and write
  // nothing.
  const engine::SaveFile quicker(dataFolder);
  Saves::Player().Set("gold", 3);
  EXPECT_FALSE(Saves::Flush());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("another running game")));
  EXPECT_FALSE(fs::exists(file));
}

TEST_F(StorageTest, AFullDiskLeavesTheOldSaveAndLosesNothingOnceThereIsRoom) {
  SaveGold(1);
  const auto size = fs::file_size(file);
  // Writing past the file size limit raises this signal, which ends the process by default;
  // ignored, the write fails with EFBIG instead.
  signal(SIGXFSZ, SIG_IGN);
  rlimit limit{};
  getrlimit(RLIMIT_FSIZE, &limit);
  // Half the size of the present save stops the next one partway. The hard limit is kept, because
  // an unprivileged process can't raise it again.
  const rlimit full{.rlim_cur = size / 2, .rlim_max = limit.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  Saves::Player().Set("gold", 200);
  const bool isSaved = Saves::Flush();
  // Restored before the checks, since the limit holds for whatever files this process writes.
  setrlimit(RLIMIT_FSIZE, &limit);
  EXPECT_FALSE(isSaved);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("File too large")));
  EXPECT_THAT(Saves::WhyNotSaving(), HasSubstr("File too large"));
  EXPECT_EQ(fs::file_size(file), size);
  EXPECT_EQ(Gold(), 200);

  // Nothing is set again: the value that failed to be saved is still waiting and goes out with
  // this flush.
  EXPECT_TRUE(Saves::Flush());
  EXPECT_EQ(Saves::WhyNotSaving(), "");
  Relaunch();
  EXPECT_EQ(Gold(), 200);
}

// A save is first written to save.json.next. If that name is already a link to another file, or a pipe, the
// save must still be written, and the other file must not change.
TEST_F(StorageTest, ALinkOrPipeInPlaceOfTheNextSaveIsReplaced) {
  const fs::path next = dataFolder / "save.json.next", other = dataFolder / "letter";
  // Writing through either link would change the letter, and opening a pipe for writing waits
  // until someone reads it. Creating a link fails if the name is taken, so the second trap also
  // needs the save before it to have moved save.json.next away.
  const std::function<void()> traps[] = {[&] { fs::create_symlink(other, next); },
                                         [&] { fs::create_hard_link(other, next); },
                                         [&] { mkfifo(next.c_str(), 0600); }};
  std::ofstream(other) << "dear aunt";
  int gold = 0;
  for (const auto& trap : traps) {
    trap();
    ++gold;
    SaveGold(gold);
    EXPECT_EQ(TextOf(other), "dear aunt");
    // symlink_status doesn't follow links, so a link moved into the save's place would be noticed.
    EXPECT_TRUE(fs::is_regular_file(fs::symlink_status(file)));
    Relaunch();
    EXPECT_EQ(Gold(), gold);
  }
}

TEST_F(StorageTest, APipeOrDeviceInPlaceOfTheSaveIsNotWaitedFor) {
  // Opening a pipe for reading waits for a writer, and /dev/zero has no end, so a plain read of
  // either would hang the launch.
  const std::function<void()> traps[] = {[&] { mkfifo(file.c_str(), 0600); },
                                         [&] { fs::create_symlink("/dev/zero", file); }};
  SaveGold(1);
  SaveGold(2);
  fs::rename(file, dataFolder / "sound");
  for (const auto& trap : traps) {
    Quit();
    fs::remove(file);
    trap();
    Relaunch();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("save.json cannot be opened")));
    EXPECT_EQ(Gold(), 1);
  }
}

TEST_F(StorageTest, WhenOnlyTheLastStepFailsTheNewSaveIsKept) {
  SaveGold(1);
  // Fails the step that gives save.json.next its final name, so the new save stays under the name
  // it was written to.
  refusedName = "/save.json";
  for (const int gold : {2, 3}) {  // the second save must not replace the file of the first
    Saves::Player().Set("gold", gold);
    EXPECT_FALSE(Saves::Flush());
    EXPECT_THAT(TextOf(dataFolder / "save.json.next"), HasSubstr("\"gold\": 2"));
  }
  EXPECT_FALSE(TakeErrors().empty());
  refusedName = nullptr;
  // Without the recursive option copy takes just the files directly in the folder, so a target
  // inside the source is no trouble. The copy has no owner yet, while the game still owns the
  // original.
  std::filesystem::copy(dataFolder, dataFolder / "as after a crash");
  const engine::SaveFile::Accept accept = [](const std::string& text, bool) {
    EXPECT_THAT(text, HasSubstr("\"gold\": 2"));
    return "";
  };
  engine::SaveFile(dataFolder / "as after a crash").Load(accept);

  // With renaming possible again, the 3 that was held back is saved.
  EXPECT_TRUE(Saves::Flush());
  Relaunch();
  EXPECT_EQ(Gold(), 3);
}

// A purchase takes one gold and adds one to bought in another document, so the two must add up to
// 1,000,000 in whatever save is found. Three purchases, for instance, leave 999,997 and 3; a save
// that caught just one half would break the sum.
TEST_F(StorageTest, KilledAtAnyMomentAPurchaseIsWholeOrNotThere) {
  constexpr int kWealth = 1'000'000;
  const auto bought = [] { return Saves::Document("StaffSaveData").Get("bought", 0); };
  // The ballast makes a save take longer to write, which raises the chance that the kill falls in
  // the middle of one.
  Saves::Document("Item").Set("ballast", std::string(100'000, 'x'));
  SaveGold(kWealth);

  std::mt19937 chance(1);
  int boughtBefore = 0;
  for (int round = 0; round < 25; ++round) {
    Quit();
    int reports[2];
    ASSERT_EQ(pipe(reports), 0);
    const pid_t child = RunInChild([&] {
      Relaunch();
      for (int frame = 0;; ++frame) {
        Saves::Player().Set("gold", Gold() - 1);
        usleep(100);  // a writer that didn't wait for the end of the frame would save here
        Saves::Document("StaffSaveData").Set("bought", bought() + 1);
        Frames();
        // Even rounds flush in each frame; odd rounds flush in the first and then leave saving to
        // the game, with a longer time until the kill.
        if (round % 2 == 0 || frame == 0) Saves::Flush();
        // Sent after the first flush, so when the parent reads it at least one new purchase is on
        // the disk, and bought must have grown.
        if (frame == 0) ASSERT_EQ(write(reports[1], "!", 1), 1);
      }
    });
    ASSERT_GE(child, 0);
    // Without this the parent would hold the writing end itself, and its read would wait forever
    // if the child died early.
    close(reports[1]);
    char began = 0;
    EXPECT_EQ(read(reports[0], &began, 1), 1);
    close(reports[0]);
    usleep(chance() % (round % 2 == 0 ? 10'000 : 70'000));
    kill(child, SIGKILL);
    // The child has to be gone before the relaunch, or it could still own the folder.
    waitpid(child, nullptr, 0);

    Relaunch();
    ASSERT_EQ(Gold() + bought(), kWealth) << "round " << round;
    ASSERT_GT(bought(), boughtBefore) << "round " << round;
    boughtBefore = bought();
  }
}

TEST_F(StorageTest, EndedBetweenTheTwoRenamesTheNewSaveIsFound) {
  SaveGold(1);
  SaveGold(2);
  Quit();
  // Leaves the folder as it is between the renames: the older copy holds 1, save.json is missing
  // and save.json.next holds the 2.
  fs::rename(file, dataFolder / "save.json.next");
  Relaunch();
  EXPECT_EQ(Gold(), 2);
}

}  // namespace
