/*
 * Builds one canvas with three layers and opens views in them. Open copies a template onto the
 * canvas, records it under its path and moves it into a layer. Functions that take a path use this
 * record, while those that take a type search the canvas's object tree. init has to run first,
 * because it creates the canvas and the layers. Stacking the canvas's camera on a base camera is a
 * separate step, since base cameras can change with the scene.
 */
#include "framework/tessel/ui.h"

#include <algorithm>
#include <array>
#include <map>

#include "engine/assets/template.h"
#include "engine/assets/type_info.h"
#include "engine/graphics/camera.h"
#include "engine/interface/canvas.h"
#include "framework/tag_layer.h"
#include "framework/tessel/core.h"
#include "framework/tessel/res.h"
#include "framework/vela/tools.h"

namespace Tessel {
namespace {

using engine::Camera;

// Must keep the order of UI::Layer, whose values index the layers: Layer::top is 2 and selects
// "top".
constexpr std::array kLayerNames = {"bottom", "game", "top"};
constexpr std::string_view kCurrencyBarPath = "Assets/Game/UI/View_GoldAndDiamond.prefab";

struct Views {
  Ref<Camera> uiCamera;
  std::array<Ref<SceneObject>, kLayerNames.size()> _dic;
  std::map<std::string, Ref<SceneObject>, std::less<>> _dic_ViewHashCode;  // the latest view of each path
};
PerRun<Views> views;

// Searches depth first and returns the first match. A hidden child is skipped with everything
// below it, but the start node's own state isn't checked.
Component* FindShown(const SceneObject* node, const engine::TypeInfo& type) {
  for (Component* component : node->Components()) {
    if (component->Description() == &type || component->Class().id == *type.id) return component;
  }
  for (const SceneObject* child : node->Children()) {
    if (Component* found = child->IsActiveSelf() ? FindShown(child, type) : nullptr) return found;
  }
  return nullptr;
}

}  // namespace

void UI::init() {
  const Ref<SceneObject> node = Copy(engine::BuiltIn("Tessel/UICanvas"), *Core::RootNode);
  node->name = "UICanvas(Tessel)";
  // Must be set before the calls below, because canvas() finds the canvas through it.
  nodeUICanvas = node;
  addToBaseCamera();
  Tools::adaptScreen(canvas());
  for (size_t i = 0; i < kLayerNames.size(); ++i) {
    SceneObject* layer = SceneObject::Create(kLayerNames[i], node);
    layer->SetLayer(node->Layer());
    layer->Add<engine::Rectangle>()->FillParent();
    views->_dic[i] = layer;
  }
}

engine::Canvas* UI::canvas() { return container() ? container()->Get<engine::Canvas>() : nullptr; }

Camera* UI::uiCamera() { return views->uiCamera; }

void UI::addToBaseCamera() {
  Camera* own = canvas() ? canvas()->camera.Get() : nullptr;
  if (!own) return;
  Camera* first = nullptr;
  // The loop goes on after the first base camera, because a later one may already hold the
  // interface's camera. In that case nothing is added a second time.
  for (Camera* camera : Camera::All()) {
    if (camera->kind != engine::CameraKind::Base) continue;
    if (std::ranges::count(camera->stack, own, &Ref<Camera>::Get) > 0) return;
    if (!first) first = camera;
  }
  if (!first) return;
  first->stack.push_back(own);
  // Takes the interface's layer out of the base camera's picture, so that it isn't drawn there as
  // well.
  first->cullingMask &= ~engine::LayerBit(TagLayer::layer_UI());
  views->uiCamera = own;
}

SceneObject* UI::Find(std::string_view path) {
  const auto found = views->_dic_ViewHashCode.find(path);
  return found == views->_dic_ViewHashCode.end() ? nullptr : found->second.Get();
}

SceneObject* UI::Open(std::string_view path, Layer layer, bool inSafeArea) {
  const Ref<SceneObject> view = Res::createObj(path, container());
  if (!view) return nullptr;
  // A repeated open replaces the entry, so older copies can no longer be reached by path.
  views->_dic_ViewHashCode[std::string(path)] = view;
  // A layer covers the canvas exactly, so the view's position needs no conversion through world space.
  view->SetParent(views->_dic[static_cast<size_t>(layer)], /*keepWorld=*/false);
  if (inSafeArea) view->Add<engine::SafeArea>();
  return view;
}

Ref<SceneObject> UI::addView(std::string_view path, Layer layer) {
  return Find(path) ? nullptr : Open(path, layer, path != kCurrencyBarPath);
}

void UI::addView(std::string_view path, Layer layer, int viewIndex) {
  if (Find(path)) return;
  // Runs after Open has moved the view into its layer, so the index applies among that layer's
  // children.
  if (SceneObject* view = Open(path, layer, /*inSafeArea=*/false)) view->SetIndex(viewIndex);
}

SceneObject* UI::ShowView(std::string_view path, Layer layer) {
  SceneObject* open = Find(path);
  // A view that is already open is just made active again: it stays in its present layer, and
  // `layer` has no effect.
  if (!open) return Open(path, layer, /*inSafeArea=*/true);
  open->SetActive(true);
  return nullptr;
}

SceneObject* UI::NeedShown(std::string_view path, Layer layer) {
  if (!Find(path)) Res::Need<Template>(path);  // throws an error that names the file
  ShowView(path, layer);
  // ShowView returns null for a view that was already open, so the result comes from a new lookup.
  return &*Ref(Find(path));
}

Ref<SceneObject> UI::addViewCanRepeat(std::string_view path, Layer layer) {
  return Open(path, layer, /*inSafeArea=*/true);
}

Component* UI::getView(const engine::TypeInfo& type) {
  return container() ? FindShown(container(), type) : nullptr;
}

void UI::HideView(const engine::TypeInfo& type) {
  if (Component* view = getView(type)) view->Object()->SetActive(false);
}

void UI::HideView(std::string_view path) {
  if (SceneObject* view = Find(path)) view->SetActive(false);
}

void UI::destroyView(const engine::TypeInfo& type) {
  if (Component* view = getView(type)) Destroy(view->Object());
}

void UI::DestroyView(std::string_view path) {
  Destroy(Find(path));
  views->_dic_ViewHashCode.erase(std::string(path));
}

Vec3 UI::WorldPosConvertToScreenPos(Vec3 worldPos) {
  return canvas() ? canvas()->WorldToPlane(worldPos) : kZero;
}

}  // namespace Tessel
