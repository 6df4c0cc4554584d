/*
 * Runs the cleaning of a pool by workers who stand at its edge and steer a head in the water.
 * Trigger events record the work stations a role is in, and a free one starts a wait that leads to
 * the flight down. From then on the frame update watches the stop station with the same index,
 * where a second wait leads to the flight back. The maps keyed by role ID are the shared state:
 * workRoutines holds the waits and flights_ the movements. BreakOff ends either one from any point
 * and leaves the worker Exited.
 */
#include "level/work/clean_pool/step_paint_swimming_pool.h"

#include "characters/staff_ai_base.h"
#include "characters/staff_touch_joystick.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/collider.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/plot/pieces.h"
#include "level/plot/src_level_node.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/views/view_game_ui.h"
#include "level/work/clean_pool/pool_cleaner.h"
#include "level/work/clean_pool/pool_stations.h"
#include "level/work/clean_pool/src_role_paint_swimming_pool.h"
#include "level/work/clean_pool/src_swimming_pool_obj.h"
#include "level/work/door_stations.h"
#include "state/feed_back_manager.h"

using enum ECleanSwimmingState;

namespace {

constexpr char kSplashSound[] = "Assets/Game/Audios/泳池入水.ogg";
constexpr int kGridSize = 60;
constexpr float kCanBesidePad = 0.2f;
constexpr float workPrepareTime = 0.5f;  // how long the player has to stand still
// Also used for the player while a planner steers; see byHand in HoldStill.
constexpr float kPlannersWaitSeconds = 1;

View_GameUI& Hud() { return *PlayManager::instance->gameUI; }
Src_VirtualCameraNode& Cameras() { return *PlayManager::instance->cameraNode; }

// A trigger is a child of its station, so the collider's parent is searched for. The index found
// here is the station number in all the maps; a trigger of something else gives nullopt.
std::optional<int> StationOf(const Collider* trigger, const std::vector<Ref<SceneObject>>& stations) {
  const auto found = std::ranges::find(stations, trigger->Object()->Parent(), &Ref<SceneObject>::Get);
  return found == stations.end() ? std::nullopt : std::optional<int>(found - stations.begin());
}

std::optional<int> EntryOf(const std::map<int, int>& stations, const Src_BaseRoleControl* role) {
  const auto found = stations.find(role->ID);
  return found == stations.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace

// Beginning

void Step_PaintSwimmingPool::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  // Has to be set before InitConfTools and InitRole run, as both dereference it.
  src_SwimmingPoolObj =
      construction::Required(MainGameScene::instance->src_SwimmingPoolObj, "hasSwimmingPool");
  src_SwimmingPoolObj->pool_dirtyPlane->SetActive(true);
  src_SwimmingPoolObj->pool_cleanPlane->SetActive(true);
  AddSurface(src_SwimmingPoolObj->pool_dirtyPlane, kGridSize, kGridSize);
  node->doorObj->SetPosition(-kForward * node->halfRoomLength);
  AreaStep::Init(node, thePlayer);
}

void Step_PaintSwimmingPool::InitConfTools() {
  const DoorStation can = PlaceCanBesideDoor(*levelNode, kDumpTrigger, kCanBesidePad);
  toolsObj = can.prop;
  toolsTriggerArea = can.area->NeedChild(0);
  // The two lists are parallel: a head lowered from work station 3 lands at stop station 3.
  // Changing the order of one breaks the other.
  workAreas = pool_stations::LayWorkStations(*src_SwimmingPoolObj);
  stopWorkAreas = pool_stations::LayStopStations(*src_SwimmingPoolObj);
}

void Step_PaintSwimmingPool::InitRole(Src_BaseRoleControl* role) {
  auto* worker = role->Add<Src_RolePaintSwimmingPool>();
  worker->cleaner = role->Add<PoolCleaner>();
  // The cleaner gets the floor's bounds before worker->Init, so the worker finds it ready. The
  // entry in m_rolePaintDic comes last; the trigger handlers ignore a role without one.
  worker->cleaner->Init(role, src_SwimmingPoolObj->floor->Need<engine::Renderer>()->WorldBounds());
  worker->Init(this, role);
  m_rolePaintDic[role] = worker;
}

// Assumes that InitRole has run for the role. A caller that can't be sure asks m_rolePaintDic
// first, as UpgradeCapacity does.
Src_RolePaintSwimmingPool& Step_PaintSwimmingPool::WorkerOf(const Src_BaseRoleControl* role) const {
  return *role->Need<Src_RolePaintSwimmingPool>();
}

// At work

void Step_PaintSwimmingPool::SelfUpdate() {
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee) {
    if (WorkerOf(role).IsInPool()) WatchStopStation(role);
    WorkerOf(role).SelfUpdate();
  }
  PayForProgress();
}

// The station that the player, or the cleaner's head, has to reach next.
SceneObject* Step_PaintSwimmingPool::GetArrowTarget() {
  const Src_RolePaintSwimmingPool& worker = WorkerOf(player);
  if (worker.cleanSwimmingState == Exited) return NextStationOf(player);
  // With the head off the rod there is no target until the tank is full. During both flights
  // usedWorkAreaDic has no entry, so the result is null even with a full tank.
  return worker.IsFull() ? StopStationOf(player).Get() : nullptr;
}

void Step_PaintSwimmingPool::UpdateToolHeadLight(const Src_BaseRoleControl* role) {
  const Src_RolePaintSwimmingPool& worker = WorkerOf(role);
  worker.cleaner->ShowLight(ShareOf(worker.m_curRemainPaintRatio, worker.m_totalPaintRatio()));
}

// Stations

bool Step_PaintSwimmingPool::IsTaken(int station) const {
  // Both maps are needed. The first holds a station from the start of the wait until the role
  // walks out, the second from landing until the head rises, even if the role has left the work
  // trigger by then.
  const auto holds = [station](const auto& entry) { return entry.second == station; };
  return std::ranges::any_of(usingWorkAreaDic, holds) || std::ranges::any_of(usedWorkAreaDic, holds);
}

// Counts everyone inside the trigger, including a role that has finished there or that is waiting
// for nothing.
bool Step_PaintSwimmingPool::IsWorkAreaUsing(int index) const {
  return std::ranges::any_of(workTriggerEnterDic,
                             [index](const auto& entry) { return std::ranges::count(entry.second, index); });
}

bool Step_PaintSwimmingPool::StandsInWorkArea(const Src_BaseRoleControl* role) const {
  const auto entered = workTriggerEnterDic.find(role->ID);
  // The list stays in the map after the last exit, so an empty one also means outside.
  return entered != workTriggerEnterDic.end() && !entered->second.empty();
}

SceneObject* Step_PaintSwimmingPool::GetNearestAreaObj(Vec3 position) const {
  SceneObject* nearest = nullptr;
  // Only the first kBaseCount stations are offered, though later ones still work when a role
  // enters them.
  for (int i = 0; i < pool_stations::kBaseCount && i < std::ssize(workAreas); ++i) {
    // The asking role counts as well: while it stands in station 2, it is sent to another one or
    // gets null.
    if (IsTaken(i) || IsWorkAreaUsing(i)) continue;
    if (!nearest || Distance(workAreas[i]->Position(), position) < Distance(nearest->Position(), position))
      nearest = workAreas[i];
  }
  return nearest;
}

// Returns the role's own station only while the role waits there to start. After finishing, the role must
// leave the station before it can use it again.
SceneObject* Step_PaintSwimmingPool::NextStationOf(const Src_BaseRoleControl* role) const {
  const std::optional<int> own = EntryOf(usingWorkAreaDic, role);
  // The at() can't fail, because RefreshRoleWorkStation fills workRoutines whenever it fills
  // usingWorkAreaDic.
  if (own && workRoutines.at(role->ID).IsRunning()) return workAreas[*own];
  return GetNearestAreaObj(role->Object()->Position());
}

Ref<SceneObject> Step_PaintSwimmingPool::StopStationOf(const Src_BaseRoleControl* role) const {
  // There is an entry only between landing and the start of the rise; at other times the result is
  // null.
  const std::optional<int> station = EntryOf(usedWorkAreaDic, role);
  return station ? stopWorkAreas.at(*station) : nullptr;
}

void Step_PaintSwimmingPool::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  if (!m_rolePaintDic.Contains(role)) return;
  if (const std::optional<int> station = StationOf(other, workAreas)) {
    std::vector<int>& entered = workTriggerEnterDic[role->ID];
    // The order of entering decides which station RefreshRoleWorkStation tries first, and a
    // repeated event doesn't change it.
    if (std::ranges::count(entered, *station) == 0) entered.push_back(*station);
    RefreshRoleWorkStation(role);
  } else if (other->Object()->Parent() == StopStationOf(role).Get() && heads_[role->ID] == HeadIs::Away) {
    // Only a head that has been away can come back. It lands at this station, and the enter event
    // of the landing must not count as a return.
    heads_[role->ID] = HeadIs::Back;
  }
  AreaStep::SelfOnTriggerEnter(other, role);
}

void Step_PaintSwimmingPool::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  if (!m_rolePaintDic.Contains(role)) return;
  if (const std::optional<int> station = StationOf(other, workAreas)) {
    // Take a role that is in stations 2 and 3 and waits at 2. Leaving 3 keeps the wait going;
    // leaving 2 cancels it and starts a new one at 3, if that is free.
    if (EntryOf(usingWorkAreaDic, role) == station) usingWorkAreaDic.erase(role->ID);
    // Must happen before the refresh, which could otherwise pick the station that was just left.
    std::erase(workTriggerEnterDic[role->ID], *station);
    RefreshRoleWorkStation(role);
  } else if (other->Object()->Parent() == StopStationOf(role).Get()) {
    // From now on the next enter event counts as a return. A wait for raising that had begun is
    // dropped.
    heads_[role->ID] = HeadIs::Away;
    CancelHold(role);
  }
}

void Step_PaintSwimmingPool::RefreshRoleWorkStation(Role role) {
  const Src_RolePaintSwimmingPool& worker = WorkerOf(role);
  // The entry of a finished role remains until it walks out, so it can't start again on the spot.
  // A role whose head is off the rod is left alone too.
  if (usingWorkAreaDic.contains(role->ID) || worker.cleanSwimmingState != Exited) return;
  CancelHold(role);
  const std::vector<int>& entered = workTriggerEnterDic[role->ID];
  const auto free = std::ranges::find_if(entered, [this](int station) { return !IsTaken(station); });
  if (free != entered.end() && !worker.IsFull()) {
    // Reserved when the wait begins and not when the head goes down, so that two workers never
    // wait at the same station.
    usingWorkAreaDic[role->ID] = *free;
    workRoutines[role->ID] = StartRoutine(EnterWorkState(role, *free));
  }
  RefreshFreeStations();
}

void Step_PaintSwimmingPool::RefreshFreeStations() {
  // Depends on the player alone; stations held by employees don't hide the tips.
  src_SwimmingPoolObj->trigger_tips->SetActive(!usingWorkAreaDic.contains(player->ID));
}

// Raises the head when it is in its stop station and has nothing more to do, or when the player has brought
// it back there. Checked in every frame, because the tank can also become full inside the station.
void Step_PaintSwimmingPool::WatchStopStation(Role role) {
  if (isQuickFinish) return ExitEnd(role);
  const HeadIs head = heads_[role->ID];
  // Away blocks even a worker that is done: the head is raised only from its stop station.
  if (head == HeadIs::Away || workRoutines[role->ID].IsRunning()) return;
  // JustLanded passes the test above, so a worker that is done on landing is raised without having
  // moved. Without a planner, a return is enough, even if there is work left.
  if (WorkerOf(role).IsDone() || (head == HeadIs::Back && !role->IsPlannerOn()))
    workRoutines[role->ID] = StartRoutine(ExitWorkState(role));
}

// Holding still

Routine Step_PaintSwimmingPool::EnterWorkState(Role role, int station) {
  co_await HoldStill(role);
  // The flight is stored apart from the wait, so CancelHold can't stop a head halfway when the
  // role leaves a trigger.
  if (!isQuickFinish) flights_[role->ID] = StartRoutine(MoveToolIntoPool(role, station));
}

Routine Step_PaintSwimmingPool::ExitWorkState(Role role) {
  co_await HoldStill(role);
  ExitEnd(role);
}

// Waits before the head is lowered or raised. The player must leave the stick alone for this time, but
// doesn't have to wait if the tank is full.
Routine Step_PaintSwimmingPool::HoldStill(Role role) {
  const bool byHand = role->IsLevelPlayer() && !role->IsPlannerOn();
  // The time has to exceed the limit. At 0.25 seconds per frame a player waits three frames: 0,
  // 0.25 and 0.5 pass the test, and 0.75 ends it.
  for (float seconds = 0; seconds <= (byHand ? workPrepareTime : kPlannersWaitSeconds);) {
    if (byHand) {
      if (WorkerOf(role).IsFull()) break;
      if (WorkerOf(role).cleanSwimmingState == Exited) Log("Player is in Working State");
      const bool isSteered = StaffTouchJoystick::CurrentRatio() > 0;
      // Steering restarts the wait but keeps the routine and the reserved station; leaving the
      // trigger is what cancels them.
      if (isSteered) seconds = 0;
      Hud().SetFallBucketProgress(seconds / workPrepareTime);
      if (isSteered) {
        Hud().HideFallBucketBar();
      } else {
        Hud().ShowFallBucketBar();
      }
    }
    co_await NextFrame();
    // A frozen role pauses the wait without losing the time it has already stood.
    if (!role->IsFrozen()) seconds += Time::FrameSeconds();
  }
  if (role->IsLevelPlayer()) Hud().HideFallBucketBar();
}

// Has to hide the bar itself, because a stopped HoldStill never reaches its last line.
void Step_PaintSwimmingPool::CancelHold(Role role) {
  workRoutines[role->ID].Stop();
  if (role->IsLevelPlayer()) Hud().HideFallBucketBar();
}

// Lowering and raising the head. The worker can't walk until the head is back on the rod.

Routine Step_PaintSwimmingPool::MoveToolIntoPool(Role role, int station) {
  const Ref<Src_RolePaintSwimmingPool> worker = &WorkerOf(role);
  // Set before the first co_await, so that trigger events during the flight can't make
  // RefreshRoleWorkStation start another wait.
  worker->cleanSwimmingState = Entering;
  role->AIController->ForceEndMove();
  role->LoseControll();
  if (role->IsLevelPlayer()) Cameras().ShowCleanPoolVcam(/*needTransition=*/true);

  co_await worker->cleaner->Lower(stopWorkAreas.at(station)->Position());
  // Recorded only after landing. No co_await separates this from the next two assignments, so
  // WatchStopStation never sees a landed head without its station.
  usedWorkAreaDic[role->ID] = station;
  heads_[role->ID] = HeadIs::JustLanded;
  worker->cleanSwimmingState = Entered;
  if (!role->IsLevelPlayer()) co_return;
  pool_stations::Highlight(*stopWorkAreas[station], true);
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(engine::LoadNow<engine::AudioClip>(kSplashSound));
  if (!role->IsPlannerOn()) Hud().ShowOperateGuideTips("Clean The Pool");
}

void Step_PaintSwimmingPool::ExitEnd(Role role) {
  if (!WorkerOf(role).IsInPool()) return;
  WorkerOf(role).cleanSwimmingState = Exiting;
  // This alone doesn't open the station to others: the role's entry in usingWorkAreaDic holds it
  // until the role walks out.
  ReleaseStopStation(role);
  if (role->IsLevelPlayer()) Cameras().ShowPlayerVcam(/*needTransition=*/true);
  flights_[role->ID] = StartRoutine(MoveToolBackToPlayer(role));
}

Routine Step_PaintSwimmingPool::MoveToolBackToPlayer(Role role) {
  co_await WorkerOf(role).cleaner->Raise();
  ReturnControl(role);
}

void Step_PaintSwimmingPool::ReleaseStopStation(Role role) {
  // The station has to be read before the erase below. If no head has landed it is null and only
  // the erase runs, so BreakOff can call this in any state.
  if (const Ref<SceneObject> station = StopStationOf(role); station && role->IsLevelPlayer()) {
    pool_stations::Highlight(*station, false);
    Hud().HideOperateGuideTips();
    if (Hud().isShownRoleHeadInfo()) Hud().ShowRoleHeadInfo();  // moves it back above the player
  }
  usedWorkAreaDic.erase(role->ID);
}

void Step_PaintSwimmingPool::ReturnControl(Role role) {
  // Without this, RefreshRoleWorkStation would ignore the role's next station.
  WorkerOf(role).cleanSwimmingState = Exited;
  role->playerMoveAndAnimatorController->ImmediatelyStopWork();
  role->GetControll();
}

// Puts the head back on the rod at once, wherever it is.
void Step_PaintSwimmingPool::BreakOff(Role role) {
  CancelHold(role);
  // With the wait and the flight both stopped, neither can lower the head or return control later
  // on.
  flights_[role->ID].Stop();
  ReleaseStopStation(role);
  // A normal rise keeps this entry. The list of entered stations stays, so a later refresh can
  // reserve the same station again.
  usingWorkAreaDic.erase(role->ID);
  WorkerOf(role).cleaner->Stow();
  ReturnControl(role);
}

// Upgrades

void Step_PaintSwimmingPool::UpgradeCapacity() {
  AreaStep::UpgradeCapacity();
  // The player may not have a worker yet. The used share is carried over to the new capacity.
  if (m_rolePaintDic.Contains(player.Get())) WorkerOf(player).SwitchInit(WorkerOf(player).UsedRatio());
}

void Step_PaintSwimmingPool::UpgradeTools() {
  Src_RolePaintSwimmingPool& worker = WorkerOf(player);
  player->roleToolsField->poolCleanerObj->SetActive(true);
  player->roleToolsField->poolDirtyWaterPackObj->SetActive(true);
  if (worker.cleanSwimmingState != Exited) worker.cleaner->SeatHead();
  worker.SwitchInit(worker.UsedRatio());
}

void Step_PaintSwimmingPool::UpgradeRoleAndToolCart() {
  Src_RolePaintSwimmingPool& worker = WorkerOf(player);
  // Read before the worker is initialised again below, and handed back through SwitchInit.
  const float used = worker.UsedRatio();
  // Has to be tested before BreakOff, which sets the state to Exited.
  if (worker.cleanSwimmingState != Exited) Cameras().ShowPlayerVcam(/*needTransition=*/false);
  BreakOff(player);
  worker.Init(this, player);
  worker.SwitchInit(used);
  RefreshRoleWorkStation(player);  // BreakOff freed the station, but the player may still be in it
  UpdateToolHeadLight(player);
}

// The end

void Step_PaintSwimmingPool::CleanItems() {
  VibrateManager::Instance()->StopLoopVibrate();
  PaintEverything(*player->roleToolsField->paintToolPool, src_SwimmingPoolObj->pool_dirtyPlane->Position());
  // Counts the whole area as painted, so that an early finish also ends with full progress.
  paintedAreaForProgress = totalArea;
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee) {
    // Comes before the worker is switched off, since a head still in the pool has to be stowed and
    // its role needs control back.
    BreakOff(role);
    WorkerOf(role).SwitchOff();
    role->roleToolsField->poolCleanerObj->SetActive(false);  // nobody holds the rod during the cheer
  }
  src_SwimmingPoolObj->trigger_tips->SetActive(false);
  for (const Ref<SceneObject> station : workAreas) station->SetActive(false);
}
