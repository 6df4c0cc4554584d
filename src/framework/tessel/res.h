#pragma once

#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/engine_names.h"

namespace Tessel {

// The game's cache of loaded assets. They stay until somebody releases them.
class Res {
 public:
  using Action = std::function<void()>;
  using PercentAction = std::function<void(float)>;
  using Keys = std::vector<std::string>;

  // The loaded assets by address, never by label. Null if the load failed.
  static inline PerRun<std::map<std::string, std::shared_ptr<engine::Asset>, std::less<>>> objDic;

  // Loads all assets of these addresses and labels; with a T, only assets of that type. If every key is
  // already cached, `action` runs inside the call and no progress is reported. Clearing a level stops the
  // load; otherwise it outlives scenes, so callbacks should capture a Ref.
  template <class T = engine::Asset>
  static void loadAddressableRes(Keys keys, Action action, PercentAction percentAction = {}) {
    Load(std::move(keys), std::move(action), std::move(percentAction), &IsA<T>);
  }
  template <class T = engine::Asset>
  static void loadAddressableRes(std::initializer_list<std::string> keys, Action action,
                                 PercentAction percentAction = {}) {
    loadAddressableRes<T>(Keys(keys), std::move(action), std::move(percentAction));
  }
  template <class T = engine::Asset>
  static void loadAddressableRes(std::string_view label, Action action, PercentAction percentAction = {}) {
    loadAddressableRes<T>(Keys{std::string(label)}, std::move(action), std::move(percentAction));
  }

  // Starts loading all assets with this label, and calls `action` without waiting for them.
  static Routine IEnum_loadResThroughLabel(std::string label, Action action);

  // Null if it isn't cached or is of another type. A texture requested as a sprite returns a new sprite.
  template <class T>
  static std::shared_ptr<T> getRes(std::string_view key) {
    return engine::AssetAs<T>(Find(key));
  }

  // Like getRes, but never null: it throws an error that names the address.
  template <class T>
  static std::shared_ptr<T> Need(std::string_view key) {
    std::shared_ptr<T> asset = getRes<T>(key);
    if (!asset) ThrowNotLoaded(key);
    return asset;
  }

  // A copy of a cached template, at the root of the active scene or below `parent`. Without such a template
  // it logs an error and returns null.
  static Ref<SceneObject> createObj(std::string_view key, SceneObject* parent = nullptr);

  static bool CheckRes(std::string_view key) { return objDic->contains(key); }
  static void ReleaseRes(const Keys& keys);

 private:
  using Filter = bool (*)(const std::shared_ptr<engine::Asset>&);

  template <class T>
  static bool IsA(const std::shared_ptr<engine::Asset>& asset) {
    return engine::AssetAs<T>(asset) != nullptr;
  }
  static void Load(Keys keys, Action action, PercentAction percentAction, Filter isWanted);
  static Routine LoadMissing(Keys keys, Action action, PercentAction percentAction, Filter isWanted);
  static std::shared_ptr<engine::Asset> Find(std::string_view key);
  [[noreturn]] static void ThrowNotLoaded(std::string_view key);
};

}  // namespace Tessel

using Tessel::Res;
