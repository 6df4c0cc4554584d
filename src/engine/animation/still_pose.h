#pragma once

namespace engine::detail {

// Lets a person in a template hold a pose without an animator, for pictures: "legs", "arms" and "face" name
// tracks of motion/humanoid.motion, "time" the moment.
void AddStillPoseReader();

}  // namespace engine::detail
