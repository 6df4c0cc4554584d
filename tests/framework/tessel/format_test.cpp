/*
 * Pins the texts for shortened counts and for clock times by comparing formatter results with
 * fixed strings.
 */
#include "framework/tessel/format.h"

#include <limits>

namespace {

TEST(Format, CountsAreCutToOneDecimal) {
  // A count is cut, not rounded: 1999 gives 1.9k rather than 2k, and 1099 gives 1k because a zero
  // decimal is dropped.
  const std::pair<uint64_t, const char*> cases[] = {{0, "0"},
                                                    {999, "999"},
                                                    {1000, "1k"},
                                                    {1099, "1k"},
                                                    {1100, "1.1k"},
                                                    {1999, "1.9k"},
                                                    {999999, "999.9k"},
                                                    {1234567, "1.2m"},
                                                    {123456789, "123.4m"},
                                                    {2500000000, "2.5b"},
                                                    {999999999999, "1t"},
                                                    {3210000000000000, "3.2aa"},
                                                    {std::numeric_limits<uint64_t>::max(), "18.4ab"}};
  for (const auto& [count, text] : cases) EXPECT_EQ(Format::numToKMB(count), text);
  EXPECT_EQ(Format::numToKMB(1500), "1.5k");
  EXPECT_EQ(Format::numToKMB(-5), "-5");
  // The smallest int has no positive counterpart in int, so its size must be taken in a wider or
  // unsigned type before it is shortened.
  EXPECT_EQ(Format::numToKMB(std::numeric_limits<int>::min()), "-2.1b");
}

TEST(Format, ClockTexts) {
  EXPECT_EQ(Format::ConvertFloatToTimeString_MS(59.9f), "00:59");
  // Minutes do not roll over into hours: 4503 is 75 * 60 + 3.
  EXPECT_EQ(Format::ConvertFloatToTimeString_MS(4503), "75:03");
  EXPECT_EQ(Format::ConvertFloatToTimeString_MS(-5), "00:-05");
  EXPECT_EQ(Format::ConvertFloatToTimeString_HMS(3661), "01:01:01");
  EXPECT_EQ(CommonTools::ConvertTime(65), "01:05");
}

}  // namespace
