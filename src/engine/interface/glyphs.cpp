#include "engine/interface/glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include "engine/debug/log.h"
#include "engine/host/font_file.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

constexpr int kAtlas = 2048;
constexpr int kFine = 2;  // glyphs are measured at double size, or diagonals wobble
constexpr float kFar = 1e20f;

// Exact squared distances over a grid: along each line, the lower envelope of a parabola on every cell.
class DistanceField {
 public:
  // The cells hold the squared distance to the outline where it is known, and kFar elsewhere.
  void Spread(std::vector<float>& cells, int width, int height) {
    for (int x = 0; x < width; x++) SpreadLine(&cells[x], height, width);
    for (int y = 0; y < height; y++) SpreadLine(&cells[y * width], width, 1);
  }

 private:
  void SpreadLine(float* cells, int count, int stride) {
    starts_.resize(count);
    lowest_.resize(count);
    borders_.resize(count + 1);
    for (int i = 0; i < count; i++) starts_[i] = cells[i * stride];
    const auto crossing = [&](int a, int b) {
      return ((starts_[b] + b * b) - (starts_[a] + a * a)) / (2.0f * (b - a));
    };
    lowest_[0] = 0;
    borders_[0] = -kFar;
    borders_[1] = kFar;
    for (int i = 1, last = 0; i < count; i++) {
      float at = crossing(lowest_[last], i);
      while (at <= borders_[last] && last > 0) at = crossing(lowest_[--last], i);
      lowest_[++last] = i;
      borders_[last] = at;
      borders_[last + 1] = kFar;
    }
    for (int i = 0, k = 0; i < count; i++) {
      while (borders_[k + 1] < i) k++;
      cells[i * stride] = static_cast<float>((i - lowest_[k]) * (i - lowest_[k])) + starts_[lowest_[k]];
    }
  }

  std::vector<float> starts_, borders_;
  std::vector<int> lowest_;
};

PerRun<Glyphs> glyphs;

}  // namespace

struct Glyphs::Font {
  Font() {
    if (FT_Init_FreeType(&library) || FT_New_Face(library, kFontFile, 0, &face)) {
      face = nullptr;
      Error("The font ", kFontFile, " is missing (package fonts-wqy-microhei): texts stay blank");
      return;
    }
    FT_Set_Pixel_Sizes(face, 0, kSize * kFine);
  }
  ~Font() { FT_Done_FreeType(library); }

  FT_GlyphSlot Load(char32_t letter) const {
    return face && !FT_Load_Char(face, letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) ? face->glyph
                                                                                       : nullptr;
  }

  FT_Library library = nullptr;
  FT_Face face = nullptr;
  DistanceField field;
  std::vector<float> outside, inside;
};

Glyphs& Glyphs::Current() { return *glyphs; }
Glyphs::Glyphs() : font_(std::make_unique<Font>()) {}
Glyphs::~Glyphs() = default;

Glyphs::Entry& Glyphs::EntryOf(char32_t letter) {
  return letter < ascii_.size() ? ascii_[letter] : others_[letter];
}

float Glyphs::Advance(char32_t letter) {
  Entry& entry = EntryOf(letter);
  if (entry.advance < 0) {
    const FT_GlyphSlot slot = font_->Load(letter);
    entry.advance = slot ? slot->advance.x / 64.0f / (kSize * kFine) : 0;
  }
  return entry.advance;
}

const Glyphs::Glyph& Glyphs::Get(char32_t letter) {
  Entry& entry = EntryOf(letter);
  if (entry.generation != generation_) {
    entry.glyph = Draw(letter);
    entry.generation = generation_;
  }
  return entry.glyph;
}

glm::ivec2 Glyphs::Reserve(glm::ivec2 size) {
  if (free_.x + size.x >= kAtlas) {
    free_ = {1, free_.y + rowHeight_ + 1};
    rowHeight_ = 0;
  }
  if (atlas_.empty() || free_.y + size.y >= kAtlas) {
    if (!atlas_.empty()) generation_++;
    atlas_.assign(kAtlas * kAtlas, 0);
    free_ = {1, 1};
    rowHeight_ = 0;
    changedFrom_ = 0;
    changedTo_ = kAtlas;
  }
  const glm::ivec2 corner = free_;
  free_.x += size.x + 1;
  rowHeight_ = std::max(rowHeight_, size.y);
  changedFrom_ = std::min(changedFrom_, corner.y);
  changedTo_ = std::max(changedTo_, corner.y + size.y);
  return corner;
}

Glyphs::Glyph Glyphs::Draw(char32_t letter) {
  const FT_GlyphSlot slot = font_->Load(letter);
  if (!slot || slot->outline.n_points == 0 || FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return {};

  // The field reaches `room` beyond the bitmap, and begins on a whole texel of the atlas.
  const FT_Bitmap& bitmap = slot->bitmap;
  const glm::ivec2 bitmapSize(bitmap.width, bitmap.rows);
  const int room = kSpread * kFine;
  const int left = FloorToInt(static_cast<float>(slot->bitmap_left - room) / kFine);
  const int top = CeilToInt(static_cast<float>(slot->bitmap_top + room) / kFine);
  const glm::ivec2 inset(slot->bitmap_left - left * kFine, top * kFine - slot->bitmap_top);
  const glm::ivec2 size = (inset + bitmapSize + room + kFine - 1) / kFine;
  const glm::ivec2 fine = size * kFine;

  std::vector<float>&outside = font_->outside, &inside = font_->inside;
  outside.assign(fine.x * fine.y, kFar);
  inside.assign(fine.x * fine.y, 0);
  for (int y = 0; y < bitmapSize.y; y++) {
    for (int x = 0; x < bitmapSize.x; x++) {
      const uint8_t covered = bitmap.buffer[y * bitmap.pitch + x];
      if (covered == 0) continue;
      const int cell = (y + inset.y) * fine.x + x + inset.x;
      const float toEdge = 0.5f - covered / 255.0f;
      outside[cell] = toEdge > 0 ? toEdge * toEdge : 0;
      inside[cell] = covered == 255 ? kFar : toEdge < 0 ? toEdge * toEdge : 0;
    }
  }
  font_->field.Spread(outside, fine.x, fine.y);
  font_->field.Spread(inside, fine.x, fine.y);

  const glm::ivec2 corner = Reserve(size);
  for (int y = 0; y < size.y; y++) {
    for (int x = 0; x < size.x; x++) {
      float distance = 0;
      for (int part = 0; part < kFine * kFine; part++) {
        const int cell = (y * kFine + part / kFine) * fine.x + x * kFine + part % kFine;
        distance += std::sqrt(inside[cell]) - std::sqrt(outside[cell]);
      }
      distance /= kFine * kFine * room;
      atlas_[(corner.y + y) * kAtlas + corner.x + x] =
          static_cast<uint8_t>(Clamp01(0.5f + distance / 2) * 255);
    }
  }
  return {Vec4(corner, corner + size) / static_cast<float>(kAtlas), Vec2(left, top), size};
}

void Glyphs::Bind(int unit) {
  gpu::Texture* texture = texture_.Get();
  if (!texture) {
    texture = &texture_.Make(gpu::Format::R8, glm::ivec2(kAtlas), atlas_.empty() ? nullptr : atlas_.data());
  } else if (changedTo_ > changedFrom_) {
    texture->Update({0, changedFrom_}, {kAtlas, changedTo_ - changedFrom_}, atlas_.data());
  }
  changedFrom_ = kAtlas;
  changedTo_ = 0;
  texture->Bind(unit);
}

}  // namespace engine
