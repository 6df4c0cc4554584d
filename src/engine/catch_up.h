#pragma once

namespace engine {

// After a slow picture the engine catches up with several game frames. Switched off, each picture gets one
// game frame and the rest of the time is dropped: for what moves by frames and should be seen doing so.
void SetCatchUp(bool catchesUp);
bool CatchesUp();

bool IsCatchingUp();  // in the further game frames of a picture: no input reaches them

}  // namespace engine
