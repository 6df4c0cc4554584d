#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/curve.h"
#include "engine/assets/value_type.h"

namespace engine {

// The property of a node that a curve drives.
struct Channel {
  enum class Kind : uint8_t { Turn, Move, Scale, Alpha, Colour, Active };
  static constexpr std::string_view kSelf = "self";

  std::string node;  // kSelf, a path from the animated object, or the name of a node anywhere below it
  Kind kind;
};

// Curves that are played together.
struct Track {
  struct Line {
    Channel channel;
    Curve curve;
  };
  struct Event {
    float time;
    std::string name;
  };
  struct Wheel {
    std::string node;
    float radius;
  };

  float TimeInPass(double time, bool repeats) const;

  std::string name;
  float length = 0;
  bool loop = false;
  float stride = 0;  // distance covered by one pass of a walk
  std::vector<Line> lines;
  std::vector<Event> events;  // in order of time
  std::vector<Wheel> wheels;

  // These two are for people who make motions, and for tests; the game doesn't use them.
  OrderedMap<std::string, Vec2> down;                 // for each foot: when it is put down and lifted
  OrderedMap<std::string, std::vector<float>> hands;  // for each hand: position in the model, then rotation
};

// A .motion file, or the same JSON directly in a field. content/README.md has the format.
struct Motion : Asset {
  static std::shared_ptr<Motion> Read(const Json& json,
                                      const JsonPlace& place);  // a broken track is left out

  const Track* Find(std::string_view name) const;

  std::vector<Track> tracks;
};

namespace detail {
bool IsInline(const Json& json);
}

// A field that contains the address of an asset or, if only one template needs it, the asset itself.
template <class T>
struct AddressOrInline : std::shared_ptr<const T> {
  using std::shared_ptr<const T>::operator=;

  bool Read(const Json& json, const JsonPlace& place) {
    if (!detail::IsInline(json)) return engine::Read<std::shared_ptr<const T>>(*this, json, place);
    *this = T::Read(json, place);
    return this->get() != nullptr;
  }
};

}  // namespace engine
