#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "engine/assets/type.h"
#include "engine/scene/maths.h"

namespace engine {

class SceneObject;

namespace detail {
void AppendNumber(std::string& text, int64_t value);
void AppendNumber(std::string& text, uint64_t value);
void AppendNumber(std::string& text, float value);
void AppendNumber(std::string& text, double value);
void AppendVector(std::string& text, std::span<const float> values);
std::string FormatText(std::string_view pattern, std::span<const std::string> values);
}  // namespace detail

// Writes bools as "True" and "False", floats as short as possible, enumerations by name, vectors as "(1, 2,
// 3)".
template <class T>
void Append(std::string& text, const T& value) {
  if constexpr (std::same_as<T, bool>) {
    text += value ? "True" : "False";
  } else if constexpr (std::same_as<T, char> || std::convertible_to<const T&, std::string_view>) {
    text += value;
  } else if constexpr (DescribedEnum<T>) {
    text += EnumName(value);
  } else if constexpr (std::floating_point<T>) {
    detail::AppendNumber(text, value);
  } else if constexpr (std::unsigned_integral<T>) {
    detail::AppendNumber(text, static_cast<uint64_t>(value));
  } else if constexpr (std::integral<T> || std::is_enum_v<T>) {
    detail::AppendNumber(text, static_cast<int64_t>(value));
  } else {
    detail::AppendVector(text, std::span(&value.x, T::length()));
  }
}

// Concat("gold ", 5) is "gold 5".
template <class... Pieces>
std::string Concat(const Pieces&... pieces) {
  std::string text;
  (Append(text, pieces), ...);
  return text;
}

// FormatText("第 {0} 天", 3) is "第 3 天". Braces without a value stay as they are.
template <class... Values>
std::string FormatText(std::string_view pattern, const Values&... values) {
  const std::string texts[] = {Concat(values)...};
  return detail::FormatText(pattern, texts);
}

enum class LogLevel { Info, Warning, Error };

// Without a sink, lines go to the standard error stream. They may come from any thread; the sink gets one at
// a time, and must not log anything itself.
void SetLogSink(std::function<void(LogLevel, std::string_view)> sink);
void SetLogVerbose(bool verbose);  // whether Log writes anything
bool IsLogVerbose();
void WriteLog(LogLevel level, std::string_view line);

// Pass the pieces, not a finished text, so that the text is only built if it is logged.
template <class... Pieces>
void Log(const Pieces&... pieces) {
  if (IsLogVerbose()) WriteLog(LogLevel::Info, Concat(pieces...));
}
template <class... Pieces>
void Warn(const Pieces&... pieces) {
  WriteLog(LogLevel::Warning, Concat(pieces...));
}
template <class... Pieces>
void Error(const Pieces&... pieces) {
  WriteLog(LogLevel::Error, Concat(pieces...));
}

// Call this in a catch block: it logs what was thrown, with the object's path.
void ReportFailure(const SceneObject* object);

// Call this before throwing an error that is the caller's fault: builds with sanitizers then print the call
// stack.
void PrintCallers();

// Runs game code. If that throws, the exception is logged and goes no further, and the result is false. The
// object may be null.
template <class F>
bool Guarded(const SceneObject* object, F&& code) {
  try {
    code();
    return true;
  } catch (...) {
    ReportFailure(object);
    return false;
  }
}

}  // namespace engine
