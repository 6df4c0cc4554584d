#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/scene/scene_object.h"

namespace engine {

class ParticleGraphic;
class Sprite;

// The look of a particle in the world: a small solid, 1 unit across at size 1. Chip must stay last, because
// the number of shapes is calculated from it.
enum class ParticleShape { Blade, Star, Confetti, Puff, Drop, Chip };
DESCRIBED_ENUM(ParticleShape, Blade, Star, Confetti, Puff, Drop, Chip)

struct Burst {
  static void Describe(Type<Burst>& type);

  float time = 0;
  int count = 0;
};

// Throws particles along its object's up axis, in the world or, below a canvas, in the interface. By default
// it plays whenever its object is shown; it ends when the object is hidden. The object's scale applies to the
// whole effect. Each Vec2 is a range from which every particle gets a random value.
class ParticleEmitter : public Component {
 public:
  struct Particle {
    Vec3 position, velocity;  // in the emitter's space if HasOwnSpace(), otherwise in the world
    Vec3 axis;                // the axis it tumbles around
    float angle, spin;
    float age, life;
    float size;
    Color colour;
  };

  static void Describe(Type<ParticleEmitter>& type);

  // Play and Stop also apply to the emitters on child objects, so that a whole effect is played through its
  // root.
  void Play();  // does nothing while it is emitting
  void Stop();  // existing particles live on
  bool IsEmitting() const { return emitting_; }
  void Emit(int count);
  int LiveCount() const { return static_cast<int>(particles_.size()); }

  // For drawing.
  std::span<const Particle> Particles() const { return particles_; }
  Vec3 PlaceOf(const Particle& particle) const;  // including the pull of the attractor
  float SizeOf(const Particle& particle) const;  // including how it pops up and shrinks away
  bool IsInInterface() const { return graphic_ != nullptr; }
  bool HasOwnSpace() const { return local || IsInInterface(); }

  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;

  // Timing. Bursts only happen in OnLateFrame, so code can still change them after Play.
  bool playsWhenShown = true;
  bool loop = false;
  float duration = 0.1f;  // seconds until it stops or, with `loop`, starts again
  std::vector<Burst> bursts;
  float rate = 0;              // particles per second
  float rateOverDistance = 0;  // particles per unit that the object moves
  int most = 256;

  // Position and movement.
  float radius = 0;  // particles start on a disc of this radius
  Vec2 cone{0, 45};  // smallest and largest angle from straight up, in degrees
  Vec2 speed{1, 2};
  Vec2 life{0.5f, 0.8f};
  float gravity = 0;           // downwards, in units per second squared
  float drag = 0;              // per second
  bool lands = false;          // particles stop at the height of the ground
  bool collides = false;       // particles end at solid colliders; both objects get OnParticleHit
  bool local = false;          // particles move with the object
  Ref<SceneObject> attractor;  // each particle arrives there at the end of its life

  // The look.
  ParticleShape bit = ParticleShape::Puff;  // the shape of each particle in the world
  // The picture of each particle in the interface. If `sprite` and `icon` are empty, it is confetti.
  std::shared_ptr<Sprite> sprite;
  std::string icon;            // a name for KitSprite, used if `sprite` is null
  std::vector<Color> colours;  // each particle mixes two neighbours in this list or, if `pure`, takes one
  bool pure = false;
  float glow = 0;  // 0.1 is bright; much more turns white
  Vec2 size{0.1f, 0.15f};
  Vec2 spin{0, 0};  // degrees per second, in either direction

 private:
  void Restart();
  void FindSpace();
  Vec3 Origin() const;
  float Scale() const;
  void EmitDue(float seconds);
  void Spawn(int count, Vec3 from, Vec3 to);
  void Move(float seconds);
  void Collide(float seconds);
  float RandomIn(Vec2 range);
  Color RandomColour();

  std::vector<Particle> particles_;
  Ref<ParticleGraphic> graphic_;  // draws the particles if the emitter is in the interface; otherwise null
  Vec3 lastPosition_{};
  Vec3 goal_{};  // the attractor's position, in the particles' space
  float time_ = 0;
  float owed_ = 0;  // fraction of the next particle that is due
  uint32_t random_ = 0;
  bool emitting_ = false;
  bool fresh_ = false;
};

}  // namespace engine
