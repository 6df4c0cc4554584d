/*
 * Poses an object while its template is read, by showing one moment of up to three named tracks.
 * Each track gets its own short-lived Rig, which is dropped without a call to Release, so the
 * nodes keep the pose as their ordinary state.
 */
#include "engine/animation/still_pose.h"

#include "engine/animation/rig.h"
#include "engine/assets/assets.h"
#include "engine/assets/template.h"
#include "engine/debug/log.h"

namespace engine {
namespace {

void ReadStillPose(SceneObject* object, const Json& node, const JsonPlace& place) {
  const std::shared_ptr<Motion> motion = LoadNow<Motion>("motion/humanoid.motion");
  if (!motion) return;
  float time = 0;
  ReadMember(time, node, "time", place);
  const Json* turns = FindMember(node, "turns");
  for (const char* limbs : {"legs", "arms", "face"}) {
    std::string name;
    if (!ReadMember(name, node, limbs, place)) continue;
    const Track* whole = motion->Find(Concat(limbs, "/", name));
    if (!whole) {
      place.Field(limbs).Fail(Concat("there is no track ", limbs, "/", name));
      continue;
    }
    // The motion is shared, so lines are removed from a copy.
    Track track = *whole;
    std::erase_if(track.lines, [&](const Track::Line& line) {  // the node's own "turns" take precedence
      return turns && line.channel.kind == Channel::Kind::Turn && FindMember(*turns, line.channel.node);
    });
    // Bind and Sample must get the same pointer, since the rig finds a track by its address.
    const Track* const tracks[] = {&track};
    Rig rig;
    Rig::Pose pose;
    rig.Bind(object, tracks);
    rig.Rest(pose);
    rig.Sample(&track, track.TimeInPass(time, track.loop), pose);
    rig.Show(pose);
  }
}

}  // namespace

void detail::AddStillPoseReader() {
  AddNodeReader({.keys = {"legs", "arms", "face", "time"}, .read = ReadStillPose});
}

}  // namespace engine
