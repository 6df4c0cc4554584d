/*
 * Builds one city of the world map and plays the progress made since the last level. Init lays out
 * houses, numbers and car from GlobalData's previous values. RefreshMapProgress then compares
 * these with the current values and picks an upgrade, a drive to another house or the offer of the
 * next city. The drives are routines that overwrite the previous values on the way, so code that
 * needs the old state has to run before that. Dragging by finger is off while the car drives.
 */
#include "world_map/world_map_node.h"

#include "characters/src_camera_follow_role_move.h"
#include "engine/animation/path.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/cameras/camera_bounds.h"
#include "engine/cameras/virtual_camera.h"
#include "engine/graphics/camera.h"
#include "engine/interface/canvas.h"
#include "engine/interface/text.h"
#include "framework/tessel/res.h"
#include "state/feed_back_manager.h"
#include "state/global_data.h"
#include "state/instance_manager.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"
#include "views/view_transitions.h"
#include "world_map/view_world_ui.h"
#include "world_map/world_room.h"
#include "world_map/world_scene_manager.h"

namespace {

constexpr char kNumberPath[] = "Assets/Game/Map/MapPointCanvas.prefab";
constexpr float kNumberHeight = 0.5f;
constexpr float kSecondsUntilDragging = 0.2f;
constexpr float kGlideSeconds = 2.1f;  // how long the camera takes to move back to the car
constexpr float kCityDoneSeconds = 1.5f;
constexpr float kSecondsBeforeDrive = 1;
constexpr float kDriveSeconds = 1.5f;
// Moments during a drive, as fractions of its duration.
constexpr float kHasLeft = 0.1f, kFadesOut = 0.6f, kArrives = 0.9f;

}  // namespace

void World_PlayerNode::Describe(Type<World_PlayerNode>& type) {
  type.Fields<&World_PlayerNode::cm_dollyTracked, &World_PlayerNode::cm_dollyCart,
              &World_PlayerNode::src_Follow, &World_PlayerNode::enterGameCamera>();
}
DESCRIBED(World_PlayerNode);

void WorldCarManager::Describe(Type<WorldCarManager>& type) {
  type.Fields<&WorldCarManager::car_templates, &WorldCarManager::paths, &WorldCarManager::car_speed>();
}
DESCRIBED(WorldCarManager);

void World_MapNode::Describe(Type<World_MapNode>& type) { type.Fields<&World_MapNode::buildings>(); }
DESCRIBED(World_MapNode);

// Building the map as it was before the last level

void World_MapNode::Init() {
  playerNode = NeedInChildren<World_PlayerNode>();
  cm_dollyTracked = playerNode->cm_dollyTracked;
  cm_dollyCart = playerNode->cm_dollyCart;
  src_Follow = playerNode->src_Follow;
  enterGameCamera = playerNode->enterGameCamera;
  // The order in which the houses are found below `buildings` decides their ids, so it has to
  // match the house numbers in the level table.
  const std::vector<WorldRoom*> rooms = buildings->GetAllInChildren<WorldRoom>();
  houses.assign(rooms.begin(), rooms.end());
  worldUI = WorldSceneManager::Instance()->worldUI;

  const SceneObject* body = cm_dollyCart->Object()->NeedChild(0);
  particleCar = body->NeedInChildren("Fx_走路");
  particleCarBack = body->NeedInChildren("Fx_尾气");
  for (const Ref<SceneObject>& object : {particleCar, particleCarBack, enterGameCamera})
    object->SetActive(false);

  // The order matters: the numbers need the ids given to the houses, and placing the car hides one
  // of the numbers.
  InitAllHouse();
  InitAllNumber();
  InitCarPos();
}

void World_MapNode::InitAllHouse() {
  for (int i = 0; i < std::ssize(houses); ++i) houses[i]->Init(i + 1);
}

void World_MapNode::InitAllNumber() {
  for (const Ref<WorldRoom>& house : houses) {
    // Positions on the road are counted in waypoints, so a house's waypoint index can be used
    // directly as a position, both here and for the car.
    const Vec3 stop = cm_dollyTracked->PointAt(static_cast<float>(house->roleTargetPointIndex));
    SceneObject* marker = InstanceManager::CreateObj(kNumberPath, Object(), stop + kUp * kNumberHeight);
    marker->Need<engine::Canvas>()->camera = engine::Camera::Main();
    // With previous_house 3, houses 1 to 3 get the first style and the others the second. The
    // style is chosen only here, so a marker keeps it until the map is built again.
    const bool reached = house->houseId <= GlobalData::previous_house;
    const SceneObject* styles = marker->NeedChild(0);
    styles->NeedChild(0)->SetActive(reached);
    styles->NeedChild(1)->SetActive(!reached);
    styles->NeedInChildren<engine::Text>()->SetText(Concat(house->houseId));
    numbersObjList.emplace_back(marker);
  }
}

void World_MapNode::InitCarPos() {
  src_Follow->isFingerMove = false;
  // 0 means that no house of this city has been reached yet, as after MoveRoleToEnd. The car then
  // waits at the start of the road.
  if (GlobalData::previous_house == 0) return cm_dollyCart->SetPosition(0);
  const Ref<WorldRoom> house = House(GlobalData::previous_house);
  if (!house) return Error("地图中的房子数量比配置中表房子（house）数量少了！");
  cm_dollyCart->SetPosition(static_cast<float>(house->roleTargetPointIndex));
  RefreshNumber();  // or the house's number would cover the car while the screen fades in
}

Ref<WorldRoom> World_MapNode::House(int houseId) const {
  // Ids start at 1 and indices at 0. Id 0 gives null, which callers rely on at the start of a
  // city.
  return houseId >= 1 && houseId <= std::ssize(houses) ? houses[houseId - 1] : nullptr;
}

void World_MapNode::RefreshNumber() {
  for (int id = 1; id <= std::ssize(numbersObjList); ++id) ShowNumber(id, id != GlobalData::previous_house);
}

void World_MapNode::ShowNumber(int houseId, bool show) {
  // There is one marker for each house, in the same order, so a valid house id is also valid for
  // the list of markers.
  if (House(houseId)) numbersObjList.at(houseId - 1)->SetActive(show);
}

// Showing the progress made in the last level

void World_MapNode::RefreshMapProgress() {
  // This case comes first because at the end of a city the current values already belong to the
  // next one, and comparing house numbers across two cities would mean nothing.
  if (GlobalData::IsMapEnd) {
    const auto offerNextCity = [] { WorldSceneManager::Instance()->ShowNextMapUI(); };
    if (GlobalData::isFromGameScene) {
      // The last upgrade gets 1.5 s to be seen before the offer covers it. Without a level just
      // played there is nothing to wait for.
      UpgradePreviousHouse();
      showNextMapUI = Delay(kCityDoneSeconds, offerNextCity);
    } else {
      offerNextCity();
    }
    AllowDraggingAfter(kSecondsUntilDragging);
  } else if (*GlobalData::current_house != *GlobalData::previous_house) {
    UpgradePreviousHouse();
    cameraMoving = StartRoutine(MoveRoleToTargetHouse());
  } else {
    // Same house, but another day of work: the house changes and the car stays.
    if (*GlobalData::current_step_index != *GlobalData::previous_step_index) UpgradePreviousHouse();
    AllowDraggingAfter(kSecondsUntilDragging);
    RefreshNumber();
  }
}

void World_MapNode::UpgradePreviousHouse() {
  if (const Ref<WorldRoom> house = House(GlobalData::previous_house)) house->StartRoutine(house->Upgrade());
}

// Moves the car from its present position to `target` in 1.5 s, whatever the distance. `onTheWay`
// is called once a frame with the share of the time that has passed, before the car is moved.
Routine World_MapNode::Drive(float target, std::function<void(float)> onTheWay) {
  particleCar->SetActive(true);
  particleCarBack->SetActive(true);
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().汽车);
  const float start = cm_dollyCart->Position();
  for (float t = 0; t < 1;) {
    // Capped so that the last call gets exactly 1, however long the frame was. Thresholds below 1
    // are therefore reached even if a slow frame skips past them.
    t = std::min(t + Time::FrameSeconds() / kDriveSeconds, 1.f);
    onTheWay(t);
    cm_dollyCart->SetPosition(Lerp(start, target, t));
    co_await NextFrame();
  }
  cm_dollyCart->SetPosition(target);
}

Routine World_MapNode::MoveRoleToTargetHouse() {
  cameraMoving.Stop();  // stops the previous drive; the new one isn't assigned to cameraMoving yet
  // Otherwise a timer that is still pending could allow dragging in the middle of the drive.
  allowDragging_.Stop();
  src_Follow->isFingerMove = false;
  co_await Seconds(kSecondsBeforeDrive);

  // The car is still in front of this house. Its number comes back once the car has left.
  ShowNumber(GlobalData::previous_house, false);
  // If the map lacks the house, the car stays where it is, and the day can still be played.
  const Ref<WorldRoom> house = House(GlobalData::current_house);
  const float target = house ? static_cast<float>(house->roleTargetPointIndex) : cm_dollyCart->Position();
  co_await Drive(target, [this](float share) {
    if (share > kArrives) {
      // From here on the new house counts as the previous one, so RefreshNumber hides its number
      // before the car covers it. Repeating this in the remaining frames changes nothing.
      GlobalData::previous_house = *GlobalData::current_house;
      RefreshNumber();
    } else if (share > kHasLeft) {
      ShowNumber(GlobalData::previous_house, true);
    }
  });

  // The scene manager's IsAtRest looks at this handle, and this routine is still running. Clearing
  // the handle marks the drive as over.
  cameraMoving = {};
  if (worldUI) worldUI->ShowPlayButton(true);
  src_Follow->isFingerMove = true;
}

Routine World_MapNode::MoveRoleToEnd() {
  mapLoadDone = false;
  const int nextCity = GlobalData::current_city;
  // Loading runs alongside the drive to save time. The callback holds a Ref and tests it, because
  // the map may be gone when the files arrive.
  Res::loadAddressableRes({WorldSceneManager::MapPath(nextCity)}, [self = Ref(this), nextCity] {
    Warn("地图加载完成 city: ", nextCity);
    if (self) self->mapLoadDone = true;
  });
  cameraMoving.Stop();  // stops the previous drive; the new one isn't assigned to cameraMoving yet
  allowDragging_.Stop();
  co_await NextFrame();

  src_Follow->isFingerMove = false;
  worldUI->HideUnlockUI();
  co_await Drive(cm_dollyTracked->End(), [this, fading = false](float share) mutable {
    if (share > kHasLeft) ShowNumber(GlobalData::previous_house, true);
    // The callback runs every frame, so `fading` makes sure that the fade is started only once,
    // about 0.9 s into the drive.
    if (share > kFadesOut && !fading) {
      fading = true;
      View_Transitions::Instance()->ShowTranslateBlackUI(true);
    }
  });
  // If loading takes longer than the drive, the car waits at the end of the road behind the black
  // screen.
  co_await Until([this] { return mapLoadDone; });

  cameraMoving = {};
  // Kept in a local because previous_city is overwritten below, while the old map's files are
  // released only at the end.
  const int oldCity = GlobalData::previous_city;
  GameData::MapSwitch();
  GlobalData::IsMapEnd = false;
  GlobalData::previous_house = 0;
  // EnterMap builds the map of previous_city, so this has to be set before the call. With
  // previous_house at 0, the new map then starts with a drive to its current house.
  GlobalData::previous_city = nextCity;
  GlobalData::previous_totalHouseCount = *GlobalData::totalHouseCount;
  // This destroys the object of the map that runs this routine. The lines after it use only locals
  // and global state, no members.
  WorldSceneManager::Instance()->EnterMap();
  View_Transitions::Instance()->ShowTranslateBlackUI(false);
  // Keeps the map's files if the next city is the same, as may happen once the level table's days repeat.
  if (oldCity != nextCity) Res::ReleaseRes({WorldSceneManager::MapPath(oldCity)});
}

// The camera

void World_MapNode::AllowDraggingAfter(float seconds) {
  // Only the latest timer counts. An older one could end too early and cut off the camera's way
  // back.
  allowDragging_.Stop();
  allowDragging_ = Delay(seconds, [this] { src_Follow->isFingerMove = true; });
}

void World_MapNode::LookAtCar() {
  // While dragging is off, the camera is already on its way back or the car is driving, so another
  // request is ignored.
  if (!src_Follow->isFingerMove) return;
  src_Follow->isFingerMove = false;
  AllowDraggingAfter(kGlideSeconds);
}

void World_MapNode::ZoomIntoHouse() {
  if (const Ref<WorldRoom> house = House(GlobalData::current_house))
    enterGameCamera->Need<engine::VirtualCamera>()->follow = house->Object();
  enterGameCamera->SetActive(true);
  src_Follow->NeedInChildren<engine::CameraBounds>()->SetEnabled(false);
  // Keeps the map's camera still, because the blend into the zoom starts from it.
  src_Follow->SetEnabled(false);
}

RoutineHandle World_MapNode::Delay(float t, std::function<void()> act) {
  // An empty function is replaced by one that does nothing, so callers can use this as a plain
  // timer.
  return engine::Delay(this, t, act ? std::move(act) : [] {});
}
