#pragma once

#include <vector>

// The limits for one frame, chosen for a mid-range phone's graphics chip.
struct FrameLimits {
  int vertices;
  int drawCalls;
};
inline constexpr FrameLimits kAnyFrame{250'000, 60};     // of any level or house, with the whole party
inline constexpr FrameLimits kMowingFrame{200'000, 60};  // leaves room for what other kinds of work add
inline constexpr FrameLimits kHouseFrame{110'000, 60};   // without guests
inline constexpr FrameLimits kFarmFrame{125'000, 60};    // has beds, pens and animals around the house

// While a FrameBudget exists, the screen is a tall phone's, and every frame that the test plays is measured
// as if it were drawn. That needs no graphics context and takes about as long as playing the frame. The test
// fails if a frame exceeds the limits. Frames that draw icons for the first time don't count.
// GREENHOLD_COUNTS=1 prints the numbers.
//
//   ASSERT_TRUE(EnterLevel());
//   const FrameBudget budget;
//   ... play the day ...
class FrameBudget {
 public:
  static constexpr int kWidth = 1080, kHeight = 2400;

  explicit FrameBudget(FrameLimits limits = kAnyFrame);
  FrameBudget(const FrameBudget&) = delete;
  ~FrameBudget();

  static void CountFrame();  // GameTestBase::Frames calls it

 private:
  FrameLimits limits_;
  std::vector<int> vertices_, drawCalls_;
};
