/*
 * Offers a prop on a side button and hands it over when the player taps. Init_SingleItem settles
 * whether the prop is free and opens the offer. A tap goes through Answer, which gives a free prop
 * at once and otherwise waits for an advert; OnClickButton then closes the offer and applies the
 * prop.
 */
#include "level/props/side_button_item.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/image.h"
#include "framework/vela/tools.h"
#include "level/game_manager.h"
#include "level/props/prop_buff_manager.h"
#include "state/ad_manager.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "views/payment.h"

void SideButtonItem::Describe(Type<SideButtonItem>& type) {
  type.Fields<&SideButtonItem::icon_Image, &SideButtonItem::button_Fill, &SideButtonItem::button_Bg,
              &SideButtonItem::ad_Obj, &SideButtonItem::AdLoad_Obj, &SideButtonItem::TouchAction,
              &SideButtonItem::m_Animator>();
}
DESCRIBED(SideButtonItem);

void SideButtonItem::OnWake() {
  Tools::AddButtonEvent(TouchAction, [this] {
    if (!isOnOffer_) return;
    FeedBackManager::Instance()->ClickBtn();
    Answer();
  });
}

void SideButtonItem::OnEnable() {
  AdManager::AdLoadHandler->Add(this, [this](bool loaded) { AdLoadCbk(loaded); });
}

void SideButtonItem::OnDisable() { AdManager::AdLoadHandler->Remove(this); }

void SideButtonItem::Init_MultipleItem(int index, int propId) {
  _itemIndex = index;
  Init_SingleItem(propId, 0);
}

void SideButtonItem::Init_SingleItem(int propId, int index) {
  if (_itemIndex == 0) _itemIndex = index;
  _itemsType = static_cast<EItemsType>(propId);
  PropKinds::ShowIcon(*icon_Image, _itemsType);
  // FreeOnce blocks only the free use on the unlock day. An owed prop stays free even after that
  // use is spent.
  _unlockAndFree = PropKinds::IsOwed(_itemsType) || (PropKinds::UnlocksToday(_itemsType) && !FreeOnce);
  FreshButtonState();
}

void SideButtonItem::FreshButtonState() {
  UIShowOrHide(true);
  button_Fill->SetFill(1);
  ShowFillObj(false);
  ad_Obj->SetActive(!_unlockAndFree);
  // The button listens for advert changes only while it is enabled, so the present state is read
  // here instead of waiting for the next event.
  AdLoadCbk(AdManager::IsRewardReady);
  isOnOffer_ = true;
}

void SideButtonItem::UIShowOrHide(bool flag) {
  Object()->SetActive(flag);
  if (flag) m_Animator->Play("侧边按钮出现");
}

void SideButtonItem::UpdateSideFill(float value) {
  button_Fill->SetFill(value);
  ShowFillObj(true);
}

void SideButtonItem::ShowFillObj(bool flag) {
  button_Fill->Object()->SetActive(flag);
  button_Bg->SetActive(flag);
}

void SideButtonItem::AdLoadCbk(bool flag) { AdLoad_Obj->SetActive(!flag && !_unlockAndFree); }

void SideButtonItem::Answer() {
  if (!_unlockAndFree) {
    // The kind is captured apart from the button, so that the debt can be recorded even if the
    // button no longer exists when the advert ends.
    return Payment::ByAdvert(PropKinds::GetRVName(_itemsType), [self = Ref(this), kind = _itemsType] {
      if (!self || !GameManager::gameStart()) return PropKinds::Owe(kind);
      self->OnClickButton();
    });
  }
  // Up to level 1 the flag stays false, so taking the prop there doesn't use up the free offer.
  if (GameData::CurrLevelNo() > 1) FreeOnce = true;
  OnClickButton();
}

void SideButtonItem::OnClickButton() {
  isOnOffer_ = false;
  // The battery's button plays no leaving clip here; the cart's code hides it through
  // HideCartButton.
  if (_itemsType != EItemsType::电池) m_Animator->Play("侧边按钮消失");
  PropBuffManager::Instance()->PropsAction(_itemsType, /*fromSide=*/true);
}
