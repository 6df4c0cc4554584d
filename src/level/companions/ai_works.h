#pragma once

#include "level/companions/ai_work_com_base.h"

class AICom_DogAniBehaviour;

// From the nearest free cell to the next.
class AIWorkCom_Common : public AIWorkCom_Base {
 public:
  void DoWork() override { Working(); }
  void StopWork() override { _isWorkPosChanged = true; }
  Vec3 WorkPos() override;  // the role's own position when no cell is free
};

// From one waiting thing to another that lies ahead.
class AIWorkCom_FindObj : public AIWorkCom_Base {
 public:
  void DoWork() override;
  void StopWork() override;
  Vec3 WorkPos() override { return RolePosition(); }

 private:
  Routine Fetch();

  RoutineHandle fetch_;  // stays set after its end, so only StopWork allows another
};

// A dog runs to any free cell and is busy there for about a second.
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

// The two works that use up water. The dog is not sent to refill in the middle of an act.
class AIWorkCom_DogWater : public AIWorkCom_DogBase {
 public:
  void Working() override;

 protected:
  virtual void BeginAct() = 0;
  virtual void NoteBlocked(int calls) {}

 private:
  bool WalkToCell();  // true when there, or when the way stays blocked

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

// It keeps its load while it digs.
class AIWorkCom_DogShovel : public AIWorkCom_DogBase {
 public:
  void Working() override;
};
