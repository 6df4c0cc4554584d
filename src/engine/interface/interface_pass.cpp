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

// As in the shaders.
constexpr size_t kCanvasesInCall = 48;
constexpr const char* kPictureSamplers[] = {"uPicture0", "uPicture1", "uPicture2", "uPicture3"};
constexpr int kGlyphUnit = 0, kFirstPictureUnit = 1;

struct Shader {
  gpu::Program program{"interface.vert", "interface.frag"};
};
gpu::PerContext<Shader> shader;

void DrawSolid(const Renderer* renderer, const Camera* camera, glm::ivec2 pixels) {
  if (!renderer || !camera || !renderer->IsLive() || !renderer->GetMesh()) return;
  DrawView view{
      .camera = camera, .view = camera->View(), .projection = camera->Projection(), .pixels = pixels};
  view.viewProjection = view.projection * view.view;
  view.eye = camera->Object()->Position();
  const Color tint = renderer->Tint();
  const auto* pose = dynamic_cast<const SkinnedMeshRenderer*>(renderer);
  const MeshInstance instance(pose ? Mat4(1) : renderer->Object()->WorldMatrix(),
                              Vec4(glm::pow(Vec3(tint.r, tint.g, tint.b), Vec3(2.2f)), 0));
  DrawInstances(view, *renderer->GetMesh(), {&instance, 1}, pose);
}

// The quads of several canvases in one buffer. While only cameras or canvases move, nothing is sent again.
class Batch {
 public:
  std::vector<ShownCanvas> shown;

  // Pictures of models are made at their first use, which must come before the frame that shows them.
  void AskForPictures() {
    for (const ShownCanvas& one : shown) {
      CanvasWalk::Paint(*one.canvas);
      for (const auto& picture : one.canvas->Content().pictures) picture.texture->Uploaded();
    }
  }

  void Draw(glm::ivec2 pixels, gpu::Depth depth) {
    if (shown.empty()) return;
    if (Repaint()) Gather();
    bool depthIsClear = false;
    for (const Call& call : calls_) {
      if (call.solid && shown[call.solidCanvas].canvas->mode == Canvas::Mode::Screen) {
        if (!std::exchange(depthIsClear, true)) gpu::ClearDepth();
        DrawSolid(call.solid, shown[call.solidCanvas].canvas->camera, pixels);
      }
      if (call.count > 0) DrawQuads(call, pixels, depth);
    }
  }

 private:
  // A 3D object, if any, and the quads in front of it.
  struct Call {
    size_t first = 0, count = 0;
    size_t firstCanvas = 0;
    Ref<Renderer> solid;
    size_t solidCanvas = 0;
    std::array<std::shared_ptr<Texture>, std::size(kPictureSamplers)> textures;
  };

  bool Repaint() {
    // An atlas that starts over half way voids what was painted before.
    const int generation = Glyphs::Current().Generation();
    for (const ShownCanvas& one : shown) CanvasWalk::Paint(*one.canvas);
    if (generation != Glyphs::Current().Generation()) {
      for (const ShownCanvas& one : shown) CanvasWalk::Paint(*one.canvas);
    }
    bool hasChanged = revisions_.size() != shown.size();
    revisions_.resize(shown.size());
    for (size_t i = 0; i < shown.size(); i++) {
      const int revision = shown[i].canvas->Content().revision;
      hasChanged |= std::exchange(revisions_[i], revision) != revision;
    }
    return hasChanged;
  }

  void Gather() {
    quads_.clear();
    calls_.clear();
    size_t room = 0;
    for (const ShownCanvas& one : shown) room += one.canvas->Content().quads.capacity();
    quads_.reserve(room);
    for (size_t i = 0; i < shown.size(); i++) {
      if (calls_.empty() || i - calls_.back().firstCanvas >= kCanvasesInCall) BeginCall(i);
      GatherCanvas(i);
    }
    gpuQuads_.Upload(quads_);
  }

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
      if (picture != content.pictures.end() && picture->quad == i)
        quad.kind.y = SlotOf(picture++->texture, canvas);
      quad.canvas = canvas - calls_.back().firstCanvas;
      quads_.push_back(quad);
      calls_.back().count++;
    }
  }

  Call& BeginCall(size_t canvas) {
    return calls_.emplace_back(Call{.first = quads_.size(), .firstCanvas = canvas, .solidCanvas = canvas});
  }

  size_t SlotOf(const std::shared_ptr<Texture>& texture, size_t canvas) {
    auto& textures = calls_.back().textures;
    for (size_t slot = 0; slot < textures.size(); slot++) {
      if (!textures[slot]) textures[slot] = texture;
      if (textures[slot] == texture) return slot;
    }
    BeginCall(canvas).textures[0] = texture;
    return 0;
  }

  void DrawQuads(const Call& call, glm::ivec2 pixels, gpu::Depth depth) {
    std::array<Vec4, kCanvasesInCall * 3> views;
    size_t used = 0;
    for (size_t i = call.firstCanvas; i < shown.size() && used < views.size(); i++) {
      for (const Vec4& part : {shown[i].view.origin, shown[i].view.x, shown[i].view.y}) views[used++] = part;
    }
    const gpu::Program& program = shader->program;
    program.Use();
    program.Set("uCanvases", std::span<const Vec4>(views.data(), used));
    program.Set("uScreen", Vec2(pixels));
    Glyphs::Current().Bind(kGlyphUnit);
    program.Set("uGlyphs", kGlyphUnit);
    for (int slot = 0; slot < std::ssize(call.textures); slot++) {
      if (call.textures[slot]) call.textures[slot]->Bind(kFirstPictureUnit + slot);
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
                            {1, gpu::Attribute::Float, offsetof(Quad, canvas)}}};
};

gpu::PerContext<Batch> inWorld, onScreen;

void PrepareCanvases(const DrawView& view) {
  CanvasWalk::FollowScreen();
  CanvasWalk::ListScreenCanvases(onScreen->shown);
  onScreen->AskForPictures();
  if (const Camera* camera = Camera::Main()) {
    CanvasWalk::ListWorldCanvases(*camera, inWorld->shown);
    inWorld->AskForPictures();
  }
}

void DrawWorldCanvases(const DrawView& view) {
  if (!view.camera || view.camera->kind != CameraKind::Base) return;
  CanvasWalk::ListWorldCanvases(*view.camera, inWorld->shown);
  inWorld->Draw(view.pixels, gpu::Depth::Test);
}

void DrawScreenCanvases(const DrawView& view) { onScreen->Draw(view.pixels, gpu::Depth::Off); }

}  // namespace

void detail::AddInterfacePasses() {
  AddDrawPass(DrawStage::Prepare, PrepareCanvases);
  AddDrawPass(DrawStage::Interface, DrawWorldCanvases);
  AddDrawPass(DrawStage::Screen, DrawScreenCanvases);
}

}  // namespace engine
