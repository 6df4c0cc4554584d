#pragma once

#include <string>
#include <string_view>

#include "engine/interface/graphic.h"
#include "engine/interface/text_layout.h"

namespace engine {

// Shows a text that may contain <color=#rrggbb>, <size=50>, line breaks, and {words in braces}, which are
// drawn in `markedColour_`. If its rectangle has a width, a long text shrinks (to no less than 60 %) or,
// with more than one line, wraps.
class Text : public Graphic {
 public:
  enum class Align { Left, Centre, Right };  // in this order, because code calculates with the numbers
  static constexpr int kAllLetters = -1;

  const std::string& GetText() const { return text_; }
  void SetText(std::string_view text);  // costs nothing if the text is the same
  void SetSize(float size);
  void SetAlign(Align align);
  void SetOutline(Color colour, float thousandths);

  int LetterCount();                  // without tags
  void SetVisibleLetters(int count);  // shows only the first ones, without moving them
  int VisibleLetters() const { return visibleLetters_; }

  float NaturalWidth();
  const TextLayout& Layout();  // for the current size of its rectangle

  void Paint(Painter& painter, const Rect& rect) override;
  static void Describe(Type<Text>& type);

 private:
  friend class ElementReader;

  void Parse();
  void Arrange(float width);

  std::string text_;
  float size_ = 44;
  Align align_ = Align::Centre;
  bool keepsToTop_ = false;
  int lines_ = 1;
  float leading_ = 1.36f;
  float weight_ = 14;  // how much bolder glyphs are drawn, in thousandths of their size
  float outline_ = 0;  // how far the outline extends beyond the letters, also in thousandths
  Color outlineColour_;
  Color markedColour_ = Color::Hex(0xEE5D4A);
  int visibleLetters_ = kAllLetters;

  TextLayout layout_;
  bool isParsed_ = false;
  std::optional<TextLayout::Options> arrangedIn_;
};
DESCRIBED_ENUM(Text::Align, Left, Centre, Right)

}  // namespace engine
