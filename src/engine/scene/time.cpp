/*
 * Advances game time by the frame lengths it is given, and takes real time, UTC and the local
 * offset from the machine or, after Script, from scripted values. BeginDrawnFrame moves the
 * scripted clocks on; BeginGameFrame adds the scaled frame to game time and to the time since the
 * last physics step. BeginPhysicsStep uses up that time, and until EndPhysicsStep is called,
 * FrameSeconds gives the length of the step.
 */
#include "engine/scene/time.h"

#include <algorithm>
#include <chrono>
#include <ctime>

#include "engine/scene/per_run.h"

namespace engine {
namespace {

namespace chrono = std::chrono;

constexpr double kRounding = 1e-6;  // seconds; a sum of rounded frame times may fall just short of a step

struct Clocks {
  float frame = 0;
  float unscaledFrame = 0;
  float drawnFrame = 0;
  float scale = 1;
  float step = 0.02f;
  bool inStep = false;
  double game = 0;
  double sinceStep = 0;
  int64_t frameCount = 0;

  chrono::steady_clock::time_point launch = chrono::steady_clock::now();
  bool scripted = false;
  double scriptedReal = 0;
  double scriptedUtc = 0;
  int scriptedOffset = 0;
};

PerRun<Clocks> clocks;

}  // namespace

float Time::FrameSeconds() { return clocks->inStep ? clocks->step : clocks->frame; }
float Time::UnscaledFrameSeconds() { return clocks->unscaledFrame; }
float Time::DrawnFrameSeconds() { return clocks->drawnFrame; }
bool Time::IsStopped() { return FrameSeconds() == 0; }
float Time::Game() { return static_cast<float>(clocks->game); }
double Time::ExactGame() { return clocks->game; }
int64_t Time::FrameCount() { return clocks->frameCount; }

float Time::Scale() { return clocks->scale; }
// Takes effect with the next BeginGameFrame; the present frame keeps its length. A negative scale
// becomes 0, so that game time can't run backwards.
void Time::SetScale(float scale) { clocks->scale = std::max(0.f, scale); }

float Time::StepSeconds() { return clocks->step; }
// The minimum keeps StepShare from dividing by 0, and keeps the upper bound of the clamp in
// BeginPhysicsStep above the lower one.
void Time::SetStepSeconds(float seconds) { clocks->step = std::max(0.001f, seconds); }
float Time::StepShare() { return std::clamp(static_cast<float>(clocks->sinceStep / clocks->step), 0.f, 1.f); }

double Time::Real() {
  if (clocks->scripted) return clocks->scriptedReal;
  return chrono::duration<double>(chrono::steady_clock::now() - clocks->launch).count();
}

int64_t Time::UtcMilliseconds() {
  if (clocks->scripted) return std::llround(clocks->scriptedUtc * 1000);
  return chrono::duration_cast<chrono::milliseconds>(chrono::system_clock::now().time_since_epoch()).count();
}

int64_t Time::UtcSeconds() { return UtcMilliseconds() / 1000; }
Date Time::LocalDate() { return DateOf(UtcSeconds() + LocalOffsetSeconds()); }

int Time::LocalOffsetSeconds() {
  if (clocks->scripted) return clocks->scriptedOffset;
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return static_cast<int>(local.tm_gmtoff);
}

// Leaves scriptedReal alone: BeginDrawnFrame adds to it even before this call, so real time
// doesn't start again at 0.
void Time::Script(int64_t utcSeconds, int localOffsetSeconds) {
  clocks->scripted = true;
  clocks->scriptedUtc = static_cast<double>(utcSeconds);
  clocks->scriptedOffset = localOffsetSeconds;
}

void Time::Skip(double seconds) {
  clocks->scriptedReal += seconds;
  clocks->scriptedUtc += seconds;
}

Date DateOf(int64_t seconds) {
  const chrono::sys_seconds moment{chrono::seconds(seconds)};
  // Rounds down, so that moments before 1970 get the right day: -1 falls on 31 December 1969 with
  // a `clock` of 86399, which is 23:59:59.
  const chrono::sys_days day = chrono::floor<chrono::days>(moment);
  const chrono::year_month_day date(day);
  const int clock = static_cast<int>((moment - day).count());
  return {static_cast<int>(date.year()),
          static_cast<int>(static_cast<unsigned>(date.month())),
          static_cast<int>(static_cast<unsigned>(date.day())),
          clock / 3600,
          clock / 60 % 60,
          clock % 60};
}

int64_t SecondsOf(const Date& date) {
  // A day past the end of its month runs on into the next one: 30 February 2023 counts as 2 March.
  const chrono::sys_days day = chrono::year(date.year) / date.month / date.day;
  return chrono::sys_seconds(day).time_since_epoch().count() + date.hour * 3600 + date.minute * 60 +
         date.second;
}

void detail::BeginDrawnFrame(float seconds) {
  clocks->drawnFrame = seconds;
  Time::Skip(seconds);
}

void detail::BeginGameFrame(float seconds) {
  Clocks& now = *clocks;
  now.unscaledFrame = seconds;
  now.frame = seconds * now.scale;
  now.game += now.frame;
  now.sinceStep += now.frame;
  ++now.frameCount;
}

bool detail::BeginPhysicsStep() {
  Clocks& now = *clocks;
  // With a step of 0.02, a frame of 0.05 leaves 0.03, which is cut to 0.019998. That is short of a
  // step by more than kRounding, so the next step can't come due without new time. The lower bound
  // is for a step taken a rounding error early, which would leave a negative rest.
  if (now.sinceStep + kRounding < now.step) return false;
  // There is at most one step per frame, so a backlog of more than one is dropped.
  now.sinceStep = std::clamp(now.sinceStep - now.step, 0.0, now.step - 2 * kRounding);
  now.inStep = true;
  return true;
}

void detail::EndPhysicsStep() { clocks->inStep = false; }

}  // namespace engine
