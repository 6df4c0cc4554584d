#include "engine/graphics/wild_leaves.h"

#include "engine/assets/describe.h"

namespace engine {

void WildLeaves::Describe(Type<WildLeaves>& type) {
  type.Field("paintedOn", &WildLeaves::paintedOn);
  type.Field("sinks", &WildLeaves::sinks);
}
DESCRIBED(WildLeaves);

}  // namespace engine
