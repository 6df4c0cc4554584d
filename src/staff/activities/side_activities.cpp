/*
 * Gives the rest of the game plain functions and looks up the component that does the work at each
 * call, so callers hold no reference to it. SceneAnimal and WaterPlant calls are passed on, some
 * only while isAffect is set. A purchase of furniture is first checked against the group's state,
 * and the SDK is notified after a delay. LoadedIntoCache turns the callback of a resource load
 * into something that a routine can await.
 */
#include "staff/activities/side_activities.h"

#include "engine/assets/describe.h"
#include "framework/const_strings.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/res.h"
#include "sdk/sdk_wrap.h"
#include "staff/activities/scene_animal_behaviour.h"
#include "staff/activities/water_plant_behaviour.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"

using MetaHandler::BuyNoAdFurn;
using MetaHandler::SceneAnimal;
using MetaHandler::WaterPlant;

namespace {

constexpr int kAdvertVariant = 3;  // the variant that is paid for with an advert
constexpr std::string_view kTutorialGroup = "house1_客厅_地板";
constexpr float kPurchaseEffectSeconds = 1.5f;

Ref<SceneAnimalBehaviour> Animals() { return LaunchComs::GetCom<SceneAnimalBehaviour>(); }

}  // namespace

void SceneAnimal::Sender::Init() { Animals()->Init(); }

void SceneAnimal::Sender::SelectFurnScr(StaffFurnitureNode* scr) {
  if (!Animals()->isAffect) return;
  // A node that belongs to no kind of animal gives an empty optional and is ignored.
  if (const std::optional<Kind> kind = Animals()->GetTypeFromScrFurnNode(scr))
    Animals()->ChangeFurnAnimal(*kind, scr->usingIndex());
}

void SceneAnimal::Sender::EnterOrExitRoom(int roomId, bool isEnter) {
  if (Animals()->isAffect) Animals()->EnterOrExitRoom(roomId, isEnter);
}

void SceneAnimal::Sender::CanShowGuideArrow() { Animals()->CheckShowGuideArrow(); }

void WaterPlant::Sender::Init() { LaunchComs::GetCom<WaterPlantBehaviour>()->Init(); }

void BuyNoAdFurn::Sender::BuyFurn(int roomId, int groupIndex, int idx) {
  LaunchComs::GetCom<BuyNoAdFurnBehaviour>()->BuyFurn(roomId, groupIndex, idx);
}

void BuyNoAdFurnBehaviour::Describe(Type<BuyNoAdFurnBehaviour>& type) {
  type.LaunchIn(ConstSceneName::Staff_MainScene);
}
DESCRIBED(BuyNoAdFurnBehaviour);

void BuyNoAdFurnBehaviour::BuyFurn(int roomId, int groupIndex, int idx) {
  if (idx == kAdvertVariant) return;
  const Ref<StaffRoom> room = StaffManager::Instance()->GetRoomByRoomId(roomId);
  const Ref<StaffFurnitureNode> group = room->StaffFurnitureNodes().at(groupIndex);
  // GetFurnitureStatue(1) must still be Lock, so this has to run before the purchase changes that
  // status. Afterwards the same call would return here.
  if (group->Object()->name == kTutorialGroup || group->GetFurnitureStatue(1) != EFurnitureStatue::Lock)
    return;
  // The lambda captures nothing, so it needs neither the room nor the group to exist 1.5 seconds
  // later.
  Delay(this, kPurchaseEffectSeconds, [] {
    Log("Play BuyFurnAd");
    SdkWrap::NotifyUiTriggerPoint();
  });
}

// Takes the key by value, because a coroutine keeps its own copy of a parameter but not of what a
// reference refers to.
Routine LoadedIntoCache(std::string key) {
  const auto isDone = std::make_shared<bool>();  // the load may outlive this routine
  Res::loadAddressableRes(key, [isDone] { *isDone = true; });
  co_await Until([&] { return *isDone; });
}
