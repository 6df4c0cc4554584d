// The stories in which the family moves house.
#pragma once

#include "staff/stories/staff_story_base.h"

// The family arrives by car, unlocks the door and has a first look around.
class StaffStory_FirstEnterHouse2 : public StaffStoryBase {
 public:
  static void Describe(Type<StaffStory_FirstEnterHouse2>& type);

 private:
  Routine Start_StorySequence() override;

  Actor car;
  std::shared_ptr<Template> templateKey, templateDoorParticle;
  SStoryPosition positionCar_1, positionMajor_1, positionNpc_1, positionPet_1;
  Marker positionCar_2, positionMajor_2, positionNpc_2, positionPet_2;
  StoryLines dialogList_1, dialogList_2;
};

// Like StaffStory_FirstEnterHouse2, but the dog gets out of the car last.
class StaffStory_FirstEnterHouse3 : public StaffStoryBase {
 public:
  static void Describe(Type<StaffStory_FirstEnterHouse3>& type);

 private:
  Routine Start_StorySequence() override;

  Actor car;
  std::shared_ptr<Template> templateKey, templateDoorParticle;
  SStoryPosition positionCar_1, positionMajor_1, positionFriend_1, positionPet_1;
  Marker positionCar_2, positionMajor_2, positionFriend_2, positionPet_2;
  StoryLines dialogList_1, dialogList_2;
};

// The farm: the family walks up the lane to the farmhouse, and the player buys its floor.
class StaffStory_FirstEnterHouse4 : public StaffStoryBase {
 public:
  void GiveWithoutScene() const override;  // gives the gold that the player lacks for the floor

  static void Describe(Type<StaffStory_FirstEnterHouse4>& type);

 private:
  Routine Start_StorySequence() override;
  void OpenGate();

  Actor car;
  Ref<SceneObject> _cameraCar, _cameraGirl, _cameraBoy;
  SStoryPosition positionCar_1, positionMajor_1, positionFriend_1, positionPet_1;
  Marker positionCar_2, positionMajor_3, positionFriend_3, positionPet_3;
  StoryLines dialogList_1, dialogList_2, dialogList_3, dialogList_4;
};
