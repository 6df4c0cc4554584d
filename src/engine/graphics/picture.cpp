/*
 * Makes textures from catalog entries and image files: decoded images, painted masks and small
 * rendered scenes. LoadTexture picks the way by the keys it finds. MakePicture only stores a
 * recipe in the texture; OrderPicture queues such a recipe together with its GPU texture. For the
 * order at the front, Begin builds the objects and starts baking their meshes on other threads;
 * DrawNext takes the order off the queue, waits for the baking and renders the objects. The queue
 * and the shadow maps are kept per graphics context.
 */
#include "engine/graphics/picture.h"

#include <glm/gtc/matrix_transform.hpp>
#include <nlohmann/json.hpp>

#include <deque>
#include <future>
#include <map>

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/template.h"
#include "engine/assets/value_type.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/shadow_maps.h"
#include "engine/graphics/world_view.h"
#include "engine/parallel_for.h"
#include "engine/scene/per_run.h"

namespace engine {

struct PictureRecipe {
  Json node;
  JsonPlace place;
  Vec3 target{0, 0.46f, 0};
  Vec3 from{-3.2f, 3.04f, -6.2f};
  float zoom = 1;
  float reach = 2;
};

namespace {

constexpr std::string_view kPictureKeys[] = {"picture", "size", "colours", "turn",
                                             "target",  "from", "zoom",    "reach"};
constexpr std::string_view kMaskKeys[] = {"mask", "size", "soft", "shapes"};
constexpr std::string_view kMaskShapeKeys[] = {"at", "size", "round", "colour"};

constexpr int kDefaultSize = 256;
constexpr int kSamples = 4;
constexpr float kFieldOfView = 21.5f;
constexpr float kNearClip = 1, kFarClip = 60;
constexpr float kShadowedHeight = 2;

struct Order {
  std::shared_ptr<const PictureRecipe> recipe;
  std::shared_ptr<gpu::Texture> texture;

  // Set in the frame before the picture is drawn.
  std::shared_ptr<Template> model{};
  std::vector<Renderer*> renderers{};
  std::future<void> baking{};  // declared last, so that it ends before `model` is destroyed

  // Begin starts the baking even when the template could not be read, so a valid future marks the
  // orders that Begin has handled.
  bool IsBegun() const { return baking.valid(); }
};
gpu::PerContext<std::deque<Order>> orders;
gpu::PerContext<ShadowMaps> shadowMaps;

struct Kind {
  std::string key;
  std::function<std::shared_ptr<Asset>(const Json&, const JsonPlace&)> read;
};
PerRun<std::vector<Kind>> kinds;

void BakeCloseUps(std::span<const Mesh* const> meshes) {
  // Two jobs for each mesh: job 4 bakes the coarse version of meshes[2], which the shadow passes
  // draw, and job 5 its close-up version.
  ParallelFor(2 * meshes.size(),
              [&](size_t i) { meshes[i / 2]->Data(i % 2 ? Detail::CloseUp : Detail::Coarse); });
}

// Other threads bake the meshes until the next frame, because a house has hundreds of them. That is safe: a
// mesh whose baking reads other meshes (a combined body) is only created when its object wakes, and the
// objects of a picture never wake.
void Begin(Order& order) {
  order.model = ReadTemplate(order.recipe->node, order.recipe->place);
  if (order.model) order.renderers = order.model->Root()->GetAllInChildren<Renderer>();
  std::erase_if(order.renderers, [](const Renderer* renderer) { return !renderer->IsEnabled(); });

  // Copies the meshes, so that close-up versions baked for this picture are freed with it.
  std::map<SharedMesh, SharedMesh> copies;
  std::vector<const Mesh*> meshes;
  for (Renderer* renderer : order.renderers) {
    if (!renderer->GetMesh()) continue;
    // Renderers that shared a mesh share its copy too, so it is baked and uploaded only once.
    SharedMesh& copy = copies[renderer->GetMesh()];
    if (!copy) {
      copy = std::make_shared<const Mesh>(*renderer->GetMesh());
      // The copy took over the pointer to the original's GPU buffers. Without this reset, the
      // close-up buffers would be added to those and could outlive the picture.
      copy->uploaded = nullptr;
      meshes.push_back(copy.get());
    }
    renderer->SetMesh(copy);
  }
  // The job holds bare pointers. The renderers in order.model own the copies, so the model must
  // live until the baking ends.
  order.baking = std::async(std::launch::async, [meshes = std::move(meshes)] { BakeCloseUps(meshes); });
}

void DrawNext() {
  Order order = std::move(orders->front());
  orders->pop_front();
  // Waits until the other threads have finished with the meshes, and rethrows what they threw.
  order.baking.get();
  if (!order.model) return;
  const PictureRecipe& recipe = *order.recipe;
  const gpu::Texture& texture = *order.texture;
  WorldView world{.view = {.eye = recipe.target + recipe.from, .pixels = texture.Size()},
                  .background = Vec4(0),
                  .fog = 0,
                  .only = order.renderers};
  // Half the width of the view at the near plane: the tangent of 10.75 degrees is about 0.19, and
  // a zoom of 2 halves that to 0.095, so the model appears twice as large.
  const float half = kNearClip * std::tan(kFieldOfView * kDegToRad / 2) / recipe.zoom;
  world.view.viewProjection = glm::frustumLH_NO(-half, half, -half, half, kNearClip, kFarClip) *
                              glm::lookAtLH(world.view.eye, recipe.target, kUp);
  Vec3 corners[8];
  // The bits of i choose the corner: 5 is binary 101, so x and z are at +reach and y is 0.
  for (int i = 0; i < 8; i++) {
    corners[i] = {i & 1 ? recipe.reach : -recipe.reach, i & 2 ? kShadowedHeight : 0,
                  i & 4 ? recipe.reach : -recipe.reach};
  }
  world.fit = ShadowFit::Around(corners);

  const gpu::Target result(texture), samples(texture.Size(), kSamples);
  ShadowMaps& maps = *shadowMaps;  // before samples.Bind(), because creating them binds other targets
  samples.Bind();
  world.Draw(maps);
  samples.ResolveInto(result);
}

// The colour of a texel that another colour covers in part. A texel that is still transparent takes the new
// colour completely, or its old, invisible colour would show at the edge.
Color LaidOver(Color under, Color over, float cover) {
  // Over an opaque colour, an opaque one with cover 0.5 gives alpha 1 and share 0.5, an even mix.
  // Over a transparent one it gives alpha 0.5 and share 1. A fully transparent `over` has share 0
  // on a visible texel: it lowers the alpha and leaves the colour.
  const float alpha = Lerp(under.a, over.a, cover), own = over.a * cover;
  const float share = alpha > 0 ? own / alpha : over.a > 0 ? 1 : 0;
  return {Lerp(under.r, over.r, share), Lerp(under.g, over.g, share), Lerp(under.b, over.b, share), alpha};
}

// Paints all texels whose centre is inside a box with round corners and, if `soft`, partly those around them.
void DrawMaskShape(Texture& mask, const Json& shape, const JsonPlace& place, bool soft) {
  constexpr float kSoftTexels = 1.5f;
  ReportUnknownKeys(shape, kMaskShapeKeys, place);
  Vec2 at{}, size{};
  float round = 0;
  Color colour{0, 0, 0, 0};
  ReadMember(at, shape, "at", place);
  ReadMember(size, shape, "size", place);
  ReadMember(round, shape, "round", place);
  ReadMember(colour, shape, "colour", place);
  round = std::min({round, size.x / 2, size.y / 2});
  const Vec2 rim(soft ? kSoftTexels : 0);
  // Only the texels in the shape's bounding box are visited, clipped to the mask. Soft edges widen
  // it by 1.5 texels, because they also touch texels just outside.
  const glm::ivec2 first = glm::max(glm::ivec2((at - size / 2.f) * Vec2(mask.Size()) - rim), 0);
  const glm::ivec2 last = glm::min(glm::ivec2((at + size / 2.f) * Vec2(mask.Size()) + rim), mask.Size() - 1);
  for (int y = first.y; y <= last.y; y++) {
    for (int x = first.x; x <= last.x; x++) {
      const Vec2 point = (Vec2(x, y) + 0.5f) / Vec2(mask.Size());
      // Leads to the signed distance from the edge, negative inside. With a half width of 0.2 and
      // round 0.05, a point 0.22 to the right of the centre gives beyond.x = 0.07 and a distance
      // of 0.07 - 0.05 = 0.02, so it lies outside.
      const Vec2 beyond = glm::abs(point - at) - size / 2.f + round;
      const float nearest = std::max(beyond.x, beyond.y);
      const float distance = (nearest < 0 ? nearest : Length(glm::max(beyond, 0.f))) - round;
      if (soft) {
        // The cover falls from 1 to 0 across one texel: it is 1 half a texel inside the edge, 0.5
        // on it and 0 half a texel outside.
        mask.SetPixel(x, y, LaidOver(mask.Pixel(x, y), colour, Clamp01(0.5f - distance * mask.Width())));
      } else if (distance <= 0) {
        // Replaces the alpha too, so a transparent shape cuts a hole into those painted before it.
        mask.SetPixel(x, y, colour);
      }
    }
  }
}

std::shared_ptr<Texture> MakeMask(const Json& recipe, const JsonPlace& place) {
  ReportUnknownKeys(recipe, kMaskKeys, place);
  Color fill;
  int size = kDefaultSize;
  if (!ReadMember(fill, recipe, "mask", place)) return nullptr;
  ReadMember(size, recipe, "size", place);
  bool soft = false;
  ReadMember(soft, recipe, "soft", place);
  auto mask = std::make_shared<Texture>(size, size, fill);
  if (const Json* shapes = FindMember(recipe, "shapes")) {
    for (const Json& shape : *shapes) DrawMaskShape(*mask, shape, place.Field("shapes"), soft);
  }
  return mask;
}

std::shared_ptr<Asset> LoadTexture(AssetSource& source) {
  if (!source.json) {
    std::shared_ptr<Texture> texture = Texture::Decode(source.bytes);
    if (!texture) source.File().Fail("is no picture that can be read");
    return texture;
  }
  if (FindMember(*source.json, "mask")) return MakeMask(*source.json, source.File());
  // Kinds are asked in the order they were added. MakePicture comes last and reports an entry that
  // has none of the keys.
  for (const Kind& kind : *kinds) {
    if (FindMember(*source.json, kind.key)) return kind.read(*source.json, source.File());
  }
  return MakePicture(*source.json, source.File());
}

}  // namespace

std::shared_ptr<Texture> MakePicture(const Json& json, const JsonPlace& place) {
  const Json* subject = FindMember(json, "picture");
  if (!subject || !(subject->is_string() || subject->is_array())) {
    place.Field("picture").Expected("a model, a template or a list of nodes", subject ? *subject : json);
    return nullptr;
  }
  ReportUnknownKeys(json, kPictureKeys, place);
  auto recipe = std::make_shared<PictureRecipe>();
  recipe->place = {.file = place.file, .node = place.node};
  float turn = 0;
  int size = kDefaultSize;
  ReadMember(turn, json, "turn", place);
  ReadMember(recipe->target, json, "target", place);
  ReadMember(recipe->from, json, "from", place);
  ReadMember(recipe->zoom, json, "zoom", place);
  ReadMember(recipe->reach, json, "reach", place);
  if (const Json* pixels = FindMember(json, "size"); pixels && pixels->is_number()) size = ToInt(*pixels);

  Json nodes = *subject;
  if (subject->is_string()) {
    // A single string becomes a list with one node, so that both forms end up alike in the recipe.
    // Only this node takes the entry's colours; nodes in a list stay as they are.
    Json node = {{subject->get_ref<const std::string&>().ends_with(".prefab") ? "like" : "model", *subject}};
    if (const Json* colours = FindMember(json, "colours")) node["colours"] = *colours;
    nodes = Json::array({node});
  }
  recipe->node = {{"turn", {0, turn, 0}}, {"nodes", nodes}};
  return std::make_shared<Texture>(glm::ivec2(size), recipe);
}

std::shared_ptr<Texture> MakePicture(std::string_view address,
                                     std::span<const std::shared_ptr<Template>> shown) {
  const std::shared_ptr<const Json> entry = ReadContentJson(address);
  const JsonPlace place{.file = std::string(address)};
  const Json* nodes = entry ? FindMember(*entry, "picture") : nullptr;
  if (!nodes || !nodes->is_array() || nodes->empty()) {
    place.Field("picture").Fail("has no node to show others like");
    return nullptr;
  }
  // A copy, because the entry is shared. `nodes` still points into the entry itself, so clearing
  // the copy's list leaves the pattern node intact.
  Json recipe = *entry;
  Json& figures = recipe["picture"];
  figures = Json::array();
  for (const std::shared_ptr<Template>& one : shown)
    figures.emplace_back(nodes->front())["like"] = one->address;
  return MakePicture(recipe, place);
}

void AddPictureKind(std::string key,
                    std::function<std::shared_ptr<Asset>(const Json&, const JsonPlace&)> read) {
  kinds->push_back({std::move(key), std::move(read)});
}

void detail::AddTextureLoader() {
  for (const char* extension : {".png", ".jpg"})
    AddAssetLoader({.extension = extension, .isJson = false, .load = LoadTexture});
}

void detail::OrderPicture(std::shared_ptr<const PictureRecipe> recipe,
                          std::shared_ptr<gpu::Texture> texture) {
  orders->push_back({std::move(recipe), std::move(texture)});
}

int detail::DrawNextPicture() {
  if (orders->empty()) return 0;
  const bool isReady = orders->front().IsBegun();
  if (isReady) DrawNext();
  // An order thus takes two calls here: one begins it and a later one draws it.
  if (!orders->empty()) Begin(orders->front());
  return isReady ? 1 : 0;
}

int detail::DrawAllPictures() {
  int drawn = 0;
  while (!orders->empty()) {
    // DrawNextPicture may already have begun the front order; a second Begin would build its
    // objects again.
    if (!orders->front().IsBegun()) Begin(orders->front());
    DrawNext();
    ++drawn;
  }
  return drawn;
}

}  // namespace engine
