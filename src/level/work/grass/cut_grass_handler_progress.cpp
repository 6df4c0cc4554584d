/*
 * Sets up a garden step's camera, shader and container, then drops stacks of cut grass in
 * proportion to the step's progress. Begin must run first, since it fetches the step, the template
 * and the parameters that the other methods use. In each frame OnFrame asks how many stacks are
 * due and drops them at the position shared through CutGrassData. Each stack becomes a physical
 * body with a push and joins the step's list of items to collect. The growth direction decides
 * between lawn and hedge throughout.
 */
#include "level/work/grass/cut_grass_handler_progress.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "framework/tag_layer.h"
#include "framework/tessel/res.h"
#include "level/layer_manager.h"
#include "level/level_goods.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"
#include "level/work/crash_tile_fragment.h"
#include "level/work/grass/cut_grass_data.h"
#include "level/work/grass/open_params.h"

namespace {

constexpr char kStack[] = "Assets/Game/Prefab/CutGrass/GrassFragment.prefab";
constexpr char kCamera[] = "Assets/Game/Prefab/CutGrass/CameraEffect.prefab";
constexpr Vec3 kStackGravity{0, -20, 0};     // strong, for a snappy hop
constexpr Vec3 kUsualGravity{0, -9.85f, 0};  // must equal the default in engine/physics/world.h
constexpr int kWallFanDegrees = 70;  // stacks from a hedge fly off at up to this angle, to either side

bool GrowsOnWall() { return *CutGrassData::grassUpDirection == GrassUpDirection::朝后; }

float Spread(float half) { return Random::Range(-half, half); }

}  // namespace

void GrassInteractionCamera::Describe(Type<GrassInteractionCamera>& type) {
  type.Fields<&GrassInteractionCamera::angle>();
}
DESCRIBED(GrassInteractionCamera);

void CutGrassHandler_Progress::Begin(const GrassWork& work) {
  work_ = work;
  // Without a step OnFrame does nothing, so the component may exist before Begin is called.
  step_ = PlayManager::instance->currentStepClass;
  _op = OpenParams_CutGrass::Cached();
  levelDrop_ = LevelGoods();
  grassStackTemplate = Res::Need<Template>(kStack);
  grassFragmentContainerTs =
      SceneObject::Create("GrassFragmentContainer", LayerManager::Instance()->SceneLayer);

  if (SceneObject* camera = Res::createObj(kCamera))
    CheckCameraUpDirection(camera->Need<GrassInteractionCamera>());
  if (GrowsOnWall()) CheckShaderUpDirection(step_->gardenLogic->currStepTs->Child(0));
  CutGrassData::grassCutParticleSize = work.toolSize;
  if (work.dropsStacks) step_->SetDropItemContainerTs(grassFragmentContainerTs);
}

void CutGrassHandler_Progress::CheckCameraUpDirection(GrassInteractionCamera* camera) {
  camera->angle = GrowsOnWall() ? 0 : 90;
  // Moves the camera one unit away from the surface, out of the wall or up from the ground, to
  // match the angle set above.
  camera->Object()->SetPosition(camera->Object()->Position() + (GrowsOnWall() ? -kForward : kUp));
}

void CutGrassHandler_Progress::CheckShaderUpDirection(SceneObject* grass) {
  grass->Need<engine::Renderer>()->OwnMaterial()->SetFloat("_USEVertical", GrowsOnWall());
}

void CutGrassHandler_Progress::OnFrame() {
  if (!work_.dropsStacks || !step_) return;
  for (int due = CheckWhetherDropGrassStack(); due > 0; --due) DropGrassStack();
}

int CutGrassHandler_Progress::CheckWhetherDropGrassStack() {
  // Compares the total due so far with the number already dropped, so no stack is lost when
  // progress leaps. With levelDrop_ at 10 and progress at 0.37, 7 are due in total; if 4 have
  // dropped, this returns 3. The lower limit of 0 covers progress that falls back.
  const int due = std::max(FloorToInt(step_->progressPart1 * levelDrop_ * 2) - _currDropGrassStackNum, 0);
  _currDropGrassStackNum += due;
  return due;
}

void CutGrassHandler_Progress::DropGrassStack() {
  // Stacks that fall due in the same frame start at the same position. Their random tilt and push
  // separate them.
  const Ref<SceneObject> stack =
      Copy(grassStackTemplate, grassFragmentContainerTs, *CutGrassData::grassDropPos);
  const Vec3 tilt = _op->grassStackDropRandomRotationArea;
  stack->SetEulerAngles({Spread(tilt.x), Spread(tilt.y), Spread(tilt.z)});
  stack->SetLayer(TagLayer::layer_PHY_Tile());
  stack->Add<CrashTileFragment>()->SetFragmentActiveTime(_op->pickUpGrassStackDelaySec);
  step_->WaitCollectedItems.push_back(stack);

  // Gravity is global, so from the first stack on this affects other bodies too, until OnDestroy
  // puts the usual value back.
  engine::Physics::SetGravity(kStackGravity);
  // Removed at once rather than later, so that the root's box is gone before the rigid body is
  // added. The child's new box takes over the collisions.
  DestroyNow(stack->Get<engine::BoxCollider>());
  SceneObject* body = stack->NeedChild(0);
  body->SetLayer(TagLayer::layer_PHY_Tile());
  body->Add<engine::BoxCollider>();
  stack->Add<engine::RigidBody>()->Push(PushFor(stack->Position()));
}

// Stacks pop up and away from the hedge, or up and towards the player on a lawn.
Vec3 CutGrassHandler_Progress::PushFor(Vec3 place) const {
  const Vec3 direction = GrowsOnWall() ? -kForward : step_->player->Object()->Position() - place;
  // On a lawn the parameter is the whole width of the fan, hence the half: 60 gives -30 to 30
  // degrees. The hedge uses whole degrees.
  const float turn = GrowsOnWall() ? static_cast<float>(Random::Range(-kWallFanDegrees, kWallFanDegrees))
                                   : Spread(_op->grassStackFlyAngleArea / 2);
  // The sideways direction is normalised first, so the distance to the player doesn't change the
  // force. At a hedge with a turn of 0, the push is (0, pushUp, -pushAside).
  return Normalise(Flat(Euler(0, turn, 0) * Flat(direction))) * work_.pushAside + kUp * work_.pushUp;
}

void CutGrassHandler_Progress::OnDestroy() { engine::Physics::SetGravity(kUsualGravity); }
