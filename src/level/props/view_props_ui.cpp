/*
 * Presents a prop in a window and carries out the player's answer. Init fills in the description
 * and chooses between the free button and the advert. Both lead to GetPropEffect, which closes the
 * window and has PropBuffManager apply the prop, while Decline closes it without the prop. The
 * handlers work on the kind that Init stored, so Init must come before any tap.
 */
#include "level/props/view_props_ui.h"

#include "engine/assets/describe.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/format.h"
#include "framework/vela/tools.h"
#include "level/game_manager.h"
#include "level/props/prop_buff_manager.h"
#include "level/props/tool_cart_prop.h"
#include "level/temp_game_data.h"
#include "state/ad_manager.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/tables/new_config.h"
#include "views/payment.h"

using enum EItemsType;
using namespace PropKinds;

namespace {
constexpr float kAutoTestSeconds = 1;
}

void View_PropsUI::Describe(Type<View_PropsUI>& type) {
  type.Fields<&View_PropsUI::hideView2, &View_PropsUI::oneBtn, &View_PropsUI::free1, &View_PropsUI::Ad1,
              &View_PropsUI::Ad1Load_Obj, &View_PropsUI::propImage, &View_PropsUI::propName_Text,
              &View_PropsUI::propEffect_Text, &View_PropsUI::money_Text, &View_PropsUI::diamond_Text,
              &View_PropsUI::showTime_Obj, &View_PropsUI::showTime_Text>();
}
DESCRIBED(View_PropsUI);

void View_PropsUI::OnWake() {
  Tools::AddButtonEvent(free1, [this] {
    FeedBackManager::Instance()->ClickBtn();
    GetPropEffect();
  });
  Tools::AddButtonEvent(Ad1, [this] {
    FeedBackManager::Instance()->ClickBtn();
    WatchAdvert();
  });
  Tools::AddButtonEvent(hideView2, [this] { Decline(); });
}

void View_PropsUI::OnDisable() { AdManager::AdLoadHandler->Remove(this); }

void View_PropsUI::Init(EItemsType kind) {
  _itemsType = kind;
  if (kind == 工具车) PropBuffManager::Instance()->cart->showCartUI = true;
  DescribeProp();
  ShowButtons();
  // An automatic test takes the prop after a second, with neither a tap nor an advert.
  if (GameConfig::instance->buildType == EBuildType::AutoTest)
    Delay(this, kAutoTestSeconds, [this] { GetPropEffect(); });
}

void View_PropsUI::DescribeProp() {
  const 随机道具表_Entity& row = RowOf(_itemsType);
  // A time of 30 shows "30s" and a time of 0 hides the field. A negative time leaves the field as
  // it was.
  if (row.time >= 0) showTime_Obj->SetActive(row.time > 0);
  if (row.time > 0) showTime_Text->SetText(Concat(row.time, "s"));
  ShowIcon(*propImage, _itemsType);
  // The super tool's item_name is a list with a name for each form. Without a form for the running
  // step, the first name is used.
  if (_itemsType == 超级工具) {
    const SuperTool* form = CurrentSuperTool();
    propName_Text->SetText(EntryOf(row.item_name, form ? form->title : 0));
  } else if (!row.item_name.empty()) {
    propName_Text->SetText(row.item_name);
  }

  // The two bags show the amount they hold in place of the effect text.
  const bool isGold = _itemsType == 金钱袋子, isDiamonds = _itemsType == 钻石袋子;
  money_Text->Object()->SetActive(isGold);
  diamond_Text->Object()->SetActive(isDiamonds);
  propEffect_Text->Object()->SetActive(!isGold && !isDiamonds);
  if (isGold) money_Text->SetText(Format::numToKMB(GoldInBag()));
  if (isDiamonds) diamond_Text->SetText(Format::numToKMB(ToInt(NumberOf(钻石袋子))));
  propEffect_Text->SetText(row.des1);
}

void View_PropsUI::ShowButtons() {
  // A row whose `diamond` isn't 0 switches oneBtn off, and its prop doesn't count as free even if
  // it is owed.
  const bool canBeTaken = RowOf(_itemsType).diamond == 0;
  const bool isFree = canBeTaken && (UnlocksToday(_itemsType) || IsOwed(_itemsType));
  oneBtn->SetActive(canBeTaken);
  free1->SetActive(isFree);
  Ad1->SetActive(!isFree);
  // A free prop passes true whatever the state of the adverts, because it doesn't need one.
  AdLoadCbk(isFree || AdManager::IsRewardReady);
  hideView2->SetActive(false);
  if (isFree) return;
  AdManager::AdLoadHandler->Add(this, [this](bool hasAd) { AdLoadCbk(hasAd); });
  // Only an advert offer gets the button for declining, and only after nothanks_time. A free offer
  // returns above and keeps it hidden.
  Delay(this, NewConfig::CommonValue("nothanks_time"), [this] { hideView2->SetActive(true); });
}

void View_PropsUI::WatchAdvert() {
  // The kind is captured separately, so the debt can still be recorded when the window is gone.
  Payment::ByAdvert(GetRVName(_itemsType), [self = Ref(this), kind = _itemsType] {
    if (!self || !GameManager::gameStart()) return Owe(kind);
    self->GetPropEffect();
  });
}

// _itemsType is read again after HidePropsUI, so closing the window must not reset it. Decline
// relies on the same.
void View_PropsUI::GetPropEffect() {
  HidePropsUI();
  PropBuffManager::Instance()->PropsAction(_itemsType, /*fromSide=*/false);
}

void View_PropsUI::HidePropsUI() { PropBuffManager::Instance()->HidePropsUI(_itemsType); }

void View_PropsUI::Decline() {
  FeedBackManager::Instance()->ClickBtn();
  HidePropsUI();
  PropBuffManager::Instance()->HidePropObj(EnumName(_itemsType));
  // Turning down the cart or its battery doesn't set this flag; turning down another prop does.
  if (_itemsType != 工具车 && _itemsType != 电池) WriteTempGameData::TempGameData().CancelPropsUI = true;
}
