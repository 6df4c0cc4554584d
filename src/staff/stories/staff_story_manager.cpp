/*
 * Chooses which story plays in the house, starts it and ends it. Numbered stories go in order:
 * RefreshStoryStatus moves the saved number past stories that are over or no longer wanted,
 * TryStartNewStory checks whether the story is due, and Begin creates it and runs Init. Named
 * stories leave the saved number alone and may change the house first. Only one story is held at a
 * time, in currentStory, so Begin ends the previous one before it creates the next.
 */
#include "staff/stories/staff_story_manager.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "framework/tessel/res.h"
#include "staff/house/staff_manager.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/stories/staff_story_base.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"

namespace {

constexpr char kNamedStories[] = "Assets/GameStaff/ArtConfig/剧情_";
constexpr int kParcelStory = 4, kGirlfriendStory = 5;
constexpr int kCottage = 1;  // the house of the numbered stories
constexpr uint64_t kGoldForFirstPurchase = 100;

int SavedStory() { return StaffSaveData::CurStoryData().front(); }
void Save(int storyID, StoryState state) { StaffSaveData::SetStoryStatus(storyID, static_cast<int>(state)); }

// Whether Play has been tapped. A story must not begin then, because it would talk over the black screen.
bool IsLeavingForWork() {
  const Ref<StaffUI_ButtonDownProp> bar = StaffView_MainUI::UI_ButtonDownProp;
  // A missing bar counts as leaving, so no story begins before the bar exists.
  return !bar || bar->IsLeaving();
}

// Returns this story, or a later one if the player already has what this one gives.
int FirstWantedFrom(int storyID) {
  if (storyID == StaffStoryManager::kFirstPurchaseStory && StaffSaveData::GetPurchasedTotalCount() >= 1)
    return storyID + 1;
  // Also skips the girlfriend's story, because a task plays it.
  if (storyID == kParcelStory && ItemDataSystem::HasEquip()) return kGirlfriendStory + 1;
  // 5 is reached from 4 when story 4 is over or not listed, or straight from the save. With a
  // friend it becomes 6, without one it stays 5.
  if (storyID == kGirlfriendStory && StaffSaveData::RoleFriendCount() >= 1) return kGirlfriendStory + 1;
  return storyID;
}

}  // namespace

void StaffStoryManager::SStoryConf::Describe(Type<SStoryConf>& type) {
  type.Fields<&SStoryConf::storyID, &SStoryConf::triggerLevel, &SStoryConf::storyTemplate>();
}
DESCRIBED(StaffStoryManager::SStoryConf);

void StaffStoryManager::Describe(Type<StaffStoryManager>& type) {
  type.Fields<&StaffStoryManager::_storyList>();
}
DESCRIBED(StaffStoryManager);

void StaffStoryManager::OnWake() {
  SingletonBehaviour::OnWake();
  for (const SStoryConf& story : _storyList) {
    // emplace keeps the first entry of a number and returns false for a duplicate.
    if (!_storyDic.emplace(story.storyID, story).second) Error("Story ", story.storyID, " is listed twice.");
    _maxStoryId = std::max(_maxStoryId, story.storyID);
  }
}

std::shared_ptr<Template> StaffStoryManager::NamedStory(std::string_view name) {
  return Res::getRes<Template>(Concat(kNamedStories, name, ".prefab"));
}

bool StaffStoryManager::IsPlaying() { return Instance() && Instance()->currentStory; }
bool StaffStoryManager::IsPlaying(int storyId) {
  return IsPlaying() && Instance()->currentStoryID == storyId;
}

// Example: 3 is saved, the current level is 6, story 3 has trigger level 5 and story 4 has 8.
// Story 3 is over, so the number becomes 4. Story 4 is still ahead, and unless the player already
// has its gift, the loop stops, saves 4 as waiting and returns it. After the last story the result
// is above _maxStoryId, and IsDue rejects it because no entry has that number.
int StaffStoryManager::RefreshStoryStatus() {
  int id = SavedStory();
  while (id <= _maxStoryId) {
    const auto story = _storyDic.find(id);
    const bool isOver =
        story == _storyDic.end() || story->second.triggerLevel < Msg_GreenholdToStaff::CurrLevel();
    const int next = isOver ? id + 1 : FirstWantedFrom(id);
    if (next == id) break;
    id = next;
  }
  // Saved only on a change. Otherwise a story in the Executing state would be set back to Wait and
  // would no longer count as resumed.
  if (id != SavedStory()) Save(id, StoryState::Wait);
  return id;
}

bool StaffStoryManager::IsDue(int storyID) const {
  const auto story = _storyDic.find(storyID);
  if (story == _storyDic.end() || IsLeavingForWork()) return false;
  // The level must match exactly: a lower one is too early, and RefreshStoryStatus passes over a
  // story once the level is higher. With 99 gold the first purchase story keeps waiting.
  return story->second.triggerLevel == Msg_GreenholdToStaff::CurrLevel() &&
         StaffSaveData::CurrentHouseId() == kCottage &&
         (storyID != kFirstPurchaseStory || Msg_GreenholdToStaff::CurrGold() >= kGoldForFirstPurchase);
}

void StaffStoryManager::TryStartNewStory(int index) {
  EndStory();
  if (!IsDue(index)) return;
  // When its turn comes, the story is chosen anew instead of reusing `index`, because the saved
  // number or the level may have changed by then.
  if (StaffView_MainUI::Instance()->IsTaken())
    return StaffView_MainUI::Instance()->OpenInTurn([this] { RefreshStory(); });
  CreateStory(index);  // before Save, because the story reads the saved state to know whether it resumes
  Save(index, StoryState::Executing);
}

void StaffStoryManager::CreateStory(int storyID) { Begin(storyID, _storyDic.at(storyID).storyTemplate); }

void StaffStoryManager::CreateStory(const std::string& storyName, int targetHouseId) {
  if (storyName.empty() || IsLeavingForWork()) return;
  if (StaffView_MainUI::Instance()->IsTaken())
    return StaffView_MainUI::Instance()->OpenInTurn([=, this] { CreateStory(storyName, targetHouseId); });
  if (StaffSaveData::CurrentHouseId() == targetHouseId)
    return Begin(kNamedStory, Res::Need<Template>(Concat(kNamedStories, storyName, ".prefab")));
  // After the move this function runs again from the top, so the checks are repeated. The house
  // then matches, and Begin is reached.
  StaffManager::Instance()->ConvertScene(targetHouseId, [=, this] { CreateStory(storyName, targetHouseId); });
}

void StaffStoryManager::Begin(int storyID, const std::shared_ptr<Template>& story) {
  EndStory();
  // Number and story are set before Init, so IsPlaying already answers correctly for code that
  // Init runs.
  currentStoryID = storyID;
  currentStory = Ref(Copy(story, StaffManager::Instance()->TempLayer))->Need<StaffStoryBase>();
  // If Init fails, the half-started story is stopped and destroyed, so that its changes to the
  // house are undone.
  if (!engine::Guarded(Object(), [this] { currentStory->Init(); })) EndStory();
}

void StaffStoryManager::EndStory() {
  // Emptied before Stop, so a nested call to EndStory finds nothing and returns.
  const Ref<StaffStoryBase> story = std::exchange(currentStory, nullptr);
  if (!story) return;
  // Must come before Destroy, because Stop calls Clear, and the undo steps use the story object.
  story->Stop();
  Destroy(story->Object());
  Delay(this, 0, [] { StaffGiftManager::Instance()->Init(); });  // does nothing if the next story has begun
}

void StaffStoryManager::SkipStory() {
  StaffStoryBase::CloseViews();
  // Skipping story 3 saves 4 as waiting. RefreshStory then works from that number.
  Save(SavedStory() + 1, StoryState::Wait);
  RefreshStory();
}
