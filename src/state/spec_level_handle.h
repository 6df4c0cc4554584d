#pragma once

#include <array>

#include "framework/engine_names.h"

struct OpenParams_SpecLevel;
struct 活动关卡表_Entity;

// The special order being played, and the result of the last one until the house has shown it.
class SpecLevelHandle {
 public:
  static constexpr int kGiftCount = 3;
  struct Gift {
    int id, count;
    int progress;  // percent of the work that earns the gift

    bool Exists() const { return id != 0 || count != 0; }
  };
  struct Logo {
    std::string front, back;  // addresses
  };

  static void Init();  // chooses the row of the next order
  static std::array<Gift, kGiftCount> GiftsOf(const 活动关卡表_Entity& order);
  static Logo LogoOf(std::string_view levelName);
  static void ForgetResult();

  // After an order, the player must wait for the next one, or pay for it.
  static double SecondsSinceLastOrder();
  static void SaveLastOrderTime(int secondsAgo = 0);

  // Seconds that the player bought when an order's time ran out. The level adds them to its clock. If the
  // level ends first, the next order gets them.
  static int s_addSeconds();
  static void SaveAddSeconds(int seconds);

  static int s_specLevelNo();
  static const 活动关卡表_Entity& activityLevelConfigData();
  static const 活动关卡表_Entity* lastActivityLevelConfigData();  // null once the house has shown the result

  static inline PerRun<int> s_specLevel;
  static inline PerRun<bool> s_canEnter;  // a special order is being played
  static inline PerRun<bool> s_justNoThanks;
  static inline PerRun<int> s_lastSpecLevelNo{-1};
  static inline PerRun<int> s_lastSpecRewordCount{-1};
  static inline PerRun<int> s_rewardMoney;
  static inline PerRun<std::shared_ptr<OpenParams_SpecLevel>> op;  // null before the first order starts
};
