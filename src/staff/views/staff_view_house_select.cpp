/*
 * Lists the houses and lets the player travel to an unlocked one. OnWake turns each child of
 * slotsRoot into a slot, and its position, counted from 1, is its house id. A tap on an unlocked
 * slot runs Select, which marks it and reveals its button, and the button runs Travel, which
 * destroys the view and changes the house. RefreshView redraws the slots from the save and thereby
 * also clears the selection.
 */
#include "staff/views/staff_view_house_select.h"

#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/layout.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "staff/house/staff_manager.h"
#include "state/feed_back_manager.h"
#include "state/save/staff_save_data.h"
#include "state/save/staff_task_data.h"
#include "state/tables/staff_excel_config.h"

namespace {

// Indexed by house id minus 1, so the order matters. The length also decides which houses count as
// existing.
constexpr std::string_view kTitles[] = {"叔叔的房子", "甜蜜家园", "阳光别墅", "阳光农场"};
constexpr std::string_view kComingSoon = "即将推出";

std::string FurnitureCount(int houseId) {
  const TableRows<meta家具表_Entity>& rows = StaffExcelConfig::FurnitureOf(houseId);
  // A group counts as bought only when its purchased count is above 1. Four groups with the counts
  // 0, 1, 2 and 3 give "2 / 4 件家具".
  const auto bought = std::ranges::count_if(rows, [&](const meta家具表_Entity& row) {
    return StaffSaveData::GetPurchasedCountByGroup(StaffExcelConfig::GetLocalFurnitureID(houseId, row.id)) >
           1;
  });
  return Concat(bought, " / ", rows.size(), " 件家具");
}

}  // namespace

// Finds the parts by name, so the slot's children must keep these names. RefreshSlotView uses them
// and therefore comes last.
void HouseSlotView::Init(int index) {
  _houseId = index;
  _unlockRoot = Object()->NeedInChildren("House");
  _notUnlockRoot = Object()->NeedInChildren("ComingSoon");
  _TitleText = _unlockRoot->NeedInChildren("Title")->Need<engine::Text>();
  countText_ = _unlockRoot->NeedInChildren("count")->Need<engine::Text>();
  _hereObj = _unlockRoot->NeedInChildren("here");
  _selectBtnObj = _unlockRoot->NeedInChildren("ButtonGO");
  _lockObj = _unlockRoot->NeedInChildren("lock");
  _lightCircleObj = Object()->NeedInChildren("select");
  _clickMaskObj = Object()->NeedInChildren("clickMask");
  Tools::AddButtonEvent(_clickMaskObj, [this] { Select(); });
  Tools::AddButtonEvent(_selectBtnObj, [this] { Travel(); });
  RefreshSlotView();
}

bool HouseSlotView::IsUnlocked() const {
  return std::ranges::count(StaffSaveData::UnlockHouseList(), _houseId) > 0;
}

void HouseSlotView::RefreshSlotView() {
  // With four titles, slot 5 shows the "ComingSoon" part. If the save lists house 5 as unlocked,
  // it shows the house part instead, with kComingSoon as its title and no furniture count.
  const bool exists = _houseId <= std::ssize(kTitles), unlocked = IsUnlocked();
  _unlockRoot->SetActive(exists || unlocked);
  _notUnlockRoot->SetActive(!exists && !unlocked);
  _TitleText->SetText(exists ? kTitles[_houseId - 1] : kComingSoon);
  countText_->SetText(exists ? FurnitureCount(_houseId) : "");
  _lockObj->SetActive(!unlocked);
  // A locked slot can't be tapped. Its travel button stays hidden too, because only Select shows
  // it.
  _clickMaskObj->Need<engine::Button>()->SetEnabled(unlocked);
  _lockObj->NeedInChildren("how")->Need<engine::Text>()->SetText(StaffTaskData::HowToUnlockHouse(_houseId));
  _hereObj->SetActive(unlocked && _houseId == StaffSaveData::CurrentHouseId());
  _selectBtnObj->SetActive(false);
  _lightCircleObj->SetActive(false);
}

void HouseSlotView::Select() {
  // This clears the marks of all slots, including this one, so it must come before the lines that
  // mark this slot. At most one slot is marked at a time.
  Object()->NeedInParents<StaffView_HouseSelect>()->RefreshView(false);
  FeedBackManager::Instance()->ClickBtn();
  _lightCircleObj->SetActive(true);
  _selectBtnObj->SetActive(true);
  const bool isHere = _houseId == StaffSaveData::CurrentHouseId();
  // Only the label differs. Travel calls ConvertScene even for the house the player is already in.
  _selectBtnObj->NeedInChildren<engine::Text>()->SetText(isHere ? "留下" : "前往");
}

void HouseSlotView::Travel() {
  const int houseId = _houseId;  // this slot is destroyed with the view
  FeedBackManager::Instance()->ClickBtn();
  UI::destroyView<StaffView_HouseSelect>();
  StaffManager::Instance()->ConvertScene(houseId);
}

void StaffView_HouseSelect::Describe(Type<StaffView_HouseSelect>& type) {
  using View = StaffView_HouseSelect;
  type.Fields<&View::scrollArea, &View::listContent, &View::slotsRoot, &View::scrollRect_Component,
              &View::_closeMaskObj, &View::closeButton_>();
}
DESCRIBED(StaffView_HouseSelect);

void StaffView_HouseSelect::OnWake() {
  for (const Ref<SceneObject>& closer : {_closeMaskObj, closeButton_}) {
    Tools::AddButtonEvent(closer, [] {
      FeedBackManager::Instance()->ClickBtn();
      UI::HideView<StaffView_HouseSelect>();
    });
  }
  for (SceneObject* slot : slotsRoot->Children()) {
    _houseSlotViews.push_back(slot->GetOrAdd<HouseSlotView>());
    // The slot is already in the list, so the size is its number: the first child gets 1. The
    // children must therefore stand in the order of kTitles.
    _houseSlotViews.back()->Init(std::ssize(_houseSlotViews));
  }
}

void StaffView_HouseSelect::OnEnable() {
  RefreshView(true);
  // Remembered at each opening, so that OnDisable can undo the player's scrolling.
  _originPos = scrollArea->AnchoredPosition();
}

void StaffView_HouseSelect::OnDisable() {
  // Movement is stopped before the position is reset, or the remaining scroll speed could shift
  // the list again. The checks allow for parts that no longer exist.
  if (scrollRect_Component) scrollRect_Component->StopMovement();
  if (scrollArea) scrollArea->SetAnchoredPosition(_originPos);
}

void StaffView_HouseSelect::RefreshView(bool first) {
  for (const Ref<HouseSlotView>& slot : _houseSlotViews) slot->RefreshSlotView();
  // Select passes false, since choosing a slot doesn't change how many are shown and the height
  // can stay.
  if (!first) return;
  const auto shown = std::ranges::count_if(listContent->Object()->Children(), &SceneObject::IsActiveSelf);
  const float gap = listContent->spacing.y;
  // The height is one gap plus a cell and a gap for each visible child and for one extra row. With
  // cells of 200, a gap of 20 and three children it is 20 + 220 * 4 = 900.
  scrollArea->SetSize({scrollArea->Size().x, gap + (listContent->cellSize.y + gap) * (shown + 1)});
}
