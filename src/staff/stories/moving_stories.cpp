/*
 * Plays the arrivals at the new houses, each as one long coroutine that takes the family, lets the
 * car drive up, and alternates walks with talks until End(). None of them asks IsResumed(), so a
 * story that starts again plays from its beginning. The town houses use the shared street camera
 * of ArriveByCar(). The farm switches between three cameras of its own, opens the gate for the
 * walk, and goes on to its last talk only after the guided purchase.
 */
#include "staff/stories/moving_stories.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/cameras/virtual_camera.h"
#include "staff/activities/side_activities.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_scene.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/house/story_roof.h"
#include "staff/people/staff_role_logic.h"
#include "staff/stories/staff_story_dialog.h"
#include "staff/stories/story_gifts.h"
#include "state/save/game_data.h"
#include "state/save/saved_amount.h"
#include "state/tables/staff_excel_config.h"
#include "state/tables/tables.h"
#include "views/currency_tools.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

using Cameras = StaffVirtualCameraManager;

constexpr int kFarm = 4;
constexpr int kFarmhouseFloor = 1;  // its row in the farm's furniture table

}  // namespace

// The town houses

void StaffStory_FirstEnterHouse2::Describe(Type<StaffStory_FirstEnterHouse2>& type) {
  using Story = StaffStory_FirstEnterHouse2;
  type.Extends<StaffStoryBase>();
  type.Fields<&Story::car, &Story::templateKey, &Story::templateDoorParticle, &Story::positionCar_1,
              &Story::positionCar_2, &Story::positionMajor_1, &Story::positionNpc_1, &Story::positionPet_1,
              &Story::dialogList_1, &Story::positionMajor_2, &Story::positionNpc_2, &Story::positionPet_2,
              &Story::dialogList_2>();
}
DESCRIBED(StaffStory_FirstEnterHouse2);

Routine StaffStory_FirstEnterHouse2::Start_StorySequence() {
  // The companion and the pet can be null. The script needs no checks for that, because the
  // helpers for placing, walking, turning and waiting skip null actors.
  const Actor npc = TakeCompanion(Part::Walks), role = TakeMaster(Part::Walks), pet = TakePet();
  const std::vector<Passenger> family{{npc, positionNpc_1}, {pet, positionPet_1}, {role, positionMajor_1}};
  co_await ArriveByCar(car, positionCar_1, family);
  co_await Seconds(1);
  GetOut(family);
  co_await Seconds(1);
  // Returns only when all three stand still and the car is gone. Turning them earlier would
  // interfere with their walk.
  co_await SeeOff(car, positionCar_2, npc, role, pet);
  Face(npc, role);
  TurnToUs(pet, npc);
  co_await Say(dialogList_1, role, npc);

  co_await KeyAndDoor(templateKey, templateDoorParticle);
  Walk(pet, positionPet_2);  // before the others, because it stands in the gateway
  co_await Seconds(kOneBehindTheOther);
  co_await WalkInLine(npc, positionNpc_2, role, positionMajor_2);
  // WalkInLine() waits for the couple only, so the dog needs a wait of its own before it is
  // turned.
  co_await WaitFor(pet);
  Face(npc, role);
  TurnToUs(pet, role);
  co_await Say(dialogList_2, role, npc);
  End();
}

void StaffStory_FirstEnterHouse3::Describe(Type<StaffStory_FirstEnterHouse3>& type) {
  using Story = StaffStory_FirstEnterHouse3;
  type.Extends<StaffStoryBase>();
  type.Fields<&Story::car, &Story::templateKey, &Story::templateDoorParticle, &Story::positionCar_1,
              &Story::positionCar_2, &Story::positionMajor_1, &Story::positionFriend_1, &Story::positionPet_1,
              &Story::dialogList_1, &Story::positionMajor_2, &Story::positionFriend_2, &Story::positionPet_2,
              &Story::dialogList_2>();
}
DESCRIBED(StaffStory_FirstEnterHouse3);

Routine StaffStory_FirstEnterHouse3::Start_StorySequence() {
  const Actor companion = TakeCompanion(Part::Walks), role = TakeMaster(Part::Walks), pet = TakePet();
  co_await ArriveByCar(car, positionCar_1,
                       {{companion, positionFriend_1}, {role, positionMajor_1}, {pet, positionPet_1}});
  co_await Seconds(0.5f);
  // Replaces GetOut() for the couple, to spread the exit over time. Counted from the moment the
  // car stops, they appear after 0.5 seconds, set off after 1, and the dog follows after 1.5.
  SetShown({companion, role}, true);
  co_await Seconds(0.5f);
  Walk(companion, positionFriend_1.endPositions);
  Walk(role, positionMajor_1.endPositions);
  co_await Seconds(0.5f);
  GetOut({{pet, positionPet_1}});
  co_await SeeOff(car, positionCar_2, companion, role, pet);
  Face(companion, role);
  TurnToUs(pet, companion);
  // With four arguments the companion and the pet fill separate speaker roles. The shorter Say()
  // leaves the companion's role null.
  co_await Say(dialogList_1, role, companion, pet);

  co_await KeyAndDoor(templateKey, templateDoorParticle);
  Walk(companion, positionFriend_2);
  co_await Seconds(0.5f);
  Walk(role, positionMajor_2);
  co_await Seconds(0.5f);
  Walk(pet, positionPet_2);
  co_await WaitFor(role, companion, pet);
  Face(companion, role);
  TurnToUs(pet, role);
  co_await Say(dialogList_2, role, companion, pet);
  End();
}

// The farm

void StaffStory_FirstEnterHouse4::Describe(Type<StaffStory_FirstEnterHouse4>& type) {
  using Story = StaffStory_FirstEnterHouse4;
  type.Extends<StaffStoryBase>();
  type.Fields<&Story::car, &Story::_cameraCar, &Story::_cameraGirl, &Story::_cameraBoy, &Story::positionCar_1,
              &Story::positionCar_2, &Story::positionMajor_1, &Story::positionFriend_1, &Story::positionPet_1,
              &Story::dialogList_1, &Story::dialogList_2, &Story::positionMajor_3, &Story::positionFriend_3,
              &Story::positionPet_3, &Story::dialogList_3, &Story::dialogList_4>();
  type.Receives(StaffEventName::On_Show_Furniture_BuyUI, &StaffStory_FirstEnterHouse4::TryShowChooseList);
}
DESCRIBED(StaffStory_FirstEnterHouse4);

// Makes sure that the player can pay for the farmhouse's floor. The story ends only with that purchase, but
// the player may have spent all the gold on buying the farm.
void StaffStory_FirstEnterHouse4::GiveWithoutScene() const {
  const meta家具表_Entity& floor = StaffExcelConfig::FurnitureOf(kFarm).At(kFarmhouseFloor);
  const uint64_t cost = ParseAmount(floor.unlockAll_cost), gold = GameData::CurrGold();
  // Also protects the subtraction below: the amounts are unsigned, so a cost of 300 with 500 gold
  // would wrap round to a huge gift. With a cost of 500 and 300 gold, the player gets 200.
  if (gold >= cost) return;
  CurrencyTools::RefreshGold(View_GoldAndDiamondUI::Instance()->gold, cost - gold, /*isAdd=*/true, {});
  GameData::GoldIncrease(cost - gold);
}

Routine StaffStory_FirstEnterHouse4::Start_StorySequence() {
  const Actor companion = TakeCompanion(Part::Walks), role = TakeMaster(Part::Walks), pet = TakePet();
  // Stays closed until the master enters the house. Say() opens only a roof that it closed itself,
  // so the two talks outside leave this one shut.
  Roof()->CloseAtOnce();
  OpenGate();
  GiveWithoutScene();  // despite its name, also needed here: the player must be able to buy the floor
  StoryGifts::MarkGiven();
  // From here to SetShown() the script does by hand what ArriveByCar() does. That method would
  // also call FilmStreet() and switch to cameraArrival, which this scene doesn't use.
  Place(role, positionMajor_1.startPosition);
  Place(companion, positionFriend_1.startPosition);
  Place(pet, positionPet_1.startPosition);
  car->SetPosition(positionCar_1.startPosition->Position());
  AddCar(car);
  SetShown({role, companion, pet}, false);
  // Both cameras get their target before their shot begins. The car's camera isn't given one here.
  for (const auto& [lens, star] : {std::pair(_cameraGirl, companion), std::pair(_cameraBoy, role)})
    lens->Need<engine::VirtualCamera>()->follow = lens->Need<engine::VirtualCamera>()->lookAt = star;
  Cameras::ActiveVirtualCamera(_cameraCar);
  co_await Seconds(kFirstFrames);

  co_await DriveUp(car, positionCar_1.endPositions);
  co_await Seconds(0.5f);
  // The master stays hidden until his own shot, after the first talk.
  SetShown({pet, companion}, true);
  // Each camera object is switched off when its shot is over: this one before the next camera
  // takes over, the other two before the talk that follows them.
  SetShown({_cameraCar}, false);
  Cameras::ActiveVirtualCamera(_cameraGirl);
  co_await Seconds(0.5f);
  // Returns at once, so the car leaves while the companion and the dog walk. UntilOutOfPicture()
  // below catches up with it.
  DriveOn(car, positionCar_2);
  co_await Seconds(0.5f);
  Walk(companion, positionFriend_1.endPositions);
  Walk(pet, positionPet_1.endPositions);
  co_await WaitFor(companion, pet);
  co_await UntilOutOfPicture(car);
  // The master is still hidden, so the companion turns to the dog, or without a dog towards the
  // departing car. The car object still exists even when it is out of the picture, because it is
  // destroyed in Clear() at the earliest.
  if (pet) {
    Face(companion, pet);
  } else {
    HalfTurnTo(companion, car);
  }
  TurnToUs(pet, companion);
  SetShown({_cameraGirl}, false);
  co_await Say(dialogList_1, role, companion, pet);

  Cameras::ActiveVirtualCamera(_cameraBoy);
  SetShown({role}, true);
  Walk(role, positionMajor_1.endPositions);
  co_await WaitFor(role);
  SetShown({_cameraBoy}, false);
  Face(companion, role);
  TurnToUs(pet, role);
  co_await Say(dialogList_2, role, companion, pet);

  Walk(companion, positionFriend_3);
  co_await Seconds(kOneBehindTheOther);
  Walk(role, positionMajor_3);
  // Makes the dog set off one second after the companion, whatever the first pause is. With a
  // pause of 0.4 the rest is 0.6. The constant must not exceed 1.
  co_await Seconds(1 - kOneBehindTheOther);
  Walk(pet, positionPet_3);
  // Opens the roof as soon as the master is indoors, while the others may still be walking. If it
  // waited for all three, the closed roof would cover the end of their walk.
  co_await Until([role] { return !StaffStoryDialog::IsOutOfDoors(role->Position()); });
  Roof()->Open();
  co_await WaitFor(role, companion, pet);
  Face(companion, role);
  TurnToUs(pet, role);
  co_await Say(dialogList_3, role, companion, pet);

  co_await GuideFirstPurchase(true);
  co_await Seconds(1);
  co_await Say(dialogList_4, role, companion, pet);
  // The empty callback means that nobody waits for the camera, unlike in CameraBack(). The story
  // ends while it may still be on its way.
  Cameras::UnActiveStaffGuideVcam({});
  MetaHandler::SceneAnimal::Sender::CanShowGuideArrow();
  End();
}

void StaffStory_FirstEnterHouse4::OpenGate() {
  const Ref<SceneObject> houseAirWallFront = House()->houseTrans->NeedInChildren("空气墙(正门)");
  houseAirWallFront->SetActive(false);
  // Runs after End() as well as after an interruption. It was registered after the family was
  // taken, and Clear() works backwards, so the wall and the player's position are put right before
  // Take()'s callbacks release the family.
  OnClear([houseAirWallFront] {
    houseAirWallFront->SetActive(true);
    const Actor player = StaffManager::Instance()->roleLogic->Object();
    // A story that is interrupted may leave the player outside the closed gate.
    if (House()->IsShutOut(player->Position())) Place(player, House()->PlayerBornTrans);
  });
}
