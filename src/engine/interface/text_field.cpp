/*
 * Edits a text as UTF-32 letters, so the caret is a plain index. Typed text, keys and SetText all
 * change it through Replace, which filters, limits, moves the caret and runs the bindings. At most
 * one field has the focus, and only that one reads input in OnFrame and shares its caret position
 * with TextInput. Text still being composed is kept apart and merged only for painting.
 * PlaceLetters serves both painting and tapping, so a tap finds letters where they are drawn.
 */
#include "engine/interface/text_field.h"

#include "engine/assets/describe.h"
#include "engine/input/input.h"
#include "engine/input/text_input.h"
#include "engine/interface/bindings.h"
#include "engine/interface/canvas.h"
#include "engine/interface/glyphs.h"
#include "engine/interface/painter.h"
#include "engine/interface/utf8.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

// As fractions of the font size.
constexpr float kLeading = 1.36f;
constexpr Vec2 kCaretSize{0.08f, 1.1f};

constexpr float kWeight = 10;
constexpr float kComposingAlpha = 0.5f;
constexpr float kBlinkSeconds = 0.5f;
constexpr float kFirstRepeatSeconds = 0.4f, kRepeatSeconds = 0.04f;

// Shared by all fields; a field is focused exactly when this refers to it.
PerRun<Ref<TextField>> focused;

}  // namespace

std::string TextField::GetText() const { return ToUtf8(letters_); }
void TextField::SetText(std::string_view text) { Replace(0, letters_.size(), text); }

void TextField::Replace(size_t first, size_t count, std::string_view text) {
  std::u32string added = FromUtf8(text);
  // Drops control characters such as tabs; a line break survives only in a field that wraps.
  std::erase_if(added, [this](char32_t letter) { return letter < ' ' && !(wraps && letter == '\n'); });
  // With 498 of 500 letters and none replaced, 2 more fit. The room is negative if mostLetters was
  // set below the current length; the max below keeps that from becoming a huge size_t.
  const int room = mostLetters - static_cast<int>(letters_.size() - count);
  added.resize(std::min<size_t>(added.size(), std::max(room, 0)));
  // Has to be compared before the old letters are overwritten.
  const bool isSame = letters_.compare(first, count, added) == 0;
  letters_.replace(first, count, added);
  caret_ = first + added.size();
  Changed();
  // Comes last, so the bindings find the new text and caret in place. Unlike a slider's, they also
  // run after SetText.
  if (!isSame) RunBindings(Object(), onValueChanged);
}

bool TextField::IsFocused() const { return focused->Get() == this; }

void TextField::Activate() {
  if (IsFocused() || !IsActive()) return;
  // The old field must let go first: its Deactivate clears the shared caret and composition, which
  // would otherwise wipe what is set here.
  if (*focused) (*focused)->Deactivate();
  *focused = this;
  *TextInput::caret = LocalToScreen(Object()).value_or(Vec2(0));
  RunBindings(Object(), onSelect);
}

void TextField::Deactivate() {
  // Also keeps OnDisable of an unfocused field from clearing the state of the focused one.
  if (!IsFocused()) return;
  *focused = nullptr;
  TextInput::caret->reset();
  TextInput::composing->clear();
  composing_.clear();
  showsCaret_ = false;
  Changed();
  RunBindings(Object(), onDeselect);
}

void TextField::OnDisable() {
  Graphic::OnDisable();
  Deactivate();
}

void TextField::OnPointer(const PointerEvent& event) {
  const Vec2 finger = ScreenToLocal(Object(), event.position).value_or(Vec2(0));
  // Holds one more position than there are letters, so it is never empty and a tap can set the
  // caret behind the last letter.
  const std::vector<Vec2> pens = PlaceLetters(letters_, caret_, Need<Rectangle>()->Local());
  // Pairs compare their first part first: the nearest line wins however far the columns are, then
  // the nearest column in it.
  const auto lineThenColumn = [&](Vec2 pen) {
    return std::pair(std::abs(pen.y - finger.y), std::abs(pen.x - finger.x));
  };
  caret_ = std::ranges::min_element(pens, {}, lineThenColumn) - pens.begin();
  Changed();
  Activate();
}

void TextField::OnFrame() {
  if (!IsFocused()) return;
  // After a key is taken, repeatsAt_ lies ahead, so the caret stays visible while it moves.
  const bool shows = ToInt(Time::Real() / kBlinkSeconds) % 2 == 0 || Time::Real() < repeatsAt_;
  if (shows != showsCaret_) Changed();
  showsCaret_ = shows;

  // Remembered from the last frame, so that a key which ends the composition, such as Return,
  // doesn't also act on the field.
  const bool wasComposing = !composing_.empty();
  composing_ = FromUtf8(*TextInput::composing);
  if (!Input::TypedText().empty()) Replace(caret_, 0, Input::TypedText());
  if (Input::PointerPressed() && FrontHitAt(Input::PointerPosition()) != Object()) return Deactivate();
  if (wasComposing || !composing_.empty()) return Changed();  // the input method uses the keys
  ReadKeys();
}

// True when the key is pressed, and repeatedly while it is held.
bool TextField::TakeKey(std::string_view key) {
  const bool isNew = Input::KeyPressed(key);
  if (!isNew && !(Input::KeyHeld(key) && Time::Real() >= repeatsAt_)) return false;
  // A held key acts at 0 s, from 0.4 s on again, and then every 0.04 s, but at most once per
  // frame.
  repeatsAt_ = Time::Real() + (isNew ? kFirstRepeatSeconds : kRepeatSeconds);
  Changed();
  return true;
}

void TextField::ReadKeys() {
  // Replace puts the caret behind what it inserts. With nothing inserted, that is one letter back
  // here and the same place for "delete".
  if (TakeKey("backspace") && caret_ > 0) Replace(caret_ - 1, 1, "");
  if (TakeKey("delete") && caret_ < letters_.size()) Replace(caret_, 1, "");
  if (TakeKey("left") && caret_ > 0) --caret_;
  if (TakeKey("right") && caret_ < letters_.size()) ++caret_;
  if (TakeKey("home")) caret_ = 0;
  if (TakeKey("end")) caret_ = letters_.size();
  if (TakeKey("return")) {
    if (wraps) {
      Replace(caret_, 0, "\n");
    } else {
      Deactivate();
    }
  }
  if (TakeKey("escape")) Deactivate();
}

// Returns the position of each letter, and of the end of the text; y is the middle of the line. Also scrolls
// to the caret.
std::vector<Vec2> TextField::PlaceLetters(std::u32string_view letters, size_t caret, const Rect& rect) {
  const float line = size * kLeading;
  // Leaves space for the caret behind the last letter. One line is taken off the height because
  // pens mark the middles of lines: three lines span only two line heights.
  const Vec2 room = glm::max(rect.Size() - Vec2(size * kCaretSize.x, line), Vec2(0));
  std::vector<Vec2> pens;  // relative to the first letter, y down; converted below
  Vec2 pen{};
  for (const char32_t letter : letters) {
    const float advance = letter == '\n' ? 0 : Glyphs::Current().Advance(letter) * size;
    if (wraps && pen.x + advance > room.x) pen = {0, pen.y + line};
    pens.push_back(pen);
    pen = letter == '\n' ? Vec2(0, pen.y + line) : pen + Vec2(advance, 0);
  }
  // The end of the text, so pens[caret] is valid even when the caret is behind the last letter.
  pens.push_back(pen);

  // Scrolls back when the text gets shorter: if it ends at 300 and the room is 200, scroll_ is at
  // most 100.
  scroll_ = glm::min(scroll_, glm::max(pen - room, Vec2(0)));
  // Comes second, so the caret has the last word: at 250 in a room of 200, it raises a scroll of 0
  // to 50.
  scroll_ = glm::clamp(scroll_, pens[caret] - room, pens[caret]);
  const Vec2 start(rect.min.x, wraps ? rect.max.y - line / 2 : rect.Centre().y);
  // Turns y, which grew downwards from line to line, into the interface's upward y.
  for (Vec2& one : pens) one = start + (one - scroll_) * Vec2(1, -1);
  return pens;
}

void TextField::Paint(Painter& painter, const Rect& rect) {
  // The composition appears at the caret without entering letters_, and the drawn caret stands
  // behind it.
  const std::u32string shown = std::u32string(letters_).insert(caret_, composing_);
  const size_t caret = caret_ + composing_.size();
  const std::vector<Vec2> pens = PlaceLetters(shown, caret, rect);
  painter.state.clip = Intersection(painter.state.clip, painter.state.place.Around(rect));
  // One font size of margin, because a letter reaches beyond its pen and may show partly.
  const Rect inSight{rect.min - size, rect.max + size};
  for (size_t i = 0; i < shown.size(); i++) {
    if (shown[i] == '\n' || !inSight.Contains(pens[i])) continue;
    const Color colour = i >= caret_ && i < caret ? Colour().WithAlpha(kComposingAlpha) : Colour();
    painter.DrawLetter(shown[i], pens[i] - Vec2(0, size * Glyphs::kBaseLine), size, colour, kWeight);
  }
  if (!IsFocused()) return;
  // The pen is the caret's left edge, hence half its width to the centre: at size 44, 1.76 of
  // 3.52.
  const Rect mark = Rect::Around(pens[caret] + Vec2(size * kCaretSize.x / 2, 0), size * kCaretSize);
  if (showsCaret_) painter.Draw(nullptr, mark, Colour());
  *TextInput::caret = LocalToScreen(Object(), mark.min).value_or(Vec2(0));
}

void TextField::Describe(Type<TextField>& type) {
  type.Extends<Graphic>();
  type.Fields<&TextField::size, &TextField::wraps, &TextField::mostLetters, &TextField::onSelect,
              &TextField::onDeselect, &TextField::onValueChanged>();
}
DESCRIBED(TextField);

}  // namespace engine
