/*
 * Runs a worker's shrub trimmer from contact to cut. Trigger events count the shrubs touching each
 * side, and Locking() turns those counts into the side to swing to. Each frame SelfUpdate() checks
 * through Cuts() whether the worker may cut. If so, it swings the tool, then marks grid cells and
 * paints around every blade point, and the step hides the leaves of the cells that were cut. The
 * time since the last cut drives the camera.
 */
#include "level/work/trim_shrubs/src_role_cut_grass_bush.h"

#include "characters/staff_touch_joystick.h"
#include "engine/assets/template.h"
#include "engine/painting/paint_brush.h"
#include "engine/physics/collider.h"
#include "framework/tessel/res.h"
#include "framework/tessel/src_on_obj_collider_event.h"
#include "framework/tessel/ui.h"
#include "level/looping_audio_player.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_base_role_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/work/grass/open_params.h"
#include "level/work/trim_shrubs/step_cut_grass_bush.h"
#include "state/game_config.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kClippings[] = "Assets/Arts/Prefabs/后花园割草/Fx_灌木.prefab";
constexpr char kShrubBody[] = "grassColliderWall";  // the name of the colliders that the detectors look for
constexpr const char* kTriggers[] = {"work_cut_grass_bush_left", "work_cut_grass_bush_right"};
constexpr float kLingerSeconds = 0.8f;  // keeps the motor and the pose going between two shrubs
constexpr float kCloseSeconds = 1;      // how long the camera stays close after a cut
// Companions' tools reach further than the player's, because their paths keep them further from the leaves.
constexpr float kPlannerRadiusFactor = 1.5f;
constexpr float kPlannerSearchFactor = 1.2f;

// An inactive node hides its whole branch, so blade points under switched-off art don't cut.
void CollectBladePoints(SceneObject* node, std::vector<Ref<SceneObject>>& points) {
  if (!node->IsActiveSelf()) return;
  if (node->name.find("刀片割位") != std::string::npos) points.push_back(node);
  for (SceneObject* child : node->Children()) CollectBladePoints(child, points);
}

// A quick check before the grid's own search, which would clamp a far place to the grid and search its edge.
bool IsNear(const JudgeInteractionUseCell& grid, Vec3 place, float reach) {
  // The nearest point of the grid's rectangle, or the place itself if it lies inside. For a grid
  // from x = 0 to 2, a place at 2.5 gives 2, a distance of 0.5. Height is left out of the
  // comparison.
  const Vec3 nearest = glm::clamp(place, grid.GetWorldPos(0, 0), grid.GetWorldPos(grid.row(), grid.column()));
  return Length(Flat(place - nearest)) <= reach;
}

}  // namespace

void Src_RoleCutGrassBush::Init(Step_CutGrassBush* step, Src_BaseRoleControl* worker) {
  Bind(step, worker);
  _effectTemplate = Res::Need<Template>(kClippings);
  SceneObject& tool = *role->roleToolsField->cutGrassBush;
  tool.SetActive(true);
  BindArt();
  _loopingAudioPlayer = CreateLoop(NewConfig::data_GamePlayAudios().割灌木);

  Listen(tool.NeedInChildren("割草_灌木碰撞检测(左)"), kLeftSide);
  Listen(tool.NeedInChildren("割草_灌木碰撞检测(右)"), kRightSide);
  PartHandle();
}

// The contact handlers recognise shrubs by this name alone, on entering and on leaving. Renaming a
// body while it touches a tool would upset the count.
void Src_RoleCutGrassBush::PartHandle() const {
  for (SceneObject* body : stepLogic->gardenLogic->currStepTs->NeedChild(0)->Children())
    body->name = kShrubBody;
  SetWorkTriggers(kTriggers[kLeftSide], kTriggers[kLeftSide]);
  role->playerMoveAndAnimatorController->InitLinger(kLingerSeconds);
}

void Src_RoleCutGrassBush::Listen(const SceneObject* detector, Side side) {
  auto* relay = detector->NeedInChildren<SrcOnObj_ColliderEvent>();
  // Holds a Ref rather than a bare pointer, so an event that arrives after this component is gone
  // does nothing.
  relay->triggerEnterHandlers += [self = Ref(this), side](Collider* other, SceneObject*) {
    if (!self || other->Object()->name != kShrubBody) return;
    ++self->ShrubsTouching(side);
    // Each contact starts a routine, but only one at a time gets past the flag in Locking().
    self->StartRoutine(self->Locking(side));
  };
  relay->triggerExitHandlers += [self = Ref(this), side](Collider* other, SceneObject*) {
    if (self && other && other->Object()->name == kShrubBody) --self->ShrubsTouching(side);
  };
}

// The trimmer stays on the side that first touches a shrub, until that side touches none.
Routine Src_RoleCutGrassBush::Locking(Side side) {
  // While one side holds the lock, a contact on the other side only raises its count. If the left
  // touches first and the right joins in, the trimmer stays left until the left count is back to
  // 0.
  if (std::exchange(_isLocking, true)) co_return;
  _leftOrRight = side;
  while (ShrubsTouching(side) > 0) co_await NextFrame();
  _isLocking = false;
  // After a lock on the left, that count is 0 and the right is chosen. After a lock on the right,
  // the left is chosen only if it touches a shrub.
  _leftOrRight = enterBushNum_left < 1 ? kRightSide : kLeftSide;
}

void Src_RoleCutGrassBush::BindArt() {
  SceneObject& art = *role->roleToolsField->cutGrassBushArtObj;
  // Must come before the search for blade points, which skips inactive nodes.
  art.SetActive(true);
  cutPart.clear();
  CollectBladePoints(&art, cutPart);
  _paintToolTrans = art.NeedInChildren<engine::PaintBrush>();
  _cutToolEffectNodeTs = art.NeedInChildren("特效点位");
  blur_ = art.FindContaining("roll");
}

void Src_RoleCutGrassBush::SelfUpdate() {
  // Set only for the level's player, so companions never move the camera.
  if (role->IsLevelPlayer() && IsWorking()) hasAlreadyWorked = true;
  CutHeadPsHandle();
  const bool cuts = Cuts();
  // Starts at infinity and stays there until the first cut, so the camera doesn't move in before
  // that. Afterwards it stays close until kCloseSeconds have passed without a cut.
  sinceBite_ = cuts ? 0 : sinceBite_ + Time::FrameSeconds();
  if (hasAlreadyWorked) MoveCamera(sinceBite_ < kCloseSeconds);
  if (!cuts) return;

  SwingToShrub();
  // Half the tuned size, as that is a diameter: a size of 0.6 gives 0.3 for the player and 0.45
  // under the AI.
  radius = _op->grassCutBushParticleSize / 2 * (role->IsPlannerOn() ? kPlannerRadiusFactor : 1);
  // Roles steered by the AI cut a wider circle. The brush must clear the leaves in all of it.
  _paintToolTrans->radius = radius;
  for (const Ref<SceneObject> point : cutPart) CutAround(point->Position());
  ThrowClippings(_effectTemplate, _cutToolEffectNodeTs);
}

bool Src_RoleCutGrassBush::Cuts() const {
  const bool moves =
      role->IsPlannerOn() || (role->IsLevelPlayer() && StaffTouchJoystick::CurrentRatioNoLimit() != 0);
  const bool touches = enterBushNum_left > 0 || enterBushNum_right > 0;
  // The grid search comes last because it costs the most; the cheaper conditions usually spare it.
  return moves && touches && !role->isOutControll() && *CutGrassData::electricity > 0 && CheckHasGrass();
}

// Searches around the worker, not around the blades, so it can find grass that no blade point
// reaches.
bool Src_RoleCutGrassBush::CheckHasGrass() const {
  const float reach = _op->grassCutDistanceArea * (role->IsPlannerOn() ? kPlannerSearchFactor : 1);
  const Vec3 place = Object()->Position();
  return std::ranges::any_of(m_judgeInteractionUseCell, [&](const auto& grid) {
    return IsNear(*grid, place, reach) && grid->IsNotInteractedByRadius(place, reach);
  });
}

void Src_RoleCutGrassBush::SwingToShrub() {
  IKAnimatorController& driver = *role->playerMoveAndAnimatorController;
  // With no contact on the chosen side, the earlier trigger stays, and the worker keeps the pose
  // already in use.
  if (ShrubsTouching(_leftOrRight) > 0)
    driver.InitWorkTrigger(kTriggers[_leftOrRight], kTriggers[_leftOrRight]);
  driver.EnterWorkState();
}

// The paint is only for show; the grid decides what counts as cut. On Google devices the brush is
// used only if EnablePaintPlane is set, but the cells are marked either way.
void Src_RoleCutGrassBush::CutAround(Vec3 bladePoint) {
  auto& step = static_cast<Step_CutGrassBush&>(*stepLogic);
  if (!GameConfig::instance->isGoogleDevice || GameConfig::instance->EnablePaintPlane)
    _paintToolTrans->Hit({bladePoint.x, step.PaintHeight(), bladePoint.z});
  // The index goes on to the step, which uses it for its own lists. So the tool's grids must stay
  // in the same order as the step's.
  for (size_t shrub = 0; shrub < m_judgeInteractionUseCell.size(); ++shrub) {
    JudgeInteractionUseCell& grid = *m_judgeInteractionUseCell[shrub];
    if (!IsNear(grid, bladePoint, radius)) continue;
    const std::span<const GridCell> cut = grid.SetInteracted2(bladePoint, radius, role->ID);
    NoteCut(grid, cut);
    if (!cut.empty()) step.ClearCells(shrub, cut);
  }
}

void Src_RoleCutGrassBush::CutHeadPsHandle() {
  if (blur_) blur_->SetActive(LooksAtWork());
  if (_loopingAudioPlayer) _loopingAudioPlayer->PlayAndVibrate(LooksAtWork());
}

void Src_RoleCutGrassBush::MoveCamera(bool closer) {
  // Called every frame, so only a change may get through; otherwise the transition would be
  // requested again and again.
  if (isCameraClose_ == closer) return;
  isCameraClose_ = closer;
  Src_VirtualCameraNode& cameras = *PlayManager::instance->cameraNode;
  if (closer) {
    cameras.ShowCutGrassBush(/*needTransition=*/true);
  } else {
    cameras.ShowPlayerVcam(/*needTransition=*/true);
  }
}
