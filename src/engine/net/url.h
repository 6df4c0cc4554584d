#pragma once

#include <string>
#include <string_view>

namespace engine {

// An absolute http or https address. What may not stand in one is percent-encoded as UTF-8.
class Url {
 public:
  // These throw std::invalid_argument for any other text, without quoting it: it may hold a secret.
  Url(const std::string& text);
  Url(const char* text) : Url(std::string(text)) {}

  static bool IsValid(std::string_view text);

  const std::string& Text() const { return text_; }
  bool IsSecure() const;

 private:
  std::string text_;
};

// Writes each byte as %XX for which `mustEncode` holds.
std::string PercentEncoded(std::string_view text, bool (*mustEncode)(unsigned char));

}  // namespace engine
