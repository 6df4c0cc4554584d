#pragma once

#include "framework/engine_names.h"

class BackCarrierManager;
class Carrier;
class CrashTileFragment;
class GameTaskCom_HouseMasterTrigger;
class GarbageBagManager;
class HouseGeneractor;
class JudgeInteractionUseCell;
class JudgeInteractionUseObj;
class Src_BaseRoleControl;
class Src_GardenLogic;
class Src_LevelNode;
class Src_PlayerControl;
struct OpenParams_Common;
namespace engine {
class Material;
}
namespace Vela::Event {
struct EventArgs;
}

enum class FinaleMood;
enum class EGuideState { FirstWork, FirstRecovery };

// The base class of all steps, one for each kind of work. A step overrides what it needs and has a row in
// step_kinds.cpp.
//
// PlayManager adds the step to the step layer and calls Init, then SelfUpdate and SelfFixedUpdate until the
// step has succeeded. The step calls UpdateProgressBar whenever its progress may have changed. Once there is
// enough progress, this also shows the finish button. The button calls QuickFinish, which leads to
// GameSuccess and the result view.
class BaseStepClass : public Component {
 public:
  template <class T>
  using RoleTable = OrderedMap<Ref<Src_BaseRoleControl>, Ref<T>>;

  Ref<Src_LevelNode> levelNode;  // null in the garden
  Ref<Src_PlayerControl> player;
  Ref<Src_GardenLogic> gardenLogic;
  std::shared_ptr<OpenParams_Common> _op_common;

  // Progress, from 0 to 1

  static constexpr float kHalf = 0.5f;  // the maximum of progressPart1 and of progressPart2

  float progress = 0;       // the last result of GetProgress
  float progressPart1 = 0;  // the first half of the work, for example cutting: 0 to kHalf
  float progressPart2 = 0;  // the second half of the work, for example carrying away: 0 to kHalf
  float progressInRoom = 0;
  float autoGuideProgress = 0.8f;        // from this progress on, the arrow shows what is left to do
  float quickFinishPopProgress = 0.05f;  // from this progress on, the finish button is shown
  float autoCompleteProgress = 1;
  bool isWorking = false;
  bool isQuickFinish = false;
  bool isSuccess = false;
  bool isDestroy = false;

  // Counters for the steps

  int totalItemCount = 0;
  int countForProgress = 0;  // in rooms, the pieces that are not in the can yet; only read by tests
  int throwGarbageNum = 0;
  int totalCellCount = 0;
  float totalArea = 0;
  // The share of the dirty water that has been emptied into the can. Finishing a pool sets this to totalArea.
  float paintedAreaForProgress = 0;
  float basePlayerTotalRatio = 0;  // the share of the level's goods that the player can carry at once
  // A judge keeps track of which cells or objects are done. Both lists are in the order of the work.
  std::vector<std::shared_ptr<JudgeInteractionUseCell>> stepJudgeInteractionUseCellList;
  std::vector<std::shared_ptr<JudgeInteractionUseObj>> stepJudgeInteractionUseObjList;

  // Goods and tools

  std::vector<Ref<SceneObject>> WaitCollectedItems;
  Ref<SceneObject> dropItemContainerTs;  // the parent of the pieces on the ground
  RoleTable<BackCarrierManager> BackCarrierManagerDic;
  RoleTable<GarbageBagManager> GarbageBagManagerDic;
  RoleTable<Carrier> HandTileListDic;
  float pullGarbageTime = 0.1f;  // seconds that the last throw into the can took
  Ref<SceneObject> toolsObj;
  Ref<SceneObject> toolsTriggerArea;

  // Guiding

  Vec3 _v{};  // where the arrow points; zero hides it
  float guideIntervalTime = 0;
  OrderedMap<EGuideState, bool> guideStateDic;
  Vec3 doorPosition{};
  Vec3 doorForward{};
  int aiTargetHouseId = 0;  // not read
  float successAnimTime = 0;

  // In a garden, the objects for each kind of work are in a container of their own. These functions prepare
  // this container. They are static because gardens also need them on days with other work, when this step
  // doesn't exist. A step that needs more declares its own versions, and step_kinds.cpp picks them up.

  static void Furnish(HouseGeneractor& builder, SceneObject* container) {}  // called while the plot is built
  static void ShowDone(SceneObject* container);       // called on days after this work; shows the container
  static void ShowWaiting(SceneObject* container) {}  // called on days before this work

  // For steps to override. Overrides of Init, GameSuccess and dispose must call the base version.

  virtual void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer);
  virtual void InitConfTools() {}      // sets up the stations in a level with rooms
  virtual void InitYewcroftTools() {}  // finds the stations of a garden
  virtual void InitRole(Src_BaseRoleControl* role) {}
  virtual float GetProgress() { return progress; }  // most overrides also refresh progressPart1 and 2
  virtual void CleanItems() {}
  virtual void UpgradeCapacity();  // Init already calls this, before any InitRole
  virtual void UpgradeTools() {}
  virtual void UpgradeRoleAndToolCart() {}
  virtual void CollectFragment(CrashTileFragment* fragment, Src_BaseRoleControl* role) {}
  virtual void CollectSceneObject(SceneObject* object, Src_BaseRoleControl* role) {}
  // Called when a shovel or breaker hits a tile.
  virtual void CleanTile(SceneObject* tile, Src_BaseRoleControl* role) {}
  virtual void RemoveFragment(SceneObject* object);
  virtual void GameSuccess();
  virtual void dispose();
  virtual void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {}
  virtual void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {}
  virtual void SelfOnCollisionEnter(const Collision& collision, Src_BaseRoleControl* role) {}
  virtual void SelfOnCollisionExit(const Collision& collision, Src_BaseRoleControl* role) {}
  virtual void SelfFixedUpdate() {}
  virtual void SelfUpdate();  // calls AIUpdate, and ArrowUpdate until the progress is 100 %
  virtual SceneObject* GetArrowTarget() { return nullptr; }
  virtual void ArrowUpdate() {}
  virtual void AIUpdate() {}
  virtual void NotifyAIChange(const Vela::Event::EventArgs& event);
  virtual void NotifyAddEmployee(const Vela::Event::EventArgs& event);

  // Progress and the end

  void UpdateProgressBar();
  bool IsMainBarProgress100() const;
  Routine QuickFinish();  // may be started on any component; only the first call does anything
  void Success();         // ends the step at once, unless it has already ended
  void TakePicture(FinaleMood mood);
  void SetSuccess() { isSuccess = true; }  // stops the work without cheer or reward
  void Clear();
  void ClearAll();  // empties all carriers

  // The skills read these two through TempGameData.
  float basePlayerCurrentCapacityRatio() const { return _basePlayerCurrentCapacityRatio; }
  void SetBasePlayerCurrentCapacityRatio(float ratio);
  int stepGoodsRemainCount() const { return _stepGoodsRemainCount; }
  void SetStepGoodsRemainCount(int count);

  // Roles

  void SetAllRoleControl(bool inControl);  // called with false when the time of a special order is up
  virtual void SetPauseRoleControl(bool inControl);          // called when a pausing view opens or closes
  bool IsRoleInRoom(const Src_BaseRoleControl* role) const;  // always true in a level without rooms

  // Guiding. The two routines keep `_v`, the arrow's target, up to date for the rest of the step.

  Routine IEnum_CheckArrowCommon_Cell();
  Routine IEnum_CheckArrowCommon_Obj();
  void TryGuideComplete(EGuideState state);  // marks `state` as reached, and the other state as not reached

  void SetDropItemContainerTs(SceneObject* container) { dropItemContainerTs = container; }
  RoutineHandle Delay(float seconds, std::function<void()> action);
  static bool CheckUVScale(const engine::Material& material);
  virtual void CleanAllGrassRenderer() {}
  void AddEvent();
  void RemoveEvent();

  void OnWake() override;
  void OnDebugGui() override;
  void OnDestroy() override;

 private:
  enum class Judges { Cells, Objects };

  void ReadTuning();
  void MeetHouseMaster();
  void OfferFinish();
  void MoveMainBar();
  template <class Action>
  void ForEachCarrier(Action action);

  Routine GuideArrow(Judges judges);
  std::optional<size_t> CurrentJudge(Judges judges) const;  // empty if all judges are done
  std::optional<Vec3> NeededPlace(Judges judges);
  std::optional<Vec3> WorkLeft(Judges judges);
  Vec3 PlaceOfCan(bool nearest) const;  // `nearest` matters for special orders, which have several cans

  float _basePlayerCurrentCapacityRatio = 1;
  int _stepGoodsRemainCount = 0;
  Ref<GameTaskCom_HouseMasterTrigger> houseMaster_;  // null if nobody greets the player
  bool isAllWorked_ = false;                         // only pieces to pick up or carry away are left
  float barTarget_ = 0;                              // the progress that the bar is moving to
};
