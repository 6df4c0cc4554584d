#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

struct 新关卡表_Entity;
struct 广告皮肤表_Entity;

// The player's progress. Every change can be read back at once, and is written to disk after the frame.
// Balances stop at 0 and at the largest number they can hold.
class GameData {
 public:
  // Start-up

  static void InitData();  // once a run: gives every missing key its default
  static void InitSaveData();
  static void SaveData_Init();
  static void InitSettingData();
  static void InitMiniGameTask();

  // Level

  static int CurrLevel();             // the day, from 1; the game has no last day
  static int CurrLevelNo();           // the day's row in 新关卡表
  static void SetCurrLevel(int day);  // for tests; normal play uses LevelIncrease
  static void SetCurrLevelNo();
  // currentConfLevel remains the finished level's row until the level data is set up again.
  static void LevelIncrease(int n);
  static int ConvertHouseToDiamond();
  static inline PerRun<const 新关卡表_Entity*> currentConfLevel;

  // Currencies. Consume functions return false and change nothing if the balance is too small.

  static uint64_t CurrGold();
  static void GoldIncrease(uint64_t amount);
  static void GoldIncrease(int amount);
  static bool GoldConsume(uint64_t amount);
  static constexpr uint32_t incomeMultiplierProp = 1;

  static int CurrDiamond();  // the player loses all diamonds when the game closes
  static void DiamondIncrease(int n);
  static bool DiamondConsume(int n);
  static bool DiamondEnough(int n);
  static bool IsHavingDiamond();  // whether the player has had any since the launch
  static void SaveHavingDiamond();

  static uint64_t CurrAdCoupon();
  // Amount 0 stands for the price of one advert. Also stores the result in isAdCouponOn.
  static bool AdCouponEnough(uint64_t amount = 0);
  static void AdCouponIncrease(uint64_t amount);
  static bool AdCouponConsume(uint64_t amount = 0);
  static bool IsHavingAdCoupon();
  static void SaveHavingdCoupon();

  // Any saved value, by its key

  // The first two add to the value, or subtract with `minus`. The third replaces it.
  static void ModifySavedValue(std::string_view key, int n);
  static void ModifySavedValue(std::string_view key, uint64_t n, bool minus);
  static bool ModifySavedValue(std::string_view key, bool value);
  static bool SwitchSavedValue(std::string_view key);  // returns the new value

  // Settings, copied from the save. To change one: isSoundOn = SwitchSavedValue(ConstStrings::isSoundOn).

  static inline PerRun<bool> isVibrateOn, isMusicOn, isSoundOn, isFriendAIOn, isPetAIOn, isAdCouponOn,
      isGuideArrowOn;
  static bool& IsVibrateOn() { return isVibrateOn; }
  static bool& IsMusicOn() { return isMusicOn; }
  static bool& IsSoundOn() { return isSoundOn; }
  static bool& IsFriendAIOn() { return isFriendAIOn; }
  static bool& IsPetAIOn() { return isPetAIOn; }
  static bool& IsAdCouponOn() { return isAdCouponOn; }
  static bool& IsGuideArrowOn() { return isGuideArrowOn; }

  // Upgrades and tools

  static int CurrentStrength();
  static int CurrentCapacity();
  static int CurrentSpeed();
  static void UpgradeStrength(int n);
  static void UpgradeCapacity(int n);
  static void UpgradeSpeed(int n);
  static int GetToolLevelById(EToolsType kind);
  static void AddToolLevelById(EToolsType kind, int n);  // also sends "Player_Levelup_Tools" with the kind

  // World map

  static void MapSwitch();
  static bool IsSwitchMap();
  static bool needSkinRedDot();
  static bool needToolsRedDot();
  static bool IsBtnUnlockByType(EBtnType button);
  static void SetBtnUnlockByType(EBtnType button);

  static int CurrUseSkinId();
  static void SaveCurrUseSkinId(int id);
  static float CurrSkinUnlockPoint();
  static void SkinUnlockPointIncrease(float points);
  static bool GetSkinUnlockById(int id);
  static void UnlockSkinById(int id);
  static std::vector<int> SkinUnlockProgressSortList();
  static void ResetUnlockSkinSort();  // creates the list above if the save has none
  struct DescendingComparer {
    int Compare(const 广告皮肤表_Entity& a, const 广告皮肤表_Entity& b) const;  // the smaller recordid first
  };

  static std::vector<int> miniGameUnlockTaskList();
  static void UnlockMiniGameTask(int id);
  static void FinishMiniGameTask(int id);

  // Helpers at work

  static std::vector<int> HiredEmployee();  // the areas on this map where helpers were hired
  static int HiredEmployeeCount();
  static void HireEmployee(int index);
  static const std::vector<int>& RoleFriends();
  static int RoleFriendCount();
  static std::vector<int> PetList();
  static int CurrentControlRoleID();
  static void SaveCurrentControlRoleID(int id);

  // Guides that are shown only once

  static bool NeedUpgradeGuide();
  static void SetUpgradeGuide();
  static bool IsStepGuided();
  static void SaveStepGuided();
  static void SetFallStepStandPaint();
  static bool CanGuideWorldTools();
  static void SetCanGuideWorldTools();
  static inline PerRun<bool> IsOnceUpgradeGuide;
  static inline PerRun<bool> CanFallStepStandPaint{true};

  // Skills

  static OrderedMap<ESkillBuffType, bool> SkillBuffPopWindowDic();
  static void SaveSkillBuffPopWindowDic(const OrderedMap<ESkillBuffType, bool>& dictionary);
  static int NearGenerateSkillBoxLevel();
  static void SaveNearGenerateSkillBoxLevel();
  static void SkillBuffInit();  // resets the counts for a new level
  static void AddSkillBuff(int id, int count);
  static void UseSkillBuff(int id, int count);
  static inline PerRun<OrderedMap<int, int>> BuyItems, UsedItems;
  static inline PerRun<int> UsedCoins;

  // Time, in UTC seconds

  static int64_t LastPlayTimeStamp();
  static void SavePlayTimeStamp();
  static int64_t PlayTimeStampSub();  // seconds since LastPlayTimeStamp

  static std::string UseOneWorm();  // a random kind of critter; none repeats until all have appeared
};
