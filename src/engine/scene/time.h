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
  static float Frame();          // scaled seconds of this game frame; the step's length inside a physics step
  static float UnscaledFrame();  // the same without the scale
  static float DrawnFrame();     // unscaled seconds between the last two pictures
  static float Game();           // scaled seconds since launch
  static double ExactGame();     // the same, for sums that must not drift
  static int64_t FrameCount();   // game frames since launch

  static float Scale();
  static void SetScale(float scale);

  static float Step();  // seconds of a physics step
  static void SetStep(float seconds);
  static float StepShare();  // 0 to 1: how far this frame has come from the last physics step to the next

  static double Real();  // a process may live for weeks
  static int64_t UtcSeconds();
  static int64_t UtcMilliseconds();
  static Date LocalDate();
  static int LocalOffsetSeconds();  // local time less UTC

  // From now on the real clocks follow the frames instead of the machine.
  static void Script(int64_t utcSeconds, int localOffsetSeconds = 0);
  static void Skip(double seconds);  // scripted clocks only: time passes without frames, as while paused
};

Date DateOf(int64_t seconds);  // seconds since 1970, in whatever zone they are counted
int64_t SecondsOf(const Date& date);

namespace detail {
void BeginDrawnFrame(float seconds);
void BeginGameFrame(float seconds);
bool BeginPhysicsStep();  // false when none is due in this frame
void EndPhysicsStep();
}  // namespace detail

}  // namespace engine
