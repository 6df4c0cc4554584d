#pragma once

namespace engine::detail {

// Lets a template pose a character without an animator, for pictures: "legs", "arms" and "face" name tracks
// of motion/humanoid.motion, and "time" is the moment to show.
void AddStillPoseReader();

}  // namespace engine::detail
