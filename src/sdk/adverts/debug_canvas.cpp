/*
 * Creates the fake adverts on the debug canvas and works out where custom adverts belong in a
 * view. The four Create methods copy a template into its layer through Make, then fit banners and
 * custom adverts to the screen. CustomAdPlaceholder looks up its advert in the remote
 * configuration, finds its own top left corner through Utils, and passes the label and corner to
 * IAA. A custom advert's position comes in pixels and its size in advert units, so each needs its
 * own factor.
 */
#include "sdk/adverts/debug_canvas.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "sdk/dev_log.h"
#include "sdk/remote_config.h"

namespace Cloudmere::DebugCanvas {
namespace {

// Sizes in advert units, see IAA::ScreenWidth
constexpr int kScreenWidth = ::IAA::ScreenWidth;
constexpr glm::ivec2 kLargeBanner{kScreenWidth, 130}, kSmallBanner{300, 100};
constexpr Vec2 kSingleAd{68, 106};
constexpr Vec2 kMultipleCell{72, 82};
constexpr float kMultipleRim = 28;
constexpr float kMatrixRow = 84, kMatrixRim = 69;

PerRun<Ref<DebugCanvas>> instance;

// Returns null when there is no copy, so callers that go on to use the display check it first.
template <class Display>
Display* Make(const std::shared_ptr<Template>& original, SceneObject* layer, bool active) {
  SceneObject* display = Copy(original, layer);
  if (!display) return nullptr;
  display->SetActive(active);
  return display->Need<Display>();
}

}  // namespace

DebugCanvas* DebugCanvas::Instance() { return *instance; }

RewardedVideoAdDebugDisplay* DebugCanvas::CreateRewardedVideoAd() {
  return Make<RewardedVideoAdDebugDisplay>(rewardedVideoAdTemplate, rewardedVideoAdLayer, /*active=*/false);
}

InterstitialAdDebugDisplay* DebugCanvas::CreateInterstitialAd() {
  return Make<InterstitialAdDebugDisplay>(interstitialAdTemplate, interstitialAdLayer, /*active=*/false);
}

BannerAdDebugDisplay* DebugCanvas::CreateBannerAd(BannerAdSize bannerAdSize) {
  auto* display = Make<BannerAdDebugDisplay>(bannerAdTemplate, bannerAdLayer, /*active=*/true);
  const glm::ivec2 size = bannerAdSize == BannerAdSize::MaxSizeBanner ? kLargeBanner : kSmallBanner;
  // Centres the banner by halving the width it leaves free; one as wide as kScreenWidth starts at
  // 0.
  if (display) display->SetStyle((kScreenWidth - size.x) / 2, 0, size.x, size.y);
  return display;
}

CustomAdDebugDisplay* DebugCanvas::CreateCustomAd(const std::string& label, Vec2 sp, Vec2 size) {
  auto* display = Make<CustomAdDebugDisplay>(customAdTemplate, customAdLayer, /*active=*/false);
  if (!display) return nullptr;
  const float width = Need<engine::Rectangle>()->Size().x;
  // Both values become canvas units, with different factors. On a canvas 1000 wide over a screen
  // of 2000 pixels, a position of 400 pixels becomes 200. The width also scales the y values,
  // which keeps the proportions.
  display->SetPositionAndSize(sp * (width / engine::Screen::Width()), size * (width / kScreenWidth));
  const CustomAdIdConfig* config = RemoteConfig::Instance()->adIdConfig.FindCustomAd(label);
  if (config && config->type == CustomAdType::Matrix) {
    display->ShowCloseButton();
  } else {
    display->HideCloseButton();
  }
  // A second advert for the same label gets its own display but doesn't replace the first in the
  // map.
  if (!customAdMap.Contains(label)) customAdMap[label] = display;
  return display;
}

void DebugCanvas::ShowShare(const Action& onSuccess, const Action& onFail) {
  // Success is reported at once, before this returns, and onFail isn't called.
  if (onSuccess) onSuccess();
}

void DebugCanvas::OnWake() {
  // A later instance stops here, so it neither replaces the first nor is kept across scenes.
  if (Instance()) {
    DevLog::Log("[DebugCanvas] doing nothing because another instance already exist.");
    return;
  }
  *instance = this;
  Object()->KeepAcrossScenes();
  DevLog::Log("[DebugCanvas] initialized.");
}

void DebugCanvas::Describe(Type<DebugCanvas>& type) {
  type.Fields<&DebugCanvas::bannerAdLayer, &DebugCanvas::customAdLayer, &DebugCanvas::interstitialAdLayer,
              &DebugCanvas::rewardedVideoAdLayer, &DebugCanvas::rewardedVideoAdTemplate,
              &DebugCanvas::interstitialAdTemplate, &DebugCanvas::bannerAdTemplate,
              &DebugCanvas::customAdTemplate>();
}

engine::Canvas* Utils::GetContainingCanvas(const SceneObject* rt) {
  return rt->GetInParents<engine::Canvas>();
}

std::optional<Vec2> Utils::GetScreenPos(const SceneObject* rt, Vec2 localPoint) {
  const engine::Canvas* canvas = GetContainingCanvas(rt);
  if (!canvas || canvas->mode != engine::Canvas::Mode::Screen) return std::nullopt;
  return engine::LocalToScreen(rt, localPoint);
}

Vec2 Utils::GetCustomAdSize(const CustomAdIdConfig& config) {
  switch (config.type) {
    case CustomAdType::Single:
      return kSingleAd;
    case CustomAdType::Multiple:
      // The rim adds to the height only: 3 columns and 2 rows give 216 by 2 * 82 + 28 = 192.
      return Vec2(config.columns, config.rows) * kMultipleCell + Vec2(0, kMultipleRim);
    case CustomAdType::Matrix:
      // Takes the full width whatever `columns` says; 2 rows give a height of 2 * 84 + 69 = 237.
      return {kScreenWidth, config.rows * kMatrixRow + kMatrixRim};
  }
  return {};
}

void CustomAdPlaceholder::OnWake() {
  if (engine::Image* image = Get<engine::Image>()) image->SetEnabled(false);
}

const CustomAdIdConfig* CustomAdPlaceholder::GetConfig() const {
  const std::vector<CustomAdIdConfig>& ads = RemoteConfig::Instance()->adIdConfig.customAdIds;
  // The pointer leads into the configuration's own vector, so use it at once and don't keep it
  // across a change of that vector.
  return configIdx >= 0 && configIdx < std::ssize(ads) ? &ads[configIdx] : nullptr;
}

std::optional<Vec2> CustomAdPlaceholder::TopLeftCorner() const {
  // A missing canvas is tested here only for the sake of the warning; a canvas that isn't in
  // Screen mode gives an empty result without one.
  if (Utils::GetContainingCanvas(Object()))
    return Utils::GetScreenPos(Object(), Need<engine::Rectangle>()->Local().At({0, 1}));
  DevLog::Warn("[CustomAdPlaceholder] CustomAdPlaceHolder must be placed inside an canvas.");
  return std::nullopt;
}

void CustomAdPlaceholder::Show() {
  const CustomAdIdConfig* config = GetConfig();
  const std::optional<Vec2> corner = TopLeftCorner();
  // The corner is measured at this call, so an object that moves later doesn't take its advert
  // along.
  if (config && corner) ::IAA::ShowCustomAd(config->label, *corner);
}

void CustomAdPlaceholder::Hide() {
  if (const CustomAdIdConfig* config = GetConfig()) ::IAA::HideCustomAd(config->label);
}

void CustomAdPlaceholder::Test() {
  if (const std::optional<Vec2> corner = TopLeftCorner())
    DevLog::Log("[CustomAdPlaceholder] Top left Corner: ", *corner);
}

void CustomAdPlaceholder::Describe(Type<CustomAdPlaceholder>& type) {
  type.Fields<&CustomAdPlaceholder::configIdx>();
  type.Calls<&CustomAdPlaceholder::Show, &CustomAdPlaceholder::Hide, &CustomAdPlaceholder::Test>();
}

}  // namespace Cloudmere::DebugCanvas

DESCRIBED(Cloudmere::DebugCanvas::DebugCanvas);
DESCRIBED(Cloudmere::DebugCanvas::CustomAdPlaceholder);
