/*
 * Gathers lines, boxes and wire boxes during a frame, then draws each kind with one instanced
 * call. The public shape functions only append to per-run lists, so they need no graphics context.
 * Draw, registered by Start as a pass of the effects stage, uploads the lists and leaves them
 * unchanged. They live until the next BeginFrame, which has to run before the frame's first shape
 * is added.
 */
#include "engine/debug/debug_draw.h"

#include <vector>

#include "engine/graphics/camera.h"
#include "engine/graphics/draw_pass.h"
#include "engine/graphics/gpu.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

constexpr int kCircleSegments = 32;
// Six faces of two triangles with three vertices each. No corner positions are uploaded, only one
// Shape per box, so the vertex shader has to derive the corners itself.
constexpr int kBoxVertices = 36;

// All shapes of a kind are instances in one draw call, because the debug view of a lawn has 65,536 boxes. A
// line goes from `place` to `place + extent`.
struct Shape {
  Vec3 place, extent;
  Color colour;
};
// The vectors are uploaded as raw Shape structs, so a field that is added or changes its type
// needs a change here too.
constexpr gpu::Attribute kShapeLayout[] = {{3, gpu::Attribute::Float, offsetof(Shape, place)},
                                           {3, gpu::Attribute::Float, offsetof(Shape, extent)},
                                           {4, gpu::Attribute::Float, offsetof(Shape, colour)}};

struct Shapes {
  std::vector<Shape> lines, boxes, wireBoxes;
};
PerRun<Shapes> shapes;

class Batch {
 public:
  explicit Batch(std::string_view kind) : program_("debug_draw.vert", "debug_draw.frag", kind) {}

  const gpu::VertexArray& Load(const std::vector<Shape>& all, const DrawView& view) {
    program_.Use();
    program_.Set("uView", view.viewProjection);
    program_.Set("uPixels", Vec2(view.pixels));
    buffer_.Upload(all);
    array_.Attach(buffer_, 0, sizeof(Shape), kShapeLayout, gpu::VertexArray::Step::PerInstance);
    return array_;
  }

 private:
  gpu::Program program_;
  gpu::Buffer buffer_;
  gpu::VertexArray array_;
};

struct Batches {
  Batch lines{"LINE"}, boxes{"SOLID"}, wireBoxes{"WIRE"};
};
gpu::PerContext<Batches> batches;

void Draw(const DrawView& view) {
  const auto& [lines, boxes, wireBoxes] = *shapes;
  // Other cameras show no shapes. The test also comes before the first use of `batches`.
  if (view.camera != Camera::Main() || (lines.empty() && boxes.empty() && wireBoxes.empty())) return;
  gpu::SetBlend(gpu::Blend::Alpha);
  gpu::SetDepth(gpu::Depth::Off);
  // Without a depth test, later draws cover earlier ones. So the lines come last and stay visible
  // on solid boxes.
  if (!boxes.empty()) batches->boxes.Load(boxes, view).DrawTriangles(kBoxVertices, boxes.size());
  if (!wireBoxes.empty())
    batches->wireBoxes.Load(wireBoxes, view).DrawTriangles(kBoxVertices, wireBoxes.size());
  if (!lines.empty()) batches->lines.Load(lines, view).DrawQuads(lines.size());
}

}  // namespace

void DebugDraw::Line(Vec3 from, Vec3 to, Color colour) { shapes->lines.push_back({from, to - from, colour}); }

void DebugDraw::Box(Vec3 centre, Vec3 size, Color colour) { shapes->boxes.push_back({centre, size, colour}); }

void DebugDraw::WireBox(Vec3 centre, Vec3 size, Color colour) {
  shapes->wireBoxes.push_back({centre, size, colour});
}

void DebugDraw::WireSphere(Vec3 centre, float radius, Color colour) {
  for (const auto& [across, along] : {std::pair{kRight, kUp}, {kUp, kForward}, {kForward, kRight}}) {
    const auto point = [&](int segment) {
      // Segment 8 of 32 is at 90 degrees, which is `along`. Segment 32 meets segment 0 again and
      // closes the circle.
      const float angle = 360 * kDegToRad * segment / kCircleSegments;
      return centre + (across * std::cos(angle) + along * std::sin(angle)) * radius;
    };
    for (int segment = 0; segment < kCircleSegments; ++segment)
      Line(point(segment), point(segment + 1), colour);
  }
}

void DebugDraw::Start() { AddDrawPass(DrawStage::Effects, Draw); }

void DebugDraw::BeginFrame() {
  shapes->lines.clear();
  shapes->boxes.clear();
  shapes->wireBoxes.clear();
}

}  // namespace engine
