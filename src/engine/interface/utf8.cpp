/*
 * Converts between UTF-8 and single letters. TakeLetter removes at least one byte per call, even
 * for invalid input, so the loop in FromUtf8 ends.
 */
#include "engine/interface/utf8.h"

#include <cstdint>

namespace engine {
namespace {
constexpr char32_t kBrokenLetter = U'?';
}

char32_t TakeLetter(std::string_view& text) {
  const auto first = static_cast<uint8_t>(text.front());
  text.remove_prefix(1);
  if (first < 0x80) return first;
  if (first < 0xC0) return kBrokenLetter;
  const int more = first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
  // Keeps the 5, 4 or 3 value bits of the first byte: E2 82 AC starts with 2 and grows to 0x20AC.
  char32_t letter = first & (0x3F >> more);
  for (int i = 0; i < more; i++) {
    // The unfitting byte stays in the text and may begin the next letter: E2 41 gives "?" and then
    // "A".
    if (text.empty() || (text.front() & 0xC0) != 0x80) return kBrokenLetter;
    letter = letter << 6 | (text.front() & 0x3F);
    text.remove_prefix(1);
  }
  return letter;
}

std::u32string FromUtf8(std::string_view text) {
  std::u32string letters;
  while (!text.empty()) letters += TakeLetter(text);
  return letters;
}

std::string ToUtf8(std::u32string_view letters) {
  constexpr uint8_t kFirstByte[] = {0, 0xC0, 0xE0, 0xF0};
  std::string text;
  for (const char32_t letter : letters) {
    const int more = letter < 0x80 ? 0 : letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
    text += static_cast<char>(kFirstByte[more] | letter >> 6 * more);
    for (int i = more - 1; i >= 0; i--) text += static_cast<char>(0x80 | (letter >> 6 * i & 0x3F));
  }
  return text;
}

}  // namespace engine
