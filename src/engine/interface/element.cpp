/*
 * Expands JSON elements into their parts and flattens shapes into drawings. Parts() turns a
 * repetition, a group or a widget from the kit into a list of elements, which are copies, so the
 * source stays as it was. DrawInto() goes down through such parts and collects place, scale, turn
 * and alpha in a Frame, until it reaches single shapes and adds them to the drawing. SpriteOf()
 * wraps the result for an image.
 */
#include "engine/interface/element.h"

#include "engine/debug/log.h"
#include "engine/graphics/texture.h"
#include "engine/interface/painter.h"

namespace engine {
namespace {

constexpr const char* kShapeKeys[] = {"fill", "box", "triangle", "star", "arc"};

// Anything but an array of two counts for both ends, so a single colour gives the same top and
// bottom.
const Json& EndOf(const Json& value, int end) {
  return value.is_array() && value.size() == 2 ? value[end] : value;
}

// Merges the change that `set` has for this shape's name. Nested objects are merged key by key,
// other values replaced. The name goes into `used`, so that Parts() can report names that fit no
// shape.
void ApplySet(Json& shape, const Json* set, std::vector<std::string>& used) {
  const Json* name = FindMember(shape, "name");
  const Json* change = set && name ? FindMember(*set, name->get_ref<const std::string&>()) : nullptr;
  if (!change) return;
  used.push_back(*name);
  shape.update(*change, /*merge_objects=*/true);
}

}  // namespace

struct Element::Frame {
  Affine place;  // from the element's space to that of the drawing
  float scale = 1, turn = 0, alpha = 1;
  Vec2 size{}, grows{1};
};

bool Element::Says(std::string_view key, std::string_view word) const {
  return Get<std::string>(key).find(word) != std::string::npos;
}

// Files count y downwards: [10, 20] becomes (10, -20).
Vec2 Element::At() const { return Get<Vec2>("at") * Vec2(1, -1); }

Element::Kind Element::GetKind() const {
  using enum Kind;
  // A repeated element is a group whatever else it has. Its copies lose "each" and "count", and so
  // show their real kind.
  if (Has("shapes") || Repeats()) return Group;
  if (Has("use")) return Use;
  if (Has("line")) return Line;
  if (Has("text")) return Text;
  if (Has("picture")) return Picture;
  if (Has("image")) return Image;
  return std::ranges::any_of(kShapeKeys, [&](const char* key) { return Has(key); }) ? Shape : Nothing;
}

KitEntry Element::Used() const {
  const KitEntry entry = FindInKit(Get<std::string>("use"));
  if (!entry.json) throw std::runtime_error(Concat(kKitFile, " has no widget or icon ", json["use"].dump()));
  return entry;
}

Color Element::ColourOf(const Json& colour) const {
  const Json* colours = FindMember(json, "colours");
  // Looked up only once: if the colour found is a name again, Read() gets that name without
  // another look at `colours`.
  const Json* own = colours && colour.is_string() ? FindMember(*colours, colour.get<std::string>()) : nullptr;
  Color result;
  Read(result, own ? *own : colour, place.Field("colour"));
  return result;
}

Color Element::ShapeColour(int end) const {
  Color colour = Has("colour") ? ColourOf(EndOf(json["colour"], end)) : Color{};
  if (Has("alpha")) Read(colour.a, EndOf(json["alpha"], end), place.Field("alpha"));
  return colour;
}

Rect Element::Extent(Vec2 frame) const {
  const Kind kind = GetKind();
  if (Has("fill")) {
    const Vec4 less = Get<Vec4>("fill");  // margins: left, top, right, bottom
    // In a frame of 200 x 100, margins of [10, 20, 30, 40] give a rectangle from (-90, -10) to
    // (70, 30).
    return {-frame / 2.0f + Vec2(less.x, less.w), frame / 2.0f - Vec2(less.z, less.y)};
  }
  Vec2 size = Get("size", kind == Kind::Use ? Used().size : Get<Vec2>("clip"));
  if (kind == Kind::Shape) {
    // Skips "fill", which holds margins. The other keys hold the shape's size and override "size".
    for (const char* key : std::span(kShapeKeys).subspan(1)) size = Get(key, size);
  }
  return Rect::Around(At(), size);
}

// Colours set by an outer widget override those of an inner one.
void Element::HandColoursTo(Element& part, const Json* defaults) const {
  if (part.GetKind() == Kind::Picture) return;  // its `colours` are for the 3D model
  const Json* outer = FindMember(json, "colours");
  if (Json* own = part.Has("colours") ? &part.json["colours"] : nullptr; own && outer) {
    // The part's colours may be names from the outer `colours`. They are replaced here, because
    // ColourOf() wouldn't look there a second time.
    for (Json& value : *own) {
      if (value.is_string() && outer->contains(value)) value = (*outer)[value.get<std::string>()];
    }
  }
  // The later update wins: the widget's defaults override the part's own colours, and the outer
  // ones override both.
  if (defaults) part.json["colours"].update(*defaults);
  if (outer) part.json["colours"].update(*outer);
}

std::vector<Element> Element::Repeated() const {
  const Json* each = FindMember(json, "each");
  const int count = each ? static_cast<int>(each->size()) : Get<int>("count"), columns = Get<int>("columns");
  Json one = json;
  // Without "each" and "count" a copy doesn't repeat itself again. "hidden" and "click" stay with
  // the object that holds all copies.
  for (const char* key : {"each", "count", "hidden", "click"}) one.erase(key);
  std::vector<Element> copies;
  for (int i = 0; i < count; i++) {
    Element& copy = copies.emplace_back(one, place);
    // With 3 columns, copy 4 (counted from 0) is at column 1, row 1, so one step away on both
    // axes. Without columns it is four steps away on both.
    const Vec2 at =
        Get<Vec2>("at") + Get<Vec2>("step") * (columns > 0 ? Vec2(i % columns, i / columns) : Vec2(i));
    copy.json["at"] = {at.x, at.y};
    copy.json["name"] = Concat(i + 1);
    // Comes last, so an entry can override even the name and position set above.
    if (each) copy.json.update(each->at(i));
  }
  return copies;
}

std::vector<Element> Element::Parts(Vec2 size) const {
  if (Repeats()) return Repeated();
  const Json& holder = Has("shapes") ? json : *Used().json;
  const float round = Has("shapes") ? 0 : holder.value("round", 0.0f);
  const Json* set = FindMember(json, "set");
  const Json* text = FindMember(json, "text");
  const auto takeText = [&](Json& shape) {
    // Only the first unnamed text takes the element's text. A nested widget keeps its own.
    if (text && shape.contains("text") && !shape.contains("name") && !shape.contains("use")) {
      shape["text"] = *text;
      text = nullptr;
    }
  };

  // A wrong value may come from the widget or from this element, so errors name the files of both.
  JsonPlace source = place;
  if (&holder != &json && !source.file.ends_with(kKitFile)) source.file += Concat(" or ", kKitFile);

  std::vector<std::string> used;
  std::vector<Element> parts;
  for (const Json& shape : holder.at("shapes")) {
    Element& part = parts.emplace_back(shape, source);
    ApplySet(part.json, set, used);
    takeText(part.json);
    if (part.Has("line")) {
      for (Json& member : part.json["line"]) {
        ApplySet(member, set, used);
        takeText(member);
      }
    }
    // A filling shape without a radius takes the widget's. The limit comes from the widget's size,
    // not the shape's: 200 x 60 gives [100, 30].
    if (part.GetKind() == Kind::Shape && part.Has("fill") && !part.Has("round")) {
      part.json["round"] = round;
      part.json["roundWithin"] = {size.x / 2, size.y / 2};
    }
    HandColoursTo(part, &holder == &json ? nullptr : FindMember(holder, "colours"));
  }
  if (set) {
    for (const auto& [name, change] : set->items()) {
      if (std::ranges::count(used, name) == 0)
        place.Field("set").Expected("the name of one of its shapes", name);
    }
  }
  return parts;
}

std::vector<Element> Element::LineMembers() const {
  std::vector<Element> members;
  for (const Json& member : json["line"]) {
    Element& part = members.emplace_back(member, place);
    HandColoursTo(part, nullptr);
  }
  return members;
}

bool Element::IsPlain() const {
  if (Has("name") || Has("progress") || Has("clip") || Has("anchor") || Has("stretch") || Has("over"))
    return false;
  const Kind kind = GetKind();
  if (kind != Kind::Use) return kind == Kind::Shape;
  // The size only affects corner limits, which don't matter here, so an empty one will do.
  return Used().isIcon || std::ranges::all_of(Parts({}), &Element::IsPlain);
}

void Element::DrawInto(Drawing& drawing) const { DrawInto(drawing, {.size = drawing.size}); }

void Element::DrawInto(Drawing& drawing, const Frame& frame) const {
  const Kind kind = GetKind();
  if (Get<bool>("hidden") || (kind != Kind::Shape && kind != Kind::Use)) return;
  const Rect extent = Extent(frame.size);
  // Only filling shapes stretch, and within a nested widget only if that widget fills its parent
  // too.
  const Vec2 grows = Has("fill") ? frame.grows : Vec2(0);
  const float turn = Get<float>("turn");

  if (kind == Kind::Use) {
    const bool isIcon = Used().isIcon;
    // Icons are drawn in a square of kIconSize: at a width of 50 the scale is 0.5, and a shape 20
    // wide becomes 10 wide.
    const float scale = Get("scale", 1.0f) * (isIcon ? extent.Size().x / kIconSize : 1);
    const Frame inner{frame.place * Affine::Turned(extent.Centre(), -turn) * Affine{{scale, 0}, {0, scale}},
                      frame.scale * scale,
                      frame.turn + turn,
                      frame.alpha * Get("alpha", 1.0f),
                      isIcon ? Vec2(kIconSize) : extent.Size(),
                      grows};
    for (const Element& part : Parts(inner.size)) part.DrawInto(drawing, inner);
    return;
  }

  using enum DrawnShape::Kind;
  // Also tells what is a base: [0, 0, 0, -8] sticks out below only and is one, [-8, -8, -8, -8]
  // sticks out above too and isn't.
  const Vec4 less = Get<Vec4>("fill");
  DrawnShape shape{.kind = Has("triangle") ? Triangle
                           : Has("star")   ? Star
                           : Has("arc")    ? Arc
                                           : Box,
                   .at = frame.place * extent.Centre(),
                   .half = extent.Size() / 2.0f * frame.scale,
                   .grows = grows,
                   .turn = frame.turn + turn,
                   .round = Get<float>("round") * frame.scale,
                   .blur = Get<float>("blur") * frame.scale,
                   .ring = Get<float>("ring") * frame.scale,
                   .thick = Get<float>("thick") * frame.scale,
                   .angle = Get("angle", 360.0f),
                   .top = ShapeColour(0),
                   .bottom = ShapeColour(1),
                   .isBase = less.w < 0 && less.y >= 0,  // shadows and rims stick out below, not above
                   .isTail = Get<bool>("tail")};
  shape.roundWithin = Get("roundWithin", shape.roundWithin) * frame.scale;
  shape.top.a *= frame.alpha;
  shape.bottom.a *= frame.alpha;
  drawing.shapes.push_back(shape);
}

std::shared_ptr<Sprite> SpriteOf(Drawing drawing) {
  auto sprite = std::make_shared<Sprite>();
  sprite->size = drawing.size;
  sprite->pivot = Vec2(0.5f);
  sprite->drawing = std::make_shared<const Drawing>(std::move(drawing));
  return sprite;
}

std::shared_ptr<Sprite> SpriteOf(const Element& element) {
  const bool isUse = element.GetKind() == Element::Kind::Use;
  Drawing drawing{.size = element.Get("size", Vec2(kIconSize)), .isIcon = !isUse || element.Used().isIcon};
  // An icon is laid out in its usual square whatever "size" says. That only becomes the sprite's
  // size below.
  if (isUse) drawing.size = drawing.isIcon ? Vec2(kIconSize) : element.Get("size", element.Used().size);
  for (const Element& part : element.Parts(drawing.size)) part.DrawInto(drawing);
  std::shared_ptr<Sprite> sprite = SpriteOf(std::move(drawing));
  sprite->size = element.Get("size", sprite->size);
  return sprite;
}

}  // namespace engine
