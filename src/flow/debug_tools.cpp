/*
 * Holds small helpers for testing and device checks. A component counts taps on a hidden button
 * and flips a flag when enough of them come in time. A separate function rates the device from 0
 * to 2 by its graphics vendor, processors and memory. The last component only describes its one
 * field.
 */
#include "flow/debug_tools.h"

#include "engine/assets/describe.h"
#include "engine/host/device.h"
#include "framework/vela/tools.h"
#include "state/game_config.h"

namespace {
constexpr int kWeakGraphicsVendorId = 0x8086;
// Inclusive: a device with exactly this many processors still gets level 0.
constexpr int kFewProcessors = 4;
// Megabytes.
constexpr int kHighGraphicsMemory = 6000;
constexpr int kMiddleGraphicsMemory = 2000;
constexpr int kHighMemory = 8000;
constexpr int kMiddleMemory = 4000;
}  // namespace

void Src_GM::Describe(Type<Src_GM>& type) {
  type.Fields<&Src_GM::GM_Obj, &Src_GM::totalCount, &Src_GM::resetTime>();
}
DESCRIBED(Src_GM);

void Src_GM::OnStart() {
  clickCount = 0;
  Tools::AddButtonEvent(GM_Obj, [this] { ClickGM(); });
  // Without a game configuration the build counts as APK, so the flag starts as false.
  const EBuildType build = GameConfig::instance ? GameConfig::instance->buildType : EBuildType::APK;
  showGM = build == EBuildType::Test || build == EBuildType::AutoTest;
}

void Src_GM::OnDestroy() { Tools::RemoveAllButtonEvent(GM_Obj); }

void Src_GM::ClickGM() {
  // Only the tap that finds the count at 0 starts the timer. With `totalCount` at 10, the tenth
  // tap raises the count to 10 and passes the check below.
  if (clickCount++ == 0) {
    Delay(this, static_cast<float>(resetTime), [this] {
      clickCount = 0;
      Log("-----显示/隐藏GM----- reset");
    });
  }
  if (clickCount != totalCount) return;
  clickCount = 0;
  // Runs before the flag changes, so the message is chosen by the old value: true means that it is
  // about to be hidden.
  Log(*showGM ? "-----隐藏GM----- success" : "-----显示GM----- success");
  showGM = !*showGM;
}

int DevicePerformanceUtil::GetDevicePerformanceLevel() {
  const engine::DeviceInfo& device = engine::Device::Info();
  if (device.graphicsVendorId == kWeakGraphicsVendorId) return 0;
  Log("CPU核心数:", device.processorCount);
  if (device.processorCount <= kFewProcessors) return 0;
  Log("显存:", device.graphicsMemoryMegabytes);
  Log("内存:", device.memoryMegabytes);
  // Both limits must be met, so the weaker of the two memories decides. For example, 8000 MB of
  // graphics memory with 6000 MB of main memory misses level 2 and gives 1.
  if (device.graphicsMemoryMegabytes >= kHighGraphicsMemory && device.memoryMegabytes >= kHighMemory)
    return 2;
  return device.graphicsMemoryMegabytes >= kMiddleGraphicsMemory && device.memoryMegabytes >= kMiddleMemory
             ? 1
             : 0;
}

void InputSystemSwitcher::Describe(Type<InputSystemSwitcher>& type) {
  type.Fields<&InputSystemSwitcher::eventS>();
}
DESCRIBED(InputSystemSwitcher);
