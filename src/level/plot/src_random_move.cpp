/*
 * Moves a critter around its room with one endless routine that alternates a walk and a rest. Init
 * reads the speeds and times from the configuration, finds the children and starts the routine. In
 * each frame SetPlayer looks for a worker in range; if there is one, Flee replaces the walk's
 * random target and controls the sprint, while a critter in a corner just stops. burstSeconds_ and
 * isOutOfBreath_ carry the sprint from frame to frame until CalmDown resets them.
 */
#include "level/plot/src_random_move.h"

#include "engine/animation/clip_player.h"
#include "engine/particles/effect_player.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/video/test_video_manager.h"
#include "state/role_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr float kFleeDistance = 2;
constexpr float kFleeMargin = 0.5f, kCornerMargin = 0.7f;  // distances from the walls
// Compared with a squared distance, so arrival counts from about 0.32 units.
constexpr float kArrivedSquared = 0.1f;
constexpr float kShortestVideoWalk = 3, kLongestVideoWalk = 5;

float RandomBetween(std::string_view min, std::string_view max) {
  return Random::Range(NewConfig::CommonValue(min), NewConfig::CommonValue(max));
}

}  // namespace

void Src_RandomMove::Init(Vec3 centre, float halfWidth, float halfHeight, float) {
  roomCenter = centre;
  halfRoomWidth = halfWidth;
  halfRoomHeight = halfHeight;
  baseSpeed = NewConfig::CommonValue("cockroach_speed");
  // The sprint is capped relative to the workers' base speed. With a base of 2, a factor of 3, a
  // worker speed of 4 and a limit of 0.8, the result is min(6, 3.2) = 3.2.
  speedUpSpeed = std::min(baseSpeed * NewConfig::CommonValue("animal_fast"),
                          RoleData::baseMoveSpeed() * NewConfig::CommonValue("animal_fast_limited"));
  PickTimes();
  ExclamationTime = NewConfig::CommonValue("animal_exclamation_time");
  SpeedUpTime = NewConfig::CommonValue("animal_fast_time");
  speedUpCD = NewConfig::CommonValue("animal_fast_cd");
  radius = NewConfig::CommonValue("employee_view_range");

  m_Animation = NeedInChildren<engine::ClipPlayer>(true);
  feedbackPlayer = NeedInChildren<engine::EffectPlayer>(true);
  moveSpeedObj = Object()->NeedChild("小动物加速_拖尾");
  // Comes last, because the routine uses the children and times set above.
  MoveRoutineStart();
}

// Sets neither the children nor the room's centre, which the wandering routine relies on.
void Src_RandomMove::Init(float halfWidth, float halfHeight) {
  halfRoomWidth = halfWidth;
  halfRoomHeight = halfHeight;
  ChangeTime = Random::Range(kShortestVideoWalk, kLongestVideoWalk);
  speed = TestVideoManager::Instance()->speed;
}

void Src_RandomMove::MoveRoutineStart() {
  // Two routines at once would both move the critter.
  moveRoutine.Stop();
  moveRoutine = StartRoutine(IE_RandomMove());
}

void Src_RandomMove::PickTimes() {
  ChangeTime = RandomBetween("cockroach_move_time_min", "cockroach_move_time_max");
  StopTime = RandomBetween("cockroach_stay_time_min", "cockroach_stay_time_max");
}

void Src_RandomMove::SetPlayer() {
  const auto& workers = PlayManager::instance->player->listPlayerAndEmployee;
  // Takes the first worker in list order within the radius, not the nearest one. Workers that no
  // longer exist are skipped.
  const auto near = std::ranges::find_if(workers, [this](const Ref<Src_PlayerControl>& worker) {
    return worker && Distance(worker->Object()->Position(), Object()->Position()) < radius;
  });
  player = near == workers.end() ? nullptr : near->Get();
}

Routine Src_RandomMove::IE_RandomMove() {
  for (;; co_await NextFrame()) {
    CalmDown();
    SetPlayer();
    // Cornered, it stands still and faces the centre. The continue still waits a frame in the loop
    // header, so this repeats until no worker is in range.
    if (player && IsInCorner()) {
      m_Animation->SetEnabled(false);
      targetPos = roomCenter;
      Face(targetPos);
      continue;
    }

    targetPos = roomCenter + Vec3(Random::Range(-halfRoomWidth, halfRoomWidth), 0,
                                  Random::Range(-halfRoomHeight, halfRoomHeight));
    m_Animation->SetEnabled(true);
    for (float walked = 0; walked < ChangeTime; walked += Time::FrameSeconds()) {
      SetPlayer();
      // If the worker drops out of range, the last escape target and speed stay in force until
      // this walk ends.
      if (player) Flee();
      Face(targetPos);
      Object()->SetPosition(
          engine::MoveTowards(Object()->Position(), targetPos, speed * Time::FrameSeconds()));
      if (engine::SquaredLength(targetPos - Object()->Position()) <= kArrivedSquared) break;
      co_await NextFrame();
    }

    m_Animation->SetEnabled(false);
    CalmDown();
    // A worker coming into range cuts the rest short.
    for (float rested = 0; rested < StopTime && !player; rested += Time::FrameSeconds()) {
      co_await NextFrame();
      SetPlayer();
    }
    PickTimes();
  }
}

bool Src_RandomMove::IsInCorner() const {
  const Vec3 out = glm::abs(Object()->Position() - roomCenter);
  // Both axes must be close to a wall; one wall alone leaves room to run along it. With halves of
  // 5 and 4, the corner starts at 4.3 and 3.3. The margin is larger than the one in Flee, so an
  // escape into a corner is recognised.
  return out.x >= halfRoomWidth - kCornerMargin && out.z >= halfRoomHeight - kCornerMargin;
}

void Src_RandomMove::Flee() {
  const Vec3 here = Object()->Position();
  // Relative to the centre, so that one symmetric clamp keeps it inside. With a half width of 5, a
  // critter at x 4 and a worker at x 3, it wants 6 and gets 4.5.
  const Vec3 wanted = here + Normalise(here - player->Object()->Position()) * kFleeDistance - roomCenter;
  const Vec3 reach{halfRoomWidth - kFleeMargin, 0, halfRoomHeight - kFleeMargin};
  targetPos = roomCenter + glm::clamp(wanted, -reach, reach);

  // During the pause the counter runs down to zero and the critter flees at base speed.
  if (isOutOfBreath_) {
    burstSeconds_ = std::max(burstSeconds_ - Time::FrameSeconds(), 0.f);
    isOutOfBreath_ = burstSeconds_ > 0;
    return;
  }
  // Here the same counter runs up. With a sprint of 2 seconds, a fright of 0.5 and a pause of 3,
  // the effect shows for the first 0.5, the sprint ends just after 2, and the counter is then set
  // to 3 to count down.
  burstSeconds_ += Time::FrameSeconds();
  isOutOfBreath_ = burstSeconds_ > SpeedUpTime;
  SetSprinting(!isOutOfBreath_);
  SetExclaiming(!isOutOfBreath_ && burstSeconds_ <= ExclamationTime);
  if (isOutOfBreath_) burstSeconds_ = speedUpCD;
}

void Src_RandomMove::Face(Vec3 place) {
  // Height is dropped so that the critter doesn't tilt. A zero direction has no rotation, so it
  // keeps the current one.
  if (const Vec3 direction = Flat(place - Object()->Position()); direction != kZero)
    Object()->SetRotation(LookRotation(direction));
}

void Src_RandomMove::SetSprinting(bool sprints) {
  speed = sprints ? speedUpSpeed : baseSpeed;
  moveSpeedObj->SetActive(sprints);
}

void Src_RandomMove::SetExclaiming(bool exclaims) {
  feedbackPlayer->Object()->SetActive(exclaims);
  if (exclaims) {
    feedbackPlayer->Play();
  } else {
    feedbackPlayer->Stop();
  }
}

// Also cancels a pause, so the next fright starts with a full sprint.
void Src_RandomMove::CalmDown() {
  burstSeconds_ = 0;
  isOutOfBreath_ = false;
  SetSprinting(false);
  SetExclaiming(false);
}
