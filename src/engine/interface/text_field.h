#pragma once

#include <string>
#include <string_view>

#include "engine/interface/button.h"
#include "engine/interface/graphic.h"

namespace engine {

// A field to type or paste text into. It shows the text as it is, without interpreting tags. A tap gives it
// the keyboard and sets the caret; a tap elsewhere, Escape, or Return in a single line takes the keyboard
// away. It scrolls to keep the caret visible.
class TextField : public Graphic, public PointerHandler {
 public:
  float size = 44;
  bool wraps = false;
  int mostLetters = 500;
  std::vector<ClickBinding> onSelect, onDeselect, onValueChanged;

  std::string GetText() const;
  void SetText(std::string_view text);

  bool IsFocused() const;
  void Activate();
  void Deactivate();

  void Paint(Painter& painter, const Rect& rect) override;
  bool Handles(PointerEventKind kind) const override { return kind == PointerEventKind::Click; }
  void OnPointer(const PointerEvent& event) override;
  static void Describe(Type<TextField>& type);
  void OnFrame() override;
  void OnDisable() override;

 private:
  bool TakeKey(std::string_view key);
  void ReadKeys();
  void Replace(size_t first, size_t count, std::string_view text);
  std::vector<Vec2> PlaceLetters(std::u32string_view letters, size_t caret, const Rect& rect);

  std::u32string letters_;
  std::u32string composing_;
  size_t caret_ = 0;  // number of letters before it
  Vec2 scroll_{};
  double repeatsAt_ = 0;  // real time
  bool showsCaret_ = false;
};

}  // namespace engine
