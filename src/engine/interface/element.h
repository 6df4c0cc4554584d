// An element is a node of a view file, or a shape of a widget, as JSON.
#pragma once

#include <nlohmann/json.hpp>

#include "engine/assets/value_type.h"
#include "engine/interface/drawing.h"
#include "engine/interface/rectangle.h"

namespace engine {

class Sprite;

inline constexpr float kIconSize = 100;
inline constexpr char kKitFile[] = "interface/kit.json";

struct KitEntry {
  const Json* json = nullptr;  // null if the name is unknown
  bool isIcon = false;
  Vec2 size{kIconSize};
};

class Element {
 public:
  // The kind of content. If an element has the keys of several kinds, the first one in this list counts.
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
  KitEntry Used() const;  // the widget or icon that its key "use" names; throws if there is none
  bool Repeats() const { return Has("each") || Has("count"); }

  // A colour's name is looked up in the element's own `colours` first, then in the palette. In a pair of
  // colours, `end` 0 is the top one and 1 the bottom one.
  Color ColourOf(const Json& colour) const;
  Color ShapeColour(int end) const;

  // The element's rectangle in a frame of this size, relative to the frame's centre, y up. Doesn't work for
  // lines, texts and groups without a size.
  Rect Extent(Vec2 frame) const;

  // The parts of a widget, group, line or repeated element, with its text, colours and `set` applied.
  std::vector<Element> Parts(Vec2 size) const;
  std::vector<Element> LineMembers() const;

  // True if it consists only of shapes that neither code nor animation clips need to find. Such an element
  // needs no object of its own.
  bool IsPlain() const;
  // Adds its shapes, laid out as if its parent had the drawing's size. Texts and pictures are left out.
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
std::shared_ptr<Sprite> SpriteOf(const Element& element);  // all its shapes, centred

}  // namespace engine
