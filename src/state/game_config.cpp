/*
 * Settles, when the components wake, the switches that other code reads: the build type, the kind
 * of device and the test groups. GameConfig compares the device model with a built-in list and
 * with the table of low-end devices. ABTestSetting lets one object survive per run, and copies its
 * group to a static value when TestSwitchAB is called.
 */
#include "state/game_config.h"

#include <cctype>

#include "engine/assets/describe.h"
#include "engine/host/device.h"
#include "engine/storage/saves.h"
#include "sdk/ga_wrap.h"
#include "state/tables/new_config.h"

namespace {

constexpr std::string_view kPixelPhones[] = {"Google Pixel 6", "Google Pixel 6a", "Google Pixel 6 Pro",
                                             "Google Pixel 7", "Google Pixel 7 Pro"};
constexpr char kPixelGroupKey[] = "PixelGroup";

bool SameIgnoringCase(std::string_view a, std::string_view b) {
  return std::ranges::equal(
      a, b, [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

}  // namespace

void GameConfig::Describe(Type<GameConfig>& type) {
  type.Fields<&GameConfig::buildType, &GameConfig::debug, &GameConfig::mainSceneType>();
}
DESCRIBED(GameConfig);

void GameConfig::OnWake() {
  if (!instance) instance = this;
  buildType = buildTypeOfRun->value_or(buildType);

  const std::string& model = engine::Device::Info().model;
  isGoogleDevice =
      std::ranges::any_of(kPixelPhones, [&](auto phone) { return SameIgnoringCase(model, phone); });
  Log(FormatText("DeviceMode 设备型号 : {0}, isGoogleDevice {1}", model, isGoogleDevice));
  if (isGoogleDevice) JoinPixelGroup();
  // A failure while reading the table is only logged, so isLowDevice keeps its value and waking
  // continues.
  try {
    CheckLowDevice(model);
  } catch (const std::exception& failure) {
    Log("ex:", failure.what());
  }
}

// Chooses the group for the test on Pixel phones at random, once per installation.
void GameConfig::JoinPixelGroup() {
  engine::SaveDocument& save = engine::Saves::Player();
  if (!save.Has(kPixelGroupKey)) save.Set(kPixelGroupKey, std::string(Random::Value() < 0.5f ? "B" : "A"));
  const bool inGroupA = save.Get<std::string>(kPixelGroupKey, "A") == "A";
  // Group A turns the plane off. Group B keeps it on, which is also the default for phones outside
  // the test.
  EnablePaintPlane = !inGroupA;
  GAWrap::CustomEvent2(inGroupA ? GACustomDimensions2::pixelGrassA : GACustomDimensions2::pixelGrassB);
  Log(inGroupA ? "PixelGroup A" : "PixelGroup B");
}

void GameConfig::CheckLowDevice(std::string_view model) {
  const size_t afterMaker = model.find(' ');
  // The table may name a device with or without its maker: for the model "Maker X1" the variant is
  // "X1", and either spelling matches. A model without a space gives an empty variant.
  const std::string_view variant = afterMaker == model.npos ? "" : model.substr(afterMaker + 1);
  Log("deviceModel:", model, " deviceVariant:", variant);
  for (const 低端机表_Entity& device : NewConfig::data_lowDeviceConfig().LowDevice) {
    if (SameIgnoringCase(model, device.name) || SameIgnoringCase(variant, device.name)) {
      Log("isLowDevice");
      isLowDevice = true;
    }
  }
}

void ABTestSetting::Describe(Type<ABTestSetting>& type) {
  type.Fields<&ABTestSetting::testGroup, &ABTestSetting::furnitureStyle>();
}
DESCRIBED(ABTestSetting);

void ABTestSetting::OnWake() {
  if (!isOriginal_) {
    DestroyNow(Object());
    return;
  }
  instance = this;
  isOriginal_ = false;
}

void ABTestSetting::TestSwitchAB() {
  ::TestGroup& group = instance->testGroup;
  // Only A and B change places. An object set to C or D keeps its group, which is still copied to
  // TestGroup.
  if (group == ::TestGroup::A) {
    group = ::TestGroup::B;
  } else if (group == ::TestGroup::B) {
    group = ::TestGroup::A;
  }
  TestGroup = group;
  IsCompleted = true;
}
