/*
 * Shows the album of all skins with the owned ones uncovered, and pays out a reward for each stage
 * of the collection. OnEnable calls Init, which rebuilds the entries if the counts have changed
 * and then refreshes the reward. SoldGoods returns the function that gives the reward and moves to
 * the next stage. An advert also starts a cooldown, kept in SkinManualSystem, which both the claim
 * button here and the mark in the wardrobe wait for.
 */
#include "staff/wardrobe/staff_view_skin_manual_panel.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "framework/vela/tools.h"
#include "sdk/ga_wrap.h"
#include "staff/views/staff_view_main_ui.h"
#include "staff/wardrobe/skin_picture.h"
#include "state/ad_manager.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/save/skin_manual_system.h"
#include "state/tables/new_config.h"
#include "views/goods.h"
#include "views/pop_effects.h"

namespace {

using enum ViewBase_ButtonAdsTest::ButtonConditionType;

constexpr int kFirstItemReward = 101, kLastItemReward = 199;
constexpr float kItemFlySeconds = 3;

// Falls below zero once the time has passed, so callers compare with 0. With a cooldown of 60
// started at 100, it gives 30 at 130 and -10 at 170.
float CooldownLeft() {
  if (!*SkinManualSystem::IsInCD) return 0;
  return NewConfig::data_rvNameConfig().SkinManualRewardCD - (Time::Real() - *SkinManualSystem::CDStartTime);
}

}  // namespace

void StaffView_SkinManualPanel::Describe(Type<StaffView_SkinManualPanel>& type) {
  using Album = StaffView_SkinManualPanel;
  type.Extends<ViewBase_ButtonAdsTest>();
  type.Fields<&Album::skinRoot, &Album::scrollView, &Album::entryTemplate, &Album::skinCollectText,
              &Album::rewardProgressBar, &Album::rewardProgressText, &Album::rewardRoot, &Album::rewardFx,
              &Album::rewardIcon, &Album::rewardCount, &Album::videoCDObj, &Album::itemFlyPos>();
}
DESCRIBED(StaffView_SkinManualPanel);

// Takes the Ref by value, so the coroutine keeps its own while it waits. The reward is checked
// again after the wait, because it may have been claimed in the meantime.
Routine StaffView_SkinManualPanel::ShowRewardMark(Ref<SceneObject> mark) {
  mark->SetActive(false);
  if (!SkinManualSystem::IsAbleToGetReward()) co_return;
  while (CooldownLeft() > 0) co_await NextFrame();
  mark->SetActive(SkinManualSystem::IsAbleToGetReward());
}

void StaffView_SkinManualPanel::OnEnable() {
  string_RVName = NewConfig::data_rvNameConfig().Skin_Collect_Reward;
  isNeedRefreshAd = false;  // a newly loaded advert must not enable a grey button
  ViewBase_ButtonAdsTest::OnEnable();
  // Goes through the full check, so a loaded advert cannot get round the cooldown or an unreached
  // stage.
  AdManager::AdLoadHandler->Add(this, [this](bool) { UpdateClaimButton(); });
  Init();
}

void StaffView_SkinManualPanel::Function_CloseView() {
  FeedBackManager::Instance()->ClickBtn();
  Hide();
  StaffView_MainUI::Instance()->ShowChangeSkin();
}

// The skins

void StaffView_SkinManualPanel::Init() {
  const std::vector<int> all = SkinManualSystem::GetSkinManual(),
                         owned = SkinManualSystem::GetOwnedSkinData();
  // Both steps run together, because ShowOwned finds an entry by its position in `all` and needs
  // the fresh order that ShowAllSkins creates.
  if (skinRoot->ChildCount() != std::ssize(all) || ownedSkinCount != std::ssize(owned)) {
    ShowAllSkins(all);
    ShowOwned(all, owned);
  }
  scrollView->SetNormalizedPosition({0, 1});
  skinCollectText->SetText(FormatText("{0}/{1}", owned.size(), all.size()));
  UpdateRewardUI();
}

void StaffView_SkinManualPanel::ShowAllSkins(const std::vector<int>& all) {
  // The old entries must be gone at once, since ShowOwned reads the children right afterwards and
  // would count them too.
  Tools::ClearChildrenImmediate(skinRoot);
  for (const int id : all) {
    const Ref<SceneObject> entry = Copy(entryTemplate, skinRoot);
    entry->SetActive(true);
    // Coloured for every skin, so the cover of a missing one still tells its rarity.
    const Ref<engine::Image> lip = entry->NeedChild("cover/lip")->Get<engine::Image>();
    lip->SetColour(ItemDataSystem::GetRarityColor(ItemDataSystem::GetSkinQuality(id)));
  }
}

// Only owned skins need a picture. The others stay under their covers.
void StaffView_SkinManualPanel::ShowOwned(const std::vector<int>& all, const std::vector<int>& owned) {
  ownedSkinCount = std::ssize(owned);
  // Taken before the loop, because moving entries to the front shifts the positions of the others.
  // An id that is not in `all` makes at() throw.
  const std::vector<SceneObject*> entries = skinRoot->Children();
  for (int id : owned) {
    SceneObject* entry = entries.at(std::ranges::find(all, id) - all.begin());
    SkinPicture* picture = entry->NeedInChildren<SkinPicture>(true);
    picture->Object()->SetActive(true);
    picture->Show(id);
    picture->img_rarity->Object()->SetActive(NewConfig::data_Items().Items.At(id).frame.empty());
    entry->NeedChild("cover")->SetActive(false);
    // Each owned skin goes in front of the ones before it: owned 3, 5, 8 appear as 8, 5, 3,
    // followed by the covered skins.
    entry->SetIndex(0);
  }
}

// The reward

std::shared_ptr<engine::Sprite> StaffView_SkinManualPanel::GetRewardIcon(int rewardId) {
  return IconHandle::GetSprite(rewardId);
}

// Without a next stage the bar is full and the text uses the last one. With 12 skins and 20
// needed, the bar stands at 0.6. With 52 skins after a last stage of 50, the text is 52/50.
void StaffView_SkinManualPanel::UpdateRewardUI() {
  const 皮肤图鉴表_Entity* next = SkinManualSystem::GetCollectQuest();
  const 皮肤图鉴表_Entity* shown = next ? next : SkinManualSystem::GetLastStageQuest();
  const int needed = shown ? shown->collectQuest : ownedSkinCount;
  rewardProgressBar->SetFill(next ? static_cast<float>(ownedSkinCount) / needed : 1);
  rewardProgressText->SetText(FormatText("{0}/{1}", ownedSkinCount, needed));
  rewardRoot->SetActive(next);
  button_RootTs->SetActive(next);
  if (next) {
    rewardIcon->SetSprite(GetRewardIcon(next->collectReward));
    rewardCount->SetText(Concat(next->rewardCount));
  }
  UpdateClaimButton();
}

void StaffView_SkinManualPanel::UpdateClaimButton() {
  const bool isReached = SkinManualSystem::IsAbleToGetReward();
  // The cooldown also ends when no reward is ready, so the player waits only if the next stage has
  // already been reached.
  if (!isReached || CooldownLeft() <= 0) SkinManualSystem::IsInCD = false;
  const bool mustWait = *SkinManualSystem::IsInCD;
  rewardFx->SetActive(isReached);
  videoCDObj->SetActive(mustWait);
  ShowOffer(GameData::AdCouponEnough(number_CurrentPrice_AdsCoupons) ? 广告券 : 广告, isReached && !mustWait);
  // A running countdown is replaced, so repeated calls do not leave several of them behind.
  countDown_.Stop();
  if (mustWait) countDown_ = StartRoutine(CountDown());
}

// Reads the clock again at each step, so late wake-ups do not add up.
Routine StaffView_SkinManualPanel::CountDown() {
  while (CooldownLeft() > 0) {
    videoCDObj->NeedInChildren<engine::Text>()->SetText(
        Concat("00:", Tools::ConvertTime(ToInt(CooldownLeft()))));
    co_await Seconds(1);
  }
  // No time is left here, so this call clears the cooldown and starts no new countdown.
  UpdateClaimButton();
}

std::function<void()> StaffView_SkinManualPanel::SoldGoods() {
  if (!SkinManualSystem::IsAbleToGetReward()) return {};
  // Function_GetReward needs this stage too, and by then GetCollectQuest has moved on.
  claimed_ = SkinManualSystem::GetCollectQuest();
  return [stage = claimed_, isAdvert = buttonConditionType == 广告, price = number_CurrentPrice_AdsCoupons] {
    if (SkinManualSystem::GetCollectQuest() != stage) return;  // already claimed since the tap
    GiveGoods(stage->collectReward, stage->rewardCount);
    SkinManualSystem::StageIncrease();
    GAWrap::AddResource(GAItemType::skin, isAdvert ? GAItemId::ad : GAItemId::coupon, GACurrency::gold,
                        stage->rewardCount);
    // Only an advert starts the cooldown. A claim with a coupon can be followed by the next one at
    // once.
    if (isAdvert) {
      SkinManualSystem::IsInCD = true;
      SkinManualSystem::CDStartTime = Time::Real();
    } else {
      GAWrap::SubtractResource(GAItemType::skin, GAItemId::reward, GACurrency::coupon, price);
    }
  };
}

void StaffView_SkinManualPanel::Function_GetReward() {
  // Runs before the refresh, which hides rewardRoot if this was the last stage.
  ShowItemsFly(*claimed_);
  UpdateRewardUI();
}

void StaffView_SkinManualPanel::Function_PaidSince() {
  // A closed album needs nothing, because OnEnable refreshes it when it opens.
  if (Object()->IsActive()) UpdateRewardUI();
}

void StaffView_SkinManualPanel::ShowItemsFly(const 皮肤图鉴表_Entity& stage) {
  const int id = stage.collectReward;
  // Both limits belong to the range, so 101 and 199 fly as well. Other rewards are given without
  // this effect.
  if (id >= kFirstItemReward && id <= kLastItemReward)
    PopEffectStatic::AddFlyToEffect(rewardRoot, itemFlyPos, GetRewardIcon(id), stage.rewardCount,
                                    kItemFlySeconds);
}
