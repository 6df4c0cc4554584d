#include "state/save/saved_amount.h"

#include <charconv>
#include <limits>
#include <stdexcept>

#include "engine/debug/log.h"
#include "engine/storage/storage.h"

uint64_t ParseAmount(std::string_view text) {
  uint64_t amount = 0;
  const char* last = text.data() + text.size();
  const auto [end, error] = std::from_chars(text.data(), last, amount);
  if (error != std::errc() || end != last)
    throw std::invalid_argument(engine::Concat('"', text, "\" is no amount"));
  return amount;
}

uint64_t LoadAmount(engine::SaveDocument& document, std::string_view key) {
  return ParseAmount(document.Get<std::string>(key, "0"));
}

void ChangeAmount(engine::SaveDocument& document, std::string_view key, uint64_t amount, bool minus) {
  const uint64_t held = LoadAmount(document, key);
  const uint64_t room = std::numeric_limits<uint64_t>::max() - held;
  document.Set(key, std::to_string(minus ? held - std::min(amount, held) : held + std::min(amount, room)));
}
