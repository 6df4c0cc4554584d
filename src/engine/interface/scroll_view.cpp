#include "engine/interface/scroll_view.h"

#include "engine/assets/describe.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr float kOverscroll = 0.35f;   // share of the finger's movement that still counts past the end
constexpr float kSpeedLeft = 0.1f;     // share of the speed that is left after gliding for a second
constexpr float kReturnRate = 14;      // per second, when springing back from past the end
constexpr float kSpeedSmoothing = 20;  // per second
constexpr float kMinSpeed = 5;         // units per second
constexpr float kTapSpeed = 60;        // units per second; above this, a touch only stops the glide
constexpr float kCloseEnough = 0.1f;
constexpr float kWheelStep = 140;

}  // namespace

Rectangle* ScrollView::Content() {
  if (!content && Object()->ChildCount() > 0) content = Object()->Child(0)->Get<Rectangle>();
  return content;
}

// Content that is smaller than the view stays at its top left.
Rect ScrollView::Range() {
  const Rect view = Object()->GetOrAdd<Rectangle>()->Local(), inner = content->Local();
  const Vec2 excess = glm::max(inner.Size() - view.Size(), Vec2(0));
  const Vec2 start = view.At({0, 1}) - inner.At({0, 1});
  Rect range{start - Vec2(excess.x, 0), start + Vec2(0, excess.y)};
  for (const int axis : {0, 1}) {
    if (Axes()[axis] == 0) range.min[axis] = range.max[axis] = content->Object()->LocalPosition()[axis];
  }
  return range;
}

void ScrollView::MoveTo(Vec2 position) {
  const Vec3 now = content->Object()->LocalPosition();
  if (position != Vec2(now)) content->Object()->SetLocalPosition(Vec3(position, now.z));
}

Vec2 ScrollView::NormalizedPosition() {
  Vec2 share{0, 1};
  if (!Content()) return share;
  const Rect range = Range();
  for (const int axis : {0, 1}) {
    const float length = range.Size()[axis];
    if (length > 0) share[axis] = (range.max[axis] - content->Object()->LocalPosition()[axis]) / length;
  }
  return share;
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  if (!Content()) return;
  MoveTo(Range().At(1.0f - position));
  StopMovement();
}

bool ScrollView::Catch() {
  const bool wasGliding = Length(velocity_) > kTapSpeed;
  StopMovement();
  return wasGliding;
}

bool ScrollView::Handles(PointerEventKind kind) const {
  using enum PointerEventKind;
  return kind == BeginDrag || kind == Drag || kind == EndDrag || kind == Cancel;
}

void ScrollView::OnPointer(const PointerEvent& event) {
  using enum PointerEventKind;
  // Only the finger that started dragging most recently scrolls.
  if (isDragging_ && event.pointerId != pointerId_ && event.kind != BeginDrag) return;
  if (event.kind == EndDrag || event.kind == Cancel) isDragging_ = false;
  const std::optional<Vec2> finger = ScreenToLocal(Object(), event.position);
  if (!finger || !Content()) return;

  // A Drag without a BeginDrag: the finger that was scrolling has been lifted, and this one takes over.
  if (event.kind == BeginDrag || (event.kind == Drag && !isDragging_)) {
    isDragging_ = true;
    pointerId_ = event.pointerId;
    lastPosition_ = content->Object()->LocalPosition();
    grip_ = lastPosition_ - ScreenToLocal(Object(), event.position - event.delta).value_or(*finger);
    StopMovement();
  }
  if (event.kind == Drag) {
    const Rect range = Range();
    const Vec2 wanted = *finger + grip_, within = glm::clamp(wanted, range.min, range.max);
    MoveTo(within + (wanted - within) * kOverscroll * Axes());
  }
}

void ScrollView::OnLateFrame() {
  const float seconds = Time::UnscaledFrameSeconds();
  if (!Content() || seconds <= 0) return;
  const Rect range = Range();
  Vec2 position = content->Object()->LocalPosition();
  if (isDragging_) {
    velocity_ = Lerp(velocity_, (position - lastPosition_) / seconds, seconds * kSpeedSmoothing);
    lastPosition_ = position;
    return;
  }

  if (Input::Wheel() != 0 &&
      FindHandler(FrontHitAt(Input::PointerPosition()), PointerEventKind::Drag) == Object()) {
    position = glm::clamp(position + Vec2(1, -1) * Input::Wheel() * kWheelStep, range.min, range.max);
    StopMovement();
  }
  if (Length(velocity_) < kMinSpeed) StopMovement();
  position += velocity_ * seconds;
  velocity_ *= std::pow(kSpeedLeft, seconds);

  const Vec2 within = glm::clamp(position, range.min, range.max);
  if (within != position) {
    const float left = std::exp(-kReturnRate * seconds);
    velocity_ *= left * left;
    position = Distance(position, within) < kCloseEnough ? within : within + (position - within) * left;
  }
  MoveTo(position);
}

void ScrollView::OnDisable() {
  isDragging_ = false;
  StopMovement();
}

void ScrollView::Describe(Type<ScrollView>& type) {
  type.Fields<&ScrollView::content, &ScrollView::horizontal, &ScrollView::vertical>();
}
DESCRIBED(ScrollView);

}  // namespace engine
