// The positions of the garden's containers and points, as a layout stores them.
#pragma once

#include "level/plot/level_config.h"

namespace construction {

// Creates the nodes of flower and dinosaur spots. Any other node that doesn't exist is an error in the log,
// except those for the work of other days.
void ApplySavedPositions(SceneObject* garden, const LevelConfig& layout);
// Moves one container before the others, because it is about to be measured in place.
void MoveToSavedPosition(SceneObject* container, const LevelConfig& layout);
std::vector<LevelConfig::SavePosData> SavePositions(const SceneObject* garden);

}  // namespace construction
