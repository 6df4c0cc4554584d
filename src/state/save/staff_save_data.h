#pragma once

#include <optional>

#include "framework/delegate.h"
#include "framework/engine_names.h"
#include "state/save/staff_const.h"
#include "state/tables/enums.h"

namespace engine {
class SaveDocument;
}

namespace StaffEnum {
enum class EFurnitureStatue { Lock, UnLock, Using };  // not owned; owned; owned and shown
DESCRIBED_ENUM(EFurnitureStatue, Lock, UnLock, Using)
}  // namespace StaffEnum
using StaffEnum::EFurnitureStatue;

// What the player owns in the staff houses. Every change is saved.
// Role ids: 0 the main character, 1 to 100 companions, from 101 pets.
class StaffSaveData {
 public:
  static void InitData();               // once a run: adds defaults, repairs the file, converts old formats
  static engine::SaveDocument& File();  // for code that keeps its own keys in this file

  // Features, by their EFunction

  static bool IsFunctionUnlock(std::string_view name);
  static void SaveFunctionUnlock(std::string_view name);
  static const OrderedMap<std::string, bool>& FunctionUnlockDic();
  // Called when the skin exchange is unlocked, so that it opens at once. The exchange sets this to one of its
  // own methods. Once the exchange is destroyed, calling it does nothing.
  static inline PerRun<std::optional<Delegate<>>> onSkinExchangeUnlocked;

  // House coins

  static uint64_t CurrCoins();
  static void CoinsIncrease(uint64_t value);
  static bool CoinsConsume(uint64_t value);  // returns false and changes nothing if there are too few
  static bool CoinsEnough(uint64_t value);
  static void ModifySavedValue(std::string_view key, uint64_t value, bool minus);
  static bool IsHavingCoins();  // whether the player has ever had any
  static void SaveHavingCoins();

  // Houses

  static const std::vector<int>& UnlockHouseList();
  static void AddUnlockHouseList(int houseId);
  static int CurrentHouseId();  // after the launch, the house unlocked last
  static void SaveCurrentHouseId(int houseId);
  static Vec3 CurrentPos();  // the player's last position since the launch; at first, the origin
  static void SaveCurrentPos(Vec3 position);
  static int GetExp(int houseId = CurrentHouseId());
  static void AddExp(int exp);

  // Furniture. A group's id is StaffExcelConfig::GetLocalFurnitureID; variant 0 is what a room starts with.

  static void InitFurniture();  // call it when the house scene starts, before the functions below
  static void InitFurnitureStatue(int groupId, int index);  // call it for each variant in order; doesn't save
  static void SaveFurnitureStatue();
  static void SetFurnitureStatue(int groupId, int index, EFurnitureStatue statue);
  static EFurnitureStatue GetFurnitureStatue(int groupId, int index);
  static int GetUsingFurniture(int groupId);         // -1 when none is shown
  static int GetPurchasedCountByGroup(int groupId);  // including variant 0
  static int GetPurchasedTotalCount();               // not counting variant 0
  static int GetUnlockHouseFurnitureTotalCount();
  static bool IsPurchasedOverAllFurniture();
  static bool IsFurnitureUnlockAllByHouse(int houseId);  // each of the house's groups has a bought variant
  static void UnlockAllFurniture();

  // Gold that the player has already paid for a furniture group
  static const OrderedMap<int, int>& FurnitureCostedDic();
  static void AddCostForFurniture(int groupId, int amount);
  static int GetCostForFurniture(int groupId);

  // Stories

  static const std::vector<int>& CurStoryData();  // story id, state
  static void SetStoryStatus(int storyId, int state);

  // Companions and pets

  static const std::vector<int>& RoleFriends();
  static int RoleFriendCount();
  static void UnlockRoleFriends(int roleId);
  static constexpr int kFirstPet = 101;
  static const std::vector<int>& RolePets();
  static int RolePetsCount();
  static void UnlockRolePets(int petId);
  static ESex GetSexById(int roleId);
  static ESex GetDisplaySexById(int roleId);  // the sex of the role whose skins this role shows

  // Gift boxes, by the id of their pack

  static OrderedMap<int, Vec3> GiftBoxPositionDic();
  static void SaveGiftBoxPos(int giftId, Vec3 position);
  static Vec3 GetGiftBoxPos(int giftId);  // the origin if there is no box
  static void RemoveGiftBoxPos(int giftId);

  // Shop and money buff

  static bool isOpenShopAfterUnlock();
  static void SaveOpenShopAfterUnlock();
  static bool isShopFreshRedDot();
  static void SaveShopFreshRedDot(bool shown);
  static bool isOpenMultiBenefitMoneyAfterUnlock();
  static void SaveOpenMultiBenefitMoneyAfterUnlock();

  // Special orders

  static void UnlockSpecialOrder();
  static bool IsSpecialOrderUnlock();
  static int SpecialOrderRVWatched();
  static void SpecialOrderRVViewedIncrease();
  static int SpecialOrderLevel();
  static void SpecialOrderLevelIncrease();
  static void SpecialOrderLevelDecreaseByRetryLevel();

 private:
  static void DropFurnitureStatues();
  static void InitExp();
};
