/*
 * Carries a story from its preparation to the return of everything it borrowed, and supplies the
 * steps from which the scripts are built. Init() clears the house for the scene and starts Play(),
 * which awaits the derived class's Start_StorySequence(). Whoever changes something for the scene
 * registers the way back with OnClear(), and Clear() runs these callbacks from the last to the
 * first. A script finishes through End(), while Stop() interrupts it and also closes its views and
 * cameras. Movement helpers either return at once, to be followed by WaitFor(), or are routines
 * that must be awaited.
 */
#include "staff/stories/staff_story_base.h"

#include "characters/elbow_room.h"
#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/routines/tween.h"
#include "framework/signal.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_scene.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/house/story_roof.h"
#include "staff/people/staff_ai_move.h"
#include "staff/people/staff_animator_controller.h"
#include "staff/people/staff_friend_ctr.h"
#include "staff/people/staff_pet_ctr.h"
#include "staff/people/staff_role_logic.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/stories/staff_story_dialog.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/stories/staff_view_dialog.h"
#include "staff/stories/staff_view_guide.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/feed_back_manager.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"

namespace {

using Cameras = StaffVirtualCameraManager;

constexpr float kWalkerRadius = 0.16f, kCarRadius = 1, kWalkerHeight = 2;
constexpr float kCarSpeed = 6;
constexpr float kCarCrawl = 0.8f;
constexpr float kCarBraking = 7, kCarPull = 5;  // units per second squared
constexpr float kCarsHalfLength = 1.6f;
// Tangent of the angle by which speakers turn from their partner towards the camera.
constexpr float kOpenToCamera = 1.2f;
// Tangent of the angle by which the dog turns from the camera towards its friend.
constexpr float kPetsGlance = 0.5f;

Ref<StaffManager> Hub() { return StaffManager::Instance(); }

// Yaw is 0 along +z and grows towards +x: an offset of (1, 0, 1) gives 45 degrees. Differences in
// height are ignored.
float YawTowards(const SceneObject* actor, Vec3 point) {
  const Vec3 offset = point - actor->Position();
  return glm::degrees(std::atan2(offset.x, offset.z));
}

// A point that is nearer to the camera than the partner. Speakers turn to it, so that the camera sees their
// faces.
Vec3 PastTowardsCamera(const SceneObject* actor, const SceneObject* partner) {
  // For a partner 2 units to the right at the same depth, the point lies 2.4 units nearer to the
  // camera, so the speaker turns about 50 degrees away from the partner. If both have the same x,
  // nothing is shifted and the speaker looks straight at the partner.
  return partner->Position() -
         kForward * kOpenToCamera * std::abs(partner->Position().x - actor->Position().x);
}

}  // namespace

void StaffStoryBase::Describe(Type<StaffStoryBase>& type) {
  type.Fields<&StaffStoryBase::turnTime, &StaffStoryBase::cameraArrival, &StaffStoryBase::petWaits>();
}
DESCRIBED(StaffStoryBase);

// Starting and ending

void StaffStoryBase::Init() {
  const std::vector<int> begun{StaffStoryManager::Instance()->currentStoryID,
                               static_cast<int>(StoryState::Executing)};
  // Resumed means that the save names exactly this story and says that it was already executing.
  // Scripts ask for this in their first lines, so it is settled before Play() starts.
  isResumed_ = StaffSaveData::CurStoryData() == begun;

  Add<StaffNotCanOperate>();
  House()->TryEndCost();  // a running payment would open the furniture choice over the scene
  // The callback owns the hold, which keeps the HUD hidden until Clear() runs it.
  OnClear([hud = StaffView_MainUI::Instance()->HideMainUI()] { hud.Release(); });
  StaffView_MainUI::Instance()->HideAllPopUI();
  const Ref<SceneObject> roomLocks = House()->rectRoomLockParent;
  roomLocks->SetActive(false);
  OnClear([roomLocks] { roomLocks->SetActive(true); });
  StaffGiftManager::Instance()->RemoveAllGiftBox();
  // FilmStreet() closes the roof without opening it again, and a talk may be interrupted before it
  // does. This callback covers both.
  OnClear([roof = Roof()] { roof->Open(); });
  if (petWaits) Place(TakePet(), petWaits, kToCamera);  // or it might stand right behind somebody
  StartRoutine(Play());
}

// A script that fails must not leave the player without HUD and stick.
Routine StaffStoryBase::Play() {
  try {
    co_await Start_StorySequence();
  } catch (const std::exception& failure) {
    Error(Object()->Path(), ": ", failure.what());
    StaffStoryManager::Instance()->EndStory();
  }
}

void StaffStoryBase::OnClear(std::function<void()> giveBack) { giveBack_.push_back(std::move(giveBack)); }

// The order matters: Take() registers the end of the role's story mode before AddWalker()
// registers the walker's removal, so the walker goes first. The list is emptied before the
// callbacks run, so a second Clear() repeats nothing.
void StaffStoryBase::Clear() {
  isCleared_ = true;
  for (auto steps = std::exchange(giveBack_, {}); !steps.empty(); steps.pop_back())
    engine::Guarded(Object(), steps.back());
}

void StaffStoryBase::End() {
  Clear();
  StaffStoryManager::Instance()->EndStory();
}

void StaffStoryBase::Stop() {
  // Comes first, so that the script can't take another step while its changes are being undone.
  StopAllRoutines();
  // After Clear() the story has given everything back, so views and cameras are no longer its own
  // to close.
  if (isCleared_) return;
  CloseViews();
  Clear();
  Cameras::HideAllVirtualCamera();
  Cameras::UnActiveStaffGuideVcam({});
}

// A story that isn't cleared by now ends together with its whole scene, so the house needs no restoring.
void StaffStoryBase::OnDestroy() {
  if (!isCleared_) CloseViews();
}

void StaffStoryBase::CloseViews() {
  if (const Ref<StaffView_Dialog> dialog = StaffView_Dialog::Shown()) dialog->Hide();
  if (const Ref<StaffView_Guide> guide = StaffView_Guide::Shown()) guide->ExitGuide();
}

// The actors

Ref<StaffScene> StaffStoryBase::House() { return Hub()->curStaffScene; }
Ref<StoryRoof> StaffStoryBase::Roof() { return StoryRoof::Of(House()); }

StaffStoryBase::Actor StaffStoryBase::TakePlayer(Part part) { return Take(Hub()->roleLogic, part); }
StaffStoryBase::Actor StaffStoryBase::TakeMaster(Part part) { return Take(Hub()->GetMasterRole(), part); }
StaffStoryBase::Actor StaffStoryBase::TakePet() { return Take(Hub()->petCtr, Part::Walks); }

StaffStoryBase::Actor StaffStoryBase::TakeCompanion(Part part) {
  Hub()->CreateFriends();  // the companion may have been unlocked without her story
  return Take(Hub()->friendCtr ? Hub()->GetFriendRole().Get() : nullptr, part);
}

// Puts a member of the household into story mode and registers the way back. A null member gives a
// null actor, which lets the same script run without a dog or a companion.
StaffStoryBase::Actor StaffStoryBase::Take(StaffRoleBase* member, Part part) {
  const Ref<StaffRoleBase> role = member;
  if (!role) return nullptr;
  if (part == Part::Walks) {
    role->StartStory_Move();
  } else {
    role->StartStory_Idle();
  }
  role->Object()->GetOrAdd<ElbowRoom>()->SetEnabled(false);  // stories decide exactly where everybody stands
  if (StaffAnimatorController* animation = role->aniCtr()) animation->ChangeState(ERoleAniStatus::Idle, 1);
  OnClear([role, part] {
    // Passengers are hidden during the drive. A story that is interrupted before they get out
    // would otherwise leave them invisible.
    role->Object()->SetActive(true);
    if (part == Part::Walks) {
      role->EndStory_Move();
    } else {
      role->EndStory_Idle();
    }
    role->Object()->GetOrAdd<ElbowRoom>()->SetEnabled(true);
  });
  if (part == Part::Walks) AddWalker(role->Object(), role->DisplaySex());
  return role->Object();
}

void StaffStoryBase::AddWalker(Actor actor, ESex sex) {
  // An actor that already has a walker keeps it, with its settings.
  if (!actor->Get<StaffAIMove>())
    actor->Add<StaffAIMove>()->SetAgentParams(kWalkerRadius, kWalkerHeight)->Init(sex);
  if (actor->IsWithin(Object())) return;  // the story's own actors are destroyed with it
  OnClear([walker = WalkerOf(actor)] {
    // A turn begun by TurnTo() may still be running and would go on rotating an actor that is
    // already back in normal use.
    engine::KillTweens(walker->Object());
    walker->aiBase()->ForceEndMove();
    DestroyNow(walker.Get());  // the next story may add a new one in this frame
  });
}

void StaffStoryBase::AddCar(Actor car) {
  car->Add<StaffAIMove>()->SetAgentParams(kCarRadius, kWalkerHeight)->SetSpeed(kCarSpeed);
  OnClear([car] {
    // A car that is hidden or stands still can go at once. One that is still driving would vanish
    // before the player's eyes, so it moves out of the story object and removes itself later.
    if (!car->IsActive() || !WalkerOf(car)->IsMoving()) return Destroy(car);
    car->SetParent(Hub()->TempLayer);
    // Started on the car's walker, because a routine of the story would stop with the story.
    WalkerOf(car)->StartRoutine(LeaveOnceStopped(WalkerOf(car)));
  });
}

Routine StaffStoryBase::LeaveOnceStopped(Ref<StaffAIMove> car) {
  co_await Until([car] { return !car->IsMoving(); });
  Destroy(car->Object());
}

// Standing and walking

Ref<StaffAIMove> StaffStoryBase::WalkerOf(Actor actor) { return actor->Need<StaffAIMove>(); }

// Takes only the position from the marker. The direction comes from `yaw`, whatever the marker's
// own rotation is.
void StaffStoryBase::Place(Actor actor, Marker marker, float yaw) {
  if (!actor) return;
  actor->SetPosition(marker->Position());
  actor->SetEulerAngles({0, yaw, 0});
  if (auto* mover = actor->Get<StaffMoveController>()) mover->ApplyForceSetting();
}

// The immediate counterpart of HalfTurnTo(), for cuts and first frames in which no turning should
// be seen.
void StaffStoryBase::LookAt(Actor actor, Actor other) {
  if (actor && other) actor->SetEulerAngles({0, YawTowards(actor, PastTowardsCamera(actor, other)), 0});
}

void StaffStoryBase::CutToPair(Actor one, Actor other) {
  LookAt(one, other);
  LookAt(other, one);
  StaffStoryDialog::CutTo(one, other);
}

void StaffStoryBase::SetShown(std::initializer_list<Actor> actors, bool shown) {
  for (const Actor& actor : actors) {
    if (actor) actor->SetActive(shown);
  }
}

void StaffStoryBase::Walk(Actor actor, Marker marker) {
  if (actor) WalkerOf(actor)->SetDestination(marker->Position());
}

Routine StaffStoryBase::WaitFor(Actor one, Actor two, Actor three) {
  // An absent actor counts as standing, so a missing dog never holds up the script. The lambda
  // below may capture by reference because the parameters live in the coroutine's frame until the
  // wait is over.
  const auto stands = [](const Actor& actor) { return !actor || !WalkerOf(actor)->IsMoving(); };
  co_await Until([&] { return stands(one) && stands(two) && stands(three); });
}

Routine StaffStoryBase::WalkInLine(Actor first, Marker firstGoal, Actor second, Marker secondGoal) {
  Walk(first, firstGoal);
  co_await Seconds(kOneBehindTheOther);
  Walk(second, secondGoal);
  co_await WaitFor(first, second);
}

Routine StaffStoryBase::DriveUp(Actor car, Marker stop) {
  const Ref<StaffAIMove> walker = WalkerOf(car);
  Walk(car, stop);
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().汽车);
  for (; walker->IsMoving(); co_await NextFrame()) {
    const float distance = Length(Flat(stop->Position() - car->Position()));
    // The highest speed from which the car can still stop in the remaining distance, v = sqrt(2 *
    // a * d). It keeps its full 6 until about 2.6 units before the stop and has 3.7 left at 1
    // unit. The lower limit keeps it rolling over the last few hundredths, where the formula would
    // let it fade to nothing.
    walker->SetSpeed(std::clamp(std::sqrt(2 * kCarBraking * distance), kCarCrawl, kCarSpeed));
  }
  walker->SetSpeed(kCarSpeed);
}

void StaffStoryBase::DriveOn(Actor car, Marker roadOut) {
  Walk(car, roadOut);
  WalkerOf(car)->StartRoutine(GatherSpeed(WalkerOf(car)));  // on the car, so that it can outlast the story
}

Routine StaffStoryBase::GatherSpeed(Ref<StaffAIMove> car) {
  // Going from 0.8 to 6 at 5 units per second squared takes about one second. The last step may
  // miss the top speed, so it is set exactly after the loop.
  for (float speed = kCarCrawl; speed < kCarSpeed; speed += kCarPull * Time::FrameSeconds()) {
    car->SetSpeed(speed);
    co_await NextFrame();
  }
  car->SetSpeed(kCarSpeed);
}

// Returns when the car has stopped, with the passengers still hidden at their start markers. The
// caller must show them, usually with GetOut().
Routine StaffStoryBase::ArriveByCar(Actor car, SStoryPosition road, std::vector<Passenger> passengers) {
  car->SetPosition(road.startPosition->Position());
  AddCar(car);
  for (const auto& [who, route] : passengers) {
    Place(who, route.startPosition);
    SetShown({who}, false);
  }
  FilmStreet(cameraArrival);
  co_await Seconds(kFirstFrames);
  co_await DriveUp(car, road.endPositions);
}

void StaffStoryBase::GetOut(const std::vector<Passenger>& passengers) {
  for (const auto& [who, route] : passengers) {
    SetShown({who}, true);
    Walk(who, route.endPositions);
  }
}

Routine StaffStoryBase::SeeOff(Actor car, Marker roadOut, Actor one, Actor two, Actor three) {
  DriveOn(car, roadOut);
  co_await WaitFor(one, two, three);
  co_await UntilOutOfPicture(car);
  // Only now, because the street camera must stay on until the car has left its picture.
  SetShown({cameraArrival}, false);
}

Routine StaffStoryBase::UntilOutOfPicture(Actor car) {
  co_await Until([car] {
    // The cars leave to the left, so the tail is the end on the right, 1.6 units from the centre.
    // Once it is past the left edge, at a screen x below 0, the whole car is gone.
    const Vec3 tail = car->Position() + kRight * kCarsHalfLength;
    // A car that reaches its goal while still in view would otherwise keep the script waiting for
    // ever.
    return Hub()->main_camera->WorldToScreen(tail).x < 0 || !WalkerOf(car)->IsMoving();
  });
}

// Turns about the vertical axis only, because road, garden and floor differ in height.
void StaffStoryBase::TurnTo(Actor actor, Vec3 point) const {
  if (actor) engine::Tween::Rotate(actor, {0, YawTowards(actor, point), 0}, turnTime);
}

void StaffStoryBase::HalfTurnTo(Actor actor, Actor other) const {
  if (actor && other) TurnTo(actor, PastTowardsCamera(actor, other));
}

void StaffStoryBase::Face(Actor one, Actor other) const {
  HalfTurnTo(one, other);
  HalfTurnTo(other, one);
}

// The dog stands in front of the couple or between them. If it looked up at them, we would see its tail.
void StaffStoryBase::TurnToUs(Actor pet, Actor friendOfIts) const {
  if (!pet || !friendOfIts) return;
  // With the friend on the left the offset is (-0.5, 0, -1), which is about 27 degrees away from
  // the camera. A friend with the same x counts as being on the right.
  const float side = friendOfIts->Position().x < pet->Position().x ? -1 : 1;
  TurnTo(pet, pet->Position() - kForward + kRight * side * kPetsGlance);
}

// Talking and showing

Routine StaffStoryBase::Say(StoryLines lines, Actor major, Actor npc) {
  return Say(std::move(lines), major, nullptr, npc);
}

// For a talk in the street the roof closes, so that the couple stand in front of a house, not of open rooms.
Routine StaffStoryBase::Say(StoryLines lines, Actor major, Actor companion, Actor npc, bool theyGoOn) {
  // Remembers whether this call closes the roof. One that was already closed, for example by
  // FilmStreet(), stays closed after the talk.
  const bool closes = StaffStoryDialog::IsOutOfDoors(major->Position()) && !Roof()->IsClosed();
  if (closes) Roof()->Close();
  // Turns a callback into something that a coroutine can await: the dialog gets the callback, and
  // the script sleeps until it is called. The camera moves and Guide() below work in the same way.
  const Signal said;
  StaffStoryDialog::Dialog_3role(major, companion, npc, std::move(lines), 0,
                                 [theyGoOn, end = said.Callback()] {
                                   // Must come before end(), which lets the script go on.
                                   if (theyGoOn) StaffStoryDialog::KeepCamera();
                                   end();
                                 });
  co_await said.Wait();
  if (closes) Roof()->Open();
}

// Only closes the roof. Opening it again is left to the script or to the callback from Init().
void StaffStoryBase::FilmStreet(Ref<SceneObject> camera) {
  Roof()->CloseAtOnce();
  const Ref<SceneObject> park = House()->houseTrans->NeedInChildren("park");
  park->SetActive(false);  // it would block the view
  OnClear([park] { park->SetActive(true); });
  Cameras::ActiveVirtualCamera(camera);
}

Routine StaffStoryBase::CameraTo(Vec3 point) {
  const Signal there;
  Cameras::ActiveStaffGuideLookAtObject(point, there.Callback(), /*canNotOperate=*/false);
  co_await there.Wait();
}

Routine StaffStoryBase::CameraBack() {
  const Signal back;
  Cameras::UnActiveStaffGuideVcam(back.Callback());
  co_await back.Wait();
}

// Waits without a time limit until the control is tapped. If the story is stopped meanwhile,
// Stop() ends this wait and CloseViews() leaves the guide.
Routine StaffStoryBase::Guide(Ref<SceneObject> control) {
  const Signal tapped;
  StaffView_Guide::Instance()->ShowForceGuide(control, tapped.Callback());
  co_await tapped.Wait();
}
