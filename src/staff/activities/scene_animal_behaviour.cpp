/*
 * Fills the farm's coop and pigsty with animals and lets the player feed them. Init clears the old
 * state and starts CheckVenue, which waits for the assets and then calls Begin; Begin reads the
 * furniture's levels, creates the animals and reports the player's room. Later changes of
 * furniture and room go through ChangeFurnAnimal and EnterOrExitRoom, and both update the shared
 * flag canSpread. While that flag is set, the event that ScrAniEventReceiver adds to the feeding
 * clip makes CreateRiceEvent throw feed and tell the animals the player's position.
 */
#include "staff/activities/scene_animal_behaviour.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/storage/saves.h"
#include "framework/const_strings.h"
#include "framework/tessel/alive_duration.h"
#include "framework/tessel/res.h"
#include "staff/activities/venue_animal.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/people/staff_role_logic.h"
#include "state/instance_manager.h"

using MetaHandler::SceneAnimal;

namespace {

using ConstStrings::MetaHandle_SceneAnimalStorageData;
using OpenData = SceneAnimal::OpenData;

constexpr char kTuning[] = "Assets/DynamicRes/游戏配置/OpenParams_MetaVenueAnimal.asset";
constexpr char kAnimalLabel[] = "VenueAnimal";
constexpr char kAnimalTemplate[] = "Assets/GameStaff/Prefab/VenueAnimal/{0}Lv{1}.prefab";
constexpr char kAppearEffect[] = "Assets/Arts/Prefabs/Fx/FX_购买家具.prefab";
constexpr char kGuideArrow[] = "Assets/Arts/Prefabs/引导箭头.prefab";
constexpr char kFarm[] = "房子场景-----4";

constexpr float kAppearSeconds = 3;
constexpr float kAppearScale = 0.5f;  // the effect was made for furniture, which is larger than an animal
constexpr float kFeedSeconds = 4;
constexpr float kThrowTime = 0.15f;  // seconds into the clip of spreading feed
constexpr Vec3 kArrowPosition{14.83f, 0, -3.2f};
constexpr float kArrowScale = 0.8f;
constexpr float kArrowTurn = 90;

struct KindNames {
  const char *animal, *roomWord, *room, *furniture;
};
// Indexed by Kind, so the entries must stay in the order of its values. EnterOrExitRoom looks for
// roomWord inside a room's name; the last two are names of objects to find in the farm.
constexpr KindNames kNames[] = {{"Chicken", "鸡舍", "house4_鸡舍", "house4_鸡舍_鸡"},
                                {"Pig", "猪圈", "house4_猪圈", "house4_猪圈_猪"}};
constexpr SceneAnimal::Kind kAllKinds[] = {SceneAnimal::kChicken, SceneAnimal::kPig};

// Level 1 gives two animals of look 1, level 2 gives two of look 2, and level 3 or more gives
// three of each look. At level 2, for example, both pigs come from PigLv2.prefab.
std::vector<std::string> TemplatesOf(SceneAnimal::Kind kind, int furnitureLevel) {
  const auto look = [&](int number) { return FormatText(kAnimalTemplate, kNames[kind].animal, number); };
  if (furnitureLevel < 1) return {};
  if (furnitureLevel < 3) return {look(furnitureLevel), look(furnitureLevel)};
  return {look(1), look(1), look(1), look(2), look(2), look(2)};
}

SceneObject* Player() { return StaffManager::Instance()->roleLogic->Object(); }
SceneObject* Farm() { return StaffManager::Instance()->TempLayer->FindChild(kFarm); }

}  // namespace

void OpenParams_MetaVenueAnimal::Describe(Type<OpenParams_MetaVenueAnimal>& type) {
  using Tuning = OpenParams_MetaVenueAnimal;
  type.Fields<&Tuning::chicken_moveDuration, &Tuning::chicken_idleDuration, &Tuning::chicken_defaultMoveSpd,
              &Tuning::chicken_goToEatMoveSpd, &Tuning::chicken_EatAreaRadius, &Tuning::pig_moveDuration,
              &Tuning::pig_idleDuration, &Tuning::pig_defaultMoveSpd, &Tuning::pig_goToEatMoveSpd,
              &Tuning::pig_EatAreaRadius>();
}
DESCRIBED(OpenParams_MetaVenueAnimal);

void SceneAnimalStorageData::Describe(Type<SceneAnimalStorageData>& type) {
  type.Fields<&SceneAnimalStorageData::hasShownGuide>();
}
DESCRIBED(SceneAnimalStorageData);

void SceneAnimalBehaviour::Describe(Type<SceneAnimalBehaviour>& type) {
  type.LaunchIn(ConstSceneName::Staff_MainScene);
}
DESCRIBED(SceneAnimalBehaviour);

void SceneAnimalBehaviour::OnWake() { OpenData::canSpread = false; }

void SceneAnimalBehaviour::OnFrame() {
  for (float& left : *OpenData::audioLength) left = std::max(left - Time::FrameSeconds(), 0.f);
}

// Setting up

void SceneAnimalBehaviour::Init() {
  // Init can run again while CheckVenue still waits for assets; the old routine would otherwise go
  // on and set the farm up a second time.
  StopAllRoutines();
  OpenData::canSpread = false;
  isAffect = false;
  venues_ = {};
  Destroy(container_);
  // Makes sure that the Get below finds an entry, even in a new save.
  StaffSaveData::File().SetIfMissing(MetaHandle_SceneAnimalStorageData, SceneAnimalStorageData{});
  storage_ = StaffSaveData::File().Get<SceneAnimalStorageData>(MetaHandle_SceneAnimalStorageData);
  StartRoutine(CheckVenue());
}

Routine SceneAnimalBehaviour::CheckVenue() {
  const Ref<SceneObject> farm = Farm();
  // Each early exit from here on leaves isAffect false and the farm without animals.
  if (!farm || !farm->IsActiveSelf()) co_return;
  for (const Kind kind : kAllKinds) venues_[kind].room = farm->FindInChildren(kNames[kind].room);
  if (std::ranges::none_of(venues_, [](const Venue& venue) -> bool { return venue.room; })) co_return;

  co_await LoadedIntoCache(kTuning);
  op = Res::getRes<OpenParams_MetaVenueAnimal>(kTuning);
  if (!op) co_return;
  container_ = SceneObject::Create("VenueAnimalContainer", farm->Parent());
  co_await LoadedIntoCache(kAnimalLabel);
  Begin();
}

void SceneAnimalBehaviour::Begin() {
  isAffect = true;
  InstallFeedEvent();
  std::array<int, SceneAnimal::kKinds> levels{};
  for (const Kind kind : kAllKinds) {
    Venue& venue = venues_[kind];
    if (!venue.room) continue;
    venue.furniture = venue.room->NeedChild(kNames[kind].furniture)->Need<StaffFurnitureNode>();
    levels[kind] = venue.furniture->usingIndex();
  }
  Log("鸡舍等级:", levels[SceneAnimal::kChicken], " 猪圈等级:", levels[SceneAnimal::kPig]);
  // A kind without a room keeps level 0. It gets no animals, so CreateAnimal isn't asked to find a
  // floor in a room that isn't there.
  for (const Kind kind : kAllKinds) ChangeFurnAnimal(kind, levels[kind]);
  // Reports the player's room again. If he arrived inside a pen, its trigger fired while the animals were
  // still loading.
  EnterOrExitRoom(StaffManager::Instance()->PlayerInRoomId(), true);
}

void SceneAnimalBehaviour::InstallFeedEvent() {
  feedEffect_ = Player()->NeedInChildren("人物操作工具_饲料");
  SceneObject* body = Player()->NeedInChildren<engine::Animator>()->Object();
  // The player's body can outlast a call of Init, and a second receiver would throw the feed twice
  // for one clip.
  if (body->Get<ScrAniEventReceiver>()) return;
  // The names must be set before OnStart runs, because it builds the clip's event from them.
  body->Add<ScrAniEventReceiver>()
      ->SetEventName("CreateRiceEvent")
      ->SetClipName("animat_work_spread")
      ->SetAction([self = Ref(this)] { self->CreateRiceEvent(); });
}

// The animals

std::optional<SceneAnimal::Kind> SceneAnimalBehaviour::GetTypeFromScrFurnNode(
    const StaffFurnitureNode* node) const {
  for (const Kind kind : kAllKinds) {
    if (venues_[kind].furniture.Get() == node) return kind;
  }
  return std::nullopt;
}

// Keeps the animals that the coop or pigsty also has at its new level, and replaces the others.
void SceneAnimalBehaviour::ChangeFurnAnimal(Kind kind, int furnLv) {
  // Each animal that is kept strikes one entry off this list, and what remains is created. From
  // level 1 to 3, the two animals of look 1 stay, and one of look 1 and three of look 2 are added.
  // From 1 to 2, both are replaced.
  std::vector<std::string> missing = TemplatesOf(kind, furnLv);
  for (const Ref<VenueAnimal> animal : std::exchange(venues_[kind].animals, {})) {
    if (const auto wanted = std::ranges::find(missing, animal->templatePath); wanted != missing.end()) {
      missing.erase(wanted);
      venues_[kind].animals.push_back(animal);
    } else {
      Puff(animal->Object()->Position());
      Destroy(animal->Object());
    }
  }
  for (const std::string& path : missing) CreateAnimal(kind, path);
  if (!missing.empty()) Puff(venues_[kind].animals.back()->Object()->Position());  // all appear on one spot
  CheckCanSpread(kind);
}

void SceneAnimalBehaviour::CreateAnimal(Kind kind, const std::string& path) {
  SceneObject* object = InstanceManager::CreateObj(path, container_);
  VenueAnimal* animal = nullptr;
  if (kind == SceneAnimal::kChicken) {
    animal = object->Add<Chicken>();
  } else {
    animal = object->Add<Pig>();
  }
  // ChangeFurnAnimal compares this path to tell whether the animal still fits the level.
  animal->SetFloorTs(venues_[kind].room->NeedChild("地板/地板"))->SetTemplatePathStr(path);
  venues_[kind].animals.push_back(animal);
}

void SceneAnimalBehaviour::Puff(Vec3 position) {
  SceneObject* effect = InstanceManager::CreateObj(kAppearEffect, container_, Flat(position));
  effect->SetLocalScale(kOne * kAppearScale);
  effect->Add<AliveDuration>()->setDuration(kAppearSeconds);
}

// Feeding

void SceneAnimalBehaviour::EnterOrExitRoom(int roomId, bool isEnter) {
  const StaffRoom* room = StaffManager::Instance()->GetRoomByRoomId(roomId);
  for (const Kind kind : kAllKinds) {
    // An unknown room changes nothing, nor does one whose name contains neither word.
    if (!room || room->Object()->name.find(kNames[kind].roomWord) == std::string::npos) continue;
    SetInScope(kind, isEnter);
    CheckCanSpread(kind);
  }
}

void SceneAnimalBehaviour::CheckCanSpread(Kind kind) {
  // There is one flag for both kinds, so the last check counts. In Begin, the pigs are checked
  // after the chickens, which leaves it false for a player in the coop; the room reported
  // afterwards sets it again.
  OpenData::canSpread = venues_[kind].isInScope && !venues_[kind].animals.empty();
}

void SceneAnimalBehaviour::CreateRiceEvent() {
  // The event comes whenever the clip plays, wherever the player is; with no animals at hand, no
  // feed is thrown.
  if (!*OpenData::canSpread) return;
  // The original stays as the template, so throws in quick succession each get an effect of their
  // own, with its own 4 seconds to live.
  const Ref<SceneObject> feed = Copy(feedEffect_, feedEffect_->Parent());
  feed->Add<AliveDuration>()->setDuration(kFeedSeconds);
  feed->SetActive(true);

  // The first throw ends the guide for good: the arrow goes, and the saved flag keeps
  // CheckShowGuideArrow from making another.
  if (!storage_.hasShownGuide) {
    storage_.hasShownGuide = true;
    Destroy(guideArrow_);
    StaffSaveData::File().Set(MetaHandle_SceneAnimalStorageData, storage_);
  }
  OpenData::no = 0;
  for (const Venue& venue : venues_) {
    for (const Ref<VenueAnimal> animal : venue.animals) animal->SetRicePos(Player()->Position());
  }
}

// The arrow is a child of the farm, so that it is hidden when the player is in another house.
void SceneAnimalBehaviour::CheckShowGuideArrow() {
  if (storage_.hasShownGuide || guideArrow_) return;
  guideArrow_ = InstanceManager::CreateObj(kGuideArrow, Farm(), kArrowPosition);
  guideArrow_->SetLocalScale(kOne * kArrowScale);
  guideArrow_->SetEulerAngles({0, kArrowTurn, 0});
}

// Events of animation clips

void ScrAniEventReceiver::Describe(Type<ScrAniEventReceiver>& type) {
  type.Fields<&ScrAniEventReceiver::eventName, &ScrAniEventReceiver::_clipName>();
  // The clip's event finds the method by name, so it must be listed here and keep the name used in
  // OnStart.
  type.Calls<&ScrAniEventReceiver::HandleAnimationEvent>();
}
DESCRIBED(ScrAniEventReceiver);

ScrAniEventReceiver* ScrAniEventReceiver::SetEventName(std::string name) {
  eventName = std::move(name);
  return this;
}

ScrAniEventReceiver* ScrAniEventReceiver::SetClipName(std::string name) {
  _clipName = std::move(name);
  return this;
}

ScrAniEventReceiver* ScrAniEventReceiver::SetAction(std::function<void()> action) {
  _action = std::move(action);
  return this;
}

void ScrAniEventReceiver::OnStart() {
  Need<engine::Animator>()->AddClipEvent(
      {.clip = _clipName, .time = kThrowTime, .name = "HandleAnimationEvent", .text = eventName});
}

void ScrAniEventReceiver::HandleAnimationEvent(std::string message) {
  // The clip's event carries eventName as its text, so events with other texts are ignored.
  if (message == eventName && _action) _action();
}
