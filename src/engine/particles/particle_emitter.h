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

// What a particle looks like in the world: a small solid, 1 across at size 1.
enum class ParticleShape { Blade, Star, Confetti, Puff, Drop, Chip };
DESCRIBED_ENUM(ParticleShape, Blade, Star, Confetti, Puff, Drop, Chip)

struct Burst {
  static void Describe(Type<Burst>& type);

  float time = 0;
  int count = 0;
};

// Throws small bits along its object's up, in the world or, below a canvas, in the interface. It plays when
// its object is shown, ends when that is hidden, and starts afresh when shown again. The object's scale
// scales all of it. Two numbers are a range from which each particle draws.
class ParticleEmitter : public Component {
 public:
  struct Particle {
    Vec3 position, velocity;  // in the world; in the emitter's space when `local` or in the interface
    Vec3 axis;                // of its tumbling
    float angle, spin;
    float age, life;
    float size;
    Color colour;
  };

  static void Describe(Type<ParticleEmitter>& type);

  // Both reach the emitters below it too, so that a whole effect is played through its root.
  void Play();  // changes nothing while it is emitting
  void Stop();  // what is in the air lives on
  bool IsEmitting() const { return emitting_; }
  void Emit(int count);
  int LiveCount() const { return static_cast<int>(particles_.size()); }

  // For those who draw them.
  std::span<const Particle> Particles() const { return particles_; }
  Vec3 PlaceOf(const Particle& particle) const;  // with the pull of the attractor
  float SizeOf(const Particle& particle) const;  // it pops up and shrinks away
  bool IsInInterface() const { return graphic_ != nullptr; }
  bool HasOwnSpace() const { return local || IsInInterface(); }

  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;

  // When. The bursts of a pass that has only just been started can still be changed in the same frame.
  bool playsWhenShown = true;
  bool loop = false;
  float duration = 0.1f;  // of a pass
  std::vector<Burst> bursts;
  float rate = 0;              // a second
  float rateOverDistance = 0;  // a unit of its way
  int most = 256;

  // Where and how.
  float radius = 0;  // of the disc that they start from
  Vec2 cone{0, 45};  // degrees away from up; in the interface to either side
  Vec2 speed{1, 2};
  Vec2 life{0.5f, 0.8f};
  float gravity = 0;           // downwards, units a second squared
  float drag = 0;              // a second
  bool lands = false;          // on the level of the world's ground
  bool collides = false;       // they end on solid colliders; both objects hear OnParticleHit of the other
  bool local = false;          // they move with the object
  Ref<SceneObject> attractor;  // each particle arrives there at the end of its life

  // The look.
  ParticleShape bit = ParticleShape::Puff;
  std::shared_ptr<Sprite> sprite;  // in the interface; without one the `icon` of the kit, or plain confetti
  std::string icon;
  std::vector<Color> colours;  // each particle takes a blend of two neighbours, or with `pure` one of them
  bool pure = false;
  float glow = 0;  // 0.1 is bright; much more turns white
  Vec2 size{0.1f, 0.15f};
  Vec2 spin{0, 0};  // degrees a second, either way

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
  Ref<ParticleGraphic> graphic_;  // in the interface
  Vec3 lastPosition_{};
  Vec3 goal_{};  // the attractor, in the particles' space
  float time_ = 0;
  float owed_ = 0;  // the part of a particle that the rates have earned
  uint32_t random_ = 0;
  bool emitting_ = false;
  bool fresh_ = false;
};

}  // namespace engine
