// Finds rows in the designers' tables, copies and sorts lists, and reads numbers from table cells.
#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>
#include <vector>

class ListExtensions {
 public:
  // The first row with this `id` (a number or a text), or null.
  template <class List, class Id>
  static auto* Get(List& list, const Id& id) {
    return First(list, [&](const auto& row) { return row.id == id; });
  }

  // The first row with this `key`, or null.
  template <class List>
  static auto* GetDic(List& list, std::string_view key) {
    return First(list, [&](const auto& row) { return row.key == key; });
  }

  // "1, 2,3" as a list of int, float or std::string. Texts keep their blanks and empty parts; a part that
  // should be a number and isn't throws std::invalid_argument.
  template <class T>
  static std::vector<T> StringToArray(std::string_view text);

  template <class T>
  static std::vector<T> Clone(const std::vector<T>& list) {
    return list;
  }

  template <class T>
  static int Length(const std::vector<T>& list) {
    return static_cast<int>(list.size());
  }

  // A sorted copy. `comparison(a, b)` is below 0 when a comes first.
  template <class T, class Comparison>
  static std::vector<T> CustomSort2(std::vector<T> list, Comparison comparison) {
    std::sort(list.begin(), list.end(), [&](const T& a, const T& b) { return comparison(a, b) < 0; });
    return list;
  }

  // Like CustomSort2, but with an object that has `Compare(a, b)`.
  template <class T, class Comparer>
  static std::vector<T> CustomSort(const std::vector<T>& list, const Comparer& comparer) {
    return CustomSort2(list, [&](const T& a, const T& b) { return comparer.Compare(a, b); });
  }

  // Iterates over a copy, so the action may change the list.
  template <class T, class Action>
  static void ForEach(std::vector<T> list, Action action) {
    for (T& element : list) action(element);
  }

 private:
  template <class List, class Test>
  static auto* First(List& list, Test test) {
    const auto found = std::find_if(std::begin(list), std::end(list), test);
    return found == std::end(list) ? nullptr : &*found;
  }
};

class SystemStringExtension {
 public:
  static int ToInt(std::string_view text, int defaultValue = 0);
};
