/*
 * Drives the windows of a special order, from the tips through the time-out to the result. The
 * time-out and the result build on ViewBase_ButtonAdsTest: SoldGoods hands out a function that
 * delivers the goods, while the Function_ methods deal with the window itself. The number of gifts
 * from SpecLevelBehaviour::CheckGiftGetNum decides which gifts are shown, which are paid and
 * whether a retry is offered. The result window pays in OnWake, before the player chooses; an
 * advert or coupon adds to that, and a retry takes the gold back. SpecLevelHandle carries the
 * outcome beyond the window's life.
 */
#include "level/dinosaur_park/spec_level_views.h"

#include "engine/assets/describe.h"
#include "engine/interface/image.h"
#include "engine/interface/rectangle.h"
#include "engine/interface/text.h"
#include "framework/tessel/core.h"
#include "framework/tessel/format.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "level/dinosaur_park/open_params_spec_level.h"
#include "level/dinosaur_park/spec_level_behaviour.h"
#include "level/dinosaur_park/spec_level_config.h"
#include "level/game_manager.h"
#include "level/gold_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config.h"
#include "level/skills/skill_buff_manager.h"
#include "level/views/view_completed_ui.h"
#include "level/views/view_game_ui.h"
#include "level/work/base_step_class.h"
#include "sdk/ga_wrap.h"
#include "sdk/sdk_wrap.h"
#include "state/ad_manager.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/save/staff_save_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"
#include "views/gold_effect_new.h"
#include "views/goods.h"
#include "views/staff_ui_achieve_task_reward_node.h"
#include "views/view_gold_and_diamond_ui.h"
#include "views/view_transitions.h"

namespace {

using Slot = StaffUI_AchieveTaskRewardNode;

// Pages count from 0, so there are three. The dots in the prefab and the pages in the config
// should match this number.
constexpr int kLastPage = 2;
constexpr int kGold = static_cast<int>(ECurrencyType::Gold);
constexpr int kCoins = static_cast<int>(ECurrencyType::Coins);
constexpr float kGoldLabelWidth = 190;
constexpr int kClaimedTimes = 3;  // the gold is always tripled, whatever multiple the button shows
constexpr float kLingerSeconds = 2;
constexpr float kFadeSeconds = 1;

auto Gifts() { return SpecLevelHandle::GiftsOf(SpecLevelHandle::activityLevelConfigData()); }
void Click() { FeedBackManager::Instance()->ClickBtn(); }

// A mode other than coupon or advert is reported as a plain reward.
GAItemId HowPaid(ViewBase_ButtonAdsTest::ButtonConditionType mode) {
  using enum ViewBase_ButtonAdsTest::ButtonConditionType;
  return mode == 广告券 ? GAItemId::coupon : mode == 广告 ? GAItemId::ad : GAItemId::reward;
}

void PayGift(const View_SpecLevel_Finished::GiftData& gift) {
  // The names differ between the two enums: Gold is reported as money and Coins as gold. Other
  // gift IDs are reported as boxDino.
  const GACurrency currency = gift.giftId == kGold    ? GACurrency::money
                              : gift.giftId == kCoins ? GACurrency::gold
                                                      : GACurrency::boxDino;
  GAWrap::AddResource(GAItemType::gameSP, GAItemId::reward, currency, gift.giftNum);
  GiveGoods(gift.giftId, gift.giftNum);
}

}  // namespace

// The tips

void View_SpecLevel_GameplayTips::Describe(Type<View_SpecLevel_GameplayTips>& type) {
  using View = View_SpecLevel_GameplayTips;
  type.Fields<&View::btn_next, &View::img_icon, &View::txt_desc, &View::pointContainerTs>();
}
DESCRIBED(View_SpecLevel_GameplayTips);

void View_SpecLevel_GameplayTips::OnStart() {
  Tools::AddButtonEvent(btn_next, [this] { ClickBtn(); });
  CheckPoint();
  CheckImageAndDesc();
}

void View_SpecLevel_GameplayTips::CheckPoint() {
  // Dots belong to pages by child order, and each dot needs a first child, which is shown for the
  // current page and hidden for the others.
  for (int page = 0; page < pointContainerTs->ChildCount(); ++page)
    pointContainerTs->NeedChild(page)->NeedChild(0)->SetActive(page == _pointIdx);
}

void View_SpecLevel_GameplayTips::CheckImageAndDesc() {
  const auto& tips = MainGameScene::instance->houseGeneractor->levelConfig->specLevelConfigData;
  // Without a config, or with fewer pages than expected, the previous picture and text stay up.
  // The button still counts on, so the window can be closed.
  if (!tips || _pointIdx >= std::ssize(tips->gameplayTipsDataList)) return;
  const SpecLevelGamePlayTipsData& page = tips->gameplayTipsDataList[_pointIdx];
  img_icon->SetSprite(page.icon);
  txt_desc->SetText(page.desc);
}

void View_SpecLevel_GameplayTips::ClickBtn() {
  Click();
  // The index goes 0, 1, 2, and the click on page 2 closes the window, so _pointIdx never passes
  // kLastPage.
  if (_pointIdx == kLastPage) return Destroy(Object());
  ++_pointIdx;
  CheckPoint();
  CheckImageAndDesc();
  if (_pointIdx == kLastPage) btn_next->NeedInChildren<engine::Text>()->SetText("出发");
}

// The time-out

void View_SpecLevel_TimeOut2::Describe(Type<View_SpecLevel_TimeOut2>& type) {
  using View = View_SpecLevel_TimeOut2;
  type.Extends<ViewBase_ButtonAdsTest>();
  type.Fields<&View::btn_diamond2, &View::txt_diamond2, &View::rewardContainerTs, &View::txt_addSecond>();
}
DESCRIBED(View_SpecLevel_TimeOut2);

void View_SpecLevel_TimeOut2::OnWake() {
  ViewBase_ButtonAdsTest::OnWake();
  const OpenParams_SpecLevel& op = OpenParams_SpecLevel::Loaded();
  txt_diamond2->SetText(Concat(op.continueNeedCoin));
  txt_addSecond->SetText(Concat("延长 ", op.continueAddSeconds / 60, " 分钟， 赢得所有特殊奖励！"));
  ShowGiftInfo();
}

void View_SpecLevel_TimeOut2::ShowGiftInfo() {
  const int won = SpecLevelBehaviour::CheckGiftGetNum();
  const auto slots = Slot::HideSlots(rewardContainerTs, SpecLevelHandle::kGiftCount);
  const auto gifts = Gifts();
  // Gifts are won in order, so the ones still to win start at index `won`, and each keeps the slot
  // of its own index. With one gift won, slots 1 and 2 show gifts and slot 0 is free for the gold.
  for (int i = won; i < std::ssize(gifts); ++i) {
    if (gifts[i].Exists()) slots[i]->Show(gifts[i].id, gifts[i].count);
  }
  // With no gift won, slot 0 belongs to the first gift, so the remaining gold isn't shown.
  if (won == 0) return;
  engine::Rectangle& label = *slots[0]->txt_amount->Need<engine::Rectangle>();
  // Only the width changes, to make room for a gold amount; the height stays as the prefab has it.
  label.SetSize({kGoldLabelWidth, label.Size().y});
  slots[0]->Show(kGold, GoldManager::instance->levelLeftGold());
}

void View_SpecLevel_TimeOut2::OnEnable() {
  // Set before the base's OnEnable, so that the base already finds this window's placement name.
  string_RVName = NewConfig::data_rvNameConfig().Special_Order_Overtime;
  ViewBase_ButtonAdsTest::OnEnable();
  View_GoldAndDiamondUI::Instance()->ShowAdCouponActive(true);
}

std::function<void()> View_SpecLevel_TimeOut2::SoldGoods() {
  const int seconds = ToInt(OpenParams_SpecLevel::Loaded().continueAddSeconds);
  // The function captures copies and not `this`, so it can still run after the window is
  // destroyed. It adds to the seconds already saved, so repeated extensions add up: 120 and then
  // 120 more make 240.
  return [how = HowPaid(buttonConditionType), seconds] {
    SpecLevelHandle::SaveAddSeconds(SpecLevelHandle::s_addSeconds() + seconds);
    GAWrap::AddResource(GAItemType::gameSP, how, GACurrency::timeMins, seconds / 60);
  };
}

void View_SpecLevel_TimeOut2::Function_GetReward() {
  Click();
  Destroy(Object());
  View_GoldAndDiamondUI::Instance()->ShowAdCouponActive(false);
}

void View_SpecLevel_TimeOut2::Function_GetReward_NoThanks() {
  Click();
  // Records the refusal outside the window, which is destroyed next. A retry of the order sets it
  // back to false.
  SpecLevelHandle::s_justNoThanks = true;
  Destroy(Object());
  AdManager::AdPlayCompleted();
}

// The result

void View_SpecLevel_Finished::Describe(Type<View_SpecLevel_Finished>& type) {
  using View = View_SpecLevel_Finished;
  type.Extends<ViewBase_ButtonAdsTest>();
  type.Fields<&View::btn_retry, &View::rewardContainerTs, &View::LevelReward_Text, &View::title,
              &View::farewell>();
}
DESCRIBED(View_SpecLevel_Finished);

void View_SpecLevel_Finished::Open() {
  UI::addView("Assets/Game/UI/View_SpecLevel_Finished.prefab", UI::Layer::game);
}

// Pays out everything the special order earned in one frame, so that a save never contains only part of it.
void View_SpecLevel_Finished::OnWake() {
  ViewBase_ButtonAdsTest::OnWake();
  SdkWrap::OnLevelFinish();
  PlayManager::instance->gameUI->Panel_Setting->SetActive(false);
  PlayManager::instance->gameUI->HideSettingBtn();
  PlayManager::instance->currentStepClass->SetSuccess();
  SkillBuffManager::Instance()->SetMuteRecycle();
  // Read before the level is increased, so this is the order just played whatever the increase
  // does to s_specLevelNo().
  SpecLevelHandle::s_lastSpecLevelNo = SpecLevelHandle::s_specLevelNo();
  StaffSaveData::SpecialOrderLevelIncrease();
  Tools::AddButtonEvent(btn_retry, [this] { ClickBtnRetry(); });

  const int reached = SpecLevelBehaviour::CheckGiftGetNum();
  RefreshData_TempToReal();
  rewardContainerTs->Parent()->SetActive(reached > 0);
  // The retry button and the gift container exclude each other. ClickBtnRetry relies on this: it
  // takes back gold but no gifts, because none were paid.
  btn_retry->SetActive(reached == 0);
  // With all gifts won, the title keeps its text from the prefab.
  if (reached < SpecLevelHandle::kGiftCount) title->SetText(reached > 0 ? "辛苦啦！" : "再接再厉");

  const std::vector<GiftData> gifts = CheckRewardInfo(reached);
  std::ranges::for_each(gifts, PayGift);
  // Counts the gifts paid, which can be fewer than `reached`, because CheckRewardInfo skips gifts
  // that don't exist.
  SpecLevelHandle::s_lastSpecRewordCount = static_cast<int>(gifts.size());
  // With no gift, the time isn't saved yet: the paying and declining buttons save it, and a retry
  // doesn't, so a retry doesn't start the wait.
  if (reached > 0) {
    View_CompletedUI::ReportSkills(GAItemType::gameSP);
    SpecLevelHandle::SaveLastOrderTime();  // or quitting here would skip the wait for the next order
  }

  _getGold = GoldManager::instance->levelGetGold;
  LevelReward_Text->SetText(Format::numToKMB(_getGold));
  // The single pay is given here once. SoldGoods adds only the extra share, and ClickBtnRetry
  // subtracts this same _getGold.
  GameData::GoldIncrease(_getGold);
  SpecLevelHandle::s_rewardMoney = _getGold;
  _rewardRate = static_cast<float>(NewConfig::data_rvNameConfig().Completed_Multiple_Value);
}

void View_SpecLevel_Finished::RefreshData_TempToReal() {
  SkillBuffManager::Instance()->RefreshLocalData();
  CurrencyTools::RefreshLocalData();
}

std::vector<View_SpecLevel_Finished::GiftData> View_SpecLevel_Finished::CheckRewardInfo(int getGiftNum) {
  const auto slots = Slot::HideSlots(rewardContainerTs, SpecLevelHandle::kGiftCount);
  const auto gifts = Gifts();
  std::vector<GiftData> won;
  // The limit keeps the index inside the slots and gifts if the count is higher. A missing gift
  // leaves its slot hidden: with two reached and the first missing, only slot 1 is shown and one
  // gift is returned.
  for (int i = 0; i < std::min(getGiftNum, SpecLevelHandle::kGiftCount); ++i) {
    if (!gifts[i].Exists()) continue;
    slots[i]->Show(gifts[i].id, gifts[i].count);
    won.push_back({gifts[i].id, gifts[i].count});
  }
  return won;
}

void View_SpecLevel_Finished::OnEnable() {
  string_RVName = NewConfig::data_rvNameConfig().Special_End_Multiple_Rewards;
  // Needs _getGold and _rewardRate from OnWake, and must come before the base's OnEnable. The
  // product is rounded up: a rate of 1.5 on 101 gold gives 152.
  string_TextContent = Format::numToKMB(CeilToInt(_rewardRate * static_cast<float>(_getGold)));
  View_GoldAndDiamondUI::Instance()->RefreshObjShow(false);
  View_GoldAndDiamondUI::Instance()->ShowAdCouponActive(true);
  ViewBase_ButtonAdsTest::OnEnable();
  if (_getGold > 0) return;
  HideAdsViewUI();  // there is no gold to triple, so the retry button takes the advert button's place
  button_NoThanks->SetActive(true);
  btn_retry->SetLocalPosition(button_RootTs->LocalPosition());
  SceneObject* wages = LevelReward_Text->Object()->Parent();
  // Multiplying by kUp keeps only the height, so (120, 40, 0) becomes (0, 40, 0). The gifts are
  // hidden whenever the retry button is active.
  if (btn_retry->IsActive()) wages->SetLocalPosition(wages->LocalPosition() * kUp);
}

std::function<void()> View_SpecLevel_Finished::SoldGoods() {
  // Once a button has been answered there is nothing left to sell, so the caller gets an empty
  // function.
  if (isAnswered_) return {};
  return [how = HowPaid(buttonConditionType), gold = _getGold] {
    // OnWake has already paid the gold once, so only two more shares are due: 500 gold brings 1000
    // here and 1500 in total.
    GiveGoods(kGold, gold * (kClaimedTimes - 1));
    GAWrap::AddResource(GAItemType::gameSP, how, GACurrency::money, int64_t{gold} * (kClaimedTimes - 1));
    // Changes the stored reward only while it still holds this result's amount, so a result that
    // was replaced in the meantime isn't overwritten.
    if (*SpecLevelHandle::s_rewardMoney == gold) SpecLevelHandle::s_rewardMoney = gold * kClaimedTimes;
  };
}

void View_SpecLevel_Finished::Function_GetReward() {
  // The exchange tests and sets the flag in one step, so whichever button comes first wins and a
  // second call returns here.
  if (std::exchange(isAnswered_, true)) return;
  Click();
  SpecLevelHandle::SaveLastOrderTime();
  StartRoutine(AddGoldAndGameEnd());
}

// Shows the reward but pays nothing; the function from SoldGoods does that. The buttons are hidden
// first, and the window stays for two seconds so the player can see the gold before it closes.
Routine View_SpecLevel_Finished::AddGoldAndGameEnd() {
  View_GoldAndDiamondUI::Instance()->CountReceived();
  GoldEffectNew::Create(ECurrencyType::Gold, _rewardRate * static_cast<float>(_getGold))
      ->SetStartPos(LevelReward_Text->Object()->Position());
  LevelReward_Text->SetText(Format::numToKMB(_getGold * kClaimedTimes));
  btn_retry->SetActive(false);
  HideAdsViewUI();
  farewell->SetActive(true);
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().钞票增加);
  co_await Seconds(kLingerSeconds);
  Leave();
}

void View_SpecLevel_Finished::Function_GetReward_NoThanks() {
  if (std::exchange(isAnswered_, true)) return;
  Click();
  SpecLevelHandle::SaveLastOrderTime();
  SdkWrap::OnRVMissedAfterLeverCompleted();
  // Leaves at once, without the two seconds of AddGoldAndGameEnd, since no extra gold has to be
  // shown. The single pay was given in OnWake.
  Leave();
  GAWrap::AddResource(GAItemType::gameSP, GAItemId::reward, GACurrency::money, _getGold);
}

void View_SpecLevel_Finished::Leave() {
  Destroy(Object());
  PlayManager::instance->gameUI->CloseGame();
}

void View_SpecLevel_Finished::ClickBtnRetry() {
  if (std::exchange(isAnswered_, true)) return;
  // Undoes what OnWake did for this result: first the gold, then the order level. Without this,
  // each retry would keep the pay of the failed attempt.
  GameData::GoldIncrease(-_getGold);
  StaffSaveData::SpecialOrderLevelDecreaseByRetryLevel();
  SpecLevelHandle::ForgetResult();  // the retry replaces this result, so the player's house mustn't show it
  // Started on BehaviourSubstitute because this window is destroyed on the next line, and a
  // routine of its own would end with it. That is also why the routine is static.
  BehaviourSubstitute::instance()->StartRoutine(CORO_RetryCurrentLevel());
  Destroy(Object());
  Click();
  GameData::SkillBuffInit();
}

Routine View_SpecLevel_Finished::CORO_RetryCurrentLevel() {
  SpecLevelHandle::s_justNoThanks = false;
  View_Transitions::Instance()->ShowTranslateBlackUI(true);
  // Waits until the screen has had its second to turn black, so that the restart happens out of
  // sight.
  co_await Seconds(kFadeSeconds);
  GameManager::SetGameStart(true);  // Restart ignores a level that has ended
  PlayManager::instance->Restart();
  View_Transitions::Instance()->ShowTranslateBlackUI(false);
}
