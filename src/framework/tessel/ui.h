#pragma once

#include <any>
#include <string_view>

#include "framework/engine_names.h"

namespace engine {
class Camera;
class Canvas;
}  // namespace engine

namespace Tessel {

// The base of views that receive data when they are opened. The data is set after OnWake and before OnStart.
template <class T>
class IUIData {
 public:
  virtual ~IUIData() = default;

  T viewData{};
};

// Opens, finds, hides and destroys views on the one canvas, which outlives scenes. A view's path is the
// address of a template in the resource cache; if it isn't there, opening logs an error and returns null.
class UI {
 public:
  enum class Layer { bottom, game, top };

  static void init();
  static void addToBaseCamera();  // call it again in each scene with its own main camera

  static inline PerRun<Ref<SceneObject>> nodeUICanvas;
  static SceneObject* container() { return *nodeUICanvas; }
  static engine::Canvas* canvas();
  static engine::Camera* uiCamera();  // null until it has been added to a base camera

  // Opens the view. Returns null if it is already open, even if it is hidden.
  static Ref<SceneObject> addView(std::string_view path, Layer layer);
  static void addView(std::string_view path, Layer layer, int viewIndex);  // ignores the safe area
  template <class T>
  static void addView(std::string_view path, T viewData, Layer layer) {
    SceneObject* view = Find(path) ? nullptr : addViewCanRepeat(path, layer).Get();
    if (!view) return;
    IUIData<T>* taker = view->Get<IUIData<T>>();
    if (!taker) return Error("[UI] ", path, " takes no data of the type it was given");
    taker->viewData = std::move(viewData);
  }
  // Shows the view, and opens it first if necessary. Returns null if it was already open.
  static SceneObject* ShowView(std::string_view path, Layer layer);
  static Ref<SceneObject> addViewCanRepeat(std::string_view path, Layer layer);  // always a new copy

  // Shows the view with this path, and opens it first if necessary. Throws if there is no such template, or
  // no T in it.
  template <class T>
  static T* NeedView(std::string_view path, Layer layer) {
    return NeedShown(path, layer)->NeedInChildren<T>(true);
  }

  // Opens a view through a new mediator of class T.
  template <class T>
  static void addView(std::any receiveData) {
    std::make_shared<T>()->init(std::move(receiveData));
  }

  // These find a view by its class, unless they take a path. The templates also find hidden views, the
  // overloads with a TypeInfo only visible ones.
  template <class T>
  static Ref<T> getView() {
    return container() ? container()->GetInChildren<T>(true) : nullptr;
  }
  static Component* getView(const engine::TypeInfo& type);

  template <class T>
  static void HideView() {
    if (T* view = getView<T>()) view->Object()->SetActive(false);
  }
  static void HideView(const engine::TypeInfo& type);
  static void HideView(std::string_view path);

  template <class T>
  static void destroyView() {  // at once; the next two functions wait for the end of the frame
    if (T* view = getView<T>()) DestroyNow(view->Object());
  }
  static void destroyView(const engine::TypeInfo& type);
  static void DestroyView(std::string_view path);

  // Returns the point of the canvas that covers `worldPos` on the screen, in world coordinates. Pass it to an
  // element's SetPosition.
  static Vec3 WorldPosConvertToScreenPos(Vec3 worldPos);

 private:
  static SceneObject* Find(std::string_view path);
  static SceneObject* NeedShown(std::string_view path, Layer layer);
  static SceneObject* Open(std::string_view path, Layer layer, bool inSafeArea);
};

}  // namespace Tessel

using Tessel::IUIData;
using Tessel::UI;
