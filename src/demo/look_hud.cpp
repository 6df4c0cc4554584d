/*
 * Moves a bar on in each frame, writes its fill as text, and shows the gold that Earn adds up.
 */
#include "demo/look_hud.h"

#include "engine/assets/describe.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/format.h"

namespace {
constexpr float kSecondsToFill = 40;
}

void LookHud::Earn(int amount) {
  gold += amount;
  goldText->SetText(Format::numToKMB(gold));
}

void LookHud::OnFrame() {
  // The bar itself stores the progress. The remainder carries over, so 0.99 plus 0.02 goes on at
  // 0.01.
  const float fill = std::fmod(bar->Fill() + Time::FrameSeconds() / kSecondsToFill, 1.0f);
  bar->SetFill(fill);
  // With 25 steps, a fill of 0.62 gives 15.5, shown as "15/25".
  barText->SetText(steps > 0 ? Concat(FloorToInt(fill * steps), "/", steps)
                             : Concat(FloorToInt(fill * 100), "%"));
}

void LookHud::Describe(Type<LookHud>& type) {
  type.Fields<&LookHud::bar, &LookHud::barText, &LookHud::goldText, &LookHud::steps>();
  type.Calls<&LookHud::Earn>();
}
DESCRIBED(LookHud);
