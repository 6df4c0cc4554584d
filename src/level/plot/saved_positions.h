// Where the garden's containers and points stand, as a layout keeps it.
#pragma once

#include "level/plot/level_config.h"

namespace construction {

// An entry whose node isn't there does nothing, except that flower and dinosaur spots are made by theirs.
void ApplySavedPositions(SceneObject* garden, const std::vector<LevelConfig::SavePosData>& saved);
// What is measured where it stands has to be there before all the rest is moved.
void MoveToSavedPosition(SceneObject* container, const LevelConfig& layout);
std::vector<LevelConfig::SavePosData> SavePositions(const SceneObject* garden);

}  // namespace construction
