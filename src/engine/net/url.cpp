/*
 * Checks and normalises web addresses. A Url percent-encodes its text first and then has libcurl
 * parse the result, so an existing Url holds an address that passed; IsValid runs the same check
 * without throwing.
 */
#include "engine/net/url.h"

#include <curl/curl.h>
#include <strings.h>

#include <memory>
#include <stdexcept>

namespace engine {
namespace {

bool BeginsWith(const std::string& text, std::string_view scheme) {
  return strncasecmp(text.c_str(), scheme.data(), scheme.size()) == 0;
}

std::string Encoded(std::string_view text) {
  // The percent sign is left alone, so what is already encoded isn't encoded twice: "a b%20c"
  // becomes "a%20b%20c".
  return PercentEncoded(text, [](unsigned char byte) {
    return byte <= ' ' || byte >= 0x7F ||
           std::string_view("\"<>\\^`{|}").find(byte) != std::string_view::npos;
  });
}

bool IsWellFormed(const std::string& text) {
  const std::unique_ptr<CURLU, void (*)(CURLU*)> parsed(curl_url(), curl_url_cleanup);
  // The scheme is checked separately, because libcurl's parser accepts others, such as ftp.
  return (BeginsWith(text, "http://") || BeginsWith(text, "https://")) &&
         curl_url_set(parsed.get(), CURLUPART_URL, text.c_str(), 0) == CURLUE_OK;
}

}  // namespace

Url::Url(const std::string& text) : text_(Encoded(text)) {
  if (!IsWellFormed(text_)) throw std::invalid_argument("that is no http or https address");
}

bool Url::IsValid(std::string_view text) { return IsWellFormed(Encoded(text)); }

bool Url::IsSecure() const { return BeginsWith(text_, "https:"); }

std::string PercentEncoded(std::string_view text, bool (*mustEncode)(unsigned char)) {
  constexpr std::string_view kDigits = "0123456789ABCDEF";
  std::string encoded;
  for (const unsigned char byte : text) {
    if (mustEncode(byte)) {
      // One digit for each half of the byte: 0xC3 becomes %C3.
      encoded += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
    } else {
      encoded += static_cast<char>(byte);
    }
  }
  return encoded;
}

}  // namespace engine
