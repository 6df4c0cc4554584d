// The positions of the garden's containers and points, as a layout stores them.
#pragma once

#include "level/plot/level_config.h"

namespace construction {

// Moves the garden's nodes to their saved positions, and creates the nodes of flower and dinosaur spots. Logs
// an error for any other node that doesn't exist, unless it is for the work of another day.
void ApplySavedPositions(SceneObject* garden, const LevelConfig& layout);
// Moves one container before the others, because it is about to be measured in place.
void MoveToSavedPosition(SceneObject* container, const LevelConfig& layout);
std::vector<LevelConfig::SavePosData> SavePositions(const SceneObject* garden);

}  // namespace construction
