#include "engine/assets/type_info.h"

namespace engine {

std::span<const TypeRow> EngineTypes() {
  static const std::vector<TypeRow> rows = {
      // Graphics and painting

      // Meshes

      // Physics and navigation

      // Animation, cameras and particles
      TYPE(Animator),
      TYPE(ClipPlayer),
      TYPE(VirtualCamera),
      TYPE(CameraBlender),

      // Interface

      // Sound and host

  };
  return rows;
}

}  // namespace engine
