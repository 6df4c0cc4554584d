#include "app/watcher.h"

#include "characters/staff_touch_joystick.h"
#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/mixer.h"
#include "engine/cameras/camera_blender.h"
#include "engine/graphics/camera.h"
#include "engine/host/screen.h"
#include "engine/interface/pointer.h"
#include "engine/interface/text.h"
#include "engine/scene/scenes.h"
#include "level/challenges/staff_task_content.h"
#include "level/game_manager.h"
#include "level/layer_manager.h"
#include "level/pause_game.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/work/base_step_class.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_friend_ctr.h"
#include "staff/people/staff_pet_ctr.h"
#include "staff/people/staff_role_logic.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/stories/staff_view_dialog.h"
#include "state/looping_sound.h"
#include "state/save/game_data.h"
#include "views/view_transitions.h"

namespace {

constexpr int kMostSwitches = 2;         // in a second
constexpr float kMostSecondsInside = 2;  // they meet at cans and pallets
constexpr float kAnswerSeconds = 0.5f;
constexpr float kBodyWidth = 0.35f;  // nearer, two people are one heap
constexpr float kChest = 0.9f;       // above his feet

// They tell that he stands in a station's ring, and its rim is his to cross.
constexpr std::string_view kStationSounds[] = {"灰尘回收", "补充水分", "充电中"};

PerRun<Ref<Watcher>> watcher;

int Voices() { return static_cast<int>(engine::Mixer::Heard().size()); }

// A tool that swings from one side to the other doesn't flicker.
std::string WithoutSide(std::string_view pose) {
  for (const std::string_view side : {"_left", "_right"}) {
    if (pose.ends_with(side)) pose.remove_suffix(side.size());
  }
  return std::string(pose);
}

}  // namespace

Watcher* Watcher::Begin() {
  SceneObject* object = SceneObject::Create("Watcher");
  object->KeepAcrossScenes();
  auto* eyes = object->Add<Watcher>();
  watcher = Ref(eyes);
  return eyes;
}

void Watcher::NoteTap(SceneObject* control) {
  if (!*watcher || !control) return;
  (*watcher)->tap_ = {control, control->Path(), engine::TapPointOf(control).value_or(Vec2(0)), Voices(),
                      kAnswerSeconds};
}

void Watcher::OnLateFrame() {
  if (std::exchange(scene_, engine::ActiveSceneName()) != scene_) {
    told_.clear();
    camera_ = pose_ = motor_ = {};
    covered_ = overlap_ = mute_ = {};
  }
  if (PlayManager::instance && PlayManager::instance->player && GameManager::gameStart()) WatchLevel();
  if (const Ref<StaffManager> hub = StaffManager::Instance(); hub && hub->curStaffScene) WatchHouse();
  WatchBubbles();
  WatchTap();
}

void Watcher::WatchLevel() {
  const PlayManager& level = *PlayManager::instance;
  const Src_PlayerControl& hero = *level.player;
  if (const Ref<engine::CameraBlender> blender = level.cameraNode->cameraBrain; blender && blender->Leader())
    WatchFlicker(camera_, "the camera", blender->Leader()->Object()->name);
  // His own thumb may start and stop him as often as it likes.
  const bool isPushed = hero.isMoving();
  if (std::exchange(wasPushed_, isPushed) != isPushed) {
    pose_ = motor_ = {};
  }
  if (hero.ani) WatchFlicker(pose_, "the hero's pose", WithoutSide(hero.ani->StateName()));
  WatchMotors();

  // While he is out of control, the stick moves his tool, and that is what one looks at.
  const bool isSteered = hero.metRoomMaster && StaffTouchJoystick::CanTouch() && !hero.isOutControll() &&
                         *PauseGame::pauseGameViewNum == 0;
  WatchLasting(covered_, isSteered ? PartOverHero(hero.Object()) : "");
  std::vector<SceneObject*> people;
  for (const Ref<Src_PlayerControl>& role : hero.listPlayerAndEmployee) {
    if (role && role->Object()->IsActive()) people.push_back(role->Object());
  }
  WatchOverlap(isSteered ? people : std::vector<SceneObject*>());
}

void Watcher::WatchMotors() {
  const Ref<LayerManager> layers = LayerManager::Instance();
  if (!layers || !layers->StepTempLayer) return;
  const std::vector<engine::HeardSound> heard = engine::Mixer::Heard();
  bool isRunning = false;
  for (const auto* loop : layers->StepTempLayer->GetAllInChildren<LoopingSound>()) {
    if (!loop->audioSource || !loop->audioSource->clip) continue;
    const std::string_view name = loop->audioSource->clip->Name();
    isRunning |= std::ranges::count(kStationSounds, name) == 0 &&
                 std::ranges::count(heard, name, &engine::HeardSound::name) > 0;
  }
  WatchFlicker(motor_, "the motor", isRunning ? "running" : "silent");
}

void Watcher::WatchHouse() {
  const StaffManager& hub = *StaffManager::Instance();
  const bool isSteered = !StaffStoryManager::IsPlaying() && StaffTouchJoystick::CanTouch();
  WatchLasting(covered_, isSteered ? PartOverHero(hub.roleLogic->Object()) : "");
  std::vector<SceneObject*> people{hub.roleLogic->Object()};
  if (hub.friendCtr) people.push_back(hub.friendCtr->Object());
  if (hub.petCtr) people.push_back(hub.petCtr->Object());
  WatchOverlap(isSteered ? people : std::vector<SceneObject*>());
}

// What would keep a finger that is laid on him from the stick.
std::string Watcher::PartOverHero(const SceneObject* hero) const {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return "";
  const Vec2 point = camera->WorldToScreen(hero->Position() + kUp * kChest);
  SceneObject* front = engine::FrontHitAt(point);
  if (!front) return "";
  const SceneObject* taker = engine::TakerOf(front, engine::PointerEventKind::BeginDrag);
  if (taker && taker->Get<StaffTouchJoystick>()) return "";
  if (front->GetInParents<View_Transitions>()) return "";  // the scene is still opening
  return Concat(front->Path(), " lies over the hero");
}

void Watcher::WatchOverlap(const std::vector<SceneObject*>& people) {
  std::string heap;
  for (size_t i = 1; i < people.size(); ++i) {  // helpers meet at cans and pallets; he is who one looks at
    if (Length(Flat(people[i]->Position() - people[0]->Position())) < kBodyWidth)
      heap = Concat(people[i]->name, " stands inside the hero");
  }
  WatchLasting(overlap_, heap, kMostSecondsInside);
}

void Watcher::WatchBubbles() {
  std::string empty;
  if (const Ref<StaffView_Dialog> dialog = StaffView_Dialog::Shown();
      dialog && dialog->_text->GetText().empty())
    empty = "an empty bubble in a story";
  if (const Ref<LayerManager> layers = LayerManager::Instance(); layers && PlayManager::instance) {
    for (const Src_PlayerControl* role : PlayManager::instance->player->listPlayerAndEmployee) {
      if (!role) continue;
      const auto* bubble = role->GetInChildren<StaffView_TaskText>();
      if (bubble && bubble->root->IsActive() &&
          bubble->root->NeedInChildren<engine::Text>()->GetText().empty())
        empty = "an empty bubble";
    }
  }
  WatchLasting(mute_, empty);
}

// A sound, or the control goes or can't be tapped again.
void Watcher::WatchTap() {
  if (tap_.secondsLeft <= 0) return;
  tap_.secondsLeft -= Time::UnscaledFrame();
  if (Voices() > tap_.voices || !tap_.control || !engine::TapPointOf(tap_.control)) {
    tap_.secondsLeft = 0;
  } else if (tap_.secondsLeft <= 0) {
    Complain(Concat("a tap on ", tap_.name, " has no answer"));
  }
}

void Watcher::WatchFlicker(Flicker& flicker, std::string_view what, std::string state) {
  if (state == flicker.state) return;
  const float now = Time::Game();
  while (!flicker.returns.empty() && now - flicker.returns.front() > 1) flicker.returns.pop_front();
  if (state == flicker.before) flicker.returns.push_back(now);
  if (std::ssize(flicker.returns) > kMostSwitches)
    Complain(Concat(what, " flickers between '", flicker.state, "' and '", state, "'"));
  flicker.before = std::exchange(flicker.state, std::move(state));
}

void Watcher::WatchLasting(Lasting& lasting, std::string what, float mostSeconds) {
  if (what != lasting.what) lasting = {std::move(what)};
  if (lasting.what.empty()) return;
  const float before = lasting.seconds;
  lasting.seconds += Time::Frame();
  if (before <= mostSeconds && lasting.seconds > mostSeconds) Complain(lasting.what);
}

void Watcher::Complain(std::string_view what) {
  const std::string subject(what);
  if (std::ranges::count(told_, subject) > 0) return;
  told_.push_back(subject);
  std::string where = engine::ActiveSceneName();
  if (const PlayManager* level = PlayManager::instance.Get(); level && level->currentStepClass) {
    where = Concat("day ", GameData::CurrLevel(), " ", level->currentStepType, " at ",
                   FloorToInt(level->currentStepClass->progress * 100), " %");
  }
  Error("Seen in ", where, ", ", Time::Game(), " s: ", what, ".");
}
