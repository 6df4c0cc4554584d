#pragma once

#include "level/companions/ai_work_com_base.h"

class AICom_DogAniBehaviour;

// Always walks to the nearest cell that still needs work.
class AIWorkCom_Common : public AIWorkCom_Base {
 public:
  void DoWork() override { Working(); }
  void StopWork() override { _isWorkPosChanged = true; }
  Vec3 WorkPos() override;  // the role's own position if no cell is left
};

// Walks to a random object that still needs work, preferably one ahead of the role, and then to the next.
class AIWorkCom_FindObj : public AIWorkCom_Base {
 public:
  void DoWork() override;
  void StopWork() override;
  Vec3 WorkPos() override { return RolePosition(); }

 private:
  Routine Fetch();

  RoutineHandle fetch_;  // still set after it has ended; StopWork resets it
};

// A dog runs to a random cell that still needs work, and is busy there for about a second.
class AIWorkCom_DogBase : public AIWorkCom_Base {
 public:
  void DoWork() override { Working(); }
  void StopWork() override {}
  Vec3 WorkPos() override;

 protected:
  void ChooseCellIfNone();
  bool ActUntil(float seconds);  // true once the time is up; the dog is then free for the next cell
  AICom_DogAniBehaviour& Animation() const;

  bool isActing_ = false;

 private:
  float actSeconds_ = 0;
};

// The base class of the two kinds of work that use up water. The dog isn't sent to refill while it is busy at
// a cell.
class AIWorkCom_DogWater : public AIWorkCom_DogBase {
 public:
  void Working() override;

 protected:
  virtual void BeginAct() = 0;
  virtual void NoteBlocked(int calls) {}

 private:
  bool WalkToCell();  // true once it has arrived, or has been blocked for long

  int _canNotMoveNum = 0;
  Vec3 _lastPos{};
};

class AIWorkCom_DogPolish : public AIWorkCom_DogWater {
  void BeginAct() override;
};

class AIWorkCom_DogAddGrass : public AIWorkCom_DogWater {
  void BeginAct() override;
  void NoteBlocked(int calls) override { Log("_canNotMoveNum:", calls); }
};

// The dog isn't sent to the garbage can while it digs.
class AIWorkCom_DogShovel : public AIWorkCom_DogBase {
 public:
  void Working() override;
};
