#pragma once

#include <span>

#include "framework/engine_names.h"
#include "level/progress/cell_set.h"

namespace engine {
class Texture;
}

enum class GrassUpDirection {
  朝上,  // out of the ground
  朝后,  // out of a wall, towards -z
};

// The settings that each kind of garden work passes to its handlers.
struct GrassWork {
  float toolSize = 0;  // the width of the tool's cut

  float charge = 100, use = 0;  // the tool's full charge, and its use per second of work
  bool drains = false;          // if false, the charge lasts for the whole level
  bool humsWhileCharging = false;

  bool dropsStacks = false;  // cut grass pops out in stacks, pushed by these forces
  float pushAside = 0, pushUp = 0;
};

// State that a garden step shares with its roles and handlers. Each step sets what it needs when it begins.
class CutGrassData {
 public:
  static constexpr int kGridSize = 256;  // rows and columns of the grid over a lawn or hedge

  static inline PerRun<GrassUpDirection> grassUpDirection;
  static inline PerRun<Vec3> grassDropPos;               // where the next stack of cut grass appears
  static inline PerRun<std::vector<Vec3>> grassPosList;  // the positions of cut cells
  static inline PerRun<float> cutRadius{1};
  static inline PerRun<float> grassCutParticleSize{1};  // the width of the step's tool
  // The charge of the player's tool. At 0 the companions stop too, except at the hedge.
  static inline PerRun<float> electricity;
  static inline Ref<SceneObject> cutToolEffectNodeTs;

  static void SetGrassUpDirection(GrassUpDirection value) { grassUpDirection = value; }
  static void SetPosList(std::span<const Vec3> positions);
  static std::optional<std::vector<Vec3>> GetGrassPosList();  // removes and returns all; nullopt if empty

  // Returns the cells of the grid that have no grass according to the mask, row by row. Pass them to
  // SetOriginMaskTexturePos. `colorRGB` is the channel of the mask to read: "R", "G", "B" or "A". Without a
  // mask, or with one narrower than the grid, all cells have grass.
  static std::vector<GridCell> LoadMaskTextureCompleted(const engine::Texture* texture,
                                                        std::string_view storageName,
                                                        std::string_view colorRGB);
  // A designer's tool: saves the black pixels of the three built-in road shapes.
  static void LoadMaskTextureCompleted();
};
