#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/type.h"

namespace engine {

// The settings in content/project.json, which apply to all scenes.
struct Project {
  std::vector<std::string> layers;  // numbered from 0
  std::vector<std::string> tags;
  std::vector<std::string> scenes;  // the game begins in the first

  static const Project& Current();
  static void Describe(Type<Project>& type);
};

using LayerMask = uint32_t;
inline constexpr LayerMask kAllLayers = ~0u;

int LayerNumber(std::string_view name);  // -1 if there is no such layer
constexpr LayerMask LayerBit(int layer) { return layer >= 0 && layer < 32 ? 1u << layer : 0; }
LayerMask MaskOf(std::initializer_list<std::string_view> layerNames);

}  // namespace engine
