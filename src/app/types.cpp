#include "app/types.h"

namespace Cloudmere {
class RemoteConfig;
namespace DebugCanvas {
class DebugCanvas;
class RewardedVideoAdDebugDisplay;
}  // namespace DebugCanvas
}  // namespace Cloudmere

// The launcher creates components, and the bus calls receivers, in the order of this table.
static const std::vector<engine::TypeRow> kRows = {
    // Framework

    // State and scene flow

    // Level

    // Construction

    // Work steps

    // Companions, props, skills and challenges

    // Interface

    // Staff house
    TYPE(StaffAIBase),
    TYPE(StaffMoveController),

    // SDK
    &engine::TypeOf<Cloudmere::RemoteConfig>,
    &engine::TypeOf<Cloudmere::DebugCanvas::DebugCanvas>,
    &engine::TypeOf<Cloudmere::DebugCanvas::RewardedVideoAdDebugDisplay>,
    TYPE(FerrowSDKListener),
    TYPE(FerrowFullScreen),
    TYPE(FerrowInterstitialAd),
    TYPE(FerrowMessageFlowAd),
    TYPE(MiniGameTool),

    // Demos

};

std::span<const engine::TypeRow> GameTypes() { return kRows; }
