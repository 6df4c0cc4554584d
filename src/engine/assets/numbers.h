#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string_view>

namespace engine {

namespace detail {
// These don't use from_chars, which the phones' standard library lacks for floating-point numbers.
bool ParseFraction(std::string_view text, float& number);
bool ParseFraction(std::string_view text, double& number);
}  // namespace detail

// Empty unless the whole text is one finite number in range. The decimal point is "." on every device.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
  Number number{};
  if constexpr (std::floating_point<Number>) {
    return detail::ParseFraction(text, number) ? std::optional(number) : std::nullopt;
  } else {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
  }
}

}  // namespace engine
