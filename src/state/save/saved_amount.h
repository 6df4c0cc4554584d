// Gold, coupons and house coins are saved as the decimal text of an unsigned 64-bit number.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>

namespace engine {
class SaveDocument;
}

// Converts a saved amount, or a price from a table. Throws if the text isn't a valid amount.
uint64_t ParseAmount(std::string_view text);

uint64_t LoadAmount(engine::SaveDocument& document, std::string_view key);  // 0 without the key

// Adds `amount`, or subtracts it if `minus` is set. The result is clamped to the range of uint64_t.
void ChangeAmount(engine::SaveDocument& document, std::string_view key, uint64_t amount, bool minus);

// These check saved values at start-up; see SaveDocument::Require. Two counts can be added without overflow.
constexpr bool IsCount(int count) { return count >= 0 && count <= 1'000'000'000; }
void RequireCount(engine::SaveDocument& document, std::string_view key, int min = 0);
void RequireAmount(engine::SaveDocument& document, std::string_view key);

constexpr int AddWithinRange(int a, int b) {
  return static_cast<int>(std::clamp<int64_t>(int64_t{a} + b, INT32_MIN, INT32_MAX));
}
