/*
 * Takes one piece of furniture from whole to broken. A role that enters the trigger gets its own
 * routine, which watches the swing animation and calls HitModel once per swing. Hits add up until
 * a stage breaks, throws its debris and makes way for the next model; the step is told of each
 * hit, each bit of debris and the end. The number of broken stages ties this together: it selects
 * the visible model and the debris to throw, and tells when the piece is done.
 */
#include "level/work/smash_furniture/src_broke_furniture.h"

#include <numeric>

#include "engine/animation/animator.h"
#include "engine/graphics/renderer.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/routines/tween.h"
#include "framework/tag_layer.h"
#include "level/game_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/work/crash_tile_fragment.h"
#include "level/work/smash_furniture/step_broke_furniture.h"
#include "state/tables/conf_data.h"
#include "state/tables/new_config.h"

using engine::BoxCollider;
using engine::Tween;

namespace {

constexpr float kHammerReach = 0.4f;
constexpr float kStrikePhase = 0.5f;
constexpr float kEffectSeconds = 0.3f;
constexpr float kFlinchScale = 0.8f, kFlinchSeconds = 0.1f;

constexpr float kAboveModel = 0.2f;
constexpr float kMaxSideways = 0.5f;        // how far debris flies sideways per unit upwards
constexpr float kMaxTumble = 7;             // radians per second
constexpr float kDebrisLiesSeconds = 0.1f;  // the time before debris can be picked up

float HeightOf(Ref<SceneObject> model) {
  return model->NeedInChildren<engine::MeshRenderer>(true)->WorldBounds().Size().y;
}

Vec3 RandomSideways(float most) { return {Random::Range(-most, most), 0, Random::Range(-most, most)}; }

Routine HideParticle(Ref<SceneObject> effect) {
  co_await Seconds(kEffectSeconds);
  if (effect) effect->SetActive(false);
}

}  // namespace

void Src_BrokeFurniture::Init(SceneObject* parentTrans, Step_BrokeFurniture* step, int room) {
  roomId = room;
  fallParentRootTrans = parentTrans;
  m_step = step;
  furnitureRootTrans = Object()->NeedChild(0);
  fallRootTrans = Object()->NeedChild(1);
  addToolsTriggerObj = Object()->NeedChild(2);

  curHitCount = 0;
  curHitProgress = 0;
  // One entry for each stage model. The numbers are drawn now and not when a stage breaks, because
  // the step adds up all the debris to come before the first hit.
  m_fallCountList.resize(furnitureRootTrans->ChildCount());
  for (int& count : m_fallCountList) {
    count = Random::Range(ToInt(NewConfig::CommonValue("furniture_debris_num_min")),
                          ToInt(NewConfig::CommonValue("furniture_debris_num_max")));
  }

  // The piece blocks the nav mesh, because dogs can't smash their way through it. Its trigger is larger, so
  // that people can hit it from the paths around it.
  const BoxCollider& box = *furnitureRootTrans->Need<BoxCollider>();
  auto* obstacle = furnitureRootTrans->GetOrAdd<engine::NavObstacle>();
  obstacle->SetSize(box.Size());
  obstacle->SetCentre(box.Centre());
  // Adds the reach on both sides but leaves the height alone: a box of 1.2 by 0.8 gets a trigger
  // of 2 by 1.6.
  addToolsTriggerObj->Need<BoxCollider>()->SetSize(box.Size() + Flat(Vec3(2 * kHammerReach)));
  UpdateModel();
}

int Src_BrokeFurniture::CountFromStage(int stage) const {
  // With 3, 2 and 4 pieces, stage 1 gives 6. A stage equal to the number of stages gives 0, which
  // is the case for a broken piece.
  return std::accumulate(m_fallCountList.begin() + stage, m_fallCountList.end(), 0);
}

// Swinging

// Checks the room as well, because the trigger also reaches through the walls.
bool Src_BrokeFurniture::IsHitBy(Src_BaseRoleControl* role) const {
  return m_curRoleDic.Contains(role) && m_step->IsRoleInRoom(role);
}

void Src_BrokeFurniture::SelfOnTriggerEnter(Src_BaseRoleControl* role) {
  // A second routine for the same role would hit twice per swing.
  if (!m_curRoleDic.Contains(role)) m_curRoleDic[role] = StartRoutine(HitModelUpdate(role));
}

void Src_BrokeFurniture::SelfOnTriggerExit(Src_BaseRoleControl* role) {
  // The step passes on the exits of dogs too, although they never got an entry here.
  m_curRoleDic.Get(role).Stop();
  m_curRoleDic.Remove(role);
}

// The hammer hits at a fixed point of the animation, once per swing.
Routine Src_BrokeFurniture::HitModelUpdate(Ref<Src_BaseRoleControl> role) {
  while (role && !m_step->IsRoleInRoom(role)) co_await NextFrame();
  if (!role) co_return;
  m_step->OnPieceStarted(*role);
  const Vec3 aim = furnitureRootTrans->ToWorld(furnitureRootTrans->Need<BoxCollider>()->Centre());
  // Allows one hit per cycle. For state times of 0.3, 0.55, 0.9, 1.2 and 1.6 the hits fall at 0.55
  // and 1.6: the first half of a cycle arms the hammer, and the first frame in the second half
  // uses it up.
  bool isArmed = true;
  for (;;) {
    co_await NextFrame();
    // Another role may have broken the piece since the last frame.
    if (!role || IsBrokeOver()) co_return;
    // Waits instead of ending, since the role is still inside the trigger and gets no new enter
    // event when it can work again.
    if (role->IsFrozen() || !GameManager::playerCanTouch() || !IsHitBy(role)) continue;
    // A role with its back to the piece doesn't swing. The step's TurnToWork brings workers round.
    if (glm::dot(aim - role->Object()->Position(), role->Object()->Forward()) < 0) continue;

    role->playerMoveAndAnimatorController->EnterWorkState();
    const engine::Animator& animator = *role->ani;
    if (std::fmod(animator.StateTime(), 1.f) < kStrikePhase) {
      isArmed = true;
    } else if (isArmed && (animator.IsInState("砸家具") || animator.IsInState("移动砸家具"))) {
      isArmed = false;
      ShowParticle(role);
      HitModel(role);
    }
  }
}

// The routine runs on the role, because the last hit deactivates this object.
void Src_BrokeFurniture::ShowParticle(Src_BaseRoleControl* role) {
  const Ref<SceneObject> effect = role->roleToolsField->hammerParticleObj;
  if (!effect) return;
  // The routine of the previous hit would otherwise hide the new effect too early.
  m_curRoleYanDic[role].Stop();
  effect->SetActive(true);
  m_curRoleYanDic[role] = role->StartRoutine(HideParticle(effect));
}

// Breaking

void Src_BrokeFurniture::HitModel(const Src_BaseRoleControl* role) {
  if (IsBrokeOver()) return;
  // Only the player can break all remaining stages with one hit. The higher the tool's value, the
  // likelier this is, and from 100 on it happens every time.
  const bool isCritical = role->IsLevelPlayer() && ConfData::GetToolValueById(EToolsType::锤子) >=
                                                       static_cast<float>(Random::Range(0, 100));
  // With a strength of 0.4 a stage breaks on the third hit, at 1.2. The surplus is dropped, so a
  // normal hit breaks at most one stage, however strong it is.
  curHitProgress += m_step->player->strength;  // the player's strength counts, whoever hit the piece
  if (isCritical) {
    while (!IsBrokeOver()) BreakStage();
  } else if (curHitProgress >= 1) {
    BreakStage();
  }
  // Told after the stages have broken, because the step chooses the sound by whether the piece is
  // finished.
  m_step->OnPieceHit(*this, *role);
  if (IsBrokeOver()) {
    GiveWay();
  } else {
    Flinch();
  }
}

void Src_BrokeFurniture::BreakStage() {
  // Must come before the count goes up and the model changes, as it reads the debris number and
  // the height of the stage that is breaking.
  FallModel();
  ++curHitCount;
  curHitProgress = 0;
  UpdateModel();
}

void Src_BrokeFurniture::FallModel() {
  const float power = NewConfig::CommonValue("smash_apart_power");
  for (int i = 0; i < m_fallCountList[curHitCount]; ++i) {
    const Ref<SceneObject> debris =
        Copy(fallRootTrans->NeedChild(Random::Range(0, fallRootTrans->ChildCount())), fallParentRootTrans);
    debris->SetLayer(TagLayer::layer_PHY_Tile());
    const float y =
        curShowModelObj->Position().y + HeightOf(curShowModelObj) + kAboveModel + HeightOf(debris);
    debris->SetPosition(Flat(Object()->Position()) + kUp * y);
    debris->SetActive(true);
    debris->Add<BoxCollider>();
    auto* body = debris->Add<engine::RigidBody>();
    // The direction is normalised before it is scaled, so each piece gets the same impulse and
    // only the angle differs, by at most about 35 degrees from the vertical.
    body->AddImpulse(Normalise(kUp + RandomSideways(kMaxSideways)) * power);
    body->SetAngularVelocity(RandomSideways(kMaxTumble));
    debris->Add<CrashTileFragment>()->SetFragmentActiveTime(kDebrisLiesSeconds);
    // Comes last, because the step starts to watch the fall and that needs the rigid body.
    m_step->OneBurstOut(debris, roomId);
  }
}

void Src_BrokeFurniture::UpdateModel() {
  // After the last stage no index matches, so every model is hidden.
  for (SceneObject* stage : furnitureRootTrans->Children()) stage->SetActive(stage->Index() == curHitCount);
  if (IsBrokeOver()) return;
  curShowModelObj = furnitureRootTrans->NeedChild(curHitCount);
  initScale = curShowModelObj->LocalScale();
}

void Src_BrokeFurniture::Flinch() const {
  const Ref<SceneObject> model = curShowModelObj;
  // A quick second hit may come in the middle of a flinch. Starting again from the full scale
  // keeps the two tweens from working against each other.
  engine::KillTweens(model);
  model->SetLocalScale(initScale);
  // Copies the model and its scale, since a new stage may have replaced the members by the time
  // this runs.
  Tween::Scale(model, initScale * kFlinchScale, kFlinchSeconds).OnComplete([model, full = initScale] {
    Tween::Scale(model, full, kFlinchSeconds);
  });
}

void Src_BrokeFurniture::GiveWay() {
  std::vector<Ref<Src_BaseRoleControl>> hitters;
  for (const auto& [role, swinging] : m_curRoleDic) hitters.push_back(role);
  // Cleared before the step is told. The step asks which pieces a role can still hit, and with its
  // entry left here the role would stay at this broken piece. The routine that dealt the last hit
  // ends by itself at its next check.
  m_curRoleDic.clear();
  m_step->OneBrokeComplete(Object(), hitters, roomId);
  Object()->SetActive(false);
}
