/*
 * Runs three small windows: the choice of a pet, the photo and the explanation of coupons. In the
 * pet menu each slot gets its model from the menu, saves the adoption itself and then asks the
 * menu to close. Timing is part of the behaviour: delays hold back taps after the menu opens and
 * after a choice, and hold back the coupon window's close button.
 */
#include "staff/views/staff_small_popups.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "staff/house/staff_behaviours.h"
#include "state/feed_back_manager.h"
#include "state/save/staff_save_data.h"

namespace {
constexpr float kAdoptSeconds = 1;
// Players who tap quickly through the talk would otherwise adopt a dog that they haven't seen.
constexpr float kLookSeconds = 0.7f;
constexpr float kReadSeconds = 1.5f;
}  // namespace

// Pets

void Pet_ItemModel::Describe(Type<Pet_ItemModel>& type) {
  type.Fields<&Pet_ItemModel::item_Id, &Pet_ItemModel::item_Name>();
}
DESCRIBED(Pet_ItemModel);

void Pet_SlotView::Init(const Pet_ItemModel& model) {
  _selectObj = Object()->NeedChild("Button_select");
  _selectedObj = Object()->NeedChild("Button_selected");
  _selectObj->SetActive(true);
  _selectedObj->SetActive(false);
  Object()->NeedChild("label")->Need<engine::Text>()->SetText(model.item_Name);
  // Old listeners go first, since a second Init would otherwise add another one and a single tap
  // would adopt twice.
  Tools::RemoveAllButtonEvent(_selectObj);
  // The id is copied into the listener, which therefore doesn't depend on the model reference
  // after Init returns.
  Tools::AddButtonEvent(_selectObj, [this, petId = model.item_Id] { Adopt(petId); });
}

void Pet_SlotView::Adopt(int petId) {
  FeedBackManager::Instance()->ClickBtn();
  // The select button gives way to the selected one before anything is saved, so the same slot
  // offers no second tap.
  _selectObj->SetActive(false);
  _selectedObj->SetActive(true);
  _selectedObj->Need<engine::Animator>()->SetTrigger("finish");
  StaffSaveData::SaveFunctionUnlock(EFunction::宠物系统);
  StaffSaveData::UnlockRolePets(petId);
  NeedInParents<StaffView_PetsMenu>()->Hide(true);  // closes after a second, and takes no taps until then
}

void StaffView_PetsMenu::Describe(Type<StaffView_PetsMenu>& type) {
  type.Fields<&StaffView_PetsMenu::petsRoot, &StaffView_PetsMenu::antiMaskObj,
              &StaffView_PetsMenu::petItemModels>();
  type.Calls<&StaffView_PetsMenu::Show, &StaffView_PetsMenu::Hide>();
}
DESCRIBED(StaffView_PetsMenu);

void StaffView_PetsMenu::Init() {
  // Slot i takes model i. With more slots than models, at() throws; surplus models are ignored.
  for (int i = 0; i < petsRoot->ChildCount(); ++i)
    petsRoot->NeedChild(i)->GetOrAdd<Pet_SlotView>()->Init(petItemModels.at(i));
}

void StaffView_PetsMenu::Show() {
  antiMaskObj->SetActive(true);
  Object()->SetActive(true);
  Delay(this, kLookSeconds, [this] { antiMaskObj->SetActive(false); });
}

// With a transition, the mask blocks taps for a second and the method then calls itself with
// false, which deactivates the window at once.
void StaffView_PetsMenu::Hide(bool isNeedTransition) {
  if (!isNeedTransition) return Object()->SetActive(false);
  antiMaskObj->SetActive(true);
  Delay(this, kAdoptSeconds, [this] { Hide(false); });
}

// The photo

void StaffView_PhotoPop::Describe(Type<StaffView_PhotoPop>& type) {
  type.Fields<&StaffView_PhotoPop::btn_close>();
}
DESCRIBED(StaffView_PhotoPop);

void StaffView_PhotoPop::OnWake() { Add<StaffNotCanOperate>(); }

void StaffView_PhotoPop::Init() {
  // Closing goes through the main UI, not straight to Hide, while Init itself uses Hide so that
  // the window starts out of sight.
  Tools::AddButtonEvent(btn_close, [] {
    FeedBackManager::Instance()->ClickBtn();
    StaffView_MainUI::Instance()->HidePhotoPop();
  });
  Hide();
}

// Coupons

void StaffView_SkipVideoAdsTips::Describe(Type<StaffView_SkipVideoAdsTips>& type) {
  type.Fields<&StaffView_SkipVideoAdsTips::CloseButton1>();
}
DESCRIBED(StaffView_SkipVideoAdsTips);

void StaffView_SkipVideoAdsTips::OnStart() {
  Tools::AddButtonEvent(CloseButton1, [this] { Hide(); });
  // The button comes back after 1.5 seconds, so the text can't be dismissed before then.
  CloseButton1->SetActive(false);
  Delay(this, kReadSeconds, [this] { CloseButton1->SetActive(true); });
}

void StaffView_SkipVideoAdsTips::Hide() {
  FeedBackManager::Instance()->ClickBtn();
  UI::destroyView<StaffView_SkipVideoAdsTips>();
}
