#include "staff/activities/venue_animal.h"

#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/navigation/walking_agent.h"
#include "engine/physics/collider.h"
#include "framework/tessel/launch_coms.h"
#include "staff/activities/scene_animal_behaviour.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_role_logic.h"
#include "state/looping_sound.h"
#include "state/tables/new_config.h"

namespace {

constexpr float kFadeSeconds = 0.2f;
constexpr float kTimeSpread = 1;  // seconds by which the length of a walk or a pause varies
constexpr float kEatSeconds = 1;
constexpr float kHearingDistance = 10;
constexpr int kMaxTries = 3;
constexpr int kFedPriority = 10;  // a fed animal pushes hungry ones out of its way

const OpenParams_MetaVenueAnimal& Tuning() { return *LaunchComs::GetCom<SceneAnimalBehaviour>()->op; }

float RandomAround(float middle, float reach) { return Random::Range(middle - reach, middle + reach); }

}  // namespace

VenueAnimal* VenueAnimal::SetFloorTs(SceneObject* floor) {
  const auto* box = floor->Need<engine::BoxCollider>();
  const Vec3 size = box->Size() * floor->LocalScale();
  _WH = {size.x, size.z};
  _VenuePos = floor->Position() + Flat(box->Centre() * floor->LocalScale());
  Object()->SetPosition(_VenuePos);
  return this;
}

VenueAnimal* VenueAnimal::SetTemplatePathStr(std::string path) {
  templatePath = std::move(path);
  return this;
}

void VenueAnimal::OnStart() {
  SceneObject* player = StaffManager::Instance()->roleLogic->Object();
  ListenFrom(player);
  audioSource = Add<engine::AudioSource>();
  audioSource->spatialBlend = 1;
  audioSource->minDistance = NewConfig::data_audioDisConfig().dis_Dino_Min;
  audioSource->maxDistance = kHearingDistance;

  agent_ = Need<engine::WalkingAgent>();
  agent_->pen = Bounds::Around(_VenuePos, {_WH.x, 0, _WH.y});
  agent_->givesWayTo = player;
  agent_->SetEnabled(true);
  animator = NeedInChildren<engine::Animator>();
  wandering_ = StartRoutine(Wander());
}

// A walk ends after a set time, not on arrival. An animal that arrives early stands still until then.
Routine VenueAnimal::Wander() {
  while (true) {
    SetToDefaultSpd();
    MoveAni();
    PlaySound(walkAudioClips);
    agent_->SetDestination(
        {RandomAround(_VenuePos.x, _WH.x / 2), _VenuePos.y, RandomAround(_VenuePos.z, _WH.y / 2)});
    co_await Seconds(RandomAround(GetMoveDuration(), kTimeSpread));

    IdleAni();
    agent_->Stop();
    co_await Seconds(RandomAround(GetIdleDuration(), kTimeSpread));
  }
}

void VenueAnimal::SetRicePos(Vec3 position) {
  const Vec3 offset = glm::abs(position - _VenuePos);
  if (offset.x >= _WH.x / 2 || offset.z >= _WH.y / 2) return;
  newestFeed_ = position;
  if (!wandering_.IsRunning()) return;
  wandering_.Stop();
  StartRoutine(GoToFeed());
}

// An animal finishes its meal before it sets off for new feed, and then only for the newest.
Routine VenueAnimal::GoToFeed() {
  while (const std::optional<Vec3> feed = std::exchange(newestFeed_, std::nullopt)) {
    SetToEatSpd();
    MoveAni();
    PlaySound(walkAudioClips);
    // Tries several times, because a crowd thins out after a while. If the feed stays out of reach, the
    // animal eats from where it is.
    const auto isThere = [&] { return Length(Flat(*feed - Object()->Position())) <= EatAreaRadius(); };
    for (int tries = 0; tries < kMaxTries && !isThere(); ++tries) {
      agent_->SetDestination(*feed);
      co_await Until([&] { return isThere() || !agent_->IsWalking(); });
    }

    agent_->Stop();
    int& arrived = *MetaHandler::SceneAnimal::OpenData::no;
    agent_->avoidancePriority = arrived;
    ++arrived;
    SetToDefaultSpd();
    EatAni();
    PlaySound(eatAudioClips);
    co_await Seconds(kEatSeconds);
    agent_->avoidancePriority = kFedPriority;
  }
  wandering_ = StartRoutine(Wander());
}

// Two animals of a kind never make a sound at once. Each animal's first sound is skipped, or all kinds would
// be heard together when they appear.
void VenueAnimal::PlaySound(const Clips& clips) {
  float& stillHeard = (*MetaHandler::SceneAnimal::OpenData::audioLength)[kind_];
  ++soundNum;
  if (soundNum < 2 || stillHeard > 0 || clips.empty() || std::ranges::count(clips, nullptr) > 0) return;
  const auto& clip = clips[Random::Range(0, static_cast<int>(clips.size()))];
  audioSource->PlayOneShot(clip);
  stillHeard = clip->Length();
}

void VenueAnimal::FadeTo(std::string_view state) { animator->CrossFade(state, kFadeSeconds); }

void VenueAnimal::SetPace(float speed, float usualSpeed) {
  agent_->speed = speed;
  animator->SetSpeed(ShareOf(speed, usualSpeed));
}

void Chicken::OnWake() {
  walkAudioClips = NewConfig::data_GamePlayAudios().鸡_移动_叫声_list;
  eatAudioClips = NewConfig::data_GamePlayAudios().鸡_吃食_叫声_list;
}

void Chicken::SetToEatSpd() { SetPace(Tuning().chicken_goToEatMoveSpd, Tuning().chicken_defaultMoveSpd); }
void Chicken::SetToDefaultSpd() { SetPace(Tuning().chicken_defaultMoveSpd, Tuning().chicken_defaultMoveSpd); }
float Chicken::EatAreaRadius() const { return Tuning().chicken_EatAreaRadius; }
float Chicken::GetIdleDuration() const { return Tuning().chicken_idleDuration; }
float Chicken::GetMoveDuration() const { return Tuning().chicken_moveDuration; }

void Pig::OnWake() {
  walkAudioClips = NewConfig::data_GamePlayAudios().猪_移动_叫声_list;
  eatAudioClips = NewConfig::data_GamePlayAudios().猪_吃食_叫声_list;
}

void Pig::SetToEatSpd() {
  const float speed = Tuning().pig_goToEatMoveSpd, usual = Tuning().pig_defaultMoveSpd;
  SetPace(speed, usual);
  Log("op.pig_goToEatMoveSpd:", speed, " animator.speed:", ShareOf(speed, usual));
}

void Pig::SetToDefaultSpd() { SetPace(Tuning().pig_defaultMoveSpd, Tuning().pig_defaultMoveSpd); }
float Pig::EatAreaRadius() const { return Tuning().pig_EatAreaRadius; }
float Pig::GetIdleDuration() const { return Tuning().pig_idleDuration; }
float Pig::GetMoveDuration() const { return Tuning().pig_moveDuration; }
