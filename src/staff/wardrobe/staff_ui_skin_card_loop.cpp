/*
 * Turns four reward cards in a ring under the player's finger. A press stops any glide, OnFrame
 * passes the finger's movement to MoveItems, and the release starts MoveToMiddle, which centres
 * the front card and reports its reward to the exchange view. After each move a card derives its
 * size, shade and child index from its own position. FrontCard depends on that child index, so
 * cards must be moved through MoveItems. Init has to run before the first drag, as it collects the
 * cards and measures the ring.
 */
#include "staff/wardrobe/staff_ui_skin_card_loop.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "staff/views/staff_view_main_ui.h"
#include "staff/wardrobe/skin_picture.h"
#include "staff/wardrobe/staff_view_activity_skin_exchange.h"
#include "staff/wardrobe/staff_view_change_skin.h"
#include "state/feed_back_manager.h"
#include "state/tables/new_config.h"

namespace {

constexpr float kSmallestScale = 0.7f;
constexpr float kDarkest = 0.7f;
// The visibility from which a card counts as fully in front, or as mostly in front.
constexpr float kInFront = 0.9999f, kMostlyInFront = 0.5f;
constexpr int kFrontIndex = StaffUI_SkinCardLoop::itemCount - 1;
// In prefab order. If part 1 is in front, the back card gets (1+2)%4 = 3, the left one 0, the
// right one 2 and the front one 1.
constexpr int kPartsAfterFront[] = {2, 3, 1, 0};  // each card's ESkinPart, relative to the front card's

}  // namespace

void StaffUI_ItemSwapCard::Describe(Type<StaffUI_ItemSwapCard>& type) {
  using Card = StaffUI_ItemSwapCard;
  type.Fields<&Card::cardEdgeX, &Card::picture, &Card::tipsOwned, &Card::ownedText, &Card::button_mark,
              &Card::mask, &Card::ani>();
  type.Calls<&Card::ShowSkinProperty>();
}
DESCRIBED(StaffUI_ItemSwapCard);

void StaffUI_ItemSwapCard::Init(int id, ESkinPart ofPart, const OrderedMap<int, StackableItem>& inventory) {
  skinId = id;
  part = ofPart;
  picture->Show(id);
  tipsOwned->SetActive(inventory.Contains(id));
  ownedText->SetText(FormatText("已拥有:{0}", inventory.Get(id).Count));
}

// Visibility runs from 0 to 1. At 0.5 the scale is 0.85 and the mask's alpha 0.35; at 1 the card
// has full size and no mask.
void StaffUI_ItemSwapCard::ResetCardState(float visibility) {
  isSelected = visibility >= kInFront;
  mask->SetColour(Color{0, 0, 0, (1 - visibility) * kDarkest});
  mask->Object()->SetActive(!isSelected);
  button_mark->SetActive(visibility > kMostlyInFront);
  Object()->SetLocalScale(kOne * Lerp(kSmallestScale, 1.0f, visibility));
}

void StaffUI_ItemSwapCard::StateUpdate(float visibility) {
  ResetCardState(visibility);
  // Kept out of ResetCardState, so that Init can place the front card without playing the
  // animation.
  if (visibility >= kInFront) ani->Play("settle");
}

void StaffUI_ItemSwapCard::UpdateItem() {
  SceneObject* card = Object();
  // With cardEdgeX 165, a front card at x 66 has visibility 1 - 0.4 = 0.6.
  const float visibility = IsBehind() ? 0 : std::max(0.0f, 1 - std::abs(card->LocalPosition().x) / cardEdgeX);
  StateUpdate(visibility);
  // Replaces the stricter value from ResetCardState, so that the page dot changes halfway through
  // a turn and not at its end.
  isSelected = visibility > kMostlyInFront;
  // The last child is what FrontCard returns. A card leaving the front is moved down below, so the
  // two visible sides stay above the back.
  if (isSelected) card->SetIndex(kFrontIndex);
  if (IsBehind() && card->Index() > 1) card->SetIndex(0);
}

void StaffUI_ItemSwapCard::UpdateSkinList() {
  auto* exchange = NeedInParents<StaffView_Activity_SkinExchange>();
  // If the player lets go and the same card is still in front, the exchange is left as it is.
  if (exchange->_curSkinPart != part) exchange->UpdateTitile(skinId, part);
}

void StaffUI_ItemSwapCard::ShowSkinProperty() {
  FeedBackManager::Instance()->ClickBtn();
  StaffView_MainUI::View_ChangeSkin->ShowSkinPopup(skinId);
}

// The ring

void StaffUI_SkinCardLoop::Describe(Type<StaffUI_SkinCardLoop>& type) {
  type.Fields<&StaffUI_SkinCardLoop::itemRoot, &StaffUI_SkinCardLoop::point,
              &StaffUI_SkinCardLoop::autoMoveTime, &StaffUI_SkinCardLoop::dragSpeed>();
}
DESCRIBED(StaffUI_SkinCardLoop);

int StaffUI_SkinCardLoop::Init(int skinExchangeId, ESkinPart skinPart) {
  // Runs in full only the first time. Later the children are in another order, while cards and
  // itemLocalPos still hold that of the prefab.
  for (int i = std::ssize(cards); i < itemCount; i++) {
    cards.push_back(itemRoot->NeedChild(i)->Need<StaffUI_ItemSwapCard>());
    itemLocalPos.push_back(itemRoot->NeedChild(i)->LocalPosition());
  }
  itemEdgeX = std::abs(itemLocalPos[1].x);
  // A drag or glide left from the previous offer would otherwise move the newly placed cards.
  isPress = false;
  glide_.Stop();

  const 皮肤兑换表_Entity& row = NewConfig::data_skinExchangeConfig().Skin_Exchange.At(skinExchangeId);
  const int rewards[] = {row.item_1, row.item_2, row.item_3, row.item_4};
  const OrderedMap<int, StackableItem> inventory = ItemDataSystem::OwnedItems();
  for (int i = 0; i < itemCount; i++) {
    const int part = (static_cast<int>(skinPart) + kPartsAfterFront[i]) % itemCount;
    // Going up from 0 puts the children back in prefab order, because a later step doesn't disturb
    // the places already filled.
    cards[i]->Object()->SetIndex(i);
    cards[i]->Object()->SetLocalPosition(itemLocalPos[i]);
    cards[i]->ResetCardState(i == kFrontIndex ? 1 : 0);
    cards[i]->Init(rewards[part], static_cast<ESkinPart>(part), inventory);
  }
  LightDots();
  return FrontCard()->skinId;
}

Ref<StaffUI_ItemSwapCard> StaffUI_SkinCardLoop::FrontCard() const {
  // Asks for the last child and not for cards[kFrontIndex], which is the card that began in front.
  return itemRoot->NeedChild(kFrontIndex)->Need<StaffUI_ItemSwapCard>();
}

void StaffUI_SkinCardLoop::LightDots() {
  for (const Ref<StaffUI_ItemSwapCard>& card : cards)
    point->NeedChild(static_cast<int>(card->part))->NeedChild(0)->SetActive(card->IsSelected());
}

// Returns canvas units, so that the cards keep up with the finger on every screen.
float StaffUI_SkinCardLoop::FingerX() const {
  // If the position can't be converted, the old one is used and the cards stay where they are.
  return engine::ScreenToLocal(Object(), engine::Input::PointerPosition()).value_or(Vec2(curPos)).x;
}

void StaffUI_SkinCardLoop::OnPointer(const engine::PointerEvent& event) {
  glide_.Stop();
  isPress = true;
  curPos = FingerX();
}

void StaffUI_SkinCardLoop::OnFrame() {
  if (!isPress) return;
  const float before = std::exchange(curPos, FingerX());
  // Comes before the test for the release, so the last bit of movement still counts.
  MoveItems((curPos - before) * dragSpeed);
  if (engine::Input::PointerHeld()) return;
  isPress = false;
  glide_ = StartRoutine(MoveToMiddle());
}

void StaffUI_SkinCardLoop::MoveItems(float shift) {
  if (shift == 0) return;
  // A card may pass only one edge in a call, since the reflection below handles just one.
  shift = std::clamp(shift, -itemEdgeX, itemEdgeX);
  for (const Ref<StaffUI_ItemSwapCard>& card : cards) {
    Vec3 position = card->Object()->LocalPosition();
    position.x += card->IsBehind() ? -shift : shift;
    if (std::abs(position.x) > itemEdgeX) {
      // Reflects the overshoot and changes sides. With the edge at 165, a front card at 150 moved
      // by 40 reaches 190 and ends at 330 - 190 = 140 behind, from where the same drag takes it
      // back to the left.
      position.x = std::copysign(2 * itemEdgeX, position.x) - position.x;
      position.z = 1 - position.z;
    }
    card->Object()->SetLocalPosition(position);
    card->UpdateItem();
  }
  LightDots();
}

Routine StaffUI_SkinCardLoop::MoveToMiddle() {
  const Ref<StaffUI_ItemSwapCard> front = FrontCard();
  front->UpdateSkinList();
  while (front->Object()->LocalPosition().x != 0) {
    // Crossing the full edge distance takes autoMoveTime. With an edge of 165, 0.2 s and 60 frames
    // a second, a step is 13.75 units.
    const float step = itemEdgeX / autoMoveTime * Time::FrameSeconds();
    // When less than a step is left, exactly that is subtracted, so x becomes 0 and the loop ends.
    MoveItems(-std::clamp(front->Object()->LocalPosition().x, -step, step));
    co_await NextFrame();
  }
}
