/*
 * Checks that ParseNumber takes a text as a float only if all of it is the number: spaces, a
 * leading plus and overflow are refused.
 */
#include "engine/assets/numbers.h"

#include <gtest/gtest.h>

namespace {

TEST(Numbers, AFractionIsTheWholeTextAndFinite) {
  for (const auto& [text, number] : {std::pair("0.1", 0.1f), {"-2", -2.f}, {".5", 0.5f}, {"1e+3", 1000.f}})
    EXPECT_EQ(engine::ParseNumber<float>(text), number) << text;
  for (const char* text : {"", " 1", "1 ", "+1", "1,5", "1.5.", "1-", "0x10", "nan", "inf", "1e99"})
    EXPECT_FALSE(engine::ParseNumber<float>(text)) << text;
}

}  // namespace
