#include "engine/interface/text_layout.h"

#include <charconv>
#include <climits>

#include "engine/assets/json.h"
#include "engine/interface/glyphs.h"
#include "engine/interface/utf8.h"

namespace engine {
namespace {

constexpr float kMinShrink = 0.6f;
constexpr float kShrinkStep = 0.05f;
constexpr float kNarrowingStep = 0.97f;
constexpr size_t kUsualLetters = 16;  // so that a counter can get more digits without an allocation

// The values of the open tags of one kind. Tags nested too deep for the array share its last slot.
template <class T>
class Nest {
 public:
  explicit Nest(T outermost) { values_[0] = outermost; }
  void Open(T value) {
    ++depth_;
    values_[Slot(depth_)] = value;
  }
  void Close() {
    if (depth_ > 0) --depth_;
  }
  const T& Value() const { return values_[Slot(depth_)]; }

 private:
  static constexpr size_t kDepth = 8;
  static size_t Slot(size_t depth) { return std::min(depth, kDepth - 1); }
  std::array<T, kDepth> values_{};
  size_t depth_ = 0;
};

struct Style {
  // Removes a tag from the start of the text and applies it. Unknown tags stay in the text.
  bool TakeTag(std::string_view& text) {
    const size_t end = text.front() == '<' ? text.find('>') : text.npos;
    if (end == text.npos) return false;
    const std::string_view tag = text.substr(1, end - 1);
    const std::string_view value = tag.substr(tag.find('=') + 1);
    if (tag == "/color") {
      colour.Close();
    } else if (tag == "/size") {
      size.Close();
    } else if (tag.starts_with("color=")) {
      const std::optional<Color> parsed = ParseColour(value);
      if (!parsed) return false;
      colour.Open(parsed);
    } else if (tag.starts_with("size=")) {
      int parsed = 0;
      std::from_chars(value.data(), value.data() + value.size(), parsed);
      if (parsed <= 0) return false;
      size.Open(parsed);
    } else {
      return false;
    }
    text.remove_prefix(end + 1);
    return true;
  }

  Nest<float> size;
  Nest<std::optional<Color>> colour{std::nullopt};
};

bool IsChinese(char32_t letter) { return letter > 0x2E80; }

bool NeverBeginsLine(char32_t letter) {
  return std::u32string_view(U"，。！？、：；）”…%!?,.:)").find(letter) != std::u32string_view::npos;
}

bool EndsClause(char32_t letter) {
  return std::u32string_view(U"，。！？：；").find(letter) != std::u32string_view::npos;
}

}  // namespace

void TextLayout::Parse(std::string_view utf8, float size) {
  Glyphs& glyphs = Glyphs::Current();
  letters_.clear();
  letters_.reserve(kUsualLetters);
  size_ = size;
  naturalWidth_ = 0;
  Style style{Nest(size)};
  bool isMarked = false;
  float width = 0;
  while (!utf8.empty()) {
    if (style.TakeTag(utf8)) continue;
    const char32_t code = TakeLetter(utf8);
    if (code == '{' || code == '}') isMarked = code == '{';
    if (code == '{' || code == '}' || code == '\r') continue;
    const float advance = code == '\n' ? 0 : glyphs.Advance(code) * style.size.Value();
    letters_.push_back({code, style.size.Value(), advance, style.colour.Value(), isMarked});
    width = code == '\n' ? 0 : width + advance;
    naturalWidth_ = std::max(naturalWidth_, width);
  }
}

// A word is one Chinese character, a run of other letters, or everything between braces, each with the
// punctuation that follows.
size_t TextLayout::WordEnd(size_t first) const {
  const Letter& start = letters_[first];
  const auto goesOn = [&](const Letter& next) {
    if (next.code == '\n') return false;
    if (start.isMarked) return next.isMarked;
    return start.code != ' ' && !IsChinese(start.code) && next.code != ' ' && !IsChinese(next.code);
  };
  size_t end = first + 1;
  while (end < letters_.size() && goesOn(letters_[end])) end++;
  while (end < letters_.size() && NeverBeginsLine(letters_[end].code)) end++;
  return end;
}

size_t TextLayout::ClauseEnd(size_t first) const {
  size_t end = WordEnd(first);
  while (end < letters_.size() && letters_[end].code != '\n' && !EndsClause(letters_[end - 1].code))
    end = WordEnd(end);
  return end;
}

float TextLayout::WidthOf(size_t first, size_t end) const {
  float width = 0;
  for (size_t i = first; i < end; i++) width += letters_[i].advance;
  return width;
}

int TextLayout::Break(float width, bool keepClauses) {
  lineEnds_.clear();
  float taken = 0;
  for (size_t i = 0; i < letters_.size();) {
    if (letters_[i].code == '\n') {
      ++i;
      lineEnds_.push_back(i);
      taken = 0;
      continue;
    }
    size_t end = keepClauses ? ClauseEnd(i) : WordEnd(i);
    if (keepClauses && WidthOf(i, end) > width) return INT_MAX;
    if (WidthOf(i, end) > width) end = i + 1;  // a word that is longer than a line is broken anywhere
    const float word = WidthOf(i, end);
    if (taken > 0 && taken + word > width && letters_[i].code != ' ') {
      lineEnds_.push_back(i);
      taken = 0;
    }
    taken += word;
    i = end;
  }
  lineEnds_.push_back(letters_.size());
  return LineCount();
}

void TextLayout::Arrange(const Options& options) {
  shrink_ = 1;
  if (options.width > 0 && options.lines > 1) {
    while (Break(options.width / shrink_) > options.lines && shrink_ > kMinShrink) {
      shrink_ = std::max(kMinShrink, shrink_ - kShrinkStep);
    }
    // Breaks lines between clauses if that takes no more lines. Then makes the text narrower as long as it
    // needs no further line, so that all lines are about equally long.
    const int count = LineCount();
    float width = options.width / shrink_;
    const bool keepClauses = Break(width, /*keepClauses=*/true) == count;
    while (count > 1 && width > size_ && Break(width * kNarrowingStep, keepClauses) == count)
      width *= kNarrowingStep;
    Break(width, keepClauses);  // again, because the last attempt may have failed
  } else {
    Break(INFINITY);
    if (options.width > 0 && naturalWidth_ > options.width)
      shrink_ = std::max(kMinShrink, options.width / naturalWidth_);
  }

  height_ = 0;
  size_t first = 0;
  for (const size_t end : lineEnds_) {
    size_t inkEnd = end;
    if (end != letters_.size()) {
      while (inkEnd > first && letters_[inkEnd - 1].code == ' ') inkEnd--;
    }
    float size = first == end ? size_ : 0;
    for (size_t i = first; i < end; i++) size = std::max(size, letters_[i].size);
    size *= shrink_;
    Vec2 pen(-WidthOf(first, inkEnd) * shrink_ * options.align,
             -height_ - size * (options.leading / 2 + Glyphs::kBaseLine));
    for (size_t i = first; i < end; i++) {
      letters_[i].pen = pen;
      pen.x += letters_[i].advance * shrink_;
    }
    height_ += size * options.leading;
    first = end;
  }
  for (Letter& letter : letters_) letter.pen.y += height_ / 2;
}

}  // namespace engine
