// The stories of the first three days. A story can start again on its day, for example if the player quit or
// came home before the work was done. It then goes straight to its last step.
#pragma once

#include "staff/stories/staff_story_base.h"

// The player arrives by car, gets the key from the old owner, and is sent to work.
class StaffStory_1 : public StaffStoryBase {
 public:
  static void Describe(Type<StaffStory_1>& type);

 private:
  Routine Start_StorySequence() override;
  Routine Arrive(Actor role);

  Actor npc, car;
  std::shared_ptr<Template> templateKey, templateDoorParticle;
  SStoryPosition positionCar_1, positionMajor_1;
  Marker positionCar_2, positionMajor_2, positionNpc_2, positionNpc_3;
  StoryLines dialogList_1, dialogList_2, dialogList_3;
};

// The player buys the floor of the living room.
class StaffStory_2 : public StaffStoryBase {
 public:
  static void Describe(Type<StaffStory_2>& type);

 private:
  Routine Start_StorySequence() override;

  SStoryPosition positionMajor_1;
  StoryLines dialogList_1;
};

// The money is spent, so the player goes back to work.
class StaffStory_3 : public StaffStoryBase {
 public:
  static void Describe(Type<StaffStory_3>& type);

 private:
  Routine Start_StorySequence() override;

  StoryLines dialogList_1;
};

// A parcel with clothes lies at the door.
class StaffStory_4 : public StaffStoryBase {
 public:
  static void Describe(Type<StaffStory_4>& type);

 private:
  Routine Start_StorySequence() override;
  void ShowGiftView();

  int giftBagId = 2001;
  Actor giftBagObj;
  SStoryPosition positionMajor_1;
  StoryLines dialogList_1;
};
