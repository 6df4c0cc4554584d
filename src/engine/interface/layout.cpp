/*
 * Positions interface nodes in rows, in grids or over points in the world. The two layouts first
 * measure what is active, then place it in a second pass; pins instead project their point through
 * the main camera whenever FollowAll runs. All of them write positions through MoveTo, which skips
 * a node that is already in place.
 */
#include "engine/interface/layout.h"

#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/interface/canvas.h"
#include "engine/interface/text.h"
#include "engine/scene/drawn_place.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

constexpr float kOffScreen = -1e5f;  // where a pin is kept while its target is behind the camera

PerRun<std::vector<Ref<WorldPin>>> pins;

// A text counts with the width of its words, not of its rectangle, so the row adapts to its
// length.
float WidthOf(Rectangle& member) {
  Text* text = member.Get<Text>();
  return text ? text->NaturalWidth() : member.Size().x;
}

void MoveTo(SceneObject* object, Vec2 position) {
  if (position != Vec2(object->LocalPosition()))
    object->SetLocalPosition(Vec3(position, object->LocalPosition().z));
}

}  // namespace

void Layout::OnEnable() { Object()->NoteChange(); }

void IconLine::Arrange() {
  const auto shows = [&](const Rectangle* member) {
    return member && member->Object()->IsActiveSelf() && member->Object()->Parent() == Object();
  };
  // Starting at minus one gap leaves gaps only between members: widths 40 and 100 with gap 16 give
  // 156.
  float total = -gap;
  for (Rectangle* member : members) {
    if (shows(member)) total += WidthOf(*member) + gap;
  }
  const Rect own = Object()->GetOrAdd<Rectangle>()->Local();
  // With width -20 and a rectangle 300 wide, room is 280, and a line of 350 shrinks to 0.8. Width
  // 0 gives no room, which means no shrinking.
  const float room = width < 0 ? own.Size().x + width : width;
  const float shrink = room > 0 && total > room ? room / total : 1;
  const bool shrinkHasChanged = shrink != shrink_;
  shrink_ = shrink;

  float left = own.Centre().x + x - total * shrink * align;
  for (Rectangle* member : members) {
    // Hidden members are scaled too, because the shrink may not change again before they are
    // shown.
    if (member && shrinkHasChanged) member->Object()->SetLocalScale(Vec3(shrink));
    if (!shows(member)) continue;
    const float taken = WidthOf(*member) * shrink;
    MoveTo(member->Object(), {left + taken / 2, member->Object()->LocalPosition().y});
    left += taken + gap * shrink;
  }
}

void IconLine::Describe(Type<IconLine>& type) {
  type.Fields<&IconLine::members, &IconLine::x, &IconLine::gap, &IconLine::align, &IconLine::width,
              &IconLine::shrink_>();
}
DESCRIBED(IconLine);

void GridLayout::Arrange() {
  Rectangle* own = Object()->GetOrAdd<Rectangle>();
  const Vec2 step = cellSize + spacing;
  const float room = own->Size().x - 2 * padding.x;
  // The last cell needs no spacing after it, so one spacing is added to the room: 320 with cells
  // of 100 and spacing 10 gives 330 / 110 = 3. The small addition keeps a rounding error from
  // losing a column.
  const int across = columns > 0 ? columns : std::max(1, FloorToInt((room + spacing.x) / step.x + 1e-4f));
  const int count = static_cast<int>(std::ranges::count_if(Object()->Children(), &SceneObject::IsActiveSelf));
  if (grows) {
    // Rounds up: 7 children in 3 columns need 3 rows.
    const int rows = (count + across - 1) / across;
    own->SetSize({own->Size().x, std::max(0.0f, rows * step.y - spacing.y) + 2 * padding.y});
  }

  // Read after SetSize, since a new height can move the top edge.
  const Vec2 corner = own->Local().At({0, 1}) + Vec2(padding.x, -padding.y);
  int index = 0;
  for (SceneObject* child : Object()->Children()) {
    if (!child->IsActiveSelf()) continue;
    const int row = index / across, column = index % across;
    // The last row may be shorter. With one cell of 100 in a room of 320, 220 is unused, and align
    // 1 moves the cell right by all of it.
    const float unused = room - (std::min(across, count - row * across) * step.x - spacing.x);
    Vec2 centre =
        corner + Vec2(unused * align + column * step.x + cellSize.x / 2, -row * step.y - cellSize.y / 2);
    // Puts the middle of the rectangle, not its origin, at the centre of the cell.
    if (Rectangle* cell = child->Get<Rectangle>()) centre -= cell->Local().Centre();
    MoveTo(child, centre);
    index++;
  }
}

void GridLayout::Describe(Type<GridLayout>& type) {
  type.Fields<&GridLayout::cellSize, &GridLayout::spacing, &GridLayout::padding, &GridLayout::columns,
              &GridLayout::align, &GridLayout::grows>();
}
DESCRIBED(GridLayout);

void WorldPin::Follow() {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  const Vec3 seen = camera->WorldToScreen(target ? DrawnPosition(target) + place : place);
  const std::optional<Vec2> local = ScreenToLocal(Object()->Parent(), seen);
  // A point behind the camera would also project to a screen position, so the depth must be
  // checked.
  MoveTo(Object(), local && seen.z > 0 ? *local + offset : Vec2(kOffScreen));
}

void WorldPin::FollowAll() {
  for (WorldPin* pin : *pins) pin->Follow();
}

void WorldPin::OnEnable() { pins->push_back(this); }

void WorldPin::OnDisable() {
  // Also drops references to pins that no longer exist.
  std::erase_if(*pins, [&](const Ref<WorldPin>& other) { return !other || other == this; });
}

void WorldPin::Describe(Type<WorldPin>& type) {
  type.Fields<&WorldPin::target, &WorldPin::place, &WorldPin::offset>();
}
DESCRIBED(WorldPin);

}  // namespace engine
