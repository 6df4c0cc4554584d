#pragma once

#include <array>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/graphics/gpu.h"
#include "engine/interface/glyph_maker.h"

namespace engine {

// Glyphs stored as distance fields, which are sharp at any size and can be made bolder. One atlas contains
// all glyphs used so far. A new glyph gets its place at once, but becomes visible only when it is made,
// usually in the next frame.
class Glyphs {
 public:
  static constexpr int kSize = GlyphFont::kSize, kSpread = GlyphFont::kSpread;
  static constexpr float kBaseLine = 0.355f;  // below the middle of a line, as a fraction of the font size

  struct Glyph {
    Vec4 picture{};         // in the atlas: upper left and lower right, 0 to 1
    Vec2 corner{}, size{};  // `corner` is the upper left, relative to the pen, y up, in texels
  };

  static Glyphs& Current();
  Glyphs();

  float Advance(char32_t letter);  // as a fraction of the font size; doesn't need the atlas
  const Glyph& Get(char32_t letter);
  // Increases when a full atlas has been restarted: all glyphs returned before that are invalid.
  int Generation() const { return generation_; }
  void Bind(int unit);  // only call it inside a draw pass

 private:
  struct Entry {
    float advance = -1;  // not measured yet
    int generation = -1;
    Glyph glyph;
  };

  Entry& EntryOf(char32_t letter);
  Glyph Order(char32_t letter);
  glm::ivec2 Reserve(glm::ivec2 size);

  GlyphFont font_;
  std::optional<GlyphMaker> maker_;  // created for the first letter
  std::array<Entry, 128> ascii_;
  std::unordered_map<char32_t, Entry> others_;
  std::vector<uint8_t> atlas_;
  glm::ivec2 free_{1};
  int rowHeight_ = 0;
  int generation_ = 0;
  int textureGeneration_ = 0;
  gpu::Held<gpu::Texture> texture_;
};

}  // namespace engine
