#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "staff/stories/staff_story_config.h"
#include "state/tables/enums.h"

class StaffAIMove;
class StaffRoleBase;
class StaffScene;
class StoryRoof;

// A scripted scene in the house. Its script is one routine made of the steps below. Each step notes how to
// undo what it has changed in the house, so that Clear can restore everything at any point of the script.
class StaffStoryBase : public Component {
 public:
  float turnTime = 0.2f;

  void Init();  // hides the HUD, blocks the stick and starts the script
  void Stop();  // for the manager: stops the script at any point, and calls Clear
  bool IsCleared() const { return isCleared_; }
  static void CloseViews();  // closes dialog and guide, whoever opened them

  // Gives the gift of a story that can't play. It may be called on the template, where OnWake hasn't run.
  virtual void GiveWithoutScene() const {}

  static void Describe(Type<StaffStoryBase>& type);
  void OnDestroy() override;

 protected:
  // Steps ignore a null actor: the family may have no dog yet.
  using Actor = Ref<SceneObject>;
  using Marker = Ref<SceneObject>;
  enum class Part { Stands, Walks };

  static constexpr float kAwayFromCamera = 0, kToCamera = 180;  // yaw
  static constexpr float kFirstFrames = 0.1f;                   // seconds until everybody is in position
  static constexpr float kBeforeFirstLine = 0.5f;
  static constexpr float kOneBehindTheOther = 0.3f;  // delay between two who walk through a door

  Ref<SceneObject> cameraArrival;  // films the arrival from across the street
  Marker petWaits;                 // where the dog waits if it has no part

  virtual Routine Start_StorySequence() = 0;

  bool IsResumed() const { return isResumed_; }  // the story was begun earlier, but not finished
  void OnClear(std::function<void()> giveBack);  // Clear calls these in reverse order
  void Clear();                                  // restores the house; the stick stays blocked until End
  void End();                                    // calls Clear and ends the story

  // The actors

  Actor TakePlayer(Part part);     // the character that the stick controls
  Actor TakeMaster(Part part);     // the role that looks like the main character
  Actor TakeCompanion(Part part);  // the role that looks like the companion
  Actor TakePet();
  void AddWalker(Actor actor, ESex sex);
  void AddCar(Actor car);
  static Ref<StaffScene> House();
  static Ref<StoryRoof> Roof();  // opens again after the story

  // Standing and walking

  static void Place(Actor actor, Marker marker, float yaw = kAwayFromCamera);
  static void LookAt(Actor actor, Actor other);   // like HalfTurnTo, but at once
  static void CutToPair(Actor one, Actor other);  // also turns them to each other
  static void SetShown(std::initializer_list<Actor> actors, bool shown);
  static void Walk(Actor actor, Marker marker);
  static Routine WaitFor(Actor one, Actor two = {}, Actor three = {});
  // Ends when both have arrived.
  static Routine WalkInLine(Actor first, Marker firstGoal, Actor second, Marker secondGoal);
  static Routine DriveUp(Actor car, Marker stop);  // ends when the car has stopped
  static void DriveOn(Actor car, Marker roadOut);
  static Routine UntilOutOfPicture(Actor car);  // ends when a departing car is out of view
  void TurnTo(Actor actor, Vec3 point) const;
  void HalfTurnTo(Actor actor, Actor other) const;    // not fully, so that the camera sees the face
  void Face(Actor one, Actor other) const;            // HalfTurnTo for both
  void TurnToUs(Actor pet, Actor friendOfIts) const;  // to the camera, but a little towards its friend
  static Ref<StaffAIMove> WalkerOf(Actor actor);

  struct Passenger {
    Actor who;
    SStoryPosition route;
  };
  // Ends when the car has stopped, before the passengers get out.
  Routine ArriveByCar(Actor car, SStoryPosition road, std::vector<Passenger> passengers);
  static void GetOut(const std::vector<Passenger>& passengers);
  // Ends when everybody has arrived and the car is out of view.
  Routine SeeOff(Actor car, Marker roadOut, Actor one, Actor two = {}, Actor three = {});

  // Talking and showing. Say ends after the last line, CameraTo and CameraBack when the camera has arrived,
  // Guide when the player has tapped.

  Routine Say(StoryLines lines, Actor major, Actor npc);
  // With `theyGoOn`, the camera stays where it is after the last line, because another talk follows.
  Routine Say(StoryLines lines, Actor major, Actor companion, Actor npc, bool theyGoOn = false);
  // Films from across the street until `camera` is hidden. The roof is closed meanwhile.
  void FilmStreet(Ref<SceneObject> camera);
  static Routine CameraTo(Vec3 point);
  static Routine CameraBack();
  static Routine Guide(Ref<SceneObject> control);

  // The house (staff_story_house_steps.cpp)

  Routine KeyAndDoor(std::shared_ptr<Template> templateKey, std::shared_ptr<Template> templateDoorParticle);
  // Guides the player to buy the first furniture, and ends when the furniture choice closes. With `byTip`,
  // the player must tap the buy tip to open the choice; without it, the choice opens by itself.
  Routine GuideFirstPurchase(bool byTip);
  void TryShowChooseList();  // called when the furniture choice opens; keeps the player from closing it

 private:
  Routine Play();
  Actor Take(StaffRoleBase* role, Part part);
  static Routine GatherSpeed(Ref<StaffAIMove> car);
  static Routine LeaveOnceStopped(Ref<StaffAIMove> car);

  std::vector<std::function<void()>> giveBack_;
  bool isResumed_ = false;
  bool isCleared_ = false;
  bool hasChoiceOpened_ = false;
};
