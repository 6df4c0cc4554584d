/*
 * Declares the page component, with the references and values that the scene supplies and the
 * operations its controls call. Operations returning a Routine wait for an answer or hand their
 * handler to a request, while the rest return at once. The server's address is joined to a path
 * for each request, so changing it affects the next one.
 */
#pragma once

#include <string>
#include <vector>

#include "framework/engine_names.h"
#include "sdk/http.h"

namespace engine {
class AudioSource;
class Button;
class Dropdown;
class Image;
}  // namespace engine

namespace Cloudmere::Demo {

// The scene SdkTest: tabs of controls, each bound to one operation.
class SdkTest : public Component {
 public:
  // The record that is kept in the cloud. Its defaults are what gets saved if neither dropdown has
  // been touched.
  struct SaveData {
    std::string message = "Hello!";
    int num = 0;

    static void Describe(Type<SaveData>& type);
  };
  struct Payload {
    std::string hello = "你好";

    static void Describe(Type<Payload>& type);
  };

  // Saving and loading share this key. Changing it makes earlier saves unreachable from this page.
  static constexpr const char* CloudStorageKey = "Data";

  void InitSDK();
  void SwitchTab(int idx);

  void OnMessageChange();
  void OnNumChange();
  void TestSave();
  void TestLoad();
  void LogEvent();

  void ShowBannerAd();
  void HideBannerAd();
  void ShowInterstitialAd();
  Routine ShowRewardedVideoAd();
  void TestPullBack();
  void Share();
  void ShowGameClubButton();

  Routine GetRoutine();
  Routine PostRoutine();
  Routine PutRoutine();
  Routine DeleteRoutine();
  Routine GetTextureRoutine();
  Routine GetAudioClipRoutine();
  Routine GetAsync();
  Routine PostAsync();
  Routine PutAsync();
  Routine DeleteAsync();
  Routine GetTextureAsync();
  Routine GetAudioClipAsync();
  void CloseTextureDialog();
  void CloseAudioClipDialog();
  Routine TestAA();

  std::vector<Ref<SceneObject>> tabs;
  std::vector<Ref<engine::Button>> tabButtons;
  Color buttonNormalColor, buttonActiveColor;
  Ref<engine::Dropdown> eventNameDropdown, logLevelDropdown, messageDropdown, numDropdown;
  std::string baseUrl = "http://localhost:3000";  // your own server, with /test, /texture.jpg, /audioclip.mp3
  Ref<SceneObject> waitingModal, audioClipDialog, textureDialog;
  Ref<engine::AudioSource> audioSource;
  Ref<engine::Image> image, aaImage;
  SaveData saveData;
  Payload payload;

  static void Describe(Type<SdkTest>& type);

 private:
  void OnWake() override;

  // The path brings its own slash, so baseUrl must not end in one: that would give "//test".
  Http::Url TestUrl() const { return baseUrl + "/test"; }
  // The greeting is fixed here and doesn't follow the payload field, although both start out the
  // same.
  Http::Url QueryUrl() const { return baseUrl + "/test?hello=你好"; }
  // Leaves the waiting modal showing. Whoever calls it must see that the response reaches
  // ShowTexture or PlayClip, which hide it again.
  Http::Url BeginDownload(const char* path);
  void ShowLoaded(const SaveData& loaded);
  void ShowTexture(const HttpResponse<Http::Texture>& response);
  void PlayClip(const HttpResponse<Http::AudioClip>& response);
};

}  // namespace Cloudmere::Demo
