/*
 * Tests a button that hands out a reward for nothing, for coins, for a coupon or for an advert,
 * beside a second button that declines. Offer stands in for a real view and notes which hooks are
 * called and in what order. A test sets flags and balances, calls Open so that the view picks its
 * face, then taps and compares hooks, balances and goods. Goods and hooks are tracked apart
 * because an advert can end after its view was closed.
 */
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/pointer.h"
#include "engine/interface/text.h"
#include "framework/framework_test.h"
#include "framework/tessel/ui.h"
#include "state/ad_manager.h"
#include "state/save/game_data.h"
#include "state/save/staff_save_data.h"
#include "state/scene_common.h"
#include "views/view_base_button_ads.h"
#include "views/view_gold_and_diamond_ui.h"
#include "views/view_tool_tip_ui.h"

namespace {

struct Offer : ViewBase_ButtonAdsTest {
  // An empty function means there is nothing to sell. Otherwise the closure holds its own share of
  // the counter, so it can deliver without touching the view.
  std::function<void()> SoldGoods() override {
    if (isSoldOut) return {};
    return [given = given] { ++*given; };
  }
  void Function_GetReward() override { hooks += "reward "; }
  void Function_GetReward_NoThanks() override { hooks += "declined "; }
  void Function_CloseView() override { hooks += "close "; }
  void Function_Extra() override { hooks += "extra "; }

  std::string hooks;
  bool isSoldOut = false;
  std::shared_ptr<int> given = std::make_shared<int>();
};

class RewardButtonTest : public FrameworkTest {
 protected:
  RewardButtonTest() {
    SceneCommon::Init();
    Cache("Assets/Game/UI/View_GoldAndDiamond.prefab");
    Cache("Assets/Game/UI/View_ToolTipUI.prefab");
    // The view is created inactive, so that its buttons and price are set before it first opens.
    SceneObject* view = Spawn(R"({"canvas": "screen", "active": false, "nodes": [
        {"name": "offer", "nodes": [{"name": "reward", "like": "Assets/Greenhold/base/RewardButton.prefab", "at": [540, 900]}]},
        {"name": "no_thanks", "use": "no_thanks", "at": [540, 1200], "active": false}]})");
    offer = view->Add<Offer>();
    offer->button_RootTs = view->FindChild("offer/reward");
    offer->button_NoThanks = view->FindChild("no_thanks");
    offer->number_CurrentPrice_Coins = 30;
  }

  // Switching off first makes each call a new opening, even if the view is already shown.
  void Open() {
    offer->Object()->SetActive(false);
    offer->Object()->SetActive(true);
    Frames(2);
  }

  // Joins the names of all visible faces, so two at once give a longer string and fail the
  // comparison.
  std::string Faces() const {
    std::string shown;
    for (const SceneObject* face : {offer->Obj_FreeGet, offer->Obj_AdsCouponsConsume, offer->Obj_Ads,
                                    offer->Obj_AdsLoading, offer->Obj_CoinsConsume}) {
      if (face->IsActive()) shown += face->name;
    }
    return shown;
  }

  Ref<Offer> offer;
};

TEST_F(RewardButtonTest, TheFirstRequestDecidesTheFaceAndOnlyAdvertsAndCouponsCanBeDeclined) {
  // Free comes before coins, coins before coupons, and an advert is left when nothing else is
  // asked for. Each row drops the request that won the row before.
  const struct {
    bool free, coins, coupons;
    std::string face;
    bool declinable;
  } cases[] = {{true, true, true, "免费", false},
               {false, true, true, "代币", false},
               {false, false, true, "广告券", true},
               {false, false, false, "广告", true}};
  for (const auto& c : cases) {
    offer->bool_FreeGet = c.free;
    offer->bool_CoinsConsume = c.coins;
    GameData::isAdCouponOn = c.coupons;
    Open();
    EXPECT_EQ(Faces(), c.face);
    EXPECT_FALSE(offer->button_NoThanks->IsActive());
    // The button for declining appears with a delay, so it is checked both before and after.
    RunFor(0.6f);
    EXPECT_EQ(offer->button_NoThanks->IsActive(), c.declinable);
  }
  EXPECT_TRUE(TapOn("no_thanks"));
  EXPECT_EQ(offer->hooks, "declined ") << "it must only answer once, although the view was opened four times";
}

TEST_F(RewardButtonTest, CoinsAndCouponsAreTakenOrRefused) {
  GameData::isAdCouponOn = true;
  Open();
  ASSERT_TRUE(TapOn("reward"));
  // Without a coupon the tap is refused, and the price loses its green to show it.
  EXPECT_EQ(offer->txt_AdsCouponsConsume_Price->Colour().g, 0);
  GameData::AdCouponIncrease(1);
  ASSERT_TRUE(TapOn("reward"));
  EXPECT_EQ(std::exchange(offer->hooks, ""), "reward ");
  EXPECT_EQ(GameData::CurrAdCoupon(), 0);

  // Coupons are still switched on, but coins come first.
  offer->bool_CoinsConsume = true;
  Open();
  ASSERT_TRUE(TapOn("reward"));
  EXPECT_EQ(UI::getView<View_ToolTipUI>()->txt_Tooltip->GetText(), "金币不足！");
  StaffSaveData::CoinsIncrease(31);
  ASSERT_TRUE(TapOn("reward"));
  // Paying with coins also calls the close and extra hooks before the reward, whereas a coupon
  // called only the reward. Of the 31 coins, 30 are taken.
  EXPECT_EQ(offer->hooks, "close extra reward ");
  EXPECT_EQ(StaffSaveData::CurrCoins(), 1);
}

TEST_F(RewardButtonTest, NothingIsTakenWhenSoldOutAndThereIsOnlyOneAnswer) {
  GameData::isAdCouponOn = true;
  GameData::AdCouponIncrease(2);
  Open();
  RunFor(0.6f);
  offer->isSoldOut = true;
  ASSERT_TRUE(TapOn("reward"));
  // The goods are asked for before payment, so a sold-out offer costs no coupon.
  EXPECT_EQ(GameData::CurrAdCoupon(), 2);
  offer->isSoldOut = false;

  // Two fingers tap both buttons in the same frame.
  const auto click = [](SceneObject* button) { engine::SendClick(button, {}); };
  // The clicks are sent without a frame in between, so the first one has to shut out the others at
  // once. Only one of the two coupons goes.
  click(offer->button_RootTs);
  click(offer->button_NoThanks);
  click(offer->button_RootTs);
  EXPECT_EQ(std::exchange(offer->hooks, ""), "reward ");
  EXPECT_EQ(GameData::CurrAdCoupon(), 1);
  Open();
  RunFor(0.6f);
  // The same race with declining first: no reward and no coupon taken.
  click(offer->button_NoThanks);
  click(offer->button_RootTs);
  EXPECT_EQ(offer->hooks, "declined ");
  EXPECT_EQ(GameData::CurrAdCoupon(), 1);
}

TEST_F(RewardButtonTest, AnAdvertThatLoadsLatePaysOnceAlsoForAClosedView) {
  GameData::isAdCouponOn = false;
  AdManager::IsRewardReady = false;
  Open();
  EXPECT_EQ(Faces(), "广告加载");
  EXPECT_EQ(offer->currentAnimator->StateName(), "normal");
  AdManager::AdLoadHandler->Raise(true);
  // The load is reported twice, but the reward must still come once.
  AdManager::AdLoadHandler->Raise(true);
  ASSERT_TRUE(TapOn("reward"));
  RunFor(2.5f);
  EXPECT_EQ(Faces(), "广告");
  EXPECT_EQ(offer->currentAnimator->StateName(), "showFX");
  EXPECT_EQ(offer->hooks, "reward ");
  EXPECT_FALSE(Logged("广告播放失败"));

  EXPECT_EQ(*offer->given, 1);

  Open();
  ASSERT_TRUE(TapOn("reward"));
  // Opened anew while the advert plays. The goods of the earlier opening are still delivered,
  // bringing the count to 2, but its hook must not reach the new opening.
  Open();
  RunFor(2.5f);
  EXPECT_EQ(*offer->given, 2);
  EXPECT_EQ(offer->hooks, "reward ") << "the advert must not affect a view that was opened again";
}

}  // namespace
