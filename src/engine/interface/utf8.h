#pragma once

#include <string>
#include <string_view>

namespace engine {

// Removes the first letter of a text that isn't empty, and returns it; "?" for invalid bytes.
char32_t TakeLetter(std::string_view& text);
std::u32string FromUtf8(std::string_view text);
std::string ToUtf8(std::u32string_view letters);

}  // namespace engine
