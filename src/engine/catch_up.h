#pragma once

namespace engine {

// After a slow drawn frame the engine plays several game frames to catch up. After SetCatchUp(false), each
// drawn frame plays one game frame and drops the rest of the time. An animation that advances once per game
// frame then shows every step.
void SetCatchUp(bool catchesUp);
bool CatchesUp();

bool IsCatchingUp();  // true in the second and third game frame of a drawn frame, which get no new input

}  // namespace engine
