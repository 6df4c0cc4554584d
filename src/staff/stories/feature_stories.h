// The stories that present a new button.
#pragma once

#include "staff/stories/staff_story_base.h"

// The couple stand face to face and talk. Then the guide's finger points at what they talked about.
class StaffStoryTalk : public StaffStoryBase {
 public:
  static void Describe(Type<StaffStoryTalk>& type);

 private:
  Routine Start_StorySequence() final;
  virtual Routine Present() = 0;
  virtual Part TheirPart() const { return Part::Stands; }

  Marker positionMajor_1, positionNpc_1;
  StoryLines dialogList_1;
};

class StaffStory_ReadyToHouse2 : public StaffStoryTalk {
  Routine Present() override;
};

class StaffStory_ReadyToHouse3 : public StaffStory_ReadyToHouse2 {
  Part TheirPart() const override { return Part::Walks; }
};

class StaffStory_MultiBenifitMoney : public StaffStoryTalk {
  Routine Present() override;
};

class StaffStory_UnlockGameShop : public StaffStoryTalk {
  Routine Present() override;
};

class StaffStory_UnlockSkinMix : public StaffStoryTalk {
  Routine Present() override;
};

// The couple talk about the farm. Then the guide's finger points at the task book.
class StaffStory_ReadyToHouse4 : public StaffStoryBase {
 public:
  static void Describe(Type<StaffStory_ReadyToHouse4>& type);

 private:
  Routine Start_StorySequence() override;

  SStoryPosition positionMajor_1, positionNpc_1;
  StoryLines dialogList_1;
};

// A letter from a dinosaur park arrives in the mailbox.
class StaffStory_SpecialLevel : public StaffStoryBase {
 public:
  static void Describe(Type<StaffStory_SpecialLevel>& type);

 private:
  Routine Start_StorySequence() override;
  static Routine OpenMailbox();
  Routine GuideToLetter();

  Marker posMajor_Start, posNpc_Start;
  SStoryPosition positionMajor_1, positionNpc_1;
  StoryLines dialogList_1;
};
