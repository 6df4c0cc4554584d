/*
 * Implements the cards from which the player picks a variant of a piece of furniture. The shared
 * base keeps the room, group and index, asks the room for the variant's status and derives from it
 * which buttons and marks show. A tap previews, cancels, selects or buys, and then refreshes the
 * cards through the open furniture choice. Buying is packed into a function that holds its own
 * data: the gold path runs it at once, while the second kind of card hands it out through
 * SoldGoods. That card adds an advert button and its own pictures.
 */
#include "staff/views/staff_ui_furniture_node.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/particles/effect_player.h"
#include "framework/tessel/format.h"
#include "framework/vela/tools.h"
#include "staff/activities/side_activities.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/views/staff_view_furniture_choose.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/save/saved_amount.h"
#include "state/save/staff_task_data.h"
#include "state/tables/new_config.h"
#include "views/goods.h"
#include "views/passing_picture.h"
#include "views/view_tool_tip_ui.h"

namespace {

constexpr int kNotYetShown = -2;  // differs from every real preview index

Ref<StaffView_FurnitureChoose> Choice() { return StaffView_MainUI::View_FurnitureChoose; }

}  // namespace

template <class Card>
void Staff_IFurnitureNode::DescribeCard(Type<Card>& type) {
  // The word `template` is needed because the type of `type` depends on Card; without it, the
  // angle bracket would be read as less-than.
  type.template Fields<&Card::img_icon, &Card::img_bg_normal, &Card::img_bg_preview, &Card::img_bg_using,
                       &Card::btn_money, &Card::btn_no_money, &Card::btn_select, &Card::obj_ok,
                       &Card::txt_money, &Card::txt_no_money, &Card::obj_coins, &Card::tmp_coins,
                       &Card::aniCoins>();
  type.template Calls<&Card::OnClickCancelPreview>();
}

void Staff_IFurnitureNode::WireButtons() {
  Tools::AddButtonEvent(img_bg_normal->Object(), [this] { OnClickPreview(); }, Tools::Transition::None);
  // All three lead to OnClickSelect, which decides by status. Even the button for too little gold
  // is wired, so that a tap can say what is missing.
  for (const Ref<SceneObject> button : {btn_select, btn_money, btn_no_money}) {
    Tools::AddButtonEvent(button, [this] { OnClickSelect(); });
  }
}

Ref<StaffRoom> Staff_IFurnitureNode::Room() const {
  return StaffManager::Instance()->GetRoomByRoomId(_roomId);
}

EFurnitureStatue Staff_IFurnitureNode::Statue() const {
  return Room()->GetFurnitureStatue(_furnitureGroupIndex, _index);
}

// The payment that opened this choice stays in the balance until a variant is bought. So it must not count
// as available.
bool Staff_IFurnitureNode::CanAfford() const {
  const uint64_t gold = Msg_GreenholdToStaff::CurrGold();
  const uint64_t owed = Room()->StaffFurnitureNodes().at(_furnitureGroupIndex)->UnchargedGold();
  // With 500 gold and 200 owed, 300 are available: a cost of 300 passes and 301 doesn't. The min
  // keeps the unsigned subtraction from wrapping: 100 gold with 200 owed gives 0, not a huge
  // number.
  return gold - std::min(gold, owed) >= _cost;
}

// The card's contents

void Staff_IFurnitureNode::Init(int roomId, int furnitureGroupIndex, int index) {
  // The three ids come first, because RefreshPreviewBg below asks for the status, which is looked
  // up with them.
  _roomId = roomId;
  _furnitureGroupIndex = furnitureGroupIndex;
  _index = index;
  // Makes the refresh below pass its check for an unchanged index, so a new or reused card always
  // draws its background once.
  _curPreviewIndex = kNotYetShown;
  _curAniStr = {};
  RefreshPreviewBg(kNoPreview);
}

void Staff_IFurnitureNode::SetCostMoney(uint64_t cost, const std::string& coins) {
  _cost = cost;
  // Clamped before the cast, as an amount of 3000000000 doesn't fit an int and becomes 2147483647.
  _getCoinCount = static_cast<int>(std::min<uint64_t>(ParseAmount(coins), INT32_MAX));
  for (engine::Text* label : {txt_money, txt_no_money}) {
    if (label) label->SetText(Format::numToKMB(cost));
  }
  tmp_coins->SetText("+" + coins);
  // Comes last, because the buttons depend on both the cost and the coin count set above.
  RefreshBtn();
}

void Staff_IFurnitureNode::SetIcon(const std::string& path) {
  img_icon->Object()->GetOrAdd<PassingPicture>()->Show(path);
}

void Staff_IFurnitureNode::RefreshPreviewBg(int curPreviewIndex) {
  if (curPreviewIndex == _curPreviewIndex) return;
  _curPreviewIndex = curPreviewIndex;
  const bool isUsing = Statue() == EFurnitureStatue::Using;
  // The previewed card is lit, or the one in use if nothing is previewed. With variant 2 in use,
  // previewing 0 lights only card 0, and cancelling lights card 2 again.
  const bool highlighted = curPreviewIndex == _index || (curPreviewIndex == kNoPreview && isUsing);
  img_bg_preview->SetActive(highlighted);
  if (!*ABTestSetting::IsHotelMode) img_bg_normal->Object()->SetActive(!highlighted);
}

void Staff_IFurnitureNode::RefreshBtn() {
  const EFurnitureStatue statue = Statue();
  const bool forSale = statue == EFurnitureStatue::Lock;
  const bool forGold = forSale && IsSoldForGold();
  // While the shop has its red dot, the card doesn't look short of gold. It then shows the normal
  // price button, and a tap that can't be paid for ends in the message of BuyWithGold.
  const bool looksShort = forGold && !CanAfford() && !StaffSaveData::isShopFreshRedDot();
  obj_ok->SetActive(statue == EFurnitureStatue::Using);
  img_bg_using->SetActive(statue == EFurnitureStatue::Using);
  // A variant for sale at 0 gold shows the select button instead of a price. Its status is still
  // Lock, so the tap goes through BuyWithGold with a cost of 0.
  btn_select->SetActive(statue == EFurnitureStatue::UnLock || (forGold && _cost == 0));
  if (btn_money) btn_money->SetActive(forGold && _cost != 0 && !looksShort);
  if (btn_no_money) btn_no_money->SetActive(looksShort);
  obj_coins->SetActive(forSale && _getCoinCount > 0);
  if (forSale && aniCoins) AnimateCoins();
}

void Staff_IFurnitureNode::AnimateCoins() {
  const bool previewed = _curPreviewIndex == _index;
  // Returns if the animation already fits. A new card has an empty state, which counts as not
  // looping, so without a preview it sends nothing; "idle" is only sent after a "loop".
  if (previewed == (_curAniStr == "loop")) return;
  _curAniStr = previewed ? "loop" : "idle";
  Tools::PlayTriggerAni(aniCoins, _curAniStr);
}

// Taps. They do nothing once the furniture choice is closing.

void Staff_IFurnitureNode::LogAction(std::string_view action) const {
  Log("Furniture ", action, " roomId:", _roomId, ", Group:", _furnitureGroupIndex, ", index:", _index);
}

void Staff_IFurnitureNode::OnClickPreview() {
  // A second tap on the previewed card does nothing, so the room isn't asked for the same preview
  // again.
  if (!Choice()->IsChoosing() || _curPreviewIndex == _index) return;
  FeedBackManager::Instance()->ClickBtn();
  LogAction("Preview");
  Room()->Preview(_furnitureGroupIndex, _index);
  Choice()->RefreshPreviewBg(_index);
  Choice()->RefreshBtn();
  if (const SceneObject* bounce = CardObject()->FindContaining("按钮缩放回弹")) {
    bounce->Need<engine::EffectPlayer>()->Play();
  }
}

void Staff_IFurnitureNode::OnClickCancelPreview() {
  if (!Choice()->IsChoosing() || _curPreviewIndex == kNoPreview) return;
  FeedBackManager::Instance()->ClickBtn();
  LogAction("Cancel Preview");
  Room()->Cancel(_furnitureGroupIndex);
  Choice()->RefreshPreviewBg(kNoPreview);
}

void Staff_IFurnitureNode::OnClickSelect() {
  const EFurnitureStatue statue = Statue();
  if (!Choice()->IsChoosing() || statue == EFurnitureStatue::Using) return;
  FeedBackManager::Instance()->ClickBtn();
  // Only a locked variant has to be bought. An unlocked one was obtained before, so it is put to
  // use without payment.
  if (statue == EFurnitureStatue::Lock) return BuyWithGold();
  LogAction("Buy");
  Room()->Using(_furnitureGroupIndex, _index);
  ShowChosenAndClose();
}

void Staff_IFurnitureNode::BuyWithGold() {
  // The order matters: CanAfford leaves out the owed gold, and only if it agrees does GoldConsume
  // take anything. A refusal by either one ends in the message.
  if (CanAfford() && Msg_GreenholdToStaff::GoldConsume(_cost)) {
    PurchaseAction()();
    return ShowPurchase();
  }
  Warn("金币不足!");
  View_ToolTipUI::Open("钞票不足");
}

std::function<void()> Staff_IFurnitureNode::PurchaseAction() const {
  // Captures values and not `this`, so the function still works after the card is gone or the
  // player has changed house. The group id is looked up now, while the room is at hand.
  return [roomId = _roomId, group = _furnitureGroupIndex, index = _index, coins = _getCoinCount,
          house = StaffManager::Instance()->houseId,
          groupId = Room()->StaffFurnitureNodes().at(_furnitureGroupIndex)->GroupId()] {
    const Ref<StaffManager> hub = StaffManager::Instance();
    if (!hub || hub->houseId != house) {
      // Away from that house, the purchase is written straight to the save. A variant that is no
      // longer locked ends it here, so the coins aren't given a second time.
      if (StaffSaveData::GetFurnitureStatue(groupId, index) != EFurnitureStatue::Lock) return;
      StaffSaveData::SetFurnitureStatue(groupId, index, EFurnitureStatue::UnLock);
      StaffTaskData::BoughtFurniture(false);
      return GiveGoods(static_cast<int>(ECurrencyType::Coins), coins);
    }
    if (*ABTestSetting::IsHotelMode) MetaHandler::BuyNoAdFurn::Sender::BuyFurn(roomId, group, index);
    const int result = hub->GetRoomByRoomId(roomId)->Buy(group, index);
    // The purchase stands even if the choice is gone or now serves another room or group; only its
    // closing is skipped.
    if (!Choice() || !Choice()->IsChoosing(roomId, group)) return;
    Choice()->expState = result;
    Choice()->Close();  // the choice may have reopened, and would offer this variant again
  };
}

void Staff_IFurnitureNode::ShowPurchase() {
  LogAction("Buy");
  ShowChosenAndClose();
  StaffView_MainUI::Instance()->ShowFireworksParticle();
}

// The chosen card is lit and the buttons are updated before closing, so the player still sees the
// result.
void Staff_IFurnitureNode::ShowChosenAndClose() {
  Choice()->RefreshPreviewBg(_index);
  Choice()->RefreshBtn();
  Choice()->Close();
}

// The two kinds of card

void StaffUI_FurnitureNode::Describe(Type<StaffUI_FurnitureNode>& type) { DescribeCard(type); }
DESCRIBED(StaffUI_FurnitureNode);

void StaffUI_FurnitureNode2::Describe(Type<StaffUI_FurnitureNode2>& type) {
  type.Extends<ViewBase_ButtonAdsTest>();
  DescribeCard(type);
  type.Fields<&StaffUI_FurnitureNode2::img_find_view, &StaffUI_FurnitureNode2::img_ad_frame,
              &StaffUI_FurnitureNode2::_bgSprites, &StaffUI_FurnitureNode2::_iconMagnifiers>();
}
DESCRIBED(StaffUI_FurnitureNode2);

void StaffUI_FurnitureNode2::OnWake() {
  ViewBase_ButtonAdsTest::OnWake();
  string_RVName = NewConfig::data_rvNameConfig().Furniture_Buy;
  WireButtons();
}

void StaffUI_FurnitureNode2::SetCostMoney(uint64_t cost, const std::string& coins) {
  Staff_IFurnitureNode::SetCostMoney(cost, coins);
  const bool isAdvert = !IsSoldForGold();
  const bool offersReward = isAdvert && Statue() == EFurnitureStatue::Lock;
  button_RootTs->SetActive(offersReward);
  button_RootTs->Parent()->SetActive(offersReward);
  if (offersReward) ViewBase_ButtonAdsTest::OnEnable();
  // The bool serves as an index: 0 for gold, 1 for an advert. Both lists need two entries, or at()
  // throws.
  img_bg_normal->SetSprite(_bgSprites.at(isAdvert));
  img_find_view->SetSprite(_iconMagnifiers.at(isAdvert));
  img_ad_frame->SetActive(isAdvert);
}

std::function<void()> StaffUI_FurnitureNode2::SoldGoods() {
  // Once the choice is closing, this gives an empty function, so there is nothing to buy.
  return Choice()->IsChoosing() ? PurchaseAction() : nullptr;
}

// Only shows the result. The purchase itself is in the function that SoldGoods returns.
void StaffUI_FurnitureNode2::Function_GetReward() {
  FeedBackManager::Instance()->ClickBtn();
  button_RootTs->SetActive(false);
  ShowPurchase();
}
