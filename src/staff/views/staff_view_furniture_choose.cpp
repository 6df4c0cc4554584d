/*
 * Runs the choice of a variant for one furniture group, from opening the view to giving back the
 * camera and the HUD. Show stores the room and group, takes hold of the HUD and deals one card for
 * each variant offered. Close undoes the preview and calls DelayHide, which plays the closing
 * animation and asks the main UI to hide the view later. Hide ends the view at once and restores
 * whatever DelayHide has not yet handed on. Init must run before the first Show, which needs the
 * animator it finds.
 */
#include "staff/views/staff_view_furniture_choose.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/text.h"
#include "framework/tessel/event_system.h"
#include "framework/vela/tools.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/views/staff_ui_furniture_node.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/game_config.h"
#include "state/save/saved_amount.h"
#include "state/staff_global_data.h"
#include "state/tables/staff_excel_config.h"

namespace {

// DealCards reads costs and coins from arrays of three table columns, so a higher limit needs more
// columns there too.
constexpr int kMaxCards = 3;
constexpr int kHouseWithOneStyle = 4;
constexpr float kBackdropDelay = 0.5f;  // so that the tap that opens this view can't close it
constexpr float kCloseSeconds = 0.5f;

// House 4 uses the default folder even for players in group B.
const std::string& IconFolder(int houseId) {
  const bool styleB =
      *ABTestSetting::FurnitureStyle == FurnitureStyleGroup::B && houseId != kHouseWithOneStyle;
  return styleB ? StaffGlobalData::ResPath().FurnitureBIconPath
                : StaffGlobalData::ResPath().FurnitureIconPath;
}

// Returns the name of the piece. Places without a floor, such as gardens, only number their beds and trees,
// so for those it returns the name of the whole place.
std::string TitleOf(int houseId, const std::string& groupName) {
  // Splits at the last underscore: "客厅_沙发" gives the room "客厅" and the piece "沙发". If the house
  // has a "客厅_地板", the title is "沙发". A name without an underscore is used whole for both parts.
  const size_t beforePiece = groupName.rfind('_');
  const std::string room = groupName.substr(0, beforePiece);
  if (StaffExcelConfig::GetMetaFurnitureByName(houseId, room + "_地板"))
    return groupName.substr(beforePiece + 1);
  return StaffExcelConfig::ArtNameConvertToConfigName(room);
}

}  // namespace

void StaffView_FurnitureChoose::Describe(Type<StaffView_FurnitureChoose>& type) {
  using View = StaffView_FurnitureChoose;
  type.Fields<&View::chooseList, &View::btn_close, &View::bg, &View::shield, &View::txt_title>();
  type.Receives(StaffEventName::On_Refresh_Money, &View::RefreshBtn);
}
DESCRIBED(StaffView_FurnitureChoose);

// Changes of the money reach RefreshBtn only while the view is enabled.
void StaffView_FurnitureChoose::OnEnable() { EventSystem::AddEvent(this); }
void StaffView_FurnitureChoose::OnDisable() { EventSystem::RemoveEvent(this); }

void StaffView_FurnitureChoose::Init() {
  Object()->SetActive(false);
  Tools::AddButtonEvent(btn_close->Object(), [this] { Close(); });
  Tools::AddButtonEvent(bg, [this] { Close(); }, Tools::Transition::None);
  _animator = GetInChildren<engine::Animator>(true);
  for (const Ref<SceneObject>& cover : {bg, shield}) cover->Add<StaffNotCanOperate>();
}

Ref<StaffRoom> StaffView_FurnitureChoose::Room() const {
  return StaffManager::Instance()->GetRoomByRoomId(_roomId);
}

std::vector<Staff_IFurnitureNode*> StaffView_FurnitureChoose::chooseListInterface() const {
  std::vector<Staff_IFurnitureNode*> cards;
  for (const Ref<SceneObject> card : chooseList) {
    // Cards left over from a group with more variants are inactive and still hold that group's
    // data, so they are skipped.
    if (card->IsActiveSelf()) cards.push_back(card->Need<Staff_IFurnitureNode>());
  }
  return cards;
}

void StaffView_FurnitureChoose::Show(int roomId, int furnitureGroupIndex, int count,
                                     const std::string& groupName,
                                     const std::vector<std::string>& furnitureNameList) {
  _roomId = roomId;
  _furnitureGroupIndex = furnitureGroupIndex;
  _houseId = StaffManager::Instance()->houseId;
  _furnitureData = StaffExcelConfig::GetMetaFurnitureByName(_houseId, groupName);
  hud_ = StaffView_MainUI::Instance()->StartUnlockRoom();
  expState = 0;
  isChoosing_ = true;
  // A hide still pending from the previous closing would otherwise close the view that is being
  // opened now.
  pendingHide_.Stop();

  Object()->SetActive(true);
  bg->SetActive(true);
  shield->SetActive(false);
  txt_title->SetText(TitleOf(_houseId, groupName));
  Tools::PlayTriggerAni(_animator, "Open");

  // A player who has just paid for the group must take one of its variants.
  const bool mayClose =
      chooseList.at(0)->Get<StaffUI_FurnitureNode>() || Room()->IsBought(furnitureGroupIndex);
  // With cards of the other kind, the close button appears only once the group is bought.
  btn_close->Object()->SetActive(mayClose);
  bg->Need<engine::Button>()->SetInteractable(false);
  if (mayClose) Delay(this, kBackdropDelay, [this] { bg->Need<engine::Button>()->SetInteractable(true); });
  // `count` is one higher than the number of variants: 3 gives two cards, 4 gives three, and 5
  // still gives three.
  DealCards(std::min(count - 1, kMaxCards), furnitureNameList);
}

void StaffView_FurnitureChoose::DealCards(int count, const std::vector<std::string>& furnitureNameList) {
  // The first card serves as the template, so chooseList must not be empty. Copies are kept and
  // reused for later groups.
  while (std::ssize(chooseList) < count)
    chooseList.push_back(Copy(chooseList.at(0), chooseList.at(0)->Parent()));

  // Show must have found a table row for the group before the cards are dealt.
  const meta家具表_Entity& row = *_furnitureData;
  const std::string* costs[] = {&row.cost1, &row.cost2, &row.cost3};
  const std::string* coins[] = {&row.get_skillCoin1, &row.get_skillCoin2, &row.get_skillCoin3};
  for (int i = 0; i < std::ssize(chooseList); i++) {
    chooseList[i]->SetActive(i < count);
    if (i >= count) continue;
    Staff_IFurnitureNode* card = chooseList[i]->Need<Staff_IFurnitureNode>();
    // Variants count from 1 while the arrays count from 0: the first card is variant 1 and takes
    // cost1 and get_skillCoin1.
    card->Init(_roomId, _furnitureGroupIndex, i + 1);
    card->SetCostMoney(ParseAmount(*costs[i]), *coins[i]);
    // A list shorter than the number of cards gives an empty name instead of a read past its end.
    const std::string name = i < std::ssize(furnitureNameList) ? furnitureNameList[i] : "";
    const std::string path = Concat(IconFolder(_houseId), "/", name, ".png");
    Log("icon path: ", path);
    card->SetIcon(path);
  }
}

void StaffView_FurnitureChoose::RefreshPreviewBg(int curPreviewIndex) {
  for (Staff_IFurnitureNode* card : chooseListInterface()) card->RefreshPreviewBg(curPreviewIndex);
}

void StaffView_FurnitureChoose::RefreshBtn() {
  for (Staff_IFurnitureNode* card : chooseListInterface()) card->RefreshBtn();
}

void StaffView_FurnitureChoose::Close() {
  if (!isChoosing_) return;
  Log("Furniture Close roomId:", _roomId, ", Group:", _furnitureGroupIndex);
  // Must come before DelayHide, which clears isChoosing_ and starts the camera's way back.
  Room()->Cancel(_furnitureGroupIndex);
  Room()->HideTip(_furnitureGroupIndex);
  DelayHide(kCloseSeconds);
}

void StaffView_FurnitureChoose::DelayHide(float t) {
  // Cleared first, so that a further Close during the animation does nothing.
  isChoosing_ = false;
  Tools::PlayTriggerAni(_animator, "Close");
  // On this path hud_ is still held, which tells Hide to restore the camera and the HUD itself.
  if (t <= 0) return StaffView_MainUI::Instance()->HideFurnitureChoose();

  btn_close->Object()->SetActive(false);
  bg->SetActive(false);
  shield->SetActive(true);
  if (expState == StaffRoom::kOpenedRoom) {
    hud_.Release();  // while the new room is shown, StaffScene hides the HUD and moves the camera
  } else {
    // The hold moves into the callback, so the HUD comes back only when the camera does. hud_ is
    // left empty, so Hide won't restore things a second time, and a new Show can take its own hold
    // meanwhile.
    StaffVirtualCameraManager::UnActiveLookFurniture([hud = std::exchange(hud_, {})] { hud.Release(); },
                                                     /*canNotOperate=*/false);
  }
  // The handle is kept so that Show can stop this hide if the view is opened again within the
  // delay.
  pendingHide_ = Delay(this, t, [] { StaffView_MainUI::Instance()->HideFurnitureChoose(); });
}

void StaffView_FurnitureChoose::Hide() {
  isChoosing_ = false;
  Object()->SetActive(false);
  // Without a purchase nothing is charged, so the currency bar gets back what it had deducted.
  Room()->StaffFurnitureNodes().at(_furnitureGroupIndex)->ReturnUnchargedGold();
  // An empty hold means that DelayHide has already dealt with the HUD and the camera. Otherwise
  // the view was cut off during a choice, or closed without a delay, and the rest is done here.
  if (!hud_.IsHeld()) return;
  Room()->Cancel(_furnitureGroupIndex);
  StaffVirtualCameraManager::UnActiveLookFurniture({}, /*canNotOperate=*/false);
  hud_.Release();
}
