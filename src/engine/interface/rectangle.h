#pragma once

#include <memory>

#include "engine/assets/json.h"
#include "engine/scene/scene_object.h"

namespace engine {

// The screen that views are laid out for, in canvas units.
inline constexpr Vec2 kDesignScreen{1080, 1920};

struct Rect {
  Vec2 min{}, max{};

  static Rect Around(Vec2 centre, Vec2 size) { return {centre - size * 0.5f, centre + size * 0.5f}; }
  Vec2 Size() const { return max - min; }
  Vec2 Centre() const { return (min + max) * 0.5f; }
  Vec2 At(Vec2 share) const { return min + Size() * share; }
  bool Contains(Vec2 p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y; }
  bool operator==(const Rect&) const = default;
};

// The extent of an interface node, in canvas units, y up. Its pivot is at the object's local position: to
// move, turn or scale it, change the object. When the parent's rectangle changes, the corners keep their
// distance from the anchors. With a new parent, the node keeps its size, unless it filled the old one.
class Rectangle : public Component {
 public:
  Vec2 Size();
  Rect Local();  // relative to the pivot
  void SetSize(Vec2 size);

  // Fractions of the parent's rectangle, from its lower left. Setting them doesn't move the rectangle.
  Vec2 AnchorMin() const { return anchorMin_; }
  Vec2 AnchorMax() const { return anchorMax_; }
  void SetAnchors(Vec2 min, Vec2 max);
  Vec2 Pivot() const { return pivot_; }  // fraction of its own rectangle

  Vec2 AnchoredPosition();  // from the anchors to the pivot
  void SetAnchoredPosition(Vec2 position);
  Vec2 OffsetMin();  // from the lower left anchor to the lower left corner
  Vec2 OffsetMax();
  void SetOffsets(Vec2 min, Vec2 max);
  void FillParent();

  void Fit();  // adapts to changes in the parent's rectangle; the functions above do this themselves

  static void Describe(Type<Rectangle>& type);
  void OnEnable() override { Fit(); }
  void OnCopied(const Component& original) override;

 private:
  friend class ElementReader;
  friend class CanvasWalk;

  Rect Box() const { return {-size_ * pivot_, size_ * (1.0f - pivot_)}; }
  Vec2 AnchorPoint() const { return frame_.At(glm::mix(anchorMin_, anchorMax_, pivot_)); }
  Rect FrameIn(const Rectangle& parent) const;
  void FitTo(Rectangle* parent);
  void Put(Vec2 position, Vec2 size);

  Vec2 anchorMin_{0.5f}, anchorMax_{0.5f}, pivot_{0.5f}, size_{100};
  Rect frame_ = Rect::Around({}, kDesignScreen);  // the parent's rectangle when this one was last fitted
  Ref<Rectangle> fittedTo_;
  Rect margins_{};         // if it is stretched, the distance from its anchors to the screen's edges
  Vec2 bleeds_{};          // 1 on an axis where it extends beyond the safe area
  bool isScreen_ = false;  // in its file, children are placed from the top left of the design screen
  bool isPart_ = false;    // created for a widget, so not in the view file
  std::shared_ptr<const Json> source_;  // its element in the file, for other files that change parts of it
};

}  // namespace engine
