#pragma once

#include <deque>

#include "framework/vela/singleton.h"
#include "level/skills/skill_buff_item.h"

namespace engine {
class AudioSource;
}

struct SCreateSkillBuffData {
  Vec3 originPosition{};
  ESkillBuffType skillType = ESkillBuffType::None;  // None: picked at random, by weight
};

// The skills of one kind in a skill box.
struct SSkillBuffData {
  bool IsPopWindow = false;  // the player has never had one
  int ID = 0;
  int count = 0;
};

// The skills of the running level. When a skill is used, this recalculates the player's speed and capacity.
// During this update, the roles and the step read CurrentUseItem and apply the skill's other effects.
class SkillBuffManager : public SingletonBehaviour<SkillBuffManager> {
 public:
  ESkillBuffType CurrentUseItem = ESkillBuffType::None;  // set only at the moment of use; see also IsUsing
  bool OpenGM = false;

  void Init();  // call it once the HUD exists and the kind of work is known
  void CreateSkill();
  SkillBuffItem* Item(ESkillBuffType kind) const;  // null for a kind that this work doesn't offer
  void RefreshLocalData();  // saves what was gained and used; call it before the day's number goes up

  // Using

  void Using(ESkillBuffType skillType, std::function<void()> act = {}, bool isPopup = false);
  bool IsUsing(ESkillBuffType kind) const;
  void Release(ESkillBuffType kind);
  void UsingTimeEnd(ESkillBuffType kind);
  void RefreshSkillBuff();
  void SetSkillBuffCanUse(ESkillBuffType type, bool flag);
  void AddGameFeedBack(ESkillBuffType type);
  // Starts or stops the boost's hum, depending on the boost, the sound setting and whether work is over.
  void SetMuteRecycle();

  // Finding

  int GetSkillBoxCount();  // random, and remembered for RefreshLocalData, so call it only once a level
  // Chooses the skills in one box: the skill that this day teaches, if the work can use it, else random ones,
  // which are then marked as known to the player.
  std::vector<SSkillBuffData> GetGiftSkillIdList();
  void CreateSkillBUff(SCreateSkillBuffData data);
  void CreateSkillBUff(Vec3 originPosition, const std::vector<int>& gifts);
  void Receive(ESkillBuffType kind);  // adds one that was flying to its button
  bool IsFirstPopSkillType(ESkillBuffType type) const;
  // From now on, the player knows this kind, and it needs no introduction.
  void RefreshPropSkillState(ESkillBuffType type) { _skillBuffPopDic[type] = false; }

  static void Describe(Type<SkillBuffManager>& type);
  void OnEnable() override;
  void OnFrame() override;
  void OnDebugGui() override;
  void OnDisable() override;

 private:
  Routine Use(ESkillBuffType kind, std::function<void()> act, bool isPopup);
  void ShowPanel(bool show);
  ESkillBuffType PickKind() const;
  Routine FlyQueued();
  void GiveUnopenedTutorialGift();

  std::vector<std::unique_ptr<SkillBuffItem>> _skillBuffItemDic;  // in the order of their kinds
  std::deque<SCreateSkillBuffData> _generatorQueue;
  RoutineHandle _generatorQueueRoutine;
  OrderedMap<ESkillBuffType, bool> _skillBuffPopDic;  // true until the first of its kind arrives
  int _skillBoxCount = 0;
  int _skillUsedCount = 0;
  Ref<engine::AudioSource> _recycleSoundLoop;
};
