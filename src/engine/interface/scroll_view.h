#pragma once

#include "engine/interface/pointer.h"
#include "engine/interface/rectangle.h"

namespace engine {

// Lets a finger or the wheel scroll `content` within its own rectangle. The content glides on, and springs
// back at the ends. Other handlers on the same object get the drags too.
class ScrollView : public Component, public PointerHandler {
 public:
  Ref<Rectangle> content;  // a child; if null, the first child
  bool horizontal = false;
  bool vertical = true;

  // 0 to 1 on each axis; (0, 0) shows the content's lower left, so the top of a list is y = 1.
  Vec2 NormalizedPosition();
  void SetNormalizedPosition(Vec2 position);
  void StopMovement() { velocity_ = {}; }
  bool Catch();  // stops the content; returns false if it hardly moved

  bool Handles(PointerEventKind kind) const override;
  void OnPointer(const PointerEvent& event) override;
  static void Describe(Type<ScrollView>& type);
  void OnLateFrame() override;
  void OnDisable() override;

 private:
  Rectangle* Content();  // sets `content` if it is null, so call this before Range and MoveTo
  Rect Range();          // limits of the content's local position
  Vec2 Axes() const { return {horizontal ? 1 : 0, vertical ? 1 : 0}; }
  void MoveTo(Vec2 position);

  bool isDragging_ = false;
  int pointerId_ = 0;
  Vec2 grip_{};  // from the finger to the content
  Vec2 lastPosition_{};
  Vec2 velocity_{};
};

}  // namespace engine
