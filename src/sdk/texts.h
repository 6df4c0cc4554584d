#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/time.h"

namespace Cloudmere {

// Stored days are always yyyy-MM-dd: a changed device language must not change what they mean.
std::string DayText(const engine::Date& date);
std::optional<engine::Date> ParseDay(std::string_view text);
engine::Date Today();  // local, at midnight

std::string LastFour(std::string_view secret);  // all that the log may show of an id
std::string PercentEncoded(std::string_view value);

// None unless the whole text is one number that fits.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
  Number number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}  // namespace Cloudmere
