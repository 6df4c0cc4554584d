#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/assets/json.h"

namespace engine {

// How a curve gets from the previous key to this one.
enum class Interpolation : uint8_t { Smooth, Soft, In, Out, Line, Hold };

struct Key {
  float time = 0;
  Vec4 value{};
  Interpolation interpolation = Interpolation::Smooth;
  int count = 0;  // how many numbers `value` has
};

// Reads [[time, numbers or a colour, interpolation], ...], in order of time.
bool ReadKeys(std::vector<Key>& keys, const Json& json, const JsonPlace& place);

// Up to four numbers over time.
class Curve {
 public:
  struct Options {
    float loop = 0;           // length of one pass of a loop; 0 if the curve doesn't loop
    bool isRotation = false;  // the values are quaternions as x, y, z, w
  };

  Curve() = default;
  Curve(std::span<const Key> keys, Options options);

  // Reads the same format as ReadKeys.
  bool Read(const Json& json, const JsonPlace& place);

  bool IsEmpty() const { return segments_.empty(); }
  Vec4 At(float time) const;  // for a loop, `time` must be within one pass

 private:
  struct Segment {
    float begin = 0, perSecond = 0;
    Interpolation interpolation = Interpolation::Hold;
    Vec4 from{}, to{};
    Vec4 slopeFrom{}, slopeTo{};  // change over the whole segment
  };

  std::vector<Segment> segments_;
  bool isRotation_ = false;
};

inline Vec4 AsNumbers(Quat rotation) { return {rotation.x, rotation.y, rotation.z, rotation.w}; }
inline Quat AsRotation(Vec4 numbers) { return {numbers.w, numbers.x, numbers.y, numbers.z}; }

}  // namespace engine
