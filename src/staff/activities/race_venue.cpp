/*
 * Films a small race track, set apart from the house, into a texture that a pop-up's image shows.
 * PrepareNext builds one piece per call; ShowVenue builds whatever is left, lets the rules advance
 * the runners, and then has the figures walk the steps not yet shown while the cameras follow the
 * player's figure. Lanes tie the figures to the rules: RunnerOn says who belongs on a lane, and
 * miniGameData.manDatas holds how far that runner is. Figures and cameras exist only after
 * BuildVenue, so both entry points run it first if there is no venue.
 */
#include "staff/activities/race_venue.h"

#include "characters/staff_role_generator.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/cameras/camera_blender.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/mesh/mesh.h"
#include "framework/vela/behaviour_extensions.h"
#include "staff/activities/race_event_behaviour.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_role_logic.h"
#include "state/instance_manager.h"

namespace {

constexpr char kVenue[] = "Assets/GameStaff/Prefab/RaceEvent/RaceVenue.prefab";
constexpr float kVenueShift = 80;
constexpr glm::ivec2 kPicturePixels{880, 692};  // size of the picture in the pop-ups
constexpr float kLaneWidth = 1.5f;
constexpr float kArrowLift = 0.5f;
constexpr float kWalkDelay = 1.8f;  // seconds; gives the camera time to arrive
constexpr float kStepSeconds = 0.8f;
constexpr char kStand[] = "idle_base", kRun[] = "IdleRun", kCheer[] = "success";

// Each step takes kStepSeconds, so the pace doesn't depend on the distance: 3 steps of 2 units
// cover 6 units in 2.4 seconds, after the delay. `steps` must be above 0, because the frame time
// is divided by it; Animate handles 0 itself.
Routine WalkForward(Man man, int steps, std::string_view restState) {
  co_await Seconds(kWalkDelay);
  const Vec3 from = man.object->Position(), to = from + kForward * (man.moveDist * steps);
  for (float share = 0; share < 1;) {
    co_await NextFrame();
    share += Time::FrameSeconds() / (kStepSeconds * steps);
    man.object->SetPosition(Lerp(from, to, share));
  }
  if (restState != kRun) man.animator->Play(restState);
}

}  // namespace

// The venue

MiniGame::MiniGame(RaceEventBehaviour* race) : manDataHandler(race->storageData, *race->op), race_(race) {}

void MiniGame::BuildVenue() {
  venue_ = InstanceManager::CreateObj(kVenue);
  auto* camera = venue_->NeedChild("RaceCamera_Real")->Need<engine::Camera>();
  if (!camera->targetTexture)
    camera->targetTexture = std::make_shared<engine::Texture>(kPicturePixels, nullptr);
  renderTexture = camera->targetTexture;
  // The venue must be moved before the ManHandler is made, because its constructor reads the start
  // and end positions from the venue.
  venue_->SetPosition(venue_->Position() + kRight * kVenueShift);
  manHandler.emplace(race_, venue_);
  cameraHandler.emplace(race_, venue_);
  venue_->SetActive(false);
}

bool MiniGame::PrepareNext() {
  if (venue_) return manHandler->BuildNext();
  BuildVenue();
  return true;
}

void MiniGame::ShowVenue(engine::Image* rawImage) {
  if (!venue_) BuildVenue();
  venue_->SetActive(true);
  rawImage->SetSprite(engine::Sprite::Create(renderTexture, {}));
  race_->CheckMiniGameForward();
  manDataHandler.CheckForward();  // the rivals move on even after the race is decided
  // Comes after the rules, because it walks the difference they made, and before the cameras,
  // because it makes sure that the player's figure exists.
  manHandler->ShowMan();
  cameraHandler->DoAni(manHandler->playerObj());
}

void MiniGame::HideVenue() {
  if (venue_) venue_->SetActive(false);
}

// The figures

ManHandler::ManHandler(RaceEventBehaviour* race, const SceneObject* venue)
    : race_(race),
      roleNode_(venue->NeedChild("RoleNode")),
      arrow_(venue->NeedChild("ManShowForArt/IK骨架4.0/arrow 1")),
      startPos_(venue->NeedChild("PosNode/StartPos")->Position()),
      endPos_(venue->NeedChild("PosNode/EndPos")->Position()) {}

// Creates the runner outside the venue, because its components wouldn't wake while the venue is hidden.
void ManHandler::Build(int lane) {
  const OpenParams_MetaRaceEvent& op = *race_->op;
  Man& man = mans_[lane];
  const int runner = race_->miniGame->manDataHandler.RunnerOn(lane);
  // The player's lane starts on the start position itself. Lane 0 is 1.5 * (0 - 2) = -3 units
  // along kRight from it, and lane 4 is +3.
  const Vec3 origin = startPos_ + kRight * (kLaneWidth * (lane - kPlayerLane));
  const Ref<SceneObject> object = Copy(op.npcs.at(runner), nullptr, origin);
  man = {.runner = runner,
         .object = object,
         .origin = origin,
         .moveDist = ShareOf(endPos_.z - startPos_.z, op.miniGameNeedPassLevelNum),
         .generator = object->Need<StaffNpcGenerator>(),
         .animator = object->NeedInChildren<engine::Animator>()};
  if (lane == kPlayerLane) {
    const Ref<SceneObject> arrow = Copy(arrow_, man.animator->Object());
    arrow->SetLocalPosition(arrow_->LocalPosition() + kUp * kArrowLift);
    arrow->SetActive(true);
  }
  object->SetParent(roleNode_, /*keepWorld=*/true);
  object->SetIndex(lane);
  ListMeshes(man);
}

void ManHandler::ListMeshes(Man& man) {
  man.toBake.clear();
  const auto add = [&](const SceneObject* body) {
    for (const engine::Renderer* piece : body->GetAllInChildren<engine::Renderer>(true)) {
      if (piece->GetMesh() && !piece->GetMesh()->IsBaked()) man.toBake.push_back(piece->GetMesh());
    }
  };
  const StaffNpcGenerator& worn = *man.generator;
  for (const PartModel& part : {worn.head, worn.body, worn.leg, worn.foot}) {
    if (part) add(part->Root());
  }
  add(man.object);
}

bool ManHandler::BuildNext() {
  for (int lane = 0; lane < kRaceLanes; ++lane) {
    Man& man = mans_[lane];
    // One changed runner is enough to clear all lanes. If it is found on lane 1, that lane is
    // empty at once and gets its new figure in this call; lane 0 follows in the next.
    if (man.object && man.runner != race_->miniGame->manDataHandler.RunnerOn(lane))
      DestroyMans();  // these runners are from the last race
    if (!man.object) {
      Build(lane);
      return true;
    }
    if (lane == kPlayerLane && DressPlayer()) return true;
    if (man.toBake.empty()) continue;
    const engine::SharedMesh mesh = man.toBake.front();
    man.toBake.erase(man.toBake.begin());
    mesh->Data();
    mesh->Coarse();
    return true;
  }
  return false;
}

void ManHandler::DestroyMans() {
  for (Man& man : mans_) {
    // The walk holds its own copy of the Man, so it would go on moving the destroyed figure.
    man.walk.Stop();
    DestroyNow(man.object.Get());
    man = {};
  }
}

bool ManHandler::DressPlayer() {
  const Ref<StaffRoleGenerator> worn = StaffManager::Instance()->roleLogic->generator();
  Man& man = mans_[kPlayerLane];
  const auto partsOf = [](auto& body) { return std::tie(body.head, body.body, body.leg, body.foot); };
  if (partsOf(*man.generator) == partsOf(*worn)) return false;
  // std::tie holds references, so this assignment writes the four parts into the figure's
  // generator. They are equal afterwards, which lets BuildNext get past the player on its next
  // call.
  partsOf(*man.generator) = partsOf(*worn);
  man.generator->Bind();
  ListMeshes(man);
  return true;
}

void ManHandler::ShowMan() {
  while (BuildNext()) {
  }
  bool anyWalks = false;
  for (int lane = 0; lane < kRaceLanes; ++lane)
    anyWalks |= Animate(mans_[lane], race_->storageData.miniGameData.manDatas[lane]);
  // Animate has marked the steps as shown. Without saving, they could be walked again after a
  // restart.
  if (anyWalks) race_->SaveStorageData();
}

bool ManHandler::Animate(Man& man, ManData& data) {
  man.walk.Stop();  // or the previous walk would go on from the new position
  man.object->SetPosition(man.origin + kForward * (man.moveDist * data.lastForwardNums));
  man.canCheer = data.currForwardNums == race_->op->miniGameNeedPassLevelNum;
  const int steps = data.currForwardNums - data.lastForwardNums;
  // Marked as shown before the walk ends. With 2 steps shown and 5 taken, the figure starts at 2
  // and walks 3; if the track is shown again meanwhile, it starts at 5.
  data.lastForwardNums = data.currForwardNums;
  const bool raceIsOver = race_->storageData.finishData.isFinished();
  const std::string_view restState = man.canCheer ? kCheer : raceIsOver ? kStand : kRun;
  if (steps == 0) {
    man.animator->Play(restState);
    return false;
  }
  man.animator->Play(kRun);
  man.walk = race_->StartRoutine(WalkForward(man, steps, restState));
  return true;
}

// The cameras

CameraHandler::CameraHandler(RaceEventBehaviour* race, const SceneObject* venue) : race_(race) {
  std::ranges::copy(venue->GetAllInChildren<engine::VirtualCamera>(true), std::back_inserter(cameras_));
  std::ranges::copy(venue->GetAllInChildren<engine::CameraBlender>(true), std::back_inserter(brains_));
}

void CameraHandler::DoAni(SceneObject* playerObj) {
  for (const Ref<engine::VirtualCamera> camera : cameras_) camera->follow = camera->lookAt = playerObj;
  Lead(0);
  // The first camera has to lead for a frame, or there would be no view to glide from.
  BehaviourExtensions::DelayFrameCount(race_, 1, [this] { Lead(1); });
}

// Expects two cameras and, after the blender in use, one blender for each of them. Their order in
// the venue decides which is which.
void CameraHandler::Lead(int camera) {
  cameras_.at(camera)->Object()->SetActive(true);
  cameras_.at(1 - camera)->Object()->SetActive(false);
  brains_.at(0)->defaultBlend = brains_.at(1 + camera)->defaultBlend;
}

// Decoration

DESCRIBED(RaceManRandomMove);

void RaceManRandomMove::OnStart() {
  centre_ = Object()->Position();
  depth_ = Random::Range(1.f, 3.f);
}

// The path is an ellipse: 1 unit to each side, depth_ (1 to 3) units to the front and back, and
// about 6.3 seconds (2 * pi) for a round.
void RaceManRandomMove::OnFrame() {
  Object()->SetPosition(centre_ + kRight * std::sin(seconds_) + kForward * (depth_ * std::cos(seconds_)));
  seconds_ += Time::FrameSeconds();
}
