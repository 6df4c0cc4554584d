#pragma once

#include "framework/engine_names.h"

// What the level game offers to the player's house.
class Msg_GreenholdToStaff {
 public:
  static int CurrLevel();
  static int current_step_index();
  static int totalStepCount();
  static uint64_t CurrGold();

  // These change the save and the currency bar. A gain is saved at once, and flies to the bar `delay`
  // seconds later, starting at `from` (a world position on the canvas).
  static void GoldIncrease(uint64_t value, std::optional<Vec3> from = {}, float delay = 0);
  static bool GoldConsume(uint64_t value);
  static void DiamondIncrease(int value, std::optional<Vec3> from = {}, float delay = 0);
  static bool DiamondConsume(int value);

  // These change only the bar.
  static void RefreshCoin(uint64_t value, bool isAdd);
  static void RefreshCoin(uint64_t value, std::optional<Vec3> from, float delay = 0);
  static void RefreshAdCoupon(uint64_t value, bool isAdd);
  static void RefreshAdCoupon(uint64_t value, Vec3 from, float delay = 0);
  static void HideCurrency();
  static void ShowCurrency();
  static void InitCurrency();

  static int CurrentControlRoleID();
  static void SaveCurrentControlRoleID(int roleId);
  static float GetSkinMoveSpeed(int roleId, float baseSpeed);
  static float GetRoleAnimateRatio();

  static void ShowTranslateBlackUI(bool toBlack);
  static void EnterGameScene();  // leaves the house for the current level
  // Leaves the house or the world map for the level. `destroyViews` runs once the level is loaded.
  static void LeaveHub(std::function<void()> destroyViews);
};
