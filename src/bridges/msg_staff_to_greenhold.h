#pragma once

#include <cstdint>
#include <vector>

struct RoleSkinData;

// What the player's house offers to the level game.
class Msg_StaffToGreenhold {
 public:
  static const std::vector<int>& RoleFriends();
  // Writes only to the file, so it takes effect at the next launch.
  static void TestSaveData(const std::vector<int>& friends);
  static RoleSkinData GetRoleSkinDataById(int roleId);

  // House coins. The IgnoreData functions change only the currency bar, the IgnoreUI functions only the save.
  static uint64_t CurrCoins();
  static bool CoinsConsume(uint64_t value);
  static void CoinsConsumeIgnoreData(uint64_t value);
  static void CoinsIncreaseIgnoreData(uint64_t value);
  static void CoinsIncreaseIgnoreUI(uint64_t value);
  static void CoinsConsumeIgnoreUI(uint64_t value);
  static bool CoinsIsEnough(uint64_t value);
  static bool IsHavingCoins();

  // If the current task counts days of work, challenges or used skills, these add to its count.
  static void WorkDayTaskAddAmount(int count);
  static void DoneChallengeTaskAddAmount(int count);
  static void UsedSkillBuffTaskAddAmount(int count);
  static void RefreshCurrency();  // checks the task of buying a house; call it when the gold changes
};
