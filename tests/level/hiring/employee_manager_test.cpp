/*
 * Plays hiring days, mostly with an employee table of its own, and checks who is on offer, how
 * each currency pays and whether the worker really works. A test opens a day through Open, puts
 * the player into an offer's area with StandIn and lets time pass; the hire then shows in
 * GameData, in the offer and in the player's list of employees. Two tests walk out and in again to
 * start a new attempt. Hires outlast the day, so HiredBefore saves one in advance.
 */
#include "level/hiring/employee_manager.h"

#include "engine/animation/animator.h"
#include "engine/host/screen.h"
#include "engine/interface/image.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/collider.h"
#include "level/challenges/game_task_handler.h"
#include "state/ad_manager.h"
#include "support/handwork_test.h"
#include "support/late_host.h"
#include "support/tables.h"
#include "views/currency_tools.h"

namespace {

// Equals the hr_unlock that Hiring writes, so it is the first day with offers; day 12 has none.
constexpr int kSmashingDay = 13;

// No level offers employees, so the test does.
class Hiring : public HandworkTest {
 protected:
  Hiring() {
    engine::Screen::SetSize(405, 720);
    EditTable("通用表", "hr_unlock,9999", "hr_unlock,13");
    SetTableRows("员工属性表",
                 "1,10,3,coin,500,500,0,0,0\n2,10,3,coin,0,0,0,0,0\n"
                 "3,14,3,diamond,10,10,0,0,0\n4,16,3,ad,1,0,0,0,0\n");
  }

  // The agency is initialised only after arrival, and the short walk counts as the first move,
  // with which the day's work begins. False means that the level wasn't reached, so callers assert
  // the result.
  [[nodiscard]] bool Open(int day, const std::function<void()>& prepare = [] {}) {
    if (!Arrive(day, prepare)) return false;
    Agency().Init();
    Walk("a", 0.1f);
    return true;
  }

  // The index counts offers, not table rows. Row 2 costs nothing and is left out, so rows 1, 3 and
  // 4 are offers 0, 1 and 2.
  void StandIn(int index) { StandAt(Agency().offers.at(index).area->Position()); }
  static EmployeeManager& Agency() { return *EmployeeManager::Instance(); }
};

class HiringAsShipped : public HandworkTest {};

TEST_F(HiringAsShipped, AllFourWorkersStandWithinReach) {
  EditTable("通用表", "hr_unlock,9999", "hr_unlock,1");
  ASSERT_TRUE(Arrive(kSmashingDay));
  EmployeeManager::Instance()->Init();
  ASSERT_EQ(EmployeeManager::Instance()->offers.size(), 4u);
  Frames(10);
  for (const EmployeeManager::Offer& offer : EmployeeManager::Instance()->offers) {
    const Vec3 area = Flat(offer.area->Position());
    engine::NavPath path;
    ASSERT_TRUE(engine::Navigation::FindPath(Player().Object()->Position(), area, path));
    // A found path isn't enough: its last corner must also lie at the area's centre, ignoring
    // height.
    EXPECT_LT(Length(Flat(path.corners.back() - area)), 0.1f) << offer.row;
  }
}

TEST_F(Hiring, NobodyWaitsBeforeItsFirstDay) {
  ASSERT_TRUE(Open(12));
  EXPECT_THAT(Agency().unlockIDList, ElementsAre(1, 3, 4));
  EXPECT_TRUE(Agency().offers.empty());
}

TEST_F(Hiring, StandingStillWithEnoughGoldHiresAWorkerWhoGoesToWork) {
  ASSERT_TRUE(Open(kSmashingDay));
  const EmployeeManager::Offer& offer = Agency().offers.at(0);
  EXPECT_EQ(Agency().offers.at(1).priceTM->GetText(), "10") << "the row without a price must have no area";
  StandIn(0);
  // Longer than a hire takes, so it is the lack of gold that keeps the bar empty, not the lack of
  // time.
  RunFor(4);
  EXPECT_TRUE(offer.priceAnimator->IsEnabled() && offer.priceTM->Colour().g == 0);
  EXPECT_EQ(offer.progressBar->Fill(), 0);

  GameData::GoldIncrease(600);
  StandAt(Player().initPosition);
  StandIn(0);
  RunFor(2);
  EXPECT_NEAR(offer.progressBar->Fill(), 0.5f, 0.05f);
  KeepPicture("hiring");
  StandAt(Player().initPosition);
  RunFor(2);
  EXPECT_TRUE(Player().listEmployee.empty()) << "the player left too early";

  StandIn(0);
  RunFor(3.6f);
  // 600 less the price of 500. The save holds the offer's index, 0, and not the row's id, 1.
  EXPECT_EQ(GameData::CurrGold(), 100);
  EXPECT_THAT(GameData::HiredEmployee(), ElementsAre(0));
  EXPECT_FALSE(offer.area->IsActive());
  StandAt({-2.5f, 0, -3});
  EXPECT_TRUE(WorkUntil([] { return Step().progress > 0.05f; }, 40)) << Where();
  KeepPicture("employee_works");
  EXPECT_TRUE(WorkUntil([] { return GoldManager::instance->levelGetGold > 0; }, 60)) << Where();
}

TEST_F(Hiring, DiamondsAndAdvertsPayTooAndNothingIsRefundedAtTheDaysEnd) {
  ASSERT_TRUE(Open(kSmashingDay));
  CurrencyTools::EarnAtWork(ECurrencyType::Diamond, 12);
  StandIn(1);
  RunFor(3.6f);

  const Collider* reach = Agency().offers.at(2).area->Get<Collider>();
  // The order matters: it ends with an advert loaded, which the third offer needs below.
  for (const bool hasAd : {false, true}) {
    AdManager::AdLoadHandler->Raise(hasAd);
    EXPECT_EQ(reach->IsEnabled(), hasAd);
  }
  StandIn(2);
  EXPECT_TRUE(WorkUntil([] { return GameData::HiredEmployeeCount() == 2; }, 10));
  RunFor(1);
  ASSERT_TRUE(PressFinish());
  EXPECT_EQ(GameData::CurrDiamond(), 2);
  const auto& workers = Player().listEmployee;
  EXPECT_GT(Distance(workers.at(0)->Object()->Position(), workers.at(1)->Object()->Position()), 0.8f)
      << "the workers would overlap in the day's photo";
}

TEST_F(Hiring, AnAdvertThatNeverCameCanBeRequestedAgain) {
  ASSERT_TRUE(Open(kSmashingDay));
  AdManager::AdLoadHandler->Raise(true);
  for (const bool comes : {false, true}) {
    engine::Host::SetApplication(comes ? std::make_unique<LateHost>(1) : nullptr);
    StandIn(2);
    // Outlasts the game's wait of ten seconds, so the first round has given up before the second
    // begins.
    RunFor(15);
    EXPECT_EQ(GameData::HiredEmployeeCount(), comes);
    StandAt(Player().initPosition);
    RunFor(0.2f);
  }
}

TEST_F(Hiring, GoingHomeBeforeTheAdvertEndsStillHiresTheWorker) {
  ASSERT_TRUE(Open(kSmashingDay));
  AdManager::AdLoadHandler->Raise(true);
  // The game stops waiting for an advert after ten seconds.
  engine::Host::SetApplication(std::make_unique<LateHost>(14));
  StandIn(2);
  RunFor(15);
  // The wait is over by now, but the advert isn't: it was requested only after some standing, so
  // its 14 seconds end after these 15.
  ASSERT_EQ(GameData::HiredEmployeeCount(), 0);
  Hud().CloseGame();
  ASSERT_TRUE(ComeHome());
  EXPECT_TRUE(RunUntil([] { return GameData::HiredEmployeeCount() == 1; }, 20));
}

class HiredBefore : public Hiring, public testing::WithParamInterface<int> {};

TEST_P(HiredBefore, IsBackAtTheNextDaysWork) {
  // This runs before the level opens, so the worker has to come from the save. Index 1 is the
  // diamond offer, whose area then stays closed.
  ASSERT_TRUE(Open(GetParam(), [] {
    GameTaskHandler::kinds->clear();
    GameData::HireEmployee(1);
  }));
  ASSERT_EQ(Player().listEmployee.size(), 1u);
  EXPECT_FALSE(Agency().offers.at(1).area->IsActive());
  EXPECT_TRUE(WorkUntil([] { return Step().progress > 0.1f; }, 40)) << Where();
}

// Days with an old floor, cement and a pool.
INSTANTIATE_TEST_SUITE_P(Days, HiredBefore, testing::Values(14, 15, 16));

}  // namespace
