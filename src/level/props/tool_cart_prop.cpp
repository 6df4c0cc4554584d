/*
 * Takes the tool cart through its cycle: it parks by the door, waits for a rider, is ridden until
 * its battery is flat, and is then parked again or hidden. CreateToolCart builds the cart and its
 * two areas on first use and reuses them afterwards. Timed phases run as routines whose handles
 * are kept, so that a change of phase can stop those that would go on acting on the cart. One side
 * button serves both offers: the cart while it waits, and a battery during the ride.
 */
#include "level/props/tool_cart_prop.h"

#include "engine/animation/animator.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/particles/effect_player.h"
#include "engine/physics/collider.h"
#include "engine/routines/tween.h"
#include "framework/vela/tools.h"
#include "level/game_manager.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/forecourt.h"
#include "level/plot/src_environment.h"
#include "level/props/prop_buff_manager.h"
#include "level/props/side_button_item.h"
#include "level/roles/cart_tools_logic.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/views/view_game_ui.h"
#include "level/work/base_step_class.h"
#include "state/global_data.h"
#include "state/instance_manager.h"
#include "state/save/game_data.h"
#include "state/step_facts.h"
#include "state/tables/new_config.h"

using enum EItemsType;
using namespace PropKinds;

namespace {

constexpr int kCartButton = 4;
constexpr Vec3 kBesideTheDoor{4, 0.01f, -4};  // from the door to the nearest edge of the tool cart's area
constexpr Vec3 kBoardBeside{-2.5f, 0, 0};
constexpr Vec3 kParkedTurn{0, -90, 0};
constexpr float kAppearSeconds = 0.8f, kAppearFxSeconds = 0.5f, kUnlockShowSeconds = 1.5f;
constexpr float kMountSeconds = 0.9f, kDismountSeconds = 0.5f, kFxSeconds = 1;
constexpr float kLastCallSeconds = 0.2f;  // just before it leaves, the waiting cart can't be taken
constexpr float kGoneSeconds = 0.1f;      // extra time after the cart's leaving clip
constexpr float kLowCharge = 0.2f;
constexpr char kLowChargeGlow[] = "进度条红色发光";

PropBuffManager& Props() { return *PropBuffManager::Instance(); }
PlayManager& Level() { return *PlayManager::instance; }
Src_PlayerControl& Player() { return *Level().player; }
bool IsRiding() { return Player().roleModel == ERoleModelType::ToolCart; }
bool AreBatteriesUnlocked() { return GameData::CurrLevel() >= RowOf(电池).unlock; }

void PlayFeedback(Ref<SceneObject> object) {
  if (auto* feedback = object->Get<engine::EffectPlayer>()) feedback->Play();
}

}  // namespace

SideButtonItem& ToolCartProp::CartButton() const { return *Props().gameUI->SideButtonItems.at(kCartButton); }
void ToolCartProp::OfferOnCartButton(EItemsType kind) {
  CartButton().Init_SingleItem(IdOf(kind), kCartButton);
}
void ToolCartProp::HideCartButton() { CartButton().UIShowOrHide(false); }

// The routines use these references across their waits, so they are stopped before the references
// are cleared. With toolCartObj null, the next CreateToolCart builds everything anew.
void ToolCartProp::ClearToolCart() {
  for (const RoutineHandle& routine : {appearance_, waiting_, battery_, boarding_}) routine.Stop();
  toolCartObj = cartTriggerObj = cartTimerObj = nullptr;
}

// Waiting

void ToolCartProp::InitToolCart(float progress) {
  // An existing cart is left as it is. The unlock level itself is excluded: with an unlock at 5,
  // this starts the cart from level 6 on, while TriggerOpenCam serves level 5.
  if (toolCartObj || GameData::CurrLevel() <= RowOf(工具车).unlock) return;
  CreateToolCart(true);
  StartWaiting();
}

void ToolCartProp::TriggerOpenCam() {
  CreateToolCart(true);
  appearance_ = StartRoutine(ShowUnlock());
}

// With isInit the trigger area opens at once, and the caller starts whatever follows. Without it
// the area stays closed until Reappear has shown the cart, and Reappear also starts the waiting
// time.
void ToolCartProp::CreateToolCart(bool isInit) {
  if (!toolCartObj) BuildCartAndItsPlace();
  cartTimerObj->SetActive(false);
  ParkCart();
  toolCartObj->SetActive(true);
  cart_->InitToolCart();
  // The end of an earlier wait may have switched this collider off.
  cartTriggerObj->Need<Collider>()->SetEnabled(true);
  cartTriggerObj->SetActive(isInit);
  appearance_.Stop();
  if (!isInit) appearance_ = StartRoutine(Reappear());
}

void ToolCartProp::BuildCartAndItsPlace() {
  cartTriggerObj = forecourt::CreateArea("工具车获得触发区域", kCartTrigger);
  areaInitScale = cartTriggerObj->LocalScale();
  const Vec3 size = forecourt::SizeOf(cartTriggerObj);
  // Moves from the area's nearest edge to its centre. With a depth of 2, the centre lies 5 units
  // from the door along z: 4 to the edge and 1 more.
  cartInitPos = forecourt::Door() + kBesideTheDoor - kForward * (size.z / 2);
  forecourt::MakeRoom(cartInitPos, size);
  cartTriggerObj->SetPosition(cartInitPos);

  cartTimerObj = forecourt::CreateArea("工具车触发区域_倒计时", kCartTrigger);
  cartTimerObj->SetPosition(cartInitPos + kBoardBeside);
  cartTimerObj->SetEulerAngles({0, 180, 0});
  cartTimerProgress = cartTimerObj->NeedInChildren("进度条")->Get<engine::Image>();
  cartTimerText = cartTimerObj->GetInChildren<engine::Text>(true);

  toolCartObj =
      InstanceManager::CreateObj(FormatText("{0}工具车_{1}.prefab", GlobalData::CartToolsModelPath, 1));
  // The parking turn is combined with the rotation the new cart has from its prefab, so this must
  // be read before anything else turns the cart.
  cartInitAngle = Euler(kParkedTurn) * toolCartObj->Rotation();
  cart_ = toolCartObj->NeedChild(0)->Get<CartToolsLogic>();
}

void ToolCartProp::ParkCart() {
  toolCartObj->SetParent(LayerManager::Instance()->StepTempLayer);
  toolCartObj->SetPosition(cartInitPos);
  toolCartObj->SetRotation(cartInitAngle);
}

Routine ToolCartProp::Appear() {
  cart_->cartObj->SetActive(true);
  cart_->liveParticleObj->SetActive(true);
  PlayFeedback(toolCartObj);
  co_await Seconds(kAppearSeconds);
  cartTriggerObj->SetActive(true);
  cart_->adTextObj->SetActive(true);
}

// The trigger area opens 0.8 seconds into the effect, and the countdown starts 0.5 seconds after
// that. A player who gets on in between stops this routine, so no countdown begins.
Routine ToolCartProp::Reappear() {
  co_await Appear();
  co_await Seconds(kAppearFxSeconds);
  cart_->liveParticleObj->SetActive(false);
  StartWaiting();
}

// Touch stays locked for the whole scene. The cart is hidden until the camera's transition time
// has passed, and only then appears. StartWaiting isn't called, so this cart has no countdown and
// its timer text is left blank.
Routine ToolCartProp::ShowUnlock() {
  GameManager::SetPlayerCanTouch(false);
  Level().cameraNode->SetToolsCartEnterObj(cart_->Vcam_ToolsCart);
  cart_->cartObj->SetActive(false);
  cartTriggerObj->SetActive(false);
  co_await Seconds(Level().cameraNode->lastVcamCatTime);
  cartTimerObj->SetActive(true);
  cartTimerText->SetText("");
  co_await Appear();
  co_await Seconds(kUnlockShowSeconds);
  cart_->liveParticleObj->SetActive(false);
  Level().cameraNode->ShowPlayerVcam(/*needTransition=*/true);
  OfferOnCartButton(工具车);
  GameManager::SetPlayerCanTouch(true);
}

// Stopping the old routine first keeps two countdowns from running on the same timer.
void ToolCartProp::StartWaiting() {
  waiting_.Stop();
  waiting_ = StartRoutine(WaitForRider());
}

Routine ToolCartProp::WaitForRider() {
  OfferOnCartButton(工具车);
  const Ref<Collider> reach = cartTriggerObj->Need<Collider>();
  const float total = NewConfig::CommonValue("truck_initial_time");
  // The loop has no step of its own, because time is taken off only after the player's first
  // action and while the cart's offer is closed. In other frames `remaining` keeps its value.
  for (float remaining = total; remaining > 0;) {
    if (GameManager::playerOperateOnce && !showCartUI) {
      cartTimerObj->SetActive(true);
      cartTimerProgress->SetFill(remaining / total);
      cartTimerText->SetText(Concat(RoundToInt(remaining)));
      CartButton().UpdateSideFill(remaining / total);
      remaining -= Time::FrameSeconds();
    }
    if (remaining <= kLastCallSeconds) {
      HideCartButton();
      reach->SetEnabled(false);
    }
    co_await NextFrame();
  }
  cartTriggerObj->SetActive(false);
  cartTimerObj->SetActive(false);
  auto* animator = cart_->RoleModel->Need<engine::Animator>();
  animator->SetTrigger("toolsCart_leave");
  // Waits for the length of the leaving clip and 0.1 seconds more, so that the cart isn't hidden
  // while it still moves.
  co_await Seconds(Tools::GetAnimatorLength(animator, "离场_车") + kGoneSeconds);
  // This stops waiting_, which is the very routine running here, so it has to be the last step.
  HideToolsCart();
}

// Puts the cart back to its parked state as well as hiding it. Tweens are ended before the
// position and scales are restored, as they could otherwise change them again. Both scales return
// to their first values, ready for the next CreateToolCart.
void ToolCartProp::HideToolsCart() {
  if (!toolCartObj) return;
  appearance_.Stop();
  waiting_.Stop();
  engine::KillTweens(toolCartObj.Get());
  ParkCart();
  for (const Ref<SceneObject> part : {toolCartObj, cartTriggerObj, cartTimerObj}) part->SetActive(false);
  cart_->RoleModel->SetLocalScale(cart_->initLocalScale);
  cartTriggerObj->SetLocalScale(areaInitScale);
  Props().OnCartPutAway();
}

// Riding

void ToolCartProp::UsingToolCart() {
  if (!toolCartObj || IsRiding()) return;
  // A countdown left running would end in HideToolsCart and take the cart away from under its
  // rider.
  for (const RoutineHandle& routine : {appearance_, waiting_, boarding_}) routine.Stop();
  if (const std::optional<int> room = Level().RoomOf(*Level().player)) Level().environment->Opaque(*room);

  SceneObject& rider = *Player().Object();
  // The player is moved to the cart, keeping his own height, and takes over its rotation. The cart
  // then becomes his child with no offset, so it keeps its place and direction on the ground when
  // he gets on.
  rider.SetPosition(Flat(toolCartObj->Position()) + kUp * rider.Position().y);
  rider.SetRotation(toolCartObj->Rotation());
  toolCartObj->SetActive(true);
  toolCartObj->SetParent(&rider);
  toolCartObj->SetLocalPosition(kZero);
  toolCartObj->SetLocalRotation(kNoRotation);

  // Resizes the player's own pool cleaner before the rope and the camera switch to the cart's.
  const bool upgradesFirst = StepFacts::Of(Level().currentStepType).tool == EToolsType::泳池清洁器;
  if (upgradesFirst) Player().InitUpgradeTools();
  Player().InitTools(ERoleModelType::ToolCart, cart_);
  if (!upgradesFirst) Player().InitUpgradeTools();
  Level().currentStepClass->UpgradeRoleAndToolCart();
  Player().playerMoveAndAnimatorController->Rest();

  cart_->cartObj->SetActive(true);
  cart_->roleObj->SetActive(true);
  for (const Ref<SceneObject> sign :
       {cartTriggerObj, cartTimerObj, cart_->adTextObj, cart_->remainTimeTextObj})
    sign->SetActive(false);
  boarding_ = StartRoutine(GetOn());
  battery_ = StartRoutine(DrainBattery());
}

// Touch is locked for the first 0.9 seconds only. The effect goes on for another second while the
// player can already drive.
Routine ToolCartProp::GetOn() {
  cart_->particleUpCartObj->SetActive(true);
  PlayFeedback(cart_->particleUpCartObj);
  GameManager::SetPlayerCanTouch(false);
  co_await Seconds(kMountSeconds);
  GameManager::SetPlayerCanTouch(true);
  co_await Seconds(kFxSeconds);
  cart_->particleUpCartObj->SetActive(false);
}

// A riding player gets off, and needShowCart decides whether the cart then waits again. If nobody
// is riding, false puts the waiting cart away and true changes nothing.
void ToolCartProp::UsingRole(bool needShowCart) {
  if (!toolCartObj) return;
  if (IsRiding()) {
    PutOnHisFeet();
    boarding_ = StartRoutine(GetOff(needShowCart));
  } else if (!needShowCart) {
    HideToolsCart();
  }
}

void ToolCartProp::EndRide() {
  if (toolCartObj && IsRiding()) PutOnHisFeet();
}

// The part of getting off that needs no waiting, shared by UsingRole and EndRide. The battery
// routine is stopped before HideBattery, since its next frame would set the icons and the glow
// again.
void ToolCartProp::PutOnHisFeet() {
  battery_.Stop();
  boarding_.Stop();
  Props().ClearPropBool(工具车);
  HideBattery();
  Player().InitTools(ERoleModelType::Role, nullptr);
  Player().InitUpgradeTools();
  Level().currentStepClass->UpgradeRoleAndToolCart();
  cart_->particleDownCartObj->SetActive(true);
  cart_->cartObj->SetActive(false);
}

Routine ToolCartProp::GetOff(bool needShowCart) {
  // The step and the animator are fetched before the first wait, so the whole routine works with
  // those that were current when the player got off.
  const Ref<BaseStepClass> step = Level().currentStepClass;
  const Ref<IKAnimatorController> driver = Player().playerMoveAndAnimatorController;
  GameManager::SetPlayerCanTouch(false);
  if (!step->isSuccess) driver->Rest();
  co_await Seconds(kDismountSeconds);
  if (!step->isSuccess) driver->PlayOut("appear");
  GameManager::SetPlayerCanTouch(true);
  // Until now the cart was still the player's child and would have followed him.
  toolCartObj->SetParent(LayerManager::Instance()->StepTempLayer);
  co_await Seconds(kFxSeconds);
  CreateToolCart(false);
  // CreateToolCart has just parked the cart and started Reappear; hiding it stops that routine
  // again, so no new offer is made.
  if (!needShowCart) HideToolsCart();
}

// The battery

Routine ToolCartProp::DrainBattery() {
  // The loop only reads carTotalTime, the riding time used so far. UseBatteryProp lengthens the
  // ride by lowering that value while the loop runs.
  const float full = RowOf(工具车).time;
  const float spareFrom = NumberOf(电池) / 100;
  const Ref<SceneObject> glow = Props().gameUI->FeelRoot->NeedChild(kLowChargeGlow);
  _batteryUnlock = AreBatteriesUnlocked();
  Props().gameUI->ShowBatteryUI(true);
  bool hasSpare = true;
  while (Player().carTotalTime < full) {
    const float charge = 1 - Player().carTotalTime / full;
    // If the battery's first number is 30, the offer comes at a charge of 0.3, which is after 42
    // of 60 seconds. hasSpare limits it to one per ride, even though UseBatteryProp sets
    // _batteryUnlock again.
    if (hasSpare && _batteryUnlock && charge <= spareFrom) {
      hasSpare = false;
      _batteryUnlock = false;
      Props().SpawnProp(IdOf(电池), /*isLevelUnlock=*/false);
      OfferOnCartButton(电池);
    }
    const bool isLow = charge <= kLowCharge;
    Props().gameUI->YellowBattery->Object()->SetActive(!isLow);
    Props().gameUI->RedBattery->Object()->SetActive(isLow);
    (isLow ? Props().gameUI->RedBattery : Props().gameUI->YellowBattery)->SetFill(charge);
    glow->SetActive(isLow);
    co_await NextFrame();
  }
  Props().TimeEnd(工具车, false);
}

// Withdraws both forms of the battery's offer, the side button and the prop on the floor, along
// with the charge display.
void ToolCartProp::HideBattery() {
  HideCartButton();
  Props().HidePropObj(EnumName(电池));
  Props().gameUI->FeelRoot->NeedChild(kLowChargeGlow)->SetActive(false);
  Props().gameUI->ShowBatteryUI(false);
}

// Gives back a percentage of the full riding time: with 60 seconds and a second number of 50, that
// is 30 seconds. After only 20 seconds of riding the result stops at 0, so the charge can't exceed
// full. Without a running battery nothing happens.
void ToolCartProp::UseBatteryProp() {
  if (!battery_.IsRunning()) return;
  const float seconds = RowOf(工具车).time * NumberOf(电池, 1) / 100;
  Player().carTotalTime = std::max(Player().carTotalTime - seconds, 0.0f);
  _batteryUnlock = AreBatteriesUnlocked();
}
