/*
 * Gives interface tests a canvas and builds views in it from JSON text, so that a test can look up
 * elements by path and compare their places in pixels.
 */
#pragma once

#include "engine/assets/template.h"
#include "engine/host/screen.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "support/game_test.h"

// The game's canvas without any views.
class InterfaceTest : public GameTestBase {
 protected:
  // The new view becomes `view`, where At() and PixelOf() search. An earlier view stays in the
  // canvas until the test destroys it.
  SceneObject* Open(std::string_view nodes, std::string_view components = "") {
    const engine::JsonPlace place{.file = "View.prefab"};
    const std::string json =
        Concat(R"({"view": true, "components": [)", components, R"(], "nodes": [)", nodes, "]}");
    return view = Copy(engine::ReadTemplate(*engine::ParseJson(json, place), place), canvas.Get());
  }
  template <class T>
  T* At(std::string_view path) {
    // A wrong path throws and names itself, instead of crashing on a null object.
    SceneObject* object = view->FindChild(path);
    if (!object) throw std::runtime_error(Concat("no ", path));
    return object->Get<T>();
  }
  Vec2 PixelOf(std::string_view path) { return engine::ScreenPositionOf(view->FindChild(path)).value(); }
  static Vec2 Design(float x, float y) { return {x, 1920 - y}; }  // from view files, where y points down

  Ref<SceneObject> canvas = Copy(engine::BuiltIn("Tessel/UICanvas"));
  Ref<SceneObject> view;
};

MATCHER_P2(IsNear, x, y, "") {
  *result_listener << Concat(arg);
  return Distance(Vec2(arg), Vec2(x, y)) < 0.1f;
}
