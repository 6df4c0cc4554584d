#include "sdk/adverts/debug_canvas.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "sdk/dev_log.h"

namespace Cloudmere::DebugCanvas {
namespace {
PerRun<Ref<DebugCanvas>> instance;
}

void RewardedVideoAdDebugDisplay::Show(std::function<void(bool)> onClose) {
  onClose_ = std::move(onClose);
  Object()->SetActive(true);
}

// The callback comes last: it may ask for the next advert.
void RewardedVideoAdDebugDisplay::Close(bool isEnded) {
  const std::function<void(bool)> onClose = std::exchange(onClose_, {});
  Object()->SetActive(false);
  if (onClose) onClose(isEnded);
}

void RewardedVideoAdDebugDisplay::Describe(Type<RewardedVideoAdDebugDisplay>& type) {
  type.Call("Complete", &RewardedVideoAdDebugDisplay::Complete);
  type.Call("Cancel", &RewardedVideoAdDebugDisplay::Cancel);
}

DebugCanvas* DebugCanvas::Instance() { return *instance; }

RewardedVideoAdDebugDisplay* DebugCanvas::CreateRewardedVideoAd() {
  SceneObject* display = Copy(rewardedVideoAdTemplate, rewardedVideoAdLayer.Get());
  if (!display) return nullptr;
  display->SetActive(false);
  return display->Get<RewardedVideoAdDebugDisplay>();
}

void DebugCanvas::ShowShare(const Action& onSuccess, const Action& onFail) {
  if (onSuccess) onSuccess();
}

void DebugCanvas::OnWake() {
  if (Instance()) {
    DevLog::Log("[DebugCanvas] doing nothing because another instance already exist.");
    return;
  }
  *instance = this;
  Object()->KeepAcrossScenes();
  DevLog::Log("[DebugCanvas] initialized.");
}

void DebugCanvas::Describe(Type<DebugCanvas>& type) {
  type.Field("rewardedVideoAdLayer", &DebugCanvas::rewardedVideoAdLayer);
  type.Field("rewardedVideoAdTemplate", &DebugCanvas::rewardedVideoAdTemplate);
}

}  // namespace Cloudmere::DebugCanvas

DESCRIBED(Cloudmere::DebugCanvas::RewardedVideoAdDebugDisplay);
DESCRIBED(Cloudmere::DebugCanvas::DebugCanvas);
