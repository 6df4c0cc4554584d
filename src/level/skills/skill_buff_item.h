#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

class UI_SkillSideBtn;

enum class ESkillItemLiveState {
  None,
  Nothing,  // the player has never had one: no button
  NoUse,
  LockUse,  // used a moment ago, so it can't be used again yet
  Wait,     // ready
  Using,
  NotUse,  // wouldn't help now, or can't be paid for
};

// One kind of skill in the running level: its stock, its state and its button. SkillBuffManager owns it.
// Callbacks that may outlive the item look it up there by its kind.
class SkillBuffItem {
 public:
  static std::unique_ptr<SkillBuffItem> Create(ESkillBuffType type, bool stepCanUse);
  static bool NeedsAdvert(ESkillBuffType kind, uint64_t price);  // true if coins can't pay for a use
  ~SkillBuffItem() { _timer.Stop(); }

  Ref<UI_SkillSideBtn> uI_SkillSideBtn;
  int coming = 0;      // found, but still flying to the button
  bool CanUse = true;  // whether it would help right now

  int ID() const { return _skillId; }
  int Weight() const { return _weight; }
  int TotalCount() const { return _totalCount; }
  ESkillItemLiveState State() const { return _status; }
  ESkillBuffType SkillType() const { return _skillType; }
  float remainTime() const { return _remainTime; }
  bool IsUsing() const { return _status == ESkillItemLiveState::Using; }

  Task<bool> Using(bool isPopup);  // pays from the stock, with coins or with an advert; false if unpaid
  void Release();
  void Fly(Vec3 originPosition);  // flies one more skill from there to the button
  void Refresh();
  void InitState(bool isInit);  // puts it in its resting state; `isInit` is false after a use
  void ChangeStatus(ESkillItemLiveState state);
  void ForceAddCount(int n) { _totalCount += n; }
  int TakeGained();  // returns the stock's change since the last call; may be negative
  void InitRemainTime(float t) { _remainTime = t; }

 private:
  static Routine Timer(SkillBuffItem* item);
  static void PayWithAdvert(ESkillBuffType kind, Task<bool> paid, bool isPopup);
  ESkillItemLiveState RestingState(bool isInit) const;
  void RefreshProgress();
  void ShowState();
  void Begin(bool bought);

  int _skillId = 0;
  int _weight = 0;
  uint64_t _costCoins = 0;
  int _totalCount = 0;  // how many the player has; saved when the result view opens
  int _savedCount = 0;
  ESkillItemLiveState _status = ESkillItemLiveState::None;
  ESkillBuffType _skillType = ESkillBuffType::None;
  float _totalTime = 0, _remainTime = 0;
  RoutineHandle _timer;
  bool _StepCanUse = true;
};
