#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/scene/maths.h"

struct FT_LibraryRec_;
struct FT_FaceRec_;

namespace engine {

// The game's font, for use on one thread. Sizes are in texels of the atlas.
class GlyphFont {
 public:
  static constexpr int kSize = 48;   // height of a letter
  static constexpr int kSpread = 8;  // margin around a letter

  struct Box {
    glm::ivec2 corner{}, size{};  // `corner` is the upper left, relative to the pen, y up
  };

  GlyphFont();
  GlyphFont(const GlyphFont&) = delete;
  ~GlyphFont();

  bool IsMissing() const { return !face_; }
  float Advance(char32_t letter);
  Box BoxOf(char32_t letter);  // empty for a blank
  // Returns the distance to the outline for each texel of the letter's box, row by row. This takes a third of
  // a millisecond.
  std::vector<uint8_t> FieldOf(char32_t letter);

 private:
  bool Load(char32_t letter);

  FT_LibraryRec_* library_ = nullptr;
  FT_FaceRec_* face_ = nullptr;
};

// Makes the distance fields of letters on a thread of its own, so that a page of new text delays no frame.
class GlyphMaker {
 public:
  struct Order {
    char32_t letter;
    glm::ivec2 place, size;        // in the atlas
    std::vector<uint8_t> field{};  // empty until it is done
  };

  ~GlyphMaker();

  void Add(Order order);
  std::vector<Order> TakeDone(bool waitsForAll);

 private:
  void Work();

  std::mutex mutex_;
  std::condition_variable changed_;
  std::deque<Order> waiting_;  // the first is being made
  std::vector<Order> done_;
  bool isEnding_ = false;
  std::thread thread_{[this] { Work(); }};  // must be last: it starts at once and uses the other members
};

}  // namespace engine
