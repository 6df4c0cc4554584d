/*
 * Lets DayBot play days by itself and checks how it ends. One test disables the finish button, and
 * the bot must report where it got stuck. The other repeats one day and measures what stays
 * allocated. Both open LoadingScene before DayBot::Begin, then poll the bot from RunUntil. The
 * onDay callback reports a played day: the first test treats it as a failure, the second takes its
 * samples there.
 */
#include "app/day_bot.h"

#include <sanitizer/allocator_interface.h>

#include "engine/interface/button.h"
#include "engine/scene/lifecycle.h"
#include "engine/storage/saves.h"
#include "level/views/view_game_ui.h"
#include "state/game_config.h"
#include "state/save/game_data.h"
#include "support/level_test.h"
#include "support/tables.h"

#pragma weak __sanitizer_get_current_allocated_bytes  // only the sanitized build counts

namespace {

using Stage = DayBot::Stage;

constexpr float kLongestDay = 200;

// An object counts as one, plus its components, plus its children by recursion: two components and
// one bare child give 3 + 1 = 4.
int CountWithComponents(const SceneObject* object) {
  int count = 1 + std::ssize(object->Components());
  for (const SceneObject* child : object->Children()) count += CountWithComponents(child);
  return count;
}

int LiveObjects() {
  int count = 0;
  for (const auto* roots : {&engine::Lifecycle::KeptRoots(), &engine::Lifecycle::SceneRoots()}) {
    for (const SceneObject* root : *roots) count += CountWithComponents(root);
  }
  return count;
}

class DayBotTest : public LevelTest {};

TEST_F(DayBotTest, ADeadFinishButtonStopsItAndItSaysWhere) {
  OpenScene("LoadingScene");
  DayBot* player = DayBot::Begin(1);
  player->onDay = [](const PlayedDay& day) { ADD_FAILURE() << day.Line(); };
  ASSERT_TRUE(RunUntil([&] { return player->stage() == Stage::Work; }));
  Level().gameUI->btn_quickFinish->Need<engine::Button>()->SetInteractable(false);

  ASSERT_TRUE(RunUntil([&] { return player->HasEnded(); }, kLongestDay));
  EXPECT_EQ(player->stage(), Stage::Stuck);
  EXPECT_THAT(TakeErrors(),
              ElementsAre(testing::AllOf(HasSubstr("Stuck in GameScene on day 1 割草_草坪 at 100 %"),
                                         HasSubstr("finish button"))));
  EXPECT_FALSE(*GameTest::isAutoRunDay);
  EXPECT_EQ(GameData::CurrLevel(), 1);
}

// Plays the same day again and again, so that any growth is a leak.
TEST_F(DayBotTest, MemoryStaysLevelFromDayToDay) {
  constexpr int kDay = 4, kDaysToWarmUp = 3, kDaysMeasured = 11;
  constexpr int64_t kMaxBytesPerDay = 1024;
  // A weak function that nothing defines has a null address, so this asks whether it exists
  // without calling it.
  if (!__sanitizer_get_current_allocated_bytes) GTEST_SKIP() << "only the sanitized build counts";
  engine::SetLogVerbose(false);
  SetLawnDays();
  engine::Saves::Player().Set("chapter", kDay);
  OpenScene("LoadingScene");

  std::vector<int> objects;
  std::vector<int64_t> bytes;
  DayBot* player = DayBot::Begin(kDaysToWarmUp + kDaysMeasured);
  player->onDay = [&](const PlayedDay&) {
    engine::Saves::Flush();
    objects.push_back(LiveObjects());
    bytes.push_back(__sanitizer_get_current_allocated_bytes());
  };
  const auto hasEnded = [&] {
    // Finishing moves the save on to another day. Putting it back on the way home makes the next
    // day the same one, so the samples stay comparable.
    if (player->stage() == Stage::GoHome && GameData::CurrLevel() != kDay) GameData::SetCurrLevel(kDay);
    return player->HasEnded();
  };
  ASSERT_TRUE(RunUntil(hasEnded, (kDaysToWarmUp + kDaysMeasured) * kLongestDay));
  ASSERT_EQ(player->stage(), Stage::Done);
  // Index 3 is the first day after the warm-up, and the last is index 13.
  EXPECT_EQ(objects.back(), objects[kDaysToWarmUp]);
  // A list may reach its greatest length on any day, by chance. But a leak grows every day.
  std::vector<int64_t> growth;
  for (size_t day = kDaysToWarmUp; day < bytes.size(); ++day) growth.push_back(bytes[day] - bytes[day - 1]);
  std::ranges::sort(growth);
  // There are eleven differences, so index 5 is the median. Five days with a jump still pass, six
  // do not.
  EXPECT_LE(growth[growth.size() / 2], kMaxBytesPerDay) << testing::PrintToString(bytes);
}

}  // namespace
