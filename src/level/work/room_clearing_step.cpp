/*
 * Runs the clearing away of broken pieces: they fall and settle, roles stack them on their backs,
 * and a can outside the door takes them. A piece comes in through LetFall, is held inside its room
 * by SelfFixedUpdate, leaves WaitCollectedItems in CollectSceneObject and reaches the can through
 * RecoverGoods. GetProgress turns the counts into shares, and progressInRoom decides when the
 * arrow helps and when helpers carry off a partial load. ArrowUpdate guides the player, while
 * AIUpdate works out each steered role's destination afresh. BeginClearing has to set the total
 * before the shares mean anything.
 */
#include "level/work/room_clearing_step.h"

#include "characters/staff_ai_base.h"
#include "engine/graphics/renderer.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "level/gold_manager.h"
#include "level/play_manager.h"
#include "level/plot/pieces.h"
#include "level/plot/src_level_node.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "level/upgrades/upgrade_manager.h"
#include "level/work/door_stations.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr int kPiecesPerLayer = 6;
constexpr int kPiecesPerDogLayer = 3;  // few, because the dog's head would hide a lower stack
constexpr float kWidestOnTheBack = 0.45f;
constexpr float kRowFlightSeconds = 0.35f;

constexpr float kClearOfWalls = 0.15f;
constexpr float kFarthestInwards = 1.5f;
constexpr float kLongestFallSeconds = 2;
constexpr float kOnTheFloor = 0.15f;  // higher pieces are kept awake: what they lie on will disappear

constexpr float kLongestPursuitSeconds = 3;
constexpr int kConeDegrees = 135;
constexpr float kHeelDistance = 1.6f;
constexpr float kHeelSlack = 0.9f;  // a dog doesn't move if it is this near to its place
constexpr float kDegreesBetweenDogs = 50;

// The order of the judges is the order of work: the first with something left wins. Null means
// that all of them are done.
JudgeInteractionUseObj* FirstAtWork(const RoomClearingStep::Judges& judges) {
  const auto found = std::ranges::find_if(judges, &JudgeInteractionUseObj::IsHaveUnInteractedObj);
  return found == judges.end() ? nullptr : found->get();
}

// A room that contains the place scores 0 and wins; for a place outside them all, the room with
// the nearest centre is taken. The box stops 0.15 short of each wall, so a room 4 wide gives 3.7.
// It has no height: min.y is the y of the room's centre, which KeepFalling uses as floor level.
Bounds FloorAround(Vec3 place) {
  const auto& rooms = PlayManager::instance->levelLogic;
  const Ref<Src_LevelNode> room = *std::ranges::min_element(rooms, {}, [&](const Ref<Src_LevelNode>& each) {
    return each->IsObjectOutRoom(place) ? Distance(each->roomCenterPos, place) : 0;
  });
  return Bounds::Around(room->roomCenterPos, Flat(room->roomSize - 2 * kClearOfWalls));
}

}  // namespace

// Beginning

void RoomClearingStep::InitConfTools() {
  const DoorStation can = PlaceCanBesideDoor(*levelNode);
  TrashCan = can.prop;
  toolsTriggerArea = can.area;
  // SelfOnTriggerEnter compares against this child, while steered roles walk to the area itself.
  addToolsTriggerObj = can.area->NeedChild(0);
}

void RoomClearingStep::InitRole(Src_BaseRoleControl* role) {
  auto* carrier = role->Add<BackCarrierManager>();
  carrier->singleLayerCapacity =
      role->relationship == ERelationship::Dog ? kPiecesPerDogLayer : kPiecesPerLayer;
  carrier->jumpT = kRowFlightSeconds;
  carrier->Init(role, TrashCan);
  BackCarrierManagerDic[role] = carrier;
  ShowTools(*role);
}

void RoomClearingStep::BeginClearing(int pieceCount) {
  // This total is the divisor of both shares in GetProgress.
  totalItemCount = countForProgress = pieceCount;
  if (pieceCount == 0) Error(construction::LayoutLacks("levelDatas with something to clear away"));
  GoldManager::instance->Init()->SetStepAmount(pieceCount);
  stepJudgeInteractionUseObjList = m_judgeInteractionUseObj;
}

void RoomClearingStep::UpgradeRoleAndToolCart() {
  ShowTools(*player);
  if (SceneObject* hopper = player->roleToolsLogic->Hopper()) hopper->SetActive(true);
  BackCarrierManager& carrier = *player->Need<BackCarrierManager>();
  if (player->roleModel == ERoleModelType::ToolCart) {
    carrier.InitCrashTilesToCart();
  } else {
    carrier.InitCrashTilesToRole();
  }
}

// Loose pieces

void RoomClearingStep::LetFall(SceneObject* piece) {
  // The room is chosen once, here. A piece that later flies through a doorway is therefore brought
  // back to the room it started in.
  falling_.push_back({piece->Need<engine::RigidBody>(), FloorAround(piece->Position())});
}

void RoomClearingStep::SelfFixedUpdate() {
  for (Falling& piece : falling_) {
    // Finished pieces are only marked in the loop and erased after it, since erasing here would
    // upset the iteration. Entries whose body is already null go the same way.
    if (piece.body && !KeepFalling(piece)) piece.body = nullptr;
  }
  std::erase_if(falling_, [](const Falling& piece) { return !piece.body; });
}

// Keeps a piece inside its room, because nobody picks up pieces outside. Returns false once it is at rest.
bool RoomClearingStep::KeepFalling(Falling& piece) {
  engine::RigidBody& body = *piece.body;
  const Vec3 place = body.Object()->Position();
  // Only x and z are clamped; the height is put back because the box is flat. With a box that ends
  // at x = 1.85, a piece at x = 2.1 is set to 1.85 and loses its sideways speed but goes on
  // falling.
  const Vec3 inside = Flat(glm::clamp(place, piece.room.min, piece.room.max)) + kUp * place.y;
  if (inside != place) {
    body.Object()->SetPosition(inside);
    body.SetVelocity(kUp * body.Velocity().y);
  }
  piece.seconds += Time::StepSeconds();
  if (place.y > piece.room.min.y + kOnTheFloor) {
    body.WakeUp();
    return true;
  }
  // On the floor, a piece is frozen when it sleeps or when 2 seconds have passed since LetFall.
  // The time also runs while it lies higher up, so a piece that drops late from a pile can be
  // frozen in the step in which it lands.
  body.SetKinematic(body.IsSleeping() || piece.seconds > kLongestFallSeconds);
  return !body.IsKinematic();
}

void RoomClearingStep::CollectSceneObject(SceneObject* piece, Src_BaseRoleControl* role) {
  BackCarrierManager* carrier = CarrierOf(role);
  if (!carrier || carrier->IsFull() || carrier->IsPull || role->IsFrozen() || !IsRoleInRoom(role)) return;
  // The erase is the last test because it changes the list. It also settles who gets the piece: if
  // two roles touch it, the second finds nothing to erase and returns.
  if (isSuccess || !std::erase(WaitCollectedItems, piece)) return;
  for (const auto& judge : m_judgeInteractionUseObjCollet) judge->RemoveObj(piece);

  const Vec3 size = piece->NeedInChildren<engine::MeshRenderer>()->WorldBounds().Size();
  carrier->AddToBackCarrier(piece, BackCarrierManager::kLayerHeight, /*finalScale=*/1);
  // Wide pieces shrink to fit the back and small ones keep their size: a width of 0.9 gives a
  // factor of 0.5, while 0.3 would give 1.5 and is capped at 1. The size was measured before the
  // piece was attached.
  piece->SetLocalScale(piece->LocalScale() * std::min(kWidestOnTheBack / std::max(size.x, size.z), 1.f));
  if (role->IsLevelPlayer()) {
    FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(
        NewConfig::data_GamePlayAudios().地板_碎地面堆叠);
    NoteWork();
  }
  progressInRoom = GetProgress();
  UpdateProgressBar();
}

void RoomClearingStep::RemoveFragment(SceneObject* piece) {
  CarryingStep::RemoveFragment(piece);
  // Otherwise the arrow and the steered roles could still choose the removed piece as their
  // target.
  for (const auto& judge : m_judgeInteractionUseObjCollet) judge->RemoveObj(piece);
  UpdateProgressBar();
}

float RoomClearingStep::GetProgress() {
  // Avoids a division by zero and keeps the last progress.
  if (totalItemCount == 0) return progress;
  // With 200 pieces, 50 remaining and 100 thrown away, collected is 0.75, progressPart1 0.375 and
  // progressPart2 0.25. The result counts pieces as soon as they are picked up, not when they
  // reach the can.
  const float collected = ShareOf(totalItemCount - RemainingPieces(), totalItemCount);
  progressPart1 = collected * kHalf;
  progressPart2 = ShareOf(throwGarbageNum, totalItemCount) * kHalf;  // the can's fill level shows this
  return collected;
}

// The can

void RoomClearingStep::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  if (other->Object() != addToolsTriggerObj.Get() || IsRoleInRoom(role)) return;
  RecoverGoods(role, /*isTrigger=*/true);
  role->AIController->StopMove();
  // The role stands still while its load is emptied. The planner is tested again when the delay
  // ends, as it may be gone by then, and nobody sets off after the work has ended.
  Delay(pullGarbageTime, [this, planner = role->AIController] {
    if (planner && !isSuccess) planner->StartMove();
  });
}

void RoomClearingStep::RecoverGoods(Src_BaseRoleControl* role, bool isTrigger, SceneObject* garbageCanTs) {
  const int before = throwGarbageNum;
  CarryingStep::RecoverGoods(role, isTrigger, garbageCanTs);
  UpdateProgressBar();
  // An unchanged count means that nothing was thrown away, so an empty-handed visit neither plays
  // the sound nor completes the lesson.
  if (throwGarbageNum == before || !isTrigger || !role->IsLevelPlayer()) return;
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(NewConfig::data_GamePlayAudios().碎地面回收);
  TryGuideComplete(EGuideState::FirstRecovery);
}

// The work can end while roles still carry pieces, so this pays for them.
void RoomClearingStep::GameSuccess() {
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee)
    RecoverGoods(role, /*isTrigger=*/false);
  CleanItems();
  CarryingStep::GameSuccess();
}

// The arrow

void RoomClearingStep::NoteWork() {
  // Each pickup restarts the wait and drops the target, so after the lesson the arrow stays away
  // from a player who keeps working.
  guideInterval = 0;
  targetGuideObj = nullptr;
  TryGuideComplete(EGuideState::FirstWork);
}

void RoomClearingStep::ArrowUpdate() {
  if (isSuccess || player->IsPlannerOn()) return player->ArrowHide();
  const bool isInRoom = IsRoleInRoom(player);
  const bool isFull = player->Need<BackCarrierManager>()->IsFull();
  const SceneObject* upgrades = UpgradeManager::Instance()->addToolsTriggerObj;

  // The order of the cases is their priority. Until the first recovery, a full player is led out
  // in two stages, first to a point just outside the door and then to the can. Later a full player
  // gets no arrow, except towards an upgrade that is due.
  if (isFull && !guideStateDic.Get(EGuideState::FirstRecovery)) {
    const Vec3 can = addToolsTriggerObj->Need<Collider>()->WorldBounds().Centre();
    player->ArrowUse(isInRoom ? doorPosition - doorForward : can, !isInRoom);
  } else if (!isInRoom && upgrades && GameData::NeedUpgradeGuide()) {
    player->ArrowUse(upgrades->Position(), /*showTargetArrow=*/true);
  } else if (isFull) {
    player->ArrowHide();
  } else {
    PointAtWork(isInRoom);
  }
}

void RoomClearingStep::PointAtWork(bool isInRoom) {
  const JudgeInteractionUseObj* whole = FirstAtWork(m_judgeInteractionUseObj);
  const JudgeInteractionUseObj* things = whole ? whole : FirstAtWork(m_judgeInteractionUseObjCollet);
  const bool hasWorked = guideStateDic.Get(EGuideState::FirstWork);
  if (!things || (!isInRoom && hasWorked)) return player->ArrowHide();
  if (!isInRoom)
    return player->ArrowUse(whole ? doorPosition + doorForward : doorPosition, /*showTargetArrow=*/false);

  const bool isLesson = whole && !hasWorked;
  // After the lesson, the arrow only returns for the last pieces, once progressInRoom has reached
  // autoGuideProgress.
  if (!isLesson && progressInRoom < autoGuideProgress) return player->ArrowHide();
  guideInterval += Time::FrameSeconds();
  // A target is kept until it has been dealt with; then the nearest one replaces it, at once in
  // the lesson and otherwise after guideIntervalTime. This relies on IsInteracted being true for
  // the null that NoteWork leaves, as the target is dereferenced below.
  if (things->IsInteracted(targetGuideObj)) {
    if (!isLesson && guideInterval < guideIntervalTime) return player->ArrowHide();
    targetGuideObj = things->GetNearestObj(player->Object()->Position());
    guideInterval = 0;
    if (!whole) Log("targetGuideObj name = ", targetGuideObj->name);
  }
  player->ArrowUse(targetGuideObj->Position(), /*showTargetArrow=*/false);
}

// Roles steered by the AI

void RoomClearingStep::AIUpdate() {
  if (!player->beginWork) return;
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee) {
    // DestinationOf dereferences the carrier, so roles without one must be dropped here.
    if (role->IsPlannerOn() && !role->IsFrozen() && !role->AIController->IsStopMove() && CarrierOf(role))
      role->AIController->GoToTargetPosition(NextStop(*role, DestinationOf(*role)));
  }
}

Vec3 RoomClearingStep::NextStop(const Src_BaseRoleControl& role, Vec3 destination) const {
  const bool inwards = !levelNode->IsObjectOutRoom(destination);
  // A destination on the role's own side of the door is used directly. Otherwise the role heads
  // for the door first, and gets the real destination in a later update, once it has crossed.
  if (inwards == IsRoleInRoom(&role)) return destination;
  return WayThroughDoor(*this, role.Object()->Position(), inwards);
}

Vec3 RoomClearingStep::DestinationOf(Src_PlayerControl& role) {
  const BackCarrierManager& carrier = *Ref(CarrierOf(&role));
  const bool carries = carrier.CollectedCrashTilesCount() > 0;
  const bool isDog = role.relationship == ERelationship::Dog;
  const bool isOver = RemainingPieces() == 0;
  // Normally only a full load goes to the can. When nothing remains, or progress has reached
  // autoCompleteProgress, even a single piece is taken there.
  if (carries && (carrier.IsFull() || isOver || progressInRoom >= autoCompleteProgress))
    return toolsTriggerArea->Position();
  if (isOver) return role.initPosition;

  // Dogs skip the first group of judges and fetch only from the second. With nothing to fetch, a
  // dog returns to the player and other roles stay where they are.
  JudgeInteractionUseObj* things = isDog ? nullptr : FirstAtWork(m_judgeInteractionUseObj);
  if (!things) things = FirstAtWork(m_judgeInteractionUseObjCollet);
  if (things) return Pursue(role, *things);
  return isDog ? PlaceAtHeel(role) : role.Object()->Position();
}

Vec3 RoomClearingStep::Pursue(Src_PlayerControl& role, JudgeInteractionUseObj& things) {
  Ref<SceneObject>& thing = targetGuideObjDic[&role];
  float& seconds = aiChangeTimeDic[&role];
  // Only time inside the room counts, so the walk back from the can doesn't use up the 3 seconds.
  // After that the role gives up on a piece it can't get and picks another.
  if (IsRoleInRoom(&role)) seconds += Time::FrameSeconds();
  if (things.IsInteracted(thing) || seconds >= kLongestPursuitSeconds) {
    thing = things.GetRandomRangeObj(&role, player->listPlayerAndEmployee, kConeDegrees);
    seconds = 0;
  }
  return Inwards(thing->Position(), role);
}

// Moves a place near a wall towards the middle of the room. Otherwise the nearest free ground could be behind
// the wall or enclosed by furniture, and the role would walk in and out of the room for ever.
Vec3 RoomClearingStep::Inwards(Vec3 place, const Src_PlayerControl& role) {
  engine::NavAgent& agent = *role.AIController->Agent();
  const Vec3 middle = FloorAround(place).Centre();
  // Tries points 0.15, 0.30 and so on towards the middle, staying below 1.5. Each try can cost a
  // path search, and this runs for each pursuing role in an update, so finer steps or a longer
  // reach are expensive.
  for (float distance = kClearOfWalls; distance < kFarthestInwards; distance += kClearOfWalls) {
    const Vec3 nearer = Flat(engine::MoveTowards(place, middle, distance));
    const std::optional<Vec3> ground = agent.NearestPoint(nearer);
    if (ground && !levelNode->IsObjectOutRoom(*ground) && agent.FindPath(*ground, way_) &&
        way_.status == engine::NavPathStatus::Complete)
      return nearer;
  }
  return Flat(middle);  // heads for the middle until there is a path
}

// Each dog has its own place around the player, on the side away from the camera.
Vec3 RoomClearingStep::PlaceAtHeel(const Src_PlayerControl& dog) {
  const Vec3 hero = player->Object()->Position(), here = dog.Object()->Position();
  // IDs 0, 1 and 2 give -50, 0 and 50 degrees; the pattern repeats with ID 3.
  const Vec3 side = Euler(0, static_cast<float>(dog.ID % 3 - 1) * kDegreesBetweenDogs, 0) * kForward;
  const Bounds floor = FloorAround(hero);
  const Vec3 wanted = glm::clamp(hero + side * kHeelDistance, floor.min, floor.max);
  const Vec3 place = Inwards(wanted, dog);
  // A standing dog sets off only when it is more than 0.9 from its place, but a moving one goes
  // all the way. With a single limit it would stop and start at every small step of the player.
  return Distance(here, place) > kHeelSlack || dog.AIController->IsMoving() ? place : here;
}
