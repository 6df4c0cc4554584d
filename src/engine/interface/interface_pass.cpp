/*
 * Draws canvases in four passes, with one Batch for those on the screen and one for those in the
 * world. A Batch repaints its canvases and, if a revision differs, gathers their quads into one
 * buffer, split into calls: a new call begins at a 3D object, a fifth texture or a 49th canvas.
 * Each quad is nearer in depth than the one before, so that large opaque boxes, drawn first as
 * depth only, can hide what lies below. `shown` must be filled before a Batch draws, as calls
 * refer to canvases by index.
 */
#include "engine/interface/interface_pass.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/draw_pass.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/texture.h"
#include "engine/interface/canvas_walk.h"
#include "engine/interface/glyphs.h"

namespace engine {
namespace {

// These must match the shaders.
constexpr size_t kCanvasesInCall = 48;
constexpr const char* kPictureSamplers[] = {"uPicture0", "uPicture1", "uPicture2", "uPicture3"};
constexpr int kGlyphUnit = 0, kFirstPictureUnit = 1;

struct Shaders {
  gpu::Program quads{"interface.vert", "interface.frag"};
  gpu::Program cover{"cover.vert", "depth.frag"};
};
gpu::PerContext<Shaders> shaders;

// A face is the opaque middle of a box, such as a window. The GPU skips all it hides: the world, the box's
// own shadow and edge, and all quads below. That takes two more draw calls, so it only pays for large boxes.
constexpr float kMinHidden = 0.35f;     // share of the screen that all faces must hide together
constexpr float kMinFace = 0.003f;      // share of the screen that one face must hide
constexpr float kSoftEdge = 4;          // canvas units to leave out at each edge, which is smoothed
constexpr float kRoundCorner = 0.293f;  // inset of a rectangle in a round corner, as a share of the radius

struct Face {
  Vec4 corners;  // in clip space
  float depth;
};

// The largest fully opaque rectangle within an upright quad, on the canvas.
std::optional<Rect> SolidPart(const Quad& quad) {
  const bool isBox = quad.kind.x == 0 && quad.edge.y <= 0 && quad.edge.z <= 0 && quad.edge.w >= 1;
  const bool isTurned = quad.axes.y != 0 || quad.axes.z != 0;
  if (!isBox || isTurned || quad.kind.w > 0 || std::min(quad.top[3], quad.bottom[3]) < 255)
    return std::nullopt;
  // The rectangle touches the arc of a round corner at 45 degrees, where the inset is 1 - cos 45°
  // = 0.293 of the radius: 5.86 for a radius of 20.
  const Vec2 half =
      (Vec2(quad.box.z, quad.box.w) - quad.edge.x * kRoundCorner) * glm::abs(Vec2(quad.axes.x, quad.axes.w));
  const Rect part = Intersection(Rect::Around(Vec2(quad.box), half * 2.0f),
                                 {Vec2(quad.clip), Vec2(quad.clip.z, quad.clip.w)});
  // A very small box gives a negative size here, which AddFace counts as zero and drops.
  return Rect{part.min + kSoftEdge, part.max - kSoftEdge};
}

// Draws one 3D object of a canvas through the canvas's own camera, which is why it builds a view
// instead of using that of the pass.
void DrawSolid(const Renderer* renderer, const Camera* camera, glm::ivec2 pixels) {
  if (!renderer || !camera || !renderer->IsActive() || !renderer->GetMesh()) return;
  DrawView view{
      .camera = camera, .view = camera->View(), .projection = camera->Projection(), .pixels = pixels};
  view.viewProjection = view.projection * view.view;
  view.eye = camera->Object()->Position();
  const auto* pose = dynamic_cast<const SkinnedMeshRenderer*>(renderer);
  const MeshInstance instance(pose ? Mat4(1) : renderer->Object()->WorldMatrix(),
                              Vec4(Linear(renderer->Tint()), 0));
  DrawInstances(view, *renderer->GetMesh(), {&instance, 1}, pose);
}

// The quads of several canvases in one buffer, which is uploaded again only when a canvas has changed.
class Batch {
 public:
  std::vector<ShownCanvas> shown;

  // Requests the pictures of 3D models that these canvases show: a picture's first Upload orders it.
  void AskForPictures() {
    for (const ShownCanvas& one : shown) {
      for (const auto& picture : CanvasWalk::Paint(*one.canvas).pictures) picture.texture->Upload();
    }
  }

  void DrawCover() {
    Ready();
    if (hidden_ >= kMinHidden) DrawFaces(/*beforeAll=*/1);
  }

  // Draws the calls from back to front. If the faces hide enough, their depths are written first
  // and the quads are tested against them. From the first 3D object on, the buffer holds that
  // object's depths instead, so the quads after it go back to the `depth` passed in and rely on
  // their order alone.
  void Draw(glm::ivec2 pixels, gpu::Depth depth) {
    Ready();
    bool isInOrder = hidden_ >= kMinHidden;
    if (isInOrder) {
      gpu::ClearDepth();
      DrawFaces(/*beforeAll=*/0);
    }
    bool depthIsClear = false;
    for (const Call& call : calls_) {
      if (call.solid && shown[call.solidCanvas].canvas->mode == Canvas::Mode::Screen) {
        // Cleared even if it was cleared above, because the faces have been written since. Later
        // 3D objects share the buffer with this one.
        if (!depthIsClear) gpu::ClearDepth();
        depthIsClear = true;
        DrawSolid(call.solid, shown[call.solidCanvas].canvas->camera, pixels);
        isInOrder = false;
      }
      if (call.count > 0) DrawQuads(call, pixels, isInOrder ? gpu::Depth::Test : depth, isInOrder);
    }
  }

  // Estimates the cost by testing 54 x 120 = 6480 points, each of which stands for 1/6480 of the
  // screen. A point under three quads adds three shares to withoutFaces, but only the quads in
  // front of the nearest face count as blended. It uses what was gathered last and doesn't
  // repaint.
  detail::InterfaceCost Cost() const {
    constexpr glm::ivec2 kCells{54, 120};
    constexpr float kShare = 1.f / (kCells.x * kCells.y);
    detail::InterfaceCost cost;
    for (int cell = 0; cell < kCells.x * kCells.y; cell++) {
      const Vec2 at = (Vec2(cell % kCells.x, cell / kCells.x) + 0.5f) / Vec2(kCells) * 2.0f - 1.0f;
      float nearest = 1;
      for (const Face& face : faces_) {
        if (hidden_ >= kMinHidden &&
            Rect{Vec2(face.corners), Vec2(face.corners.z, face.corners.w)}.Contains(at))
          nearest = std::min(nearest, face.depth);
      }
      if (nearest < 1) cost.world -= kShare;
      for (const Call& call : calls_) {
        for (size_t i = call.first; i < call.first + call.count; i++) {
          const Quad& quad = quads_[i];
          const CanvasView& view = shown[call.firstCanvas + static_cast<size_t>(quad.canvas)].view;
          const Vec2 onCanvas = (at - Vec2(view.origin)) / Vec2(view.x.x, view.y.y);
          const std::optional<Vec2> within =
              Affine{{quad.axes.x, quad.axes.y}, {quad.axes.z, quad.axes.w}, Vec2(quad.box)}.Back(onCanvas);
          const Vec2 half = Vec2(quad.box.z, quad.box.w) + quad.edge.y;
          if (!within || std::abs(within->x) > half.x || std::abs(within->y) > half.y) continue;
          cost.withoutFaces += kShare;
          if (quad.depth <= nearest) cost.blended += kShare;
        }
      }
    }
    return cost;
  }

 private:
  // One step in drawing the canvases: a 3D object, if any, then the quads in front of it.
  struct Call {
    size_t first = 0, count = 0;
    // Quads store their canvas relative to this one, as the shader only gets the views from here
    // on.
    size_t firstCanvas = 0;
    Ref<Renderer> solid;
    size_t solidCanvas = 0;
    std::array<std::shared_ptr<Texture>, std::size(kPictureSamplers)> textures;
  };

  void Ready() {
    if (Repaint()) Gather();
  }

  bool Repaint() {
    // If the atlas of glyphs restarts while a canvas is painted, the canvases painted before it are invalid.
    const int generation = Glyphs::Current().Generation();
    for (const ShownCanvas& one : shown) CanvasWalk::Paint(*one.canvas);
    if (generation != Glyphs::Current().Generation()) {
      for (const ShownCanvas& one : shown) CanvasWalk::Paint(*one.canvas);
    }
    bool hasChanged = revisions_.size() != shown.size();
    revisions_.resize(shown.size());
    for (size_t i = 0; i < shown.size(); i++) {
      const int revision = shown[i].canvas->Content().revision;
      hasChanged |= revision != revisions_[i];
      revisions_[i] = revision;
    }
    return hasChanged;
  }

  void Gather() {
    quads_.clear();
    calls_.clear();
    faces_.clear();
    hidden_ = 0;
    size_t room = 0, count = 0;
    for (const ShownCanvas& one : shown) {
      room += one.canvas->Content().quads.capacity();
      count += one.canvas->Content().quads.size();
    }
    quads_.reserve(room);
    // Spreads the quads evenly between the clip depths 1 and -1, without touching either. Three
    // quads have a step of 2 / 4 = 0.5 and the depths 0.5, 0 and -0.5.
    depthStep_ = 2 / (static_cast<float>(count) + 1);
    for (size_t i = 0; i < shown.size(); i++) {
      if (calls_.empty() || i - calls_.back().firstCanvas >= kCanvasesInCall) BeginCall(i);
      GatherCanvas(i);
    }
    gpuQuads_.Upload(quads_);
    if (hidden_ >= kMinHidden) gpuFaces_.Upload(faces_);
  }

  // Merges the canvas's quads with its pictures and 3D objects, which must both be sorted by the
  // quad they belong to, or the iterators would get stuck. The loop goes one past the last quad,
  // so that objects in front of all quads get their call too.
  void GatherCanvas(size_t canvas) {
    const CanvasContent& content = shown[canvas].canvas->Content();
    auto picture = content.pictures.begin();
    auto solid = content.solids.begin();
    for (size_t i = 0;; i++) {
      for (; solid != content.solids.end() && solid->beforeQuad == i; ++solid) {
        BeginCall(canvas).solid = solid->renderer;
      }
      if (i == content.quads.size()) return;
      Quad quad = content.quads[i];
      if (picture != content.pictures.end() && picture->quad == i) {
        quad.kind.y = TakeSlot(picture->texture, canvas);
        ++picture;
      }
      // Only now is it known which call the quad belongs to, since TakeSlot may have begun another
      // one.
      quad.canvas = canvas - calls_.back().firstCanvas;
      quad.depth = 1 - static_cast<float>(quads_.size() + 1) * depthStep_;
      if (shown[canvas].canvas->mode == Canvas::Mode::Screen) AddFace(quad, shown[canvas].view);
      quads_.push_back(quad);
      calls_.back().count++;
    }
  }

  void AddFace(const Quad& quad, const CanvasView& view) {
    const std::optional<Rect> part = SolidPart(quad);
    if (!part) return;
    const Vec2 origin(view.origin), scale(view.x.x, view.y.y);
    const Rect seen =
        Intersection({origin + part->min * scale, origin + part->max * scale}, {Vec2(-1), Vec2(1)});
    const Vec2 size = glm::max(seen.Size(), Vec2(0));
    // Clip space is 2 x 2, so its area is 4: a face of 2 x 1 covers half of the screen.
    const float share = size.x * size.y / 4;
    if (share < kMinFace) return;
    hidden_ += share;
    // With a step of 0.5 and a quad at 0, the face is at 0.25. The quad itself passes the depth
    // test, while the one before it, at 0.5, fails.
    faces_.push_back({Vec4(seen.min, seen.max), quad.depth + depthStep_ / 2});  // just behind its own quad
  }

  void DrawFaces(float beforeAll) {
    shaders->cover.Use();
    shaders->cover.Set("uBeforeAll", beforeAll);
    gpu::SetBlend(gpu::Blend::NoColour);
    gpu::SetDepth(gpu::Depth::TestAndWrite);
    gpu::SetCull(gpu::Cull::Off);
    gpuFaces_.Draw(0, faces_.size());
  }

  // The reference is only valid until the next call begins, as calls_ may then move its contents.
  Call& BeginCall(size_t canvas) {
    return calls_.emplace_back(Call{.first = quads_.size(), .firstCanvas = canvas, .solidCanvas = canvas});
  }

  // Begins another call if the current one has no room for another texture, so calls_.back() may change.
  size_t TakeSlot(const std::shared_ptr<Texture>& texture, size_t canvas) {
    auto& textures = calls_.back().textures;
    for (size_t slot = 0; slot < textures.size(); slot++) {
      // Slots fill up in order, so a texture that this call already has is found before a free
      // slot is reached.
      if (!textures[slot]) textures[slot] = texture;
      if (textures[slot] == texture) return slot;
    }
    BeginCall(canvas).textures[0] = texture;
    return 0;
  }

  void DrawQuads(const Call& call, glm::ivec2 pixels, gpu::Depth depth, bool isInOrder) {
    std::array<Vec4, kCanvasesInCall * 3> views;
    size_t used = 0;
    // Each canvas takes three vectors, and the array has room for a multiple of three, so the
    // inner loop can't run past its end. Canvases after the last one of this call may be included,
    // which does no harm.
    for (size_t i = call.firstCanvas; i < shown.size() && used < views.size(); i++) {
      for (const Vec4& part : {shown[i].view.origin, shown[i].view.x, shown[i].view.y}) views[used++] = part;
    }
    const gpu::Program& program = shaders->quads;
    program.Use();
    program.Set("uInOrder", isInOrder ? 1.f : 0.f);
    program.Set("uCanvases", std::span<const Vec4>(views.data(), used));
    program.Set("uScreen", Vec2(pixels));
    Glyphs::Current().Bind(kGlyphUnit);
    program.Set("uGlyphs", kGlyphUnit);
    for (int slot = 0; slot < std::ssize(call.textures); slot++) {
      if (call.textures[slot]) call.textures[slot]->Bind(kFirstPictureUnit + slot);
      // Samplers without a picture point to the glyphs, so that each has a bound texture.
      program.Set(kPictureSamplers[slot], call.textures[slot] ? kFirstPictureUnit + slot : kGlyphUnit);
    }
    gpu::SetBlend(gpu::Blend::Premultiplied);
    gpu::SetDepth(depth);
    gpu::SetCull(gpu::Cull::Off);
    gpuQuads_.Draw(call.first, call.count);
  }

  std::vector<int> revisions_;
  std::vector<Quad> quads_;
  std::vector<Call> calls_;
  gpu::QuadBatch gpuQuads_{sizeof(Quad),
                           {{4, gpu::Attribute::Float, offsetof(Quad, box)},
                            {4, gpu::Attribute::Float, offsetof(Quad, axes)},
                            {4, gpu::Attribute::Float, offsetof(Quad, edge)},
                            {4, gpu::Attribute::Float, offsetof(Quad, picture)},
                            {4, gpu::Attribute::Float, offsetof(Quad, kind)},
                            {4, gpu::Attribute::Float, offsetof(Quad, clip)},
                            {4, gpu::Attribute::Byte, offsetof(Quad, top)},
                            {4, gpu::Attribute::Byte, offsetof(Quad, bottom)},
                            {2, gpu::Attribute::Float, offsetof(Quad, canvas)}}};

  std::vector<Face> faces_;
  float hidden_ = 0;     // share of the screen that faces cover; where two overlap, both count
  float depthStep_ = 0;  // between one quad and the next
  gpu::QuadBatch gpuFaces_{sizeof(Face),
                           {{4, gpu::Attribute::Float, offsetof(Face, corners)},
                            {1, gpu::Attribute::Float, offsetof(Face, depth)}}};
};

// Two batches, so that each keeps its own revisions and buffers and neither makes the other gather
// again.
gpu::PerContext<Batch> inWorld, onScreen;

void PrepareCanvases(const DrawView& view) {
  CanvasWalk::FollowScreen();
  CanvasWalk::ListScreenCanvases(onScreen->shown);
  onScreen->AskForPictures();
  if (const Camera* camera = Camera::Main()) {
    // Listed here for the main camera to order the pictures early. DrawWorldCanvases lists them
    // again for the camera that it draws.
    CanvasWalk::ListWorldCanvases(*camera, inWorld->shown);
    inWorld->AskForPictures();
  }
}

void DrawCover(const DrawView& view) { onScreen->DrawCover(); }

void DrawWorldCanvases(const DrawView& view) {
  if (!view.camera || view.camera->kind != CameraKind::Base) return;
  CanvasWalk::ListWorldCanvases(*view.camera, inWorld->shown);
  inWorld->Draw(view.pixels, gpu::Depth::Test);
}

void DrawScreenCanvases(const DrawView& view) { onScreen->Draw(view.pixels, gpu::Depth::Off); }

}  // namespace

detail::InterfaceCost detail::CostOfInterface() { return onScreen->Cost(); }

void detail::AddInterfacePasses() {
  AddDrawPass(DrawStage::Prepare, PrepareCanvases);
  AddDrawPass(DrawStage::Cover, DrawCover);
  AddDrawPass(DrawStage::Interface, DrawWorldCanvases);
  AddDrawPass(DrawStage::Screen, DrawScreenCanvases);
}

}  // namespace engine
