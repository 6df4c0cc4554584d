/*
 * Parses fractions through a stream whose locale is fixed, so the device's language can't change
 * the decimal point.
 */
#include "engine/assets/numbers.h"

#include <locale>
#include <sstream>
#include <string>

namespace engine {
namespace {

template <class Number>
bool Parse(std::string_view text, Number& number) {
  // Keeps out what the stream would skip or might accept: leading spaces, a plus sign,
  // hexadecimal, "inf" and "nan".
  if (text.starts_with('+') || text.find_first_not_of("0123456789.eE+-") != text.npos) return false;
  std::istringstream stream{std::string(text)};
  stream.imbue(std::locale::classic());
  return stream >> number && stream.eof();
}

}  // namespace

bool detail::ParseFraction(std::string_view text, float& number) { return Parse(text, number); }
bool detail::ParseFraction(std::string_view text, double& number) { return Parse(text, number); }

}  // namespace engine
