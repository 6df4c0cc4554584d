#include "engine/storage/storage.h"

#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <random>

#include "engine/assets/describe.h"
#include "support/game_test.h"

namespace {

namespace fs = std::filesystem;
using engine::SavedKind;
using engine::Storage;

enum class Owned { 未买, 在用 };
DESCRIBED_ENUM(Owned, 未买, 在用)

struct Errand {
  int id = 0;
  Vec3 place{};
  OrderedMap<int, std::vector<Owned>> furniture;

  bool operator==(const Errand&) const = default;
  static void Describe(Type<Errand>& type) {
    type.Field("id", &Errand::id);
    type.Field("place", &Errand::place);
    type.Field("furniture", &Errand::furniture);
  }
};

class StorageTest : public GameTestBase {
 protected:
  void SaveGold(int gold) {
    Storage::Player().Set("gold", gold);
    Storage::Flush();
  }
  int Gold() { return Storage::Player().Get("gold", -1); }

  const fs::path file = dataFolder / "save.json";
};

TEST_F(StorageTest, ValuesComeBackAtOnceAndAtTheNextLaunch) {
  const Errand errand{7, {0.1f, -2, 1e-7f}, {{9, {Owned::在用}}, {2, {}}, {5, {Owned::未买, Owned::在用}}}};
  Storage::Player().Set("most", UINT64_MAX);
  Storage::Player().Set("least", INT64_MIN);
  Storage::Player().Set("whole float", 3.f);
  Storage::Document("Item").Set("任务 \"1\"", errand);
  Storage::Preferences().Set("text", "第一行\n\\");
  Storage::Preferences().Set("gone", true);
  Frames();
  Storage::Preferences().Remove("gone");

  for (int launch = 0; launch < 2; ++launch, Relaunch()) {
    EXPECT_EQ(Storage::Player().Get<uint64_t>("most"), UINT64_MAX);
    EXPECT_EQ(Storage::Player().Get<int64_t>("least"), INT64_MIN);
    EXPECT_EQ(Storage::Player().KindOf("whole float"), SavedKind::Float);
    EXPECT_EQ(Storage::Document("Item").Get<Errand>("任务 \"1\""), errand);
    EXPECT_EQ(Storage::Preferences().Get("text", ""), "第一行\n\\");
    EXPECT_FALSE(Storage::Preferences().Has("gone"));
  }
  EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

TEST_F(StorageTest, AValueOfAnotherKindReadsAsTheDefault) {
  engine::SaveDocument& player = Storage::Player();
  player.Set("number", 250);
  player.Set("text", "250");
  player.Set("big", int64_t{1} << 40);
  player.Set("half", 0.5f);
  player.Set("list", std::vector<std::string>{"a"});

  EXPECT_EQ(player.Get("number", "none"), "none");
  EXPECT_TRUE(player.Get("number", true));
  for (const char* key : {"text", "big", "half", "list", "missing"})
    EXPECT_EQ(player.Get(key, -1), -1) << key;
  EXPECT_FALSE(player.TryGet<std::vector<int>>("list"));
  EXPECT_EQ(player.KindOf("number"), SavedKind::Integer);
  EXPECT_EQ(player.KindOf("text"), SavedKind::Text);
}

TEST_F(StorageTest, ReadingAndSettingWhatIsThereCostNoMemoryAndNoWrite) {
  Storage::Player().Set("a key too long for a short string", "12345");
  SaveGold(5);
  Frames();
  fs::remove(file);
  EXPECT_EQ(CountAllocations([&] {
              Storage::Player().Get("a key too long for a short string", "");
              Storage::Player().Set("gold", Gold());
              Frames();
            }),
            0);
  Quit();
  EXPECT_FALSE(fs::exists(file));
}

TEST_F(StorageTest, APauseWaitsForTheDisk) {
  Storage::Player().Set("gold", 1);
  game->SetPaused(true);
  EXPECT_TRUE(fs::exists(file));
}

TEST_F(StorageTest, ADamagedSaveIsKeptAsideAndTheOneBeforeItIsLoaded) {
  const std::function<void()> damages[] = {[&] { fs::resize_file(file, fs::file_size(file) / 2); },
                                           [&] { fs::resize_file(file, 0); },
                                           [&] { std::ofstream(file) << R"({"Player": 5})"; }};
  int number = 0;
  for (const auto& damage : damages) {
    const std::string aside = Concat("save.json.damaged", ++number);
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

TEST_F(StorageTest, AFullDiskLeavesTheOldSaveAndLosesNothingOnceThereIsRoom) {
  SaveGold(1);
  const auto size = fs::file_size(file);
  fs::create_symlink("/dev/full", dataFolder / "save.json.next");
  SaveGold(200);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("No space left")));
  EXPECT_EQ(fs::file_size(file), size);
  EXPECT_EQ(Gold(), 200);

  Relaunch();  // the failed try took the link with it
  EXPECT_EQ(Gold(), 200);
}

TEST_F(StorageTest, KilledAtAnyMomentAPurchaseIsWholeOrNotThere) {
  constexpr int kWealth = 1'000'000;
  const auto bought = [] { return Storage::Document("StaffSaveData").Get("bought", 0); };
  Storage::Document("Item").Set("ballast", std::string(100'000, 'x'));
  SaveGold(kWealth);

  std::mt19937 chance(1);
  int boughtBefore = 0;
  for (int round = 0; round < 25; ++round) {
    Quit();
    int reports[2];
    ASSERT_EQ(pipe(reports), 0);
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    if (child == 0) {
      Relaunch();
      for (int frame = 0;; ++frame) {
        Storage::Player().Set("gold", Gold() - 1);
        usleep(100);  // a writer that didn't wait for the frame's end would strike here
        Storage::Document("StaffSaveData").Set("bought", bought() + 1);
        Frames();
        if (round % 2 == 0 || frame == 0) Storage::Flush();
        if (frame == 0 && write(reports[1], "!", 1) != 1) _exit(1);
      }
    }
    close(reports[1]);
    char began = 0;
    EXPECT_EQ(read(reports[0], &began, 1), 1);
    close(reports[0]);
    usleep(chance() % (round % 2 == 0 ? 10'000 : 70'000));
    kill(child, SIGKILL);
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
  fs::rename(file, dataFolder / "save.json.next");
  Relaunch();
  EXPECT_EQ(Gold(), 2);
}

}  // namespace
