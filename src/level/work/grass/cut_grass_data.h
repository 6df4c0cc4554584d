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

// What a kind of garden work tells the handlers.
struct GrassWork {
  float toolSize = 0;  // across

  float charge = 100, use = 0;  // of the tool, and in a second of work
  bool drains = false;          // else the charge lasts for the whole level
  bool humsWhileCharging = false;

  bool dropsStacks = false;  // what is cut pops out in stacks, pushed like this
  float pushAside = 0, pushUp = 0;
};

// What a garden step, its roles and its handlers share. Each step writes what it needs when it begins.
class CutGrassData {
 public:
  static constexpr int kGridSize = 256;  // rows and columns of the grid over a lawn or hedge

  static inline PerRun<GrassUpDirection> grassUpDirection;
  static inline PerRun<Vec3> grassDropPos;               // where the next stack appears
  static inline PerRun<std::vector<Vec3>> grassPosList;  // what has been cut
  static inline PerRun<float> cutRadius{1};
  static inline PerRun<float> grassCutParticleSize{1};  // of the step's tool
  static inline PerRun<float> electricity;              // the player's; at 0 nobody mows
  static inline Ref<SceneObject> cutToolEffectNodeTs;

  static void SetGrassUpDirection(GrassUpDirection value) { grassUpDirection = value; }
  static void SetPosList(std::span<const Vec3> positions);
  static std::optional<std::vector<Vec3>> GetGrassPosList();  // takes them all; none when nothing was cut

  // The cells of the grid where a mask has no grass in the channel "R", "G", "B" or "A", row by row. Each
  // goes to SetOriginMaskTexturePos as it is. Without a mask, or with one narrower than the grid, all is
  // grass.
  static std::vector<GridCell> LoadMaskTextureCompleted(const engine::Texture* texture,
                                                        std::string_view storageName,
                                                        std::string_view colorRGB);
  // A designer's tool: saves the black pixels of the three built-in road shapes.
  static void LoadMaskTextureCompleted();
};
