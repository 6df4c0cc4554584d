#pragma once

namespace engine {

// After a slow drawn frame the engine plays several game frames to catch up. With this off, each drawn frame
// plays one game frame and drops the rest of the time, so that an animation which moves on frame by frame
// shows every step.
void SetCatchUp(bool catchesUp);
bool CatchesUp();

bool IsCatchingUp();  // true in the second and third game frame of a drawn frame, which get no new input

}  // namespace engine
