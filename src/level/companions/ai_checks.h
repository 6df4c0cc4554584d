// The checks that can call a companion away from its work. A check sets `need` when the role has to go
// somewhere. Com_AI then sends the role there, and the check makes it wait at the destination for a while.
// PrepareEnd is called when the work is done.
#pragma once

#include <vector>

#include "level/companions/ai_com_behaviour_base.h"

class AIOutCom_Hand;
class AIOutCom_Supply;
class BackCarrierManager;
class GarbageBagManager;

// The base class of the two checks that carry things to the garbage can.
class AICom_CheckCleanBagBase : public AICom_BehaviourBase {
 public:
  AICom_CheckCleanBagBase* SetCleanBagLocationTs(SceneObject* trigger);
  AICom_CheckCleanBagBase* SetCleanBagLocationList(std::vector<Vec3> positions);
  AICom_CheckCleanBagBase* SetItemContainerTs(SceneObject* container);

  // Despite its name, the position of the garbage can to go to.
  Vec3 cleanBagLocationTs() const { return _closestPos; }

 protected:
  enum class Ending { Never, WhenNothingIsLeft };

  void TakeCarriers();
  void CalcClosestPos();
  void TryThrowInArea();
  bool IsAnyFull() const;
  Routine CarryLoads(Ending ending);  // takes a load to the can when a carrier is full or no pieces are left

  Ref<BackCarrierManager> _backCarrierManager;
  Ref<GarbageBagManager> _GarbageBagManager;

 private:
  bool HasLoad() const;
  bool HasLoosePieces() const;
  bool IsLoadDue() const;

  Ref<SceneObject> _cleanBagLocationTs;
  std::vector<Vec3> list_cleanBagPos;
  Vec3 _closestPos{};
  Ref<SceneObject> _itemContainerTs;
};

// Until the work is done, a person takes only full loads to the can.
class AICom_CheckCleanBag : public AICom_CheckCleanBagBase {
 public:
  void PrepareEnd();

  void OnStart() override;

 private:
  Routine EmptyWhenFull();
  bool HasRoom() const;
};

// A dog also takes a smaller load to the can, as soon as nothing is left to pick up.
class AICom_CheckCleanBagImmediate : public AICom_CheckCleanBagBase {
 public:
  void OnStart() override;
};

class AICom_CheckSupply : public AICom_BehaviourBase {
 public:
  AICom_CheckSupply* SetSupplyLocationTs(SceneObject* trigger, bool finalNeedFull);
  void PrepareEnd();

  Vec3 supplyLocationPos() const { return _supplyLocationTs->Position(); }

  void OnStart() override;

 private:
  Routine RefillWhenEmpty();
  Routine FillUpAndEnd();

  Ref<SceneObject> _supplyLocationTs;
  bool _finalNeedFull = false;
  Ref<AIOutCom_Supply> _aiOutCom_supply;
};

class AICom_CheckNeedCollect : public AICom_BehaviourBase {
 public:
  AICom_CheckNeedCollect* SetCollectContainerTs(SceneObject* container, float waitSeconds);
  void PrepareEnd();

  bool HasPiece() const;       // whether a loose piece is left
  Vec3 GetCollectPos() const;  // the position of the oldest piece, or of the role if none is left

  void OnStart() override;

 private:
  Routine CollectInRounds();
  Routine CollectLeftovers();
  bool IsBackFull() const;

  Ref<SceneObject> _containerTs;
  float _waitTime = 10;  // seconds between two rounds of picking up
};

class AICom_CheckHand : public AICom_BehaviourBase {
 public:
  AICom_CheckHand* SetToolBoxLocation(SceneObject* toolBox);
  void StopCheck();
  void PrepareEnd() { Destroy(this); }

  Vec3 toolBoxLocationTs() const { return _toolBoxLocationTs->Position(); }

  void OnStart() override;

 private:
  Routine FetchWhenEmpty();

  Ref<SceneObject> _toolBoxLocationTs;
  Ref<AIOutCom_Hand> _aiOutCom_hand;
};

// Makes a companion follow a target. `need` is always true, so Com_AI considers this check last.
class AICom_CheckFollow : public AICom_BehaviourBase {
 public:
  AICom_CheckFollow* SetFollowTarget(SceneObject* target);
  void DoFollow();

  Vec3 targetPos{};

  void OnStart() override { need = true; }

 private:
  bool _isTooFar = true;
  Ref<SceneObject> _targetTs;
  float _timeNum = 0;  // seconds since the distance was last checked
};
