#pragma once

#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

namespace Vela::Common::CommonLibrary {

// Quicksort in place.
class Sorter {
 public:
  // -1 when a sorts before b, 1 when after; every other answer means equal.
  template <class T>
  using Compare = std::type_identity_t<std::function<int(const T& a, const T& b)>>;

  template <class T>
  static void DimidiateSort(std::vector<T>& list, const Compare<T>& compare) {
    DimidiateSort(list, 0, static_cast<int>(list.size()) - 1, compare);
  }

  // Sorts only the elements from index `left` to index `right`, both included.
  template <class T>
  static void DimidiateSort(std::vector<T>& list, int left, int right, const Compare<T>& compare) {
    if (left >= right) return;
    const T pivot = list[(left + right) / 2];
    int i = left - 1;
    int j = right + 1;
    while (true) {
      do ++i;
      while (i < right && compare(list[i], pivot) == -1);
      do --j;
      while (j > left && compare(list[j], pivot) == 1);
      if (i >= j) break;
      std::swap(list[i], list[j]);
    }
    DimidiateSort(list, left, i - 1, compare);
    DimidiateSort(list, j + 1, right, compare);
  }
};

}  // namespace Vela::Common::CommonLibrary
