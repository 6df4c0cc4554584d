#include "app/types.h"

namespace Tessel {
class AliveDuration;
struct AudioMixer;
struct AudioMixerGroup;
}  // namespace Tessel
namespace Vela::Event {
class EventBehaviour;
}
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
    TYPE(Entrance),
    &engine::TypeOf<Tessel::AliveDuration>,
    &engine::TypeOf<Tessel::AudioMixer>,
    &engine::TypeOf<Tessel::AudioMixerGroup>,
    &engine::TypeOf<Vela::Event::EventBehaviour>,
    TYPE(AddOverlayCamera),
    TYPE(BillBoard),
    TYPE(DestroyAfterTime),
    TYPE(DestroyBeforeGameStart),
    TYPE(TouchCamaraAsync),
    TYPE(OnceParticlePlayed),
    TYPE(IconRenderer),
    TYPE(Src_GM),
    TYPE(InputSystemSwitcher),
    TYPE(FpsText),

    // State and scene flow

    // Level

    // Construction

    // Work steps

    // Companions, props, skills and challenges

    // Interface
    TYPE(View_GoldAndDiamondUI),
    TYPE(View_Transitions),
    TYPE(View_ToolTipUI),
    TYPE(UI_LoadingCanvas),
    TYPE(PopFeedbackCom),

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
    TYPE(LookStroller),
    TYPE(LookMower),

};

std::span<const engine::TypeRow> GameTypes() { return kRows; }
