/*
 * Shows the details of one skin and passes the player's choice on to the wardrobe view. Init fills
 * the popup and remembers the item and its list index, which Wear and TakeOff later hand to
 * RefreshSkinItem. Wear is a routine because it may have to wait for models; the other buttons
 * finish at once. Whichever way the player leaves, the popup object is only deactivated and can be
 * filled again by Init.
 */
#include "staff/wardrobe/staff_ui_item_popup.h"

#include "engine/assets/describe.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/res.h"
#include "framework/vela/tools.h"
#include "staff/views/staff_view_main_ui.h"
#include "staff/wardrobe/skin_picture.h"
#include "staff/wardrobe/staff_view_change_skin.h"
#include "state/feed_back_manager.h"
#include "state/save/equipment_manager.h"
#include "state/save/item_data_system.h"
#include "state/staff_global_data.h"
#include "state/tables/new_config.h"

void StaffUI_ItemPopup::Describe(Type<StaffUI_ItemPopup>& type) {
  using Popup = StaffUI_ItemPopup;
  type.Fields<&Popup::picture, &Popup::text_name, &Popup::text_description, &Popup::text_property,
              &Popup::text_charm, &Popup::img_charm, &Popup::btn_select, &Popup::btn_remove,
              &Popup::btn_close, &Popup::mask, &Popup::loadingCircle, &Popup::assetPathSO>();
}
DESCRIBED(StaffUI_ItemPopup);

// Looks for the words anywhere in the name, with exact case, so "MoveSpeed" gives 速度. A name with
// neither word comes back unchanged as a view of the caller's text, which must outlive the result.
std::string_view StaffUI_ItemPopup::AttributeName(std::string_view attributeType) {
  const bool isSpeed = attributeType.find("Speed") != attributeType.npos;
  const bool isCapacity = attributeType.find("Capacity") != attributeType.npos;
  // Tested first, since a name with both words would also pass the speed test below.
  if (isSpeed && isCapacity) return "速度和负重";
  if (isSpeed) return "速度";
  if (isCapacity) return "负重";
  return attributeType;
}

std::string StaffUI_ItemPopup::PropertyText(const 道具皮肤表_Entity& property) {
  return FormatText("{0} +{1}%", AttributeName(property.attributeType), property.attributeValue);
}

void StaffUI_ItemPopup::OnWake() {
  Tools::AddButtonEvent(btn_close, [this] { Close(); });
  Tools::AddButtonEvent(mask, [this] { Close(); }, Tools::Transition::None);
  Tools::AddButtonEvent(btn_select, [this] { StartRoutine(Wear()); });
  Tools::AddButtonEvent(btn_remove, [this] { TakeOff(); });
}

void StaffUI_ItemPopup::Init(int itemId, int sortIndex, bool isWearing, bool isOnlyShow) {
  itemId_ = itemId;
  sortIndex_ = sortIndex;
  const 道具表_Entity& item = NewConfig::data_Items().Items.At(itemId);
  const 道具皮肤表_Entity& property = ItemDataSystem::GetSkinProperty(itemId);
  picture->Show(itemId);
  text_name->SetText(item.ui_name);
  text_description->SetText(property.desc);
  text_property->SetText(PropertyText(property));
  text_charm->SetText(Concat(property.charmValue));
  img_charm->SetColour(ItemDataSystem::GetRarityColor(item.quality));
  // At most one of the two buttons shows: none in a display-only popup, otherwise the one that
  // fits whether the skin is worn.
  btn_select->SetActive(!isOnlyShow && !isWearing);
  btn_remove->SetActive(!isOnlyShow && isWearing);
  // Wear switches the circle on and leaves it on, so it has to be cleared for the next item.
  loadingCircle->SetActive(false);
}

// Puts the skin on. If it was won since the player entered the house, its models must be loaded first.
Routine StaffUI_ItemPopup::Wear() {
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(NewConfig::data_GamePlayAudios().穿上衣服);
  if (const std::vector<std::string> models = MissingModels(); !models.empty()) {
    // Hidden during the load, so that a second tap can't start another Wear.
    btn_select->SetActive(false);
    loadingCircle->SetActive(true);
    // The callback is empty because the loop below checks every frame whether the models have
    // arrived.
    Res::loadAddressableRes(models, [] {});
    while (!MissingModels().empty()) co_await NextFrame();
  }
  // Comes after the wait, so the wardrobe is told to dress the body only when no listed model is
  // missing.
  StaffView_MainUI::View_ChangeSkin->RefreshSkinItem(itemId_, sortIndex_);
  Object()->SetActive(false);
}

// Empty for a suit: its halves are loaded with the house.
std::vector<std::string> StaffUI_ItemPopup::MissingModels() const {
  const std::string stem =
      Concat(StaffGlobalData::ResPath().RolePartPath, "/", NewConfig::data_Items().Items.At(itemId_).url);
  std::vector<std::string> models;
  for (const char* ending : {".prefab", "_男.prefab", "_女.prefab"}) {
    const std::string path = stem + ending;
    // A skin has either one common model or one for each sex, so some of the three paths may not
    // exist. Only those in the path list count; otherwise Wear would wait for a file that never
    // comes.
    if (std::ranges::count(assetPathSO->pathList, path) > 0 && !Res::CheckRes(path)) models.push_back(path);
  }
  return models;
}

void StaffUI_ItemPopup::TakeOff() {
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().脱下衣服);
  // Takes the same path as Wear, with kNothing in place of an item. No model is needed, so there
  // is no wait.
  StaffView_MainUI::View_ChangeSkin->RefreshSkinItem(RoleSkinData::kNothing, sortIndex_);
  Object()->SetActive(false);
}

void StaffUI_ItemPopup::Close() {
  FeedBackManager::Instance()->ClickBtn();
  Object()->SetActive(false);
}
