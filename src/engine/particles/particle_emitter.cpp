/*
 * Creates, moves and removes particles, and tells components about hits and about the end of an
 * effect. Play and Stop only switch emission, for the emitters of the object and of everything
 * below it; the work happens in OnLateFrame. There the living particles move and collide before
 * new ones are added. Positions are in the world, or relative to the object if the emitter has its
 * own space, and Origin, Scale and Spawn follow that choice. PlaceOf and SizeOf derive what is
 * drawn from a particle's age, without changing the particle.
 */
#include "engine/particles/particle_emitter.h"

#include "engine/assets/describe.h"
#include "engine/debug/log.h"
#include "engine/graphics/texture.h"
#include "engine/interface/canvas.h"
#include "engine/particles/particle_drawing.h"
#include "engine/physics/physics.h"
#include "engine/routines/ease.h"
#include "engine/scene/active_list.h"
#include "engine/scene/time.h"

namespace engine {
namespace {
constexpr float kPopShare = 0.15f;      // share of a particle's life in which it pops up
constexpr float kShrinkShare = 0.3f;    // share at the end of its life in which it shrinks away
constexpr float kScatterShare = 0.3f;   // share of its life before the attractor begins to pull
constexpr float kArrivalSize = 0.75f;   // share of its size that is left when it reaches the attractor
constexpr float kGroundHeight = 0.05f;  // where landing particles stop: above lawns and marks on the ground
constexpr float kLongestStep = 3;       // units per frame; a longer move is a teleport and leaves no trail
// Keeps the loop in EmitDue finite when the duration is 0.
constexpr float kShortestPass = 0.001f;

// Particles are only decoration, so they don't use the game's random numbers.
PerRun<uint32_t> seeds;

template <class F>
void ForEachEmitter(SceneObject* object, F visit) {
  for (Component* component : object->Components()) {
    if (auto* emitter = dynamic_cast<ParticleEmitter*>(component)) visit(*emitter);
  }
  for (SceneObject* child : object->Children()) ForEachEmitter(child, visit);
}

template <class F>
void Tell(const SceneObject* owner, F tell) {
  // Loops by index, because a listener may add or remove components.
  for (size_t i = 0; i < owner->Components().size(); ++i) {
    Component* component = owner->Components()[i];
    if (component->IsActive()) Guarded(owner, [&] { tell(*component); });
  }
}

}  // namespace

void Burst::Describe(Type<Burst>& type) { type.Fields<&Burst::time, &Burst::count>(); }

void ParticleEmitter::Describe(Type<ParticleEmitter>& type) {
  type.Fields<
      &ParticleEmitter::playsWhenShown, &ParticleEmitter::loop, &ParticleEmitter::duration,
      &ParticleEmitter::bursts, &ParticleEmitter::rate, &ParticleEmitter::rateOverDistance,
      &ParticleEmitter::most, &ParticleEmitter::radius, &ParticleEmitter::cone, &ParticleEmitter::speed,
      &ParticleEmitter::life, &ParticleEmitter::gravity, &ParticleEmitter::drag, &ParticleEmitter::lands,
      &ParticleEmitter::collides, &ParticleEmitter::local, &ParticleEmitter::attractor, &ParticleEmitter::bit,
      &ParticleEmitter::sprite, &ParticleEmitter::icon, &ParticleEmitter::colours, &ParticleEmitter::pure,
      &ParticleEmitter::glow, &ParticleEmitter::size, &ParticleEmitter::spin>();
  type.Calls<&ParticleEmitter::Play, &ParticleEmitter::Stop>();
}

void ParticleEmitter::OnEnable() {
  ActiveList<ParticleEmitter>::Add(this);
  ++*seeds;
  // The multiplication spreads neighbouring seeds far apart, so emitters enabled one after another
  // don't start with similar numbers.
  random_ = *seeds * 2654435761u;
  if (playsWhenShown) Restart();
}

void ParticleEmitter::OnDisable() {
  ActiveList<ParticleEmitter>::Remove(this);
  emitting_ = false;
  particles_.clear();
  // Without this the canvas could go on showing particles that no longer exist.
  if (graphic_) graphic_->Refresh();
}

void ParticleEmitter::Restart() {
  // fresh_ makes EmitDue take the current position as its starting point, so moving the object
  // between two plays leaves no trail.
  emitting_ = fresh_ = true;
  time_ = owed_ = 0;
}

void ParticleEmitter::Play() {
  ForEachEmitter(Object(), [](ParticleEmitter& emitter) {
    // An emitter that is already running isn't set back. One that was stopped restarts, and its
    // old particles live on.
    if (emitter.IsActive() && !emitter.emitting_) emitter.Restart();
  });
}

void ParticleEmitter::Stop() {
  // Living particles finish their lives; OnDisable is what removes them at once.
  ForEachEmitter(Object(), [](ParticleEmitter& emitter) { emitter.emitting_ = false; });
}

void ParticleEmitter::Emit(int count) {
  if (!IsActive()) return;
  FindSpace();
  Spawn(count, Origin(), Origin());
}

// Finds out whether the particles belong to the world or to the interface. Called before the first particles,
// not in OnWake, because an effect is often created first and moved below a canvas afterwards.
void ParticleEmitter::FindSpace() {
  const bool isFlat = sprite || !icon.empty() || Get<Rectangle>();
  if (!graphic_ && isFlat && Canvas::Of(Object())) graphic_ = Object()->GetOrAdd<ParticleGraphic>();
}

Vec3 ParticleEmitter::Origin() const { return HasOwnSpace() ? kZero : Object()->Position(); }

float ParticleEmitter::Scale() const {
  if (HasOwnSpace()) return 1;
  // A particle has a single size, so the largest axis decides: a scale of (1, 2, 1) counts as 2.
  // The absolute value keeps mirrored objects from giving negative sizes.
  const Vec3 scale = glm::abs(Object()->WorldScale());
  return std::max({scale.x, scale.y, scale.z});
}

float ParticleEmitter::RandomIn(Vec2 range) {
  random_ = random_ * 1664525u + 1013904223u;
  // The lowest bits of such a sequence repeat soonest, so they are dropped. The 24 that are left
  // fit a float exactly and give a share from 0 to just below 1.
  return range.x + (range.y - range.x) * (static_cast<float>(random_ >> 8) / (1 << 24));
}

Color ParticleEmitter::RandomColour() {
  if (colours.empty()) return {};
  const size_t last = colours.size() - 1;
  // With three colours, a pure pick lies between 0 and 3 and is cut to an index. A mixed pick lies
  // between 0 and 2: 1.25 is the second colour with a quarter of the third.
  const float pick = RandomIn({0, colours.size() - (pure ? 0 : 1)});
  const size_t first = std::min(static_cast<size_t>(pick), last);
  // With a single colour there is no next one, so the index is held at the last.
  return pure ? colours[first] : Lerp(colours[first], colours[std::min(first + 1, last)], glm::fract(pick));
}

void ParticleEmitter::Spawn(int count, Vec3 from, Vec3 to) {
  // Keeps the total within `most`: with 40 of 100 alive, a burst of 200 adds only 60.
  count = std::min(count, most - LiveCount());
  if (count <= 0) return;
  particles_.reserve(most);
  const Quat rotation = HasOwnSpace() ? kNoRotation : Object()->Rotation();
  const float scale = Scale();
  for (int i = 0; i < count; i++) {
    const float around = RandomIn({0, 2 * kPi}), tilt = RandomIn(cone) * kDegToRad;
    Vec3 outwards{std::cos(around), 0, std::sin(around)};
    // The square root spreads the starts evenly over the disc. Without it they would crowd in the
    // middle, as half the radius encloses only a quarter of the area.
    Vec3 start = outwards * (radius * std::sqrt(RandomIn({0, 1})));
    // z starts at 0.1 because ParticleGraphic divides by it, which also means the vector always
    // has a length to normalise.
    Vec3 axis = Normalise(Vec3{RandomIn({-1, 1}), RandomIn({-1, 1}), RandomIn({0.1f, 1})});
    // In the interface everything has to stay in the xy plane: the disc is stood upright, and the
    // tilt only leans left or right.
    if (IsInInterface()) {
      start = {start.x, start.z, 0};
      outwards = {outwards.x < 0 ? -1 : 1, 0, 0};
    }
    const Vec3 direction = kUp * std::cos(tilt) + outwards * std::sin(tilt);
    const float turning = RandomIn(spin);
    // Particles that don't spin start upright, the others at a random angle and in either
    // direction. Starts are spread between `from` and `to`, so a fast emitter leaves a trail
    // without gaps.
    particles_.push_back({
        .position = Lerp(from, to, RandomIn({0, 1})) + rotation * start * scale,
        .velocity = rotation * direction * (RandomIn(speed) * scale),
        .axis = axis,
        .angle = turning == 0 ? 0 : RandomIn({0, 360}),
        .spin = RandomIn({-1, 1}) < 0 ? -turning : turning,
        .age = 0,
        .life = RandomIn(life),
        .size = RandomIn(size) * scale,
        .colour = RandomColour(),
    });
  }
}

void ParticleEmitter::EmitDue(float seconds) {
  const Vec3 position = Object()->Position();
  if (std::exchange(fresh_, false)) {
    FindSpace();
    lastPosition_ = position;
  }
  const Vec3 step = position - lastPosition_;
  lastPosition_ = position;
  const float distance = Length(step) <= kLongestStep ? Length(step) : 0;
  const Vec3 origin = Origin();

  const float pass = std::max(duration, kShortestPass);
  // A frame can reach past the end of a pass, so it is split there. With a duration of 1, a time
  // of 0.9 and a frame of 0.25, the first round covers 0.1 and the second the first 0.15 of the
  // next pass. Without loop the rest is dropped.
  for (float left = seconds; left > 0 && emitting_;) {
    const bool ends = time_ + left >= pass;
    const float until = ends ? pass : time_ + left;
    for (const Burst& burst : bursts) {
      // The interval excludes its end, so that a burst on the border between two frames fires
      // once. In the last part of a pass, bursts set at or after its end fire too instead of being
      // lost.
      if (burst.time >= time_ && (burst.time < until || ends)) Spawn(burst.count, origin, origin);
    }
    owed_ += rate * (until - time_);
    left = ends ? left - (pass - time_) : 0;
    time_ = ends ? 0 : until;
    emitting_ = loop || !ends;
  }

  owed_ += rateOverDistance * distance;
  const int count = ToInt(owed_);
  // The fraction is carried over: a rate of 10 at 60 frames a second adds a sixth per frame, and
  // so about one particle in every six frames.
  owed_ = glm::fract(owed_);
  Spawn(count, HasOwnSpace() || distance == 0 ? origin : origin - step, origin);
}

void ParticleEmitter::Move(float seconds) {
  const Vec3 fall = kDown * (gravity * Scale() * seconds);
  // The exponential makes the loss depend on the time passed and not on the number of frames: two
  // steps of 0.01 seconds slow a particle as much as one of 0.02.
  const float kept = std::exp(-drag * seconds);
  const bool hasGround = lands && !HasOwnSpace();
  for (Particle& particle : particles_) {
    particle.age += seconds;
    particle.velocity = (particle.velocity + fall) * kept;
    // A particle that has landed lies still and no longer spins, but it keeps ageing. One that is
    // moving upwards may still leave the ground.
    if (hasGround && particle.position.y <= kGroundHeight && particle.velocity.y <= 0) continue;
    particle.position += particle.velocity * seconds;
    if (hasGround && particle.velocity.y < 0)
      particle.position.y = std::max(particle.position.y, kGroundHeight);
    particle.angle += particle.spin * seconds;
  }
  std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
}

// Removes the particles that have hit something in this frame. An object gets OnParticleHit once per frame,
// however many particles have hit it.
void ParticleEmitter::Collide(float seconds) {
  std::vector<Ref<SceneObject>> struck;
  std::erase_if(particles_, [&](const Particle& particle) {
    // Goes back over the way that Move has just taken, so this has to run after it, with the same
    // seconds and an unchanged velocity.
    const Vec3 step = particle.velocity * seconds;
    const auto hit = step == kZero
                         ? std::nullopt
                         : Physics::Raycast({particle.position - step, Normalise(step)}, Length(step));
    // Triggers let particles through.
    if (!hit || hit->collider->IsTrigger()) return false;
    if (std::ranges::count(struck, hit->object, &Ref<SceneObject>::Get) == 0) struck.push_back(hit->object);
    return true;
  });
  const Ref<SceneObject> source = Object();
  for (const Ref<SceneObject>& object : struck) {
    // Both are checked before each round of calls, since a listener may have destroyed either of
    // them.
    if (source && object) Tell(source, [&](Component& one) { one.OnParticleHit(object); });
    if (source && object) Tell(object, [&](Component& one) { one.OnParticleHit(source); });
  }
}

void ParticleEmitter::OnLateFrame() {
  if (!emitting_ && particles_.empty()) return;
  Move(Time::FrameSeconds());
  if (collides && !HasOwnSpace()) Collide(Time::FrameSeconds());
  // Comes after Move and Collide, so new particles are first shown where they start and aren't
  // tested along a way they haven't travelled.
  if (emitting_) EmitDue(Time::FrameSeconds());
  if (attractor) goal_ = HasOwnSpace() ? Object()->ToLocal(attractor->Position()) : attractor->Position();
  if (graphic_) graphic_->Refresh();
  // Sent in the frame in which the last particle goes; from then on the check at the top returns
  // early, so it isn't repeated.
  if (!emitting_ && particles_.empty()) Tell(Object(), [](Component& one) { one.OnParticlesStopped(); });
}

Vec3 ParticleEmitter::PlaceOf(const Particle& particle) const {
  if (!attractor) return particle.position;
  // Only the drawn place is pulled, while the particle's own position keeps following its
  // velocity. The pull is 0 until 30% of its life and complete at the end; at 65% it is a quarter,
  // because half the way is squared.
  return Lerp(particle.position, goal_,
              Eased(Ease::InQuad, InverseLerp(kScatterShare, 1, particle.age / particle.life)));
}

float ParticleEmitter::SizeOf(const Particle& particle) const {
  const float t = InverseLerp(0, particle.life, particle.age);
  const float gone = Eased(Ease::InQuad, InverseLerp(1 - kShrinkShare, 1, t));
  // The size pops up in the first 15% of life and shrinks in the last 30%. At 85%, `gone` is 0.25,
  // which leaves 75% of the size, or about 94% with an attractor.
  return particle.size * Eased(Ease::OutBack, t / kPopShare) * Lerp(1, attractor ? kArrivalSize : 0, gone);
}

}  // namespace engine

DESCRIBED(engine::Burst);
DESCRIBED(engine::ParticleEmitter);
