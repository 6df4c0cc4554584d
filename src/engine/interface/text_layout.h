#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/scene/maths.h"

namespace engine {

// Splits a text into letters and arranges them in lines. It keeps its memory for the next text.
class TextLayout {
 public:
  struct Letter {
    char32_t code = 0;
    float size = 0;
    float advance = 0;
    std::optional<Color> colour;  // from a tag
    bool isMarked = false;        // between braces
    Vec2 pen{};  // on the baseline; y 0 is the middle of the block, x 0 the edge or centre it is aligned to
  };
  struct Options {
    float width = 0;    // 0: unlimited
    int lines = 1;      // 1: shrinks to the width; more: wraps, and shrinks only if that isn't enough
    float align = 0;    // 0 left, 1 right
    float leading = 1;  // height of a line, as a fraction of the font size
    bool operator==(const Options&) const = default;
  };

  void Parse(std::string_view utf8, float size);
  void Arrange(const Options& options);

  const std::vector<Letter>& Letters() const { return letters_; }
  float NaturalWidth() const { return naturalWidth_; }  // neither shrunk nor wrapped
  float Shrink() const { return shrink_; }
  int LineCount() const { return static_cast<int>(lineEnds_.size()); }
  float Height() const { return height_; }

 private:
  size_t WordEnd(size_t first) const;
  float WidthOf(size_t first, size_t end) const;
  size_t ClauseEnd(size_t first) const;
  // Sets lineEnds_ and returns the number of lines; INT_MAX if a clause is longer than a line.
  int Break(float width, bool keepClauses = false);

  std::vector<Letter> letters_;
  std::vector<size_t> lineEnds_;
  float size_ = 0, naturalWidth_ = 0, shrink_ = 1, height_ = 0;
};

}  // namespace engine
