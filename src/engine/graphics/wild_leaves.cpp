/*
 * Lists the component's fields for its description; the leaves aren't drawn here.
 */
#include "engine/graphics/wild_leaves.h"

#include "engine/assets/describe.h"

namespace engine {

void WildLeaves::Describe(Type<WildLeaves>& type) {
  type.Fields<&WildLeaves::paintedOn, &WildLeaves::sinks>();
}
DESCRIBED(WildLeaves);

}  // namespace engine
