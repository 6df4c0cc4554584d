#pragma once

#include "framework/engine_names.h"

namespace Vela::Common {

// The base of managers that are components: `class LayerManager : public SingletonBehaviour<LayerManager>`.
// The one that woke last is the instance, so a new scene's manager takes over while the old one still exists.
// Overrides of OnWake and OnDestroy must call the functions here first.
template <class T>
class SingletonBehaviour : public Component {
 public:
  static Ref<T> Instance() { return *instance; }  // may be null; never creates one
  static bool IsInitialized() { return Instance() != nullptr; }

  void OnWake() override { instance = static_cast<T*>(this); }
  void OnDestroy() override {
    if (Instance() == this) instance = nullptr;
  }

 private:
  static inline PerRun<Ref<T>> instance;
};

// The base of managers that aren't components; created at first use.
template <class T>
class SingleTemplate {
 public:
  static T* Instance() {
    if (!*instance) instance = std::make_unique<T>();
    return instance->get();
  }
  static void __free() { instance->reset(); }

 private:
  static inline PerRun<std::unique_ptr<T>> instance;
};

}  // namespace Vela::Common

using Vela::Common::SingleTemplate;
using Vela::Common::SingletonBehaviour;
