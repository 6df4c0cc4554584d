/*
 * Draws a tagged text letter by letter from a layout cached in two steps: parsing, which depends
 * on text and size, and arranging, which depends on width, lines, alignment and leading. The
 * setters only mark or report a change; the work waits until something measures or paints.
 */
#include "engine/interface/text.h"

#include "engine/assets/describe.h"
#include "engine/interface/painter.h"

namespace engine {
namespace {
// Gives 0, 0.5 or 1. Paint uses it to pick the anchor in the rectangle, and the layout to shift
// each line by the same share of its width.
float ShareOf(Text::Align align) { return static_cast<float>(align) / 2; }
}  // namespace

void Text::SetText(std::string_view text) {
  if (text == text_) return;
  text_ = text;
  isParsed_ = false;
  Changed();
}

void Text::SetSize(float size) {
  if (size == size_) return;
  size_ = size;
  isParsed_ = false;
  Changed();
}

void Text::SetAlign(Align align) {
  align_ = align;
  Changed();
}

void Text::SetOutline(Color colour, float thousandths) {
  outlineColour_ = colour;
  outline_ = thousandths;
  Changed();
}

void Text::SetVisibleLetters(int count) {
  if (count == visibleLetters_) return;
  visibleLetters_ = count;
  Changed();
}

int Text::LetterCount() {
  Parse();
  return static_cast<int>(layout_.Letters().size());
}

float Text::NaturalWidth() {
  Parse();
  return layout_.NaturalWidth();
}

const TextLayout& Text::Layout() {
  Rectangle* rectangle = Get<Rectangle>();
  Arrange(rectangle ? rectangle->Size().x : 0);
  return layout_;
}

void Text::Parse() {
  if (isParsed_) return;
  layout_.Parse(text_, size_);
  isParsed_ = true;
  // Fresh letters have no positions yet, so they must be arranged even if the options are the same
  // as before.
  arrangedIn_.reset();
}

void Text::Arrange(float width) {
  Parse();
  const TextLayout::Options options{width, lines_, ShareOf(align_), leading_};
  if (arrangedIn_ == options) return;
  layout_.Arrange(options);
  arrangedIn_ = options;
}

void Text::Paint(Painter& painter, const Rect& rect) {
  Arrange(rect.Size().x);
  Vec2 origin = rect.At({ShareOf(align_), 0.5f});
  // The layout's y 0 is the middle of the block, so half its height below the top edge puts the
  // first line at the top.
  if (keepsToTop_) origin.y = rect.max.y - layout_.Height() / 2;
  std::span<const TextLayout::Letter> letters = layout_.Letters();
  // Cut after arranging, so line breaks and shrinking still come from the whole text.
  if (visibleLetters_ >= 0) letters = letters.first(std::min<size_t>(letters.size(), visibleLetters_));

  const auto write = [&](const TextLayout::Letter& letter, Color colour, float growth) {
    if (letter.code == '\n') return;
    painter.DrawLetter(letter.code, origin + letter.pen, letter.size * layout_.Shrink(), colour, growth);
  };
  // Tag and outline colours carry their own alpha; multiplying lets them fade with the graphic:
  // 0.5 of 0.5 gives 0.25.
  const auto faded = [&](Color colour) { return colour.WithAlpha(colour.a * Colour().a); };
  if (outline_ > 0) {
    // All outlines come before all letters, so none covers a neighbouring letter.
    for (const TextLayout::Letter& letter : letters) write(letter, faded(outlineColour_), weight_ + outline_);
  }
  for (const TextLayout::Letter& letter : letters) {
    write(letter,
          letter.colour     ? faded(*letter.colour)
          : letter.isMarked ? faded(markedColour_)
                            : Colour(),
          weight_);
  }
}

void Text::Describe(Type<Text>& type) {
  type.Extends<Graphic>();
  type.Fields<&Text::text_, &Text::size_, &Text::align_, &Text::keepsToTop_, &Text::lines_, &Text::leading_,
              &Text::weight_, &Text::outline_, &Text::outlineColour_, &Text::markedColour_,
              &Text::visibleLetters_>();
}
DESCRIBED(Text);

}  // namespace engine
