#include "staff/stories/story_gifts.h"

#include "engine/storage/storage.h"
#include "framework/const_strings.h"
#include "state/save/game_data.h"
#include "state/save/saved_amount.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"
#include "state/tables/staff_excel_config.h"
#include "state/tables/tables.h"
#include "views/currency_tools.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr char kPromisedStory[] = "Key_Staff_Promised_Story";
constexpr int kFarm = 4;
constexpr int kFarmhouseFloor = 1;  // in the farm's furniture table

// Without a flight: the bar may still be hidden, and there it would never land.
void GiveCoupons() {
  const uint64_t coupons = NewConfig::data_rvNameConfig().AdCoupon_StoryGetNum;
  GameData::ModifySavedValue(ConstStrings::adCoupon, coupons, false);
  GameData::AdCouponEnough();
  CurrencyTools::RefreshAdCoupon(View_GoldAndDiamondUI::Instance()->adCoupon, coupons);
}

}  // namespace

void StoryGifts::Promise(const std::string& storyName) {
  StaffSaveData::File().Set(kPromisedStory, storyName);
}
void StoryGifts::MarkGiven() { Promise(""); }

void StoryGifts::GiveWhatIsOwed() {
  const std::string story = StaffSaveData::File().Get<std::string>(kPromisedStory, "");
  if (story.empty()) return;
  MarkGiven();
  if (story == "GetAdsCoupon") {
    GiveCoupons();
  } else if (story == "FirstEnterHouse4") {
    TopUpGoldForTheFarm();
  } else if (story == "AdoptOnePet" && StaffSaveData::RolePets().empty()) {
    StaffSaveData::UnlockRolePets(StaffSaveData::kFirstPet);
  }
}

// The house has just taken the savings, and its story ends only with a purchase.
void StoryGifts::TopUpGoldForTheFarm() {
  const meta家具表_Entity& floor = StaffExcelConfig::FurnitureOf(kFarm).At(kFarmhouseFloor);
  const uint64_t cost = ParseAmount(floor.unlockAll_cost), gold = GameData::CurrGold();
  if (gold >= cost) return;
  CurrencyTools::RefreshGold(View_GoldAndDiamondUI::Instance()->gold, cost - gold, true, {});
  GameData::GoldIncrease(cost - gold);
}
