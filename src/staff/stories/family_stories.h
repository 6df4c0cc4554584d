// The stories in which the family grows.
#pragma once

#include "staff/stories/staff_story_base.h"

// The player's girlfriend arrives by car, and stays as the companion.
class StaffStory_5 : public StaffStoryBase {
 public:
  static void Describe(Type<StaffStory_5>& type);

 private:
  Routine Start_StorySequence() override;
  Routine Hug(Actor role);

  Actor npc, car;
  std::shared_ptr<Template> templateHeart;
  Ref<SceneObject> _cameraGirl;
  SStoryPosition positionCar_1, positionMajor_1, positionNpc_1;
  Marker positionCar_2, positionMajor_2, positionNpc_2;
  StoryLines dialogList_1, dialogList_2;
};

// The couple choose a dog, and a driver brings it from the shelter.
class StaffStory_AdoptOnePet : public StaffStoryBase {
 public:
  void GiveWithoutScene() const override;

  static void Describe(Type<StaffStory_AdoptOnePet>& type);

 private:
  Routine Start_StorySequence() override;
  void LetPetOut();
  void LetPetMoveIn();

  Actor car, driver;
  Actor pet;  // it has a child "pets_<id>" for each dog
  SStoryPosition positionCar_1, positionDriver_1, positionMajor_1, positionFriend_1;
  Marker positionCar_2;
  StoryLines dialogList_1, dialogList_2, dialogList_3;
};

// The uncle visits and leaves coupons.
class StaffStory_GetAdsCoupon : public StaffStoryBase {
 public:
  void GiveWithoutScene() const override;

  static void Describe(Type<StaffStory_GetAdsCoupon>& type);

 private:
  Routine Start_StorySequence() override;
  void ShowCoupons();

  Actor uncle;
  Marker positionMajor_1, positionFriend_1;
  SStoryPosition positionUncle_1;
  Ref<SceneObject> _cameraUncle;
  StoryLines dialogList_1, dialogList_2;
  uint64_t unshownCoupons_ = 0;
};
