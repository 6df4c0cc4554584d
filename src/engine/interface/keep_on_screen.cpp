/*
 * Moves boxes that belong to a world point back inside the screen by a drawing offset, leaving
 * their real position alone. FollowAll runs Follow on each enabled component; Follow measures the
 * unshifted box through WayInside, stores the offset, then derives an opposite one for the tail.
 * The painter adds Shift() to the node's place.
 */
#include "engine/interface/keep_on_screen.h"

#include "engine/assets/describe.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/scene/active_list.h"

namespace engine {
namespace {

constexpr float kMargin = 24;        // canvas units
constexpr float kTailToCorner = 80;  // from the box's side; any closer, the tail would be on the round corner

}  // namespace

// How far the box must move to be inside the screen. shift_ must be zero during this call.
Vec2 KeepOnScreen::WayInside() const {
  const Canvas* canvas = Canvas::Of(Object());
  Rectangle* rectangle = Get<Rectangle>();
  if (!canvas || canvas->Object() == Object() || !rectangle) return {};
  const std::optional<Vec2> lower = LocalToScreen(Object(), rectangle->Local().min);
  const std::optional<Vec2> upper = LocalToScreen(Object(), rectangle->Local().max);
  if (!lower || !upper) return {};

  // A negative scale can swap the corners, so they are sorted again.
  const Rect box{glm::min(*lower, *upper), glm::max(*lower, *upper)};
  const Vec2 foot = box.At({0.5f, 0});
  // If the bottom middle is off the screen, the centre counts as if that point were at the edge.
  // The shift then stops growing, and the box leaves with its point.
  const Vec2 centre = box.Centre() + glm::clamp(foot, Vec2(0), Screen::Size()) - foot;
  const Rect safe{Screen::SafeMin(), Screen::SafeMax()};
  // How far the centre may be from the middle of the safe area. A box that is too big gets 0 and
  // is centred.
  const Vec2 play = glm::max((safe.Size() - box.Size()) / 2.f - kMargin * canvas->ScaleFactor(), 0.f);
  const Vec2 inside = glm::clamp(centre, safe.Centre() - play, safe.Centre() + play);
  if (inside == centre) return {};

  const std::optional<Vec2> from = ScreenToLocal(Object()->Parent(), centre);
  const std::optional<Vec2> to = ScreenToLocal(Object()->Parent(), inside);
  return from && to ? *to - *from : Vec2(0);
}

void KeepOnScreen::Follow() {
  // The old shift must go first, or the box would be measured where it was last drawn.
  const Vec2 before = std::exchange(shift_, {});
  shift_ = WayInside();
  if (shift_ != before) Object()->NoteChange();

  tailShift_ = 0;
  // The shift is in the parent's space, so dividing by the scale gives the box's own units. With
  // shift 94, scale 1 and a box 200 wide, room is 20 and the tail moves by -20; at 400 wide it
  // moves the full -94.
  if (const float scale = Object()->LocalScale().x; shift_.x != 0 && scale != 0) {
    const float room = std::max(Get<Rectangle>()->Size().x / 2 - kTailToCorner, 0.f);
    tailShift_ = std::clamp(-shift_.x / scale, -room, room);
  }
}

void KeepOnScreen::FollowAll() {
  for (KeepOnScreen* one : ActiveList<KeepOnScreen>::All()) one->Follow();
}

void KeepOnScreen::OnEnable() { ActiveList<KeepOnScreen>::Add(this); }

void KeepOnScreen::OnDisable() {
  ActiveList<KeepOnScreen>::Remove(this);
  // Affine::Of adds Shift() without asking whether this is enabled, so it must be zero from here
  // on.
  shift_ = {};
  tailShift_ = 0;
  Object()->NoteChange();
}

DESCRIBED(KeepOnScreen);

}  // namespace engine
