/*
 * Stages the closing picture: the tools shrink away, the hero gets a spot with room and a clear
 * view, and the others are fitted in around it before the camera closes in. The order matters,
 * because the search for a spot reads the view direction, the list of things that are leaving and
 * the scenery noted after them. Each place given out is marked as taken, so later figures avoid
 * it. Movement runs on in tweens and a routine after Begin returns.
 */
#include "level/work/finale.h"

#include "characters/staff_move_controller.h"
#include "engine/animation/animator.h"
#include "engine/cameras/virtual_camera.h"
#include "engine/graphics/renderer.h"
#include "engine/navigation/navigation.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/physics.h"
#include "engine/routines/tween.h"
#include "level/dinosaur_park/dinosaur.h"
#include "level/dinosaur_park/spec_level_behaviour.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/ground_tool.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/stage/stage_plan.h"
#include "level/stage/work_props.h"
#include "level/stage/work_wave.h"
#include "level/work/base_step_class.h"
#include "state/spec_level_handle.h"

using engine::Tween;

namespace {

constexpr float kElbowRoom = 0.4f;
constexpr float kTakenRadius = 0.25f;
constexpr float kKneeHeight = 0.3f, kHeadHeight = 1.7f;
constexpr float kSearchStep = 0.5f, kLongestHop = 6;
constexpr int kSearchWays = 12;
constexpr float kOffTheGround = 0.4f;  // from the nearest place where one can walk
// As much as a hop of that length.
constexpr float kCostOfCrowding = 4, kCostOfHiding = 1.5f;

// Of the scenery, what could stand before somebody.
constexpr float kSceneryReach = 16, kLowestScenery = 0.5f;
constexpr float kHollowFrom = 2;  // such as a fence around the plot, which counts piece by piece
// To the right, up, and away from the hero: faces first, then bodies, and the dogs before them.
constexpr Vec3 kSeen[] = {{0, 1.15f, 0},         {0.98f, 1.15f, 0.1f}, {-0.98f, 1.15f, 0.1f},
                          {0, 0.5f, 0},          {0.98f, 0.5f, 0.1f},  {-0.98f, 0.5f, 0.1f},
                          {-0.56f, 0.5f, -0.7f}, {1.2f, 0.5f, -0.5f}};

// It flies up behind them and falls there, so that nothing crosses a face.
constexpr float kConfettiBehind = 1.3f, kConfettiLean = 28;

constexpr float kFlat = 0.02f;
constexpr float kShrinkSeconds = 0.25f, kShrunk = 0.02f;
constexpr float kHopHeight = 0.35f, kHopSeconds = 0.55f;
constexpr int kHopsFromAfar = 3;

constexpr float kMostYawDegrees = 12;  // any more, and the camera would stand in the trees
constexpr float kOutOfPicture = 4;
constexpr float kCloseUpSeconds = 0.45f;
constexpr float kClientSpeed = 3;  // that of her legs

// Triggers, concave colliders, anything with a physics body and the workers themselves do not
// block a place.
bool IsInTheWay(const Collider* collider) {
  return !collider->IsTrigger() && collider->IsConvex() && !collider->Body() &&
         !collider->GetInParents<Src_BaseRoleControl>();
}

// Clips the stretch from `from` to `to` against the box one axis at a time, as fractions of the
// way. If x runs from 0 to 10 and the box spans 4 to 6, it enters at 0.4 and leaves at 0.6. A box
// spanning 12 to 14 would enter at 1.2, after the end at 1, so what lies beyond the target does
// not count.
bool Crosses(const Bounds& box, Vec3 from, Vec3 to) {
  const Vec3 way = to - from;
  float enters = 0, leaves = 1;
  for (int axis = 0; axis < 3; ++axis) {
    const float a = (box.min[axis] - from[axis]) / way[axis], b = (box.max[axis] - from[axis]) / way[axis];
    enters = std::max(enters, std::min(a, b));
    leaves = std::min(leaves, std::max(a, b));
  }
  return enters < leaves;
}

}  // namespace

void Finale::Begin(Src_PlayerControl* hero, SceneObject* client) {
  const StagePlan::Result& plan = StagePlan::Current().result;
  const Vec3 from = hero->Object()->Position();
  const Vec3 house = PlayManager::instance->gardenLogic->HouseFront(), toHouse = house - from;
  // The depth is taken as at least 1, so a house beside or behind the hero cannot turn the view
  // round. A house 1 to the right and 10 ahead gives about 6 degrees; 3 to the right gives about
  // 17, which is cut to 12.
  const float yaw =
      house == kZero ? 0 : glm::degrees(std::atan2(toHouse.x, std::max(toHouse.z, 1.f)));  // a park has none
  view_ = Euler(0, std::clamp(yaw, -kMostYawDegrees, kMostYawDegrees), 0);
  isAlone_ = hero->listEmployee.empty();

  // Must come before NoteScenery, which leaves out what is being dismissed. Those things stay
  // active until their tween ends and would otherwise count as hiding somebody.
  ClearStage(*hero);
  if (const auto* herd = Get<DinosaurHandle>()) {
    for (const Ref<Dinosaur>& dinosaur : herd->list_dinosaurObj) Dismiss(dinosaur->Object());
  }
  NoteScenery(from);
  const Vec3 place = HerosPlace(from);
  taken_.push_back({place, kTakenRadius});
  // The client chooses before the workers, so she gets the best offset that is free. Without a
  // client the place equals the hero's, and the middle below is then the hero's place too.
  const Vec3 clientsPlace = client ? PlaceNear(place, plan.owner) : place;
  if (client) StartRoutine(BringClient(client, place, clientsPlace));
  for (const Ref<Src_PlayerControl> role : hero->listPlayerAndEmployee) {
    role->SetHold(ControlHolder::TimeOut, true);
    // The capsule is switched off before the hop, since the tween, not the controller, moves the
    // figure from here on.
    role->MoveCtr()->Controller()->SetEnabled(false);
    if (role == hero) {
      Hop(role->Object(), place);
    } else {
      Hop(role->Object(),
          PlaceNear(place, role->relationship == ERelationship::Dog ? plan.dogs : plan.companion));
    }
  }
  const Vec3 middle = isAlone_ ? (place + clientsPlace) / 2.f : place;
  PlayManager::instance->cameraNode->ShowStageVcam(plan, middle, view_, isAlone_, true);
  if (!SpecLevelHandle::s_canEnter || SpecLevelBehaviour::CheckGiftGetNum() > 0)
    ThrowConfetti(*hero->Object()->NeedChild("confetti"), place);
  ShowOutlook();
  // Both lists serve only the search. The shrinking goes on without them, because each tween holds
  // its own pointer.
  leaving_.clear();
  scenery_.clear();
}

// What they worked with

void Finale::ClearStage(const Src_PlayerControl& hero) {
  const LayerManager& layers = *LayerManager::Instance();
  for (SceneObject* thing : WorkProps()) Dismiss(thing);
  for (const GroundTool* tool : layers.RopeLayer->GetAllInChildren<GroundTool>()) Dismiss(tool->Object());
  for (const Ref<Src_PlayerControl>& role : hero.listPlayerAndEmployee) {
    for (SceneObject* tool : HeldTools(*role)) Dismiss(tool);
    for (engine::ParticleEmitter* spray : role->Object()->GetAllInChildren<engine::ParticleEmitter>())
      spray->Stop();
  }
  if (const SceneObject* flowers = layers.SceneLayer->FindChild(garden::kFlowerBeds)) {
    for (SceneObject* bed : flowers->Children()) Dismiss(bed);
  }
}

void Finale::Dismiss(SceneObject* thing) {
  // A thing can be reached twice, as a prop and as a held tool. A second tween would start from a
  // scale that is already shrinking.
  if (!thing->IsActive() || std::ranges::count(leaving_, thing) > 0) return;
  leaving_.push_back(thing);
  Tween::Scale(thing, thing->LocalScale() * kShrunk, kShrinkSeconds)
      .SetEase(engine::Ease::InBack)
      .OnComplete([thing] { thing->SetActive(false); });
}

void Finale::ThrowConfetti(SceneObject& confetti, Vec3 hero) const {
  // Taken off the hero first, so that the hero's hop and turn do not carry the confetti along.
  confetti.SetParent(Object());
  confetti.SetPosition(hero + view_ * kForward * kConfettiBehind);
  confetti.SetRotation(view_ * Euler(kConfettiLean, 0, 0));
  confetti.SetActive(true);
}

// What today's work makes room for comes already, and tomorrow's litter stays out of the picture.
void Finale::ShowOutlook() {
  const PlayManager& level = *PlayManager::instance;
  const SceneObject& plot = *level.gardenLogic->GardenContainerTs()->NeedChild(garden::kDecorativeHouse);
  const WorkWave& wave = WorkWave::Over(*level.currentStepClass);
  if (SceneObject* coming = plot.FindInChildren(Concat(garden::kAfter, level.currentStepType))) {
    coming->SetActive(true);
    for (const engine::Renderer* part : coming->GetAllInChildren<engine::Renderer>())
      wave.Bring(part->Object());
  }
  const SceneObject* litter = plot.FindInChildren(Concat(garden::kBefore, EnumGameStepType::吸垃圾));
  if (!litter || !litter->IsActive()) return;
  for (const engine::Renderer* part : litter->GetAllInChildren<engine::Renderer>()) {
    // Pieces no higher than 0.02 are left lying, as they hardly show.
    if (part->WorldBounds().Size().y > kFlat) wave.Take(part->Object());
  }
}

// Finding room

void Finale::NoteScenery(Vec3 around) {
  const auto leaves = [&](const engine::Renderer* part) {
    return std::ranges::any_of(leaving_,
                               [&](const SceneObject* thing) { return part->Object()->IsWithin(thing); });
  };
  for (const engine::Renderer* part : engine::Renderer::All()) {
    const Bounds box = part->WorldBounds();
    if (box.max.y < kLowestScenery || !part->GetMesh() || part->GetInParents<Src_BaseRoleControl>() ||
        leaves(part))
      continue;
    // Adding the box's own half diagonal keeps large things whose centre is far off but whose edge
    // may be near.
    if (Length(Flat(box.Centre() - around)) > kSceneryReach + Length(Flat(box.Extents()))) continue;
    Thing& thing = scenery_.emplace_back(Thing{.box = box});
    // A narrow thing is judged by its whole box. A wide one also gets the boxes of its mesh parts,
    // so that a view through its empty middle stays open.
    if (std::min(box.Size().x, box.Size().z) < kHollowFrom) continue;
    for (const engine::MeshPart& piece : part->GetMesh()->Coarse().parts)
      thing.parts.push_back(piece.bounds.Transformed(part->Object()->WorldMatrix()));
  }
}

// Aims the camera as if the hero already stood at this place, then counts how many of the eight
// points in kSeen are covered, from 0 to 8. The whole box is tested first, which spares the parts
// of most things that are out of line.
int Finale::CountHidden(Vec3 hero) const {
  const Vec3 lens = StagePlan::Current().result.Aim(hero, view_, isAlone_).position;
  return static_cast<int>(std::ranges::count_if(kSeen, [&](Vec3 offset) {
    const Vec3 seen = hero + view_ * offset;
    const auto hides = [&](const Bounds& box) { return Crosses(box, lens, seen); };
    return std::ranges::any_of(scenery_, [&](const Thing& thing) {
      return hides(thing.box) && (thing.parts.empty() || std::ranges::any_of(thing.parts, hides));
    });
  }));
}

bool Finale::IsFree(Vec3 place) {
  const auto covers = [&](const Mark& mark) {
    // Two figures end up at least 0.25 + 0.4 = 0.65 apart.
    return Length(Flat(mark.middle - place)) < mark.radius + kElbowRoom;
  };
  const std::optional<Vec3> ground = engine::Navigation::NearestPoint(place);
  // If navigation finds no point at all, the ground test is passed over and the other two decide.
  return (!ground || Length(Flat(*ground - place)) < kOffTheGround) && std::ranges::none_of(taken_, covers) &&
         IsWayFree(place, place);
}

// Tests a box from knee to head height, 0.3 to 1.7 above the ground, so low things can be hopped
// over. With equal ends it checks a standing spot 0.4 to each side; otherwise it checks a corridor
// 0.25 to each side and as long as the way.
bool Finale::IsWayFree(Vec3 from, Vec3 to) {
  const Vec3 way = Flat(to - from);
  const bool isSpot = way == kZero;
  const float side = isSpot ? kElbowRoom : kTakenRadius;
  const Vec3 half{side, (kHeadHeight - kKneeHeight) / 2, isSpot ? side : Length(way) / 2};
  engine::Physics::OverlapBox((from + to) / 2.f + kUp * (kKneeHeight + half.y), half,
                              isSpot ? view_ : LookRotation(way), found_);
  return std::ranges::none_of(found_, IsInTheWay);
}

Vec3 Finale::HerosPlace(Vec3 from) {
  const StagePlan::Result& plan = StagePlan::Current().result;
  const auto hasRoomFor = [&](Vec3 place, Vec2 offset) {
    return IsFree(Beside(place, offset)) && IsWayFree(place, Beside(place, offset));
  };

  Vec3 best = from;
  float least = std::numeric_limits<float>::max();
  // Searches in rings 0.5 apart. The cost is never below the reach, so once a place costs 1.5,
  // rings from 1.5 outwards cannot beat it and the search ends. On a tie the earlier, nearer place
  // stays.
  for (float reach = 0; reach <= kLongestHop && reach < least; reach += kSearchStep) {
    for (int way = 0; way < (reach == 0 ? 1 : kSearchWays); ++way) {
      const Vec3 direction = Euler(0, 360.f * way / kSearchWays, 0) * kForward;
      const Vec3 place = from + direction * reach;
      // The corridor starts 0.25 out, so what touches the hero from behind does not rule out a
      // direction.
      if (reach > 0 && !IsWayFree(from + direction * kTakenRadius, place)) continue;  // not over a fence
      // A blocked spot for the hero weighs 2, a missing first place for the owner or a companion 1
      // each. A spot 2 away without room for the owner and with two points hidden costs 2 + 4 + 3
      // = 9.
      const int crowded = !IsFree(place) * 2 + !hasRoomFor(place, plan.owner[0]) +
                          (!isAlone_ && !hasRoomFor(place, plan.companion[0]));
      float cost = reach + crowded * kCostOfCrowding;
      // The view is checked only while the place can still win, because it goes through the
      // scenery for each point.
      if (cost < least) cost += CountHidden(place) * kCostOfHiding;
      if (cost < least) {
        least = cost;
        best = place;
      }
    }
  }
  return best;
}

// Takes the first offset that is free and can be reached from the hero. If none is, the last one
// is used even though it is blocked, so `offsets` must not be empty. The place is marked as taken
// either way.
Vec3 Finale::PlaceNear(Vec3 hero, std::span<const Vec2> offsets) {
  auto found = std::ranges::find_if(offsets, [&](Vec2 offset) {
    return IsFree(Beside(hero, offset)) && IsWayFree(hero, Beside(hero, offset));
  });
  taken_.push_back({Beside(hero, found == offsets.end() ? offsets.back() : *found), kTakenRadius});
  return taken_.back().middle;
}

// Taking the picture

// Who comes from far away enters it in a few hops.
void Finale::Hop(SceneObject* figure, Vec3 place) const {
  // The half turn makes the figure face against the view direction, towards the camera. This
  // happens even if it is close enough to need no hop.
  Tween::Rotate(figure, engine::ToEuler(view_) + Vec3(0, 180, 0), kHopSeconds);
  const Vec3 way = Flat(place - figure->Position());
  if (Length(way) < kTakenRadius) return;
  const bool isFar = Length(way) > kOutOfPicture;
  // A figure further than 4 away is first set down 4 short of its place on the same line, then
  // covers the rest in three hops over 1.1 seconds.
  if (isFar) figure->SetPosition(place - Normalise(way) * kOutOfPicture);
  Tween::Jump(figure, place, kHopHeight, isFar ? kHopSeconds * 2 : kHopSeconds, isFar ? kHopsFromAfar : 1);
}

// From far away she sets out just beyond the picture's edge, once the camera has closed in.
Routine Finale::BringClient(Ref<SceneObject> client, Vec3 hero, Vec3 place) {
  if (Distance(client->Position(), place) > kOutOfPicture) {
    co_await Seconds(kCloseUpSeconds);
    const Vec3 outward = Normalise(place - hero) * kOutOfPicture;
    const bool comesFromHerSide = IsWayFree(place, place + outward);
    // If her own side is blocked, she starts from the opposite side and 1 deeper into the picture.
    // With a place 1 to the right of the hero, that is 3 to the left and 1 behind, so she passes
    // behind the hero.
    client->SetPosition(place + (comesFromHerSide ? outward : view_ * kForward - outward));
  }
  const Ref<engine::Animator> animator = client->NeedInChildren<engine::Animator>();
  const Vec3 way = Flat(place - client->Position());
  if (way != kZero) client->SetRotation(LookRotation(way));
  animator->SetTrigger("walk");
  // Linear movement at the speed of her legs keeps the feet from sliding: 4 away takes about 1.3
  // seconds.
  const float seconds = Length(way) / kClientSpeed;
  Tween::Move(client, place, seconds).SetEase(engine::Ease::Linear);
  co_await Seconds(seconds);
  // She has arrived, so this only turns her to the camera.
  Hop(&*client, place);
  animator->SetTrigger("applaud");
}
