#pragma once

#include <string_view>
#include <typeindex>

#include "framework/engine_names.h"

namespace Tessel {

// Creates the components that no scene file holds: those whose Describe says `type.LaunchAlways()` once under
// the root, those that say `type.LaunchIn(scene)` at each load of that scene. Both in the order of
// src/app/types.cpp.
class LaunchComs {
 public:
  // The one launched last. None before the framework stands, and once its scene has gone.
  template <class T>
  static Ref<T> GetCom() {
    return static_cast<T*>(Find(typeid(T)));
  }

  LaunchComs();
  LaunchComs(const LaunchComs&) = delete;
  ~LaunchComs();

 private:
  static Component* Find(std::type_index type);
  void LaunchAlways();
  void LaunchIn(std::string_view sceneName);
  void Launch(const engine::TypeInfo& type, SceneObject* node);

  Ref<SceneObject> _launchSequence_ExistAlwaysTs;
  OrderedMap<std::type_index, Ref<Component>> _dic_com;
  int sceneListener_ = 0;
};

}  // namespace Tessel

using Tessel::LaunchComs;
