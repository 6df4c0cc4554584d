#include "app/stick_bot.h"

#include "characters/staff_touch_joystick.h"
#include "engine/cameras/camera_blender.h"
#include "engine/navigation/navigation.h"
#include "framework/tessel/launch_coms.h"
#include "level/challenges/game_task_sleep_man.h"
#include "level/challenges/open_params_game_task.h"
#include "level/dinosaur_park/dinosaur.h"
#include "level/game_manager.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/garbage_bag_manager.h"
#include "level/roles/role_markers.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/views/view_game_ui.h"
#include "level/work/base_step_class.h"
#include "level/work/grass/cut_grass_data.h"

namespace {

constexpr float kToolAhead = 1.1f;    // roughly the distance from the player to the tool
constexpr float kPieceIsNear = 2.5f;  // closer pieces are picked up on the way
constexpr float kArrivalDistance = 0.25f;
constexpr float kAtStation = 0.1f;       // how near to go to a station, whose origin is just inside its ring
constexpr float kInwardsShare = 0.1f;    // step towards the room's centre, as a fraction of the distance
constexpr float kBeforeWall = 1.4f;      // distance from which a worker trims a hedge
constexpr float kSweepAhead = 0.9f;      // looks for work this far ahead, so that a tool doesn't turn back
constexpr float kSecondsPerUnit = 0.5f;  // allowed for the walk to a goal
constexpr float kSecondsAtGoal = 0.8f;
constexpr float kRoundabout = 2;  // a path may be this many times as long as the straight line
constexpr float kDetourSeconds = 0.55f;
constexpr float kLongestServiceSeconds = 2.5f;
constexpr float kLongestStallSeconds = 12;  // without progress; then the bot tries a station
constexpr int kMissesBeforeOtherPlace = 3;
constexpr float kAllCollected = 0.5f;
constexpr float kGentlest = 0.3f;   // fraction of the full speed
constexpr float kCalmAgain = 0.2f;  // the dog counts as calm again below this; 1 is awake
constexpr std::string_view kPutToolDown = "btn_back";

PlayManager& Level() { return *PlayManager::instance; }
BaseStepClass& Step() { return *Level().currentStepClass; }
Src_PlayerControl& Hero() { return *Level().player; }
Vec3 HeroPlace() { return Flat(Hero().Object()->Position()); }
Vec2 OnGround(Vec3 offset) { return {offset.x, offset.z}; }

bool IsInHand() {
  return PlayManager::instance && Level().currentStepClass && GameManager::gameStart() &&
         Hero().metRoomMaster && StaffTouchJoystick::CanTouch() && !Hero().IsFrozen() &&
         !Step().isQuickFinish;
}

// A room has one station: either a trash can, or a source of goods, water or power.
// Returns null if it isn't the kind asked for.
const SceneObject* RoomStation(bool isCan) {
  const Src_LevelNode* room = Step().levelNode;
  return room && static_cast<bool>(room->TrashCanRecyclePos) == isCan ? Step().toolsTriggerArea.Get()
                                                                      : nullptr;
}

const SceneObject* TrashCan() {
  if (const SceneObject* can = RoomStation(/*isCan=*/true)) return can;
  const SceneObject* area = Level().gardenLogic->currGabageBarrelAreaTs;
  return area && area->IsActive() ? area : nullptr;
}

// The station where the player fetches goods or water, or charges the tool.
const SceneObject* Source() {
  if (const SceneObject* source = RoomStation(/*isCan=*/false)) return source;
  const SceneObject* areas = Level().gardenLogic->currPeripheralTriggerAreaTs;
  if (!areas) return nullptr;
  for (const SceneObject* area : areas->Children()) {
    if (area->IsActive() && area != TrashCan()) return area;
  }
  return nullptr;
}

// The tip above the player's head says "full" if the work is to take things away, and "empty" if it is to
// bring them.
bool TipSaysFull() { return Level().gameUI->isShownRoleHeadInfo() && !Level().gameUI->emptyTip->IsActive(); }

bool IsFull() {
  const Carrier* back = Step().BackCarrierManagerDic.Get(&Hero());
  const Carrier* bags = Step().GarbageBagManagerDic.Get(&Hero());
  return TipSaysFull() || (back && back->IsFull()) || (bags && bags->IsFull());
}

bool IsEmptyHanded() {
  if (const Carrier* hands = Step().HandTileListDic.Get(&Hero())) return hands->HeldCount() == 0;
  return Level().gameUI->emptyTip->IsActive();
}

JudgeInteractionUseCell* Wall() {
  for (const auto& grid : Step().stepJudgeInteractionUseCellList) {
    if (grid->Model() == EPlaneModel::XY) return grid.get();
  }
  return nullptr;
}

SceneObject* NearestPiece() {
  SceneObject* nearest = nullptr;
  const auto away = [](const SceneObject* piece) { return Distance(piece->Position(), HeroPlace()); };
  for (SceneObject* piece : Step().WaitCollectedItems) {
    const ShovelOwner* owner = piece ? piece->Get<ShovelOwner>() : nullptr;
    if (owner && owner->role != &Hero()) continue;  // only its owner can pick it up
    if (piece && piece->IsActive() && (!nearest || away(piece) < away(nearest))) nearest = piece;
  }
  return nearest;
}

// The walkable ground in front of an object. If the object is at a wall, the nearest ground may be behind
// that wall, so this searches towards the room's centre.
Vec3 GroundBefore(Vec3 place) {
  const Src_LevelNode* room = Step().levelNode;
  if (!room || room->IsObjectOutRoom(place)) return place;
  for (float inwards = 0; inwards < 1; inwards += kInwardsShare) {
    const std::optional<Vec3> ground =
        engine::Navigation::NearestPoint(Lerp(place, Flat(room->roomCenterPos), inwards));
    if (ground && !room->IsObjectOutRoom(*ground)) return Flat(*ground);
  }
  return place;
}

const GameTaskObjCom_SleepMan* SleepingDog() {
  const GameTaskHandler* tasks = LaunchComs::GetCom<GameTaskHandler>();
  const auto* challenge =
      tasks && tasks->gameTaskLaunchCom ? tasks->gameTaskLaunchCom->Get<GameTaskCom_SleepMan>() : nullptr;
  return challenge && challenge->sleepDogTs ? challenge->sleepDogTs->Get<GameTaskObjCom_SleepMan>() : nullptr;
}

}  // namespace

void StickBot::OnFrame() {
  if (!Finger::MayPush()) return;
  if (!IsInHand()) return Finger::Push({});
  WatchProgress();
  if (person.grabsAnywhere) Finger::GrabAnywhere();
  const Vec2 direction = Humanise(Decide());
  Finger::Push(direction, person.pace * std::min(Length(direction), 1.f));
}

void StickBot::WatchProgress() {
  stalledSeconds_ += Time::FrameSeconds() * person.pace;  // slow players take longer on the way
  if (Step().progress != lastProgress_) {
    lastProgress_ = Step().progress;
    stalledSeconds_ = 0;
  }
}

// What to do

Vec2 StickBot::Decide() {
  if (Hero().isOutControll()) return Wall() ? SteerTool() : SteerOverFloor();
  strolled_ += Time::FrameSeconds();
  if (strolled_ < person.strollsFirst) return {0, 1};
  if (detourSeconds_ > 0) {
    detourSeconds_ -= Time::FrameSeconds();
    return detour_;
  }
  if (const SceneObject* station = NeededStation()) return Visit(station);
  if (const SceneObject* stand = Step().GetArrowTarget()) return Visit(stand);  // the place to work from
  atStationSeconds_ = 0;
  return Work();
}

const SceneObject* StickBot::NeededStation() {
  if (!TrashCan()) return IsEmptyHanded() || stalledSeconds_ > kLongestStallSeconds ? Source() : nullptr;
  if (SeesFullBag() || stalledSeconds_ > kLongestStallSeconds) return TrashCan();
  const bool isAllCollected = Step().progressPart1 >= kAllCollected;
  if (isAllCollected && !NearestPiece()) return TrashCan();
  return !isAllCollected && CutGrassData::electricity <= 0 ? Source() : nullptr;
}

// A station serves workers as they enter, so if it does nothing, leave and enter again.
Vec2 StickBot::Visit(const SceneObject* station) {
  goal_.reset();
  if (Distance(HeroPlace(), Flat(station->Position())) > Near(kAtStation)) return StopAt(station->Position());
  atStationSeconds_ += Time::FrameSeconds();
  if (atStationSeconds_ > kLongestServiceSeconds) {
    atStationSeconds_ = stalledSeconds_ = 0;
    detour_ = {0, 1};
    detourSeconds_ = 2 * kDetourSeconds;
  }
  return {};
}

Vec2 StickBot::Work() {
  if (goal_ && !IsOpen(*goal_)) {
    goal_.reset();
    misses_ = 0;
  }
  if (goal_) goal_->secondsLeft -= Time::FrameSeconds();
  if (goal_ && goal_->secondsLeft <= 0) {  // try again from another side
    goal_.reset();
    ++misses_;
    detour_ = OnGround(Euler(0, Random::Range(0.f, 360.f), 0) * kForward);
    detourSeconds_ = kDetourSeconds;
    return detour_;
  }
  if (!goal_) {
    goal_ = NextGoal();
    if (goal_ && person.setsOutWrongly > 0 && Random::Range(0.f, 1.f) < person.setsOutWrongly) {
      detour_ = OnGround(Euler(0, Random::Range(0.f, 360.f), 0) * kForward);
      detourSeconds_ = kDetourSeconds;
      return detour_;
    }
  }
  if (!goal_) return {};

  const Vec3 place = Flat(goal_->thing ? goal_->thing->Position() : goal_->place);
  if (!goal_->isThing && Wall()) {  // the tool rises when the player stands still in front of the hedge
    const Vec3 stand = place - kForward * kBeforeWall;
    return Distance(HeroPlace(), stand) > Near(kArrivalDistance) ? StopAt(stand) : Vec2();
  }
  // A goal under the player's feet is behind the tool: walk on, and turn to it from further away.
  if (!goal_->isThing && Distance(HeroPlace(), place) < kArrivalDistance) {
    detour_ = OnGround(Hero().Object()->Forward());
    detourSeconds_ = kDetourSeconds;
  }
  const Vec3 before = GroundBefore(place);
  return Finger::DirectionTo(HeroPlace(), Distance(HeroPlace(), before) > kArrivalDistance ? before : place);
}

std::optional<StickBot::Goal> StickBot::NextGoal() const {
  const Vec3 tool = HeroPlace() + Hero().Object()->Forward() * kToolAhead;
  std::optional<Goal> best;
  // A simulated person gets more time to reach a goal.
  const float secondsPerUnit =
      person.reactsAfter > 0 ? kRoundabout / (Hero().moveSpeed * person.pace) : kSecondsPerUnit;
  const auto offer = [&](Vec3 place, SceneObject* thing) {
    if (best && Distance(Flat(place), tool) >= Distance(Flat(best->place), tool)) return;
    const float seconds = Distance(Flat(place), HeroPlace()) * secondsPerUnit + kSecondsAtGoal;
    best = {place, thing, thing != nullptr, Wall() ? 2 * (seconds + kSecondsAtGoal) : seconds};
  };

  SceneObject* piece = NearestPiece();
  if (piece && (Wall() || Distance(piece->Position(), HeroPlace()) < kPieceIsNear) && misses_ == 0) {
    offer(piece->Position(), piece);
    return best;
  }
  if (Step().progressPart1 < kAllCollected) {
    for (const auto& grid : Step().stepJudgeInteractionUseCellList) {
      const Vec3 spot =
          misses_ < kMissesBeforeOtherPlace ? grid->GetClosestPos(tool) : grid->RandomNotInteractivePos();
      if (spot != kZero) offer(spot, nullptr);
    }
    for (const auto& things : Step().stepJudgeInteractionUseObjList) {
      if (SceneObject* thing = things->GetNearestObj(tool)) offer(thing->Position(), thing);
    }
  }
  if (!best && piece) offer(piece->Position(), piece);
  return best;
}

bool StickBot::IsOpen(const Goal& goal) const {
  const BaseStepClass& step = Step();
  if (!goal.isThing) {
    return std::ranges::any_of(step.stepJudgeInteractionUseCellList, [&](const auto& grid) {
      // The position is a cell's corner, which rounding may assign to a neighbour.
      const Vec2 half = grid->CellSize() / 2.f;
      Vec3 middle = goal.place + Vec3(half.x, half.y, half.y);  // GetArrayPos moves it onto the surface
      const GridCell cell = grid->GetArrayPos(middle);
      return Distance(grid->GetWorldPos(cell), goal.place) < half.x &&
             !grid->IsInteracted(cell.row, cell.column);
    });
  }
  return goal.thing && (std::ranges::count(step.WaitCollectedItems, goal.thing) > 0 ||
                        std::ranges::any_of(step.stepJudgeInteractionUseObjList, [&](const auto& things) {
                          return !things->IsInteracted(goal.thing);
                        }));
}

// The player stands still while the stick moves a tool over the wall. The camera follows the tool.
Vec2 StickBot::SteerTool() {
  goal_.reset();
  const JudgeInteractionUseCell* wall = Wall();
  const SceneObject* tool = Level().cameraNode->VC_CutGrass_Vertical->follow;
  if (!wall || !tool) return {};
  const Vec3 spot = wall->GetClosestPos(tool->Position() + Vec3(sweep_ * kSweepAhead, 0));
  const bool isOver =
      spot == kZero || Step().progressPart1 >= kAllCollected || CutGrassData::electricity <= 0;
  if (isOver && Finger::Tap(kPutToolDown)) return {};
  sweep_ = spot == kZero ? Vec2(0, 1) : Normalise(Vec2(spot - tool->Position()));
  return sweep_;
}

// Steers a tool over a floor or, while the step shows an arrow, to the arrow's target.
Vec2 StickBot::SteerOverFloor() {
  const SceneObject* tool = Level().cameraNode->VC_CleanPool->follow;
  if (!tool || Step().stepJudgeInteractionUseCellList.empty()) return {};
  const SceneObject* home = Step().GetArrowTarget();
  const Vec3 ahead = tool->Position() + Vec3(sweep_.x, 0, sweep_.y) * kSweepAhead;
  const Vec3 spot =
      home ? home->Position() : Step().stepJudgeInteractionUseCellList.front()->GetClosestPos(ahead);
  const Vec2 offset = OnGround(spot - tool->Position());
  sweep_ = spot == kZero || Length(offset) < Near(kAtStation) ? Vec2(0) : Normalise(offset);
  return sweep_;
}

// Slows down near the place, or a person who reacts late would run past it.
Vec2 StickBot::StopAt(Vec3 place) {
  const float away = Distance(HeroPlace(), Flat(place));
  return Finger::DirectionTo(HeroPlace(), place) *
         (person.reactsAfter > 0 ? std::clamp(away, kGentlest, 1.f) : 1);
}

float StickBot::Near(float steady) const { return steady + person.reactsAfter; }

// A person's faults

Vec2 StickBot::Humanise(Vec2 direction) {
  if (person.reactsAfter == 0) return direction;
  return thumb_.Follow(person, KeepAway(direction));
}

// Keeps away from dinosaurs, and from a stirring dog until it sleeps again.
Vec2 StickBot::KeepAway(Vec2 direction) {
  if (const GameTaskObjCom_SleepMan* dog = SleepingDog()) {
    const float stirs = dog->wakePercent / GameTaskObjCom_SleepMan::kAwakePercent;
    avoidsDog_ = stirs < 1 && stirs > (avoidsDog_ ? kCalmAgain : person.leavesDogAt);
    const Vec2 off = OnGround(HeroPlace() - dog->Object()->Position());
    if (avoidsDog_)
      return Length(off) < GameTaskHandler::op_gameTask()->sleepManWakeRadius ? Normalise(off) : Vec2(0);
  }
  if (const auto* park = Step().Get<DinosaurHandle>()) {
    for (const Ref<Dinosaur>& dinosaur : park->list_dinosaurObj) {
      const Vec2 off = OnGround(HeroPlace() - dinosaur->Object()->Position());
      const float nearness = 1 - Length(off) / std::max(person.keepsOffDinosaurs, 0.01f);
      if (nearness > 0) direction += Normalise(off) * 2.f * nearness;
    }
  }
  return direction;
}

bool StickBot::SeesFullBag() {
  bagFullSeconds_ = IsFull() ? bagFullSeconds_ + Time::FrameSeconds() : 0;
  return bagFullSeconds_ > person.seesFullBagAfter;
}
