#pragma once

#include "framework/vela/singleton.h"
#include "level/props/prop_kinds.h"

class CartToolsLogic;
class SideButtonItem;
class Src_BaseRoleControl;
class View_GameUI;
class View_PropsUI;
namespace engine {
class Text;
}

// Props turn up on the floor one after the other, and give a reward or a boost for a time. No level starts
// their cycle or places the tool cart at present, so none is ever active. Whoever does sets the three
// references first, and loads the label "props".
class PropBuffManager : public SingletonBehaviour<PropBuffManager> {
 public:
  static constexpr std::string_view kTriggerPrefix = "道具触发区域_";
  static constexpr std::string_view kCartTrigger = "工具车获得触发区域";

  Ref<View_PropsUI> view_PropsUI;
  Ref<View_GameUI> gameUI;
  Ref<SceneObject> propsParent;

  EItemsType CurrentTriggerItem = EItemsType::None;  // only while a prop is being applied
  int tempDiamond = 0;                               // of the last diamond bag
  OrderedMap<int, float> weightDic;                  // this level's props, in the order of their turns
  int random_PropID = 0;                             // chosen by the last turn

  bool GetPropBool(EItemsType kind) const;  // whether it is active
  bool IsPropUsing() const;

  // The cycle

  void UpdateData();
  void StartCor();
  void SpawnProp(int propId, bool isLevelUnlock);
  void HidePropObj(std::string_view name);
  void DelayCreateProp();
  void StartIE_CancelPropsUse(EItemsType kind);  // takes it off the floor after a while
  void Clear();

  // Taking a prop

  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role);
  void ShowPropsUI(EItemsType kind);
  void HidePropsUI(EItemsType kind);
  void PropsAction(EItemsType kind, bool fromSide);
  void TimeEnd(EItemsType kind, bool fromSide);

  // The tool cart

  Ref<SceneObject> toolCartObj, cartTriggerObj, cartTimerObj;
  bool showCartUI = false;  // its offer is open, and it waits that much longer

  void InitToolCart(float progress);  // on the days after its first
  void TriggerOpenCam();              // on its first day: the camera shows it, and it waits for ever
  void CreateToolCart(bool isInit);   // without isInit it appears with a puff
  void UsingToolCart();
  void UsingRole(bool needShowCart);  // the player gets off
  void HideToolsCart();
  void UseBatteryProp();
  void HideCartButton();  // the side button of the cart and its battery
  void ClearToolCart();

  // Moments of a level that no prop cares about.

  void Init() {}
  void OnPauseStart() {}
  void CreateProp(float progress) {}
  void StopAllPropsTimer() {}
  void StartDelayCreate() {}
  void InitRiches() {}
  void MagnateEnter() {}
  void MagnateScatterMoneyStart() {}
  void MagnateExit() {}
  void CreateMoney() {}

  static void Describe(Type<PropBuffManager>& type);
  void OnWake() override;
  void OnDestroy() override;

 private:
  void BeginCycle();
  void FillSideButtons();
  int ChooseProp();
  Routine Cycle();
  void OpenGoldBag();
  void OpenDiamondBag();
  Routine ShowTimer(EItemsType kind, float remaining);
  Routine Countdown(EItemsType kind, bool fromSide);
  void RenewSideButton(EItemsType kind);

  SideButtonItem& CartButton() const;
  void OfferOnCartButton(EItemsType kind);
  void BuildCartAndItsPlace();
  void ParkCart();
  Routine Appear();
  Routine Reappear();
  Routine UnlockShow();
  void StartWaiting();
  Routine WaitForRider();
  Routine GetOn();
  Routine GetOff(bool needShowCart);
  Routine DrainBattery();
  void HideBattery();

  OrderedMap<EItemsType, bool> propsBoolDic;
  int _rank = 0;  // where the next turn starts
  RoutineHandle cycle_, cancel_;
  OrderedMap<EItemsType, RoutineHandle> countdowns_;

  Ref<CartToolsLogic> cart_;
  Ref<engine::Image> cartTimerProgress;
  Ref<engine::Text> cartTimerText;
  Vec3 cartInitPos{};
  Quat cartInitAngle = kNoRotation;
  Vec3 areaInitScale = kOne;
  bool _batteryUnlock = false;  // a battery may still turn up
  bool ABItemInit = true;       // the cycle begins when the cart is first put away
  RoutineHandle appearance_, waiting_, boarding_, battery_;
};
