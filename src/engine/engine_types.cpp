#include "engine/assets/type_info.h"

namespace engine {

static const std::vector<TypeRow> kRows = {
    // Graphics and painting

    // Physics and navigation

    // Animation, cameras and particles
    TYPE(Animator),
    TYPE(ClipPlayer),
    TYPE(VirtualCamera),
    TYPE(CameraBlender),

    // Interface

    // Sound and host

};

std::span<const TypeRow> EngineTypes() { return kRows; }

}  // namespace engine
