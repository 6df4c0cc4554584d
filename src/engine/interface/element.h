// An element is a node of a view file, or a shape of a widget, as JSON.
#pragma once

#include <nlohmann/json.hpp>

#include "engine/assets/value_type.h"
#include "engine/interface/drawing.h"
#include "engine/interface/rectangle.h"

namespace engine {

class Sprite;

inline constexpr float kIconSize = 100;

struct KitEntry {
  const Json* json = nullptr;  // none when the name is unknown
  bool isIcon = false;
  Vec2 size{kIconSize};
};

class Element {
 public:
  // What it shows; the first of these keys that it has decides.
  enum class Kind { Group, Use, Line, Text, Picture, Image, Shape, Nothing };

  Element(Json source, JsonPlace where) : json(std::move(source)), place(std::move(where)) {}

  bool Has(std::string_view key) const { return FindMember(json, key); }
  template <class V>
  V Get(std::string_view key, V fallback = {}) const {
    ReadMember(fallback, json, key, place);
    return fallback;
  }
  bool Says(std::string_view key, std::string_view word) const;
  Vec2 At() const;  // y up
  Kind GetKind() const;
  KitEntry Used() const;  // an unknown name is reported
  bool Repeats() const { return Has("each") || Has("count"); }

  // Looks among its `colours` first. Of a pair, `end` 0 is the top and 1 the bottom.
  Color ColourOf(const Json& colour) const;
  Color ShapeColour(int end) const;

  // Around the middle of a frame of that size, y up. Not for groups without a size, lines and texts.
  Rect Extent(Vec2 frame) const;

  // What a widget, group, line or repeated element consists of, with its text, colours and `set` handed down.
  std::vector<Element> Parts(Vec2 size) const;
  std::vector<Element> LineMembers() const;

  // Nothing in it that code or a clip may want to reach, so it needs no object.
  bool IsPlain() const;
  // Adds its shapes, as they lie in a frame of the drawing's size. Texts and pictures are left out.
  void DrawInto(Drawing& drawing) const;

  Json json;
  JsonPlace place;

 private:
  struct Frame;
  void DrawInto(Drawing& drawing, const Frame& frame) const;
  std::vector<Element> Repeated() const;
  void HandColoursTo(Element& part, const Json* defaults) const;
};

KitEntry FindInKit(std::string_view name);
std::shared_ptr<Sprite> SpriteOf(Drawing drawing);
std::shared_ptr<Sprite> SpriteOf(const Element& element);  // of all its shapes, around its own middle

}  // namespace engine
