/*
 * Holds the player's progress: the day, currencies, tools, skins, hired helpers and guides already
 * shown. InitData has to run before the rest; it repairs the save, fills in missing values and
 * copies the settings into fields, once per run. After that, getters mostly read the player save
 * directly and setters write it back at once through Load and Save. The exceptions are the level
 * and two currency flags, which `cache` mirrors, and a few switches kept in GameData's own fields,
 * so code that changes one of those must update both places.
 */
#include "state/save/game_data.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "bridges/msg_staff_to_greenhold.h"
#include "engine/storage/saves.h"
#include "framework/const_strings.h"
#include "framework/vela/event_util.h"
#include "framework/vela/list_extensions.h"
#include "sdk/analytics.h"
#include "state/global_data.h"
#include "state/role_data.h"
#include "state/save/item_data_system.h"
#include "state/save/mini_game_task.h"
#include "state/save/saved_amount.h"
#include "state/save/saved_time.h"
#include "state/tables/new_config.h"

namespace {

namespace Key = ConstStrings;
using engine::Saves;
using Ids = std::vector<int>;
using Stacks = OrderedMap<int, StackableItem>;

// Makes CurrLevel and CurrLevelNo fetch their number on first use.
constexpr int kNotLoaded = -1;
constexpr int kDiamondsPerHouse = 10;
constexpr int kHighestToolLevel = 100'000;  // far beyond what gold can buy
constexpr int kMaxItemCount = 100'000;      // nobody collects so many; far more would freeze the wardrobe

// Mirrors of saved or derived values. Writing Key::chapter alone leaves currLevel and currLevelNo
// stale, which is why SetCurrLevel and LevelIncrease refresh both.
struct Cache {
  bool isInit = false;
  int currLevel = kNotLoaded;
  int currLevelNo = kNotLoaded;
  bool isHavingDiamond = false;
  bool isHavingAdCoupon = false;
};
PerRun<Cache> cache;

// Flags that are true by default, in the order of the save file.
constexpr struct {
  const char* key;
  PerRun<bool>* setting;  // the copy that the game reads; null if it reads the save
} kSwitches[] = {
    {Key::isMusicOn, &GameData::isMusicOn},           {Key::isVibrateOn, &GameData::isVibrateOn},
    {Key::isSoundOn, &GameData::isSoundOn},           {Key::isSwitchMap, nullptr},
    {Key::isFriendAIOn, &GameData::isFriendAIOn},     {Key::isPetAIOn, &GameData::isPetAIOn},
    {Key::isGuideArrowOn, &GameData::isGuideArrowOn},
};

// Serves both as the list of valid names for the repair and as the full set that UseOneWorm
// refills from.
std::vector<std::string> AllWorms() { return {"蟑螂", "蜘蛛", "老鼠"}; }

template <class T>
T Load(std::string_view key, T otherwise = {}) {
  return Saves::Player().Get<T>(key, std::move(otherwise));
}

template <class T>
void Save(std::string_view key, const T& value) {
  Saves::Player().Set(key, value);
}

// Keeps a value that is already there, so start-up can run on each launch without resetting
// progress.
template <class T>
void SaveIfMissing(std::string_view key, const T& value) {
  Saves::Player().SetIfMissing(key, value);
}

// An entry that was never set counts as false.
template <class K>
bool LoadFlag(std::string_view key, K entry) {
  return Load<OrderedMap<K, bool>>(key).Get(entry, false);
}

// Reads the whole map, sets one entry and writes the map back. Flags are only ever raised here,
// never cleared.
template <class K>
void SaveFlag(std::string_view key, K entry) {
  auto flags = Load<OrderedMap<K, bool>>(key);
  flags[entry] = true;
  Save(key, flags);
}

// Also converts the gold of early versions, which saved it as an int.
void InitGold() {
  // A saved number of 250 becomes the text "250", and a negative one becomes "0". This comes first
  // so that the check below sees the text form.
  if (const std::optional<int64_t> old = Saves::Player().TryGet<int64_t>(Key::gold)) {
    Save(Key::gold, std::to_string(std::max<int64_t>(*old, 0)));
  }
  RequireAmount(Saves::Player(), Key::gold);
  SaveIfMissing<std::string>(Key::gold, "0");
}

// Enforces the limits that later code counts on, such as a day and upgrade levels of at least 1,
// tool levels from 0 to 100,000, and mini-game tasks that still have a row in the table.
void RepairSavedValues() {
  engine::SaveDocument& save = Saves::Player();
  for (const char* key : {Key::chapter, Key::strength, Key::capacity, Key::speed}) RequireCount(save, key, 1);
  RequireCount(save, Key::nearGenerateSkillBoxLevel);
  RequireAmount(save, Key::adCoupon);
  save.Require<int64_t>(Key::lastPlayTimeStamp, "a time", [](int64_t seconds) { return seconds >= 0; });
  save.RequireEach<OrderedMap<int, int>>(Key::roleToolsField, "tool levels", [](int, int level) {
    return level >= 0 && level <= kHighestToolLevel;
  });
  save.RequireEach<Ids>(Key::hiredEmployee, "numbers of hire areas", IsCount);
  save.RequireEach<std::vector<std::string>>(
      Key::unUsedWormsName, "kinds of critters",
      [](const std::string& worm) { return std::ranges::count(AllWorms(), worm) > 0; });
  save.RequireEach<Ids>(Key::MiniGameUnlockTask, "rows of 混色配置表",
                        [](int id) { return NewConfig::data_MiniGame().colormix.Get(id) != nullptr; });
}

// An amount of 0 stands for the configured price of one use; 3 stays 3.
uint64_t CouponsFor(uint64_t amount) {
  return amount != 0 ? amount : NewConfig::data_rvNameConfig().AdCoupon_Price;
}

// min_price is at most 1, so a single piece of gold makes the guide due until IsOnceUpgradeGuide
// is set.
bool UpgradeGuideIsDue() {
  return RoleData::baseData->min_price() <= static_cast<float>(GameData::CurrGold()) &&
         !GameData::IsOnceUpgradeGuide;
}

}  // namespace

// Start-up

void GameData::InitData() {
  Log("GameData.InitData(),", cache->isInit);
  // Sets the flag before the work starts, so a second call returns here and can't empty the
  // diamonds again.
  if (std::exchange(cache->isInit, true)) return;
  InitSaveData();
  InitSettingData();
}

void GameData::InitSaveData() {
  SaveData_Init();
  // The stored number has the opposite sense: 0 or no entry means the guide may still appear, and
  // SetFallStepStandPaint stores 1.
  CanFallStepStandPaint = Saves::Preferences().Get<int>(Key::canFallStepStandPaint, 0) == 0;
}

void GameData::SaveData_Init() {
  // The repair comes before anything is read, because the steps below already use the day and the
  // coupons.
  RepairSavedValues();
  SaveIfMissing(Key::chapter, 1);
  InitGold();
  SaveIfMissing(Key::needFirstUnlockSkillBuff, true);
  for (const char* level : {Key::strength, Key::capacity, Key::speed}) SaveIfMissing(level, 1);
  for (const auto& [key, setting] : kSwitches) SaveIfMissing(key, true);
  SaveIfMissing(Key::isAdCouponOn, false);
  SaveIfMissing(Key::hiredEmployee, Ids{});
  SaveIfMissing(Key::unUsedWormsName, AllWorms());
  SaveIfMissing(Key::skinUnLockPoint, 0.f);
  // Skin 1 is unlocked from the start, since currUseSkinId below also begins at 1.
  SaveIfMissing(Key::skinUnLockDic, OrderedMap<int, bool>{{1, true}});
  Save(Key::diamond, 0);  // the player loses all diamonds when the game closes
  SaveIfMissing<std::string>(Key::adCoupon, "0");
  SaveIfMissing<int64_t>(Key::lastPlayTimeStamp, 0);
  SaveIfMissing(Key::roleToolsField, OrderedMap<int, int>{});
  SaveIfMissing(Key::toolCartRemainTime, 0.f);
  SaveIfMissing(Key::currUseSkinId, 1);
  SaveIfMissing(Key::needSkinRedDot, false);
  SaveIfMissing(Key::needToolsRedDot, false);
  SaveIfMissing(Key::guideConstraint, OrderedMap<EnumGameStepType, bool>{});
  SaveIfMissing(Key::firstUnlockBtn, OrderedMap<EBtnType, bool>{});
  SaveIfMissing(Key::canGuideWorldTools, true);
  SaveIfMissing(Key::skillBuffFirstPopWindow, OrderedMap<ESkillBuffType, bool>{});
  SaveIfMissing(Key::nearGenerateSkillBoxLevel, 0);
  // Needs the day that is saved above. An existing list is kept, even an empty one, because an
  // empty list can mean that the player has finished the tasks.
  if (!Saves::Player().Has(Key::MiniGameUnlockTask)) InitMiniGameTask();
  Save(Key::havingDiamond, false);
  // Derived from the balance, so adCoupon has to be in place by now: a save with coupons but
  // without this flag starts with true.
  SaveIfMissing(Key::havingAdCoupon, CurrAdCoupon() != 0);
  SaveIfMissing(Key::petList, Ids{});
  SaveIfMissing(Key::currentControlRoleID, 0);

  // Items live in a document of their own. The limit covers Count and NewCount, and one stack
  // beyond it is enough to fail the check.
  engine::SaveDocument& items = Saves::Document(ItemDataSystem::ItemFile);
  items.RequireEach<Stacks>(ItemDataSystem::ItemData, "counts", [](int, const StackableItem& stack) {
    return std::max(stack.Count, stack.NewCount) <= kMaxItemCount;
  });
  items.SetIfMissing(ItemDataSystem::ItemData, Stacks{});

  // Matches the diamonds and the flag, which were both reset above.
  cache->isHavingDiamond = false;
  cache->isHavingAdCoupon = Load<bool>(Key::havingAdCoupon);
  AdCouponEnough();  // updates isAdCouponOn
}

void GameData::InitSettingData() {
  for (const auto& [key, setting] : kSwitches) {
    // Switches without a field are skipped; the game reads those from the save.
    if (setting) *setting = Load(key, true);
  }
}

// Lists the tasks of the days already behind the player: on day 5 it takes those with level 1 to 4
// and leaves out the one for day 5.
void GameData::InitMiniGameTask() {
  Ids passed;
  for (const 混色配置表_Entity& task : NewConfig::data_MiniGame().colormix) {
    if (task.level < CurrLevel()) passed.push_back(task.id);
  }
  Save(Key::MiniGameUnlockTask, passed);
}

// Level

int GameData::CurrLevel() {
  if (cache->currLevel == kNotLoaded) cache->currLevel = Load(Key::chapter, 1);
  return cache->currLevel;
}

int GameData::CurrLevelNo() {
  if (cache->currLevelNo == kNotLoaded) SetCurrLevelNo();
  return cache->currLevelNo;
}

void GameData::SetCurrLevel(int day) {
  Save(Key::chapter, day);
  // Has to precede SetCurrLevelNo, which works out the row from CurrLevel.
  cache->currLevel = day;
  SetCurrLevelNo();
}

void GameData::SetCurrLevelNo() { cache->currLevelNo = GlobalData::GetLevelNo(CurrLevel()); }

void GameData::LevelIncrease(int n) {
  // The task and the events belong to the day that was just played, so they come before the day
  // goes up.
  MiniGameTask::TryUnlockTask();
  Analytics::LogEvent("关卡数据", {{"stage", CurrLevel()}});
  if (CurrLevel() == 1) Analytics::LogEvent("新手引导", {{"label", "结束第一天"}, {"step", 2}});
  if (CurrLevel() == 2) Analytics::LogEvent("新手引导", {{"label", "结束第二天"}, {"step", 6}});

  ModifySavedValue(Key::chapter, n);
  // ModifySavedValue changes only the save, so the cached day is read back here, and the row after
  // it.
  cache->currLevel = Load(Key::chapter, 1);
  SetCurrLevelNo();
  // The mark set by MapSwitch lasts until the next level is finished.
  Save(Key::isSwitchMap, false);
}

int GameData::ConvertHouseToDiamond() {
  std::string digits = NewConfig::data_Level().Level.At(CurrLevelNo()).house_name;
  // Joins all digits of the name into one number: a name with 1 and 2 in it gives 12, hence 120
  // diamonds. A second number in a house's name would change the reward.
  std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
  return SystemStringExtension::ToInt(digits) * kDiamondsPerHouse;
}

// Currencies

uint64_t GameData::CurrGold() { return LoadAmount(Saves::Player(), Key::gold); }

void GameData::GoldIncrease(uint64_t amount) {
  // Saved before the refresh, so that whoever reacts to it reads the new balance.
  ModifySavedValue(Key::gold, amount, /*minus=*/false);
  Msg_StaffToGreenhold::RefreshCurrency();
}

void GameData::GoldIncrease(int amount) {
  // Widened before std::abs, because the lowest int has no positive counterpart in 32 bits. An
  // amount of -50 is taken away as 50.
  ModifySavedValue(Key::gold, std::abs(int64_t{amount}), amount < 0);
  Msg_StaffToGreenhold::RefreshCurrency();
}

bool GameData::GoldConsume(uint64_t amount) {
  // Refuses before anything changes, so false means that nothing was paid and no refresh was sent.
  if (CurrGold() < amount) return false;
  ModifySavedValue(Key::gold, amount, /*minus=*/true);
  Msg_StaffToGreenhold::RefreshCurrency();
  return true;
}

int GameData::CurrDiamond() { return Load<int>(Key::diamond); }

void GameData::DiamondIncrease(int n) {
  // The sum stays within the range of int and never drops below 0: 5 diamonds and n = -8 leave 0.
  Save(Key::diamond, std::max(AddWithinRange(CurrDiamond(), n), 0));
  SaveHavingDiamond();
}

bool GameData::DiamondConsume(int n) {
  // A negative n would pass the check for enough diamonds and then add some, so it is refused.
  if (n < 0 || !DiamondEnough(n)) return false;
  ModifySavedValue(Key::diamond, -n);
  return true;
}

bool GameData::DiamondEnough(int n) { return CurrDiamond() >= n; }
bool GameData::IsHavingDiamond() { return cache->isHavingDiamond; }

void GameData::SaveHavingDiamond() {
  // The flag stays up for the rest of the run, even once the diamonds are spent, and only the
  // first call writes the save.
  if (std::exchange(cache->isHavingDiamond, true)) return;
  Save(Key::havingDiamond, true);
}

uint64_t GameData::CurrAdCoupon() { return LoadAmount(Saves::Player(), Key::adCoupon); }

bool GameData::AdCouponEnough(uint64_t amount) {
  // Besides answering, this stores the answer in the save and in isAdCouponOn, so the switch
  // reflects the amount that was asked about last.
  isAdCouponOn = ModifySavedValue(Key::isAdCouponOn, CurrAdCoupon() >= CouponsFor(amount));
  return isAdCouponOn;
}

void GameData::AdCouponIncrease(uint64_t amount) {
  ModifySavedValue(Key::adCoupon, amount, /*minus=*/false);
  Msg_GreenholdToStaff::RefreshAdCoupon(amount, /*isAdd=*/true);
  AdCouponEnough();  // updates isAdCouponOn
}

bool GameData::AdCouponConsume(uint64_t amount) {
  const uint64_t price = CouponsFor(amount);
  // Kept from before the payment, because AdCouponEnough below judges what is left. With 3 coupons
  // and a price of 3, this returns true although the switch goes off.
  const bool enough = CurrAdCoupon() >= price;
  if (enough) {
    ModifySavedValue(Key::adCoupon, price, /*minus=*/true);
    Msg_GreenholdToStaff::RefreshAdCoupon(price, /*isAdd=*/false);
  }
  AdCouponEnough();  // updates isAdCouponOn
  return enough;
}

bool GameData::IsHavingAdCoupon() { return cache->isHavingAdCoupon; }

void GameData::SaveHavingdCoupon() {
  // Unlike its diamond counterpart, this flag is loaded at start-up, so once it is set it holds in
  // later runs too.
  if (std::exchange(cache->isHavingAdCoupon, true)) return;
  Save(Key::havingAdCoupon, true);
}

// Any saved value, by its key

void GameData::ModifySavedValue(std::string_view key, int n) { Save(key, AddWithinRange(Load<int>(key), n)); }

// Amounts are unsigned, so the direction is passed separately in `minus`.
void GameData::ModifySavedValue(std::string_view key, uint64_t n, bool minus) {
  ChangeAmount(Saves::Player(), key, n, minus);
}

// Hands the value back, so a caller can save it and use it in one expression, as AdCouponEnough
// does.
bool GameData::ModifySavedValue(std::string_view key, bool value) {
  Save(key, value);
  return value;
}

// A key that isn't saved reads as false and therefore becomes true.
bool GameData::SwitchSavedValue(std::string_view key) { return ModifySavedValue(key, !Load<bool>(key)); }

// Upgrades and tools

int GameData::CurrentStrength() { return Load(Key::strength, 1); }
int GameData::CurrentCapacity() { return Load(Key::capacity, 1); }
int GameData::CurrentSpeed() { return Load(Key::speed, 1); }
void GameData::UpgradeStrength(int n) { ModifySavedValue(Key::strength, n); }
void GameData::UpgradeCapacity(int n) { ModifySavedValue(Key::capacity, n); }
void GameData::UpgradeSpeed(int n) { ModifySavedValue(Key::speed, n); }

int GameData::GetToolLevelById(EToolsType kind) {
  return Load<OrderedMap<int, int>>(Key::roleToolsField).Get(static_cast<int>(kind));
}

void GameData::AddToolLevelById(EToolsType kind, int n) {
  auto levels = Load<OrderedMap<int, int>>(Key::roleToolsField);
  levels[static_cast<int>(kind)] += n;
  Save(Key::roleToolsField, levels);
  // Sent after the save, so listeners that ask for the tool's level get the new one.
  EventUtil::DispatchEvent("Player_Levelup_Tools", {kind});
}

// World map

void GameData::MapSwitch() {
  Save(Key::isSwitchMap, true);
  // Helpers don't move along to the new city; the hire areas there start out empty.
  Save(Key::hiredEmployee, Ids{});
}

bool GameData::IsSwitchMap() { return Load<bool>(Key::isSwitchMap); }
bool GameData::needSkinRedDot() { return Load<bool>(Key::needSkinRedDot); }
bool GameData::needToolsRedDot() { return Load<bool>(Key::needToolsRedDot); }
bool GameData::IsBtnUnlockByType(EBtnType button) { return LoadFlag(Key::firstUnlockBtn, button); }
void GameData::SetBtnUnlockByType(EBtnType button) { SaveFlag(Key::firstUnlockBtn, button); }

int GameData::CurrUseSkinId() { return Load(Key::currUseSkinId, 1); }
void GameData::SaveCurrUseSkinId(int id) { Save(Key::currUseSkinId, id); }
float GameData::CurrSkinUnlockPoint() { return Load<float>(Key::skinUnLockPoint); }
void GameData::SkinUnlockPointIncrease(float points) {
  Save(Key::skinUnLockPoint, CurrSkinUnlockPoint() + points);
}
bool GameData::GetSkinUnlockById(int id) { return LoadFlag(Key::skinUnLockDic, id); }
void GameData::UnlockSkinById(int id) { SaveFlag(Key::skinUnLockDic, id); }
Ids GameData::SkinUnlockProgressSortList() { return Load<Ids>(Key::skinUnlockSortList); }

// The list begins with the skins that the player's points pay for, sorted by recordid. The next one follows
// if the points pay for part of it, and then all others in the table's order.
void GameData::ResetUnlockSkinSort() {
  // The order is fixed once. Points earned later don't rearrange it.
  if (Saves::Player().Has(Key::skinUnlockSortList)) return;
  const TableRows<广告皮肤表_Entity>& skins = NewConfig::data_Skin_AD().Skin_AD;
  const float points = CurrSkinUnlockPoint();

  Ids order;
  float paid = 0;
  // Sorts a copy, so the table keeps its own order for the second loop.
  for (const auto& skin :
       ListExtensions::CustomSort(std::vector(skins.begin(), skins.end()), DescendingComparer{})) {
    // With 25 points and costs of 10, 10 and 20, the first two are paid in full (20). The third
    // would need 40, but 5 points are left for it, so it comes next. With exactly 20 points
    // nothing is left, and the third gets no special place.
    if (points < paid + skin.cost) {
      if (points > paid) order.push_back(skin.id);
      break;
    }
    order.push_back(skin.id);
    paid += skin.cost;
  }
  // Adds the remaining skins; the check keeps those already placed from appearing twice.
  for (const 广告皮肤表_Entity& skin : skins) {
    if (std::ranges::count(order, skin.id) == 0) order.push_back(skin.id);
  }
  Save(Key::skinUnlockSortList, order);
  Log("ResetUnlockSkinSort : ", engine::ToJsonText(order));
}

int GameData::DescendingComparer::Compare(const 广告皮肤表_Entity& a, const 广告皮肤表_Entity& b) const {
  // Subtracting two comparisons gives 1, 0 or -1 and can't overflow, as subtracting two large
  // numbers could.
  return (a.recordid > b.recordid) - (a.recordid < b.recordid);
}

Ids GameData::miniGameUnlockTaskList() { return Load<Ids>(Key::MiniGameUnlockTask); }

void GameData::UnlockMiniGameTask(int id) {
  Ids tasks = miniGameUnlockTaskList();
  // Keeps each id in the list once, so unlocking a task again changes nothing.
  if (std::ranges::count(tasks, id) > 0) return;
  tasks.push_back(id);
  Save(Key::MiniGameUnlockTask, tasks);
}

void GameData::FinishMiniGameTask(int id) {
  Ids tasks = miniGameUnlockTaskList();
  // Writes the save only if the task was in the list.
  if (std::erase(tasks, id) > 0) Save(Key::MiniGameUnlockTask, tasks);
}

// Helpers at work

Ids GameData::HiredEmployee() { return Load<Ids>(Key::hiredEmployee); }
int GameData::HiredEmployeeCount() { return ListExtensions::Length(HiredEmployee()); }

// Doesn't look for duplicates: hiring the same index twice makes HiredEmployeeCount go up by two.
void GameData::HireEmployee(int index) {
  Ids hired = HiredEmployee();
  hired.push_back(index);
  Save(Key::hiredEmployee, hired);
}

// Passes on a reference to a list that is kept elsewhere, whereas PetList builds a new one from
// the save on each call.
const Ids& GameData::RoleFriends() { return Msg_StaffToGreenhold::RoleFriends(); }
int GameData::RoleFriendCount() { return ListExtensions::Length(RoleFriends()); }
Ids GameData::PetList() { return Load<Ids>(Key::petList); }
int GameData::CurrentControlRoleID() { return Load<int>(Key::currentControlRoleID); }
void GameData::SaveCurrentControlRoleID(int id) { Save(Key::currentControlRoleID, id); }

// Guides that are shown only once

bool GameData::NeedUpgradeGuide() {
  if (!UpgradeGuideIsDue()) return false;
  // The preferences are read only once the guide is due. If they say that it was shown, the field
  // remembers it, and later calls stop at the check above.
  IsOnceUpgradeGuide = Saves::Preferences().Get<int>(Key::firstPropertyUpgradeGuide, 0) != 0;
  return !IsOnceUpgradeGuide;
}

void GameData::SetUpgradeGuide() {
  // Does nothing while the guide isn't due, so calling this too early doesn't use the guide up.
  if (!UpgradeGuideIsDue()) return;
  Saves::Preferences().Set(Key::firstPropertyUpgradeGuide, 1);
  IsOnceUpgradeGuide = true;
}

// Stored per kind of work, so having seen the guide for one kind doesn't hide it for another.
bool GameData::IsStepGuided() { return LoadFlag(Key::guideConstraint, *GlobalData::currentStepType); }
void GameData::SaveStepGuided() { SaveFlag(Key::guideConstraint, *GlobalData::currentStepType); }

void GameData::SetFallStepStandPaint() {
  // Changes both the preference for later runs and the field for this one.
  Saves::Preferences().Set(Key::canFallStepStandPaint, 1);
  CanFallStepStandPaint = false;
}

bool GameData::CanGuideWorldTools() { return Load<bool>(Key::canGuideWorldTools); }
void GameData::SetCanGuideWorldTools() { Save(Key::canGuideWorldTools, false); }

// Skills

OrderedMap<ESkillBuffType, bool> GameData::SkillBuffPopWindowDic() {
  return Load<OrderedMap<ESkillBuffType, bool>>(Key::skillBuffFirstPopWindow);
}

void GameData::SaveSkillBuffPopWindowDic(const OrderedMap<ESkillBuffType, bool>& dictionary) {
  Save(Key::skillBuffFirstPopWindow, dictionary);
}

int GameData::NearGenerateSkillBoxLevel() { return Load<int>(Key::nearGenerateSkillBoxLevel); }
// Remembers the day itself, not the table row that it maps to.
void GameData::SaveNearGenerateSkillBoxLevel() { Save(Key::nearGenerateSkillBoxLevel, CurrLevel()); }

// Empties the counts that AddSkillBuff and UseSkillBuff build up; these live in memory and aren't
// written to the save here.
void GameData::SkillBuffInit() {
  BuyItems->clear();
  UsedItems->clear();
  UsedCoins = 0;
}

// Adds to the count for the id, so several calls with the same item sum up.
void GameData::AddSkillBuff(int id, int count) { (*BuyItems)[id] += count; }
void GameData::UseSkillBuff(int id, int count) { (*UsedItems)[id] += count; }

// Time and critters

int64_t GameData::LastPlayTimeStamp() { return Load<int64_t>(Key::lastPlayTimeStamp); }
void GameData::SavePlayTimeStamp() { Save(Key::lastPlayTimeStamp, Time::UtcSeconds()); }
int64_t GameData::PlayTimeStampSub() {
  int64_t last = LastPlayTimeStamp();
  return SavedTime::SecondsSince(last);
}

std::string GameData::UseOneWorm() {
  auto unused = Load<std::vector<std::string>>(Key::unUsedWormsName);
  // Covers a saved list that is empty; without the refill there would be no name to draw.
  if (unused.empty()) unused = AllWorms();
  // Relies on Range leaving out its upper bound: with three names left, the index is 0, 1 or 2.
  const auto drawn = unused.begin() + Random::Range(0, ListExtensions::Length(unused));
  // Copied before the erase, which invalidates the iterator.
  std::string worm = *drawn;
  unused.erase(drawn);
  // Drawn names don't come back until the list runs out, so one full round shows each of the three
  // kinds once. The refill can bring the last one straight back.
  Save(Key::unUsedWormsName, unused.empty() ? AllWorms() : unused);
  return worm;
}
