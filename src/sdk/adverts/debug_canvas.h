#pragma once

#include "sdk/adverts/debug_displays.h"
#include "sdk/adverts/iaa.h"

namespace engine {
class Canvas;
}
namespace Cloudmere {
struct CustomAdIdConfig;
}

namespace Cloudmere::DebugCanvas {

// Shows the fake adverts: builtin/DebugCanvas.prefab. The first instance is kept until the game ends.
class DebugCanvas : public Component {
 public:
  static DebugCanvas* Instance();

  // These return null if their template isn't set. All displays except the banner are hidden at first.
  RewardedVideoAdDebugDisplay* CreateRewardedVideoAd();
  InterstitialAdDebugDisplay* CreateInterstitialAd();
  BannerAdDebugDisplay* CreateBannerAd(BannerAdSize bannerAdSize);
  // `sp` is in pixels, `size` in advert units.
  CustomAdDebugDisplay* CreateCustomAd(const std::string& label, Vec2 sp, Vec2 size);

  void ShowShare(const Action& onSuccess, const Action& onFail);

  Ref<SceneObject> bannerAdLayer, customAdLayer, interstitialAdLayer, rewardedVideoAdLayer;
  std::shared_ptr<Template> rewardedVideoAdTemplate, interstitialAdTemplate, bannerAdTemplate,
      customAdTemplate;
  OrderedMap<std::string, Ref<CustomAdDebugDisplay>> customAdMap;  // the first advert created for each label

  static void Describe(Type<DebugCanvas>& type);

 private:
  void OnWake() override;
};

class Utils {
 public:
  static engine::Canvas* GetContainingCanvas(const SceneObject* rt);
  // Converts a point of the element to pixels from the screen's lower left corner. Empty if the element isn't
  // on a screen canvas.
  static std::optional<Vec2> GetScreenPos(const SceneObject* rt, Vec2 localPoint = {});
  static Vec2 GetCustomAdSize(const CustomAdIdConfig& config);  // advert units
};

// Marks where in a view a custom advert appears: at this object's top left corner. `configIdx` selects the
// advert from the remote configuration.
class CustomAdPlaceholder : public Component {
 public:
  void Show();
  void Hide();
  void Test();
  const CustomAdIdConfig* GetConfig() const;  // null if configIdx is out of range

  int configIdx = 0;

  static void Describe(Type<CustomAdPlaceholder>& type);

 private:
  void OnWake() override;
  std::optional<Vec2> TopLeftCorner() const;
};

}  // namespace Cloudmere::DebugCanvas
