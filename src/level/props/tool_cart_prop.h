#pragma once

#include "level/props/prop_kinds.h"

class CartToolsLogic;
class SideButtonItem;
namespace engine {
class Text;
}

// The tool cart. It waits by the door for a while. A player who gets on can ride until the battery is flat.
// PropBuffManager adds it and shows its offer.
class ToolCartProp : public Component {
 public:
  static constexpr std::string_view kCartTrigger = "工具车获得触发区域";

  Ref<SceneObject> toolCartObj, cartTriggerObj, cartTimerObj;
  bool showCartUI = false;  // the cart's offer is open; this pauses its waiting time

  void InitToolCart(float progress);  // for all days after the cart was unlocked
  void TriggerOpenCam();              // for the day it is unlocked: the camera shows it, and it waits all day
  void CreateToolCart(bool isInit);   // without isInit it appears with an effect
  void UsingToolCart();
  void UsingRole(bool needShowCart);  // the player gets off
  void EndRide();                     // gets the player off at once, for the finale
  void HideToolsCart();
  void UseBatteryProp();
  void HideCartButton();  // the side button that the cart shares with its battery
  void ClearToolCart();

 private:
  SideButtonItem& CartButton() const;
  void OfferOnCartButton(EItemsType kind);
  void BuildCartAndItsPlace();
  void ParkCart();
  Routine Appear();
  Routine Reappear();
  Routine ShowUnlock();
  void StartWaiting();
  Routine WaitForRider();
  Routine GetOn();
  void PutOnHisFeet();
  Routine GetOff(bool needShowCart);
  Routine DrainBattery();
  void HideBattery();

  Ref<CartToolsLogic> cart_;
  Ref<engine::Image> cartTimerProgress;
  Ref<engine::Text> cartTimerText;
  Vec3 cartInitPos{};
  Quat cartInitAngle = kNoRotation;
  Vec3 areaInitScale = kOne;
  bool _batteryUnlock = false;  // a battery may still be offered
  RoutineHandle appearance_, waiting_, boarding_, battery_;
};
