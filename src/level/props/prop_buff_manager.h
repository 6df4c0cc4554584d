#pragma once

#include "framework/vela/singleton.h"
#include "level/props/prop_kinds.h"

class Src_BaseRoleControl;
class ToolCartProp;
class View_GameUI;
class View_PropsUI;

// Props turn up on the floor one after the other, and give a reward or a boost for a time. No level starts
// their cycle or places the tool cart at present, so none is ever active. Whoever does sets the three
// references first, and loads the label "props".
class PropBuffManager : public SingletonBehaviour<PropBuffManager> {
 public:
  static constexpr std::string_view kTriggerPrefix = "道具触发区域_";

  Ref<View_PropsUI> view_PropsUI;
  Ref<View_GameUI> gameUI;
  Ref<SceneObject> propsParent;
  Ref<ToolCartProp> cart;  // beside it on its object

  EItemsType CurrentTriggerItem = EItemsType::None;  // only while a prop is being applied
  int tempDiamond = 0;                               // of the last diamond bag
  OrderedMap<int, float> weightDic;                  // this level's props, in the order of their turns
  int random_PropID = 0;                             // chosen by the last turn

  bool GetPropBool(EItemsType kind) const;  // whether it is active
  bool IsPropUsing() const;
  void ClearPropBool(EItemsType kind) { propsBoolDic[kind] = false; }

  // The cycle

  void UpdateData();
  void StartCor();
  void OnCartPutAway();  // the first time, the cycle begins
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

  OrderedMap<EItemsType, bool> propsBoolDic;
  bool ABItemInit = true;  // the cycle waits for the cart to go
  int _rank = 0;           // where the next turn starts
  RoutineHandle cycle_, cancel_;
  OrderedMap<EItemsType, RoutineHandle> countdowns_;
};
