/*
 * Pins down the lookup, parsing, copying and sorting helpers for lists with small literal inputs,
 * and checks the sorter against std::sort on random lists.
 */
#include "framework/vela/list_extensions.h"

#include <random>
#include <stdexcept>

#include "framework/vela/sorter.h"

namespace {

using testing::ElementsAre;
using Vela::Common::CommonLibrary::Sorter;

TEST(ListExtensions, FindsTheFirstMatchingRow) {
  struct Row {
    int id;
    std::string key;
  };
  const std::vector<Row> rows = {{3, "a"}, {7, "b"}, {7, "b"}};
  // Rows 1 and 2 are equal, so only the address shows that the first one is found.
  EXPECT_EQ(ListExtensions::Get(rows, 7), &rows[1]);
  EXPECT_EQ(ListExtensions::Get(rows, 8), nullptr);
  EXPECT_EQ(ListExtensions::GetDic(rows, "b"), &rows[1]);
  EXPECT_EQ(ListExtensions::GetDic(rows, "B"), nullptr);
}

TEST(ListExtensions, SplitsAtCommasAndRejectsTextsThatAreNoNumbers) {
  EXPECT_THAT(ListExtensions::StringToArray<int>("1, 2,+3,-4"), ElementsAre(1, 2, 3, -4));
  EXPECT_THAT(ListExtensions::StringToArray<float>("0.5"), ElementsAre(0.5f));
  EXPECT_THAT(ListExtensions::StringToArray<std::string>("a,, b,"), ElementsAre("a", "", " b", ""));
  // The faults are empty parts, a fraction, a trailing letter, a double sign and a number beyond
  // int.
  for (const char* text : {"", "1,,2", "1,", "1.5", "2x", "+-1", "99999999999"}) {
    EXPECT_THROW(ListExtensions::StringToArray<int>(text), std::invalid_argument) << text;
    EXPECT_EQ(SystemStringExtension::ToInt(text, -7), -7) << text;
  }
  EXPECT_EQ(SystemStringExtension::ToInt(" 12 ", -7), 12);
}

TEST(ListExtensions, CopiesLeaveTheListAlone) {
  std::vector<int> list = {3, 1, 2};
  EXPECT_THAT(ListExtensions::CustomSort2(list, [](int a, int b) { return b - a; }), ElementsAre(3, 2, 1));
  // The callback grows the list it is called for, so only the three original values may be
  // visited; otherwise the loop would never end.
  ListExtensions::ForEach(list, [&](int value) { list.push_back(value); });
  EXPECT_THAT(list, ElementsAre(3, 1, 2, 3, 1, 2));
}

TEST(Sorter, SortsListsWithManyEqualValues) {
  // The fixed seed repeats the same lists in each run. With only 8 possible values, a list of 9 to
  // 19 entries must hold duplicates.
  std::mt19937 random(1);
  for (int round = 0; round < 500; ++round) {
    std::vector<int> list(random() % 20);
    for (int& value : list) value = static_cast<int>(random() % 8);
    std::vector<int> expected = list;
    std::sort(expected.begin(), expected.end());
    Sorter::DimidiateSort(list, [](int a, int b) { return (a > b) - (a < b); });
    ASSERT_EQ(list, expected);
  }
}

}  // namespace
