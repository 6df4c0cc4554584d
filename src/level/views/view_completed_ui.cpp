/*
 * Pays the day's wages, counts the day, and then offers a multiple of the wages for an advert or a
 * coupon. OnWake does the settling, and OnEnable prepares the offer with the wages and the rate
 * that OnWake has stored. Both answers lead to Completed, which counts the shown number up and
 * closes the level. The gold beyond the wages is paid by the function that SoldGoods returns, so
 * Completed changes only what is shown.
 */
#include "level/views/view_completed_ui.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "framework/tessel/format.h"
#include "framework/tessel/launch_coms.h"
#include "level/challenges/game_task_handler.h"
#include "level/gold_manager.h"
#include "level/play_manager.h"
#include "level/skills/skill_buff_manager.h"
#include "level/temp_game_data.h"
#include "level/views/view_game_ui.h"
#include "sdk/ga_wrap.h"
#include "sdk/sdk_wrap.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"
#include "views/gold_effect_new.h"
#include "views/goods.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr float kCountSeconds = 0.4f;
constexpr float kLingerSeconds = 2;  // while the gold flies and the bar counts up
constexpr int kLesserGiftQuality = 2;

View_GameUI& Hud() { return *PlayManager::instance->gameUI; }

void PayChallengeGift() {
  const GameTaskHandler* challenge = LaunchComs::GetCom<GameTaskHandler>();
  // Most of the settling doesn't depend on a challenge, so a day without one, or with nothing to
  // send, simply skips the gift and its report.
  if (!challenge || !challenge->needSendToMeta) return;
  const GameTaskHandler::GameTaskData gift = GameTaskHandler::data();
  GiveGoods(gift.giftId, gift.giftNum);
  const bool isLesser = ItemDataSystem::GetSkinQuality(gift.giftId) == kLesserGiftQuality;
  GAWrap::AddResource(GAItemType::game, GAItemId::reward, isLesser ? GACurrency::boxB : GACurrency::boxC,
                      gift.giftNum);
  Msg_StaffToGreenhold::DoneChallengeTaskAddAmount(1);
}

GACurrency CurrencyOfSkill(int id) {
  const auto kind = static_cast<ESkillBuffType>(id);
  if (kind == ESkillBuffType::快速回收) return GACurrency::itemBack;
  // Any skill other than the two named here is reported as itemAdd.
  return kind == ESkillBuffType::属性提升 ? GACurrency::itemPower : GACurrency::itemAdd;
}

}  // namespace

// Reports bought skills as gains and used ones as losses, one event for each kind of skill with
// its count. The coins spent on skills get an event only if there were any.
void View_CompletedUI::ReportSkills(GAItemType where) {
  for (const auto& [id, count] : *GameData::BuyItems) {
    GAWrap::AddResource(where, GAItemId::buy, CurrencyOfSkill(id), count);
  }
  for (const auto& [id, count] : *GameData::UsedItems) {
    GAWrap::SubtractResource(where, GAItemId::skill, CurrencyOfSkill(id), count);
  }
  if (*GameData::UsedCoins > 0) {
    GAWrap::SubtractResource(where, GAItemId::skill, GACurrency::gold, *GameData::UsedCoins);
  }
}

void View_CompletedUI::Describe(Type<View_CompletedUI>& type) {
  type.Extends<ViewBase_ButtonAdsTest>();
  type.Fields<&View_CompletedUI::LevelReward_Text, &View_CompletedUI::rateText, &View_CompletedUI::freeNote,
              &View_CompletedUI::farewell>();
}
DESCRIBED(View_CompletedUI);

// Settles the whole day in one frame, so that a save never contains only part of it.
void View_CompletedUI::OnWake() {
  ViewBase_ButtonAdsTest::OnWake();
  Hud().Panel_Setting->SetActive(false);
  SkillBuffManager::Instance()->RefreshLocalData();
  CurrencyTools::RefreshLocalData();
  TempGameData& level = WriteTempGameData::TempGameData();
  // A day that was counted before this view opened must not raise the level twice. The flag is
  // then cleared, so that the next day counts again.
  if (!level.isDayCounted) {
    SdkWrap::OnLevelFinish();
    GameData::LevelIncrease(1);
  }
  level.isDayCounted = false;
  Msg_StaffToGreenhold::WorkDayTaskAddAmount(1);
  PayChallengeGift();
  FeedBackManager::Instance()->StopLoop_BGM();
  SkillBuffManager::Instance()->SetMuteRecycle();

  _currLvSettleReward = GoldManager::instance->levelGetGold;
  // The plain wages are credited before the player answers. Everything later has to add only the
  // difference, or the wages would be paid twice.
  GameData::GoldIncrease(_currLvSettleReward);
  GAWrap::AddResource(GAItemType::game, GAItemId::reward, GACurrency::money, _currLvSettleReward);
  ReportSkills(GAItemType::game);
  ShowReward(_currLvSettleReward);

  const int multiple = NewConfig::data_rvNameConfig().Completed_Multiple_Value;
  _rewardRate = static_cast<float>(multiple);
  rateText->SetText(Concat(multiple, "倍"));
  // In an automatic run nobody answers the offer, so the plain reward is taken at once. This
  // happens before OnEnable, which therefore checks isCompleted_.
  if (GameTest::isAutoRunDay) Completed(1);
}

void View_CompletedUI::OnEnable() {
  const 广告点名称配置& adverts = NewConfig::data_rvNameConfig();
  string_RVName = adverts.End_Multiple_Rewards;
  Hud().Panel_Setting->SetActive(false);

  View_GoldAndDiamondUI* bar = View_GoldAndDiamondUI::Instance();
  bar->RefreshObjShow(false);
  bar->ShowAdCouponActive(true);
  bar->CountReceived();

  string_TextContent = Format::numToKMB(RewardAt(_rewardRate));
  // The level has already been raised for the finished day, which the + 1 makes up for. With a
  // start level of 3, the offer is free while the current level is 3 or less, and no longer at 4.
  bool_FreeGet = GameData::CurrLevel() < adverts.multiRewardsAdStartLevel + 1;
  freeNote->SetActive(bool_FreeGet);
  // Runs after the text and the free flag are set, so that the base class doesn't work with old
  // values.
  ViewBase_ButtonAdsTest::OnEnable();
  // If the offer was answered in OnWake, the base class may just have shown it again.
  if (isCompleted_) HideAdsViewUI();
}

std::function<void()> View_CompletedUI::SoldGoods() {
  // Once the offer has been answered, the empty function leaves nothing more to pay.
  if (isCompleted_) return {};
  const bool byCoupon = buttonConditionType == ButtonConditionType::广告券;
  const bool byAdvert = buttonConditionType == ButtonConditionType::广告;
  const GAItemId how = byCoupon ? GAItemId::coupon : byAdvert ? GAItemId::ad : GAItemId::reward;
  // Captures values and not the view, so the payment doesn't depend on what happens to the view in
  // the meantime. For wages of 200 and a rate of 3, extra is 600 - 200 = 400.
  return [=, extra = RewardAt(_rewardRate) - _currLvSettleReward, price = number_CurrentPrice_AdsCoupons] {
    GiveGoods(static_cast<int>(ECurrencyType::Gold), extra);
    GAWrap::AddResource(GAItemType::game, how, GACurrency::money, extra);
    if (byCoupon) GAWrap::SubtractResource(GAItemType::game, GAItemId::reward, GACurrency::coupon, price);
  };
}

void View_CompletedUI::Function_GetReward() {
  FeedBackManager::Instance()->ClickBtn();
  // Pays nothing itself. It only starts the count to the multiplied amount.
  Completed(_rewardRate);
}

void View_CompletedUI::Function_GetReward_NoThanks() {
  FeedBackManager::Instance()->ClickBtn();
  SdkWrap::OnRVMissedAfterLeverCompleted();
  // A rate of 1 makes the count end at the wages, which are credited already.
  Completed(1);
}

void View_CompletedUI::Completed(float rate) {
  // The exchange sets the flag and tests its old value in one step, so a second tap or a late
  // answer can't start another count.
  if (std::exchange(isCompleted_, true)) return;
  HideAdsViewUI();
  farewell->SetActive(true);
  StartRoutine(CountUpAndLeave(RewardAt(rate)));
}

void View_CompletedUI::ShowReward(int amount) { LevelReward_Text->SetText("+" + Format::numToKMB(amount)); }

// Counts from the wages to `end`. For wages of 200 and an end of 600, the text reads +400 after
// 0.2 of the 0.4 seconds.
Routine View_CompletedUI::CountUpAndLeave(int end) {
  const auto plain = static_cast<float>(_currLvSettleReward);
  // The pass that ends the loop has t above the limit. Its share is clamped to 1, so the last
  // number shown is the full reward.
  for (float t = 0; t <= kCountSeconds;) {
    t += Time::FrameSeconds();
    ShowReward(ToInt(plain + (static_cast<float>(end) - plain) * Clamp01(t / kCountSeconds)));
    co_await NextFrame();
  }
  GoldEffectNew::Create(ECurrencyType::Gold, static_cast<float>(end))
      ->SetStartPos(LevelReward_Text->Object()->Position());
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().钞票增加);
  co_await Seconds(kLingerSeconds);
  Hud().CloseGame();
}
