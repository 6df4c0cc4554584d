/*
 * Keeps a worker's pile of boxes and animates how they get there. Fetch and DropIn hang the box in
 * its final place and enter it in the pile before the flight or the fall is over, so the next box
 * already finds its right index. TakeTop and InitTilesToRoleOrCart cut short the animation that a
 * box may still be in.
 */
#include "level/work/place_furniture/box_carrier.h"

#include "engine/graphics/renderer.h"
#include "engine/routines/tween.h"
#include "level/play_manager.h"
#include "level/roles/move_to_target.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_base_role_control.h"
#include "level/views/view_game_ui.h"

using engine::MeshRenderer;
using engine::Tween;

namespace {

// How far in front of the hand point a worker on foot holds the pile, as a share of a box's width.
constexpr float kAheadWhenTaken = 0.25f;
constexpr float kAheadWhenHungAgain = 0.5f;

constexpr float kArrivalDistance = 1;
constexpr float kHopHeight = 0.35f;  // the height of the hop at the end of the flight
constexpr float kHopSeconds = 0.18f;

constexpr float kDropHeight = 3;
constexpr float kDropSeconds = 0.1f;
constexpr float kDropInterval = 0.03f;
constexpr float kDropHaste = 0.1f;  // shortens the wait for each further box

constexpr Color BaseColor{0.67f, 0.67f, 0.67f, 1};
constexpr float intensityValue = 5;    // the flash peaks at 2 to this power
constexpr float kFlashSeconds = 0.4f;  // seconds to light up; fading takes as long

// Lights the box up, then calls itself once more to fade; the fade has `to` below `from`, which
// ends the chain. Strength 5 multiplies BaseColor by 32 and strength 0 by 1, so BaseColor remains
// as the emission afterwards.
void Flash(MeshRenderer* box, float from, float to) {
  const auto glow = [box](float strength) {
    const float factor = std::exp2(strength);
    box->OwnMaterial()->SetColour("_EmissionColor", {BaseColor.r * factor, BaseColor.g * factor,
                                                     BaseColor.b * factor, BaseColor.a * factor});
  };
  const Tween tween = Tween::Float(box, [from] { return from; }, glow, to, kFlashSeconds);
  if (to > from) tween.OnComplete([box] { Flash(box, intensityValue, 0); });
}

void ChangeEmissionColor(const SceneObject* obj_onhand) {
  Flash(obj_onhand->NeedInChildren<MeshRenderer>(true), 0, intensityValue);
}

}  // namespace

bool BoxCarrier::IsFull() const { return role->capacity <= HeldCount(); }

void BoxCarrier::Hang(SceneObject* box, int index, float aheadShare) const {
  box->SetParent(role->roleToolsField->handParentTrans, /*keepWorld=*/false);
  const MeshRenderer* renderer = box->NeedInChildren<MeshRenderer>(true);
  // Boxes are stacked by their own height, which presumes equal ones: with a height of 0.4, the
  // box at index 2 hangs at 0.8.
  const Vec3 size = renderer->GetMesh()->LocalBounds().Size() * box->LocalScale();
  const float ahead = role->roleModel == ERoleModelType::ToolCart ? 0 : size.x * aheadShare;
  box->SetLocalPosition({0, size.y * index, ahead});
  box->SetLocalRotation(kNoRotation);
}

void BoxCarrier::Fetch(SceneObject* box, float flightSpeed, std::function<void()> arrived) {
  // Copied before Hang, which takes the box away from the place where the flight has to begin.
  const Ref<SceneObject> copy =
      Copy(box, role->roleToolsField->handParentTrans, box->Position(), box->Rotation());
  Hang(box, HeldCount(), kAheadWhenTaken);
  box->SetActive(false);
  boxes_.push_back({box, copy});

  copy->Add<MoveToTarget>()->StartMove(box, flightSpeed, kArrivalDistance, [copy, box, arrived] {
    // Read before SetPosition overwrites it: the box starts where the copy arrived and hops to
    // this place.
    const Vec3 place = box->LocalPosition();
    box->SetPosition(copy->Position());
    box->SetActive(true);
    Tween::LocalJump(box, place, kHopHeight, kHopSeconds);
    Destroy(copy);
    // Must not be empty, as calling an empty std::function throws.
    arrived();
  });
}

void BoxCarrier::DropIn(SceneObject* box, int numberInBatch) {
  Hang(box, HeldCount(), kAheadWhenTaken);
  boxes_.push_back({box, nullptr});
  const Vec3 place = box->LocalPosition();
  box->SetLocalPosition(place + kUp * kDropHeight);
  box->SetActive(false);
  // Box 0 falls at once, box 5 after 0.1 s and box 20 after 0.2 s. The wait stays below 0.3 s
  // however large the batch is.
  Tween::Timer(box, numberInBatch * kDropInterval / (numberInBatch * kDropHaste + 1))
      .OnComplete([box, place] {
        box->SetActive(true);
        Tween::LocalMove(box, place, kDropSeconds);
      });
  ChangeEmissionColor(box);
}

SceneObject* BoxCarrier::TakeTop() {
  if (boxes_.empty()) return nullptr;
  const Box top = boxes_.back();
  boxes_.pop_back();
  // The box may be taken in mid-flight. Its copy goes together with the mover on it, the tweens
  // must not move the box any further, and the box itself may still be hidden.
  DestroyNow(top.flyingCopy.Get());
  engine::KillTweens(top.object.Get());
  top.object->SetActive(true);
  return top.object;
}

void BoxCarrier::InitTilesToRoleOrCart() {
  for (int i = 0; i < HeldCount(); ++i) {
    const auto& [box, flyingCopy] = boxes_[i];
    DestroyNow(flyingCopy.Get());
    engine::KillTweens(box.Get());
    Hang(box, i, kAheadWhenHungAgain);
    box->SetActive(true);
  }
}

// Goes through TakeTop, so that a box's copy and tweens are gone before the box is destroyed.
void BoxCarrier::Clear() {
  while (SceneObject* box = TakeTop()) Destroy(box);
}

void BoxCarrier::RefreshRoleHeadInfo() {
  if (!role->IsLevelPlayer()) return;
  View_GameUI& hud = *PlayManager::instance->gameUI;
  if (IsFull()) {
    hud.ShowRoleHeadInfo();
  } else {
    hud.HideRoleHeadInfo();
  }
}
