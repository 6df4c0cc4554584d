#pragma once

#include "engine/interface/pointer.h"
#include "framework/vela/drag/drag_common.h"

namespace Vela::Click {

// Events sent through EventUtil, with the object and the pointer event as arguments.
struct ClickEventType {
  static constexpr char ClickDown[] = "Click_Down", ClickUp[] = "Click_Up", ClickSuccess[] = "Click_Success";
};

struct ClickThresholds {
  float moveOffset = 0.2f;  // how far a tap may move, as a squared distance in the world
  bool useDragUp = true;
  float successOffset = 0.5f;  // how far up a drag must go to count as a success
};

class Vela_ClickData : public Drag::CommonSettings<Vela_ClickData>, public ClickThresholds {
 public:
  static void Describe(Type<Vela_ClickData>& type);
};

// Reports each touch of its collider through EventUtil and EventSystem. A tap or an upward drag is a success.
class Vela_BaseClickObj : public Component, public ClickThresholds {
 public:
  bool useCommonConf = true;
  Ref<SceneObject> handleObj;  // null: its own object

  static void Describe(Type<Vela_BaseClickObj>& type);
  void OnStart() override;

 protected:
  virtual void OnBeginDragDelegate(const engine::PointerEvent& pointer);
  virtual void OnDragDelegate(const engine::PointerEvent& pointer);
  virtual void OnEndDragDelegate(const engine::PointerEvent& pointer);

 private:
  Vec3 WayOf(const engine::PointerEvent& pointer) const;  // the finger's movement so far, in world units
  void Judge(bool isSuccess, const engine::PointerEvent& pointer);
  void Tell(const char* name, const char* descriptor, const engine::PointerEvent& pointer) const;

  Vec3 downPos{}, disScreenPos{};
  bool isUp = false;  // the result of this touch has been reported
};

}  // namespace Vela::Click
