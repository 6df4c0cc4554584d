/*
 * Keeps a node's position and size in step with its parent's rectangle. Fit works down from the
 * topmost rectangle in the unbroken chain of parents, FitTo compares the parent's present frame
 * with the stored frame_, and Put writes the new placement and refits the children. The accessors
 * and setters call Fit first, so they work on up-to-date values.
 */
#include "engine/interface/rectangle.h"

#include "engine/assets/describe.h"

namespace engine {

Vec2 Rectangle::Size() {
  Fit();
  return size_;
}

Rect Rectangle::Local() {
  Fit();
  return Box();
}

void Rectangle::SetSize(Vec2 size) {
  Fit();
  if (size != size_) Put(Object()->LocalPosition(), size);
}

void Rectangle::SetAnchors(Vec2 min, Vec2 max) {
  // A pending change of the parent must still be applied with the old anchors.
  Fit();
  anchorMin_ = min;
  anchorMax_ = max;
}

Vec2 Rectangle::AnchoredPosition() {
  Fit();
  return Vec2(Object()->LocalPosition()) - AnchorPoint();
}

void Rectangle::SetAnchoredPosition(Vec2 position) {
  Fit();
  Object()->SetLocalPosition(Vec3(AnchorPoint() + position, Object()->LocalPosition().z));
}

Vec2 Rectangle::OffsetMin() {
  Fit();
  return Vec2(Object()->LocalPosition()) + Box().min - frame_.At(anchorMin_);
}

Vec2 Rectangle::OffsetMax() {
  Fit();
  return Vec2(Object()->LocalPosition()) + Box().max - frame_.At(anchorMax_);
}

void Rectangle::SetOffsets(Vec2 min, Vec2 max) {
  Fit();
  const Rect wanted{frame_.At(anchorMin_) + min, frame_.At(anchorMax_) + max};
  Put(wanted.At(pivot_), wanted.Size());
}

void Rectangle::FillParent() {
  SetAnchors(Vec2(0), Vec2(1));
  SetOffsets({}, {});
}

void Rectangle::Fit() {
  const SceneObject* above = Object()->Parent();
  Rectangle* parent = above ? above->Get<Rectangle>() : nullptr;
  if (parent) parent->Fit();
  FitTo(parent);
}

Rect Rectangle::FrameIn(const Rectangle& parent) const {
  const Rect box = parent.Box();
  return {box.min - parent.margins_.min * bleeds_, box.max + parent.margins_.max * bleeds_};
}

void Rectangle::FitTo(Rectangle* parent) {
  const bool wasMoved = fittedTo_ && fittedTo_ != parent;
  fittedTo_ = parent;
  if (!parent) return;
  const Rect frame = FrameIn(*parent);
  if (frame == frame_) return;

  // Judged by the old frame, so this and oldAnchor must be worked out before frame_ is replaced.
  const bool fillsParent =
      anchorMin_ == Vec2(0) && anchorMax_ == Vec2(1) && Distance(size_, frame_.Size()) < 1;
  const Vec2 oldAnchor = AnchorPoint(), oldSize = frame_.Size();
  frame_ = frame;
  if (wasMoved && !fillsParent) return;
  // With anchors 0 and 1, a frame that widens from 1000 to 1200 adds 200 to the width. With equal
  // anchors the size stays, and the node only follows its anchor point.
  Put(Vec2(Object()->LocalPosition()) + AnchorPoint() - oldAnchor,
      size_ + (anchorMax_ - anchorMin_) * (frame_.Size() - oldSize));
}

void Rectangle::Put(Vec2 position, Vec2 size) {
  Object()->SetLocalPosition(Vec3(position, Object()->LocalPosition().z));
  size_ = size;
  margins_ = {};
  if (fittedTo_ && anchorMin_ != anchorMax_) {
    const Rect outer = fittedTo_->Box();
    // If the parent's margin is 40 and the anchors are 0 and 1, a node without bleed passes on 0 +
    // 40, and one that bleeds -40 + 40 = 0.
    margins_ = {frame_.At(anchorMin_) - outer.min + fittedTo_->margins_.min,
                outer.max + fittedTo_->margins_.max - frame_.At(anchorMax_)};
  }
  Object()->NoteChange();
  // The recursion ends at children whose frame is unchanged, because FitTo returns early there.
  for (const SceneObject* child : Object()->Children()) {
    if (Rectangle* inner = child->Get<Rectangle>()) inner->FitTo(this);
  }
}

// fittedTo_ isn't taken over here, and source_ is shared rather than cloned.
void Rectangle::OnCopied(const Component& original) {
  const auto& other = static_cast<const Rectangle&>(original);
  frame_ = other.frame_;
  margins_ = other.margins_;
  bleeds_ = other.bleeds_;
  isScreen_ = other.isScreen_;
  isPart_ = other.isPart_;
  source_ = other.source_;
}

void Rectangle::Describe(Type<Rectangle>& type) {
  type.Fields<&Rectangle::anchorMin_, &Rectangle::anchorMax_, &Rectangle::pivot_, &Rectangle::size_>();
}
DESCRIBED(Rectangle);

}  // namespace engine
