#pragma once

#include "framework/engine_names.h"
#include "sdk/handler_list.h"

namespace Cloudmere::DebugCanvas {

// A fake rewarded video, which a developer finishes or cancels by hand.
class RewardedVideoAdDebugDisplay : public Component {
 public:
  void Show(std::function<void(bool)> onClose);
  void Complete() { Close(true); }
  void Cancel() { Close(false); }

  static void Describe(Type<RewardedVideoAdDebugDisplay>& type);

 private:
  void Close(bool isEnded);

  std::function<void(bool)> onClose_;
};

// Where fake adverts are shown. The first one made stays for the run.
class DebugCanvas : public Component {
 public:
  static DebugCanvas* Instance();

  RewardedVideoAdDebugDisplay* CreateRewardedVideoAd();  // hidden
  void ShowShare(const Action& onSuccess, const Action& onFail);

  Ref<SceneObject> rewardedVideoAdLayer;
  std::shared_ptr<Template> rewardedVideoAdTemplate;

  static void Describe(Type<DebugCanvas>& type);

 private:
  void OnWake() override;
};

}  // namespace Cloudmere::DebugCanvas
