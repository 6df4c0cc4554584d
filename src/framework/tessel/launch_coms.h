#pragma once

#include <string_view>
#include <typeindex>

#include "framework/engine_names.h"

namespace Tessel {

// Creates components that are in no scene file: once under the root if their Describe calls
// `type.LaunchAlways()`, and at each load of a scene if it calls `type.LaunchIn(scene)`. Both happen in the
// order of src/app/types.cpp.
class LaunchComs {
 public:
  // The instance launched last. Null before the framework is built, and once its scene has been left.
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
