#pragma once

#include "level/work/base_step_class.h"

class BoxCarrier;
class DiamondStage;
struct OpenParams_CutGrass;

// Placing furniture. The workers fetch boxes from the pallet and carry them to the marked slots, where each
// box turns into a piece of furniture. Their piles are the BoxCarriers of `HandTileListDic`.
class Step_TransportFurniture : public BaseStepClass {
 public:
  static void ShowDone(SceneObject* container);

  std::vector<Ref<SceneObject>> innerFurnitureRootTrans;  // the parents of the slots, one for each room
  Ref<SceneObject> outerFurnitureRootTrans;               // its children are the boxes still to fetch
  Ref<SceneObject> addToolsTriggerObj;                    // the pick-up area
  int totalCount = 0;                                     // the number of slots, and of boxes
  int m_currentFurnitureCount = 0;                        // pieces placed so far

  // Begins when all rooms of a house are furnished. Null until then, and always null in a garden.
  Ref<DiamondStage> diamondStage;
  bool isDiamondStage() const { return diamondStage != nullptr; }
  void EnterDiamondStage();

  void TransportFurnitureComplete();  // fills all slots at once

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitConfTools() override;
  void InitYewcroftTools() override;
  void InitRole(Src_BaseRoleControl* role) override;
  float GetProgress() override;
  void SelfUpdate() override;
  void ArrowUpdate() override;
  void UpgradeCapacity() override;
  void UpgradeRoleAndToolCart() override;
  void CollectFragment(CrashTileFragment* fragment, Src_BaseRoleControl* role) override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) override;
  void GameSuccess() override;

 private:
  void InitOutFurniture(SceneObject* addToolsObj);
  void JudgeSlots();
  void InitCompanions();
  void UpdateRoomProgress();

  void EnterPickUpArea(Src_BaseRoleControl* role);
  Routine GetFurBox(Ref<Src_BaseRoleControl> role);
  void GetOneBox(Src_BaseRoleControl* role);
  SceneObject* TakeFromStack();
  void GetTileFromOther();
  void RefreshRoleHeadInfo();
  void RefreshBoxCount();

  void TiggerArea(Collider* other, SceneObject* selfObj);
  void ClaimSlot(SceneObject* hint, Src_BaseRoleControl* role);
  void Unpack(SceneObject* hint, Src_BaseRoleControl* role);

  BoxCarrier& HandsOf(Src_BaseRoleControl* role) const;
  int BoxesInStack() const { return outerFurnitureRootTrans->ChildCount(); }
  int StillToPlace() const { return totalCount - m_currentFurnitureCount; }

  std::shared_ptr<OpenParams_CutGrass> _op;
  float furToHandTotalTime = 0;  // seconds to fill the hands
  float getFurToHandTime = 15;   // the speed at which a box flies to the hands
  // The routines of the roles that are fetching boxes.
  OrderedMap<Ref<Src_BaseRoleControl>, RoutineHandle> m_curRoleDic;
  float t = 0;         // seconds since the last sound of a box
  int guideCount = 0;  // the player's visits to the pallet
  Ref<SceneObject> targetGuideObj;
  float guideInterval = 0;  // seconds since targetGuideObj was set or cleared
};
