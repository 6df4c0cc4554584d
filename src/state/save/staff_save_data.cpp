/*
 * Holds the saved state of the staff house and its roles. InitData checks the saved values, fills
 * in defaults and only then builds the cache, on which the task data and feature repairs that
 * follow can rely. Features, houses, the story, companions and pets are read from the cache, and
 * their setters change the cache before saving it. Coins, gift boxes, shop flags and special
 * orders are read from the file at each call. Unlocking a feature can trigger more changes, such
 * as adding a companion or starting the special orders.
 */
#include "state/save/staff_save_data.h"

#include "engine/assets/content.h"
#include "engine/storage/saves.h"
#include "framework/const_strings.h"
#include "state/addressable_manager.h"
#include "state/save/equipment_manager.h"
#include "state/save/game_data.h"
#include "state/save/saved_amount.h"
#include "state/save/staff_task_data.h"
#include "state/tables/new_config.h"

using namespace StaffConst;

namespace {

using Ids = std::vector<int>;
using Features = OrderedMap<std::string, bool>;
using Positions = OrderedMap<int, Vec3>;
using Furniture = OrderedMap<int, std::vector<EFurnitureStatue>>;

constexpr int kGirlfriend = 1;
constexpr int kLastCompanion = 100;
constexpr int kLastPet = 103;
constexpr int64_t kSpecialOrderHeadStart = 43200;  // seconds; makes the first order available at once

engine::SaveDocument& File() { return StaffSaveData::File(); }

// Copies of saved values, read at the first use. Changes are saved too, except those of currentPos.
struct Cache {
  // For the lists and features, the fallbacks equal the values in WriteDefaults, so a missing key
  // reads the same before and after the defaults are written.
  Ids houses = File().Get<Ids>(Key_Staff_Unlock_House_List, {1});
  Ids story = File().Get<Ids>(Key_Staff_Current_Story, {1, 0});
  Ids friends = File().Get<Ids>(Key_Staff_Role_Friends, {});
  Ids pets = GameData::PetList();
  Features features = File().Get<Features>(Key_Staff_Function_Unlock, {});
  bool isHavingCoins = File().Get<bool>(Key_Staff_Having_Coins, false);
  int currentHouseId = 0;  // 0 until it is first requested
  Vec3 currentPos{};
};
PerRun<Cache> cache;

// The result tells callers whether something has to be saved. An id that is already listed changes
// nothing.
bool AddOnce(Ids& ids, int id) {
  if (std::ranges::count(ids, id) > 0) return false;
  ids.push_back(id);
  return true;
}

// Role ids are split into ranges: 0 is the player, 1 to 100 are companions, and pets run from
// kFirstPet to 103.
bool IsCompanion(int roleId) { return roleId >= kGirlfriend && roleId <= kLastCompanion; }
bool IsPet(int roleId) { return roleId >= StaffSaveData::kFirstPet && roleId <= kLastPet; }

// The player owns the first variant of every group from the start. It doesn't count as a purchase.
void OwnFirstVariants(Furniture& groups) {
  for (auto& [id, variants] : groups) {
    // Only Lock is replaced. Any other state of the first variant is kept, and an empty group is
    // skipped.
    if (!variants.empty() && variants[0] == EFurnitureStatue::Lock) variants[0] = EFurnitureStatue::UnLock;
  }
}

void RepairSavedValues() {
  using Amounts = OrderedMap<int, int>;
  // The pets and the controlled role are kept in the player's save, not in the house's file, so
  // both documents are checked here.
  engine::SaveDocument& player = engine::Saves::Player();
  RequireAmount(File(), Key_Staff_Coins);
  for (const char* key : {Key_Staff_Exp, Key_Staff_Special_Order_RV_Watched, Key_Staff_Special_Order_Level})
    RequireCount(File(), key);
  for (const char* key : {Key_Staff_Exp2, Key_Staff_Furniture_Costed_Value})
    File().RequireEach<Amounts>(key, "counts", [](int, int amount) { return IsCount(amount); });
  // SetStoryStatus writes the id first and the state second, so a list of any other length can't
  // be read as a story.
  File().Require<Ids>(Key_Staff_Current_Story, "a story and its state", [](const Ids& story) {
    return story.size() == 2 && std::ranges::all_of(story, IsCount);
  });
  File().Repair<Furniture>(Key_Staff_UsingFurniture_2, "groups whose first variant is owned",
                           OwnFirstVariants);
  File().RequireEach<Ids>(Key_Staff_Unlock_House_List, "houses", [](int houseId) { return houseId >= 1; });
  File().RequireEach<Ids>(Key_Staff_Role_Friends, "companions", IsCompanion);
  player.RequireEach<Ids>(ConstStrings::petList, "pets", IsPet);
  player.Require<int>(ConstStrings::currentControlRoleID, "the player or a companion",
                      [](int roleId) { return roleId == 0 || IsCompanion(roleId); });
}

// The last unlocked house that exists in this version of the game. Houses from other versions stay on the
// list.
int NewestHouse() {
  // Newly unlocked houses are appended, so the search runs backwards. With {1, 2, 5} and no
  // resource for house 5, the result is 2. If no listed house has a resource, it is house 1.
  for (auto house = cache->houses.rbegin(); house != cache->houses.rend(); ++house) {
    if (engine::HasAddress(AddressableManager::GetStaffHouseRes(*house))) return *house;
    Error("Save: ", Key_Staff_Unlock_House_List, " names house ", *house, ", but there is no ",
          AddressableManager::GetStaffHouseRes(*house), "; going on with an earlier one");
  }
  return 1;
}

// Values that are already saved stay untouched, so this can run at every start.
void WriteDefaults() {
  File().SetIfMissing(Key_Staff_Exp, 0);
  File().SetIfMissing(Key_Staff_Current_Story, Ids{1, 0});
  File().SetIfMissing(Key_Staff_Current_Position, kZero);
  File().SetIfMissing(Key_Staff_Role_Friends, Ids{});
  File().SetIfMissing(Key_Staff_GiftBox_Position2, Positions{});
  File().SetIfMissing(Key_Staff_Coins, "0");
  // Derived from the balance, so a save that holds coins but lacks this flag gets true.
  File().SetIfMissing(Key_Staff_Having_Coins, StaffSaveData::CurrCoins() != 0);
  File().SetIfMissing(Key_Staff_OpenShopAfterUnlock_Bool, false);
  File().SetIfMissing(Key_Staff_ShopFreshRedDot_Bool, false);
  File().SetIfMissing(Key_Staff_OpenMultiBenefitMoneyAfterUnlock_Bool, false);
  File().SetIfMissing(Key_Staff_Unlock_House_List, Ids{1});
  File().SetIfMissing(Key_Staff_Current_House_Id, 1);
  File().SetIfMissing(Key_Staff_Function_Unlock, Features{});
  File().SetIfMissing(Key_Staff_Special_Order_Unlock, false);
  File().SetIfMissing(Key_Staff_Special_Order_Level, 1);
  File().SetIfMissing(Key_Staff_Special_Order_RV_Watched, 0);
}

// Unlocks the feature if the player is past the task that grants it. Returns whether this call unlocked it.
bool UnlockIfPassed(std::string_view feature) {
  // This relies on task ids rising in the order of play. If the feature belongs to task 12, it
  // stays locked while task 12 is the first one and is unlocked once that is task 13.
  const bool passed = StaffTaskData::GetFirstTaskId() > NewConfig::GetSystemUnlockTaskId(feature);
  if (!passed || StaffSaveData::IsFunctionUnlock(feature)) return false;
  StaffSaveData::SaveFunctionUnlock(feature);
  return true;
}

// Corrects the features' flags. Older versions didn't save all of them, so they may contradict what the
// player has.
void RepairFeatures() {
  using namespace EFunction;
  // The flag and the list contradict each other exactly when these two values are equal: unlocked
  // without a companion, or locked with one. In both cases saving the unlock sets the flag and
  // makes sure that companion 1 is on the list.
  if (StaffSaveData::IsFunctionUnlock(女友系统) == cache->friends.empty())
    StaffSaveData::SaveFunctionUnlock(女友系统);
  UnlockIfPassed(女友系统);
  UnlockIfPassed(活动关卡系统);
  // The time is written only when this call unlocks the feature, so later starts don't restart the
  // wait.
  if (UnlockIfPassed(皮肤兑换系统))
    File().Set(Key_Staff_Activity_Skin_Refresh_Time, std::to_string(Time::UtcSeconds()));

  // The same test as for companions, but saving this unlock adds no pet. It settles only the case
  // of a locked feature with pets.
  if (StaffSaveData::IsFunctionUnlock(宠物系统) == cache->pets.empty())
    StaffSaveData::SaveFunctionUnlock(宠物系统);
  UnlockIfPassed(宠物系统);
  // Covers both an old save without pets and a feature unlocked just above. It must come last,
  // when the flag has its final value.
  if (StaffSaveData::IsFunctionUnlock(宠物系统) && cache->pets.empty())
    StaffSaveData::UnlockRolePets(StaffSaveData::kFirstPet);

  for (const char* feature : {商城系统, 广告券系统, 钞票翻倍增益系统}) UnlockIfPassed(feature);
}

}  // namespace

void StaffSaveData::InitData() {
  DropFurnitureStatues();
  // Repairs come before the defaults and the cache, so that both work with checked values. A cache
  // built earlier would keep the old ones and could write them back later.
  RepairSavedValues();
  WriteDefaults();
  *cache = Cache();  // reads the values from the file again
  StaffTaskData::Init();
  EquipmentManager::Instance()->Init();
  // Needs the steps before it: UnlockIfPassed asks StaffTaskData for the first task, and a newly
  // added companion or pet gets its equipment data from EquipmentManager.
  RepairFeatures();
  InitExp();
}

engine::SaveDocument& StaffSaveData::File() { return engine::Saves::Document(File_StaffSaveData); }

// Features

bool StaffSaveData::IsFunctionUnlock(std::string_view name) { return cache->features.Get(name, false); }
// Refers to the cache itself, so later unlocks show through the reference.
const Features& StaffSaveData::FunctionUnlockDic() { return cache->features; }

// Calling this again for an unlocked feature repeats its follow-up. Companion 1 isn't added twice,
// but 活动关卡系统 has its order time set anew. UnlockIfPassed therefore tests the flag first.
void StaffSaveData::SaveFunctionUnlock(std::string_view name) {
  cache->features[std::string(name)] = true;
  // Saved before the follow-ups, so code they call already sees the feature as unlocked.
  File().Set(Key_Staff_Function_Unlock, cache->features);
  if (name == EFunction::女友系统) {
    UnlockRoleFriends(kGirlfriend);
    GameData::isFriendAIOn = GameData::ModifySavedValue(ConstStrings::isFriendAIOn, true);
  } else if (name == EFunction::活动关卡系统) {
    UnlockSpecialOrder();
  } else if (name == EFunction::皮肤兑换系统) {
    // The handler is optional. Without one, the unlock is complete once the flag is saved.
    if (*onSkinExchangeUnlocked) (**onSkinExchangeUnlocked)();
  } else if (name == EFunction::宠物系统) {
    GameData::isPetAIOn = GameData::ModifySavedValue(ConstStrings::isPetAIOn, true);
  } else if (name == EFunction::广告券系统) {
    GameData::SaveHavingdCoupon();
  }
}

// House coins

uint64_t StaffSaveData::CurrCoins() { return LoadAmount(File(), Key_Staff_Coins); }
bool StaffSaveData::CoinsEnough(uint64_t value) { return CurrCoins() >= value; }

void StaffSaveData::CoinsIncrease(uint64_t value) {
  ModifySavedValue(Key_Staff_Coins, value, /*minus=*/false);
  // Spending doesn't touch this flag, so it still says true when the balance is back at 0.
  SaveHavingCoins();
}

bool StaffSaveData::CoinsConsume(uint64_t value) {
  // ChangeAmount would clamp at 0 instead of refusing. With 50 coins and a price of 80, this line
  // returns false and nothing is taken; a price of 50 is accepted and leaves 0.
  if (!CoinsEnough(value)) return false;
  ModifySavedValue(Key_Staff_Coins, value, /*minus=*/true);
  return true;
}

void StaffSaveData::ModifySavedValue(std::string_view key, uint64_t value, bool minus) {
  ChangeAmount(File(), key, value, minus);
}

bool StaffSaveData::IsHavingCoins() { return cache->isHavingCoins; }

void StaffSaveData::SaveHavingCoins() {
  // exchange returns the previous flag, so the file is written only when it changes from false to
  // true.
  if (!std::exchange(cache->isHavingCoins, true)) File().Set(Key_Staff_Having_Coins, true);
}

// Houses

const Ids& StaffSaveData::UnlockHouseList() { return cache->houses; }

void StaffSaveData::AddUnlockHouseList(int houseId) {
  // The file is written only if the house was new to the list.
  if (AddOnce(cache->houses, houseId)) File().Set(Key_Staff_Unlock_House_List, cache->houses);
}

int StaffSaveData::CurrentHouseId() {
  // House ids start at 1, so 0 can mark a value that hasn't been worked out yet. The search then
  // runs once, until InitData replaces the cache.
  if (cache->currentHouseId == 0) {
    cache->currentHouseId = NewestHouse();
    // If the newest house isn't the saved one, the stored position belongs to another building and
    // is reset. The saved id stays as it is until SaveCurrentHouseId is called.
    if (cache->currentHouseId != File().Get<int>(Key_Staff_Current_House_Id, 1)) cache->currentPos = kZero;
  }
  return cache->currentHouseId;
}

void StaffSaveData::SaveCurrentHouseId(int houseId) {
  // Setting the cached id also keeps CurrentHouseId from searching for the newest house. The
  // position isn't reset here.
  cache->currentHouseId = houseId;
  File().Set(Key_Staff_Current_House_Id, houseId);
}

Vec3 StaffSaveData::CurrentPos() { return cache->currentPos; }
void StaffSaveData::SaveCurrentPos(Vec3 position) { cache->currentPos = position; }

// Stories

const Ids& StaffSaveData::CurStoryData() { return cache->story; }

void StaffSaveData::SetStoryStatus(int storyId, int state) {
  cache->story = {storyId, state};
  File().Set(Key_Staff_Current_Story, cache->story);
}

// Companions and pets

const Ids& StaffSaveData::RoleFriends() { return cache->friends; }
int StaffSaveData::RoleFriendCount() { return static_cast<int>(cache->friends.size()); }
const Ids& StaffSaveData::RolePets() { return cache->pets; }
int StaffSaveData::RolePetsCount() { return static_cast<int>(cache->pets.size()); }

void StaffSaveData::UnlockRoleFriends(int roleId) {
  // A role that is already listed returns early, so its equipment data isn't added a second time.
  if (!AddOnce(cache->friends, roleId)) return;
  EquipmentManager::Instance()->AddFriendEquipData(roleId);
  File().Set(Key_Staff_Role_Friends, cache->friends);
}

void StaffSaveData::UnlockRolePets(int petId) {
  // Works like UnlockRoleFriends, but the list belongs to the player's save.
  if (!AddOnce(cache->pets, petId)) return;
  EquipmentManager::Instance()->AddFriendEquipData(petId);
  engine::Saves::Player().Set(ConstStrings::petList, cache->pets);
}

ESex StaffSaveData::GetSexById(int roleId) {
  // The ranges are tested in rising order: 0 gives 男, 100 gives 女 and 101 gives 宠物_狗.
  return roleId == 0 ? ESex::男 : roleId <= kLastCompanion ? ESex::女 : ESex::宠物_狗;
}

ESex StaffSaveData::GetDisplaySexById(int roleId) {
  // The role whose skin is worn decides. If companion 5 wears the skin of role 0, this gives 男
  // while GetSexById(5) gives 女.
  return GetSexById(EquipmentManager::Instance()->GetUsingSkinRoleID(roleId));
}

// Gift boxes

Positions StaffSaveData::GiftBoxPositionDic() {
  // Returns a copy, so a change takes effect only when the whole map is set again, as the two
  // functions below do.
  return File().Get<Positions>(Key_Staff_GiftBox_Position2, {});
}
// A gift without an entry gives the zero position, which looks the same as one saved there.
Vec3 StaffSaveData::GetGiftBoxPos(int giftId) { return GiftBoxPositionDic().Get(giftId, kZero); }

void StaffSaveData::SaveGiftBoxPos(int giftId, Vec3 position) {
  Positions positions = GiftBoxPositionDic();
  positions[giftId] = position;
  File().Set(Key_Staff_GiftBox_Position2, positions);
}

void StaffSaveData::RemoveGiftBoxPos(int giftId) {
  Positions positions = GiftBoxPositionDic();
  // An unknown gift leaves the file untouched.
  if (positions.Remove(giftId)) File().Set(Key_Staff_GiftBox_Position2, positions);
}

// Shop and money buff

bool StaffSaveData::isOpenShopAfterUnlock() {
  return File().Get<bool>(Key_Staff_OpenShopAfterUnlock_Bool, false);
}
void StaffSaveData::SaveOpenShopAfterUnlock() { File().Set(Key_Staff_OpenShopAfterUnlock_Bool, true); }
bool StaffSaveData::isShopFreshRedDot() { return File().Get<bool>(Key_Staff_ShopFreshRedDot_Bool, false); }
void StaffSaveData::SaveShopFreshRedDot(bool shown) { File().Set(Key_Staff_ShopFreshRedDot_Bool, shown); }

bool StaffSaveData::isOpenMultiBenefitMoneyAfterUnlock() {
  return File().Get<bool>(Key_Staff_OpenMultiBenefitMoneyAfterUnlock_Bool, false);
}

void StaffSaveData::SaveOpenMultiBenefitMoneyAfterUnlock() {
  File().Set(Key_Staff_OpenMultiBenefitMoneyAfterUnlock_Bool, true);
}

// Special orders

void StaffSaveData::UnlockSpecialOrder() {
  File().Set(Key_Staff_Special_Order_Unlock, true);
  // An existing level is kept, so unlocking again doesn't lose progress, although the time below
  // is set anew.
  File().SetIfMissing(Key_Staff_Special_Order_Level, 1);
  // At 1,000,000 seconds this saves 956,800, as if the last refresh had been 12 hours ago.
  File().Set(Key_Staff_Special_Order_LastRefresh_Time,
             std::to_string(Time::UtcSeconds() - kSpecialOrderHeadStart));
}

bool StaffSaveData::IsSpecialOrderUnlock() { return File().Get<bool>(Key_Staff_Special_Order_Unlock, false); }
int StaffSaveData::SpecialOrderRVWatched() { return File().Get<int>(Key_Staff_Special_Order_RV_Watched, 0); }

void StaffSaveData::SpecialOrderRVViewedIncrease() {
  File().Set(Key_Staff_Special_Order_RV_Watched, SpecialOrderRVWatched() + 1);
}

int StaffSaveData::SpecialOrderLevel() { return File().Get<int>(Key_Staff_Special_Order_Level, 1); }
void StaffSaveData::SpecialOrderLevelIncrease() {
  File().Set(Key_Staff_Special_Order_Level, SpecialOrderLevel() + 1);
}

void StaffSaveData::SpecialOrderLevelDecreaseByRetryLevel() {
  // There is no lower bound here, so the level must have been raised before. The check at start-up
  // accepts no value below 0.
  File().Set(Key_Staff_Special_Order_Level, SpecialOrderLevel() - 1);
}
