/*
 * Builds a body for each role when the wardrobe opens, shows the one being dressed and destroys
 * them all when it closes. Show calls Init, which fills _generatorDic with copies of a template
 * and picks curRoleId. Body() looks that id up in the map, so it may be called only between Init
 * and Clear. While the body is active, OnFrame turns finger movement into horizontalValue, which
 * Turn applies as yaw and Coast brings down to zero after the release.
 */
#include "staff/wardrobe/staff_change_skin_stage.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "characters/staff_role_generator.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/catch_up.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/routines/tween.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "state/save/equipment_manager.h"
#include "state/save/staff_save_data.h"

namespace {

using engine::Animator;
using engine::Input;

constexpr char kController[] = "Assets/Arts/Animator/打工人_meta通用_{0}.controller";
constexpr int kMasterId = 0;
constexpr int kPoses = 3;
constexpr float kPoseSeconds = 10;
constexpr float kLongestCoastDegrees = 175;
constexpr float kShrinkSeconds = 0.2f;

}  // namespace

void StaffChangeSkinStage::Describe(Type<StaffChangeSkinStage>& type) {
  using Stage = StaffChangeSkinStage;
  type.Fields<&Stage::generatorTemplate, &Stage::rotateAngleSpeed, &Stage::attenuationSpeed,
              &Stage::skinVirtualCamera>();
}
DESCRIBED(StaffChangeSkinStage);

void StaffChangeSkinStage::Show() {
  Object()->SetActive(true);
  StaffVirtualCameraManager::ActiveStaffSkinVcam(skinVirtualCamera);
  Init();
}

void StaffChangeSkinStage::Hide() {
  // The house is too far away for a smooth camera move, so the camera must cut back to it. Other code may
  // have set a different blend since Show.
  if (Object()->IsActiveSelf())
    StaffVirtualCameraManager::ChangeVcamCatTime({.style = engine::BlendStyle::Cut, .seconds = 0});
  // Emptying the map also makes OnFrame idle and lets the next Init record initSkinRoleID again.
  Clear();
  Object()->SetActive(false);
}

void StaffChangeSkinStage::Clear() {
  for (const auto& [id, body] : _generatorDic) Destroy(body->Object());
  _generatorDic.clear();
}

void StaffChangeSkinStage::Init() {
  // Keeps the id from when the wardrobe opened, because Init runs again when the album closes. StaffManager
  // compares it to see whether the bodies must be swapped.
  if (_generatorDic.empty()) initSkinRoleID = EquipmentManager::Instance()->GetUsingSkinRoleID(kMasterId);
  Clear();
  // The template stands for no role, so it stays hidden; ShowBody decides which of its copies is
  // active.
  generatorTemplate->SetActive(false);
  CreateBody(kMasterId);
  for (int companion : StaffSaveData::RoleFriends()) CreateBody(companion);

  curRoleId = Msg_GreenholdToStaff::CurrentControlRoleID();
  // The controlled role may have no body here. The master's was created above, so falling back to
  // it keeps Body() valid.
  if (!_generatorDic.contains(curRoleId)) curRoleId = kMasterId;
  horizontalValue = 0;
  ShowBody();
}

void StaffChangeSkinStage::CreateBody(int roleId) {
  const Ref<SceneObject> object = Copy(generatorTemplate, Object());
  const Ref<StaffRoleGenerator> body = object->Need<StaffRoleGenerator>();
  _generatorDic[roleId] = body;
  body->Init(roleId, /*isShowDisplay=*/false, /*colourName=*/"");
  // Picked after Init, from the sex of the body: a male one gets 打工人_meta通用_男.controller.
  object->NeedChild(0)->Need<Animator>()->SetController(
      Res::Need<engine::AnimatorController>(FormatText(kController, body->sex == ESex::男 ? "男" : "女")));
}

void StaffChangeSkinStage::ShowBody() {
  for (const auto& [id, body] : _generatorDic) {
    // A shrink begun by HideBody may still be running and would work against the full scale set
    // next.
    engine::KillTweens(body->Object());
    body->Object()->SetLocalScale(kOne);
    body->Object()->SetActive(id == curRoleId);
  }
  // Makes Pose choose on the next frame. With the last name cleared, whatever it draws is played
  // on the new body.
  changeIdleTime = 0;
  lastAniName.clear();
}

void StaffChangeSkinStage::HideBody() {
  if (_generatorDic.empty()) return;  // the wardrobe is closed
  SceneObject* body = Body()->Object();
  engine::Tween::Scale(body, kZero, kShrinkSeconds).OnComplete([body] { body->SetActive(false); });
}

void StaffChangeSkinStage::ChangeNextRole() {
  // The map is sorted by id, so this steps to the next higher one and wraps round to the master:
  // with roles 0, 3 and 7 the order is 0, 3, 7, 0.
  const auto next = _generatorDic.upper_bound(curRoleId);
  curRoleId = next == _generatorDic.end() ? kMasterId : next->first;
  ShowBody();
  Body()->RefreshRoleSkin();
  Log("角色切换成功: ", curRoleId);
}

void StaffChangeSkinStage::ChangeEquipment(ESkinPart part, int itemId) {
  EquipmentManager::Instance()->EquipmenetSkin(curRoleId, itemId, part);
  Body()->ChangeEquipment(curRoleId, part, itemId);
  changeIdleTime = 0;
}

void StaffChangeSkinStage::ChangeControlRole(int roleId) {
  // An id without a body is ignored, and so is any id once Clear has run.
  if (_generatorDic.contains(roleId)) EquipmentManager::Instance()->SaveCurrentControlRoleID(roleId);
}

// Each frame

void StaffChangeSkinStage::OnFrame() {
  if (_generatorDic.empty()) return;
  if (Body()->Object()->IsActiveSelf()) {  // the body is hidden while the exchange is open
    if (Input::PointerHeld()) {
      FollowFinger();
    } else {
      Coast();
    }
    Turn();
    Pose();
  }
  // Updated even while the body is hidden, so that its return doesn't turn the movement made in
  // the meantime into one big jump.
  lastOperatePos = Input::PointerPosition();
}

void StaffChangeSkinStage::FollowFinger() {
  if (engine::IsCatchingUp()) return;  // only the first game frame of a drawn frame gets new input
  // Spreads the movement over the game frames of one drawn frame. With two of them and 20 units
  // moved, the share is 0.5 and each frame turns by 10 units; the second returns above and keeps
  // the value.
  const float share = Time::UnscaledFrameSeconds() / Time::DrawnFrameSeconds();
  const float units = (lastOperatePos.x - Input::PointerPosition().x) / Ref(UI::canvas())->ScaleFactor();
  // On the frame of the press, lastOperatePos is still from before the touch, so the difference
  // would not be a drag.
  horizontalValue = Input::PointerPressed() ? 0 : units * share;
  dirFloat = 0;
}

void StaffChangeSkinStage::Coast() {
  const float yaw = Body()->Object()->LocalEuler().y;
  if (dirFloat == 0) {
    dirFloat = horizontalValue > 0 ? 1 : -1;
    curAttenuationSpeed = attenuationSpeed;
    originAngle = yaw;
  }
  // The loss itself grows while the body coasts. With attenuationSpeed 1 and frames of 1/60 s, a
  // value of 10 drops by 1.017, then by 1.033, and so on.
  curAttenuationSpeed += Time::FrameSeconds() * attenuationSpeed;
  horizontalValue -= dirFloat * curAttenuationSpeed;
  // A product of zero or less means that the value has used up its speed or changed sign. This
  // also keeps a resting body still: 0 gets direction -1, is pushed above zero and is reset here.
  if (horizontalValue * dirFloat <= 0 || std::abs(originAngle - yaw) >= kLongestCoastDegrees)
    horizontalValue = 0;
}

void StaffChangeSkinStage::Turn() {
  if (horizontalValue == 0) return;
  SceneObject* body = Body()->Object();
  body->SetLocalEuler(body->LocalEuler() + kUp * (horizontalValue * rotateAngleSpeed * Time::FrameSeconds()));
}

void StaffChangeSkinStage::Pose() {
  changeIdleTime -= Time::FrameSeconds();
  if (changeIdleTime > 0) return;
  changeIdleTime = kPoseSeconds;
  const std::string pose = FormatText("idle_change_skin_{0}", Random::Range(1, kPoses + 1));
  // Drawing the same pose again lets it run for another ten seconds instead of restarting it.
  if (pose == lastAniName) return;
  lastAniName = pose;
  Tools::PlayTriggerAni(Body()->NeedInChildren<Animator>(), pose);
}
