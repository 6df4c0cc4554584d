#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <vector>

struct GridCell {
  int row = 0;
  int column = 0;

  bool operator==(const GridCell&) const = default;
};

// A block of cells, both corners included.
struct CellWindow {
  GridCell first, last;

  bool HasOnBorder(GridCell cell) const {
    return cell.row == first.row || cell.row == last.row || cell.column == first.column ||
           cell.column == last.column;
  }
  bool operator==(const CellWindow&) const = default;
};

// A set of a grid's cells, one bit each, so that a loop can skip 64 missing cells at once.
class CellSet {
 public:
  CellSet() = default;
  CellSet(int rows, int columns);  // contains every cell of the grid

  int Count() const { return count_; }
  bool Contains(GridCell cell) const { return words_[WordOf(cell)] & BitOf(cell); }
  void Remove(GridCell cell) {
    count_ -= Contains(cell);
    words_[WordOf(cell)] &= ~BitOf(cell);
  }
  GridCell At(int index) const;  // counted row by row; `index` must be below Count()

  // Visits the set's cells in a window inside the grid, row by row, until `visit` returns true.
  // A visit may remove the cell it is given.
  template <class Visit>
  bool Any(const CellWindow& window, Visit visit) const {
    const int from = window.first.column, to = window.last.column;
    for (int row = window.first.row; row <= window.last.row && from <= to; ++row) {
      for (int start = from - from % kWordBits; start <= to; start += kWordBits) {
        uint64_t bits = words_[WordOf({row, start})];
        bits &= kAllBits << std::max(from - start, 0);
        bits &= kAllBits >> std::max(start + kWordBits - 1 - to, 0);
        for (; bits; bits &= bits - 1) {
          if (visit(GridCell{row, start + std::countr_zero(bits)})) return true;
        }
      }
    }
    return false;
  }
  template <class Visit>
  void ForEach(const CellWindow& window, Visit visit) const {
    Any(window, [&](GridCell cell) {
      visit(cell);
      return false;
    });
  }

 private:
  static constexpr int kWordBits = 64;
  static constexpr uint64_t kAllBits = ~uint64_t{0};

  int WordOf(GridCell cell) const { return cell.row * wordsInRow_ + cell.column / kWordBits; }
  static uint64_t BitOf(GridCell cell) { return uint64_t{1} << cell.column % kWordBits; }

  std::vector<uint64_t> words_;
  int wordsInRow_ = 0;
  int count_ = 0;
};
