/*
 * Turns values into text and writes finished lines to a single output, either the sink or the
 * standard error stream. The templates in the header build a line from its pieces and pass it to
 * WriteLog, which lets one thread in at a time. The verbose flag is atomic, so that Log can test
 * it without the lock.
 */
#include "engine/debug/log.h"

#include <atomic>
#include <charconv>
#include <cstdio>
#include <mutex>

#include "engine/scene/scene_object.h"

// Weak, so its address is null in builds without a sanitizer, which PrintCallers tests.
extern "C" void __sanitizer_print_stack_trace() __attribute__((weak));

namespace engine {
namespace {

std::atomic<bool> verbose = false;
std::mutex sinkMutex;
std::function<void(LogLevel, std::string_view)> sink;

template <class T>
void AppendChars(std::string& text, T value) {
  // Enough for the longest case, a double in its shortest exact form, which takes 24 characters.
  char digits[32];
  text.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
}

}  // namespace

void detail::AppendNumber(std::string& text, int64_t value) { AppendChars(text, value); }
void detail::AppendNumber(std::string& text, uint64_t value) { AppendChars(text, value); }
void detail::AppendNumber(std::string& text, float value) { AppendChars(text, value); }
void detail::AppendNumber(std::string& text, double value) { AppendChars(text, value); }

void detail::AppendVector(std::string& text, std::span<const float> values) {
  for (const float& value : values) {
    text += &value == values.data() ? "(" : ", ";
    AppendChars(text, value);
  }
  text += ')';
}

std::string detail::FormatText(std::string_view pattern, std::span<const std::string> values) {
  std::string text;
  for (size_t i = 0; i < pattern.size(); ++i) {
    const bool isSlot = pattern[i] == '{' && i + 2 < pattern.size() && pattern[i + 2] == '}';
    // A character below '0' wraps around to a huge index and one above '9' gives at least 10, so
    // "{x}" normally stays as it is. Inserted values aren't searched for slots again.
    const size_t index = isSlot ? static_cast<size_t>(pattern[i + 1] - '0') : values.size();
    if (index < values.size()) {
      text += values[index];
      i += 2;
    } else {
      text += pattern[i];
    }
  }
  return text;
}

void SetLogSink(std::function<void(LogLevel, std::string_view)> newSink) {
  // Once this returns, the previous sink is no longer running.
  const std::lock_guard lock(sinkMutex);
  sink = std::move(newSink);
}

void SetLogVerbose(bool wanted) { verbose = wanted; }
bool IsLogVerbose() { return verbose; }

void WriteLog(LogLevel level, std::string_view line) {
  const std::lock_guard lock(sinkMutex);
  if (sink) return sink(level, line);
  const char* prefix = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
  std::fprintf(stderr, "%s%.*s\n", prefix, static_cast<int>(line.size()), line.data());
}

void PrintCallers() {
  if (__sanitizer_print_stack_trace) __sanitizer_print_stack_trace();
}

void ReportFailure(const SceneObject* object) {
  const std::string where = object ? object->Path() + ": " : "";
  try {
    // Throws the current exception again to find its type. Outside a catch block this would end
    // the program.
    throw;
  } catch (const std::exception& failure) {
    Error(where, failure.what());
  } catch (...) {
    Error(where, "failed");
  }
}

}  // namespace engine
