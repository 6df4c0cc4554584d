#pragma once

#include "engine/assets/content.h"

// Makes "test/path_mask.png", a lawn's "_TerrainMask": a path from the front to a round bed in the middle.
inline void SetPathMask() {
  engine::SetContent("test/catalog.json", R"({"path_mask.png": {"mask": "#FFFFFF", "shapes": [
    {"at": [0.5, 0.2], "size": [0.12, 0.6]}, {"at": [0.5, 0.5], "size": [0.26, 0.26], "round": 0.13}]}})");
}
