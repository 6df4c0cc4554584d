/*
 * Lets the player give several skins of one grade for one of the next, and runs the wardrobe
 * button that leads there. Show picks a grade, RefreshSwitchBtn a part, and UpdateTitile the
 * number needed before it rebuilds the cards. Taps change _selectList, from which
 * RefreshSelectCount works out the button. SoldGoods returns the function that swaps the skins,
 * and Function_GetReward then locks the view through _exchanging until Reveal closes it. Parts are
 * counted from ownedSkins, a snapshot that has to be loaded first.
 */
#include "staff/wardrobe/staff_view_activity_skin_exchange.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "engine/storage/saves.h"
#include "framework/vela/tools.h"
#include "sdk/ga_wrap.h"
#include "staff/activities/staff_activity_manager.h"
#include "staff/shop/staff_ui_gift.h"
#include "staff/views/staff_view_main_ui.h"
#include "staff/wardrobe/staff_ui_skin_card_loop.h"
#include "staff/wardrobe/staff_ui_skin_node.h"
#include "staff/wardrobe/staff_view_change_skin.h"
#include "state/ad_manager.h"
#include "state/feed_back_manager.h"
#include "state/save/equipment_manager.h"
#include "state/save/game_data.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"
#include "state/tables/staff_excel_config.h"
#include "views/goods.h"

namespace {

using Exchange = StaffView_Activity_SkinExchange;
using enum Exchange::EQualityName;
using enum ViewBase_ButtonAdsTest::ButtonConditionType;
using StaffConst::Key_Staff_Activity_Skin_Free_State;

constexpr ESkinPart kParts[] = {ESkinPart::头部, ESkinPart::上衣, ESkinPart::裤子, ESkinPart::鞋子};
// UpdateTitile indexes this by the numeric value of ESkinPart, so the titles must stay in the
// order of that enum.
constexpr const char* kPartTitles[] = {"头部", "上衣", "裤子", "鞋"};
constexpr float kRevealSeconds = 1;

Ref<StaffActivity_SkinExchange> Activity() { return StaffActivityManager::Instance()->activitySkinExchange; }

// The skins to give are one grade lower than the reward: green (2) takes quality 1, blue (3) takes
// quality 2.
int PaidQuality(Exchange::EQualityName grade) { return static_cast<int>(grade) - 1; }

int NeedCount(Exchange::EQualityName grade) {
  const Meta配置& settings = *StaffExcelConfig::metaConfig();
  return grade == green ? settings.exchangeNeedCountGreen : settings.exchangeNeedCountBlue;
}

void ShowTab(Ref<SceneObject> tab, bool selected) {
  tab->NeedChild(0)->SetActive(selected);
  tab->NeedChild(1)->SetActive(!selected);
}

}  // namespace

void StaffView_Activity_SkinExchange::Describe(Type<StaffView_Activity_SkinExchange>& type) {
  type.Extends<ViewBase_ButtonAdsTest>();
  type.Fields<&Exchange::skinCards, &Exchange::list, &Exchange::side_button_swap1,
              &Exchange::side_button_swap2, &Exchange::txt_skinExchangeTime, &Exchange::txt_skinExchangeTitle,
              &Exchange::txt_lacking, &Exchange::antiMask>();
}
DESCRIBED(StaffView_Activity_SkinExchange);

void StaffView_Activity_SkinExchange::OnWake() {
  ViewBase_ButtonAdsTest::OnWake();
  for (const auto& [tab, grade] : {std::pair(side_button_swap1, green), std::pair(side_button_swap2, blue)}) {
    // Child 1 shows only while its tab is unselected, so a tap on the open tab does not reach this
    // handler and the selection survives.
    Tools::AddButtonEvent(tab->NeedChild(1), [this, grade] {
      FeedBackManager::Instance()->ClickBtn();
      RefreshSwitchBtn(grade);
    });
  }
}

void StaffView_Activity_SkinExchange::OnEnable() {
  string_RVName = NewConfig::data_rvNameConfig().Activity_Exchange_Skin;
  number_CurrentPrice_Coins = StaffExcelConfig::metaConfig()->exchangeCoinPrice;
  isNeedRefreshAd = false;  // a newly loaded advert must not replace another way to pay
  ViewBase_ButtonAdsTest::OnEnable();
  // An advert that loads while the view is open leads to a new choice among all the payments, so
  // free and coin offers keep their precedence.
  AdManager::AdLoadHandler->Add(this, [this](bool) { RefreshSelectCount(); });
}

void StaffView_Activity_SkinExchange::Show() {
  _isEnd = _exchanging = false;
  // Subscribes only if the view was closed, so that a second Show without a Hide does not add the
  // handler twice.
  if (!Object()->IsActiveSelf()) Activity()->refreshEvent += {this, &Exchange::RefreshSkinExchange};
  Object()->SetActive(true);
  // Cover leaves the wardrobe active but invisible. Hide relies on this to tell whether there is a
  // wardrobe to bring back.
  StaffView_MainUI::View_ChangeSkin->Cover();
  antiMask->SetActive(false);
  Activity()->SetRedPoint(false);
  txt_skinExchangeTime->SetText(Activity()->showTime());

  ownedSkins = ItemDataSystem::OwnedItems();
  // Opens on blue if there are enough skins for it, or if it is no further from its number than
  // green. The first test matters when both have enough: with distances of 0 for blue and -3 for
  // green, the second test alone would choose green.
  const int toBlue = DistanceTo(blue);
  RefreshSwitchBtn(toBlue <= 0 || toBlue <= DistanceTo(green) ? blue : green);
}

void StaffView_Activity_SkinExchange::Hide() {
  Activity()->refreshEvent -= {this, &Exchange::RefreshSkinExchange};
  Object()->SetActive(false);
  const Ref<StaffView_ChangeSkin> wardrobe = StaffView_MainUI::View_ChangeSkin;
  // After an exchange the wardrobe stays covered, because Reveal shows the new skin first.
  if (wardrobe->Object()->IsActive() && !_exchanging) wardrobe->Show();
}

void StaffView_Activity_SkinExchange::Function_CloseView() {
  FeedBackManager::Instance()->ClickBtn();
  StaffView_MainUI::Instance()->HideActivitySkinExchangePop();
}

// Once the time is up the text stays at zero, because later events return at once until Show
// clears _isEnd.
void StaffView_Activity_SkinExchange::RefreshSkinExchange(
    Component* sender, const StaffActivity_SkinExchange::EventArgs& countdown) {
  if (_isEnd) return;
  _isEnd = countdown.remainTime <= 0;
  txt_skinExchangeTime->SetText(_isEnd ? "00:00:00" : countdown.showTime);
}

// The offer

std::vector<int> StaffView_Activity_SkinExchange::GetOwnedSkinPart(ESkinPart part, EQualityName grade) const {
  std::vector<int> copies;
  for (int id :
       ItemDataSystem::GetItemsBySubTypeAndQuality(ItemTypeEnum::皮肤, EnumName(part), PaidQuality(grade))) {
    // The lower bound matters because insert takes an unsigned number, in which a negative Count
    // would become huge.
    copies.insert(copies.end(), std::max(ownedSkins.Get(id).Count, 0), id);
  }
  return copies;
}

// On a tie max_element keeps the first, so the order of kParts decides. With no copies at all the
// result is 头部.
ESkinPart StaffView_Activity_SkinExchange::RichestPart(EQualityName grade) const {
  return *std::ranges::max_element(kParts, {},
                                   [&](ESkinPart part) { return GetOwnedSkinPart(part, grade).size(); });
}

// With 5 needed and 3 copies of the richest part this gives 2, and with 8 copies -3. Copies that a
// role is wearing count too.
int StaffView_Activity_SkinExchange::DistanceTo(EQualityName grade) const {
  return NeedCount(grade) - std::ssize(GetOwnedSkinPart(RichestPart(grade), grade));
}

// The grade and both payment flags are set before UpdateTitile, because the number needed and the
// button are worked out from them there.
void StaffView_Activity_SkinExchange::RefreshSwitchBtn(EQualityName grade) {
  _curSkinQuality = grade;
  ShowTab(side_button_swap1, grade == green);
  ShowTab(side_button_swap2, grade == blue);
  bool_CoinsConsume = grade == blue;
  // Only green has a free turn. A save without the key still has it, and the function from
  // SoldGoods ends it.
  bool_FreeGet = grade == green && StaffSaveData::File().Get<bool>(Key_Staff_Activity_Skin_Free_State, true);

  const int row = grade == green ? Activity()->SSkinExchangeId : Activity()->SSkinExchangeId2;
  const ESkinPart part = RichestPart(grade);
  const int reward = skinCards->Init(row, part);
  UpdateTitile(reward, part);
}

// Reward, part and number change together, and the list is then rebuilt with nothing selected, so
// cards chosen for one part cannot pay for the reward of another.
void StaffView_Activity_SkinExchange::UpdateTitile(int rewardSkinId, ESkinPart part) {
  _rewardSkinId = rewardSkinId;
  _curSkinPart = part;
  needCount = NeedCount(_curSkinQuality);
  txt_skinExchangeTitle->SetText(
      FormatText("选择 {0} 个 {1}", needCount, kPartTitles[static_cast<int>(part)]));
  RefreshListArea();
}

// The skins to give

void StaffView_Activity_SkinExchange::RefreshListArea() {
  // The selection holds positions in the old list, which could mean other skins after the rebuild.
  _selectList.clear();
  RefreshSelectCount();
  ownedSkins = ItemDataSystem::OwnedItems();
  const std::vector<int> usedSkins =
      EquipmentManager::Instance()->GetAllRoleUsedEquip(_curSkinPart, PaidQuality(_curSkinQuality));
  // One copy is taken out for each worn skin, and the worn ones go to the end, where they are
  // marked as equipped. With copies 5, 5, 7 and one 5 worn, the list becomes 5, 7, 5 and `spare`
  // is 2, so only index 2 is marked.
  std::vector<int> copies = GetOwnedSkinPart(_curSkinPart, _curSkinQuality);
  for (int worn : usedSkins) {
    if (const auto copy = std::ranges::find(copies, worn); copy != copies.end()) copies.erase(copy);
  }
  std::ranges::sort(copies);
  const int spare = std::ssize(copies);
  copies.insert(copies.end(), usedSkins.begin(), usedSkins.end());

  list->ShowCards(std::ssize(copies), [this, copies, spare](StaffUI_SkinNode& card) {
    const int index = card.sort;
    card.Init(copies[index], /*showName=*/false, /*playShowEffect=*/false, /*isEquipped=*/index >= spare)
        ->SetClickCallback([this, index] { ClickSelectCount(index); });
  });
}

void StaffView_Activity_SkinExchange::ClickSelectCount(int index) {
  if (_exchanging) return;
  // If nothing was erased, the card was not chosen yet and this tap selects it. A full selection
  // refuses it before anything has changed: with 3 needed and 3 chosen, one must be put back
  // first.
  const bool selects = std::erase(_selectList, index) == 0;
  if (selects && std::ssize(_selectList) >= needCount) return;
  if (selects) _selectList.push_back(index);
  list->skinNodes[index]->RefreshSelect2(selects, false);
  FeedBackManager::Instance()->ClickBtn();
  RefreshSelectCount();
}

// Works from the present fields alone, so it can run again at any moment, as it does after a tap
// or an advert load.
void StaffView_Activity_SkinExchange::RefreshSelectCount() {
  const int lacking = needCount - std::ssize(_selectList);
  txt_lacking->SetText(lacking > 0 ? FormatText("还差 {0} 件", lacking) : "");
  bool_ButtonAnimation = !bool_CoinsConsume || Msg_StaffToGreenhold::CoinsIsEnough(number_CurrentPrice_Coins);
  // Counts only if neither the free turn nor coins apply. A coupon goes before an advert.
  const ButtonConditionType unpaid = GameData::AdCouponEnough(number_CurrentPrice_AdsCoupons) ? 广告券 : 广告;
  ShowOffer(bool_FreeGet ? 免费 : bool_CoinsConsume ? 代币 : unpaid, lacking == 0 && !_exchanging);
}

// The exchange. Everything is saved in the frame of the payment; after that, only an animation plays.

void StaffView_Activity_SkinExchange::Function_Extra() {
  GAWrap::SubtractResource(GAItemType::skin, GAItemId::swap, GACurrency::gold, number_CurrentPrice_Coins);
}

// An empty result means that there is nothing to sell. Otherwise the function holds its own copies
// of the skins, payment and price, so later changes to the fields do not affect it.
std::function<void()> StaffView_Activity_SkinExchange::SoldGoods() {
  if (_exchanging || std::ssize(_selectList) != needCount) return {};
  boughtSkin_ = _rewardSkinId;
  // Asked before GiveGoods adds the skin, because afterwards the player has it in either case.
  isBoughtNew_ = !ItemDataSystem::HasItem(boughtSkin_);
  std::vector<int> given;
  for (int index : _selectList) given.push_back(list->skinNodes[index]->skinId);

  return [given, target = boughtSkin_, grade = _curSkinQuality, how = buttonConditionType,
          price = number_CurrentPrice_AdsCoupons] {
    GiveGoods(target, 1);
    const std::vector<int> worn = EquipmentManager::Instance()->GetAllRoleUsedEquip();
    for (int skin : given) {  // keeps a skin that the player has put on since choosing it
      // A copy must remain for each role that wears the skin. With 3 copies, 2 of them worn, and
      // the skin chosen twice, the first pass leaves 2 and the second removes nothing.
      if (ItemDataSystem::GetStackCount(skin) > std::ranges::count(worn, skin))
        ItemDataSystem::RemoveStackableItem(skin, 1, false);
    }
    if (how == 免费) StaffSaveData::File().Set(Key_Staff_Activity_Skin_Free_State, false);
    GAWrap::AddResource(GAItemType::skin, GAItemId::swap, static_cast<GACurrency>(grade), 1);
    GAWrap::SubtractResource(GAItemType::skin, GAItemId::swap, static_cast<GACurrency>(PaidQuality(grade)),
                             std::ssize(given));
    if (how == 广告券) GAWrap::SubtractResource(GAItemType::skin, GAItemId::swap, GACurrency::coupon, price);
  };
}

// While _exchanging is set, taps, another sale and the refresh in Function_PaidSince are refused.
// Only the next Show clears it.
void StaffView_Activity_SkinExchange::Function_GetReward() {
  FeedBackManager::Instance()->ClickBtn();
  _exchanging = true;
  bool_FreeGet = false;
  antiMask->SetActive(true);
  // The fields are read when the delay ends. They still describe this sale, because SoldGoods
  // returns before writing them during an exchange.
  Delay(this, kRevealSeconds, [this] { Reveal(boughtSkin_, isBoughtNew_); });
}

void StaffView_Activity_SkinExchange::Function_PaidSince() {
  if (Object()->IsActive() && !_exchanging) RefreshSwitchBtn(_curSkinQuality);
}

// The view closes while _exchanging is still set, so that Hide does not call the wardrobe's Show.
void StaffView_Activity_SkinExchange::Reveal(int skinId, bool isNew) {
  StaffView_MainUI::Instance()->HideActivitySkinExchangePop();
  StaffView_MainUI::UINode_Gift->Show(skinId, isNew);
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().皮肤兑换_获得皮肤);
}

// The entrance

void StaffUI_SkinExchangeBtn::Describe(Type<StaffUI_SkinExchangeBtn>& type) {
  type.Fields<&StaffUI_SkinExchangeBtn::obj_skinExchange, &StaffUI_SkinExchangeBtn::txt_skinExchangeTime>();
}
DESCRIBED(StaffUI_SkinExchangeBtn);

void StaffUI_SkinExchangeBtn::OnWake() {
  Tools::AddButtonEvent(obj_skinExchange, [] {
    FeedBackManager::Instance()->ClickBtn();
    StaffView_MainUI::Instance()->ShowActivitySkinExchangePop();
  });
}

void StaffUI_SkinExchangeBtn::OnEnable() {
  // Kept so that OnDisable removes the handlers from the same object that they were added to.
  activity_ = Activity();
  activity_->refreshEvent += {this, &StaffUI_SkinExchangeBtn::ShowTime};
  activity_->resetEvent += {this, &StaffUI_SkinExchangeBtn::ShowDot};
  // The events report later changes only, so the present time and dot are filled in here.
  txt_skinExchangeTime->SetText(activity_->showTime());
  ShowDot(activity_, activity_->redPoint());
  obj_skinExchange->SetActive(activity_->isOpen());
}

void StaffUI_SkinExchangeBtn::OnDisable() {
  // Null if OnEnable has not run yet, and then there are no handlers to remove.
  if (!activity_) return;
  activity_->refreshEvent -= {this, &StaffUI_SkinExchangeBtn::ShowTime};
  activity_->resetEvent -= {this, &StaffUI_SkinExchangeBtn::ShowDot};
}

void StaffUI_SkinExchangeBtn::ShowTime(Component* sender,
                                       const StaffActivity_SkinExchange::EventArgs& countdown) {
  txt_skinExchangeTime->SetText(countdown.showTime);
}

void StaffUI_SkinExchangeBtn::ShowDot(Component* sender, bool shown) {
  obj_skinExchange->NeedChild("dot")->SetActive(shown);
}
