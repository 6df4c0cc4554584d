#pragma once

#include "framework/vela/singleton.h"
#include "level/props/prop_kinds.h"

class Src_BaseRoleControl;
class ToolCartProp;
class View_GameUI;
class View_PropsUI;

// Props appear on the floor one after the other, and give a reward or a temporary boost. No level starts
// their cycle or places the tool cart at present, so no prop is ever active. To use them, first set
// `view_PropsUI`, `gameUI` and `propsParent`, and load the label "props".
class PropBuffManager : public SingletonBehaviour<PropBuffManager> {
 public:
  static constexpr std::string_view kTriggerPrefix = "道具触发区域_";

  Ref<View_PropsUI> view_PropsUI;
  Ref<View_GameUI> gameUI;
  Ref<SceneObject> propsParent;
  Ref<ToolCartProp> cart;  // on the same object

  EItemsType CurrentTriggerItem = EItemsType::None;  // set only while a prop is being applied
  int tempDiamond = 0;                               // diamonds in the last diamond bag
  OrderedMap<int, float> weightDic;                  // the weight of each prop, in the order of appearance
  int random_PropID = 0;                             // the prop chosen last; 0 if none was

  bool GetPropBool(EItemsType kind) const;  // whether it is active
  bool IsPropUsing() const;
  void ClearPropBool(EItemsType kind) { propsBoolDic[kind] = false; }

  // Placing one prop after the other

  void UpdateData();
  void StartCor();
  void OnCartPutAway();  // the first call starts the cycle of props
  void SpawnProp(int propId, bool isLevelUnlock);
  void HidePropObj(std::string_view name);
  void DelayCreateProp();
  void StartIE_CancelPropsUse(EItemsType kind);  // removes the prop from the floor after a while
  void Clear();

  // Taking a prop

  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role);
  void ShowPropsUI(EItemsType kind);
  void HidePropsUI(EItemsType kind);
  void PropsAction(EItemsType kind, bool fromSide);
  void TimeEnd(EItemsType kind, bool fromSide);

  // Events of a level. No prop reacts to them.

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
  bool ABItemInit = true;  // true until OnCartPutAway has started the cycle of props
  int _rank = 0;           // where in weightDic the next choice starts
  RoutineHandle cycle_, cancel_;
  OrderedMap<EItemsType, RoutineHandle> countdowns_;
};
