// The data types for writing stories.
#pragma once

#include <string>
#include <vector>

#include "framework/engine_names.h"

// The player, the other speaker, and the companion if three people talk.
enum class EStoryRole { Major, NPC, Friend };
DESCRIBED_ENUM(EStoryRole, Major, NPC, Friend)

struct SStoryDialog {
  EStoryRole role = EStoryRole::Major;
  std::string Content;

  static void Describe(Type<SStoryDialog>& type);
};
using StoryLines = std::vector<SStoryDialog>;

// A walk from one marker to another.
struct SStoryPosition {
  Ref<SceneObject> startPosition, endPositions;

  static void Describe(Type<SStoryPosition>& type);
};

enum class EStoryStartConditionType { None, GameDay, storyID };
DESCRIBED_ENUM(EStoryStartConditionType, None, GameDay, storyID)
enum class EStoryEndConditionType { None, GameDay, ChangeFurniture };
DESCRIBED_ENUM(EStoryEndConditionType, None, GameDay, ChangeFurniture)
enum class EStoryTrigger { Auto, Manual };
DESCRIBED_ENUM(EStoryTrigger, Auto, Manual)
enum class EStoryGuideType { None, OpenDoor, EnterGame, BuyFurniture };
DESCRIBED_ENUM(EStoryGuideType, None, OpenDoor, EnterGame, BuyFurniture)
enum class EStoryGuideForceType { Strong, Weak };
DESCRIBED_ENUM(EStoryGuideForceType, Strong, Weak)

struct StaffStoryOne {
  SStoryPosition positionA, positionB;
  StoryLines dialogsBefore;
  EStoryGuideType guideType = EStoryGuideType::None;
  EStoryGuideForceType guideForceType = EStoryGuideForceType::Strong;
  StoryLines dialogsAfter;

  static void Describe(Type<StaffStoryOne>& type);
};

// A designer's outline of a story, for templates. No code reads it.
class StaffStoryConfig : public Component {
 public:
  EStoryStartConditionType startCondition = EStoryStartConditionType::None;
  EStoryEndConditionType endCondition = EStoryEndConditionType::None;
  EStoryTrigger trigger = EStoryTrigger::Auto;
  std::vector<StaffStoryOne> stores;

  static void Describe(Type<StaffStoryConfig>& type);
};
