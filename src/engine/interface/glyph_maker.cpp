#include "engine/interface/glyph_maker.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include "engine/host/font_file.h"

namespace engine {
namespace {

constexpr int kFine = 2;  // glyphs are measured at double size, or diagonal strokes would wobble
constexpr int kRoom = GlyphFont::kSpread * kFine;
constexpr int kReach = kRoom + kFine;  // beyond this distance from the outline all texels are equal

// Replaces each cell's value with the minimum, over all cells within kReach columns and rows, of that cell's
// value plus the squared distance to it. Squared distances add up as in Pythagoras' theorem, so this can go
// along the columns first and then along the rows. The empty margin of each row keeps it apart from the next.
void Spread(std::vector<float>& squares, int width) {
  const int count = static_cast<int>(squares.size());
  for (const int step : {width, 1}) {
    const std::vector<float> known = squares;
    for (int offset = -kReach; offset <= kReach; offset++) {
      const int to = offset * step, end = std::min(count, count - to);
      for (int i = std::max(0, -to); i < end; i++)
        squares[i] = std::min(squares[i], known[i + to] + static_cast<float>(offset * offset));
    }
  }
}

// The position of a letter's bitmap in its box, in steps of 1 / kFine texel.
glm::ivec2 InsetOf(const FT_GlyphSlotRec& slot, glm::ivec2 corner) {
  return {slot.bitmap_left - corner.x * kFine, corner.y * kFine - slot.bitmap_top};
}

}  // namespace

GlyphFont::GlyphFont() {
  if (FT_Init_FreeType(&library_) || FT_New_Face(library_, kFontFile, 0, &face_)) {
    face_ = nullptr;
    return;
  }
  FT_Set_Pixel_Sizes(face_, 0, kSize * kFine);
}

GlyphFont::~GlyphFont() { FT_Done_FreeType(library_); }

bool GlyphFont::Load(char32_t letter) {
  return face_ && !FT_Load_Char(face_, letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
}

float GlyphFont::Advance(char32_t letter) {
  return Load(letter) ? face_->glyph->advance.x / 64.0f / kFine : 0;
}

// Loading a letter gives the size of its bitmap without rendering it. The box extends kRoom beyond the
// bitmap, and begins on a whole texel of the atlas.
GlyphFont::Box GlyphFont::BoxOf(char32_t letter) {
  if (!Load(letter) || face_->glyph->outline.n_points == 0) return {};
  const FT_GlyphSlotRec& slot = *face_->glyph;
  const glm::ivec2 corner(FloorToInt(static_cast<float>(slot.bitmap_left - kRoom) / kFine),
                          CeilToInt(static_cast<float>(slot.bitmap_top + kRoom) / kFine));
  const glm::ivec2 bitmapSize(slot.bitmap.width, slot.bitmap.rows);
  return {corner, (InsetOf(slot, corner) + bitmapSize + kRoom + kFine - 1) / kFine};
}

std::vector<uint8_t> GlyphFont::FieldOf(char32_t letter) {
  const auto [corner, size] = BoxOf(letter);  // also loads the letter into face_->glyph
  if (size.x == 0 || FT_Render_Glyph(face_->glyph, FT_RENDER_MODE_NORMAL)) return {};
  const FT_Bitmap& bitmap = face_->glyph->bitmap;
  const glm::ivec2 inset = InsetOf(*face_->glyph, corner), fine = size * kFine;

  // The squared distances to the outline, from outside the letter and from inside. A texel that is half
  // covered is on the outline.
  std::vector<float> outside(fine.x * fine.y, INFINITY), inside(fine.x * fine.y, 0);
  for (int y = 0; y < int(bitmap.rows); y++) {
    for (int x = 0; x < int(bitmap.width); x++) {
      const float covered = bitmap.buffer[y * bitmap.pitch + x] / 255.0f;
      if (covered == 0) continue;
      const int cell = (y + inset.y) * fine.x + x + inset.x;
      outside[cell] = std::pow(std::max(0.5f - covered, 0.f), 2.f);
      inside[cell] = covered == 1 ? INFINITY : std::pow(std::max(covered - 0.5f, 0.f), 2.f);
    }
  }
  Spread(outside, fine.x);
  Spread(inside, fine.x);

  std::vector<uint8_t> field(size.x * size.y);
  for (int y = 0; y < size.y; y++) {
    for (int x = 0; x < size.x; x++) {
      float distance = 0;
      for (int part = 0; part < kFine * kFine; part++) {
        const int cell = (y * kFine + part / kFine) * fine.x + x * kFine + part % kFine;
        distance += std::sqrt(inside[cell]) - std::sqrt(outside[cell]);
      }
      distance /= kFine * kFine * kRoom;
      field[y * size.x + x] = static_cast<uint8_t>(Clamp01(0.5f + distance / 2) * 255);
    }
  }
  return field;
}

GlyphMaker::~GlyphMaker() {
  {
    const std::lock_guard lock(mutex_);
    isEnding_ = true;
  }
  changed_.notify_all();
  thread_.join();
}

void GlyphMaker::Add(Order order) {
  const std::lock_guard lock(mutex_);
  waiting_.push_back(std::move(order));
  changed_.notify_all();
}

std::vector<GlyphMaker::Order> GlyphMaker::TakeDone(bool waitsForAll) {
  std::unique_lock lock(mutex_);
  if (waitsForAll) changed_.wait(lock, [this] { return waiting_.empty(); });
  return std::exchange(done_, {});
}

void GlyphMaker::Work() {
  GlyphFont font;
  std::unique_lock lock(mutex_);
  while (true) {
    changed_.wait(lock, [this] { return isEnding_ || !waiting_.empty(); });
    if (isEnding_) return;
    Order order = waiting_.front();
    lock.unlock();
    order.field = font.FieldOf(order.letter);
    lock.lock();
    waiting_.pop_front();
    done_.push_back(std::move(order));
    changed_.notify_all();
  }
}

}  // namespace engine
