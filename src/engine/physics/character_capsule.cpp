#include "engine/physics/character_capsule.h"

#include "engine/assets/describe.h"
#include "engine/physics/world.h"

namespace engine {
namespace {

using physics::FromBullet;
using physics::ToBullet;
using physics::World;

constexpr float kGap = 0.004f;     // how far in front of an obstacle the capsule stops
constexpr float kMinGap = 0.002f;  // a surface only stops moves that would end closer to it than this
// A surface doesn't stop moves that are almost parallel to it: normals are no more accurate than this.
constexpr float kGrazing = 0.001f;  // cosine
constexpr float kCloseEnough = 0.0002f;
constexpr float kShortestMove = 4e-6f;  // anything shorter is a rounding error of the caller
constexpr int kMaxApproaches = 8;
constexpr int kMaxSurfaces = 4;

// Finds out how far an upright capsule can move in a direction. Only the solid colliders that stop
// `character` are in its way.
class Sweep {
 public:
  Sweep(const physics::Proxy& character, float radius, float halfHeight)
      : character_(character),
        capsule_(radius, 2 * (halfHeight - radius)),
        half_(radius, halfHeight, radius) {}

  struct Stop {
    float distance;
    std::optional<Vec3> normal{};  // empty if the whole distance is free
  };

  Stop Along(Vec3 from, Vec3 direction, float length) const {
    const World& world = World::Current();
    const Vec3 to = from + direction * length;
    const auto box = btDbvtVolume::FromMM(ToBullet(glm::min(from, to) - half_ - kGap),
                                          ToBullet(glm::max(from, to) + half_ + kGap));
    Stop nearest{length};
    uint32_t nearestId = 0;
    world.ForEachNear(box, world.rules.StopsCharacter(character_.layer), [&](const physics::Proxy& other) {
      if (other.trigger || other.IsDynamic() || other.carrier == character_.carrier) return;
      other.shape.ForEachPiece(box, [&](const btConvexShape& piece) {
        const Stop stop = Against(piece, other.shape.Placement(), from, direction, length);
        if (stop.normal && std::pair(stop.distance, other.id) < std::pair(nearest.distance, nearestId)) {
          nearest = stop;
          nearestId = other.id;
        }
      });
    });
    return nearest;
  }

 private:
  // A convex piece is entirely behind its tangent plane, so moving up to that plane is always safe.
  Stop Against(const btConvexShape& piece, const btTransform& placement, Vec3 from, Vec3 direction,
               float length) const {
    Stop stop{0};
    for (int approach = 0; approach < kMaxApproaches; ++approach) {
      const btTransform at(btMatrix3x3::getIdentity(), ToBullet(from + direction * stop.distance));
      const std::optional<physics::Gap> gap = physics::GapBetween(capsule_, at, piece, placement);
      if (!gap) break;  // the capsule is deep inside: let it walk out in any direction
      const float closing = -glm::dot(FromBullet(gap->normal), direction);
      if (closing < kGrazing || gap->distance - closing * (length - stop.distance) >= kMinGap)
        return {length};
      stop.normal = FromBullet(gap->normal);
      if (gap->distance <= kGap + kCloseEnough) break;
      stop.distance += (gap->distance - kGap) / closing;
    }
    return stop;
  }

  const physics::Proxy& character_;
  btCapsuleShape capsule_;
  Vec3 half_;
};

// Returns how far the capsule gets when it moves sideways and slides along whatever it hits.
Vec3 Slide(const Sweep& sweep, Vec3 from, Vec3 wanted) {
  Vec3 done{};
  Vec3 rest = wanted;
  for (int surface = 0; surface < kMaxSurfaces; ++surface) {
    const float length = Length(rest);
    if (length < kShortestMove || glm::dot(rest, wanted) <= 0) break;
    const Vec3 direction = rest / length;
    const Sweep::Stop stop = sweep.Along(from + done, direction, length);
    if (!stop.normal) return done + rest;
    done += direction * stop.distance;

    // The capsule stops at a wall hit head on. The little sideways movement left would only make it creep.
    constexpr float kHeadOn = 0.02f;
    const Vec3 away = Normalise(Flat(*stop.normal));
    const Vec3 along = direction - away * glm::dot(direction, away);
    if (Length(along) < kHeadOn) break;
    rest = along * (length - stop.distance);
  }
  return done;
}

}  // namespace

void CharacterCapsule::SetRadius(float radius) {
  radius_ = radius;
  Changed();
}

void CharacterCapsule::SetHeight(float height) {
  height_ = height;
  Changed();
}

void CharacterCapsule::SetCentre(Vec3 centre) {
  centre_ = centre;
  Changed();
}

void CharacterCapsule::Move(Vec3 delta) {
  if (!IsActive() || !(Length(delta) >= kShortestMove) || std::isinf(Length(delta))) return;
  World::Current().Sync();
  const physics::Proxy& proxy = *Proxy();
  if (!proxy.IsIn()) return;
  const Vec3 centre = FromBullet(proxy.shape.Placement().getOrigin());
  const float radius = proxy.shape.Size().halfSize.x, halfHeight = proxy.shape.Size().halfSize.y;

  // Moves sideways with the lower end raised, so that the capsule doesn't catch on tiles, plates or seams.
  const float drawnUpHalf = std::max(halfHeight - stepHeight / 2, radius);
  const Vec3 drawnUpCentre = centre + kUp * (stepHeight + drawnUpHalf - halfHeight);
  Vec3 done = Slide(Sweep(proxy, radius, drawnUpHalf), drawnUpCentre, Flat(delta));

  if (std::abs(delta.y) >= kShortestMove) {
    const Vec3 direction = delta.y > 0 ? kUp : kDown;
    done += direction *
            Sweep(proxy, radius, halfHeight).Along(centre + done, direction, std::abs(delta.y)).distance;
  }
  if (done != kZero) Object()->SetPosition(Object()->Position() + done);
}

void CharacterCapsule::OnWake() {
  World::Current().Regroup(Object());
  // A rigid body on the same object can no longer be dynamic. SetKinematic makes it notice that.
  if (RigidBody* body = Get<RigidBody>()) body->SetKinematic(body->IsKinematic());
}

void CharacterCapsule::OnDestroy() {
  Collider::OnDestroy();
  World::Current().Regroup(Object());
}

std::optional<Collider::Form> CharacterCapsule::Measure() const {
  const Vec3 scale = glm::abs(Object()->WorldScale());
  return Form{CapsuleSize(radius_ * std::max(scale.x, scale.z), height_ * scale.y),
              Object()->ToWorld(centre_), kNoRotation};
}

void CharacterCapsule::Describe(Type<CharacterCapsule>& type) {
  type.Extends<Collider>();
  type.Fields<&CharacterCapsule::radius_, &CharacterCapsule::height_, &CharacterCapsule::centre_,
              &CharacterCapsule::skinWidth, &CharacterCapsule::stepHeight>();
}
DESCRIBED(CharacterCapsule);

}  // namespace engine
