// Somebody who wavers, dawdles, sets out wrongly and leaves windows open plays what there is to play, and the
// watcher looks on: an error line of his fails the test and says when and where.
#include "app/career_player.h"
#include "app/watcher.h"
#include "engine/host/screen.h"
#include "support/day_test.h"
#include "support/kinds.h"

namespace {

constexpr float kHalfThePace = 0.5f;
constexpr float kLongestClumsyDay = 900;

Person ClumsyAndSlow() {
  Person person = kClumsyPlayer;
  person.pace = kHalfThePace;
  return person;
}

class ClumsyPlayer : public DayTest, public testing::WithParamInterface<PlayedKind> {
 protected:
  void PlayDay(Party party) {
    engine::Screen::SetSize(540, 960);
    ASSERT_TRUE(OpenDay(GetParam().day, party));
    Watcher::Begin();
    const Ref<DayPlayer> player = DayPlayer::Begin(1, ClumsyAndSlow());
    const bool hasEnded = RunUntil([&] { return player->HasEnded(); }, kLongestClumsyDay);
    KeepPicture(Concat("clumsy_end_", GetParam().name, party == Party::Alone));
    ASSERT_TRUE(hasEnded) << (PlayManager::instance ? Where() : "at home");
    EXPECT_EQ(player->stage(), DayPlayer::Stage::Done);
    EXPECT_EQ(GameData::CurrLevel(), GetParam().day + 1);
    EXPECT_GT(GameData::CurrGold(), 0);
  }
};

TEST_P(ClumsyPlayer, ComesToHisRewardAlone) { PlayDay(Party::Alone); }
TEST_P(ClumsyPlayer, ComesToHisRewardWithTheParty) { PlayDay(Party::Everybody); }

INSTANTIATE_TEST_SUITE_P(Days, ClumsyPlayer, testing::ValuesIn(kPlayedKinds),
                         testing::PrintToStringParamName());

}  // namespace
