// Everything that an advert can pay for, with a host that stays silent for longer than the game waits.
#include "app/day_bot.h"
#include "bridges/msg_greenhold_to_staff.h"
#include "engine/scene/scenes.h"
#include "level/dinosaur_park/spec_level_behaviour.h"
#include "level/dinosaur_park/spec_level_views.h"
#include "level/game_manager.h"
#include "level/gold_manager.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_buff_manager.h"
#include "level/views/view_completed_ui.h"
#include "level/views/view_game_ui.h"
#include "staff/shop/game_buff_handler.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/shop/staff_view_game_shop.h"
#include "staff/tasks/staff_view_achieve_task.h"
#include "staff/views/staff_ui_special_order_panel.h"
#include "staff/wardrobe/staff_view_activity_skin_exchange.h"
#include "state/spec_level_handle.h"
#include "support/late_host.h"
#include "support/paying_test.h"
#include "support/task_test.h"

namespace {

// The things that a player may do while his advert fails to begin.
enum class Meanwhile { Waits, Closes, OpensAnew, WantsAnother, GoesToWork, MovesHouse };
// The list gives EnumName the names that appear in the test's trace, so a new value has to be
// added here as well.
DESCRIBED_ENUM(Meanwhile, Waits, Closes, OpensAnew, WantsAnother, GoesToWork, MovesHouse);

// The parameter range is fixed before a fixture exists that could build the list, so the count is
// written out. The test compares it with the real size.
constexpr int kOffers = 11;
// One thing that an advert can pay for, with all that the common test needs: prepare runs once per
// round, open may run again after the window was closed, and owned must rise by exactly gain when
// the advert pays.
struct Offer {
  const char* name;
  std::function<void()> prepare;       // changes the save, once
  std::function<SceneObject*()> open;  // opens the window and returns the button that requests the advert
  std::function<int()> owned;
  int gain;
  std::function<bool()> isKnown = [] {
    return true;
  };  // whether the open window, or the house, shows the purchase
  // Such an offer is made during a working day, so the player has to come home before he can do
  // anything else.
  bool isAtWork = false;
};

// The tools for all offers: a fresh save, the way to work and back, and counts of what the player
// owns. The bool helpers wait for a state and report whether it came, and they are nodiscard so
// that a test cannot go on unnoticed in the wrong scene.
class Payments : public PayingTestBase {
 protected:
  static constexpr int kSkill = 102, kBoost = 103, kPack = 2002, kFirstStageCoins = 10, kWages = 100;
  static constexpr int kPaidTask = 3, kPlain = 200;  // that task's reward in gold without an advert

  static StaffView_AchieveTask& Book() { return *StaffView_MainUI::View_TaskAchievePop; }
  static StaffView_Activity_SkinExchange& Exchange() { return *StaffView_MainUI::View_SkinExchangePop; }
  static StaffUI_SpecialOrderPanel& Letter() {
    return *Ui().Special_Order_Panel->Need<StaffUI_SpecialOrderPanel>();
  }
  static View_GameUI& Hud() { return *PlayManager::instance->gameUI; }
  // Null outside a level, where there is no layer manager, so callers away from work must check
  // it.
  static SpecLevelBehaviour* ParkClock() {
    const Ref<LayerManager> layers = LayerManager::Instance();
    return layers ? layers->SceneLayer->Get<SpecLevelBehaviour>() : nullptr;
  }
  // Counts pieces and not kinds: two of the same skin of sufficient quality make 2.
  static int OwnedSkins(int minQuality) {
    int count = 0;
    for (const int skin : AllSkins()) {
      if (ItemDataSystem::GetSkinQuality(skin) >= minQuality) count += ItemDataSystem::GetStackCount(skin);
    }
    return count;
  }
  static int Packs() {
    int packs = 0;
    for (const auto& [id, count] : ItemDataSystem::GetGiftPackListById()) packs += count;
    return packs;
  }

  // Removes what earlier rounds left behind. The folder can only go once the game has quit. The
  // chapter and the tasks are then written into the new save, and a second launch makes the game
  // start from them.
  void LaunchAnew() {
    Quit();
    std::filesystem::remove_all(dataFolder);
    Relaunch();
    engine::Saves::Player().Set("chapter", 5);
    SceneCommon::Init();
    SaveCareerUpTo(kPaidTask);  // this task pays gold, and no story follows it
    Relaunch();
    EnterAndWait();
    StaffTaskData::ChangeState(StaffTaskData::GetFirstTaskId(), StaffTaskStatusEnum::已完成);
  }

  [[nodiscard]] bool GoToWork() {
    Ui().HideAllPopUI();
    Msg_GreenholdToStaff::EnterGameScene();
    return RunUntil([] { return PlayManager::instance && GameManager::gameStart(); }, kMaxLoadSeconds);
  }
  // Popups may come one after another, so they are closed at each poll until he can be steered and
  // the greeting is over.
  [[nodiscard]] bool HearGreeting() {
    return RunUntil(
        [] {
          DayBot::ClosePopUp();
          return GameManager::playerCanTouch() && PlayManager::instance->player->metRoomMaster;
        },
        30);
  }
  // Sets the day's gold to a known sum, so that the wages offer can expect exactly 2 * 100.
  [[nodiscard]] bool FinishWork() {
    GoldManager::instance->levelGetGold = kWages;
    Hud().ShowQuickFinishBtn();
    return RunUntil(
        [this] {
          DayBot::ClosePopUp();
          // The button may not be there yet at the first polls. The result is dropped because the
          // open result window, not the tap, ends the wait.
          static_cast<void>(TapOn("btn_quickFinish"));
          return UI::getView<View_CompletedUI>() != nullptr;
        },
        15);
  }
  // There are three ways home: through the park's time-out window and its result, through the
  // result of an ordinary day, or by breaking off the game. Any advert offered on the way is
  // declined, so that only the request under test is open.
  [[nodiscard]] bool ComeHome() {
    if (UI::getView<View_SpecLevel_TimeOut2>()) {
      if (!TapOn("no_thanks")) return false;
      if (!RunUntil([] { return UI::getView<View_SpecLevel_Finished>() != nullptr; }, 10)) return false;
      UI::getView<View_SpecLevel_Finished>()->Function_GetReward_NoThanks();
    } else if (UI::getView<View_CompletedUI>()) {
      if (!RunUntil([this] { return TapOn("no_thanks"); }, 5)) return false;
    } else {
      Hud().CloseGame();
    }
    const auto isHome = [] {
      // The scene's name alone is not enough, since the hub may still be missing or in the middle
      // of its change.
      if (engine::ActiveSceneName() != "Staff_MainScene" || !Hub() || !Hub()->isConvertEnd) return false;
      Ui().HideAllPopUI();  // the task book opens by itself
      return engine::FindControl("btnPlay") != nullptr;
    };
    return RunUntil(isHome, kMaxLoadSeconds);
  }

  int walls_ = 0;  // id of the furniture group that contains the walls

  std::vector<Offer> Offers();
  void Spend(Meanwhile meanwhile, const Offer& offer);
};

// Builds the table. The functions refer to this fixture and to the running game, so they must be
// called within the test that built them, after its launch.
std::vector<Offer> Payments::Offers() {
  return {
      {"shop",
       [] {
         // The slot is written by hand with two pieces for one advert, hence the gain of 2.
         StaffTaskData::WriteSlotStorageModel(2, {.name = "shop_back",
                                                  .item_id = kSkill,
                                                  .rv_get = 1,
                                                  .item_number = 2,
                                                  .item_TypeEnum = ItemTypeEnum::消耗品,
                                                  .index = 2});
         StaffSaveData::SaveFunctionUnlock(EFunction::商城系统);
         StaffSaveData::File().Set(StaffConst::Key_Staff_GameShop_LastRefresh_Time,
                                   std::to_string(Time::UtcSeconds()));
       },
       [] {
         Ui().ShowGameShop();
         return engine::FindControl("slot2/buyMask");
       },
       [] { return ItemDataSystem::GetStackCount(kSkill); }, 2,
       [] { return !engine::FindControl("slot2/buyMask"); }},
      {"money offer",
       [] {
         StaffSaveData::SaveFunctionUnlock(EFunction::钞票翻倍增益系统);
         StaffSaveData::SaveOpenMultiBenefitMoneyAfterUnlock();
         GameGlobalBuffSender::CheckUpdate();
       },
       [this] {
         Frames(2);
         Use("moneyMultipleBtn");
         return engine::FindControl("window/advert");
       },
       [] { return ToInt(*GameGlobalBuffOpenData::multiBenifitMoney_multiplier); }, 1},
      {"album", [] { Give({kCanvasHat, kStripedHat, kCanvasTop, kCanvasShoes}); },
       [this] {
         OpenWardrobe();
         Use("btn_album");
         return engine::FindControl("btn_claim");
       },
       [] { return static_cast<int>(StaffSaveData::CurrCoins()); }, kFirstStageCoins,
       [this] { return !TapOn("btn_claim"); }},
      {"exchange",
       [] {
         // The free exchange is used up, so the swap has to ask for an advert.
         StaffSaveData::File().Set(StaffConst::Key_Staff_Activity_Skin_Free_State, false);
         // Three equal hats fill the three cards that open() taps. The count looks only at quality
         // 2 or better, so it measures what comes out of the swap.
         Give({kCanvasHat, kCanvasHat, kCanvasHat});
         StaffSaveData::SaveFunctionUnlock(EFunction::皮肤兑换系统);
       },
       [this] {
         Ui().ShowActivitySkinExchangePop();
         RunFor(0.4f);
         for (int card = 0; card < 3; ++card)
           EXPECT_TRUE(TapOn(Exchange().list->skinNodes.at(card)->Object()));
         return engine::FindControl("btn_swap");
       },
       [] { return OwnedSkins(2); }, 1,
       [] { return !Exchange().Object()->IsActive() || Exchange().list->skinNodes.empty(); }},
      {"gift", [] { StaffSaveData::File().Set(StaffConst::Key_Staff_FreeExtraGift_Bool, false); },
       [this] {
         // The count takes an unopened pack for two skins, so three more packs and the six skins
         // from them both make the gain of 6. It does not matter whether he has opened them by
         // then.
         ItemDataSystem::AddStackableItem(kPack, 1);
         StaffGiftManager::Instance()->ShowGiftUIAfterGet(kPack, 1, /*isFromGiftTrigger=*/true);
         // The pack is opened tap by tap, and the loop ends as soon as the offer appears. After
         // six tries without it, the null result fails the test.
         for (int tap = 0; tap < 6 && !engine::FindControl("offer/take"); ++tap) {
           Tap({540, 1190});
           RunFor(0.8f);
         }
         return engine::FindControl("offer/take");
       },
       [] { return OwnedSkins(1) + 2 * Packs(); }, 6,
       [] {
         // The packs waiting in boxes in the house must match those in the save, or some would be
         // invisible to him.
         int boxed = 0;
         for (const auto& [pack, box] : StaffGiftManager::Instance()->giftObjDic) boxed += box->count;
         return boxed == Packs();
       }},
      {"book", [] {},
       [this] {
         // With gold G and the reward uncollected the count is G + 200. Collected with the advert
         // at home it becomes G + 400. Away from home the purse has G + 200 and the book still
         // holds 200. Either way it rises by 200.
         Ui().ShowTaskAchievePop();
         RunFor(0.7f);
         return Book().ForceGuideObj();
       },
       // Away from the house only the advert's extra gold is paid. The plain reward waits in the book.
       [] { return static_cast<int>(SavedGold()) + (StaffTaskData::IsCollected(kPaidTask) ? 0 : kPlain); },
       kPlain},
      {"order",
       [] {
         StaffSaveData::UnlockSpecialOrder();
         // The count is the number of whole 43000 s spans since the last order, so the advert has
         // to lengthen that time by one span.
         SpecLevelHandle::SaveLastOrderTime(0);
       },
       [this] {
         Ui().ShowSpecialOrderUI();
         RunFor(0.7f);
         return &*Letter().button_RootTs;
       },
       [] { return static_cast<int>(SpecLevelHandle::SecondsSinceLastOrder() / 43000); }, 1,
       [] { return !Letter().Object()->IsActive() || Letter().Obj_FreeGet->IsActive(); }},
      {"furniture",
       [this] {
         // The id is kept because the save can be asked by it from work or from another house,
         // where the group itself is not at hand.
         walls_ = Group(kLiving, kWalls)->GroupId();
         Buy(kLiving, kWalls);
       },
       [this] {
         const StaffFurnitureNode* group = Group(kLiving, kWalls);
         // The window is opened directly, without a tap on the tip. The group is already bought,
         // so only the third variant is left to be paid by the advert.
         Ui().ShowFurnitureChoose(kLiving, kWalls, group->SubFurnitureCount(), group->GroupName(),
                                  group->GetBuyFurnitureNameArray());
         RunFor(1);
         return engine::FindControl("card3/btn_reward");
       },
       [this] { return StaffSaveData::GetFurnitureStatue(walls_, 3) != EFurnitureStatue::Lock ? 1 : 0; }, 1,
       [this] { return !IsChoosing() && StaffSaveData::GetUsingFurniture(walls_) == 3; }},
      {"boost",
       [] {
         StaffSaveData::CoinsIncrease(1);
         StaffSaveData::SaveHavingCoins();
       },
       [this] {
         EXPECT_TRUE(GoToWork() && HearGreeting());
         Walk("w", 0.5f);
         EXPECT_TRUE(RunUntil([] { return engine::FindControl("skills/2/skill") != nullptr; }));
         return engine::FindControl("skills/2/skill");
       },
       [] {
         // The manager may be missing away from work. A boost in stock and one already at work
         // both count, so using it at once does not look like a loss.
         const Ref<SkillBuffManager> skills = SkillBuffManager::Instance();
         return ItemDataSystem::GetStackCount(kBoost) +
                (skills && skills->IsUsing(ESkillBuffType::属性提升) ? 1 : 0);
       },
       1, [] { return true; }, true},
      {"wages", [] {},
       [this] {
         EXPECT_TRUE(GoToWork());
         EXPECT_TRUE(HearGreeting());
         EXPECT_TRUE(FinishWork());
         RunFor(1);
         return &*UI::getView<View_CompletedUI>()->button_RootTs;
       },
       [] { return static_cast<int>(SavedGold()); }, 2 * kWages, [] { return true; }, true},
      {"time in a park", [] { StaffSaveData::UnlockSpecialOrder(); },
       [this] {
         Ui().ShowSpecialOrderUI();
         RunFor(0.7f);
         EXPECT_TRUE(TapOn(Letter().button_RootTs));
         EXPECT_TRUE(RunUntil([] { return UI::getView<View_SpecLevel_GameplayTips>() != nullptr; }, 30));
         EXPECT_TRUE(RunUntil(
             [this] {
               // Leafs through the tips. The clock may be touched only when it is running, is
               // visible and the tips have gone.
               static_cast<void>(TapOn("btn_next"));
               return ParkClock()->_timeCD > 0 && Hud().txt_specLevelCountDown->Object()->IsActive() &&
                      !UI::getView<View_SpecLevel_GameplayTips>();
             },
             10));
         Walk("w", 0.5f);
         // Leaves the park's clock a tenth of a second, so that it runs out by itself and the
         // window with the offer opens in the usual way.
         ParkClock()->_timeCD = 0.1f;
         EXPECT_TRUE(RunUntil([] { return UI::getView<View_SpecLevel_TimeOut2>() != nullptr; }));
         RunFor(1);
         return engine::FindControl("more_time");
       },
       [] {
         // The bought time is either stored for the next park or already on the running clock.
         // Both count as one, since the exact seconds change while it runs.
         return SpecLevelHandle::s_addSeconds() > 0 || (ParkClock() && ParkClock()->_timeCD > 0) ? 1 : 0;
       },
       1, [] { return true; }, true},
  };
}

// Carries out what he does after his request. Except when he simply waits, 11 s pass first, so
// that the game has given up on the silent host and lets him go. A failed ASSERT returns from here
// only, not from the test.
void Payments::Spend(Meanwhile meanwhile, const Offer& offer) {
  if (meanwhile == Meanwhile::Waits) return;
  RunFor(11);
  if (offer.isAtWork) {
    ASSERT_TRUE(ComeHome());
  } else {
    Ui().HideAllPopUI();
  }
  RunFor(0.5f);
  switch (meanwhile) {
    case Meanwhile::OpensAnew:
      // The window is opened again but its button is not tapped, so the late advert still belongs
      // to the first request.
      ASSERT_TRUE(offer.open());
      break;
    case Meanwhile::GoesToWork:
      ASSERT_TRUE(GoToWork() && HearGreeting());
      break;
    case Meanwhile::MovesHouse:
      SwitchTo(2);
      break;
    default:
      // Reached by Closes and WantsAnother, for which leaving the window is enough. The second
      // offer is opened by the test itself.
      EXPECT_TRUE(engine::FindControl("btnPlay")) << "the player must not be locked in";
  }
}

// The parameter is an index into Offers(), which gives each offer a test of its own.
class EveryOffer : public Payments, public testing::WithParamInterface<int> {};

// Each round starts from an empty save, requests the advert, lets the player do something else and
// only then has the host play it. The reward must arrive exactly once, wherever he is by then.
TEST_P(EveryOffer, IsPaidOnceHoweverLateItsAdvertBeginsAndWhateverThePlayerDoes) {
  using enum Meanwhile;
  const std::vector<Offer> offers = Offers();
  ASSERT_EQ(std::ssize(offers), kOffers);
  const Offer& offer = offers[GetParam()];
  // The result of the search is used unchecked, so the name must be one from the table.
  const auto named = [&](std::string_view name) {
    return *std::ranges::find(offers, name, [](const Offer& one) { return std::string_view(one.name); });
  };
  for (const Meanwhile meanwhile : {Waits, Closes, OpensAnew, WantsAnother, GoesToWork, MovesHouse}) {
    // Opening it again would need another working day, which this case is not about.
    if (offer.isAtWork && meanwhile == OpensAnew) continue;
    SCOPED_TRACE(Concat(offer.name, " ", engine::EnumName(meanwhile)));
    LaunchAnew();
    offer.prepare();
    SceneObject* button = offer.open();
    ASSERT_TRUE(button);
    // The game takes ownership of the host. The plain pointer is kept to tell it later when to
    // play, and is used only within this round.
    LateHost* host = new LateHost(LateHost::kSilent);
    engine::Host::SetApplication(std::unique_ptr<LateHost>(host));
    ASSERT_TRUE(TapOn(button));
    RunFor(1);
    // Taps all over the screen while the request is pending. They must not start a second purchase
    // or break the first.
    for (const Vec2 point : {Vec2(540, 900), {950, 1500}, {540, 60}, {540, 1700}, {100, 960}}) Tap(point);
    Spend(meanwhile, offer);

    // Read only now, because coming home or changing house may itself have altered the count, for
    // example by paying the plain wages.
    const int before = offer.owned();
    if (meanwhile == WantsAnother) {
      // The other offer is the order, except for the order itself, which is paired with the money
      // offer.
      const Offer other = named(std::string_view(offer.name) == "order" ? "money offer" : "order");
      other.prepare();
      ASSERT_TRUE(TapOn(other.open()));
      const int ofOther = other.owned();
      // The two outcomes answer the two requests in turn: the first is broken off, the second
      // watched. Only the second may pay, and the first offer must not profit from it.
      host->Play(Outcome::Cancelled);
      host->Play(Outcome::Earned);
      RunFor(2 * LateHost::kVideoSeconds + 1);
      EXPECT_EQ(other.owned(), ofOther + other.gain) << "the advert that he watched must pay";
      EXPECT_EQ(offer.owned(), before);
      continue;
    }
    host->Play(Outcome::Earned);
    // Waits for the first change and then runs on for a second, so that a double payment would
    // show in the exact comparison.
    ASSERT_TRUE(RunUntil([&] { return offer.owned() != before; }, 6));
    RunFor(1);
    EXPECT_EQ(offer.owned(), before + offer.gain);
    // Only in these two cases is he back in the house he started from, with the window closed or
    // newly opened, where the purchase has to be visible.
    if (meanwhile == Closes || meanwhile == OpensAnew) EXPECT_TRUE(offer.isKnown());
    if (meanwhile != GoesToWork) continue;
    ASSERT_TRUE(FinishWork() && ComeHome());
    // At least the gain, not exactly, since the finished day pays wages that some of the counts
    // include.
    EXPECT_GE(offer.owned(), before + offer.gain) << "he must keep it after the day's result";
  }
}

INSTANTIATE_TEST_SUITE_P(All, EveryOffer, testing::Range(0, kOffers));

}  // namespace
