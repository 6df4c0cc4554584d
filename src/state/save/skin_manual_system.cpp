/*
 * Builds the skin album from the table and tracks its reward stages. The stage claimed last is a
 * single saved number, 0 before the first claim, and the next stage is looked up under that number
 * plus one. IsAbleToGetReward compares the number of owned skins with what the next stage asks
 * for. StageIncrease doesn't check this, so callers have to test first.
 */
#include "state/save/skin_manual_system.h"

#include <stdexcept>

#include "engine/storage/saves.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"

namespace {

// The album has the table's order, except that the skins kFirstMoved to kLastMoved come before kFirstSuit.
constexpr int kFirstMoved = 11107;
constexpr int kLastMoved = 11412;
constexpr int kFirstSuit = 12101;

int Stage() { return StaffSaveData::File().Get<int>(SkinManualSystem::SkinManualRewardStage, 0); }

ptrdiff_t PositionOf(const std::vector<int>& skins, int id) {
  const auto found = std::ranges::find(skins, id);
  if (found == skins.end()) throw std::runtime_error(Concat("the album needs the skin ", id));
  return found - skins.begin();
}

// For example, 11107 becomes 1110, 111 and then 11. An id below 100 is returned as it is.
int FirstTwoDigits(int id) {
  while (id >= 100) id /= 10;
  return id;
}

}  // namespace

std::vector<int> SkinManualSystem::GetSkinManual() {
  std::vector<int> skins = ItemDataSystem::GetTypeItems(ItemTypeEnum::皮肤);
  const ptrdiff_t newIndex = PositionOf(skins, kFirstSuit);
  const auto first = skins.begin() + PositionOf(skins, kFirstMoved);
  // The + 1 includes kLastMoved itself. If that skin stood before kFirstMoved, max would make the
  // range empty instead of reversed.
  const auto end = std::max(first, skins.begin() + PositionOf(skins, kLastMoved) + 1);
  // The skins are copied first, because erase invalidates both iterators.
  const std::vector<int> moved(first, end);
  skins.erase(first, end);
  // newIndex was found in the longer list, so it is capped at the end of the shortened one.
  skins.insert(skins.begin() + std::min(newIndex, std::ssize(skins)), moved.begin(), moved.end());
  return skins;
}

std::vector<int> SkinManualSystem::GetOwnedSkinData() {
  const OrderedMap<int, StackableItem> owned = ItemDataSystem::OwnedItems();
  std::vector<int> skins = ItemDataSystem::GetTypeItems(ItemTypeEnum::皮肤);
  // Having an entry is enough, so a skin whose count has dropped to 0 stays in the list.
  std::erase_if(skins, [&](int id) { return !owned.Contains(id); });
  // Sorts by the leading two digits before the whole id, so 110001 (11) comes before 12101 (12)
  // although it is the larger number.
  std::ranges::sort(skins, {}, [](int id) { return std::pair(FirstTwoDigits(id), id); });
  return skins;
}

const 皮肤图鉴表_Entity* SkinManualSystem::GetCollectQuest() {
  return NewConfig::data_SkinCollections().skinCollect.Get(Stage() + 1);
}

const 皮肤图鉴表_Entity* SkinManualSystem::GetLastStageQuest() {
  return NewConfig::data_SkinCollections().skinCollect.Get(Stage());
}

bool SkinManualSystem::IsAbleToGetReward() {
  const 皮肤图鉴表_Entity* next = GetCollectQuest();
  // Without a next stage the pointer is null and the answer is false.
  return next && std::ssize(GetOwnedSkinData()) >= next->collectQuest;
}

void SkinManualSystem::StageIncrease() { StaffSaveData::File().Set(SkinManualRewardStage, Stage() + 1); }
