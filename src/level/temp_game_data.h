#pragma once

#include "framework/engine_names.h"

struct SSkillBuffData;

// Data that the step, the props and the skills share during a level. It is never saved.
struct TempGameData : engine::Asset {
  int BackTriggerCount = 0;
  float StepCompletePercent = 0;  // 0 to 100
  bool isDayCounted = false;      // if set, the result view doesn't count the day again
  bool CancelPropsUI = false;

  // These three keep the previous level's values until the step writes them.
  float basePlayerCurrentCapacityRatio = 0;  // how full the player's carrier is
  bool hasNoDropItem = false;                // everything is cut, and nothing is left to pick up
  int stepGoodsRemainCount = 0;

  void Init();

  void CreateSkillBUff(Vec3 origin, bool isFirst);  // the first is always 快速回收, later ones are random
  void CreateSkillBUff(Vec3 origin, int skillId);
  // Each call of these two chooses at random again, see SkillBuffManager.
  std::vector<SSkillBuffData> GetGiftSkillIdList() const;
  int GetSkillBoxCount() const;

  static void Describe(Type<TempGameData>& type) {}  // its file has no values
};

// Makes its `tempGameData` the current one when the level scene wakes.
class WriteTempGameData : public Component {
 public:
  static ::TempGameData& TempGameData();  // the current one; blank before the first level

  std::shared_ptr<::TempGameData> tempGameData;

  static void Describe(Type<WriteTempGameData>& type);
  void OnWake() override;
};
