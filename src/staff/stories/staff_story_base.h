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

// A scripted scene in the house. Its script is one routine made of the steps below. Whatever a step takes
// from the house it notes down, so that Clear gives all of it back, however far the script has come.
class StaffStoryBase : public Component {
 public:
  float turnTime = 0.2f;

  void Init();  // takes HUD and stick away, and begins
  void Stop();  // for the manager: ends the script where it stands, and clears
  bool IsCleared() const { return isCleared_; }
  static void CloseViews();  // dialog and guide, also those of no story

  // The gift of a story that could not play: it runs on the template, where nothing is awake.
  virtual void GiveWithoutScene() const {}

  static void Describe(Type<StaffStoryBase>& type);
  void OnDestroy() override;

 protected:
  // Steps do nothing with an actor who is none: the family may lack its dog.
  using Actor = Ref<SceneObject>;
  using Marker = Ref<SceneObject>;
  enum class Part { Stands, Walks };

  static constexpr float kAwayFromCamera = 0, kToCamera = 180;  // yaw
  static constexpr float kFirstFrames = 0.1f;                   // until all stand where they were put
  static constexpr float kBeforeFirstLine = 0.5f;
  static constexpr float kOneBehindTheOther = 0.3f;  // through a door

  Ref<SceneObject> cameraArrival;  // from across the street
  Marker petWaits;                 // the dog, where it has no part

  virtual Routine Start_StorySequence() = 0;

  bool IsResumed() const { return isResumed_; }  // it was begun on this day before
  void OnClear(std::function<void()> giveBack);  // the last comes first
  void Clear();                                  // the story stays the current one, and keeps the stick off
  void End();                                    // clears and leaves

  // The cast

  Actor TakePlayer(Part part);     // whoever the stick steers
  Actor TakeMaster(Part part);     // the body that shows the main character
  Actor TakeCompanion(Part part);  // the other
  Actor TakePet();
  void AddWalker(Actor actor, ESex sex);
  void AddCar(Actor car);
  static Ref<StaffScene> House();
  static Ref<StoryRoof> Roof();  // open again after the story

  // Standing and walking

  static void Place(Actor actor, Marker marker, float yaw = kAwayFromCamera);
  static void LookAt(Actor actor, Actor other);   // at once
  static void CutToPair(Actor one, Actor other);  // who look at each other
  static void SetShown(std::initializer_list<Actor> actors, bool shown);
  static void Walk(Actor actor, Marker marker);
  static Routine WaitFor(Actor one, Actor two = {}, Actor three = {});
  // Until both stand.
  static Routine WalkInLine(Actor first, Marker firstGoal, Actor second, Marker secondGoal);
  static Routine DriveUp(Actor car, Marker stop);  // until it stands
  static void DriveOn(Actor car, Marker roadOut);
  static Routine UntilOutOfPicture(Actor car);  // which drives on
  void TurnTo(Actor actor, Vec3 point) const;
  void HalfTurnTo(Actor actor, Actor other) const;    // half to the lens, as one talks
  void Face(Actor one, Actor other) const;            // likewise, both
  void TurnToUs(Actor pet, Actor friendOfIts) const;  // looks into the lens, a little past its friend
  static Ref<StaffAIMove> WalkerOf(Actor actor);

  struct Passenger {
    Actor who;
    SStoryPosition way;
  };
  // Until it stands, and they have yet to get out.
  Routine ArriveByCar(Actor car, SStoryPosition road, std::vector<Passenger> passengers);
  static void GetOut(const std::vector<Passenger>& passengers);
  // Until all stand and it has left the picture.
  Routine SeeOff(Actor car, Marker roadOut, Actor one, Actor two = {}, Actor three = {});

  // Talking and showing. These end with the last line, the blend, the tap.

  Routine Say(StoryLines lines, Actor major, Actor npc);
  // Where another talk follows within a second, the lens stays.
  Routine Say(StoryLines lines, Actor major, Actor companion, Actor npc, bool theyGoOn = false);
  // From across it, before a closed house, until the camera is hidden.
  void FilmStreet(Ref<SceneObject> camera);
  static Routine CameraTo(Vec3 point);
  static Routine CameraBack();
  static Routine Guide(Ref<SceneObject> control);

  // The house (staff_story_house_steps.cpp)

  Routine KeyAndDoor(std::shared_ptr<Template> templateKey, std::shared_ptr<Template> templateDoorParticle);
  // Until a card is taken; without `byTip` the choice opens by itself.
  Routine GuideFirstPurchase(bool byTip);
  void TryShowChooseList();  // who guides a purchase lets the bus call this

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
