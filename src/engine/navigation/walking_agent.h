#pragma once

#include <optional>

#include "engine/navigation/nav_agent.h"

namespace engine {

// An agent that walks by itself, always forwards, and keeps its `radius` clear of other walking agents: it
// steps around them and, if there is no room, nudges a less important one aside or waits.
class WalkingAgent : public NavAgent {
 public:
  int avoidancePriority = 50;   // 0 is the most important
  std::optional<Bounds> pen;    // its whole body stays inside, in x and z
  Ref<SceneObject> givesWayTo;  // an object, not an agent, that this agent keeps clear of

  void SetDestination(Vec3 point);  // if it is out of reach, the agent goes as near as it can
  void Stop() { destination_.reset(); }
  bool IsWalking() const { return destination_.has_value(); }  // until it has arrived or gets no nearer

  static void Describe(Type<WalkingAgent>& type);
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

 private:
  std::optional<Vec3> AdvancePath();  // returns the corner to walk to; empty when there is none left
  bool Replan();
  bool IsFree(Vec3 direction, float reach) const;
  bool IsBlocked(Vec3 step) const;
  Vec3 StepAround(Vec3 heading, float wayLeft) const;
  void Walk(Vec3 corner);
  void KeepApart();
  Vec3 PushOutOf(Vec3 centre, float clearance) const;
  Vec3 ClampToPen(Vec3 point) const;
  void MoveBy(Vec3 offset);

  std::optional<Vec3> destination_;
  NavPath path_;
  size_t corner_ = 0;
  float untilReplan_ = 0;
  float shortestWay_ = 0;  // the shortest remaining distance so far
  int stalls_ = 0;         // plans in a row that didn't shorten the path
};

}  // namespace engine
