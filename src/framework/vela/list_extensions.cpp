/*
 * Turns the text of table cells into numbers and lists. StringToArray cuts the text at commas and
 * hands each part to Convert, which copies a text or parses a number. ToInt uses the same Parse,
 * but returns a default where Convert throws.
 */
#include "framework/vela/list_extensions.h"

#include <optional>
#include <stdexcept>
#include <type_traits>

#include "engine/assets/numbers.h"

namespace {

// The number may have a plus sign, and blanks around it. The decimal mark is "." on every device.
template <class Number>
std::optional<Number> Parse(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n";
  const size_t first = text.find_first_not_of(kBlanks);
  if (first == std::string_view::npos) return std::nullopt;
  text = text.substr(first, text.find_last_not_of(kBlanks) + 1 - first);
  // "+-5" keeps its plus sign, since removing it would turn the text into a valid -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  return engine::ParseNumber<Number>(text);
}

template <class T>
T Convert(std::string_view part) {
  if constexpr (std::is_same_v<T, std::string>) {
    return std::string(part);
  } else {
    const std::optional<T> number = Parse<T>(part);
    if (!number) throw std::invalid_argument("\"" + std::string(part) + "\" is not a number");
    return *number;
  }
}

}  // namespace

template <class T>
std::vector<T> ListExtensions::StringToArray(std::string_view text) {
  // There is always one part more than there are commas: "a," gives "a" and "", and an empty text
  // gives one empty part, which throws for numbers.
  std::vector<T> parts;
  while (true) {
    const size_t comma = text.find(',');
    parts.push_back(Convert<T>(text.substr(0, comma)));
    if (comma == std::string_view::npos) return parts;
    text.remove_prefix(comma + 1);
  }
}

// The template's body is in this file, so another element type needs its own line here to link.
template std::vector<int> ListExtensions::StringToArray(std::string_view);
template std::vector<float> ListExtensions::StringToArray(std::string_view);
template std::vector<std::string> ListExtensions::StringToArray(std::string_view);

int SystemStringExtension::ToInt(std::string_view text, int defaultValue) {
  return Parse<int>(text).value_or(defaultValue);
}
