#include "level/companions/make_room.h"

#include "characters/elbow_room.h"
#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/step_smoothing.h"
#include "level/companions/ai_dog_behaviours.h"
#include "level/companions/com_ai.h"
#include "level/play_manager.h"
#include "level/roles/ground_tool.h"
#include "level/roles/src_player_control.h"

namespace {

constexpr float kGiveWaySpeed = 5;     // more than anybody walks towards somebody
constexpr float kClearOfGoal = 0.2f;   // two steps aside, or he would never hit it
constexpr float kSpreadShare = 0.45f;  // of his own pace: from two others still less, so each gets through
constexpr float kSideBias = 0.02f;     // parts two on the very same spot
constexpr float kSettling = 0.2f;      // of the way that is missing, each step
constexpr float kToolRoom = 1.2f;      // from its middle to that of a dog, which is long
constexpr Vec3 kToolReach = kForward * 1.3f;  // where a pushed tool stands, as its worker sees it

const Src_PlayerControl& Player() { return *PlayManager::instance->player; }
Vec3 GapBetween(const Src_PlayerControl& one, const Src_PlayerControl& other) {
  return Flat(one.Object()->Position() - other.Object()->Position());
}
bool IsDog(const Src_PlayerControl& role) { return role.relationship == ERelationship::Dog; }
bool IsTrailing(const Src_PlayerControl& role) { return role.Get<AICom_GameEndBehaviour>(); }

void Step(Src_PlayerControl& companion, Vec3 way) {
  const engine::SteppedMove smoothed(companion.Object());
  companion.MoveCtr()->Controller()->Move(way);
}

// Who only passes the player leaves him room. But he keeps nobody from an errand or from work: one may come
// as near to him as one's way leads. To others too, up to the goal itself: who rests where a way turns would
// bar it.
float RoomFor(const Src_PlayerControl& other, const Src_PlayerControl& companion) {
  const bool isPlayer = other.IsLevelPlayer();
  if (!companion.isMoving() || (!isPlayer && companion.AIController->IsOnLastLeg())) return ElbowRoom::kBody;
  const Com_AI* mind = companion.Get<Com_AI>();
  const bool isPassing = isPlayer && mind && !mind->IsAtWork() && !IsTrailing(companion);
  const Vec3 next = companion.AIController->CurPathPointPosition();
  return std::min(isPassing ? ElbowRoom::kBesideWorker : ElbowRoom::kBody,
                  Length(Flat(next - other.Object()->Position())) - kClearOfGoal);
}

// On the side that he is on anyway.
Vec3 WalkAround(const Src_PlayerControl& other, const Src_PlayerControl& companion) {
  const Vec3 gap = GapBetween(companion, other);
  const Vec3 away = gap == kZero ? companion.Object()->Right() : Normalise(gap);
  const Vec3 around = glm::cross(kUp, away);
  const float heading = companion.isMoving() ? glm::dot(companion.Object()->Forward(), around) : 0;
  return Normalise(away + around * (heading < 0 ? -1.f : heading > 0 ? 1.f : 0.f));
}

void GiveWay(Src_PlayerControl& companion, const Src_PlayerControl& other) {
  const float missing = RoomFor(other, companion) - Length(GapBetween(companion, other));
  if (missing <= 0) return;
  Vec3 way = WalkAround(other, companion);
  if (other.IsLevelPlayer() && companion.isMoving()) {  // only sideways: he blocks no way
    const Vec3 right = companion.Object()->Right();
    way = right * (glm::dot(GapBetween(companion, other), right) < 0 ? -1.f : 1.f);
  }
  Step(companion, way * std::min(missing, kGiveWaySpeed * Time::Step()));
}

// While all await his first step, nobody stands in a mower or the like, nor on the feet of who holds it.
Vec3 AwayFromTools(const Src_PlayerControl& companion) {
  Vec3 away{};
  const auto keepFrom = [&](Vec3 place, float room) {
    const Vec3 gap = Flat(companion.Object()->Position() - place);
    away += Normalise(gap) * std::max(0.f, room - Length(gap));
  };
  for (const Src_PlayerControl* worker : Player().listPlayerAndEmployee) {
    if (!worker || worker == &companion || !GroundTool::HeldBy(*worker)) continue;
    const SceneObject& stand = *worker->Object();
    keepFrom(stand.Position(), ElbowRoom::kBesideWorker);
    keepFrom(stand.Position() + stand.Rotation() * kToolReach, kToolRoom);
  }
  return away;
}

// Dogs, and all who trail the player, head for the same spot and would become one beast with many heads.
void SpreadOut(Src_PlayerControl& companion) {
  const bool isTrailing = IsTrailing(companion);
  if (const auto* dog = companion.Get<AICom_DogAniBehaviour>(); dog && dog->IsActing()) return;
  Vec3 aside = Player().beginWork ? kZero : AwayFromTools(companion);
  for (const Src_PlayerControl* other : Player().listEmployee) {
    if (!other || other == &companion) continue;
    if (!(isTrailing && IsTrailing(*other)) && !(IsDog(companion) && IsDog(*other))) continue;
    const Vec3 gap = GapBetween(companion, *other);
    const Vec3 ownSide = kRight * (companion.ID < other->ID ? -kSideBias : kSideBias);
    const float missing = ElbowRoom::kBesideWorker - Length(gap);
    if (missing > 0) aside += Normalise(gap + ownSide) * (isTrailing ? missing : 1);
  }
  if (aside == kZero) return;
  const float step = kSpreadShare * companion.moveSpeed * Time::Step();
  if (!isTrailing) return Step(companion, aside * step);

  // On a circle around the player, which leaves the distance to him as it is. The nearer to where all pushes
  // are even, the slower, or he would tremble there.
  const Vec3 spoke = GapBetween(companion, Player());
  const float push = kSettling * glm::cross(Normalise(spoke), aside).y;
  const float angle =
      glm::degrees(std::clamp(push, -step, step) / std::max(Length(spoke), ElbowRoom::kBesideWorker));
  Step(companion, engine::AngleAxis(angle, kUp) * spoke - spoke);
}

}  // namespace

void MakeRoom(Src_PlayerControl& companion) {
  if (companion.isOutControll()) return;
  SpreadOut(companion);
  if (!Player().beginWork) return;
  // The later in the party gives way. The player comes last: whatever the throng, his place stays free.
  const std::vector<Ref<Src_PlayerControl>>& party = Player().listPlayerAndEmployee;
  for (auto other = std::ranges::find(party, Ref(&companion)); other != party.begin();) {
    if (*--other) GiveWay(companion, **other);
  }
}
