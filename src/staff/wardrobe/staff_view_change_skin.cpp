/*
 * Shows the skins of the role on the stage as tabs and cards, dresses that role, and switches
 * between roles. Show reads the role, picks a tab and draws the list in that order, since each
 * step uses the one before. Dressing goes through RefreshSkinItem, which only moves the mark among
 * the cards, while RefreshList puts them in order again. selectedSkinId_ and curSortIndex together
 * tell which card is marked. Cover hides the view without closing it, so that the exchange or the
 * album can take its place until Show.
 */
#include "staff/wardrobe/staff_view_change_skin.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/text.h"
#include "framework/vela/tools.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_manager.h"
#include "staff/wardrobe/staff_change_skin_stage.h"
#include "staff/wardrobe/staff_ui_item_popup.h"
#include "staff/wardrobe/staff_ui_skin_node.h"
#include "staff/wardrobe/staff_view_skin_manual_panel.h"
#include "state/feed_back_manager.h"
#include "state/save/equipment_manager.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"

namespace {

using engine::Animator;
using engine::Text;
using Ids = std::vector<int>;

// The role that ControlNextRole falls back to after the last companion.
constexpr int kMasterId = 0;
constexpr float kUnlockSeconds = 1;

Ref<StaffChangeSkinStage> Stage() { return StaffManager::Instance()->changeSkinStage; }
bool IsExchangeUnlocked() { return StaffSaveData::IsFunctionUnlock(EFunction::皮肤兑换系统); }

// A subtype that names no ESkinPart counts as 上下装, a suit. The skin must be in the item table.
ESkinPart PartOf(int skinId) {
  return engine::ParseEnum<ESkinPart>(NewConfig::data_Items().Items.At(skinId).subtype)
      .value_or(ESkinPart::上下装);
}

// Removes a single occurrence, so that two copies of a skin can be taken out one at a time. False
// means that there was none left.
bool RemoveOne(Ids& ids, int id) {
  const auto found = std::ranges::find(ids, id);
  if (found == ids.end()) return false;
  ids.erase(found);
  return true;
}

void OnTap(SceneObject* button, std::function<void()> action) {
  Tools::AddButtonEvent(button, [action = std::move(action)] {
    FeedBackManager::Instance()->ClickBtn();
    action();
  });
}

}  // namespace

void StaffView_ChangeSkin::Describe(Type<StaffView_ChangeSkin>& type) {
  using View = StaffView_ChangeSkin;
  type.Fields<&View::controls, &View::btn_close, &View::btn_tops, &View::item_top, &View::list,
              &View::staffUI_ItemPopup, &View::btn_friends, &View::btn_self, &View::obj_switchControlRole,
              &View::btn_switchControlRoleMe, &View::btn_switchControlRoleBot, &View::obj_skinExchange_lock,
              &View::obj_skinExchange_unlock, &View::obj_skinManual, &View::obj_skinManualRewardTip,
              &View::attributeChangeNode>();
}
DESCRIBED(StaffView_ChangeSkin);

void StaffView_ChangeSkin::Init() {
  Hide();
  Object()->GetOrAdd<StaffNotCanOperate>();
  OnTap(btn_close, [] { StaffView_MainUI::Instance()->CloseChangeSkin(); });
  OnTap(btn_friends, [this] { ShowNextRole(); });
  OnTap(btn_self, [this] { ShowNextRole(); });
  OnTap(btn_switchControlRoleBot, [this] { ControlNextRole(); });
  OnTap(obj_skinManual, [this] {
    Cover();
    StaffView_MainUI::View_SkinManual->Show();
  });
  // Child 0 is visible only on unselected tabs, so the open tab does not react to a tap.
  for (int i = 0; i < std::ssize(btn_tops); i++)
    OnTap(btn_tops[i]->NeedChild(0), [this, i] { SelectTab(i); });
  // A system unlocked before this point shows its button at once. One unlocked later goes through
  // the animation in Show.
  ShowExchangeEntrance(IsExchangeUnlocked());
  EquipmentManager::Instance()->showAttributeChange.emplace(this, &StaffView_ChangeSkin::ShowAttributeChange);
}

// Also undoes Cover, hence the alpha and the body. The role must be read first, because both the
// tab and the list depend on curRoleId.
void StaffView_ChangeSkin::Show() {
  Object()->SetActive(true);
  controls->Need<engine::CanvasGroup>()->SetAlpha(1);
  Stage()->ShowBody();
  RefreshCurrentRole();
  SelectMostInterestingTab();
  RefreshSkinItemList();

  // The lock still showing although the system is unlocked means that the player has not seen the
  // change yet. The check on unlocking_ keeps a second Show within that second from starting the
  // animation again.
  if (obj_skinExchange_lock->IsActiveSelf() && IsExchangeUnlocked() && !unlocking_.IsRunning()) {
    Animator* lock = obj_skinExchange_lock->Need<Animator>();
    lock->SetEnabled(true);
    lock->Play("BUtton_FashionSwap_lock");
    unlocking_ = Delay(this, kUnlockSeconds, [this] { ShowExchangeEntrance(true); });
  }
  // The old routine is stopped first, so that two of them never drive the same mark.
  albumMark_.Stop();
  albumMark_ = StartRoutine(StaffView_SkinManualPanel::ShowRewardMark(obj_skinManualRewardTip));
}

// The popup and the tip are switched off as well, or they would be there again when the view is
// next opened.
void StaffView_ChangeSkin::Hide() {
  Object()->SetActive(false);
  staffUI_ItemPopup->Object()->SetActive(false);
  attributeChangeNode->SetActive(false);
}

// Uses alpha instead of SetActive, so the view still counts as active. The exchange checks this
// when it closes and then calls Show.
void StaffView_ChangeSkin::Cover() {
  controls->Need<engine::CanvasGroup>()->SetAlpha(0);
  attributeChangeNode->SetActive(false);
  Stage()->HideBody();
}

void StaffView_ChangeSkin::ShowExchangeEntrance(bool unlocked) {
  obj_skinExchange_lock->SetActive(!unlocked);
  obj_skinExchange_unlock->SetActive(unlocked);
}

// Tabs and cards

void StaffView_ChangeSkin::SelectTab(int index) {
  selected_btn_tops_index = index;
  RefreshSkinItemList();
}

// Unseen skins come first, then whatever the role has. Of the parts found, the lowest enum value
// wins: parts 3 and 1 open tab 1. With no skins, or if 上下装 is the lowest, the tab stays as it was.
void StaffView_ChangeSkin::SelectMostInterestingTab() {
  Ids skins = ItemDataSystem::GetHasNewAbleSkin();
  if (skins.empty()) skins = ItemDataSystem::GetFirstNotEmptySkin(curRoleId);
  if (skins.empty()) return;
  const ESkinPart first = PartOf(std::ranges::min(skins, {}, PartOf));
  if (first != ESkinPart::上下装) selected_btn_tops_index = static_cast<int>(first);
}

void StaffView_ChangeSkin::RefreshSkinItemList() {
  RefreshList();
  RefreshTopBtn();  // last, because it marks the skins of this part as seen
}

void StaffView_ChangeSkin::RefreshTopBtn() {
  for (int i = 0; i < std::ssize(btn_tops); i++) {
    const Ref<SceneObject> tab = btn_tops[i];
    tab->NeedChild(0)->SetActive(i != selected_btn_tops_index);
    tab->NeedChild(1)->SetActive(i == selected_btn_tops_index);
    // The dot is read before the part is marked as seen below, so the tab just opened still shows
    // it until the next refresh.
    tab->NeedInChildren("dot")->SetActive(ItemDataSystem::HasSkinPartNewAble(static_cast<ESkinPart>(i)));
  }
  ItemDataSystem::ClearSkinPartNewAble(SelectedPart());
}

void StaffView_ChangeSkin::RefreshList() {
  // The worn skin leads the list, which is why index 0 is marked at the end of this method.
  const int worn = EquipmentManager::Instance()->GetEquipedSkinID(curRoleId, SelectedPart());
  const Ids copies = CopiesToShow(worn);
  list->ShowCards(std::ssize(copies), [this, copies](StaffUI_SkinNode& card) {
    card.Init(copies[card.sort]);
    // Reads the fields at the time of the call, so a card drawn after a change of skin gets the
    // current mark.
    card.Refresh(selectedSkinId_, curSortIndex);
  });
  RefreshListNotReorder(worn, 0);
}

// Returns an id for each copy that no other role wears: first the worn one, then the unseen ones, then the
// rest.
Ids StaffView_ChangeSkin::CopiesToShow(int worn) const {
  const OrderedMap<int, StackableItem> inventory = ItemDataSystem::OwnedItems();
  // A suit covers both parts, so it is listed under tops as well as under trousers.
  const bool withSuits = SelectedPart() == ESkinPart::上衣 || SelectedPart() == ESkinPart::裤子;
  Ids unseen, seen;
  for (int id : ItemDataSystem::GetSubTypeItems(ItemTypeEnum::皮肤, StaffSaveData::GetSexById(curRoleId))) {
    if (PartOf(id) != SelectedPart() && !(withSuits && PartOf(id) == ESkinPart::上下装)) continue;
    const StackableItem stack = inventory.Get(id);
    // The first NewCount copies are the unseen ones: with Count 3 and NewCount 1, one copy goes to
    // `unseen` and two to `seen`.
    for (int copy = 0; copy < stack.Count; copy++) (copy < stack.NewCount ? unseen : seen).push_back(id);
  }

  // Each worn skin uses up one copy, a seen one if possible, so that new copies stay in front.
  // With two seen and one unseen copy of a skin that this role and another both wear, both seen
  // ones go. The result is the worn card, then the unseen one.
  Ids taken = EquipmentManager::Instance()->GetOtherRoleUsedEquip(curRoleId);
  taken.push_back(worn);
  for (int id : taken) {
    if (!RemoveOne(seen, id)) RemoveOne(unseen, id);
  }

  Ids copies;
  if (worn != RoleSkinData::kNothing) copies.push_back(worn);
  for (Ids* ids : {&unseen, &seen}) {
    // Within each group the higher ids come first.
    std::ranges::sort(*ids, std::greater());
    copies.insert(copies.end(), ids->begin(), ids->end());
  }
  return copies;
}

// Changes only the marks. The cards keep their places, so the list does not jump under the
// player's finger.
void StaffView_ChangeSkin::RefreshListNotReorder(int skinId, int sort) {
  selectedSkinId_ = skinId;
  curSortIndex = sort;
  for (const Ref<StaffUI_SkinNode>& card : list->skinNodes) card->Refresh(skinId, sort);
}

void StaffView_ChangeSkin::UpdateItemTopIcon() {
  for (int part = 0; part < std::ssize(item_top); part++) {
    const int worn = EquipmentManager::Instance()->GetEquipedSkinID(curRoleId, static_cast<ESkinPart>(part));
    const Ref<StaffUI_SkinNode> card = item_top[part];
    card->Object()->SetActive(worn != RoleSkinData::kNothing);
    // These cards only display what is worn, so they must not react to taps.
    card->img_bg_normal->Need<engine::Button>()->SetInteractable(false);
    if (worn != RoleSkinData::kNothing) card->Init(worn);
  }
}

// Dressing

void StaffView_ChangeSkin::ShowSkinPopup(int skinId, int sort) {
  const RoleSkinData skinData = EquipmentManager::Instance()->GetRoleSkinData(curRoleId);
  staffUI_ItemPopup->Object()->SetActive(true);
  // The index is compared too, because copies share an id. If cards 0 and 3 have the worn skin and
  // curSortIndex is 0, card 3 opens as not worn.
  staffUI_ItemPopup->Init(skinId, sort, skinData.isWearing(skinId) && sort == curSortIndex,
                          /*isOnlyShow=*/false);
}

void StaffView_ChangeSkin::ShowSkinPopup(int skinId) {
  SceneObject* popup = staffUI_ItemPopup->Object();
  // Puts the popup last among its siblings; the largest valid index is one less than their number.
  popup->SetIndex(popup->Parent()->ChildCount() - 1);
  popup->SetActive(true);
  staffUI_ItemPopup->Init(skinId, /*sortIndex=*/0, /*isWearing=*/false, /*isOnlyShow=*/true);
}

// Does not call RefreshList, so the chosen card moves to the front only when the list is next
// rebuilt.
void StaffView_ChangeSkin::RefreshSkinItem(int skinId, int sort) {
  Stage()->ChangeEquipment(SelectedPart(), skinId);
  RefreshListNotReorder(skinId, sort);
}

void StaffView_ChangeSkin::ShowAttributeChange(std::string_view attribute, float value) {
  if (value == 0 || !Object()->IsActive()) return;  // a second tip may come after the wardrobe has closed
  attributeChangeNode->SetActive(true);
  attributeChangeNode->NeedInChildren("label")->Need<Text>()->SetText(
      StaffUI_ItemPopup::AttributeName(attribute));
  SceneObject* gain = attributeChangeNode->NeedInChildren("Text_green");
  SceneObject* loss = attributeChangeNode->NeedInChildren("Text_red");
  gain->SetActive(value > 0);
  // The sign comes from the format and the number from abs, so -5 appears in the red text as -5%
  // and 5 in the green one as +5%.
  loss->SetActive(value < 0);
  (value > 0 ? gain : loss)
      ->Need<Text>()
      ->SetText(FormatText(value > 0 ? " +{0}%" : " -{0}%", std::abs(value)));
  attributeChangeNode->Need<Animator>()->Play("Tips_up");
}

// Roles

void StaffView_ChangeSkin::RefreshCurrentRole() {
  curRoleId = Stage()->curRoleId;
  const bool hasCompany = StaffSaveData::RoleFriendCount() > 0;
  btn_friends->SetActive(hasCompany && curRoleId == kMasterId);
  btn_self->SetActive(hasCompany && curRoleId != kMasterId);

  const bool isControlled = curRoleId == Msg_GreenholdToStaff::CurrentControlRoleID();
  obj_switchControlRole->SetActive(hasCompany);
  btn_switchControlRoleMe->SetActive(isControlled);
  btn_switchControlRoleBot->SetActive(!isControlled);
}

// Keeps the open tab and its dots, since only the cards depend on the new role here.
void StaffView_ChangeSkin::ShowNextRole() {
  Stage()->ChangeNextRole();
  RefreshCurrentRole();
  RefreshList();
}

// Goes round the companions and back to the master: with companions 4 and 9, control passes 0, 4,
// 9, 0. The master is not found among them, which leads to the first. An empty list gives the
// master again, without reading past its end.
void StaffView_ChangeSkin::ControlNextRole() {
  const Ids& companions = StaffSaveData::RoleFriends();
  const auto controlled = std::ranges::find(companions, Msg_GreenholdToStaff::CurrentControlRoleID());
  const auto next = controlled == companions.end() ? companions.begin() : controlled + 1;
  Stage()->ChangeControlRole(next == companions.end() ? kMasterId : *next);
  RefreshCurrentRole();
}
