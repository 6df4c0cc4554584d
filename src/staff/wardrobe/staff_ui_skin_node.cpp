/*
 * Fills the cards of a skin grid and creates them as the player scrolls. ShowCards stores the
 * count and the fill function, hides the old cards and sizes the scroll area; ShowRowsInView then
 * adds cards at once and again on late frames, until all have been in view. Each card gets its
 * index first and is then handed to fill, which can set it up with Init and SetClickCallback. A
 * tap runs the card's own action or, if none was set, opens the popup of the wardrobe around it.
 */
#include "staff/wardrobe/staff_ui_skin_node.h"

#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/layout.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "framework/vela/tools.h"
#include "staff/wardrobe/skin_picture.h"
#include "staff/wardrobe/staff_view_change_skin.h"
#include "state/feed_back_manager.h"
#include "state/tables/new_config.h"

void StaffUI_SkinNode::Describe(Type<StaffUI_SkinNode>& type) {
  using Card = StaffUI_SkinNode;
  type.Fields<&Card::picture, &Card::img_bg_normal, &Card::icon_selected, &Card::fx_smoke, &Card::obj_wear,
              &Card::obj_mask, &Card::obj_new, &Card::txt_name>();
}
DESCRIBED(StaffUI_SkinNode);

void StaffUI_SkinNode::OnWake() {
  Tools::AddButtonEvent(img_bg_normal, [this] { OnClick(); }, Tools::Transition::None);
}

StaffUI_SkinNode* StaffUI_SkinNode::Init(int id, bool showName, bool playShowEffect, bool isEquipped,
                                         bool isNewSkin) {
  skinId = id;
  _isEquipped = isEquipped;
  picture->Show(id);
  obj_wear->SetActive(isEquipped);
  obj_new->SetActive(isNewSkin);
  fx_smoke->SetActive(false);  // so that the next line can restart the effect
  fx_smoke->SetActive(playShowEffect);
  txt_name->SetText(NewConfig::data_Items().Items.At(id).ui_name);
  txt_name->Object()->SetActive(showName);
  // Starts unselected, but an equipped skin keeps its mask.
  RefreshSelect2(false, isEquipped);
  return this;
}

StaffUI_SkinNode* StaffUI_SkinNode::SetSort(int index) {
  sort = index;
  return this;
}

// Call it after Init, which sets _isEquipped. Init doesn't clear the action, so a reused card
// keeps its old one until this runs again.
StaffUI_SkinNode* StaffUI_SkinNode::SetClickCallback(std::function<void()> action) {
  // For an equipped skin this stores an empty function, which differs from having none: OnClick
  // then finds a value and does nothing, instead of opening the popup.
  onClick_ = _isEquipped ? nullptr : std::move(action);
  img_bg_normal->Need<engine::Button>()->sinks = !_isEquipped;
  return this;
}

void StaffUI_SkinNode::Refresh(int curPreviewIndex, int index) {
  // The id alone isn't enough, because several copies of a skin can be in the list.
  icon_selected->SetActive(skinId == curPreviewIndex && sort == index);
}

void StaffUI_SkinNode::RefreshSelect2(bool isShow, bool isEquiped) {
  icon_selected->SetActive(isShow);
  obj_mask->SetActive(isShow || isEquiped);
}

void StaffUI_SkinNode::HideTextName() { txt_name->Object()->SetActive(false); }

void StaffUI_SkinNode::OnClick() {
  if (onClick_) {
    // Runs a copy, because the action may refill the list and so replace onClick_ while it is
    // running.
    if (const std::function<void()> action = *onClick_) action();
  } else if (auto* wardrobe = GetInParents<StaffView_ChangeSkin>()) {
    FeedBackManager::Instance()->ClickBtn();
    wardrobe->ShowSkinPopup(skinId, sort);
  }
}

// The list

void SkinCardList::Describe(Type<SkinCardList>& type) {
  type.Fields<&SkinCardList::scrollRect_Component, &SkinCardList::scrollArea, &SkinCardList::listContent,
              &SkinCardList::emptyNote>();
}
DESCRIBED(SkinCardList);

void SkinCardList::ShowCards(int count, std::function<void(StaffUI_SkinNode& card)> fill) {
  count_ = count;
  fill_ = std::move(fill);
  skinNodes.clear();
  for (SceneObject* card : listContent->Object()->Children()) card->SetActive(false);
  emptyNote->SetActive(count == 0);
  // Must come before ShowRowsInView, which works from the new height and the scroll position at
  // the top.
  RefreshScollAreaData();
  ShowRowsInView();
}

void SkinCardList::ShowRowsInView() {
  if (std::ssize(skinNodes) >= count_) return;
  const float shown = scrollRect_Component->Need<engine::Rectangle>()->Size().y;
  // Height scrolled out of view at the top; a normalized y of 1 is the top. With 600 of 2000 units
  // shown and y at 0.5, it is 700.
  const float above = (1 - scrollRect_Component->NormalizedPosition().y) * (scrollArea->Size().y - shown);
  // Counts rows from the top of the list to the lower edge of the view. With 700 above, 600 shown
  // and 220 per row, 1300 / 220 rounds up to 6.
  const int rows = CeilToInt((above + shown) / (listContent->cellSize.y + listContent->spacing.y));
  SceneObject* pool = listContent->Object();
  while (std::ssize(skinNodes) < std::min(rows * listContent->columns, count_)) {
    const int index = static_cast<int>(skinNodes.size());
    // Uses up the existing children before copying the first, so the grid needs at least one
    // child.
    SceneObject* card =
        index < pool->ChildCount() ? pool->Child(index) : Copy(pool->NeedChild(0), pool).Get();
    card->SetActive(true);
    skinNodes.push_back(card->Need<StaffUI_SkinNode>()->SetSort(index));
    fill_(*skinNodes.back());
  }
}

void SkinCardList::RefreshScollAreaData() {
  // The cast keeps a partly filled last row: 10 cards in 4 columns give 2.5, rounded up to 3,
  // where integer division would give 2.
  const int rows = CeilToInt(static_cast<float>(count_) / listContent->columns);
  const float gap = listContent->spacing.y;
  const float height = (listContent->cellSize.y + gap) * rows + gap;
  scrollArea->SetSize({scrollArea->Size().x, height});
  scrollRect_Component->SetNormalizedPosition({0, 1});
  // Scrolling is off when all rows fit into the view.
  scrollRect_Component->SetEnabled(height > scrollRect_Component->Need<engine::Rectangle>()->Size().y);
}
