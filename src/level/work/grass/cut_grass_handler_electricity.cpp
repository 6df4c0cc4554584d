/*
 * Drains the charge of the garden tool while the player works, warns when it runs low and refills
 * it on request. The charge itself lies in CutGrassData, where other code can read it; OnFrame
 * lowers it and the Refill routine raises it. A refill with a start position also puts a
 * short-lived effect component on the player, which sends pieces flying from a station to the role
 * and then removes itself. The effect is only for show and doesn't influence how fast the tool
 * charges.
 */
#include "level/work/grass/cut_grass_handler_electricity.h"

#include "characters/staff_touch_joystick.h"
#include "engine/assets/template.h"
#include "engine/particles/particle_emitter.h"
#include "engine/routines/tween.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "level/layer_manager.h"
#include "level/looping_audio_player.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_player_control.h"
#include "level/work/grass/garden_views.h"
#include "level/work/grass/grass_step.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/tables/new_config.h"

namespace {

constexpr float kLowShare = 0.05f;

constexpr char kSpark[] = "Assets/Arts/Prefabs/Fx/Fx_充电.prefab";
constexpr char kArrows[] = "Assets/Arts/Prefabs/Fx/Fx_充电_身上的箭头.prefab";
constexpr int kMaxPieces = 5;
constexpr float kSharePerPiece = 0.2f;
constexpr Vec3 kPieceOffset{-1, 0, 0};
constexpr Vec3 kStationTop{0, 0.7f, 0};
constexpr float kJumpHeight = 2;
constexpr float kJumpSeconds = 0.5f;
constexpr float kPieceGapSeconds = 0.05f;
constexpr float kArrowSeconds = 1;
constexpr float kArrowFadeSeconds = 2;

// Standing still uses no charge.
bool IsPlayerUsingTool() {
  // The tool counts as used only if the role is working and also moving, either by joystick or by
  // automatic play.
  const Src_PlayerControl* player = PlayManager::instance->player;
  return player && player->playerMoveAndAnimatorController->isWorking &&
         (StaffTouchJoystick::CurrentRatioNoLimit() > 0 || *GameTest::s_isPlayAuto);
}

}  // namespace

void CutGrassHandler_Electricity::OnStart() {
  CutGrassData::electricity = work.charge;
  if (work.humsWhileCharging) {
    _loopingAudioPlayer =
        Res::createObj(LoopingAudioPlayer::kTemplate, LayerManager::Instance()->StepTempLayer)
            ->Get<LoopingAudioPlayer>();
    _loopingAudioPlayer->InitClip(NewConfig::data_GamePlayAudios().充电中);
  }
  // A tool that doesn't drain gets no view. _view_common then stays null, which OnFrame and
  // OnDestroy rely on.
  if (!work.drains) return;
  UI::addView(View_Common_Greenhold::kPath, UI::Layer::bottom);
  _view_common = UI::getView<View_Common_Greenhold>();
}

float CutGrassHandler_Electricity::leftElectricity() const {
  return ShareOf(*CutGrassData::electricity, work.charge);
}

bool CutGrassHandler_Electricity::IsEmpty() const {
  // The comparison with 0 can be met because OnFrame clamps the charge there. Once everything is
  // cut, an empty tool no longer matters.
  return work.drains && *CutGrassData::electricity <= 0 && !Need<GrassStep>()->IsAllCut();
}

void CutGrassHandler_Electricity::OnFrame() {
  if (!work.drains) return;
  float& electricity = CutGrassData::electricity;
  // This goes on during a refill too, so refilling takes longer for a player who keeps working.
  if (IsPlayerUsingTool()) electricity = std::max(0.f, electricity - Time::FrameSeconds() * work.use);

  const bool isLow = leftElectricity() < kLowShare;
  if (_view_common) {  // the views are closed a moment before the level ends
    _view_common->SetProgressBar(leftElectricity());
    _view_common->SH_RedHint(isLow);
  }
  // The flag lets the warning sound once per discharge. Without it, the sound would start again in
  // each frame below 5 %. Refill clears it only when the tool is full.
  if (isLow && !_playLowElectricitySound) {
    _playLowElectricitySound = true;
    FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().低电量提示);
  }
}

bool CutGrassHandler_Electricity::CanRefill() const {
  // The check for a running routine keeps two refills from adding up to double speed.
  return work.drains && !_coro_ReplenishElectricity.IsRunning() && *CutGrassData::electricity < work.charge;
}

// Checks CanRefill before adding the effect, so that repeated calls during a refill don't pile up
// effects. The share is read before charging starts, because it decides how many pieces fly.
void CutGrassHandler_Electricity::ReplenishElectricity(Vec3 startPosition) {
  if (!CanRefill()) return;
  PlayManager::instance->player->Add<SrcOnObj_ElectricityToRole>()
      ->SetShootEffectStartPos(startPosition)
      ->SetLeftPercent(leftElectricity())
      ->SetFlyObj(Res::getRes<Template>(kSpark));
  ReplenishElectricityNotFly();
}

void CutGrassHandler_Electricity::ReplenishElectricityNotFly() {
  if (CanRefill()) _coro_ReplenishElectricity = StartRoutine(Refill());
}

// Charges the tool. From empty to full, this takes a second.
Routine CutGrassHandler_Electricity::Refill() {
  if (_loopingAudioPlayer) _loopingAudioPlayer->Play(true);
  float& electricity = CutGrassData::electricity;
  for (;; co_await NextFrame()) {
    electricity += Time::FrameSeconds() * work.charge;
    // Frame steps rarely hit the full charge exactly. The loop ends at or above it, and the line
    // after the loop cuts off the excess, so that CanRefill then sees a full tool.
    if (electricity >= work.charge) break;
  }
  electricity = work.charge;
  _playLowElectricitySound = false;
  if (_loopingAudioPlayer) _loopingAudioPlayer->Play(false);
}

void CutGrassHandler_Electricity::OnDestroy() {
  if (_view_common) UI::destroyView<View_Common_Greenhold>();
}

// The setters return the component so that calls can be chained. Show reads the values after
// OnStart, so later changes may come too late.
SrcOnObj_ElectricityToRole* SrcOnObj_ElectricityToRole::SetShootEffectStartPos(Vec3 position) {
  _shootEffectStartPos = position;
  return this;
}

SrcOnObj_ElectricityToRole* SrcOnObj_ElectricityToRole::SetLeftPercent(float value) {
  _leftPercent = value;
  return this;
}

SrcOnObj_ElectricityToRole* SrcOnObj_ElectricityToRole::SetFlyObj(std::shared_ptr<Template> piece) {
  _flyEffectTemplate = std::move(piece);
  return this;
}

Routine SrcOnObj_ElectricityToRole::Show() {
  const Ref<SceneObject> arrows = Res::createObj(kArrows, Object());
  arrows->SetLocalPosition(kZero);

  // The sparks or the water come out of the area's charger or barrel, if it has one.
  const Vec3 station = PlayManager::instance->gardenLogic->StationAt(_shootEffectStartPos);
  // StationAt returning the given position is taken to mean that there is no station. The pieces
  // then start one unit to the side, otherwise a little above the station.
  const Vec3 start = station + (station == _shootEffectStartPos ? kPieceOffset : kStationTop);
  // The emptier the tool, the more pieces: at a share of 0.5, FloorToInt(2.5) is 2, so 3 pieces
  // fly. An empty tool gets 5.
  for (int left = kMaxPieces - FloorToInt(_leftPercent / kSharePerPiece); left > 0; --left) {
    // The piece is a child of the role and jumps to the local origin, so it lands on the role even
    // if the role walks on.
    const Ref<SceneObject> piece = Copy(_flyEffectTemplate, Object(), start);
    engine::Tween::LocalJump(piece, kZero, kJumpHeight, kJumpSeconds).OnComplete([piece] { Destroy(piece); });
    co_await Seconds(kPieceGapSeconds);
  }

  // This wait is longer than a jump, so the last piece has landed before the arrows begin to fade.
  co_await Seconds(kArrowSeconds);
  // Ending the loop lets the particles already in the air run out. Destroying the arrows right
  // away would make them vanish abruptly.
  for (engine::ParticleEmitter* emitter : arrows->GetAllInChildren<engine::ParticleEmitter>())
    emitter->loop = false;
  co_await Seconds(kArrowFadeSeconds);
  Destroy(arrows);
  Destroy(this);
}
