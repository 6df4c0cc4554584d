/*
 * Runs three cutscenes as coroutines: the girlfriend's arrival, the adoption of a dog and the
 * uncle's gift of coupons. Each Start_StorySequence takes its actors, stages walks, cameras and
 * talks one after another with co_await, and finishes with End. What a story must leave behind is
 * registered with OnClear near the start, so it does not hang on the last line being reached.
 * GiveWithoutScene grants the dog or the coupons with no staging. Walk and the turns only start a
 * movement, so a wait has to follow wherever the next step needs it finished.
 */
#include "staff/stories/family_stories.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "framework/const_strings.h"
#include "framework/tessel/ui.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/house/story_roof.h"
#include "staff/people/staff_ai_move.h"
#include "staff/people/staff_animator_controller.h"
#include "staff/people/staff_friend_ctr.h"
#include "staff/people/staff_pet_ctr.h"
#include "staff/stories/story_gifts.h"
#include "staff/views/staff_small_popups.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/save/game_data.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

using Cameras = StaffVirtualCameraManager;

constexpr Cameras::Blend kLinearBlend{.style = engine::BlendStyle::Linear, .seconds = 0.5f};
constexpr float kHeartHeight = 1.9f;

Ref<StaffManager> Hub() { return StaffManager::Instance(); }

// Changes only the save and returns the amount, so the caller still has to update the display.
uint64_t SaveCoupons() {
  const uint64_t coupons = NewConfig::data_rvNameConfig().AdCoupon_StoryGetNum;
  GameData::ModifySavedValue(ConstStrings::adCoupon, coupons, /*minus=*/false);
  return coupons;
}

}  // namespace

// The girlfriend

void StaffStory_5::Describe(Type<StaffStory_5>& type) {
  type.Extends<StaffStoryBase>();
  // Described under the name _cameraCar while the member is cameraArrival, so its name has to be
  // spelt out here.
  type.Field("_cameraCar", &StaffStory_5::cameraArrival);
  type.Fields<&StaffStory_5::npc, &StaffStory_5::car, &StaffStory_5::templateHeart,
              &StaffStory_5::_cameraGirl, &StaffStory_5::positionCar_1, &StaffStory_5::positionCar_2,
              &StaffStory_5::positionMajor_1, &StaffStory_5::positionNpc_1, &StaffStory_5::dialogList_1,
              &StaffStory_5::positionMajor_2, &StaffStory_5::positionNpc_2, &StaffStory_5::dialogList_2>();
}
DESCRIBED(StaffStory_5);

Routine StaffStory_5::Start_StorySequence() {
  // `npc` plays the girlfriend. At the end the companion takes her place.
  OnClear([this] {
    // CreateFriends provides the real companion, who is put where npc stands, with the same
    // heading, before npc is hidden. The order keeps the exchange from showing.
    Hub()->CreateFriends();
    if (Hub()->friendCtr) Place(Hub()->friendCtr->Object(), npc, npc->EulerAngles().y);
    SetShown({npc}, false);
  });
  const Actor role = TakeMaster(Part::Walks);
  // After a house change the companion may already exist. She is hidden while `npc` plays her.
  if (Hub()->friendCtr) SetShown({TakeCompanion(Part::Stands)}, false);
  Place(role, positionMajor_1.startPosition, kToCamera);
  AddWalker(npc, ESex::女);
  Walk(role, positionMajor_1.endPositions);
  co_await ArriveByCar(car, positionCar_1, {{npc, positionNpc_1}});
  co_await Seconds(1);
  HalfTurnTo(role, npc);
  GetOut({{npc, positionNpc_1}});
  Cameras::ActiveVirtualCamera(_cameraGirl);
  co_await Seconds(1);
  co_await SeeOff(car, positionCar_2, role, npc);
  TurnTo(npc, role->Position());
  TurnTo(role, npc->Position());
  co_await Seconds(turnTime);
  co_await Hug(role);  // in close-up

  Cameras::ChangeVcamCatTime(kLinearBlend);
  SetShown({_cameraGirl}, false);
  Face(npc, role);
  co_await Say(dialogList_1, role, npc);
  Roof()->Open();
  co_await WalkInLine(role, positionMajor_2, npc, positionNpc_2);
  Face(npc, role);
  co_await Say(dialogList_2, role, npc);
  End();
}

Routine StaffStory_5::Hug(Actor role) {
  WalkerOf(role)->IsHug = WalkerOf(npc)->IsHug = true;
  // Gives the animators time to enter the hug, as the length read next is that of the current
  // state.
  co_await Seconds(kFirstFrames);
  const float hug_time = npc->Need<StaffAnimatorController>()->GetCurrentAnimatorStateInfo();
  Log("hug_time = ", hug_time);

  const Ref<SceneObject> ui_heart = Copy(templateHeart, StaffView_MainUI::Instance()->Object());
  // Removes the heart if the story ends in the middle of the hug, when the Destroy below is not
  // reached.
  OnClear([ui_heart] { Destroy(ui_heart); });
  // The heart lives on the screen, so its place is worked out anew each frame from the point
  // midway between the two, 1.9 above it. A hug of 2 seconds with frames of 0.5 takes 4 passes.
  for (float left = hug_time; left > 0; left -= Time::FrameSeconds()) {
    const Vec3 between = Lerp(role->Position(), npc->Position(), 0.5f);
    ui_heart->SetPosition(UI::WorldPosConvertToScreenPos(between + kUp * kHeartHeight));
    co_await NextFrame();
  }
  WalkerOf(role)->IsHug = WalkerOf(npc)->IsHug = false;
  Destroy(ui_heart);
}

// The dog

void StaffStory_AdoptOnePet::Describe(Type<StaffStory_AdoptOnePet>& type) {
  using Story = StaffStory_AdoptOnePet;
  type.Extends<StaffStoryBase>();
  type.Fields<&Story::car, &Story::driver, &Story::positionDriver_1, &Story::pet, &Story::positionCar_1,
              &Story::positionCar_2, &Story::positionMajor_1, &Story::positionFriend_1, &Story::dialogList_1,
              &Story::dialogList_2, &Story::dialogList_3>();
}
DESCRIBED(StaffStory_AdoptOnePet);

void StaffStory_AdoptOnePet::GiveWithoutScene() const {
  // A player who already has a dog keeps it; the first dog is given only if the list is empty.
  if (StaffSaveData::RolePets().empty()) StaffSaveData::UnlockRolePets(StaffSaveData::kFirstPet);
}

Routine StaffStory_AdoptOnePet::Start_StorySequence() {
  OnClear([this] { LetPetMoveIn(); });
  const Actor companion = TakeCompanion(Part::Walks), role = TakeMaster(Part::Walks);
  Place(role, positionMajor_1.startPosition);
  Place(companion, positionFriend_1.startPosition);
  CutToPair(role, companion);
  car->SetPosition(positionCar_1.startPosition->Position());
  AddCar(car);
  AddWalker(driver, ESex::男);
  // Both wait hidden: the driver until the car has driven up, the dog until LetPetOut has placed
  // it.
  SetShown({driver, pet}, false);
  co_await Seconds(kFirstFrames + kBeforeFirstLine);
  co_await Say(dialogList_1, role, companion, driver);

  const Ref<SceneObject> menu = StaffView_MainUI::Instance()->OpenView(StaffView_PetsMenu::kPath);
  OnClear([menu] { Destroy(menu); });
  menu->Need<StaffView_PetsMenu>()->Show();
  // Also ends when the menu has been destroyed, not just closed. The choice is read from the save
  // later, in LetPetOut.
  co_await Until([menu] { return !menu || !menu->IsActive(); });
  FilmStreet(cameraArrival);
  co_await WalkInLine(role, positionMajor_1.endPositions, companion, positionFriend_1.endPositions);
  for (const Actor& waiting : {role, companion}) HalfTurnTo(waiting, positionCar_1.startPosition);
  co_await DriveUp(car, positionCar_1.endPositions);  // past the couple, or the car would hide their talk
  for (const Actor& waiting : {role, companion}) TurnTo(waiting, positionCar_1.endPositions->Position());
  co_await Seconds(0.5f);
  SetShown({driver}, true);
  Walk(driver, positionDriver_1.endPositions);
  // A head start for the driver, since LetPetOut puts the dog on the driver's own starting marker.
  co_await Seconds(kOneBehindTheOther);
  LetPetOut();
  co_await WaitFor(driver, pet);
  TurnToUs(pet, companion);
  Face(driver, companion);
  co_await Seconds(turnTime);
  pet->NeedInChildren<engine::Animator>()->SetTrigger("idle2");
  SetShown({cameraArrival}, false);
  Roof()->Close();  // it opened when the couple came out of the door
  for (const Actor& owner : {role, companion}) HalfTurnTo(owner, pet);
  co_await Say(dialogList_2, role, companion, driver, true);
  for (const Actor& owner : {role, companion}) Face(owner, driver);
  co_await Seconds(kBeforeFirstLine);
  co_await Say(dialogList_3, role, companion, driver);

  Roof()->Open();
  // The driver goes back to his starting marker and is hidden only on arrival, as if he had got
  // in; the car leaves after that.
  Walk(driver, positionDriver_1.startPosition);
  co_await WaitFor(driver);
  SetShown({driver}, false);
  DriveOn(car, positionCar_2);
  co_await Seconds(1);
  End();
}

// The dog runs after the driver, to the position that it has in the story's template.
void StaffStory_AdoptOnePet::LetPetOut() {
  // Needs at least one saved dog. The children are named by id, so for id 3 only "pets_3" is
  // switched on and its siblings are switched off.
  const SceneObject* chosen = pet->NeedChild(Concat("pets_", StaffSaveData::RolePets().at(0)));
  for (SceneObject* dog : pet->Children()) dog->SetActive(dog == chosen);
  // Read before Place moves the dog, or the goal would be the driver's starting marker and the dog
  // would have nowhere to walk.
  const Vec3 goal = pet->Position();
  Place(pet, positionDriver_1.startPosition, kAwayFromCamera);
  pet->SetActive(true);
  AddWalker(pet, ESex::宠物_狗);
  WalkerOf(pet)->SetDestination(goal);
}

void StaffStory_AdoptOnePet::LetPetMoveIn() {
  // The actor gives way to the house's own pet, which is created at the spot where the actor
  // stands.
  pet->SetActive(false);
  Hub()->CreatePets(pet->Position());
  if (Hub()->petCtr) Hub()->petCtr->Object()->SetEulerAngles({0, kToCamera, 0});
}

// The uncle

void StaffStory_GetAdsCoupon::Describe(Type<StaffStory_GetAdsCoupon>& type) {
  using Story = StaffStory_GetAdsCoupon;
  type.Extends<StaffStoryBase>();
  type.Fields<&Story::uncle, &Story::positionMajor_1, &Story::positionFriend_1, &Story::positionUncle_1,
              &Story::_cameraUncle, &Story::dialogList_1, &Story::dialogList_2>();
}
DESCRIBED(StaffStory_GetAdsCoupon);

// The coupons do not fly to the bar: it may still be hidden, and they would never arrive.
void StaffStory_GetAdsCoupon::GiveWithoutScene() const {
  const uint64_t coupons = SaveCoupons();
  GameData::AdCouponEnough();  // updates isAdCouponOn
  CurrencyTools::RefreshAdCoupon(View_GoldAndDiamondUI::Instance()->adCoupon, coupons);
}

Routine StaffStory_GetAdsCoupon::Start_StorySequence() {
  unshownCoupons_ = SaveCoupons();  // at once: if the player quits, the story won't play again
  StoryGifts::MarkGiven();
  StaffSaveData::SaveFunctionUnlock(EFunction::广告券系统);
  OnClear([this] { ShowCoupons(); });

  const Actor companion = TakeCompanion(Part::Walks), role = TakeMaster(Part::Walks);
  Place(role, positionMajor_1, kToCamera);
  Place(companion, positionFriend_1, kToCamera);
  uncle->SetPosition(positionUncle_1.startPosition->Position());
  AddWalker(uncle, ESex::男);
  Roof()->CloseAtOnce();
  Cameras::ActiveVirtualCamera(_cameraUncle);
  co_await Seconds(kFirstFrames + 0.4f);
  Walk(uncle, positionUncle_1.endPositions);
  co_await WaitFor(uncle);
  SetShown({_cameraUncle}, false);
  Face(companion, uncle);
  Face(role, uncle);
  co_await Say(dialogList_1, role, companion, uncle, true);
  ShowCoupons();
  co_await Seconds(1);
  HalfTurnTo(uncle, companion);
  co_await Say(dialogList_2, role, companion, uncle);

  Roof()->Open();
  Walk(uncle, positionUncle_1.startPosition);
  const Ref<SceneObject> tips =
      StaffView_MainUI::Instance()->OpenView(StaffView_SkipVideoAdsTips::kPath, UI::Layer::top);
  // Ends with whichever comes first: the tips are gone or the uncle has stopped walking. The
  // lambda's references stay valid, as the coroutine keeps its locals while it waits.
  co_await Until([&] { return !tips || !WalkerOf(uncle)->IsMoving(); });
  End();
}

void StaffStory_GetAdsCoupon::ShowCoupons() {
  // Exchanged for 0, so the amount is added to the display just once: after the first talk, or by
  // OnClear if the story ends sooner. After the talk, OnClear's call adds 0.
  const uint64_t coupons = std::exchange(unshownCoupons_, 0);
  Msg_GreenholdToStaff::RefreshAdCoupon(coupons, /*isAdd=*/true);
  GameData::AdCouponEnough();  // updates isAdCouponOn
}
