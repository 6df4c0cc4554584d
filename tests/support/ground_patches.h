/*
 * Compares each active ground patch's world box with those gathered before it, so each pair is
 * tested once.
 */
#pragma once

#include "engine/graphics/ground.h"
#include "engine/scene/active_list.h"
#include "support/game_test.h"

// Two patches that overlap at the same height would flicker.
inline void ExpectOnePatchOfGroundAtEachHeight() {
  // The negative y thickens the flat boxes while x and z shrink: a patch at height 0 spans -3e-4
  // to 3e-4, so heights less than 6e-4 apart count as equal.
  const Vec3 margin{1e-3f, -3e-4f, 1e-3f};  // patches may touch each other
  std::vector<std::pair<Bounds, std::string>> patches;
  for (const engine::GroundPatch* patch : engine::ActiveList<engine::GroundPatch>::All()) {
    const Bounds box = Bounds::Around(kZero, {patch->size.x, 0, patch->size.y});
    const Bounds seen = box.Transformed(patch->Object()->WorldMatrix());
    patches.push_back({{seen.min + margin, seen.max - margin}, patch->Object()->Path()});
    for (size_t other = 0; other + 1 < patches.size(); ++other)
      EXPECT_FALSE(patches.back().first.Intersects(patches[other].first))
          << patches.back().second << " and " << patches[other].second;
  }
  EXPECT_FALSE(patches.empty());
}
