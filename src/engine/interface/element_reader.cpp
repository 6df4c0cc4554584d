/*
 * Turns JSON nodes into objects with a rectangle, a graphic and behaviour such as buttons or
 * scrolling. ReadNode() merges a node's keys with those that earlier reads left in its Rectangle,
 * then either only places the object or builds its content too. Building places the object first,
 * since the content may depend on its size, and then makes children for the parts that need them,
 * each through an ElementReader of its own. Children from an earlier build are reused by name, and
 * those left over are destroyed at the end. AddElementReaders() registers all this, along with the
 * makers of sprites.
 */
#include "engine/interface/element_reader.h"

#include "engine/assets/template.h"
#include "engine/debug/log.h"
#include "engine/graphics/picture.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/element.h"
#include "engine/interface/image.h"
#include "engine/interface/layout.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

// A node with one of these keys belongs to the interface, and so does every node below it.
constexpr std::string_view kTellingKeys[] = {"view",    "canvas", "use",    "shapes", "line",     "text",
                                             "picture", "image",  "fill",   "box",    "triangle", "star",
                                             "arc",     "clip",   "anchor", "stretch"};
// If a file sets only these keys on an inherited node, the node isn't rebuilt. `turn` is an exception,
// because it may turn the 3D model in a picture.
constexpr std::string_view kPlacingKeys[] = {"at",   "turn",   "scale", "anchor", "stretch", "pivot",
                                             "over", "hidden", "click", "scroll", "fade"};
constexpr std::string_view kDetailKeys[] = {
    "size",  "set",   "colours", "colour",  "alpha",  "progress", "round",   "ring",   "blur", "thick",
    "angle", "width", "lines",   "leading", "weight", "align",    "outline", "marked", "gap",  "each",
    "count", "step",  "columns", "target",  "zoom",   "from",     "reach",   "blocks"};
constexpr std::string_view kPartKeys[] = {"name", "tail"};  // for elements within another element
// These keys go into the recipe for MakePicture(), whose text is also the key in `pictures`. A key
// that isn't listed is neither passed on nor tells two pictures apart.
constexpr const char* kPictureKeys[] = {"picture", "turn", "colours", "target", "zoom", "from", "reach"};

constexpr float kTextSize = 44, kTextWeight = 14, kLeading = 1.36f;
constexpr float kLineGap = 16;

// Weak, so that the cache doesn't keep a sprite alive. The entry itself stays, and PictureOf()
// fills it again when the picture is next wanted.
PerRun<std::map<std::string, std::weak_ptr<Sprite>>> pictures;  // identical pictures are drawn only once

bool HasAny(const Json& node, std::span<const std::string_view> keys) {
  return std::ranges::any_of(keys, [&](std::string_view key) { return FindMember(node, key); });
}

Rectangle* ParentRectangle(const SceneObject* object) {
  return object->Parent() ? object->Parent()->Get<Rectangle>() : nullptr;
}

bool IsElementKey(std::string_view key) {
  const auto isAmong = [&](std::span<const std::string_view> keys) {
    return std::ranges::count(keys, key) > 0;
  };
  return isAmong(kTellingKeys) || isAmong(kPlacingKeys) || isAmong(kDetailKeys);
}

// Keys such as "size" or "at" don't tell on their own. They count only if the object or its parent
// already has a Rectangle.
bool IsElement(SceneObject* object, const Json& node) {
  return ParentRectangle(object) || object->Get<Rectangle>() || HasAny(node, kTellingKeys);
}

// "top left" is (0, 1); without a word for an axis it is 0.5.
Vec2 ShareOf(const Element& element, std::string_view key) {
  const auto share = [&](const char* low, const char* high) {
    return element.Says(key, low) ? 0.0f : element.Says(key, high) ? 1.0f : 0.5f;
  };
  return {share("left", "right"), share("bottom", "top")};
}

bool IsVector3(const Element& element, const char* key) {
  return element.Has(key) && element.json[key].is_array() && element.json[key].size() == 3;
}

std::shared_ptr<Sprite> PictureOf(const Element& element, float size) {
  // Rounding up lets widths of 99.2 and 99.8 share one picture of 100.
  Json recipe = {{"size", CeilToInt(size)}};
  for (const char* key : kPictureKeys) {
    if (element.Has(key)) recipe[key] = element.json[key];
  }
  std::weak_ptr<Sprite>& known = (*pictures)[recipe.dump()];
  std::shared_ptr<Sprite> sprite = known.lock();
  if (sprite) return sprite;
  // A failure leaves the entry empty, so the next read tries again.
  if (std::shared_ptr<Texture> texture = MakePicture(recipe, element.place)) {
    known = sprite = Sprite::Create(std::move(texture), Vec2(0.5f));
  }
  return sprite;
}

// Takes a name, or a pair of a name and an argument. A name that no type offers is reported, but
// the binding is returned all the same.
ClickBinding BindingOf(const Json& click, const JsonPlace& place) {
  ClickBinding binding;
  const bool hasArgument = click.is_array() && click.size() == 2;
  if (!Read(binding.call, hasArgument ? click[0] : click, place)) return binding;
  if (hasArgument) binding.with.Read(click[1], place);
  if (std::ranges::none_of(AllTypes(), [&](const TypeInfo* type) { return type->FindCall(binding.call); })) {
    place.Expected("the name of an operation", click);
  }
  return binding;
}

}  // namespace

// Builds one object from its element. Parts that need an object become children, each with its own reader.
class ElementReader {
 public:
  static void ReadNode(SceneObject* object, const Json& node, const JsonPlace& place) {
    if (!IsElement(object, node)) return ReportStrayKeys(node, place);
    const Rectangle* known = object->Get<Rectangle>();
    Json own = Json::object();
    for (const auto& [key, value] : node.items()) {
      if (IsElementKey(key)) own[key] = value;
    }
    // Nothing in this file concerns the known node. A new node without keys goes on, and becomes
    // an empty one that fills its parent.
    if (known && own.empty()) return;
    detail::CheckElementKeys(own, place);

    const bool onlyMoves =
        known && std::ranges::all_of(own.get_ref<Json::object_t&>(), [](const auto& member) {
          return std::ranges::count(kPlacingKeys, member.first) > 0;
        });
    // Starts from the keys of earlier reads, so a file only needs to give what it changes.
    // "hidden" and "click" aren't among them, see Put(), so they aren't applied a second time.
    Element element(known && known->source_ ? *known->source_ : Json::object(), place);
    element.json.update(own, /*merge_objects=*/true);
    element.json.erase("name");
    if (object->name.empty()) object->name = element.Get<std::string>("use");
    ElementReader reader(object, std::move(element));
    if (onlyMoves && !own.contains("turn")) {
      reader.Put();
    } else {
      reader.Build();
    }
  }

 private:
  using Kind = Element::Kind;

  // Members are initialised in the order of their declaration, so `element_` has to stay before
  // `kind_`, which is read from it.
  ElementReader(SceneObject* object, Element element)
      : object_(object),
        rectangle_(object->GetOrAdd<Rectangle>()),
        element_(std::move(element)),
        kind_(element_.GetKind()) {}

  static void ReportStrayKeys(const Json& node, const JsonPlace& place) {
    // None of these keys makes a node part of the interface by itself, so without this report they
    // would be ignored in silence.
    for (const char* key : {"hidden", "click", "scroll", "over", "pivot", "progress"}) {
      if (FindMember(node, key)) place.Field(key).Fail("only a node of the interface has this key");
    }
  }

  void Build() {
    Put();
    // Collects only children that a reader made. Other children of the object are left alone.
    for (SceneObject* child : object_->Children()) {
      if (const Rectangle* inner = child->Get<Rectangle>(); inner && inner->isPart_) stale_.push_back(child);
    }
    // ShowLine() adds a new IconLine, and ShowParts() takes an existing one as a sign that this
    // object already has its line. One from an earlier build would mislead it.
    if (kind_ != Kind::Nothing) DestroyNow(object_->Get<IconLine>());

    switch (kind_) {
      case Kind::Group:
      case Kind::Use:
        ShowParts();
        break;
      case Kind::Line:
        ShowLine(element_, {});
        break;
      case Kind::Text:
        ShowText();
        break;
      case Kind::Picture:
        Show(PictureOf(element_, rectangle_->size_.x), element_.ShapeColour(0));
        break;
      case Kind::Image:
        Show(element_.Get<std::shared_ptr<Sprite>>("image"), element_.ShapeColour(0));
        break;
      case Kind::Shape:
        ShowShape();
        break;
      case Kind::Nothing:
        Fade();
        break;
    }
    // Part() has taken out the children that are used again, so the rest belong to parts that no
    // longer exist.
    for (SceneObject* child : stale_) DestroyNow(child);
  }

  // Placement and behaviour

  void Put() {
    Rectangle* parent = ParentRectangle(object_);
    // PlaceIn() measures against the parent's box, so the parent is fitted first.
    if (parent) parent->Fit();
    PlaceIn(parent);
    Behave();
    auto source = std::make_shared<Json>(element_.json);
    for (const char* key : {"hidden", "click"})
      source->erase(key);  // these keys only set the initial state, which code may change later
    rectangle_->source_ = std::move(source);
  }

  // A repeated element fills its parent because "at" belongs to its copies, which are laid out in
  // the same frame. A group or an empty node fills it unless a key gives it a place or size.
  bool FillsParent() const {
    if (element_.Repeats() || element_.Has("view") || element_.Says("canvas", "screen")) return true;
    const auto has = [&](const char* key) { return element_.Has(key); };
    return (kind_ == Kind::Group || kind_ == Kind::Nothing) &&
           std::ranges::none_of(std::array{"at", "size", "clip", "over", "canvas"}, has);
  }

  void PlaceIn(Rectangle* parent) {
    Rectangle& own = *rectangle_;
    const Rect frame = parent ? parent->Box() : Rect::Around({}, kDesignScreen);
    const bool isOnScreen = parent && parent->isScreen_, fills = FillsParent();
    const bool isInSpace = IsVector3(element_, "at");
    // A position of three numbers can't be read as a flat one and goes directly to the object
    // below. A node that fills its parent has no use for a position.
    Element flat = element_;
    if (isInSpace || fills) flat.json.erase("at");

    // What fills a screen counts as a screen itself, so that positions below it are also counted
    // from the corner.
    own.isScreen_ = fills && (isOnScreen || element_.Has("view") || element_.Has("canvas"));
    own.anchorMin_ = own.anchorMax_ = ShareOf(element_, "anchor");
    own.pivot_ = ShareOf(element_, "pivot");
    Vec2 stretches(element_.Says("stretch", "x"), element_.Says("stretch", "y"));
    Rect extent;
    if (fills) {
      extent = Rect::Around({}, frame.Size());
    } else if (kind_ == Kind::Text) {
      // A negative width is what remains free of the parent's: -40 in a frame of 400 gives 360,
      // and the text then stretches along.
      const float width = flat.Get<float>("width");
      const Vec2 size(width < 0 ? frame.Size().x + width : width,
                      flat.Get("size", kTextSize) * flat.Get("leading", kLeading) * flat.Get("lines", 1));
      // The position is that of the aligned edge: a text 300 wide at x = 20 reaches from 20 to 320
      // if aligned left, and from -130 to 170 if centred.
      own.pivot_ = ShareOf(element_, "align");
      extent = {flat.At() - size * own.pivot_, flat.At() + size * (1.0f - own.pivot_)};
      if (width < 0) stretches.x = 1;
    } else {
      extent = flat.Extent(frame.Size());
    }
    // The content of a list is placed at the list's start, and grows from there.
    if (const ScrollView* list = parent ? parent->Get<ScrollView>() : nullptr;
        list && !fills && !flat.Has("at")) {
      own.anchorMin_ = own.anchorMax_ = own.pivot_ =
          Vec2(list->horizontal ? 0 : 0.5f, list->vertical ? 1 : 0.5f);
      // Puts the start of the content at the start of the list. In a list 600 high, content 1000
      // high gets its centre at (600 - 1000) * 0.5 = -200, so its top is at 300, the list's top
      // edge.
      extent = Rect::Around((frame.Size() - extent.Size()) * (own.pivot_ - 0.5f), extent.Size());
    }
    if (fills || element_.Has("fill")) stretches = Vec2(1);
    // A stretched axis is anchored from 0 to 1, the other keeps its anchor: "top" with "x"
    // stretched gives (0, 1) to (1, 1).
    own.anchorMin_ *= 1.0f - stretches;
    own.anchorMax_ = glm::max(own.anchorMax_, stretches);
    // Backdrops that cover the whole screen extend behind a notch.
    own.bleeds_ = Vec2(glm::greaterThanEqual(extent.Size(), kDesignScreen)) * (fills ? Vec2(0) : stretches);

    // On a screen "at" counts from the top left corner, so [40, 30] is 40 to the right and 30
    // below it. Elsewhere it counts from the parent's centre. With "over" it is the pin's offset,
    // so the corner doesn't apply.
    const bool fromCorner = isOnScreen && flat.Has("at") && !flat.Has("fill") && !flat.Has("over");
    const Vec2 origin = frame.Centre() + (fromCorner ? kDesignScreen * Vec2(-0.5f, 0.5f) : Vec2(0));
    own.frame_ = frame;
    own.fittedTo_ = parent;
    own.Put(origin + extent.At(own.pivot_), extent.Size());
    if (isInSpace) object_->SetLocalPosition(element_.Get<Vec3>("at"));
    // The copies keep "turn" and "scale". If they were applied here too, a turn of 10 would become
    // 20.
    if (element_.Repeats()) return;

    // A number as a picture's "turn" turns the 3D model instead of this object.
    if (IsVector3(element_, "turn")) {
      object_->SetLocalEuler(element_.Get<Vec3>("turn"));
    } else if (kind_ != Kind::Picture) {
      object_->SetLocalEuler({0, 0, -element_.Get<float>("turn")});
    }
    object_->SetLocalScale(element_.Get("scale", kOne) * (element_.Has("canvas") ? kCanvasUnit : 1));
  }

  void Behave() {
    const Element& element = element_;
    if (element.Has("hidden")) object_->SetActive(!element.Get<bool>("hidden"));
    if (element.Has("canvas")) {
      const std::string name = element.Get<std::string>("canvas");
      // In the order of Canvas::Mode.
      constexpr std::array<std::string_view, 3> kModes{"screen", "world", "plane"};
      const auto mode = std::ranges::find(kModes, name);
      if (mode == kModes.end()) throw std::runtime_error("a canvas is screen, world or plane, not " + name);
      object_->GetOrAdd<Canvas>()->mode = static_cast<Canvas::Mode>(mode - kModes.begin());
    }
    if (element.Has("click")) {
      Button* button = object_->GetOrAdd<Button>();
      const Json& click = element.json["click"];
      // A new "click" replaces the inherited bindings instead of adding to them. `true` makes a
      // button without a binding, for code that adds its own listeners.
      button->onClick.clear();
      if (click != true) button->onClick.push_back(BindingOf(click, element.place.Field("click")));
    }
    // As with "turn", the keys below stay with the copies.
    if (element.Repeats()) return;
    if (element.Has("clip")) object_->GetOrAdd<ClipArea>()->fade = element.Get<float>("fade");
    if (element.Has("scroll")) {
      ScrollView* view = object_->GetOrAdd<ScrollView>();
      view->horizontal = element.Says("scroll", "x");
      view->vertical = element.Says("scroll", "y");
    }
    if (element.Has("over")) {
      WorldPin* pin = object_->GetOrAdd<WorldPin>();
      pin->place = element.Get<Vec3>("over");
      pin->offset = element.At();
    }
  }

  // Content

  template <class Wanted>
  Wanted* GraphicOfKind() {
    // A graphic of another kind has to go first, for example an Image on a node that now has a
    // text. One of the wanted kind is kept and only gets new values.
    if (!object_->Get<Wanted>()) DestroyNow(object_->Get<Graphic>());
    return object_->GetOrAdd<Wanted>();
  }

  void Show(std::shared_ptr<Sprite> sprite, Color colour, bool blocks = false) {
    Image* image = GraphicOfKind<Image>();
    // An image without a size of its own takes that of its sprite, which isn't known yet when
    // PlaceIn() runs.
    if (kind_ == Kind::Image && sprite && !element_.Has("size") && !element_.Has("fill")) {
      rectangle_->SetSize(sprite->size);
    }
    image->SetSprite(std::move(sprite));
    image->SetColour(colour);
    image->SetFill(element_.Get("progress", 1.0f));
    if (element_.Has("progress") && element_.Has("arc")) image->SetFillMode(Image::FillMode::Circle);
    image->keepsAspect_ = kind_ == Kind::Picture;
    // The key "blocks" decides if it is there. Otherwise an image blocks only if the caller asks
    // for it and the object isn't a part made by a reader.
    image->isDecoration_ = !element_.Get("blocks", blocks && !rectangle_->isPart_);
  }

  void Fade() {
    // The copies of a repeated element keep "alpha". Applied here as well, 0.5 would become 0.25.
    if (element_.Has("alpha") && !element_.Repeats()) {
      object_->GetOrAdd<CanvasGroup>()->SetAlpha(element_.Get<float>("alpha"));
    }
  }

  // A shape of one colour is drawn white and tinted, so that code and animations can change its colour.
  void ShowShape() {
    Drawing drawing{.size = rectangle_->size_};
    Element centred = element_;
    // The object itself is already placed and turned, so the drawing must not be. With "hidden",
    // DrawInto() would add nothing, and front() below needs a shape.
    for (const char* key : {"at", "turn", "hidden"}) centred.json.erase(key);
    // The rectangle already has the margins taken off, or the box's size, so the shape covers it
    // fully. A box drawn this way stretches with its rectangle, while a triangle, star or arc
    // scales like an icon.
    if (centred.Has("fill") || centred.Has("box")) centred.json["fill"] = {0, 0, 0, 0};
    drawing.isIcon = !centred.Has("fill");
    centred.DrawInto(drawing);
    DrawnShape& shape = drawing.shapes.front();
    const Color tint = shape.top == shape.bottom ? shape.top : Color{};
    if (shape.top == shape.bottom) shape.top = shape.bottom = {};
    const bool isSolid = shape.kind == DrawnShape::Kind::Box && shape.blur == 0 && shape.ring == 0;
    Show(SpriteOf(std::move(drawing)), tint, isSolid);
  }

  void ShowText() {
    const Element& element = element_;
    Text* text = GraphicOfKind<Text>();
    text->SetText(element.Get<std::string>("text"));
    text->SetSize(element.Get("size", kTextSize));
    // Without "colour" the name "text" is looked up, so a widget can recolour its texts with an
    // entry "text" in its `colours`.
    text->SetColour(
        element.ColourOf(element.json.value("colour", Json("text"))).WithAlpha(element.Get("alpha", 1.0f)));
    // Shares of 0, 0.5 and 1 become 0, 1 and 2, so Text::Align has to list left, centre and right
    // in this order.
    text->SetAlign(static_cast<Text::Align>(ShareOf(element, "align").x * 2));
    text->keepsToTop_ = element.Says("align", "top");
    text->lines_ = element.Get("lines", 1);
    text->leading_ = element.Get("leading", kLeading);
    text->weight_ = element.Get("weight", kTextWeight);
    text->markedColour_ = element.ColourOf(element.json.value("marked", Json("bad")));
    if (const Json* outline = FindMember(element.json, "outline")) {
      text->SetOutline(element.ColourOf(outline->at(0)), outline->at(1));
    }
  }

  // Consecutive plain shapes share one image. If the element begins with such shapes, the object itself shows
  // them. Each later group gets a child.
  void ShowParts() {
    const KitEntry used = kind_ == Kind::Use ? element_.Used() : KitEntry{};
    // SpriteOf() draws the icon's parts without the element's own alpha, so that goes into the
    // tint. Fade() isn't called, as it would apply the alpha again.
    if (used.isIcon) return Show(SpriteOf(element_), Color{}.WithAlpha(element_.Get("alpha", 1.0f)));
    Fade();
    const std::vector<Element> parts = element_.Parts(rectangle_->size_);
    // Shapes placed directly on a screen never share an image, because their positions count from the
    // screen's corner. With "clip", even the first group gets a child, because a ClipArea clips only what is
    // below it.
    const bool shares = !rectangle_->isScreen_;
    auto part = parts.begin();
    // Moves `part` past the plain shapes it draws. For a box, a star, a text and a box, the first
    // call draws box and star for the object itself, and a later one draws the last box for a
    // child "shapes".
    const auto takePlain = [&] {
      Drawing drawing{.size = rectangle_->size_};
      if (!shares) return drawing;
      for (; part != parts.end() && part->IsPlain(); ++part) part->DrawInto(drawing);
      return drawing;
    };
    if (Drawing own = element_.Has("clip") ? Drawing{} : takePlain(); !own.shapes.empty()) {
      Show(SpriteOf(std::move(own)), {}, used.json && used.json->value("blocks", false));
    } else {
      // An earlier build may have left a graphic here that the new content doesn't have.
      DestroyNow(object_->Get<Graphic>());
    }

    while (part != parts.end()) {
      if (Drawing row = takePlain(); !row.shapes.empty()) {
        // An element without keys fills its parent, so this child has the same size as the object,
        // for which the row was drawn.
        ElementReader reader(Part("shapes"), Element(Json::object(), element_.place));
        reader.Put();
        reader.Show(SpriteOf(std::move(row)), {});
      } else if (part == parts.end()) {
        // Reached if takePlain() has passed the last parts without drawing anything, because they
        // are hidden.
        break;
      } else if (part->GetKind() == Kind::Line && !part->Has("name") && shares && !object_->Get<IconLine>()) {
        // The object lays out one unnamed line itself. It has room for a single IconLine, so a
        // second line gets a child of its own, as does a named one.
        ShowLine(*part, part->At());
        ++part;
      } else {
        BuildPart(*part);
        ++part;
      }
    }
  }

  // The members become children of this object, so that a widget's text is always its child "text".
  void ShowLine(const Element& line, Vec2 at) {
    IconLine* layout = object_->Add<IconLine>();
    layout->x = at.x;
    layout->gap = line.Get("gap", kLineGap);
    layout->align = ShareOf(line, "align").x;
    layout->width = line.Get<float>("width");
    if (const Rectangle* parent = ParentRectangle(object_);
        parent && kind_ == Kind::Line && layout->width < 0) {
      layout->width += parent->size_.x;
    }
    for (Element& member : line.LineMembers()) {
      // The layout sets x, so only y is kept. At() points up and files count down, hence the
      // signs: a line at y = 20 with a member at 5 gives 25.
      member.json["at"] = {0, -at.y - member.At().y};
      layout->members.push_back(BuildPart(member)->Get<Rectangle>());
    }
    layout->Arrange();
  }

  SceneObject* BuildPart(Element part) {
    // In the order of Element::Kind.
    constexpr const char* kNames[] = {"group", "widget", "line", "text", "picture", "image", "shape", "node"};
    const Kind kind = part.GetKind();
    const std::string name =
        kind == Kind::Use ? part.Get<std::string>("use") : kNames[static_cast<int>(kind)];
    SceneObject* child = Part(part.Get("name", name));
    part.place = part.place.Node(child->name);
    part.json.erase("name");
    // A reused child may be inactive since an earlier read or because of code. Build() hides it
    // again if the element says so.
    child->SetActive(true);
    ElementReader(child, std::move(part)).Build();
    return child;
  }

  // Reuses an existing child of this name, so that references to it and anything added to it survive.
  SceneObject* Part(const std::string& name) {
    const auto same =
        std::ranges::find_if(stale_, [&](const SceneObject* old) { return old && old->name == name; });
    // Clearing the entry saves the child from being destroyed at the end of Build(), and lets a
    // second part of the same name find the next child.
    SceneObject* child =
        same != stale_.end() ? std::exchange(*same, nullptr) : SceneObject::Create(name, object_);
    // Numbers the parts in the order of the file, whether they are new or reused.
    child->SetIndex(partCount_++);
    child->SetLayer(object_->Layer());
    child->GetOrAdd<Rectangle>()->isPart_ = true;
    return child;
  }

  SceneObject* object_;
  Rectangle* rectangle_;
  Element element_;
  Kind kind_;
  // Entries become null once a part has taken them.
  std::vector<SceneObject*> stale_;
  int partCount_ = 0;
};

// Goes down into nested elements, where "name" and "tail" are allowed too. The entries of
// "colours" aren't checked, because their keys are free names.
void detail::CheckElementKeys(const Json& element, const JsonPlace& place) {
  for (const auto& [key, value] : element.items()) {
    if (!IsElementKey(key) && std::ranges::count(kPartKeys, key) == 0) {
      place.Field(key).Fail("there is no such key");
    }
  }
  for (const char* key : {"shapes", "line", "each", "set"}) {
    const Json* parts = FindMember(element, key);
    if (!parts) continue;
    for (const auto& [name, part] : parts->items()) CheckElementKeys(part, place.Field(key).Field(name));
  }
}

void detail::AddElementReaders() {
  NodeReader reader{.read = ElementReader::ReadNode, .places = IsElement};
  for (const auto keys : {std::span<const std::string_view>(kTellingKeys), {kPlacingKeys}, {kDetailKeys}}) {
    for (const std::string_view key : keys) {
      // Nodes outside the interface have these three keys as well, so they aren't claimed here.
      // ReadNode() still reads them from the node.
      if (key != "at" && key != "turn" && key != "scale") reader.keys.emplace_back(key);
    }
  }
  AddNodeReader(std::move(reader));

  for (const char* key : {"use", "icon", "shapes"}) {
    AddPictureKind(key, [](const Json& entry, const JsonPlace& place) -> std::shared_ptr<Asset> {
      Element element(entry, place);
      // "icon" is another word for "use" in this place. It has to be replaced before the check,
      // which doesn't know it.
      if (element.Has("icon")) {
        element.json["use"] = entry["icon"];
        element.json.erase("icon");
      }
      CheckElementKeys(element.json, place);
      // Used() throws if the kit lacks the name. Here that becomes a report at the entry's place,
      // and the entry has no sprite.
      try {
        return SpriteOf(element);
      } catch (const std::exception& failure) {
        place.Fail(failure.what());
        return nullptr;
      }
    });
  }
}

}  // namespace engine
