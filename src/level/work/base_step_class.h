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

// The base of every kind of work. A step overrides what it needs and has a row in step_kinds.cpp.
//
// PlayManager adds it to the step layer, calls Init, and then SelfUpdate and SelfFixedUpdate until it has
// succeeded. The step calls UpdateProgressBar whenever its progress may have changed; that brings the finish
// button, whose QuickFinish ends in GameSuccess and the result view.
class BaseStepClass : public Component {
 public:
  template <class T>
  using RoleTable = OrderedMap<Ref<Src_BaseRoleControl>, Ref<T>>;

  Ref<Src_LevelNode> levelNode;  // none in the garden
  Ref<Src_PlayerControl> player;
  Ref<Src_GardenLogic> gardenLogic;
  std::shared_ptr<OpenParams_Common> _op_common;

  // Progress, from 0 to 1

  static constexpr float kHalf = 0.5f;  // the most that either of two parts gives

  float progress = 0;       // as last read from GetProgress
  float progressPart1 = 0;  // of work in two halves: collecting
  float progressPart2 = 0;  // ... and carrying away
  float progressInRoom = 0;
  float autoGuideProgress = 0.8f;        // from here on the player is shown what is left
  float quickFinishPopProgress = 0.05f;  // from here on the finish button shows
  float autoCompleteProgress = 1;
  bool isWorking = false;
  bool isQuickFinish = false;
  bool isSuccess = false;
  bool isDestroy = false;

  // What the steps count with

  int totalItemCount = 0;
  int countForProgress = 0;
  int throwGarbageNum = 0;
  int totalCellCount = 0;
  float totalArea = 0;
  float paintedAreaForProgress = 0;
  float basePlayerTotalRatio = 0;  // the share of the level's goods that the player carries at once
  std::vector<std::shared_ptr<JudgeInteractionUseCell>> stepJudgeInteractionUseCellList;  // in working order
  std::vector<std::shared_ptr<JudgeInteractionUseObj>> stepJudgeInteractionUseObjList;

  // Goods and tools

  std::vector<Ref<SceneObject>> WaitCollectedItems;
  Ref<SceneObject> dropItemContainerTs;  // the parent of what lies on the ground
  RoleTable<BackCarrierManager> BackCarrierManagerDic;
  RoleTable<GarbageBagManager> GarbageBagManagerDic;
  RoleTable<Carrier> HandTileListDic;
  float pullGarbageTime = 0.1f;  // seconds of the last throw
  Ref<SceneObject> toolsObj;
  Ref<SceneObject> toolsTriggerArea;

  // Guiding

  Vec3 _v{};  // where the arrow is to point; zero hides it
  float guideIntervalTime = 0;
  OrderedMap<EGuideState, bool> guideStateDic;
  Vec3 doorPosition{};
  Vec3 doorForward{};
  int aiTargetHouseId = 0;  // the room that companions work in
  float successAnimTime = 0;

  // The garden's container of this kind of work, on any day of its house. A step that has more to show hides
  // these by its own, which step_kinds.cpp hands to the builder.

  static void Furnish(HouseGeneractor& builder, SceneObject* container) {}  // as the plot is built
  static void ShowDone(SceneObject* container);       // on later days; it is hidden unless this shows it
  static void ShowWaiting(SceneObject* container) {}  // the same on earlier days

  // For the steps to override. Those of Init, GameSuccess and dispose call the base's.

  virtual void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer);
  virtual void InitConfTools() {}      // the stations of a level with rooms
  virtual void InitYewcroftTools() {}  // those of a garden
  virtual void InitRole(Src_BaseRoleControl* role) {}
  virtual float GetProgress() { return progress; }
  virtual void CleanItems() {}
  virtual void UpgradeCapacity();  // the first call comes before any InitRole
  virtual void UpgradeTools() {}
  virtual void UpgradeRoleAndToolCart() {}
  virtual void CollectFragment(CrashTileFragment* fragment, Src_BaseRoleControl* role) {}
  virtual void CollectSceneObject(SceneObject* object, Src_BaseRoleControl* role) {}
  virtual void CleanTile(SceneObject* tile, Src_BaseRoleControl* role) {}  // hit by the shovel's edge
  virtual void RemoveFragment(SceneObject* object);
  virtual void GameSuccess();
  virtual void dispose();
  virtual void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {}
  virtual void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {}
  virtual void SelfOnCollisionEnter(const Collision& collision, Src_BaseRoleControl* role) {}
  virtual void SelfOnCollisionExit(const Collision& collision, Src_BaseRoleControl* role) {}
  virtual void SelfFixedUpdate() {}
  virtual void SelfUpdate();  // ArrowUpdate until all is done, then AIUpdate
  virtual SceneObject* GetArrowTarget() { return nullptr; }
  virtual void ArrowUpdate() {}
  virtual void AIUpdate() {}
  virtual void NotifyAIChange(const Vela::Event::EventArgs& event);
  virtual void NotifyAddEmployee(const Vela::Event::EventArgs& event);

  // Progress and the end

  void UpdateProgressBar();
  bool IsMainBarProgress100() const;
  Routine QuickFinish();  // may run on any host; only the first counts
  void Success();         // at once, unless it has succeeded already
  void TakePicture(FinaleMood mood);
  void SetSuccess() { isSuccess = true; }  // stops the work without cheer or reward
  void Clear();
  void ClearAll();  // the carriers

  // The skills read these two through TempGameData.
  float basePlayerCurrentCapacityRatio() const { return _basePlayerCurrentCapacityRatio; }
  void SetBasePlayerCurrentCapacityRatio(float ratio);
  int stepGoodsRemainCount() const { return _stepGoodsRemainCount; }
  void SetStepGoodsRemainCount(int count);

  // Roles

  void SetAllRoleControl(bool inControl);                    // the hold of a special order's time-out
  virtual void SetPauseRoleControl(bool inControl);          // the hold of the pausing views
  bool IsRoleInRoom(const Src_BaseRoleControl* role) const;  // always, in a level without rooms

  // Guiding. The two routines keep `_v` up to date for the rest of the step.

  Routine IEnum_CheckArrowCommon_Cell();
  Routine IEnum_CheckArrowCommon_Obj();
  void TryGuideComplete(EGuideState state);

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
  std::optional<size_t> CurrentJudge(Judges judges) const;  // none when all are done
  std::optional<Vec3> NeededPlace(Judges judges);
  std::optional<Vec3> WorkLeft(Judges judges);
  Vec3 PlaceOfCan(bool nearest) const;  // a special order has several

  float _basePlayerCurrentCapacityRatio = 1;
  int _stepGoodsRemainCount = 0;
  Ref<GameTaskCom_HouseMasterTrigger> houseMaster_;  // none where nobody greets
  bool isAllWorked_ = false;                         // nothing is left but to carry away
  float barTarget_ = 0;                              // the progress that the bar was last sent to
};
