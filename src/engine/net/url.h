#pragma once

#include <string>
#include <string_view>

namespace engine {

// An absolute http or https address. Characters that aren't allowed in one are percent-encoded as UTF-8.
class Url {
 public:
  // Both constructors throw std::invalid_argument if `text` isn't such an address. The message doesn't quote
  // the text, which may contain a secret.
  Url(const std::string& text);
  Url(const char* text) : Url(std::string(text)) {}

  static bool IsValid(std::string_view text);

  const std::string& Text() const { return text_; }
  bool IsSecure() const;

 private:
  std::string text_;
};

// Writes each byte for which `mustEncode` is true as %XX.
std::string PercentEncoded(std::string_view text, bool (*mustEncode)(unsigned char));

}  // namespace engine
