/*
 * Fills a grid's bit set and finds its n-th cell by counting bits.
 */
#include "level/progress/cell_set.h"

CellSet::CellSet(int rows, int columns)
    : wordsInRow_((columns + kWordBits - 1) / kWordBits), count_(rows * columns) {
  if (count_ == 0) return;
  words_.assign(rows * wordsInRow_, kAllBits);
  // Clears the bits past the last column: 70 columns use two words, so the second is shifted by
  // 58, which leaves 6.
  for (int row = 0; row < rows; ++row)
    words_[WordOf({row, columns - 1})] >>= wordsInRow_ * kWordBits - columns;
}

GridCell CellSet::At(int index) const {
  int word = 0;
  for (; index >= std::popcount(words_[word]); ++word) index -= std::popcount(words_[word]);
  uint64_t bits = words_[word];
  for (; index > 0; --index) bits &= bits - 1;
  return {word / wordsInRow_, word % wordsInRow_ * kWordBits + std::countr_zero(bits)};
}
