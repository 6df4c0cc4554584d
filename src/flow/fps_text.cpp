#include "flow/fps_text.h"

#include "engine/assets/describe.h"
#include "engine/debug/debug_gui.h"
#include "engine/host/screen.h"
#include "engine/interface/text.h"
#include "state/game_config.h"

namespace {
// At the interface's own size of the screen, where it lies above the money.
constexpr Vec2 kDesign{1080, 1920};
constexpr float kFontSize = 50;
constexpr float kLabelWidth = 100;  // room for three digits
constexpr float kLabelTop = 20;
constexpr engine::Vec4 kRed{1, 0, 0, 1};
}  // namespace

void FpsText::Describe(Type<FpsText>& type) {
  type.Fields<&FpsText::label, &FpsText::updateInterval>();
  type.LaunchAlways();
}
DESCRIBED(FpsText);

void FpsText::OnStart() {
  if (!GameConfig::instance || GameConfig::instance->buildType == EBuildType::APK) SetEnabled(false);
  timeRemaining = updateInterval;
  lastSample = Time::Real();
}

void FpsText::OnFrame() {
  const float seconds = Time::Real() - lastSample;
  // Only a drawn frame has a rate; the further game frames of a slow one take next to no time.
  if (seconds <= Time::DrawnFrame() / 2) return;
  lastSample += seconds;
  ++frames;
  accumulated += 1 / seconds;
  timeRemaining -= seconds;
  if (timeRemaining > 0) return;
  curFps = accumulated / frames;
  accumulated = frames = 0;
  timeRemaining = updateInterval;
}

void FpsText::OnDebugGui() {
  const std::string text = Concat(RoundToInt(curFps));
  const Vec2 screen = engine::Screen::Size();
  const float scale = std::min(screen.x / kDesign.x, screen.y / kDesign.y);
  engine::DebugGui::SetFontSize(RoundToInt(kFontSize * scale));
  engine::DebugGui::Label(
      {screen.x - kLabelWidth * scale, kLabelTop * scale, kLabelWidth * scale, kFontSize * scale}, text,
      kRed);
  if (label) label->SetText(text);
}
