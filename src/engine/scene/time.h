#pragma once

#include <cstdint>

namespace engine {

struct Date {
  int year = 1970, month = 1, day = 1;
  int hour = 0, minute = 0, second = 0;

  bool operator==(const Date&) const = default;
};

// Four clocks: scaled game time, real time since launch, UTC seconds and the local date.
class Time {
 public:
  static float FrameSeconds();  // scaled length of this game frame or, inside a physics step, of that step
  static float UnscaledFrameSeconds();  // unscaled length of this game frame
  static float DrawnFrameSeconds();     // unscaled time between the last two drawn frames
  static bool IsStopped();              // as during adverts: the scale is 0, so frames have no length
  static float Game();                  // scaled seconds since launch
  static double ExactGame();            // Game() in full precision, for sums that must not drift
  static int64_t FrameCount();          // game frames since launch

  static float Scale();
  static void SetScale(float scale);

  static float StepSeconds();  // length of a physics step
  static void SetStepSeconds(float seconds);
  static float StepShare();  // 0 to 1: how far this frame is from the last physics step to the next

  static double Real();  // seconds since launch; a float would be too coarse after days
  static int64_t UtcSeconds();
  static int64_t UtcMilliseconds();
  static Date LocalDate();
  static int LocalOffsetSeconds();  // local time minus UTC

  // From now on real time, UTC and the local date follow the frames instead of the machine's clock.
  static void Script(int64_t utcSeconds, int localOffsetSeconds = 0);
  static void Skip(double seconds);  // scripted clocks only: time passes without frames, as while paused
};

Date DateOf(int64_t seconds);  // `seconds` since 1970 in any time zone; returns the date in that zone
int64_t SecondsOf(const Date& date);

namespace detail {
void BeginDrawnFrame(float seconds);
void BeginGameFrame(float seconds);
bool BeginPhysicsStep();  // false when none is due in this frame
void EndPhysicsStep();
}  // namespace detail

}  // namespace engine
