#pragma once

#include "framework/vela/singleton.h"

class Src_BaseRoleControl;
class View_GameUI;
class View_PropsUI;

// The number is the row of 随机道具表; the name stands in the names of files and nodes.
enum class EItemsType {
  None,
  无限容量,
  吸铁石,
  全体暴走,
  金钱袋子,
  钻石袋子,
  工具车,
  超级工具,
  高级铺地板 = 1000,
  高级放家具,
  高级铲地板,
  高级砸家具,
  高级吸垃圾,
  高级抛光,
  高级清洁泳池,
  高级倒水泥,
  电池 = 2000,
  富豪 = 3000,
};
DESCRIBED_ENUM(EItemsType, None, 无限容量, 吸铁石, 全体暴走, 金钱袋子, 钻石袋子, 工具车, 超级工具, 高级铺地板,
               高级放家具, 高级铲地板, 高级砸家具, 高级吸垃圾, 高级抛光, 高级清洁泳池, 高级倒水泥, 电池, 富豪)

// Props turn up on the floor one after the other, and give a reward or a boost for a time. No level starts
// their cycle at present, so none is ever active; whoever calls UpdateData sets the three references first.
class PropBuffManager : public SingletonBehaviour<PropBuffManager> {
 public:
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
  void FillSideButtons();
  int ChooseProp();
  Routine Cycle();
  void OpenGoldBag();
  void OpenDiamondBag();
  void HideCartButton();
  SceneObject* TimerOf(EItemsType kind) const;  // in the HUD; may be none
  void SetCountdownIcon(EItemsType kind, std::string_view icon);
  Routine ShowTimer(EItemsType kind, float remaining);
  Routine Countdown(EItemsType kind, bool fromSide);
  void RenewSideButton(EItemsType kind);

  OrderedMap<EItemsType, bool> propsBoolDic;
  int _rank = 0;  // where the next turn starts
  RoutineHandle cycle_, cancel_;
  OrderedMap<EItemsType, RoutineHandle> countdowns_;
};
