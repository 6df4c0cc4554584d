/*
 * Runs one card of the shop: shows the offer in its slot and takes payment in coins, coupons or
 * adverts. RefreshSlotModel loads the offer and turns on the matching price; a tap goes through
 * CanGetReward to one of the Pay methods. Coins and coupons end in Grant, which calls Give for the
 * goods and ShowGranted for the display. An advert splits these two into separate callbacks,
 * because the card may be gone by then. Payment works on copies of the offer, since a refresh of
 * the shop loads the card's model anew.
 */
#include "staff/shop/staff_slot_game_shop.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/animation/animator.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/storage/saves.h"
#include "framework/tessel/format.h"
#include "framework/tessel/res.h"
#include "framework/vela/tools.h"
#include "sdk/adverts/iaa.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/shop/staff_view_game_shop.h"
#include "state/ad_manager.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/save/staff_task_data.h"
#include "state/tables/new_config.h"
#include "views/goods.h"
#include "views/payment.h"
#include "views/view_tool_tip_ui.h"

namespace {

using enum ItemTypeEnum;

constexpr char kIconFolder[] = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/ShopUI/ItemShop/";
constexpr int kRecycleSkill = 102, kBoostSkill = 103;

// Other types show no item on the card, and a tap on them hands out nothing.
bool IsForSale(ItemTypeEnum type) {
  return type == 基础货币 || type == 资源 || type == 消耗品 || type == 礼包;
}
uint64_t CouponPrice() { return NewConfig::data_rvNameConfig().AdCoupon_Price; }

void Write(const SceneObject* part, std::string_view text) {
  part->NeedInChildren<engine::Text>(true)->SetText(text);
}

GACurrency CurrencyOfSkill(int itemId) {
  if (itemId == kRecycleSkill) return GACurrency::itemBack;
  return itemId == kBoostSkill ? GACurrency::itemPower : GACurrency::itemAdd;
}

int AmountOf(const Shop_ExcelModel& offer) { return std::max(ToInt(offer.item_number), 0); }

// Hands out an offer that has been paid for. Doesn't use the card, which may be gone or show another offer by
// now.
void Give(const Shop_ExcelModel& offer, int slot, GAItemId payment, Vec3 from) {
  // If new offers came in during an advert, the slot holds a different one, which must not be
  // marked as bought. The goods are given either way.
  if (StaffTaskData::ReadSlotStorageModel(slot) == offer) StaffTaskData::FreshSlotBuyState(slot, true);
  GiveGoods(offer.item_id, AmountOf(offer), {.from = from});
  const bool isGold = offer.item_TypeEnum == 基础货币;
  if (isGold || offer.item_TypeEnum == 消耗品)
    GAWrap::AddResource(GAItemType::store, payment,
                        isGold ? GACurrency::money : CurrencyOfSkill(offer.item_id), AmountOf(offer));
}

// If the shop has closed and can no longer open the packs, they appear in the house.
void LayOutPacks(const Shop_ExcelModel& offer) {
  if (offer.item_TypeEnum == 礼包 && StaffGiftManager::Instance())
    StaffGiftManager::Instance()->CreateNewGift(offer.item_id, AmountOf(offer), 0);
}

// Some offers cost several adverts. The number watched so far survives quitting.
std::string WatchedKey(std::string_view label) { return Concat("ShopGold_", label); }

// Counts one more advert and returns the number watched. With 2 needed, the first call stores and
// returns 1; the second returns 2 but stores 0, and PayAdvert reads that 0 as fully paid. The
// clamp limits a count left by another offer under the same label: 5 stored with 2 needed counts
// as 2, so this advert completes the offer.
int AddWatched(const std::string& label, int needed) {
  engine::SaveDocument& preferences = engine::Saves::Preferences();
  const int watched = std::clamp(preferences.Get(WatchedKey(label), 0), 0, needed) + 1;
  preferences.Set(WatchedKey(label), watched < needed ? watched : 0);
  if (watched >= needed) IAA::ClearRewardedVideoCount(label);
  return watched;
}

}  // namespace

void StaffSlot_GameShop::Init(int index) {
  _index = index;
  shop_ = NeedInParents<StaffView_GameShop>();
  Tools::AddButtonEvent(Part("buyMask"), [this] { OnBuyTap(); }, Tools::Transition::None);
}

void StaffSlot_GameShop::OnDisable() { AdManager::AdLoadHandler->Remove(this); }

// The card

void StaffSlot_GameShop::RefreshSlotModel(bool isStorageData) {
  // ShowAdvertPrice adds the handler again if it is needed. Left in place, it could turn on
  // video_loading over another kind of price.
  AdManager::AdLoadHandler->Remove(this);
  _shopSlotModel.InitSlot(isStorageData, _index);
  ShowGoods();
  for (const char* face : {"ButtonFree", "RedDot", "ButtonBuy", "ButtonBuy2", "video_loading", "antiMask",
                           "ButtonDiamond", "ButtonDiamond2"}) {
    Part(face)->SetActive(false);
  }

  // For the story's card, slot 1 counts as unsold and free, whatever the saved offer says.
  const bool isSold = Offer().storage_IsBought && !isStoryView;
  const bool isFree = isStoryView || (Offer().rv_get < 1 && Offer().cost == 0);
  Part("itemChoose")->SetActive(isSold);
  Part("item")->SetActive(!isSold && IsForSale(Offer().item_TypeEnum));
  Part("buyMask")->SetActive(!isSold);
  Part("Sale")->SetActive(!isSold && !isFree && Offer().sale >= 1);
  Write(Part("Sale"), FormatText("+{0}%", Offer().sale));
  if (isSold) return;
  if (isFree) {
    Part("ButtonFree")->SetActive(true);
    Part("RedDot")->SetActive(true);
  } else if (Offer().rv_get < 1) {
    ShowCoinPrice();
  } else {
    ShowAdvertPrice();
  }
}

void StaffSlot_GameShop::ShowGoods() {
  const Shop_ExcelModel& offer = Offer();
  Part("Itemicon")
      ->Need<engine::Image>()
      ->SetSprite(Res::getRes<engine::Sprite>(Concat(kIconFolder, offer.name, ".png")));
  Write(Part("amount"), offer.item_TypeEnum == 基础货币 ? Format::numToKMB(ToInt(offer.item_number))
                                                        : Concat(offer.item_number));
}

void StaffSlot_GameShop::ShowCoinPrice() {
  SceneObject* price =
      Part(Msg_StaffToGreenhold::CoinsIsEnough(Offer().cost) ? "ButtonDiamond" : "ButtonDiamond2");
  price->SetActive(true);
  Write(price, Concat(Offer().cost));
}

void StaffSlot_GameShop::ShowAdvertPrice() {
  if (*GameData::isAdCouponOn) {
    Part("ButtonBuy2")->SetActive(true);
    return Write(Part("ButtonBuy2"), Concat(CouponPrice()));
  }
  Part("ButtonBuy")->SetActive(true);
  Write(Part("ButtonBuy"), Offer().rv_get > 1 ? FormatText("0 / {0}", Offer().rv_get) : "免费");
  // Shows the present state first; the handler then passes on later ones.
  ShowAdvertReady(AdManager::IsRewardReady);
  AdManager::AdLoadHandler->Add(this, [this](bool ready) { ShowAdvertReady(ready); });
}

void StaffSlot_GameShop::ShowAdvertReady(bool ready) {
  Part("video_loading")->SetActive(!ready);
  Part("antiMask")->SetActive(!ready);
}

// Paying

void StaffSlot_GameShop::OnBuyTap() {
  // Read first, because CanGetReward clears isStoryView.
  const bool endsGuide = isStoryView;
  if (IsForSale(Offer().item_TypeEnum)) {
    FeedBackManager::Instance()->ClickBtn();
    CanGetReward();
  }
  if (endsGuide) shop_->EndStoryGuide();
}

// The cases must come in the same order as in RefreshSlotModel, or the card would take another
// price than it shows. An offer that costs nothing goes through PayCoins with a price of 0.
void StaffSlot_GameShop::CanGetReward() {
  if (isStoryView) {
    isStoryView = false;
    StaffView_GameShop::SetFresh(false);
    Grant(GAItemId::reward);
    Log("剧情免费回调");
  } else if (Offer().rv_get < 1) {
    PayCoins();
  } else if (*GameData::isAdCouponOn) {
    PayCoupons();
  } else {
    PayAdvert();
  }
}

void StaffSlot_GameShop::PayCoins() {
  Log("其他回调");
  const int price = Offer().cost;
  if (!Msg_StaffToGreenhold::CoinsConsume(price)) {
    StaffView_MainUI::Instance()->ShowGameShop();
    return View_ToolTipUI::Open("Not enough gold");
  }
  // A free offer clears the red dot and reports no coins as spent.
  if (price == 0) {
    StaffView_GameShop::SetFresh(false);
  } else {
    GAWrap::SubtractResource(GAItemType::store, GAItemId::buy, GACurrency::gold, price);
  }
  Grant(price == 0 ? GAItemId::reward : GAItemId::buy);
}

void StaffSlot_GameShop::PayCoupons() {
  Log("广告券回调");
  // Without enough coupons, the card now asks for an advert.
  if (!GameData::AdCouponConsume(CouponPrice())) return RefreshSlotModel(true);
  GAWrap::SubtractResource(GAItemType::store, GAItemId::buy, GACurrency::coupon, 1);
  Grant(GAItemId::coupon);
}

// The shop may close or pick new offers while the advert plays. The advert pays for the offer that was
// tapped.
void StaffSlot_GameShop::PayAdvert() {
  Log("广告回调");
  const Shop_ExcelModel offer = Offer();
  const std::string label = offer.rv_get == 1 ? "商城金币1" : "商城金币2";
  // Hands out the goods from copies alone, without touching the card, so it still works after the
  // card is destroyed.
  const auto count = [offer, label, slot = _index, from = Object()->Position()] {
    const int watched = AddWatched(label, offer.rv_get);
    if (watched >= offer.rv_get) Give(offer, slot, GAItemId::ad, from);
  };
  // Relies on the count having been stored. With two adverts needed, the first leaves 1 and the
  // button says "1 / 2"; the second leaves 0, so the goods are shown, or a pack is laid out in the
  // house if the card is closed.
  const auto show = [self = Ref(this), offer, label](const Payment& payment) {
    if (payment.outcome != Payment::Outcome::Paid) return;
    const int watched = engine::Saves::Preferences().Get(WatchedKey(label), 0);
    const bool isOpen = self && self->Object()->IsActive();
    if (watched == 0 && isOpen) {
      self->ShowGranted(offer);
    } else if (watched == 0) {
      LayOutPacks(offer);
    } else if (isOpen && offer == self->Offer()) {
      Write(self->Part("ButtonBuy"), FormatText("{0} / {1}", watched, offer.rv_get));
    }
  };
  Payment::ByAdvert(label, count, show);
}

void StaffSlot_GameShop::Grant(GAItemId payment) {
  // A copy, because Offer() refers to the model that the refresh in ShowGranted loads again.
  const Shop_ExcelModel offer = Offer();
  Give(offer, _index, payment, Object()->Position());
  ShowGranted(offer);
}

void StaffSlot_GameShop::ShowGranted(const Shop_ExcelModel& offer) {
  // If the slot got another offer during the advert, that one must not be marked as bought, so the
  // window is just redrawn.
  if (offer == Offer()) {
    FreshViewAfterBuy();
  } else {
    shop_->RefreshWindow();
  }
  if (offer.item_TypeEnum == 消耗品) {
    shop_->ShowAttributeChange(NewConfig::data_Items().Items.At(offer.item_id).ui_name, offer.item_number);
  } else if (offer.item_TypeEnum == 礼包) {
    // Give has already put the packs in the inventory, from which this call opens them.
    StaffGiftManager::Instance()->ShowGiftUIAfterGet(offer.item_id, AmountOf(offer),
                                                     /*isFromGiftTrigger=*/false);
    StaffView_MainUI::Instance()->HideGameShop();
  }
}

void StaffSlot_GameShop::FreshViewAfterBuy() {
  // The saved state has to change first, because RefreshWindow loads the cards from it.
  StaffTaskData::FreshSlotBuyState(_index, true);
  shop_->RefreshWindow();
  Part("button")->Need<engine::Animator>()->Play("Button_click");
}
