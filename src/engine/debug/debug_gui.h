#pragma once

#include <glm/glm.hpp>

#include <string>
#include <string_view>

namespace engine {

// Pixels from the top left of the screen.
struct GuiRect {
  float x = 0, y = 0, width = 0, height = 0;
};

// Controls for OnDebugGui, drawn above everything. Each call shows its control for one frame. Until the first
// call the debug interface costs nothing.
class DebugGui {
 public:
  static void SetFontSize(int pixels);  // for the following controls of this frame

  // `align` goes from 0 (left) to 1 (right).
  static void Label(const GuiRect& rect, std::string_view text, glm::vec4 color = glm::vec4(1),
                    float align = 0.5f);
  static bool Button(const GuiRect& rect, std::string_view text);
  static bool TextField(const GuiRect& rect, std::string& text);  // true when the text changed
  // A plain box. The interface below it gets no touches.
  static void Panel(const GuiRect& rect, const glm::vec4& color, float cornerRadius = 0);

  // Cell `index` of a row of `count` equal controls.
  static GuiRect RowCell(const GuiRect& row, int index, int count);

  // For the engine.
  static bool Covers(glm::vec2 pointerPosition);
  static bool IsTyping();
  static void EndFrame();
  static void Draw();
};

}  // namespace engine
