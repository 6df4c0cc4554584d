#pragma once

#include "framework/engine_names.h"

struct 皮肤图鉴表_Entity;

// The skin album. Each stage rewards the player for having owned a certain number of different skins.
class SkinManualSystem {
 public:
  static constexpr char SkinManualRewardStage[] = "SkinManualRewardStage";

  static std::vector<int> GetSkinManual();     // all skins, in the album's order
  static std::vector<int> GetOwnedSkinData();  // the skins that the player has ever had

  static const 皮肤图鉴表_Entity* GetCollectQuest();    // the next stage; null when all are claimed
  static const 皮肤图鉴表_Entity* GetLastStageQuest();  // the stage claimed last; null if there is none
  static bool IsAbleToGetReward();
  static void StageIncrease();

  // After claiming a reward for an advert, the player must wait before the next claim. Closing the game ends
  // the wait.
  static inline PerRun<bool> IsInCD;
  static inline PerRun<double> CDStartTime;  // real seconds since launch
};
