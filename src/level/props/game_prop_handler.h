#pragma once

#include "framework/engine_names.h"

struct OpenParams_SkillBuff : engine::Asset {
  static std::shared_ptr<OpenParams_SkillBuff> Cached();  // throws until a level's files are loaded

  // The day of SkillBuffDropHandle's first drops, and the progress in percent at which they appear.
  int firstAppearLevel = 0;
  float firstAppearPercent = 0;
  float SecondAppearPercent = 0;
  std::vector<Vec3> list_levelSkillItemBoxPos;  // one per day; after the last, the box is beside the owner

  static void Describe(Type<OpenParams_SkillBuff>& type);
};

struct OpenParams_GameProp : engine::Asset {
  static std::shared_ptr<OpenParams_GameProp> Cached();

  // The distances at which the player opens a box: while walking, and while a tool is in use.
  float roleTriggerSkillBoxRadius_move = 0;
  float roleTriggerSkillBoxRadius_work = 0;

  static void Describe(Type<OpenParams_GameProp>& type);
};

// Places a level's skill boxes. Reached through LaunchComs::GetCom.
class GamePropHandler : public Component {
 public:
  void CreateSkillBuffBox();  // places one box, some frames later

  static void Describe(Type<GamePropHandler>& type);

 private:
  Routine PlaceBox();
};
