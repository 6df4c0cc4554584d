#include "app/watcher.h"

#include "characters/staff_touch_joystick.h"
#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/mixer.h"
#include "engine/cameras/camera_blender.h"
#include "engine/graphics/camera.h"
#include "engine/host/screen.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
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
#include "staff/people/staff_role_logic.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/stories/staff_view_dialog.h"
#include "state/looping_sound.h"
#include "state/save/game_data.h"
#include "world_map/world_scene_manager.h"

namespace {

constexpr float kMaxSeconds = 0.5f;
constexpr float kAnswerSeconds = 0.5f;
constexpr float kSoundSeconds = 0.12f;  // for a tap's sound to start; later sounds come from steps or tools
constexpr float kChest = 0.9f;          // above the player's feet
constexpr std::string_view kKnockedDown = "Fall";
constexpr int kFramesBetweenGlances = 5;
constexpr float kShade = 0.9f;  // the dark layer behind a window is taller than this share of the screen

bool IsGlance() { return Time::FrameCount() % kFramesBetweenGlances == 0; }

// These sounds play while the player is inside a station's ring, so they may start and stop quickly.
// WatchMotors ignores them.
constexpr std::string_view kStationSounds[] = {"灰尘回收", "补充水分", "充电中"};

// Swinging a tool from one side to the other isn't a flicker, so both poses get one name.
std::string_view WithoutSide(std::string_view pose) {
  for (const std::string_view side : {"_left", "_right"}) {
    if (pose.ends_with(side)) pose.remove_suffix(side.size());
  }
  return pose;
}

bool IsStick(SceneObject* hit) {
  const SceneObject* handler = engine::FindHandler(hit, engine::PointerEventKind::BeginDrag);
  return handler && handler->Get<StaffTouchJoystick>();
}

// The stick's area, and buttons that don't change when pressed, don't have to react to a tap.
bool OwesAnswer(const SceneObject* control) {
  if (!control || control->Get<StaffTouchJoystick>()) return false;
  const auto* button = control->Get<engine::Button>();
  return !button || button->GetTransition() != engine::Button::Transition::None;
}

// Whether this is the dark layer behind a window or of a transition.
bool IsShade(SceneObject* part) {
  auto* rectangle = part->Get<engine::Rectangle>();
  const engine::Canvas* canvas = engine::Canvas::Of(part);
  return rectangle && canvas &&
         rectangle->Size().y * canvas->ScaleFactor() > kShade * engine::Screen::Height();
}

}  // namespace

Watcher* Watcher::Begin() {
  SceneObject* object = SceneObject::Create("Watcher");
  object->KeepAcrossScenes();
  return object->Add<Watcher>();
}

void Watcher::OnLateFrame() {
  if (engine::ActiveSceneName() != scene_ || PlayManager::instance != level_) {
    scene_ = engine::ActiveSceneName();
    level_ = PlayManager::instance;
    told_.clear();
    lasting_.clear();
    camera_ = pose_ = motor_ = {};
  }
  for (Lasting& one : lasting_) one.isSeen = false;
  const bool isAtWork = PlayManager::instance && PlayManager::instance->player;
  const Ref<StaffManager> hub = StaffManager::Instance();
  if (isAtWork && GameManager::gameStart()) WatchLevel();
  if (hub && hub->curStaffScene) WatchHouse();
  WatchBubbles();
  if (isAtWork || hub || WorldSceneManager::IsInitialized()) WatchTap();
  std::erase_if(lasting_, [](const Lasting& one) { return !one.isSeen; });
}

void Watcher::WatchLevel() {
  const PlayManager& level = *PlayManager::instance;
  const Src_PlayerControl& hero = *level.player;
  if (const Ref<engine::CameraBlender> blender = level.cameraNode->cameraBrain; blender && blender->Leader())
    WatchFlicker(camera_, "the camera", blender->Leader()->Object()->name);
  // A change for one of these reasons is no flicker: the player starts or stops, is knocked down, opens a
  // window that pauses the game, finishes the day, or watches an advert.
  const Interruption interruption{.isMoving = hero.isMoving(),
                                  .isKnockedDown = hero.ani && hero.ani->IsInState(kKnockedDown),
                                  .pausingWindows = PauseGame::pauseGameViewNum,
                                  .isWorkOver = level.IsWorkOver(),
                                  .isAdvertShown = Time::IsStopped()};
  if (interruption != interruption_) {
    interruption_ = interruption;
    pose_ = motor_ = {};
  }
  if (hero.ani) WatchFlicker(pose_, "the hero's pose", WithoutSide(hero.ani->StateName()));
  WatchMotors();

  if (!hero.metRoomMaster || !StaffTouchJoystick::CanTouch() || *PauseGame::pauseGameViewNum > 0) return;
  // While the player is held in place, the stick moves a tool, and people look at that instead.
  if (!hero.isOutControll()) WatchHero(hero.Object());
}

void Watcher::WatchMotors() {
  const Ref<LayerManager> layers = LayerManager::Instance();
  const bool isRunning =
      std::ranges::any_of(engine::ActiveList<LoopingSound>::All(), [&](const LoopingSound* loop) {
        return loop->audioSource && loop->audioSource->IsPlaying() &&
               loop->Object()->IsWithin(layers->StepTempLayer) &&
               std::ranges::count(kStationSounds, loop->audioSource->clip->Name()) == 0;
      });
  WatchFlicker(motor_, "the motor", isRunning ? "running" : "silent");
}

void Watcher::WatchHouse() {
  const StaffManager& hub = *StaffManager::Instance();
  if (StaffStoryManager::IsPlaying() || !StaffTouchJoystick::CanTouch()) return;
  WatchHero(hub.roleLogic->Object());
}

void Watcher::WatchHero(SceneObject* hero) {
  if (IsGlance()) overHero_ = PartOver(hero);
  if (overHero_ && Lasts(hero, overHero_)) Complain(Concat(overHero_->Path(), " lies over the hero"));
}

// The control in front of the player that would catch a touch meant for the stick. Null if a window is open.
SceneObject* Watcher::PartOver(const SceneObject* hero) {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return nullptr;
  engine::HitsAt(Vec2(camera->WorldToScreen(hero->Position() + kUp * kChest)), hits_);
  const auto stick = std::ranges::find_if(hits_, IsStick);
  return stick == hits_.begin() || std::any_of(hits_.begin(), stick, IsShade) ? nullptr : hits_.front();
}

void Watcher::WatchBubbles() {
  if (IsGlance()) emptyBubble_ = FindEmptyBubble();
  if (emptyBubble_ && Lasts(emptyBubble_, emptyBubble_))
    Complain(Concat("an empty bubble: ", emptyBubble_->Path()));
}

SceneObject* Watcher::FindEmptyBubble() {
  if (const Ref<StaffView_Dialog> dialog = StaffView_Dialog::Shown();
      dialog && dialog->_text->GetText().empty())
    return dialog->Object();
  if (!PlayManager::instance || !PlayManager::instance->player) return nullptr;
  for (const Ref<Src_PlayerControl>& role : PlayManager::instance->player->listPlayerAndEmployee) {
    const auto* bubble = role ? role->GetInChildren<StaffView_TaskText>() : nullptr;
    if (bubble && bubble->root->IsActive() && bubble->root->NeedInChildren<engine::Text>()->GetText().empty())
      return bubble->Object();
  }
  return nullptr;
}

// A tap is answered if it makes a sound or starts an advert, or if the control can't be tapped any more.
void Watcher::WatchTap() {
  const int sounds = engine::Mixer::RequestedCount();
  tap_.age += Time::UnscaledFrameSeconds();
  if (const engine::HandledTap& tap = engine::LastTap(); tap.count != tap_.count) {
    const bool isSecondOfTwo = tap.handler == tap_.control && tap_.age < kAnswerSeconds;
    tap_ = {tap.count, tap.handler, "", 0};
    if (GameData::isSoundOn && !isSecondOfTwo && OwesAnswer(tap.handler)) {
      tap_.name = tap.handler->Path();
      tap_.secondsLeft = kAnswerSeconds;
    }
  }
  if (tap_.secondsLeft > 0) {
    tap_.secondsLeft -= Time::UnscaledFrameSeconds();
    const bool isHeard = sounds > soundsBefore_ && tap_.age < kSoundSeconds;
    if (isHeard || !engine::TapPointOf(tap_.control)) {
      tap_.secondsLeft = 0;
    } else if (tap_.secondsLeft <= 0) {
      Complain(Concat("a tap on ", tap_.name, " has no answer"));
    }
  }
  soundsBefore_ = sounds;
}

// Something flickers if its states are A, B, A, B or A, B, C, A within a second. A player who stops, turns
// and takes up a tool reaches a new state each time.
void Watcher::WatchFlicker(Flicker& flicker, std::string_view what, std::string_view state) {
  if (state == flicker.state) return;
  const float now = Time::Game();
  auto& [first, second, third] = flicker.previous;
  first = std::move(second);
  second = std::move(third);
  third = {flicker.state, now};
  const bool isCircle = state == first.state || (state == second.state && third.state == first.state);
  if (isCircle && now - first.until < 1) {
    const auto [one, other] = std::minmax({std::string_view(flicker.state), state});
    Complain(Concat(what, " flickers between '", one, "' and '", other, "'"));
  }
  flicker.state = state;
}

bool Watcher::Lasts(SceneObject* who, SceneObject* what) {
  auto one = std::ranges::find_if(
      lasting_, [&](const Lasting& known) { return known.who == who && known.what == what; });
  if (one == lasting_.end()) one = lasting_.insert(one, {who, what});
  one->isSeen = true;
  const float before = one->seconds;
  one->seconds += Time::FrameSeconds();
  return before <= kMaxSeconds && one->seconds > kMaxSeconds;
}

void Watcher::Complain(std::string_view what) {
  const std::string subject(what);
  if (std::ranges::count(told_, subject) > 0) return;
  told_.push_back(subject);
  std::string where = scene_;
  if (const PlayManager* level = PlayManager::instance.Get(); level && level->currentStepClass) {
    where = Concat("day ", GameData::CurrLevel(), " ", level->currentStepType, " at ",
                   FloorToInt(level->currentStepClass->progress * 100), " %");
  }
  Error("Seen in ", where, ", ", Time::Game(), " s: ", what, ".");
}
