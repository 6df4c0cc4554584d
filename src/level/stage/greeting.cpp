#include "level/stage/greeting.h"

#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "engine/routines/tween.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/ui.h"
#include "level/challenges/game_task_com_house_master_trigger.h"
#include "level/challenges/game_task_handler.h"
#include "level/challenges/game_task_views.h"
#include "level/pause_game.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/stage/stage_plan.h"
#include "level/views/view_game_ui.h"

using engine::Tween;

namespace {

// Seconds after the player's arrival.
constexpr float kSecondsBeforeBars = 1.5f;
constexpr float kLongestSeconds = 4.5f;  // then the greeting ends even if the player doesn't move

constexpr float kTurnSeconds = 0.35f, kTurnSpeed = 240;  // degrees a second
constexpr float kBehindHim = 1.05f, kLead = 0.3f;
constexpr float kDogsSpeed = 6, kDogsBow = 0.9f, kDogsApart = 0.5f;
// A guest this near to its mark is moved onto it. After kPatience seconds, all others are moved too.
constexpr float kNearMark = 0.2f, kPatience = 0.5f;

Src_PlayerControl& Player() { return *PlayManager::instance->player; }

}  // namespace

void Greeting::Begin() {
  const StagePlan::Greeting& plan = StagePlan::Current().greeting;
  Object()->SetPosition(StagePlan::At(plan.owner));
  Object()->SetRotation(Euler(0, plan.owner.z, 0));
  BringGuests(StagePlan::At(plan.comesFrom));
  for (const Ref<Src_PlayerControl>& role : Player().listPlayerAndEmployee) props_.HideTools(*role);

  PlayManager::instance->gameUI->Reveal(View_GameUI::Overlay::Purse);
  StageCamera camera = plan;
  // Without a challenge, no card covers the bottom of the screen, so the people are lower in the view.
  if (!Ref(LaunchComs::GetCom<GameTaskHandler>())->gameTaskLaunchCom) {
    for (float& eyes : camera.eyes) eyes += plan.lowerWithoutCard;
  }
  PlayManager::instance->cameraNode->ShowStageVcam(camera, StagePlan::At({0, plan.hero.y}),
                                                   Player().listEmployee.empty(), /*needTransition=*/false);
  StartRoutine(Play());
}

Vec3 Greeting::HerosPlace() const { return StagePlan::At(StagePlan::Current().greeting.hero); }

// The friend is right behind the player. Dogs run past them in a curve, on the side of the camera.
void Greeting::BringGuests(Vec3 from) {
  const StagePlan::Greeting& plan = StagePlan::Current().greeting;
  const auto place = [](const Src_PlayerControl& role, Vec3 start) {
    role.MoveCtr()->ForceSettingPosition(start)->ForceSettingRotate(LookRotation(kRight));
  };
  place(Player(), from);
  size_t dogs = 0;
  for (const Ref<Src_PlayerControl>& role : Player().listEmployee) {
    place(*role, from - kRight * kBehindHim);
    if (role->relationship == ERelationship::Friend) onTheirWay_.push_back({role, plan.companion});
    if (role->relationship != ERelationship::Dog || dogs == plan.dogs.size()) continue;
    const Vec3 mark = plan.dogs[dogs];
    ++dogs;  // now at least 1, so that even the first dog starts further back
    place(*role, {from.x - kDogsApart * static_cast<float>(dogs), from.y, StagePlan::At(mark).z - kDogsBow});
    role->SetHold(ControlHolder::Work, true);
    onTheirWay_.push_back({role, mark});
  }
}

// Call it in every frame once the player has a small lead.
void Greeting::LeadGuests(bool isLate) {
  std::erase_if(onTheirWay_, [&](const Guest& guest) {
    SceneObject* body = guest.role->Object();
    const Vec3 now = body->Position(), offset = Flat(StagePlan::At(guest.mark) - now);
    if (isLate || Length(offset) < kNearMark) {
      TakePlace(*guest.role, guest.mark);
      return true;
    }
    if (guest.role->relationship == ERelationship::Dog) {
      body->SetRotation(LookRotation(offset));
      body->SetPosition(engine::MoveTowards(now, now + offset, kDogsSpeed * Time::FrameSeconds()));
    } else {
      guest.role->AIController->GoToTargetPosition(now + offset);
    }
    return false;
  });
}

void Greeting::TakePlace(Src_PlayerControl& role, Vec3 mark) const {
  role.SetHold(ControlHolder::Stage, true);
  Tween::Move(role.Object(), StagePlan::At(mark), kTurnSeconds);
  Tween::Rotate(role.Object(), {0, mark.z, 0}, kTurnSeconds);
}

// Turns the player on the spot, because the player's first step would end the greeting.
void Greeting::TurnHero() const {
  SceneObject* hero = Player().Object();
  const Quat facing = Euler(0, StagePlan::Current().greeting.hero.z, 0);
  hero->SetRotation(engine::RotateTowards(hero->Rotation(), facing, kTurnSpeed * Time::FrameSeconds()));
}

// The order of events

Routine Greeting::Play() {
  const Ref<Src_VirtualCameraNode> cameras = PlayManager::instance->cameraNode;
  const Ref<View_GameUI> hud = PlayManager::instance->gameUI;
  const Vec3 entrance = Player().Object()->Position();
  // The game is paused while a park's rules are shown. That time doesn't count.
  for (float seconds = 0; seconds < kLongestSeconds && !Player().beginWork;
       seconds += PauseGame::IsPaused() ? 0 : Time::FrameSeconds()) {
    for (SceneObject* thing : WorkProps()) props_.Hide(thing);  // every frame: skill boxes appear later
    if (Player().metRoomMaster) {
      TurnHero();
    } else {
      seconds = 0;
    }
    if (!PauseGame::IsPaused() && Distance(Player().Object()->Position(), entrance) > kLead)
      LeadGuests(seconds > kPatience);
    if (seconds >= kSecondsBeforeBars) hud->Reveal(View_GameUI::Overlay::Bars);
    if (!cameras->Vcam_Result->IsActive()) break;  // a challenge has switched to its own camera
    co_await NextFrame();
  }
  End();
  co_await Until([] { return Player().beginWork; });  // tools shown earlier could overlap waiting dogs
  props_.BringBackTools();
}

// Ends the greeting early if the day is over before the player has moved.
void Greeting::OnDisable() { StopAllRoutines(); }

void Greeting::End() {
  const Ref<Src_VirtualCameraNode> cameras = PlayManager::instance->cameraNode;
  if (cameras->Vcam_Result->IsActive()) cameras->ShowPlayerVcam(/*needTransition=*/true);
  PlayManager::instance->gameUI->Reveal(View_GameUI::Overlay::Work);
  if (const Ref<View_GameTaskPopup> challenge = UI::getView<View_GameTaskPopup>()) challenge->RaiseCard();
  props_.BringBack();
  for (const Ref<Src_PlayerControl>& role : Player().listEmployee) {
    role->SetHold(ControlHolder::Work, false);
    role->SetHold(ControlHolder::Stage, false);
  }
  Need<GameTaskCom_HouseMasterTrigger>()->GoHome();
}
