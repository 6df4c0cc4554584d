/*
 * Reads, checks and changes amounts that a save document keeps as decimal text. LoadAmount parses
 * the text directly and turns to RequireAmount only if that fails, then parses once more.
 * ChangeAmount builds on LoadAmount and writes the clamped result back as text.
 */
#include "state/save/saved_amount.h"

#include <limits>
#include <stdexcept>

#include "engine/assets/numbers.h"
#include "engine/debug/log.h"
#include "engine/storage/saves.h"

using engine::ParseNumber;

uint64_t ParseAmount(std::string_view text) {
  if (const std::optional<uint64_t> amount = ParseNumber<uint64_t>(text)) return *amount;
  throw std::invalid_argument(engine::Concat('"', text, "\" is no amount"));
}

void RequireAmount(engine::SaveDocument& document, std::string_view key) {
  document.Require<std::string>(
      key, "an amount", [](std::string_view text) { return ParseNumber<uint64_t>(text).has_value(); });
}

uint64_t LoadAmount(engine::SaveDocument& document, std::string_view key) {
  if (const std::optional<uint64_t> amount = ParseNumber<uint64_t>(document.Get(key, "0"))) return *amount;
  RequireAmount(document, key);
  // If the text still doesn't parse after the check, ParseAmount throws.
  return ParseAmount(document.Get(key, "0"));
}

void RequireCount(engine::SaveDocument& document, std::string_view key, int min) {
  document.Require<int>(key, engine::Concat("a count from ", min),
                        [min](int count) { return count >= min && IsCount(count); });
}

void ChangeAmount(engine::SaveDocument& document, std::string_view key, uint64_t amount, bool minus) {
  const uint64_t held = LoadAmount(document, key);
  const uint64_t room = std::numeric_limits<uint64_t>::max() - held;
  // The operand is limited before the arithmetic, because unsigned values would wrap around. With
  // 5 held, subtracting 8 takes min(8, 5) = 5 and leaves 0.
  document.Set(key, std::to_string(minus ? held - std::min(amount, held) : held + std::min(amount, room)));
}
