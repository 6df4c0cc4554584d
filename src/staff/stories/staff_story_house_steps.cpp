// The story steps for a new house: its key, and its first piece of furniture.

#include "engine/assets/template.h"
#include "engine/interface/button.h"
#include "framework/tessel/event_system.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "staff/house/staff_door.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_scene.h"
#include "staff/house/story_roof.h"
#include "staff/stories/staff_story_base.h"
#include "staff/stories/staff_view_guide.h"
#include "staff/views/staff_ui_furniture_node.h"
#include "staff/views/staff_view_furniture_choose.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"

namespace {

constexpr float kDoorParticleSeconds = 3;
constexpr float kFingerDelay = 0.1f;

Ref<StaffView_FurnitureChoose> Choice() { return StaffView_MainUI::View_FurnitureChoose; }

// btn_money gets the finger only while it is switched on. A card without it, or with it hidden,
// falls back to btn_select.
Ref<SceneObject> ButtonOf(const Staff_IFurnitureNode& card) {
  return card.btn_money && card.btn_money->IsActiveSelf() ? card.btn_money : card.btn_select;
}

// Returns the card that the player previews, or the first card if there is no preview yet.
const Staff_IFurnitureNode& PreviewedCard() {
  const std::vector<Staff_IFurnitureNode*> cards = Choice()->chooseListInterface();
  const auto previewed = std::ranges::find_if(
      cards, [](const Staff_IFurnitureNode* card) { return card->img_bg_preview->IsActiveSelf(); });
  // at(0) throws on an empty list, so this may only be called while the choice shows at least one
  // card.
  return previewed == cards.end() ? *cards.at(0) : **previewed;
}

}  // namespace

Routine StaffStoryBase::KeyAndDoor(std::shared_ptr<Template> templateKey,
                                   std::shared_ptr<Template> templateDoorParticle) {
  const Ref<SceneObject> house = House()->houseTrans, keyhole = house->NeedInChildren("Door");
  co_await CameraTo(keyhole->Position());

  // This layer may be hidden, but Guide moves the key into its own view.
  const Ref<SceneObject> ui_key = Copy(templateKey, StaffView_MainUI::TempUILayer);
  // Registered before the wait in Guide, so that a story stopped while the key is on screen
  // removes the key too.
  OnClear([ui_key] { Destroy(ui_key); });
  // The screen position depends on the camera, so it is worked out only after CameraTo has ended.
  // Taken earlier, it would put the key away from the keyhole.
  ui_key->SetPosition(UI::WorldPosConvertToScreenPos(keyhole->Position()));
  Tools::AddButtonEvent(ui_key, [] { FeedBackManager::Instance()->ClickBtn(); });
  co_await Guide(ui_key);
  Destroy(ui_key);

  const Ref<StaffDoor> door = house->NeedContaining("交互_开关门_大门")->Need<StaffDoor>();
  const Ref<SceneObject> sparkle = Copy(templateDoorParticle, door->Object()->NeedChild("美术根节点"));
  // The script doesn't wait for these 3 seconds. The door and the roof open and the camera goes
  // back while the particles may still play.
  Delay(door, kDoorParticleSeconds, [sparkle] { Destroy(sparkle); });
  door->ForceOpenDoor(true);
  Roof()->Open();
  House()->rectRoomLockParent->SetActive(true);
  co_await CameraBack();
}

// Sets the flag that GuideFirstPurchase waits for, whichever way the choice was opened.
void StaffStoryBase::TryShowChooseList() {
  hasChoiceOpened_ = true;
  Choice()->btn_close->Object()->SetActive(false);
  Choice()->bg->SetActive(false);
}

Routine StaffStoryBase::GuideFirstPurchase(bool byTip) {
  const Ref<StaffRoom> room = House()->rooms.at(0);
  // The same index picks the furniture group and answers whether it is bought. If its first
  // unbought piece costs 80, a player with 80 gold goes on, and one with 79 leaves the routine
  // before there is anything to undo.
  const int index = room->GetFirstShowFurnitureTip().index;
  const Ref<StaffFurnitureNode> group = room->StaffFurnitureNodes().at(index);
  // The choice can't be left without a purchase, so it must not open for a player who can't afford one.
  if (room->IsBought(index) || group->GetFirstUnBuyCost() > GameData::CurrGold()) co_return;

  EventSystem::AddEvent(this);
  // The normal path gives the tip button back further down. This covers a story that is stopped
  // while the button is still lent.
  OnClear([this, group] {
    EventSystem::RemoveEvent(this);
    group->RevertTipBtn();
  });
  const Ref<StaffView_Guide> guide = StaffView_Guide::Instance();
  if (byTip) {
    co_await CameraTo(group->UI3DBuyTrans->Position());
    // Automatic ending is off, so the guide is ended by ExitGuide below, once the choice has
    // really opened.
    guide->ShowForceGuide(&*Ref(group->LendTip()))->SetAutoEndGuide(false);
  } else {
    StaffView_MainUI::Instance()->ShowFurnitureChoose(room->RoomId(), index, group->SubFurnitureCount(),
                                                      group->GroupName(), group->GetBuyFurnitureNameArray());
  }
  co_await Until([this] { return hasChoiceOpened_; });
  guide->ExitGuide();
  group->RevertTipBtn();

  co_await Seconds(kFingerDelay);
  Ref<SceneObject> shown;
  while (Choice()->IsChoosing()) {  // any button may end the choice
    const Ref<SceneObject> button = ButtonOf(PreviewedCard());
    // Points again only when the target changes, for example when the player previews another
    // card. `shown` starts empty, so the first pass sets the finger.
    if (button != shown) {
      shown = button;
      guide->PointAt(button);
    }
    // Hands control back to the game. Without it the loop would never let the player's tap
    // through.
    co_await NextFrame();
  }
  guide->ExitGuide();
}
