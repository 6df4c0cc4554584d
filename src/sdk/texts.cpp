/*
 * Formats and parses days, shortens ids for display and encodes URL parts. The functions keep no
 * state, and ParseDay reads what DayText writes.
 */
#include "sdk/texts.h"

#include <cctype>
#include <chrono>
#include <cstdio>

#include "engine/net/url.h"

namespace Cloudmere {
namespace {
constexpr size_t kShownOfSecret = 4;
}

std::string DayText(const engine::Date& date) {
  // Three ints of up to 11 characters, two hyphens and the final null need 36 bytes.
  char text[40];
  std::snprintf(text, sizeof text, "%04d-%02d-%02d", date.year, date.month, date.day);
  return text;
}

// The shape alone isn't enough: "2023-02-30" passes the first check, but ok() refuses it.
std::optional<engine::Date> ParseDay(std::string_view text) {
  if (text.size() != 10 || text[4] != '-' || text[7] != '-') return std::nullopt;
  const auto year = ParseNumber<int>(text.substr(0, 4));
  const auto month = ParseNumber<int>(text.substr(5, 2));
  const auto day = ParseNumber<int>(text.substr(8, 2));
  if (!year || !month || !day || !(std::chrono::year(*year) / *month / *day).ok()) return std::nullopt;
  return engine::Date{*year, *month, *day};
}

engine::Date Today() {
  const engine::Date now = engine::Time::LocalDate();
  return {now.year, now.month, now.day};
}

// "abcdefgh" becomes "***efgh". Four characters or fewer become "***", or the secret would appear
// whole.
std::string LastFour(std::string_view secret) {
  return "***" +
         std::string(secret.size() > kShownOfSecret ? secret.substr(secret.size() - kShownOfSecret) : "");
}

std::string PercentEncoded(std::string_view value) {
  return engine::PercentEncoded(value, [](unsigned char byte) {
    return !std::isalnum(byte) && byte != '-' && byte != '_' && byte != '.' && byte != '~';
  });
}

}  // namespace Cloudmere
