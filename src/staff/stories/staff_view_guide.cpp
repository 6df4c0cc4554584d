/*
 * Points a finger and a ring at what the player should tap, with or without a mask over the rest.
 * Lift moves the control into fingerGuideObj and records in lifted_ how to undo that, while
 * PointAt leaves the control in place and only remembers it. OnLateFrame then keeps the guide
 * where the control belongs, or ends it if a lifted control is lost. Each way of starting first
 * ends the running guide through ExitGuide, which puts the control back, hides the guide and calls
 * back last.
 */
#include "staff/stories/staff_view_guide.h"

#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/keep_on_screen.h"
#include "engine/interface/rectangle.h"
#include "framework/tag_layer.h"
#include "framework/tessel/ui.h"

namespace {

using engine::Rectangle;

constexpr char kView[] = "Assets/GameStaff/Prefab/UI/StaffView_Guide.prefab";
constexpr Vec2 kRingRoom{40, 40};
constexpr Vec2 kPlainRing{180, 180};
constexpr float kHandRoom = 200;           // space that the hand needs to the right of a control's centre
constexpr Vec2 kTouchedAt{0.22f, -0.06f};  // the finger's offset, as a fraction of the ring's size

bool IsInAView(Ref<SceneObject> node) { return node->IsWithin(UI::container()); }

}  // namespace

void StaffView_Guide::Describe(Type<StaffView_Guide>& type) {
  type.Fields<&StaffView_Guide::maskObj, &StaffView_Guide::fingerGuideObj>();
}
DESCRIBED(StaffView_Guide);

Ref<StaffView_Guide> StaffView_Guide::Instance() {
  if (!*_instance) {
    StaffView_Guide* view = UI::NeedView<StaffView_Guide>(kView, UI::Layer::top);
    // Puts the guide behind the transition between scenes, if that is open.
    view->Object()->SetIndex(view->Object()->Parent()->ChildCount() - 2);
    // The ring and the finger aren't among the described fields, so they are looked up by name.
    view->obj_cicle = view->Object()->NeedInChildren("cicle");
    view->obj_finger = view->Object()->NeedInChildren("finger");
    _instance = view;
  }
  return *_instance;
}

Ref<StaffView_Guide> StaffView_Guide::Shown() {
  return *_instance && (*_instance)->isGuiding ? _instance->Get() : nullptr;
}

// Showing

StaffView_Guide* StaffView_Guide::ShowForceGuide(Ref<SceneObject> btnObj, Action cbk) {
  Lift(btnObj, true, std::move(cbk));
  return this;
}

StaffView_Guide* StaffView_Guide::ShowWeakGuide(Ref<SceneObject> btnObj, Action cbk) {
  Lift(btnObj, false, std::move(cbk));
  return this;
}

StaffView_Guide* StaffView_Guide::ShowWeakGuide(Vec3 worldPos) {
  // Comes first because it ends the previous guide. With lifted_ empty, SetGuidePosition takes
  // worldPos as a canvas position without converting it.
  ShowFinger(false);
  SetGuidePosition(worldPos);
  Encircle(nullptr);
  return this;
}

StaffView_Guide* StaffView_Guide::PointAt(SceneObject* control) {
  ShowFinger(false);
  // Set after ShowFinger, since ending the previous guide clears it.
  pointedAt_ = control;
  Follow();
  return this;
}

StaffView_Guide* StaffView_Guide::SetAutoEndGuide(bool isAutoEndGuide) {
  // Call this after starting the guide, because ShowFinger sets the flag back to true.
  _isAutoEndGuide = isAutoEndGuide;
  return this;
}

void StaffView_Guide::ShowFinger(bool withMask) {
  while (isGuiding) ExitGuide();  // its callback may start another guide
  isGuiding = _isAutoEndGuide = true;
  maskObj->SetActive(withMask);
  for (const Ref<SceneObject> part : {fingerGuideObj, obj_cicle, obj_finger}) part->SetActive(true);
}

void StaffView_Guide::Lift(Ref<SceneObject> btnObj, bool withMask, Action cbk) {
  while (isGuiding) ExitGuide();  // first, as its callback may change the control
  btnObj->SetActive(true);        // throws for null, before the mask blocks the screen
  ShowFinger(withMask);
  _cbk = std::move(cbk);
  Rectangle* box = IsInAView(btnObj) ? btnObj->Get<Rectangle>() : nullptr;
  const auto anchored = box ? std::optional(box->AnchoredPosition()) : std::nullopt;
  // Records everything before the move below changes it.
  Lifted& lifted = lifted_.emplace(Lifted{.btn_obj = btnObj,
                                          .originParent = btnObj->Parent(),
                                          .originPos = btnObj->LocalPosition(),
                                          .originScale = btnObj->LocalScale(),
                                          .originAnchored = anchored,
                                          .originSiblingIndex = btnObj->Index(),
                                          .originLayer = btnObj->Layer()});
  btnObj->SetParent(fingerGuideObj);
  // A lower index lies further back, so the ring and the finger stay in front of the control.
  btnObj->SetIndex(0);
  btnObj->SetLayerOfSubtree(TagLayer::layer_UI());
  // The control sits at the guide's origin, so moving fingerGuideObj carries it along.
  btnObj->SetLocalPosition(kZero);

  lifted.button = btnObj->GetInChildren<engine::Button>();
  lifted.entries = btnObj->GetInChildren<engine::PointerEntries>();
  if (lifted.button) lifted.u_action = lifted.button->AddListener([this] { OnTap(); });
  if (lifted.entries) {
    lifted.u_entry = lifted.entries->Add(engine::PointerEventKind::Click,
                                         [this](const engine::PointerEvent&) { OnTap(); });
  }
  Follow();
}

// Following the control

Vec3 StaffView_Guide::Lifted::Home() const {
  // Works out where the control would be now under its old parent, so the guide keeps up if that
  // parent moves or is resized.
  Rectangle* frame = originParent->Get<Rectangle>();
  if (!frame || !originAnchored) return originParent->ToWorld(originPos);
  const Rectangle& box = *btn_obj->Need<Rectangle>();
  // Finds the point that the anchored position is relative to. With anchors at 0 and 1 and a pivot
  // of 0.25, it lies a quarter of the way along the frame.
  const Vec2 anchor = frame->Local().At(glm::mix(box.AnchorMin(), box.AnchorMax(), box.Pivot()));
  return originParent->ToWorld({anchor + *originAnchored, 0});
}

void StaffView_Guide::OnLateFrame() {
  // A guide whose control was destroyed or hidden could not be tapped any more, and its mask would
  // stay up.
  const bool isLost = lifted_ && !(lifted_->originParent && lifted_->btn_obj && lifted_->btn_obj->IsActive());
  if (isLost) {
    ExitGuide();
  } else {
    Follow();
  }
}

SceneObject* StaffView_Guide::Control() const {
  // Prefers the button inside the control, so the ring fits the part that takes the tap and not a
  // larger object around it.
  if (!lifted_) return pointedAt_;
  if (lifted_->button) return lifted_->button->Object();
  return lifted_->entries ? lifted_->entries->Object() : lifted_->btn_obj.Get();
}

void StaffView_Guide::Follow() {
  // A guide at a bare position has nothing to follow and stays where it was put.
  if (!Control()) return;
  // A lifted control moves with the guide, so its own position would only lead back to the guide.
  // Home gives the place it came from.
  SetGuidePosition(lifted_ ? lifted_->Home() : pointedAt_->Position());
  Encircle(Control());
}

void StaffView_Guide::SetGuidePosition(Vec3 uiPos) {
  // Asks about the old parent, because the control itself is inside the guide by now.
  if (lifted_ && !IsInAView(lifted_->originParent)) uiPos = UI::WorldPosConvertToScreenPos(uiPos);
  fingerGuideObj->SetPosition({uiPos.x, uiPos.y, fingerGuideObj->Position().z});
}

// Puts the ring around the control that takes the tap, and the finger on it.
void StaffView_Guide::Encircle(SceneObject* area) {
  Vec2 middle{}, size = kPlainRing;
  // Brings two opposite corners into the guide's space. Corners at (-60, -20) and (60, 20) give a
  // middle of (0, 0) and, with the room added, a ring of 160 by 80.
  if (Rectangle* box = area ? area->Get<Rectangle>() : nullptr) {
    const engine::Rect seen = box->Local();
    const Vec2 from(fingerGuideObj->ToLocal(area->ToWorld({seen.min, 0})));
    const Vec2 to(fingerGuideObj->ToLocal(area->ToWorld({seen.max, 0})));
    const auto* kept = area->Get<engine::KeepOnScreen>();
    middle = (from + to) / 2.f + (kept ? kept->Shift() : Vec2(0));
    size = glm::abs(to - from) + kRingRoom;
  }
  obj_cicle->SetLocalPosition({middle, 0});
  obj_cicle->Need<Rectangle>()->SetSize(size);

  const float fromMiddle = Object()->ToLocal(obj_cicle->Position()).x;
  // With the right edge at 360, a ring centred at 200 needs 400 and mirrors the hand, while one at
  // 160 needs exactly 360 and doesn't.
  const float side = fromMiddle + kHandRoom > Need<Rectangle>()->Local().max.x ? -1 : 1;  // mirrors the hand
  // On the plain ring of 180 by 180 the offset is (39.6, -10.8), or (-39.6, -10.8) when mirrored.
  obj_finger->SetLocalPosition({middle + size * kTouchedAt * Vec2(side, 1), 0});
  obj_finger->SetLocalScale({side, 1, 1});
}

// Ending

void StaffView_Guide::OnTap() {
  Log("引导中点击了按钮");
  if (_isAutoEndGuide) return ExitGuide();
  // The guide goes on: the control stays lifted and the callback waits until ExitGuide is called.
  // fingerGuideObj stays active because the control is inside it.
  for (const Ref<SceneObject> part : {maskObj, obj_cicle, obj_finger}) part->SetActive(false);
}

void StaffView_Guide::ExitGuide() {
  isGuiding = false;
  pointedAt_ = nullptr;
  if (const std::optional<Lifted> lifted = std::exchange(lifted_, {})) PutBack(*lifted);
  fingerGuideObj->SetActive(false);
  maskObj->SetActive(false);
  if (const Action cbk = std::exchange(_cbk, nullptr)) cbk();  // last: it may begin the next guide
}

void StaffView_Guide::PutBack(const Lifted& lifted) {
  if (lifted.button) lifted.button->RemoveListener(lifted.u_action);
  if (lifted.entries) lifted.entries->Remove(lifted.u_entry);
  const Ref<SceneObject> control = lifted.btn_obj;
  if (!control || !lifted.originParent) return Destroy(control);  // the control or its old parent is gone

  control->SetLayerOfSubtree(lifted.originLayer);
  control->SetParent(lifted.originParent, /*keepWorld=*/false);
  control->SetLocalPosition(lifted.originPos);
  control->SetLocalScale(lifted.originScale);
  control->SetIndex(lifted.originSiblingIndex);
  // Comes after the local position, so the anchored one decides if the parent was resized
  // meanwhile.
  if (lifted.originAnchored) control->Need<Rectangle>()->SetAnchoredPosition(*lifted.originAnchored);
}
