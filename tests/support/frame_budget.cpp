/*
 * Measures each played frame with a dry draw and judges the collected counts when the budget is
 * destroyed. The constructor publishes the object through `counting`, where the static CountFrame
 * finds it; without a budget, CountFrame returns before drawing. There is one such pointer, so a
 * second budget would take over the counting, and the end of either would stop it.
 */
#include "support/frame_budget.h"

#include <gtest/gtest.h>

#include <iostream>

#include "engine/graphics/graphics.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"

namespace {

FrameBudget* counting = nullptr;

void Judge(const char* what, std::vector<int>& counts, int limit) {
  const auto most = std::ranges::max_element(counts);
  const auto over = std::ranges::count_if(counts, [limit](int count) { return count > limit; });
  // The index starts at 0 and covers recorded frames only, so frames skipped for new icons shift
  // it.
  EXPECT_LE(*most, limit) << what << " in frame " << most - counts.begin() << "; " << over << " of "
                          << counts.size() << " frames are over the budget";
  if (!std::getenv("GREENHOLD_COUNTS")) return;
  // Taken before the sort, which reorders the counts and would leave `most` at another frame's
  // value.
  const auto dearest = most - counts.begin();
  std::ranges::sort(counts);
  std::cout << testing::UnitTest::GetInstance()->current_test_info()->name() << ": " << what << " median "
            << counts[counts.size() / 2] << ", most " << counts.back() << " in frame " << dearest << " of "
            << counts.size() << "\n";
}

}  // namespace

FrameBudget::FrameBudget(FrameLimits limits) : limits_(limits) {
  engine::Screen::SetSize(kWidth, kHeight);
  counting = this;
}

FrameBudget::~FrameBudget() {
  counting = nullptr;
  // Judge dereferences the largest element, so it needs at least one recorded frame.
  if (vertices_.empty()) {
    ADD_FAILURE() << "no frame was played under the budget";
    return;
  }
  Judge("vertices", vertices_, limits_.vertices);
  Judge("draw calls", drawCalls_, limits_.drawCalls);
}

void FrameBudget::CountFrame() {
  if (!counting) return;
  engine::Display::DrawDry();
  if (engine::Graphics::LastFrame().pictures > 0) {
    // Frames with new icons don't count. This draws all icons now, or a short test might have no other frame.
    while (engine::Graphics::LastFrame().pictures > 0) engine::Display::DrawDry();
    return;
  }
  const engine::FrameStats& cost = engine::Graphics::LastFrame();
  counting->vertices_.push_back(cost.vertices);
  counting->drawCalls_.push_back(cost.drawCalls);
}
