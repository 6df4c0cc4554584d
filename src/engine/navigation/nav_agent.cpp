/*
 * Answers a walker's questions about the ground by passing them, with its agent type, to the
 * current navigation registry.
 */
#include "engine/navigation/nav_agent.h"

#include "engine/assets/describe.h"
#include "engine/navigation/registry.h"

namespace engine {

using navigation::Registry;

void NavAgent::Warp(Vec3 position) {
  if (Object()->Position() != position) Object()->SetPosition(position);
}

std::optional<Vec3> NavAgent::NearestPoint(Vec3 point) {
  const Question question{point, agentType, Registry::Current().Version()};
  // The question includes the version of the ground, so a new version makes the old answer invalid
  // even if the point is the same. "Nothing found" is remembered as well.
  if (lastQuestion_ != question) {
    lastQuestion_ = question;
    lastAnswer_ = Registry::Current().NearestPoint(point, agentType);
  }
  return lastAnswer_;
}

bool NavAgent::FindPath(Vec3 target, NavPath& path) const {
  return Registry::Current().FindPath(Object()->Position(), target, path, agentType);
}

void NavAgent::Describe(Type<NavAgent>& type) {
  type.Fields<&NavAgent::agentType, &NavAgent::radius, &NavAgent::height, &NavAgent::speed,
              &NavAgent::angularSpeed>();
}
DESCRIBED(NavAgent);

}  // namespace engine
