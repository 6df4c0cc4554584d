/*
 * Lets the winner open the prize boxes one after another. FillBox puts skins on the cards, OpenBox
 * deals them, and a click on a card reaches ShowOtherTwo, which turns the other cards and has
 * OfferClaims show the buttons. ClaimOne gives the skins and reports the box, then SendOff flies
 * the cards away and starts the next box or closes the window. ShowInit, ShowOtherTwo and ClaimOne
 * first stop the routine of the step before, and _currSelectedIdxs carries the choice from the
 * click to SendOff.
 */
#include "staff/activities/race_gift_reward.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/input/input.h"
#include "engine/interface/text.h"
#include "framework/tessel/engine_tools.h"
#include "staff/activities/race_event.h"
#include "staff/activities/race_views.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/wardrobe/skin_picture.h"
#include "state/feed_back_manager.h"
#include "state/save/item_data_system.h"
#include "views/goods.h"

namespace {

using engine::Animator;

constexpr float kLidSeconds = 0.5f;
constexpr float kDealSeconds = 1;
constexpr float kFlipGap = 0.3f;
// Must be longer than 2 * kFlipGap = 0.6 seconds, when the second of the other cards starts to
// turn, or the buttons would appear too early.
constexpr float kFlipsSeconds = 1;
constexpr float kSecondButtonDelay = 0.5f;
constexpr float kFlySeconds = 0.5f;
constexpr float kBetweenBoxesSeconds = 1;

// Returns all skins in random order: first those that the player doesn't have, then the others.
std::vector<int> SkinsToOffer() {
  std::vector<int> skins = ItemDataSystem::GetTypeItems(ItemTypeEnum::皮肤);
  // A Fisher-Yates shuffle: each place, from the last down, swaps with a random place up to and
  // including itself. Range leaves out its upper bound, hence last + 1.
  for (int last = std::ssize(skins) - 1; last > 0; --last)
    std::swap(skins[last], skins[Random::Range(0, last + 1)]);
  const OrderedMap<int, StackableItem> owned = ItemDataSystem::OwnedItems();
  // With the skins 7, 3, 9 and 4, of which 7 and 4 are owned, 3 and 9 come first. The partition
  // needn't keep the order within a group, since it is random anyway.
  std::ranges::partition(skins, [&](int id) { return owned.Get(id).Count <= 0; });
  return skins;
}

}  // namespace

// A card

void StaffItem_RaceEvent_SkinItem::Describe(Type<StaffItem_RaceEvent_SkinItem>& type) {
  using Card = StaffItem_RaceEvent_SkinItem;
  type.Fields<&Card::animator, &Card::img_skin, &Card::obj_YouHaveEarned, &Card::btn_clickArea,
              &Card::obj_selectedEffect>();
}
DESCRIBED(StaffItem_RaceEvent_SkinItem);

void StaffItem_RaceEvent_SkinItem::OnWake() {
  EngineTools::AddSimpleBtnClickEvent(btn_clickArea, [this] { OnClickSelected(); });
}

StaffItem_RaceEvent_SkinItem* StaffItem_RaceEvent_SkinItem::SetSkinId(int id) {
  _skinId = id;
  img_skin->Show(id);
  return this;
}

// Returns the card, so that OnWake can set the action and store the card in one expression.
StaffItem_RaceEvent_SkinItem* StaffItem_RaceEvent_SkinItem::SetAction_ShowOtherTwo(PickAction action) {
  _action_ShowOtherTwo = std::move(action);
  return this;
}

// Undoes what a click or RotateByOther did to the card, as the same cards serve for each box.
void StaffItem_RaceEvent_SkinItem::ShowInit() {
  _canClick = true;
  obj_YouHaveEarned->SetActive(false);
  obj_selectedEffect->SetActive(false);
  animator->SetEnabled(true);
  animator->Play("Card_Rotation_normal");
}

void StaffItem_RaceEvent_SkinItem::OnClickSelected() {
  // Only the first click counts. Cards that lost to another pick are blocked here too, because
  // RotateByOther clears the flag.
  if (!std::exchange(_canClick, false)) return;
  FeedBackManager::Instance()->ClickBtn();
  PlayRotateAni();
  obj_YouHaveEarned->SetActive(true);
  obj_selectedEffect->SetActive(true);
  if (_action_ShowOtherTwo) _action_ShowOtherTwo(this);
}

void StaffItem_RaceEvent_SkinItem::RotateByOther(int idx) {
  // Blocks the card at once and not after the delay, or the player could pick a second card before
  // it turns. The cards turn after 0.3 and 0.6 seconds.
  _canClick = false;
  Delay(this, kFlipGap * idx, [this] { PlayRotateAni(); });
}

void StaffItem_RaceEvent_SkinItem::PlayRotateAni() {
  animator->SetEnabled(true);
  animator->Play("Card_Rotation");
}

// The boxes

void StaffView_RaceEvent_GiftReward::Describe(Type<StaffView_RaceEvent_GiftReward>& type) {
  using View = StaffView_RaceEvent_GiftReward;
  type.Fields<&View::itemSkinContainerTs, &View::btn_claimAll, &View::btn_claimOne, &View::tip_chooseOne,
              &View::box, &View::boxTip>();
}
DESCRIBED(StaffView_RaceEvent_GiftReward);

void StaffView_RaceEvent_GiftReward::OnWake() {
  // The order in which the cards are found gives them their indexes, which the choice and the
  // names of the flight animations rely on.
  for (Card* card : itemSkinContainerTs->GetAllInChildren<Card>())
    _skinItemScrs.push_back(card->SetAction_ShowOtherTwo([this](Card* picked) { ShowOtherTwo(picked); }));
  _skinItemGroupAnimator = itemSkinContainerTs->Need<Animator>();
  _claimAllAnimator = btn_claimAll->Need<Animator>();
  _boxAnimator = box->Need<Animator>();
  _txt_boxNum = boxTip->NeedInChildren<engine::Text>();
  OnRaceButton(btn_claimAll, [this] { ClaimAll(); });
  OnRaceButton(btn_claimOne, [this] { ClaimOne(); });
}

// For tests, the space bar opens the box again. A claimed box stays shut, or it would pay twice.
void StaffView_RaceEvent_GiftReward::OnFrame() {
  if (engine::Input::KeyPressed("space") && !isClaimed_) ShowInit();
}

void StaffView_RaceEvent_GiftReward::Show() {
  // A copy for the display. ClaimOne has the saved count lowered at once, while SendOff lowers
  // this one only after the flight.
  _leftBoxNums = MetaHandler::RaceEvent::OpenData::unclaimedBoxes();
  FillBox();
  ShowInit();
}

void StaffView_RaceEvent_GiftReward::Hide() { StaffView_MainUI::UI_ButtonDownProp->RefreshSkinBtn(true); }

void StaffView_RaceEvent_GiftReward::FillBox() {
  // Allows a claim again. This belongs to new skins only: ShowInit alone deals the same skins once
  // more and leaves the flag as it is.
  isClaimed_ = false;
  const std::vector<int> skins = SkinsToOffer();
  for (int index = 0; index < std::ssize(_skinItemScrs); ++index) {
    // There must be at least as many skins as cards. at() throws if not, before the unchecked
    // access in the next line.
    Log(FormatText("skinId_{0}:", index), skins.at(index));
    _skinItemScrs[index]->SetSkinId(skins[index]);
  }
}

void StaffView_RaceEvent_GiftReward::HideChoices() {
  for (const Ref<SceneObject> object : {btn_claimAll, btn_claimOne, tip_chooseOne}) object->SetActive(false);
}

void StaffView_RaceEvent_GiftReward::ShowInit() {
  StopAllRoutines();
  _currSelectedIdxs.clear();
  StartRoutine(OpenBox());
}

Routine StaffView_RaceEvent_GiftReward::OpenBox() {
  _txt_boxNum->SetText(Concat(_leftBoxNums));
  boxTip->SetActive(true);
  HideChoices();
  _boxAnimator->SetTrigger("ui_open");
  for (const Ref<Card> card : _skinItemScrs) card->Object()->SetActive(false);
  co_await Seconds(kLidSeconds);

  // The opened box no longer counts as left: with 2 boxes, the label changes from 2 to 1.
  _txt_boxNum->SetText(Concat(_leftBoxNums - 1));
  _skinItemGroupAnimator->Play("GiftUI_Card_3_show");
  for (const Ref<Card> card : _skinItemScrs) {
    card->Object()->SetActive(true);
    card->ShowInit();
  }
  co_await Seconds(kDealSeconds);
  tip_chooseOne->SetActive(true);
}

void StaffView_RaceEvent_GiftReward::ShowOtherTwo(Card* picked) {
  StopAllRoutines();  // cancels the hint to choose a card
  // Numbers the other cards from 1 in their order. If card 1 is picked, card 0 gets 1 and card 2
  // gets 2.
  int others = 0;
  for (int index = 0; index < std::ssize(_skinItemScrs); ++index) {
    if (_skinItemScrs[index].Get() == picked) {
      _currSelectedIdxs.push_back(index);
    } else {
      ++others;
      _skinItemScrs[index]->RotateByOther(others);
    }
  }
  tip_chooseOne->SetActive(false);
  StartRoutine(OfferClaims());
}

Routine StaffView_RaceEvent_GiftReward::OfferClaims() {
  co_await Seconds(kFlipsSeconds);
  btn_claimAll->SetActive(true);
  _claimAllAnimator->SetTrigger("firstShow");
  co_await Seconds(kSecondButtonDelay);
  _claimAllAnimator->SetTrigger("showFX");
  btn_claimOne->SetActive(true);
}

void StaffView_RaceEvent_GiftReward::ClaimAll() {
  // Replaces the pick by all three cards. The check keeps a late click from changing the choice of
  // a box that is already claimed.
  if (!isClaimed_) _currSelectedIdxs = {0, 1, 2};
  ClaimOne();
}

// Saves the skins before their cards fly away, because the player may quit the game meanwhile.
void StaffView_RaceEvent_GiftReward::ClaimOne() {
  // The first click on either button wins, and later ones do nothing until FillBox resets the
  // flag.
  if (std::exchange(isClaimed_, true)) return;
  // Claiming all is possible before the second button is shown. OfferClaims must stop here, or it
  // would show that button after HideChoices.
  StopAllRoutines();
  HideChoices();
  for (const int index : _currSelectedIdxs) GiveGoods(_skinItemScrs.at(index)->SkinId(), 1);
  // Lowers the saved count before the flight, so that a player who quits meanwhile doesn't find
  // the same box waiting again.
  MetaHandler::RaceEvent::Notify::ClaimBox();
  StartRoutine(SendOff());
}

Routine StaffView_RaceEvent_GiftReward::SendOff() {
  // Takes the list out of the member, so the loop keeps its own copy across the waits.
  for (const int index : std::exchange(_currSelectedIdxs, {})) {
    // The animations count from 1, so card 0 plays Card_Rotation_Fly_1.
    const std::string flight = FormatText("Card_Rotation_Fly_{0}", index + 1);
    Log(flight);
    _skinItemGroupAnimator->Play(flight);
    co_await Seconds(kFlySeconds);
    _skinItemScrs[index]->Object()->SetActive(false);
  }
  co_await Seconds(kBetweenBoxesSeconds);
  --_leftBoxNums;
  // With 2 boxes, the first pass leaves 1 and goes on to a new box, and the second leaves 0 and
  // closes the window.
  if (_leftBoxNums < 1) co_return BaseHide();
  FillBox();
  // Must stay last, because it stops the view's routines while this one is still running.
  ShowInit();
}
