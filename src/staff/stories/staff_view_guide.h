#pragma once

#include <functional>
#include <optional>

#include "framework/engine_names.h"

namespace engine {
class Button;
class PointerEntries;
}  // namespace engine

// The finger that points at what to tap next. The control to tap, even one in the 3D world, is moved into the
// guide, and put back afterwards. A new guide ends the previous one.
class StaffView_Guide : public Component {
 public:
  using Action = std::function<void()>;

  Ref<SceneObject> maskObj;
  Ref<SceneObject> fingerGuideObj;
  Ref<SceneObject> obj_cicle, obj_finger;

  static Ref<StaffView_Guide> Instance();  // created on first use
  static Ref<StaffView_Guide> Shown();     // null while nothing is pointed at

  // `cbk` runs when the guide ends, after the control's own listeners.
  StaffView_Guide* ShowForceGuide(Ref<SceneObject> btnObj, Action cbk = {});  // nothing else can be tapped
  StaffView_Guide* ShowWeakGuide(Ref<SceneObject> btnObj, Action cbk = {});
  StaffView_Guide* ShowWeakGuide(Vec3 worldPos);          // a position on the canvas
  StaffView_Guide* PointAt(SceneObject* control);         // a weak guide that leaves the control where it is
  StaffView_Guide* SetAutoEndGuide(bool isAutoEndGuide);  // if false, a tap only hides the finger
  void SetGuidePosition(Vec3 uiPos);  // in the 3D world if the control came from there, else on the canvas
  void ExitGuide();

  SceneObject* Control() const;  // the part that takes the tap; null if the finger only points at a position

  static void Describe(Type<StaffView_Guide>& type);
  void OnLateFrame() override;

 private:
  // A guided control, and what it takes to put it back.
  struct Lifted {
    Ref<SceneObject> btn_obj;
    Ref<SceneObject> originParent;
    Vec3 originPos{}, originScale{};
    // Set only for controls in a view. It is relative to the anchor, so it stays right if the screen is
    // resized during the guide.
    std::optional<Vec2> originAnchored;
    int originSiblingIndex = 0;
    int originLayer = 0;
    Ref<engine::Button> button;
    Ref<engine::PointerEntries> entries;
    int u_action = 0, u_entry = 0;

    Vec3 Home() const;
  };

  static inline PerRun<Ref<StaffView_Guide>> _instance;

  void ShowFinger(bool withMask);
  void Lift(Ref<SceneObject> control, bool withMask, Action cbk);
  void PutBack(const Lifted& lifted);
  void OnTap();
  void Follow();
  void Encircle(SceneObject* area);

  std::optional<Lifted> lifted_;
  Ref<SceneObject> pointedAt_;
  Action _cbk;
  bool isGuiding = false;
  bool _isAutoEndGuide = true;
};
