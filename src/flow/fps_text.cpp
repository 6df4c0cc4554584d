/*
 * Measures the real time between drawn frames and shows the average rate as red text, renewed once
 * per `updateInterval`. OnFrame collects the samples, and OnDebugGui draws the latest result.
 */
#include "flow/fps_text.h"

#include "engine/assets/describe.h"
#include "engine/debug/debug_gui.h"
#include "engine/host/screen.h"
#include "engine/interface/text.h"
#include "state/game_config.h"

namespace {
// In screen pixels.
constexpr int kFontSize = 50;
constexpr float kLabelWidth = 50;
constexpr float kLabelTop = 20;
constexpr engine::Vec4 kRed{1, 0, 0, 1};
}  // namespace

void FpsText::Describe(Type<FpsText>& type) {
  type.Fields<&FpsText::label, &FpsText::updateInterval>();
  type.LaunchAlways();
}
DESCRIBED(FpsText);

void FpsText::OnStart() {
  // A missing configuration is treated like a release build.
  if (!GameConfig::instance || GameConfig::instance->buildType == EBuildType::APK) SetEnabled(false);
  timeRemaining = updateInterval;
  // Without this, the first sample would be measured from 0 on the clock.
  lastSample = Time::Real();
}

void FpsText::OnFrame() {
  const float seconds = Time::Real() - lastSample;
  // Skips the extra game frames after a slow frame. They aren't drawn, and take next to no time.
  if (seconds <= Time::DrawnFrameSeconds() / 2) return;
  // Not reached for skipped frames, so their time is counted in the next sample and none is lost.
  lastSample += seconds;
  ++frames;
  accumulated += 1 / seconds;
  timeRemaining -= seconds;
  if (timeRemaining > 0) return;
  // This averages the rates, not the times: frames of 0.01 s and 0.04 s give (100 + 25) / 2 =
  // 62.5, although two frames in 0.05 s would be 40 per second.
  curFps = accumulated / frames;
  accumulated = frames = 0;
  timeRemaining = updateInterval;
}

void FpsText::OnDebugGui() {
  const std::string text = Concat(RoundToInt(curFps));
  engine::DebugGui::SetFontSize(kFontSize);
  // Placed from the right edge: on a screen 1920 pixels wide, the label starts at 1870.
  engine::DebugGui::Label({engine::Screen::Size().x - kLabelWidth, kLabelTop, kLabelWidth, kFontSize}, text,
                          kRed, 1);
  if (label) label->SetText(text);
}
