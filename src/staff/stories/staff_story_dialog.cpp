#include "staff/stories/staff_story_dialog.h"

#include "engine/cameras/virtual_camera.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_scene.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/people/staff_ai_move.h"
#include "staff/people/staff_animator_controller.h"
#include "staff/people/staff_pet_ctr.h"
#include "staff/people/staff_role_logic.h"
#include "staff/stories/staff_view_dialog.h"

namespace {

using Cameras = StaffVirtualCameraManager;

constexpr Vec3 kOverHead{0, 2, 0};

struct View {
  Vec3 lens;    // the camera's offset from the speaker
  float above;  // how far above the speaker's eyes the camera aims
  float fieldOfView, fillsTall;
};
// Outdoors the camera is lower and nearer, to show more of the faces and the sky, and less of the roof and
// the road.
constexpr View kOutOfDoors{{0.2f, 0.35f, -5.8f}, 0.75f, 45, 0.95f};
constexpr View kBetweenWalls{{0, 4.3f, -6.5f}, 0.5f, 40, 0.8f};
constexpr float kDoorstep = 0.3f;
constexpr float kWithinEarshot = 2.6f;
constexpr float kWidestTalk = 2.1f;                   // for wider groups the camera draws back
constexpr float kHalfBody = 0.45f, kHalfDog = 0.35f;  // half their widths, with a little margin

void SetTalking(const SceneObject* speaker, bool talks) {
  if (!speaker) return;
  // A disabled walker doesn't control the animation, so the animator is set directly.
  if (auto* walker = speaker->GetInChildren<StaffAIMove>(); walker && walker->IsEnabled()) {
    walker->IsTalk = talks;
  } else if (auto* animation = speaker->GetInChildren<StaffAnimatorController>()) {
    animation->ChangeState(talks ? ERoleAniStatus::Talk : ERoleAniStatus::Idle, 1);
  }
}

// How far the actors extend to the left and right of the speaker, along the street.
std::pair<float, float> Reach(std::initializer_list<const SceneObject*> actors, const SceneObject* speaker) {
  float left = -kHalfBody, right = kHalfBody;
  for (const SceneObject* actor : actors) {
    if (!actor || !actor->IsActive()) continue;
    const float offset = actor->Position().x - speaker->Position().x;
    if (std::abs(offset) > kWithinEarshot) continue;
    const float half = actor->Get<StaffPetCtr>() ? kHalfDog : kHalfBody;
    left = std::min(left, offset - half);
    right = std::max(right, offset + half);
  }
  return {left, right};
}

// Points the camera at the speaker, or a little to the side if others would otherwise be out of view.
void Film(const SceneObject* speaker, std::initializer_list<const SceneObject*> actors) {
  const auto [left, right] = Reach(actors, speaker);
  const View& view = StaffStoryDialog::IsOutOfDoors(speaker->Position()) ? kOutOfDoors : kBetweenWalls;
  const float distance = std::max(1.f, (right - left) / kWidestTalk);
  engine::VirtualCamera& lens = *StaffManager::Instance()->roleLogic->vcam_dialog;
  lens.offset = view.lens * distance;
  lens.fieldOfView = view.fieldOfView;
  lens.fillsTall = view.fillsTall;
  lens.lookOffset = kUp * view.above * distance;

  const float middle = (left + right) / 2;
  const float room = std::max(0.f, lens.HalfWidthAt(Length(lens.offset)) - (right - left) / 2);
  const float eyeHeight = StaffManager::Instance()->roleLogic->vcam_move->follow->LocalPosition().y;
  const Vec3 aim(std::clamp(0.f, middle - room, middle + room), eyeHeight, 0);
  Cameras::ActiveStaffDialogLookAtObject(speaker->Position() + aim, {});
}

}  // namespace

bool StaffStoryDialog::IsOutOfDoors(Vec3 point) {
  const SceneObject* house = StaffManager::Instance()->curStaffScene->houseTrans;
  return point.z < house->NeedInChildren("Door")->Position().z - kDoorstep;
}

void StaffStoryDialog::CutTo(SceneObject* major, SceneObject* npc) {
  Film(major, {major, npc});
  Cameras::ChangeVcamCatTime({.style = engine::BlendStyle::Cut, .seconds = 0});
}

void StaffStoryDialog::Dialog(SceneObject* major, SceneObject* npc, StoryLines dialogList, int index,
                              Action cbk) {
  Dialog_3role(major, nullptr, npc, std::move(dialogList), index, std::move(cbk));
}

void StaffStoryDialog::Dialog_3role(SceneObject* major, SceneObject* companion, SceneObject* npc,
                                    StoryLines dialogList, int index, Action cbk) {
  if (index >= std::ssize(dialogList)) {
    Cameras::UnActiveStaffDialogVcam({});
    if (cbk) cbk();
    return;
  }
  const SStoryDialog& line = dialogList.at(index);
  const Ref<SceneObject> speaker = line.role == EStoryRole::Major ? major
                                   : line.role == EStoryRole::NPC ? npc
                                                                  : companion;
  const auto next = [=, major = Ref(major), companion = Ref(companion), npc = Ref(npc)] {
    SetTalking(speaker, false);
    Dialog_3role(major, companion, npc, dialogList, index + 1, cbk);
  };
  if (!speaker) return next();

  SetTalking(speaker, true);
  StaffView_Dialog::Instance()->Show(line.Content, speaker, kOverHead, next);
  Film(speaker, {major, companion, npc});
}

void StaffStoryDialog::Dialog(SceneObject* role, std::string str, Action cbk) {
  StaffView_Dialog::Instance()->Show(std::move(str), role, kOverHead, std::move(cbk));
}

void StaffStoryDialog::KeepCamera() {
  const engine::VirtualCamera& lens = *StaffManager::Instance()->roleLogic->vcam_dialog;
  Cameras::ActiveStaffDialogLookAtObject(lens.lookAt->Position(), {});
}

void StaffStoryDialog::HideDialog() { StaffView_Dialog::Instance()->HideFromAni(); }
