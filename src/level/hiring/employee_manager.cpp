/*
 * Offers workers for hire on areas in front of the door and adds the hired ones to the player's
 * team. Init builds the offers first and then one worker for each, because a worker is placed by
 * its area. When the player enters an area, a countdown starts; once it is full, the price is paid
 * and HireMan saves the hire and lets the worker join. An offer's index ties everything together:
 * the area, the worker, the worker's ID and the entry in the save. Changing the order of
 * unlockIDList would therefore give saved hires to other workers.
 */
#include "level/hiring/employee_manager.h"

#include "characters/staff_move_controller.h"
#include "characters/staff_touch_joystick.h"
#include "engine/animation/animator.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/collider.h"
#include "framework/tessel/format.h"
#include "framework/vela/event_util.h"
#include "level/gold_manager.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/forecourt.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_player_control.h"
#include "level/work/place_furniture/diamond_stage.h"
#include "state/ad_manager.h"
#include "state/game_config.h"
#include "state/global_data.h"
#include "state/instance_manager.h"
#include "state/role_data.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"
#include "views/payment.h"

using CostType = EmployeeManager::CostType;
using Offer = EmployeeManager::Offer;

namespace {

constexpr char kFree[] = "免费", kLoading[] = "video_loading";
constexpr char kAdvertPlacement[] = "Hire_Employee";
constexpr int kFirstRoleId = 11;  // the first worker for hire; the friend has ID 1

constexpr float kLeftOfDoor = 2, kBeforeDoor = 4, kGap = 0.5f, kAboveFloor = 0.01f;
constexpr float kBeforeDoorInVideo = 1, kGapInVideo = 0.2f;
// How far the worker is from the area. Any further away, the worker would stand in the fence.
constexpr float kBehindArea = 0.1f;
constexpr float kSettleSeconds = 0.5f;
constexpr Color kUnaffordable{1, 0, 0};

Src_PlayerControl& Player() { return *PlayManager::instance->player; }
bool IsStickHeld() { return StaffTouchJoystick::CurrentRatio() > 0; }
bool IsHired(int index) { return std::ranges::count(GameData::HiredEmployee(), index) > 0; }

Vec3 PlaceOfArea(int index, Vec3 size) {
  using enum EnumGameStepType;
  const Vec3 corner = forecourt::Door() + Vec3(-kLeftOfDoor, kAboveFloor, 0);
  const EnumGameStepType step = PlayManager::instance->currentStepType;
  const auto k = static_cast<float>(index);
  if (GameConfig::instance->buildType == EBuildType::Video && step != 铺地板 && step != 放家具)
    return corner - Vec3((size.x + kGapInVideo) * k, 0, kBeforeDoorInVideo + size.x / 2);
  // Areas run to the left of the corner, each placed by its centre. With a width of 2, the centres
  // are 1 and 3.5 from the corner, which leaves the gap of 0.5 between their edges.
  return corner - Vec3(size.x / 2 + (size.x + kGap) * k, 0, kBeforeDoor + size.z / 2);
}

bool CanPay(const Offer& offer) {
  if (offer.costType == CostType::Coin) return GoldManager::instance->CanEmploy(offer.price);
  // An advert costs nothing from the save, so it can always be paid here; whether one is loaded is
  // handled by the area's collider.
  return offer.costType == CostType::Advert || offer.price <= DiamondStage::SpendableDiamonds();
}

void StopShaking(const Offer& offer) {
  offer.priceAnimator->SetEnabled(false);
  // Switching the animator off leaves the label at whatever angle it had reached, so it is turned
  // straight by hand.
  offer.priceAnimator->Object()->SetLocalRotation(kNoRotation);
}

void HideAdLoadObj2(const Offer& offer, bool hasAd) {
  const SceneObject* panel = offer.area->NeedChild(0);
  panel->NeedChild(kLoading)->SetActive(!hasAd);
  panel->NeedChild(kFree)->SetActive(hasAd);
  // Without a loaded advert the collider is off, so the player can't start a countdown that has no
  // advert to show.
  offer.area->Need<Collider>()->SetEnabled(hasAd);
}

void GiveNumbers(Src_PlayerControl& employee, const 员工属性表_Entity& row) {
  const float animateRatio = NewConfig::data_commonConfig().baseAnimateRatio;
  // The working speed comes from the step and is the same for each worker; walking speed and
  // capacity come from the worker's own row. The last argument of each call scales with the speed,
  // to keep the animation in pace.
  const float working = RoleData::stepData->workSpeed_ai();
  IKAnimatorController& driver = *employee.playerMoveAndAnimatorController;
  driver.InitBaseSpeed(row.speed, RoleData::baseTurnSpeed(), row.speed * animateRatio);
  driver.InitHandedSpeed(row.speed, RoleData::nonWorkTurnSpeed(), row.speed * animateRatio);
  driver.InitWorkSpeed(working, RoleData::workTurnSpeed(), working * animateRatio);
  employee.capacity = row.capacity;
}

}  // namespace

// Setting up

void EmployeeManager::Init() {
  Clear();
  unlockIDList.clear();
  for (const HireData& hire : *RoleData::hireData) {
    if (hire.cost() != 0) unlockIDList.push_back(hire.id);
  }
  // Below the unlock level the offers stay empty, so no areas or workers are created, not even for
  // hires in the save.
  if (NewConfig::CommonValue("hr_unlock") > GameData::CurrLevel()) return;
  ShowHireTrigger();
  CreateEmployeeWaitList();
}

void EmployeeManager::ShowHireTrigger() {
  Clear();
  for (int k = 0; k < totalEmployeeCount(); ++k) offers.push_back(CreateOffer(unlockIDList[k], k));
  // Remembered because Clear has to remove the callback under the same key, and the current player
  // may be another object by then.
  listener_ = &Player();
  AdManager::AdLoadHandler->Add(listener_, [this](bool hasAd) { AdLoadCbk(hasAd); });
  // Sets the advert areas to the present state at once, instead of leaving them as created until
  // the next callback.
  AdLoadCbk(AdManager::IsRewardReady);
}

Offer EmployeeManager::CreateOffer(int row, int index) {
  const std::string& type = NewConfig::data_Hire().Hire.At(row).cost_type;
  // A cost type other than these two is treated as coins.
  const bool isAdvert = type == "ad", isDiamond = type == "diamond";
  SceneObject* area = forecourt::CreateArea("雇佣触发区域", kTrigger);
  const SceneObject* panel = area->NeedChild(0);
  SceneObject* label = panel->NeedChild(isAdvert ? kFree : isDiamond ? "钻石" : "价格");
  label->SetActive(true);
  const Offer offer{.row = row,
                    .costType = isAdvert    ? CostType::Advert
                                : isDiamond ? CostType::Diamond
                                            : CostType::Coin,
                    .price = HireData{row}.cost(),
                    .area = area,
                    .progressBar = panel->NeedChild("进度条")->Need<engine::Image>(),
                    .priceAnimator = label->Get<engine::Animator>(),
                    .priceTM = label->GetInChildren<engine::Text>(true)};
  // Checked here because later code uses both without a test. It fails at set-up, with a message
  // that names the prefab.
  if (!offer.priceAnimator || !offer.priceTM) throw std::runtime_error("雇佣触发区域 预制体 结构不正确");
  offer.priceTM->SetText(isAdvert ? "FREE" : Format::numToKMB(offer.price));
  StopShaking(offer);

  hireTriggerSize = forecourt::SizeOf(area);
  area->SetPosition(PlaceOfArea(index, hireTriggerSize));
  // A hired worker's area is only hidden. Its offer stays in the list, so the indices don't shift
  // and the worker can still be placed by it.
  area->SetActive(!IsHired(index));
  if (area->IsActiveSelf()) forecourt::MakeRoom(area->Position(), hireTriggerSize + kGap);
  return offer;
}

void EmployeeManager::CreateEmployeeWaitList() {
  for (int k = 0; k < std::ssize(offers); ++k) {
    Offer& offer = offers[k];
    offer.progressBar->SetFill(0);
    // Model files count from 1 and offers from 0: offer 0 gets model 1 and ID 11.
    offer.employee = CreateEmployee(k + 1);
    offer.employee->ID = kFirstRoleId + k;
    offer.employee->Init();
    // Half the area's depth brings the worker to its edge, and kBehindArea a little beyond. With a
    // depth of 2, that is 1.1 from the centre.
    offer.employee->InitPosition(offer.area->Position() + kForward * (hireTriggerSize.z / 2 + kBehindArea));
    offer.employee->Object()->SetRotation(LookRotation(-kForward));
    // Workers from the save start beside the player, while one hired during the level joins from
    // where it stands.
    if (IsHired(k)) Join(k, /*besidePlayer=*/true);
  }
}

Src_PlayerControl* EmployeeManager::CreateEmployee(int id) {
  const std::string path = id < 0 ? Concat(GlobalData::RoleModelPath, "人物_1.prefab")
                                  : FormatText("{0}雇员_{1}.prefab", GlobalData::RoleModelPath, id);
  return InstanceManager::CreateObj(path, LayerManager::Instance()->RopeLayer)
      ->NeedInChildren<Src_PlayerControl>();
}

void EmployeeManager::Clear() {
  // The countdown and the callback both work on offers, so they are stopped before the list is
  // emptied.
  StopHireCortoniue();
  if (listener_) AdManager::AdLoadHandler->Remove(listener_);
  offers.clear();
}

// The areas

int EmployeeManager::IndexOf(const Collider* trigger) const {
  for (int k = 0; k < std::ssize(offers); ++k) {
    if (offers[k].area.Get() == trigger->Object()) return k;
  }
  // The handlers take -1 to mean that the trigger isn't a hiring area, and ignore it.
  return -1;
}

void EmployeeManager::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  const int index = IndexOf(other);
  if (index == -1 || !role->IsLevelPlayer()) return;
  lastTriggerEnterIndex = index;
  // Stops the countdown of the area entered before, so only one runs at a time.
  refreshRemainTimeRoutine.Stop();
  refreshRemainTimeRoutine = role->StartRoutine(RefreshRemainTime(index));
  if (!CanPay(offers[index])) offers[index].priceAnimator->SetEnabled(true);
}

void EmployeeManager::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  const int index = IndexOf(other);
  if (index == -1) return;
  StopShaking(offers[index]);
  if (!role->IsLevelPlayer()) return;
  offers[index].progressBar->SetFill(0);
  // The player can enter a second area before leaving the first. The exit from the first then
  // mustn't stop the countdown that the second has started.
  if (index == lastTriggerEnterIndex) refreshRemainTimeRoutine.Stop();
}

void EmployeeManager::SelfUpdate() {
  for (const Offer& offer : offers) {
    // Advert offers have no price to compare; AdLoadCbk looks after them.
    if (!offer.area || !offer.area->IsActiveSelf() || offer.costType == CostType::Advert) continue;
    const bool canPay = CanPay(offer);
    offer.priceTM->SetColour(canPay ? Color{} : kUnaffordable);
    // Money can arrive while the player stands in the area, so the shaking ends as soon as the
    // price can be paid.
    if (canPay && offer.priceAnimator->IsEnabled()) StopShaking(offer);
  }
}

void EmployeeManager::AdLoadCbk(bool hasAd) {
  for (const Offer& offer : offers) {
    if (offer.area && offer.costType == CostType::Advert) HideAdLoadObj2(offer, hasAd);
  }
}

// Hiring

Routine EmployeeManager::RefreshRemainTime(int index) {
  // A copy, because the list may be emptied or rebuilt while the routine waits, and a reference
  // into it would then dangle.
  const Offer offer = Instance()->offers[index];
  co_await Until([] { return !IsStickHeld(); });
  co_await Seconds(kSettleSeconds);
  if (!CanPay(offer)) co_return;

  const float seconds = NewConfig::CommonValue("hire_time");
  for (float t = 0; t < seconds;) {
    // Moving the stick only pauses the bar. It goes on from the same point when the stick is
    // released, and starts again from 0 only after the area has been left.
    if (!IsStickHeld()) t += Time::FrameSeconds();
    offer.progressBar->SetFill(t / seconds);
    co_await NextFrame();
  }
  offer.progressBar->SetFill(0);
  if (!CanPay(offer)) co_return;  // the money was spent while the bar filled

  if (offer.costType == CostType::Advert) {
    // Each attempt is a payment of its own, because an earlier one may still be waiting for its advert.
    Payment::ByAdvert(kAdvertPlacement, [index] { Instance()->HireMan(index); });
    co_return;
  }
  if (offer.costType == CostType::Coin) {
    GoldManager::instance->Consume(offer.price);
  } else {
    DiamondStage::SpendDiamonds(offer.price);
  }
  Instance()->HireMan(index);
}

void EmployeeManager::HireMan(int index) {
  // A late advert can report a worker who has already been hired. Returning here keeps the worker
  // from being saved and added twice.
  if (IsHired(index)) return;
  // Saved before the check below, so a hire that was paid for is kept even if the level has no
  // such worker now.
  GameData::HireEmployee(index);
  if (index >= std::ssize(offers) || !offers[index].employee) return;  // the worker appears in the next level
  offers.at(index).area->SetActive(false);
  refreshRemainTimeRoutine.Stop();
  Join(index, /*besidePlayer=*/false);
}

void EmployeeManager::Join(int index, bool besidePlayer) {
  Src_PlayerControl* employee = &*offers[index].employee;
  employee->MoveCtr()->Controller()->SetEnabled(true);
  Player().AddEmployee(employee, kFirstRoleId + index, besidePlayer, ERelationship::Employee);
  // The numbers are set before the event goes out, so its listeners get a worker who already has a
  // speed and a capacity.
  GiveNumbers(*employee, NewConfig::data_Hire().Hire.At(offers[index].row));
  EventUtil::DispatchEvent("Player_Add_Employee", {employee});
}
