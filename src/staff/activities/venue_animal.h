#pragma once

#include <optional>
#include <vector>

#include "staff/activities/side_activities.h"

namespace engine {
class Animator;
class AudioClip;
class AudioSource;
class WalkingAgent;
}  // namespace engine

class IAnimalAni {
 public:
  virtual void IdleAni() = 0;
  virtual void MoveAni() = 0;
  virtual void EatAni() = 0;

 protected:
  ~IAnimalAni() = default;
};

// A farm animal. It wanders over its floor, pauses, and runs to the feed that is spread there.
class VenueAnimal : public Component, public IAnimalAni {
 public:
  std::string templatePath;

  // `floor` must have a BoxCollider and must not be rotated. The animal starts at its centre.
  VenueAnimal* SetFloorTs(SceneObject* floor);
  VenueAnimal* SetTemplatePathStr(std::string path);
  void SetRicePos(Vec3 position);  // ignored outside the animal's floor

  virtual void SetToEatSpd() = 0;
  virtual void SetToDefaultSpd() = 0;
  virtual float EatAreaRadius() const = 0;
  virtual float GetIdleDuration() const = 0;
  virtual float GetMoveDuration() const = 0;

  void OnStart() override;

 protected:
  using Clips = std::vector<std::shared_ptr<engine::AudioClip>>;

  explicit VenueAnimal(MetaHandler::SceneAnimal::Kind kind) : kind_(kind) {}
  void FadeTo(std::string_view state);
  void SetPace(float speed, float usualSpeed);

  Clips walkAudioClips, eatAudioClips;

 private:
  Routine Wander();
  Routine GoToFeed();
  void PlaySound(const Clips& clips);

  MetaHandler::SceneAnimal::Kind kind_;
  Ref<engine::Animator> animator;
  Ref<engine::WalkingAgent> agent_;
  Ref<engine::AudioSource> audioSource;
  int soundNum = 0;
  Vec2 _WH{};  // size of the animal's floor along x and z
  Vec3 _VenuePos{};
  RoutineHandle wandering_;
  std::optional<Vec3> newestFeed_;  // feed that the animal has not set off for yet
};

class Chicken : public VenueAnimal {
 public:
  Chicken() : VenueAnimal(MetaHandler::SceneAnimal::kChicken) {}

  void IdleAni() override { FadeTo("chicken_idle"); }
  void MoveAni() override { FadeTo(" chicken_walk"); }  // the state's name begins with a space
  void EatAni() override { FadeTo("chicken_eat"); }
  void SetToEatSpd() override;
  void SetToDefaultSpd() override;
  float EatAreaRadius() const override;
  float GetIdleDuration() const override;
  float GetMoveDuration() const override;

  void OnWake() override;
};

class Pig : public VenueAnimal {
 public:
  Pig() : VenueAnimal(MetaHandler::SceneAnimal::kPig) {}

  void IdleAni() override { FadeTo("pig_idle"); }
  void MoveAni() override { FadeTo("pig_walk"); }
  void EatAni() override { FadeTo("pig_eat"); }
  void SetToEatSpd() override;
  void SetToDefaultSpd() override;
  float EatAreaRadius() const override;
  float GetIdleDuration() const override;
  float GetMoveDuration() const override;

  void OnWake() override;
};
