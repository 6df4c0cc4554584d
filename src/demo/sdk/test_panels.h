#pragma once

#include <array>
#include <vector>

#include "demo/sdk/panel_kit.h"

namespace engine {
class Image;
}
namespace Cloudmere::DebugCanvas {
class CustomAdPlaceholder;
}

// The panels of the scene SdkDemo. The menu lists them in the order of their components.
namespace Cloudmere::Demo {

class AbstractTest : public Component {
 protected:
  virtual void CreateTest() = 0;
  void OnStart() override { CreateTest(); }
};

class AddressableAssetTest : public AbstractTest {
  void CreateTest() override;
  Routine LoadSprite();
};

class AnalyticsTest : public AbstractTest {
  static constexpr std::array LogEvents{"StartGame", "LevelStart", "LevelComplete", "LevelFail"};

  void CreateTest() override;

  Ref<InfoRow> logLevelInfo, baseUrl;
  int logLevel = 0;  // for display only
};

class CloudStorageTest : public AbstractTest {
 public:
  struct SaveData {
    int count = 0;

    static void Describe(Type<SaveData>& type);
  };

 private:
  void CreateTest() override;
  void Save();
  void Load();

  SaveData data;
};

class GravityEngineTest : public AbstractTest {
  void CreateTest() override;
};

class IaaTest : public AbstractTest {
 public:
  // The advert unit to request at the `press`th press of the button. Empty for about a third of all presses.
  static std::string_view UnitLabel(int press);
  static void ShowInterstitialAd();

  std::vector<Ref<DebugCanvas::CustomAdPlaceholder>> customAds;

  static void Describe(Type<IaaTest>& type);

 private:
  void CreateTest() override;
  Routine ShowRewardedVideoAd();

  static inline PerRun<int> showRewardedVideoAdTimes;
};

class IaaTrackingTest : public AbstractTest {
  void CreateTest() override;
};

class MiscTest : public AbstractTest {
  void CreateTest() override;
  Routine TestAddFavorite();
  Routine TestAddDesktop();
};

class SubscribeMessageTest : public AbstractTest {
 public:
  static constexpr std::array TemplateIds{"greenhold-demo-template-0000000000000000001"};

 private:
  void CreateTest() override;
  Routine TestIsSubscribed();
};

class SystemInfoTest : public AbstractTest {
  void OnStart() override;  // waits for the SDK
  void CreateTest() override;
};

// Has no panel in the menu: its buttons are in the scene.
class RankingTest : public Component {
 public:
  void SetScore();
  void ShowRanking();
  void HideRanking();

  Ref<SceneObject> panel;
  Ref<engine::Image> RankBody;  // where the host draws its leaderboard

  static void Describe(Type<RankingTest>& type);

 private:
  void Show();
};

}  // namespace Cloudmere::Demo
