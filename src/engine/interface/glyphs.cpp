/*
 * Measures letters on demand and packs their distance fields into one square atlas. Get reserves a
 * place and hands the letter to the maker's thread; Bind later copies finished fields into atlas_
 * and the texture. Both depend on generation_: it goes up when a full atlas restarts, which makes
 * the stored glyphs outdated and the texture due to be made again.
 */
#include "engine/interface/glyphs.h"

#include "engine/debug/log.h"
#include "engine/graphics/graphics.h"
#include "engine/host/font_file.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

constexpr int kAtlas = 2048;
constexpr std::string_view kLettersOfCounters = "0123456789";  // made early, so that counters don't blink

PerRun<Glyphs> glyphs;

}  // namespace

Glyphs& Glyphs::Current() { return *glyphs; }

Glyphs::Glyphs() {
  if (font_.IsMissing())
    Error("The font ", kFontFile, " is missing (package fonts-wqy-microhei): texts stay blank");
}

Glyphs::Entry& Glyphs::EntryOf(char32_t letter) {
  return letter < ascii_.size() ? ascii_[letter] : others_[letter];
}

float Glyphs::Advance(char32_t letter) {
  Entry& entry = EntryOf(letter);
  if (entry.advance < 0) entry.advance = font_.Advance(letter) / kSize;
  return entry.advance;
}

const Glyphs::Glyph& Glyphs::Get(char32_t letter) {
  Entry& entry = EntryOf(letter);
  if (entry.generation != generation_) {
    entry.glyph = Order(letter);
    // Set after Order, which may itself restart the atlas and raise generation_.
    entry.generation = generation_;
  }
  return entry.glyph;
}

glm::ivec2 Glyphs::Reserve(glm::ivec2 size) {
  // Letters are packed in rows, left to right, with a texel between neighbours. The next row
  // starts below the tallest letter of this one.
  if (free_.x + size.x >= kAtlas) {
    free_ = {1, free_.y + rowHeight_ + 1};
    rowHeight_ = 0;
  }
  if (atlas_.empty() || free_.y + size.y >= kAtlas) {
    if (!atlas_.empty()) generation_++;
    maker_.reset();  // also drops its unfinished orders
    atlas_.assign(kAtlas * kAtlas, 0);
    free_ = {1, 1};
    rowHeight_ = 0;
  }
  const glm::ivec2 corner = free_;
  free_.x += size.x + 1;
  rowHeight_ = std::max(rowHeight_, size.y);
  return corner;
}

Glyphs::Glyph Glyphs::Order(char32_t letter) {
  const auto [corner, size] = font_.BoxOf(letter);
  if (size.x == 0) return {};
  const glm::ivec2 place = Reserve(size);
  if (!maker_) maker_.emplace();
  maker_->Add({letter, place, size});
  return {Vec4(place, place + size) / static_cast<float>(kAtlas), corner, size};
}

void Glyphs::Bind(int unit) {
  if (!texture_.Get() || textureGeneration_ != generation_) {
    // Must come before Make, as it may create or restart the atlas.
    for (const char letter : kLettersOfCounters) Get(letter);  // orders the glyph if it is missing
    texture_.Make(gpu::Format::R8, glm::ivec2(kAtlas), atlas_.empty() ? nullptr : atlas_.data());
    textureGeneration_ = generation_;
  }
  gpu::Texture& texture = *texture_.Get();
  if (maker_) {
    for (const GlyphMaker::Order& order : maker_->TakeDone(Graphics::IsStill())) {
      // A letter that could not be rendered keeps its place, but stays blank.
      if (order.field.empty()) continue;
      for (int y = 0; y < order.size.y; y++)
        std::copy_n(&order.field[y * order.size.x], order.size.x,
                    &atlas_[(order.place.y + y) * kAtlas + order.place.x]);
      texture.Update(order.place, order.size, atlas_.data());
    }
  }
  texture.Bind(unit);
}

}  // namespace engine
