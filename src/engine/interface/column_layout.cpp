/*
 * Stacks the active children that have a rectangle downwards from the middle of the top edge,
 * after setting the column's own height if it grows, because that moves the edge.
 */
#include "engine/interface/column_layout.h"

#include "engine/assets/describe.h"

namespace engine {
namespace {
Rectangle* Member(const SceneObject* child) {
  return child->IsActiveSelf() ? child->Get<Rectangle>() : nullptr;
}
}  // namespace

float ColumnLayout::Height() const {
  // Starts one gap short, because each member adds one: heights 40 and 60 with spacing 10 give -10
  // + 50 + 70 = 110.
  float height = -spacing;
  for (const SceneObject* child : Object()->Children()) {
    if (Rectangle* member = Member(child)) height += member->Size().y + spacing;
  }
  return std::max(height, 0.0f);
}

void ColumnLayout::Arrange() {
  Rectangle* own = Object()->GetOrAdd<Rectangle>();
  if (grows) own->SetSize({own->Size().x, Height()});
  Vec2 top = own->Local().At({0.5f, 1});
  for (SceneObject* child : Object()->Children()) {
    Rectangle* member = Member(child);
    if (!member) continue;
    const Vec3 place(top - member->Local().At({0.5f, 1}), 0);
    if (place != child->LocalPosition()) child->SetLocalPosition(place);
    top.y -= member->Size().y + spacing;
  }
}

void ColumnLayout::Describe(Type<ColumnLayout>& type) {
  type.Fields<&ColumnLayout::spacing, &ColumnLayout::grows>();
}
DESCRIBED(ColumnLayout);

}  // namespace engine
