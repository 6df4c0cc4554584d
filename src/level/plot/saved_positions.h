// The positions of the garden's containers and points, as a layout stores them.
#pragma once

#include "level/plot/level_config.h"

namespace construction {

// Ignores entries whose node doesn't exist, but creates the nodes of flower and dinosaur spots.
void ApplySavedPositions(SceneObject* garden, const std::vector<LevelConfig::SavePosData>& saved);
// Moves one container before the others, because it is about to be measured in place.
void MoveToSavedPosition(SceneObject* container, const LevelConfig& layout);
std::vector<LevelConfig::SavePosData> SavePositions(const SceneObject* garden);

}  // namespace construction
