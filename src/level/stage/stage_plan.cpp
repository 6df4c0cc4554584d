/*
 * Holds the one stage plan and turns its numbers into places and camera shots. Current reads the
 * plan at the first request, through the field lists in the Describe methods, so a new member has
 * to be listed there as well. At places everything relative to the owner's spawn point, and Aim
 * works out how far back the camera must stand for the player to fill the wanted share of the
 * screen.
 */
#include "level/stage/stage_plan.h"

#include "engine/assets/content.h"
#include "engine/assets/describe.h"
#include "engine/assets/value_type.h"
#include "engine/cameras/virtual_camera.h"
#include "engine/host/screen.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"

namespace {

constexpr char kFile[] = "look/stage.json";
constexpr float kPitch = 12, kHeight = 0.22f, kEyes = 0.4f;  // for values missing in stage.json
constexpr float kHerosHeight = 1.72f, kHerosEyes = 1.12f;    // above the ground; the height includes the cap

// Width / height of the three screens for which StageCamera has values.
constexpr float kAspects[] = {1080 / 2400.f, 1080 / 1920.f, 1536 / 2048.f};
constexpr float kNarrowestAspect = kAspects[1];  // narrower screens show more above and below

PerRun<std::optional<StagePlan>> current;

// A list with fewer than three values gives its first one for all screens. Otherwise the value
// lies between its two neighbours: {10, 14, 20} at an aspect of 0.50625, halfway from 0.45 to
// 0.5625, gives 12. Beyond the outer screens the end values hold.
float For(float aspect, const std::vector<float>& values, float otherwise) {
  if (values.size() < std::size(kAspects)) return values.empty() ? otherwise : values.front();
  const size_t upper = aspect > kAspects[1] ? 2 : 1;
  const float share = (aspect - kAspects[upper - 1]) / (kAspects[upper] - kAspects[upper - 1]);
  return Lerp(values[upper - 1], values[upper], Clamp01(share));
}

}  // namespace

engine::Shot StageCamera::Aim(Vec3 feet, bool isAlone) const {
  const Vec2 screen = engine::Screen::Size();
  const float aspect = screen.x / std::max(screen.y, 1.f);
  const float degrees = For(aspect, pitch, kPitch);
  const float share = For(aspect, height, kHeight) * (isAlone ? alone : 1);
  // Half the height of the view at a distance of 1.
  const float halfHeight = std::tan(glm::radians(lens / 2)) * std::max(1.f, kNarrowestAspect / aspect);
  // The pitch shortens the player's visible height by its cosine. With a lens of 30, a pitch of 12
  // and a share of 0.22, the camera is about 14.3 away on a phone of 1080 by 1920.
  const float depth = kHerosHeight * std::cos(glm::radians(degrees)) / (2 * share * halfHeight);
  const Quat facing = Euler(degrees, 0, 0);
  const Vec3 seenAt(0, (1 - 2 * For(aspect, eyes, kEyes)) * halfHeight * depth, depth);
  return {.position = feet + kUp * kHerosEyes - facing * seenAt, .rotation = facing, .fieldOfView = lens};
}

const StagePlan& StagePlan::Current() {
  if (!*current) {
    // The plan exists before the file is read, so without the file the defaults stay, and no later
    // call tries again.
    current->emplace();
    if (const auto json = engine::ReadContentJson(kFile)) engine::Read(**current, *json, {.file = kFile});
  }
  return **current;
}

Vec3 StagePlan::At(Vec2 place) {
  const Vec2 fromOwner = Current().fromOwner + place;
  return PlayManager::instance->gardenLogic->houseMasterBornPos + Vec3(fromOwner.x, 0, fromOwner.y);
}

void StageCamera::Describe(Type<StageCamera>& type) {
  type.Fields<&StageCamera::lens, &StageCamera::pitch, &StageCamera::height, &StageCamera::eyes,
              &StageCamera::alone>();
}
DESCRIBED(StageCamera);

void StagePlan::Greeting::Describe(Type<Greeting>& type) {
  type.Extends<StageCamera>();
  type.Fields<&Greeting::lowerWithoutCard, &Greeting::comesFrom, &Greeting::owner, &Greeting::hero,
              &Greeting::companion, &Greeting::dogs>();
}
DESCRIBED(StagePlan::Greeting);

void StagePlan::Result::Describe(Type<Result>& type) {
  type.Extends<StageCamera>();
  type.Fields<&Result::owner, &Result::companions, &Result::dogs>();
}
DESCRIBED(StagePlan::Result);

void StagePlan::Describe(Type<StagePlan>& type) {
  type.Fields<&StagePlan::fromOwner, &StagePlan::greeting, &StagePlan::result>();
}
DESCRIBED(StagePlan);
