/*
 * Plays the opening of gift packs: a tap opens the box, shows one item and waits for the next tap,
 * until the view offers more packs or closes. Both Show methods start with Begin, which resets the
 * state; AwaitTap then sets what the next tap does, and OnTap acts on it. haul_ and _curIndex tell
 * what is still unopened. If the player takes the offer, SoldGoods adds the packs to the inventory
 * and Function_GetReward appends their items to haul_, so the same loop goes on.
 */
#include "staff/shop/staff_ui_gift.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/storage/saves.h"
#include "framework/vela/tools.h"
#include "staff/house/staff_behaviours.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/views/staff_view_main_ui.h"
#include "staff/wardrobe/staff_ui_item_popup.h"
#include "staff/wardrobe/staff_ui_skin_node.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"
#include "views/goods.h"

namespace {

using engine::Animator;
using StaffConst::Key_Staff_FreeExtraGift_Bool;

// In seconds. The first two apply at an animation speed of 1; a higher speed shortens them.
constexpr float kLidSeconds = 0.2f;
constexpr float kItemSeconds = 0.8f;
constexpr float kCloseSeconds = 0.2f;
constexpr float kLoneItemSeconds = 0.8f;

void MuteMusic(bool mute) {
  const Ref<FeedBackManager> feedback = FeedBackManager::Instance();
  if (feedback && *GameData::isMusicOn) feedback->SetMute_BGM(mute);
}

}  // namespace

void StaffUI_Gift::Describe(Type<StaffUI_Gift>& type) {
  using View = StaffUI_Gift;
  type.Extends<ViewBase_ButtonAdsTest>();
  type.Fields<&View::bg, &View::boxes, &View::skinNode, &View::skinItemAnimator, &View::skinRoot,
              &View::skinRootAnim, &View::txt_count_parent, &View::txt_count, &View::txt_property,
              &View::txt_hint, &View::gift_config, &View::ad_gift_object, &View::ad_gift_boxes,
              &View::ad_gift_count, &View::diamond_button1, &View::diamond_button2, &View::diamond_price1,
              &View::diamond_price2, &View::aniSpeedMultiplier>();
  type.Calls<&View::SetDiamondPrice>();
}
DESCRIBED(StaffUI_Gift);

void StaffUI_Gift::OnWake() {
  ViewBase_ButtonAdsTest::OnWake();
  Add<StaffNotCanOperate>();
  Tools::AddButtonEvent(bg, [this] { OnTap(); }, Tools::Transition::None);
}

void StaffUI_Gift::OnEnable() {
  // Read anew when the view opens, then kept. SoldGoods saves false, but Function_GetReward must
  // still see the old value, or ExtraPacks would name other packs than those given.
  bool_FreeGet = StaffSaveData::File().Get(Key_Staff_FreeExtraGift_Bool, true);
  string_RVName = NewConfig::data_rvNameConfig().Extra_Gift;
  ViewBase_ButtonAdsTest::OnEnable();
}

void StaffUI_Gift::OnDisable() {
  ViewBase_ButtonAdsTest::OnDisable();
  hud_ = {};
  MuteMusic(false);
}

// Showing

void StaffUI_Gift::Begin(GiftHaul haul) {
  Hide();  // ends what the view was still showing
  // Has to follow Hide, whose OnDisable would drop the new hold on the HUD.
  hud_ = StaffView_MainUI::Instance()->HideMainUI();
  haul_ = std::move(haul);
  _curIndex = 0;
  isShowAd = hasShowAd = false;
  boxAnimator = nullptr;
  for (SceneObject* model : boxes->Children()) model->SetActive(false);
  for (const Ref<SceneObject> part : {skinRoot, txt_count_parent, ad_gift_object}) part->SetActive(false);
  bg->SetActive(true);
  boxes->SetActive(true);
  Object()->SetActive(true);
  AwaitTap(Tap::DoesNothing);
}

void StaffUI_Gift::Show(int giftId, const std::vector<int>& giftBagListList,
                        const std::vector<bool>& isNewSkin, bool isAbleShowAd) {
  Begin({giftBagListList, isNewSkin});
  if (const SceneObject* model = StaffGiftManager::ShowModel(&*boxes, giftId))
    boxAnimator = model->NeedInChildren<Animator>();
  skinItemAnimator->SetSpeed(aniSpeedMultiplier);

  const std::vector<int>& armed = gift_config->gift_white_list;
  // The position in gift_white_list also picks the extra pack: the third listed id gets the third
  // entry of extra_gift_content. For an id not listed, index equals the size, and no offer is
  // made.
  const size_t index = std::ranges::find(armed, giftId) - armed.begin();
  isShowAd = isAbleShowAd && index < armed.size();
  if (isShowAd) extraGiftId = gift_config->extra_gift_content.at(index);

  IdleBox();
  MuteMusic(true);
}

void StaffUI_Gift::Show(int skinId, bool isNewSkin) {
  Begin({{skinId}, {isNewSkin}});
  ShowItem();
  Delay(this, kLoneItemSeconds, [this] { AwaitTap(Tap::LeadsToWardrobe); });
}

void StaffUI_Gift::AwaitTap(Tap tap) {
  tap_ = tap;
  bg->Need<engine::Button>()->SetInteractable(tap != Tap::DoesNothing);
  txt_hint->Object()->SetActive(tap != Tap::DoesNothing);
  txt_hint->SetText(tap != Tap::Opens ? "点一下，收下礼物"
                    : _curIndex == 0  ? "点一下，打开礼盒"
                                      : "点一下，看看下一件礼物");
}

void StaffUI_Gift::OnTap() {
  const Tap tap = tap_;
  if (tap == Tap::DoesNothing) return;
  // Set before the animation starts, so that a second tap can't start another routine. OpenBox
  // allows taps again at its end.
  AwaitTap(Tap::DoesNothing);
  if (tap != Tap::Opens) FeedBackManager::Instance()->ClickBtn();
  if (tap == Tap::LeadsToWardrobe) {
    Hide();
    return StaffView_MainUI::Instance()->ShowChangeSkin();
  }
  StartRoutine(tap == Tap::Opens ? OpenBox() : Close());
}

// Opening

void StaffUI_Gift::IdleBox() {
  if (boxAnimator) boxAnimator->SetSpeed(1);
  Tools::PlayTriggerAni(boxAnimator, "ui_idle");
  RefreshBadge(false);
  AwaitTap(ItemsLeft() > 0 ? Tap::Opens : Tap::Closes);
}

Routine StaffUI_Gift::OpenBox() {
  RefreshBadge(true);
  skinRoot->SetActive(false);
  if (boxAnimator) boxAnimator->SetSpeed(aniSpeedMultiplier);
  Tools::PlayTriggerAni(boxAnimator, "ui_open");
  // At the default speed of 2, the lid takes 0.1 seconds and the item 0.4.
  co_await Seconds(kLidSeconds / aniSpeedMultiplier);
  ShowItem();
  co_await Seconds(kItemSeconds / aniSpeedMultiplier);

  // Moves on after the item has been shown, because ShowItem reads the one at _curIndex.
  ++_curIndex;
  if (ItemsLeft() > 0) {
    AwaitTap(Tap::Opens);
  } else if (isShowAd && !hasShowAd) {
    // Taps on the background stay off during the offer, and its buttons lead on. The flag keeps
    // the items of the extra packs from ending in a second offer.
    hasShowAd = true;
    offer_ = StartRoutine(MakeOffer());
  } else {
    AwaitTap(Tap::Closes);
  }
}

void StaffUI_Gift::ShowItem() {
  const int id = haul_.items.at(_curIndex);
  // If isNew is shorter than items, the rest count as not new.
  const bool isNew = _curIndex < std::ssize(haul_.isNew) && haul_.isNew[_curIndex];
  skinRoot->SetActive(true);
  skinRootAnim->SetTrigger("show");
  skinNode->Init(id, /*showName=*/true, /*playShowEffect=*/true, /*isEquipped=*/false, isNew);
  skinItemAnimator->SetTrigger("show");
  const 道具皮肤表_Entity* property =
      NewConfig::data_ItemSkins().ItemSkins.Get(NewConfig::data_Items().Items.At(id).property);
  txt_property->SetText(property ? StaffUI_ItemPopup::PropertyText(*property) : "");
}

void StaffUI_Gift::RefreshBadge(bool opening) {
  // The item being opened no longer counts: with 3 items, the idle box shows 3, the first opening
  // shows 2, and the last one hides the badge.
  const int closed = ItemsLeft() - (opening ? 1 : 0);
  if (closed > 0) txt_count->SetText(Concat(closed));
  txt_count_parent->SetActive(closed > 0);
}

Routine StaffUI_Gift::Close() {
  bg->SetActive(false);
  boxes->SetActive(false);
  skinNode->HideTextName();
  skinRootAnim->SetTrigger("off");
  co_await Seconds(kCloseSeconds);
  // The HUD comes back halfway through the 0.4 seconds of closing; Hide at the end would be later.
  hud_.Release();
  StaffView_MainUI::UI_ButtonDownProp->RefreshSkinBtn(true);
  co_await Seconds(kCloseSeconds);
  Hide();
}

// The offer

std::vector<int> StaffUI_Gift::ExtraPacks() const {
  // The free offer is a fixed list; later ones repeat one pack. A count of 3 and pack 12 give 12,
  // 12, 12. Braces instead of the parentheses would make a list of just 3 and 12.
  return bool_FreeGet ? gift_config->free_extra_gift
                      : std::vector(gift_config->extra_gift_count, extraGiftId);
}

void StaffUI_Gift::ShowExtraPacks() {
  const std::vector<int> packs = ExtraPacks();
  ad_gift_count->SetText(FormatText("额外获得 {0} 个礼包", packs.size()));
  while (ad_gift_boxes->ChildCount() < std::ssize(packs)) Copy(ad_gift_boxes->NeedChild(0), ad_gift_boxes);
  for (SceneObject* box : ad_gift_boxes->Children()) {
    const int index = box->Index();
    box->SetActive(index < std::ssize(packs));
    if (box->IsActiveSelf()) box->Need<engine::Image>()->SetSprite(IconHandle::GetSprite(packs[index]));
  }
}

Routine StaffUI_Gift::MakeOffer() {
  button_NoThanks->SetActive(false);
  button_RootTs->SetActive(false);
  co_await NextFrame();

  boxes->SetActive(false);
  skinRootAnim->SetTrigger("aside");
  ShowExtraPacks();
  ad_gift_object->SetActive(true);
  Animator* title = ad_gift_object->NeedChild("Get3Gift")->Need<Animator>();
  title->Play("get_gift_title");
  co_await Seconds(title->ClipLength("get_gift_title"));

  // From here the player can take the offer while this routine still waits. CloseOffer therefore
  // stops it, or it would bring button_NoThanks back afterwards.
  button_RootTs->SetActive(true);
  Tools::PlayTriggerAni(currentAnimator, "firstShow");
  co_await Seconds(currentAnimator->ClipLength("Button_show"));
  // The free offer can't be refused.
  button_NoThanks->SetActive(!bool_FreeGet);
  PlayButtonAnimation();
}

std::function<void()> StaffUI_Gift::SoldGoods() {
  // The list is copied in and nothing refers to the view, so the packs arrive even if it has
  // closed.
  return [packs = ExtraPacks()] {
    for (const int pack : packs) GiveGoods(pack, 1);
    StaffSaveData::File().Set(Key_Staff_FreeExtraGift_Bool, false);
  };
}

void StaffUI_Gift::Function_PaidSince() { StaffGiftManager::Instance()->Init(); }  // lays out the new packs

void StaffUI_Gift::Function_GetReward() {
  // The new items go behind those already shown: after 3 items, 4 more make ItemsLeft 7 - 3 = 4,
  // and IdleBox waits for a tap to open them. SoldGoods must have run, since Open takes each pack
  // from the inventory.
  for (const int pack : ExtraPacks()) haul_.Open(pack);
  skinRootAnim->SetTrigger("off");
  boxes->SetActive(true);
  IdleBox();
  CloseOffer();
}

void StaffUI_Gift::Function_GetReward_NoThanks() {
  CloseOffer();
  StartRoutine(Close());
}

void StaffUI_Gift::CloseOffer() {
  offer_.Stop();
  ad_gift_object->SetActive(false);
  FeedBackManager::Instance()->ClickBtn();
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().道具生成);
}

void StaffUI_Gift::SetDiamondPrice() {
  const int price = gift_config->extra_gift_diamon_price;
  for (const Ref<engine::Text> label : {diamond_price1, diamond_price2}) label->SetText(Concat(price));
  // One of the two buttons shows, depending on whether the coins cover the price.
  diamond_button1->SetActive(StaffSaveData::CoinsEnough(price));
  diamond_button2->SetActive(!StaffSaveData::CoinsEnough(price));
}
