#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/vela/singleton.h"

class StaffStoryBase;

enum class StoryState { Wait, Executing, Completed };

// Chooses the story that plays in the house. Each numbered story belongs to a day, and the save
// contains the number of the next one. Named stories come with a task's reward and play once.
class StaffStoryManager : public SingletonBehaviour<StaffStoryManager> {
 public:
  static constexpr int kFirstPurchaseStory = 2;
  static constexpr int kNamedStory = 1000;

  struct SStoryConf {
    int storyID = 0;
    int triggerLevel = 0;
    std::shared_ptr<Template> storyTemplate;

    static void Describe(Type<SStoryConf>& type);
  };

  Ref<StaffStoryBase> currentStory;  // null between stories
  int currentStoryID = 0;

  static std::shared_ptr<Template> NamedStory(std::string_view name);  // null while its file isn't loaded
  static bool IsPlaying();
  static bool IsPlaying(int storyId);

  void RefreshStory() { TryStartNewStory(RefreshStoryStatus()); }
  int RefreshStoryStatus();          // skips stories no longer needed; returns the next one
  void TryStartNewStory(int index);  // ends the running story, even if story `index` isn't due
  void CreateStory(int storyID);
  void CreateStory(const std::string& storyName, int targetHouseId);  // goes to that house first
  void EndStory();                                                    // works at any point of the script
  void SkipStory();                                                   // goes on to the next numbered story

  static void Describe(Type<StaffStoryManager>& type);
  void OnWake() override;

 private:
  bool IsDue(int storyID) const;
  void Begin(int storyID, const std::shared_ptr<Template>& story);

  std::vector<SStoryConf> _storyList;
  std::map<int, SStoryConf> _storyDic;
  int _maxStoryId = 0;
};
