/*
 * Runs a page of tabs whose controls each start one SDK operation and log or show its result. On
 * waking it starts the SDK, connects the tab buttons and closes both dialogs. The save data is the
 * shared state of the storage tab: dropdown changes write to it, saving sends it, and loading
 * replaces it and sets the dropdowns to match. Requests and downloads come in two styles, one
 * passing a handler and one awaiting the response, and both end in the same handlers. A download
 * shows the waiting modal first, and its handler takes it down whether or not the download worked.
 */
#include "demo/sdk/sdk_test_page.h"

#include "engine/assets/assets.h"
#include "engine/assets/describe.h"
#include "engine/audio/audio_source.h"
#include "engine/graphics/texture.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/image.h"
#include "sdk/sdk.h"
#include "sdk/web/cloud_storage.h"

namespace Cloudmere::Demo {
namespace {

using Adverts = IAA::IAA;
using Cloud = CloudStorage::CloudStorage;

constexpr char kSamplePicture[] = "Assets/Misc/Textures/sample-picture.jpg";
constexpr char kTexturePath[] = "/texture.jpg", kClipPath[] = "/audioclip.mp3";
constexpr float kPullBackSeconds = 10;

void Say(const auto&... pieces) { DevLog::Log("[SDKTest] ", pieces...); }
void LogData(const HttpResponse<SdkTest::Payload>& response) { Say(JsonExtension::Serialize(response.data)); }

// Sets the sprite first, because the native size is taken from the sprite the image holds at that
// moment.
void ShowAtNativeSize(engine::Image* image, std::shared_ptr<engine::Sprite> sprite) {
  image->SetSprite(std::move(sprite));
  image->SetNativeSize();
}

}  // namespace

void SdkTest::OnWake() {
  InitSDK();
  // Captures i by value so that each button keeps its own index. A reference would refer to a loop
  // variable that no longer exists when the button is clicked.
  for (int i = 0; i < std::ssize(tabButtons); i++) tabButtons[i]->AddListener([this, i] { SwitchTab(i); });
  // Brings tabs and button colours into step, whatever was left active in the scene.
  SwitchTab(0);
  audioClipDialog->SetActive(false);
  textureDialog->SetActive(false);
}

void SdkTest::InitSDK() { RoutineRunner::StartRoutine(Orb::Init()); }

// Tabs and buttons are paired by position: button 2 opens tabs[2]. Each list has its own loop and
// bound, so lists of unequal length aren't overrun. An idx outside the list hides all the tabs and
// gives each button the normal colour.
void SdkTest::SwitchTab(int idx) {
  for (int i = 0; i < std::ssize(tabs); i++) tabs[i]->SetActive(i == idx);
  for (int i = 0; i < std::ssize(tabButtons); i++)
    tabButtons[i]->Need<engine::Image>()->SetColour(i == idx ? buttonActiveColor : buttonNormalColor);
}

// Cloud storage and analytics

void SdkTest::OnMessageChange() { saveData.message = messageDropdown->SelectedText(); }
void SdkTest::OnNumChange() { saveData.num = numDropdown->Value(); }
void SdkTest::TestSave() { Cloud::Save(CloudStorageKey, saveData); }

void SdkTest::TestLoad() {
  // The answer may come after the page is gone, so the callback holds a Ref and checks it before
  // touching the page.
  const auto show = [self = Ref<SdkTest>(this)](const SaveData& loaded) {
    if (self) self->ShowLoaded(loaded);
  };
  Cloud::Load<SaveData>(CloudStorageKey, show);
}

// Replaces the whole save data before updating the controls, so both dropdowns are set from the
// loaded values.
void SdkTest::ShowLoaded(const SaveData& loaded) {
  saveData = loaded;
  Say("Load: ", JsonExtension::Serialize(saveData));
  const std::vector<std::string>& messages = messageDropdown->options;
  const auto found = std::ranges::find(messages, saveData.message);
  // Turns the saved text back into a position. With the options A, B and C, a saved "C" gives 2.
  // Text that is no longer among the options selects kNone, since the end iterator would give 3,
  // one past the last option.
  messageDropdown->SetValue(found == messages.end() ? engine::Dropdown::kNone : found - messages.begin());
  numDropdown->SetValue(saveData.num);
}

// The level is the dropdown's value, not its text, so the order of the options in the scene
// matters.
void SdkTest::LogEvent() {
  Analytics::LogEvent(eventNameDropdown->SelectedText(), logLevelDropdown->Value());
}

// Adverts and the host

void SdkTest::ShowBannerAd() {
  Say("ShowBannerAd");
  Adverts::ShowBannerAd(BannerAdSize::MaxSizeBanner);
}

void SdkTest::HideBannerAd() {
  Say("HideBannerAd");
  Adverts::HideBannerAd();
}

void SdkTest::ShowInterstitialAd() {
  Say("ShowInterstitialAd");
  Adverts::ShowInterstitialAd();
}

Routine SdkTest::ShowRewardedVideoAd() {
  Say("ShowRewardedVideoAd");
  // The await is one of the arguments, so nothing is logged here until the advert call has
  // finished and its result is known.
  Say("OnRewardedVideoClose: is ended? ", co_await Adverts::RewardedVideo(""));
}

void SdkTest::TestPullBack() { Orb::PullBack(kPullBackSeconds); }

void SdkTest::Share() {
  Orb::Share(
      "", "Test Share", "", "", R"({"hello":"world"})", "test", [] { Say("Share succeeded"); },
      [] { Say("Share failed"); });
}

void SdkTest::ShowGameClubButton() { Orb::ShowGameClubButton(30, 60, 40, 40); }

// Requests

Routine SdkTest::GetRoutine() { return Http::Get<Payload>(QueryUrl(), {}, LogData, /*gzip=*/true); }
Routine SdkTest::DeleteRoutine() { return Http::Delete<Payload>(QueryUrl(), {}, LogData, /*gzip=*/true); }

Routine SdkTest::PostRoutine() {
  // The payload is serialized when this method is called. Later changes to it don't affect a
  // request that has already been created.
  return Http::Post<Payload>(TestUrl(), Http::HeadersJson(), JsonExtension::Serialize(payload), LogData,
                             /*gzip=*/true);
}

Routine SdkTest::PutRoutine() {
  return Http::Put<Payload>(TestUrl(), Http::HeadersJson(), JsonExtension::Serialize(payload), LogData,
                            /*gzip=*/true);
}

Routine SdkTest::GetAsync() { LogData(co_await Http::GetAsync<Payload>(QueryUrl(), {}, /*gzip=*/true)); }
Routine SdkTest::DeleteAsync() {
  LogData(co_await Http::DeleteAsync<Payload>(QueryUrl(), {}, /*gzip=*/true));
}

Routine SdkTest::PostAsync() {
  LogData(co_await Http::PostAsync<Payload>(TestUrl(), Http::HeadersJson(), JsonExtension::Serialize(payload),
                                            /*gzip=*/true));
}

Routine SdkTest::PutAsync() {
  LogData(co_await Http::PutAsync<Payload>(TestUrl(), Http::HeadersJson(), JsonExtension::Serialize(payload),
                                           /*gzip=*/true));
}

// Downloads

Http::Url SdkTest::BeginDownload(const char* path) {
  const Http::Url url = baseUrl + path;  // throws if malformed, before the modal is shown
  waitingModal->SetActive(true);
  return url;
}

// BeginDownload is evaluated as an argument, so the modal is already up when the request is made.
// The same holds for the other three downloads.
Routine SdkTest::GetTextureRoutine() {
  return Http::GetTexture2D(BeginDownload(kTexturePath), {}, std::bind_front(&SdkTest::ShowTexture, this));
}

Routine SdkTest::GetTextureAsync() {
  ShowTexture(co_await Http::GetTexture2DAsync(BeginDownload(kTexturePath), {}));
}

Routine SdkTest::GetAudioClipRoutine() {
  return Http::GetAudioClip(BeginDownload(kClipPath), AudioType::MPEG, {},
                            std::bind_front(&SdkTest::PlayClip, this));
}

Routine SdkTest::GetAudioClipAsync() {
  PlayClip(co_await Http::GetAudioClipAsync(BeginDownload(kClipPath), AudioType::MPEG, {}));
}

// Hides the modal before looking at the error. If the early return came first, a failed download
// would leave the modal on the screen.
void SdkTest::ShowTexture(const HttpResponse<Http::Texture>& response) {
  waitingModal->SetActive(false);
  if (response.error) return DevLog::Error("[SDKTest] ", *response.error);
  // The data is dereferenced without a check of its own, so this line has to stay behind the error
  // test.
  const Http::Texture& texture = *response.data;
  Say("texture size: ", texture->Width(), ", ", texture->Height());
  ShowAtNativeSize(image, engine::Sprite::Create(texture, Vec2(0.5f)));
  textureDialog->SetActive(true);
}

void SdkTest::PlayClip(const HttpResponse<Http::AudioClip>& response) {
  waitingModal->SetActive(false);
  if (response.error) return DevLog::Error("[SDKTest] ", *response.error);
  // Give the source its clip before Play, which plays whatever clip is set at that time.
  audioSource->clip = *response.data;
  audioClipDialog->SetActive(true);
  audioSource->Play();
}

// Clears the sprite as well as hiding the dialog, so that the image doesn't hold on to the
// downloaded picture while closed.
void SdkTest::CloseTextureDialog() {
  image->SetSprite(nullptr);
  textureDialog->SetActive(false);
}

void SdkTest::CloseAudioClipDialog() {
  // Stops the playback before taking the clip away from the source.
  audioSource->Stop();
  audioSource->clip = nullptr;
  audioClipDialog->SetActive(false);
}

// Loads a picture by its asset path rather than from the server, so it needs neither baseUrl nor
// the waiting modal.
Routine SdkTest::TestAA() {
  ShowAtNativeSize(aaImage, engine::AssetAs<engine::Sprite>(co_await engine::LoadAsset(kSamplePicture)));
}

void SdkTest::SaveData::Describe(Type<SaveData>& type) { type.Fields<&SaveData::message, &SaveData::num>(); }

void SdkTest::Payload::Describe(Type<Payload>& type) { type.Fields<&Payload::hello>(); }

void SdkTest::Describe(Type<SdkTest>& type) {
  type.Fields<&SdkTest::tabs, &SdkTest::tabButtons, &SdkTest::buttonNormalColor, &SdkTest::buttonActiveColor,
              &SdkTest::eventNameDropdown, &SdkTest::logLevelDropdown, &SdkTest::messageDropdown,
              &SdkTest::numDropdown, &SdkTest::baseUrl, &SdkTest::waitingModal, &SdkTest::audioClipDialog,
              &SdkTest::textureDialog, &SdkTest::audioSource, &SdkTest::image, &SdkTest::aaImage,
              &SdkTest::saveData, &SdkTest::payload>();
  // SwitchTab isn't listed because OnWake attaches it in code, with an index for each button. The
  // operations listed here take no arguments.
  type.Calls<&SdkTest::InitSDK, &SdkTest::OnMessageChange, &SdkTest::OnNumChange, &SdkTest::TestSave,
             &SdkTest::TestLoad, &SdkTest::LogEvent, &SdkTest::ShowBannerAd, &SdkTest::HideBannerAd,
             &SdkTest::ShowInterstitialAd, &SdkTest::ShowRewardedVideoAd, &SdkTest::TestPullBack,
             &SdkTest::Share, &SdkTest::ShowGameClubButton, &SdkTest::GetRoutine, &SdkTest::PostRoutine,
             &SdkTest::PutRoutine, &SdkTest::DeleteRoutine, &SdkTest::GetTextureRoutine,
             &SdkTest::GetAudioClipRoutine, &SdkTest::GetAsync, &SdkTest::PostAsync, &SdkTest::PutAsync,
             &SdkTest::DeleteAsync, &SdkTest::GetTextureAsync, &SdkTest::GetAudioClipAsync,
             &SdkTest::CloseTextureDialog, &SdkTest::CloseAudioClipDialog, &SdkTest::TestAA>();
}

}  // namespace Cloudmere::Demo

DESCRIBED(Cloudmere::Demo::SdkTest);
