#include "characters/elbow_room.h"

#include "engine/assets/describe.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/step_smoothing.h"
#include "engine/scene/live_list.h"

namespace {
constexpr float kOutSpeed = 6, kBackSpeed = 1.5f;
constexpr float kRestsAfterSeconds = 0.1f;  // who walks doesn't move in every frame
constexpr int kMostInTheWay = 4;
constexpr float kFarthest = 0.9f;

using People = engine::LiveList<ElbowRoom>;
}  // namespace

void ElbowRoom::Describe(Type<ElbowRoom>& type) { type.Fields<&ElbowRoom::width, &ElbowRoom::yields>(); }
DESCRIBED(ElbowRoom);

void ElbowRoom::OnEnable() { People::Add(this); }

void ElbowRoom::OnDisable() {
  People::Remove(this);
  engine::DrawBeside(Object(), aside_ = kZero);
}

void ElbowRoom::OnLateFrame() {
  const bool rests = engine::SamePosition(Place(), std::exchange(lastPlace_, Place()));
  restedSeconds_ = rests ? restedSeconds_ + Time::Frame() : 0;
  const Vec3 goal = yields ? WayAside() : kZero;
  if (goal == kZero && aside_ == kZero) return;
  const float speed = goal == kZero ? kBackSpeed : kOutSpeed;
  // As far as one could walk there.
  aside_ = engine::Navigation::Walk(Place(), engine::MoveTowards(aside_, goal, speed * Time::Frame()));
  engine::DrawBeside(Object(), aside_);
}

bool ElbowRoom::IsAtRest() const { return restedSeconds_ > kRestsAfterSeconds; }

// To who was there before him. Of two who walk, that is always the same one.
bool ElbowRoom::GivesWayTo(const ElbowRoom& other) const {
  if (yields != other.yields) return yields;
  const float rest = IsAtRest() ? restedSeconds_ : 0, others = other.IsAtRest() ? other.restedSeconds_ : 0;
  if (rest != others) return rest < others;
  return std::ranges::find(People::All(), this) > std::ranges::find(People::All(), &other);
}

const ElbowRoom* ElbowRoom::InTheWay(Vec3 place) const {
  const auto found = std::ranges::find_if(People::All(), [&](const ElbowRoom* other) {
    return !other->Object()->IsWithin(Object()) &&
           Distance(place, other->Place() + other->aside_) < (width + other->width) / 2 && GivesWayTo(*other);
  });
  return found == People::All().end() ? nullptr : *found;
}

float ElbowRoom::WayOut(Vec3 side) const {
  float way = 0;
  for (int i = 0; i < kMostInTheWay; ++i) {
    const ElbowRoom* other = InTheWay(Place() + side * way);
    if (!other) break;
    const Vec3 gap = Place() - other->Place() - other->aside_;
    const float across = glm::dot(gap, side), room = (width + other->width) / 2;
    way = std::sqrt(across * across - glm::dot(gap, gap) + room * room) - across;
  }
  return way;
}

// Sideways, as they pass each other. He stays on that side until he is back, or it would be too far.
Vec3 ElbowRoom::WayAside() const {
  const ElbowRoom* other = InTheWay(Place());
  if (!other) return kZero;
  Vec3 side = Normalise(aside_);
  if (aside_ == kZero || WayOut(side) > kFarthest) {
    side = Normalise(Flat((IsAtRest() ? other : this)->Object()->Right()));
    if (WayOut(-side) < WayOut(side)) side = -side;
  }
  return side * std::min(WayOut(side), kFarthest);
}
