// What is sold for an advert in the house, with an advert that begins late.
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

struct Place {
  const char* name;
  std::function<SceneObject*()> open;  // up to the button that asks for the advert
  std::function<int()> owned;
  int gain;
  std::function<void()> leave = [] {};  // while the advert is on its way
};

class Payments : public PayingTestBase {
 protected:
  static constexpr int kSkill = 102, kPack = 2002, kFirstStageCoins = 10, kFurnitureTask = 21;

  static StaffView_AchieveTask& Book() { return *StaffView_MainUI::View_TaskAchievePop; }
  static StaffView_Activity_SkinExchange& Exchange() { return *StaffView_MainUI::View_SkinExchangePop; }

  std::vector<Place> Places() {
    return {
        {"shop",
         [] {
           StaffTaskData::WriteSlotStorageModel(2, {.name = "shop_back",
                                                    .item_id = kSkill,
                                                    .rv_get = 1,
                                                    .item_number = 2,
                                                    .item_TypeEnum = ItemTypeEnum::消耗品,
                                                    .index = 2});
           StaffSaveData::SaveFunctionUnlock(EFunction::商城系统);
           StaffSaveData::File().Set(StaffConst::Key_Staff_GameShop_LastRefresh_Time,
                                     std::to_string(Time::UtcSeconds()));
           Ui().ShowGameShop();
           return engine::FindControl("slot2/buyMask");
         },
         [] { return ItemDataSystem::GetStackCount(kSkill); }, 2},
        {"money offer",
         [this] {
           StaffSaveData::SaveFunctionUnlock(EFunction::钞票翻倍增益系统);
           StaffSaveData::SaveOpenMultiBenefitMoneyAfterUnlock();
           GameGlobalBuffSender::CheckUpdate();
           Frames(2);
           Use("moneyMultipleBtn");
           return engine::FindControl("window/advert");
         },
         [] { return ToInt(*GameGlobalBuffOpenData::multiBenifitMoney_multiplier); }, 1},
        {"album",
         [this] {
           Give({kCanvasHat, kStripedHat, kCanvasTop, kCanvasShoes});
           OpenWardrobe();
           Use("btn_album");
           return engine::FindControl("btn_claim");
         },
         [] { return static_cast<int>(StaffSaveData::CurrCoins()); }, kFirstStageCoins},
        {"exchange",
         [this] {
           StaffSaveData::File().Set(StaffConst::Key_Staff_Activity_Skin_Free_State, false);
           Give({kCanvasHat, kCanvasHat, kCanvasHat});
           StaffSaveData::SaveFunctionUnlock(EFunction::皮肤兑换系统);
           Ui().ShowActivitySkinExchangePop();
           RunFor(0.4f);
           for (int card = 0; card < 3; ++card)
             EXPECT_TRUE(TapOn(Exchange().list->skinNodes.at(card)->Object()));
           return engine::FindControl("btn_swap");
         },
         [] { return static_cast<int>(ItemDataSystem::OwnedItems().size()); }, 1},
        {"gift",
         [this] {
           StaffSaveData::File().Set(StaffConst::Key_Staff_FreeExtraGift_Bool, false);
           ItemDataSystem::AddStackableItem(kPack, 1);
           StaffGiftManager::Instance()->ShowGiftUIAfterGet(kPack, 1, true);
           for (int tap = 0; tap < 6 && !engine::FindControl("offer/take"); ++tap) {
             Tap({540, 1190});
             RunFor(0.8f);
           }
           return engine::FindControl("offer/take");
         },
         [] {
           int packs = 0;
           for (const auto& [id, count] : ItemDataSystem::GetGiftPackListById()) packs += count;
           return SkinCount() + 2 * packs;
         },
         6},
        {"book",
         [this] {
           Ui().ShowTaskAchievePop();
           RunFor(0.7f);
           return Book().ForceGuideObj();
         },
         [] { return static_cast<int>(SavedGold()); }, 400},
        {"order",
         [this] {
           StaffSaveData::UnlockSpecialOrder();
           SpecLevelHandle::SaveLastOrderTime(0);
           Ui().ShowSpecialOrderUI();
           RunFor(0.7f);
           return &*Ui().Special_Order_Panel->Need<StaffUI_SpecialOrderPanel>()->button_RootTs;
         },
         [] { return static_cast<int>(SpecLevelHandle::SecondsSinceLastOrder() / 43000); }, 1},
        {"furniture of a house that he has left",
         [this] {
           StaffTaskData::SaveTaskData(kFurnitureTask, {kFurnitureTask, StaffTaskStatusEnum::进行中});
           Buy(kLiving, kWalls);
           const StaffFurnitureNode* walls = Group(kLiving, kWalls);
           Ui().ShowFurnitureChoose(kLiving, kWalls, walls->SubFurnitureCount(), walls->GroupName(),
                                    walls->GetBuyFurnitureNameArray());
           RunFor(1);
           return engine::FindControl("card3/btn_reward");
         },
         [] { return StaffTaskData::GetCurTypeTaskData(kFurnitureTask).nowAmount; }, 1,
         [] { Hub()->ConvertScene(2); }},
    };
  }

  void LaunchAnew() {
    Quit();
    std::filesystem::remove_all(dataFolder);
    Relaunch();
    engine::Saves::Player().Set("chapter", 5);
    SceneCommon::Init();
    SaveCareerUpTo(3);  // it pays gold, and no story follows
    Relaunch();
    EnterAndWait();
    StaffTaskData::ChangeState(StaffTaskData::GetFirstTaskId(), StaffTaskStatusEnum::已完成);
  }
};

TEST_F(Payments, AnAdvertPaysHoweverLateItBeginsAndWhateverIsClosedMeanwhile) {
  constexpr float kSoon = 3, kAfterTheCoverHasGone = 13;
  for (const Place& place : Places()) {
    for (const float delay : {kSoon, kAfterTheCoverHasGone}) {
      SCOPED_TRACE(Concat(place.name, ", after ", delay));
      LaunchAnew();
      engine::Host::SetApplication(std::make_unique<LateHost>(delay));
      SceneObject* button = place.open();
      ASSERT_TRUE(button);
      const int before = place.owned();
      ASSERT_TRUE(TapOn(button));
      RunFor(1);
      place.leave();
      for (const Vec2 point : {Vec2(540, 900), {950, 1500}, {540, 60}, {540, 1700}, {100, 960}}) Tap(point);
      EXPECT_FALSE(HudShows()) << "nothing can be closed beneath the advert";
      EXPECT_EQ(place.owned(), before);

      if (delay > kSoon) {
        RunFor(10);
        Ui().HideAllPopUI();
        RunFor(0.5f);
        EXPECT_TRUE(engine::FindControl("btnPlay")) << "he isn't locked in";
      }
      ASSERT_TRUE(RunUntil([&] { return place.owned() != before; }, 6));
      RunFor(1);
      EXPECT_EQ(place.owned(), before + place.gain);
    }
  }
}

}  // namespace
