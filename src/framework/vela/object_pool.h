#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "framework/engine_names.h"

namespace Vela::Common {

// One named pool. It keeps nothing alive: GetObject returns null for an object that was destroyed with its
// scene.
template <class T>
class ObjectItem {
 public:
  explicit ObjectItem(std::string poolName) : name(std::move(poolName)) {}

  void PushObject(T* obj) {
    if (obj && std::ranges::find(objectMember, obj, &Ref<T>::Get) == objectMember.end())
      objectMember.push_back(obj);
  }
  T* GetObject() {
    if (objectMember.empty()) return nullptr;
    T* obj = objectMember.back();
    objectMember.pop_back();
    return obj;
  }
  void Clear() {
    for (T* obj : objectMember) Destroy(obj);
    objectMember.clear();
  }
  int Count() const { return static_cast<int>(objectMember.size()); }

  std::string name;

 private:
  std::vector<Ref<T>> objectMember;
};

// Objects for reuse. Take one with GetObject, create one if that returns null, and push it back when done.
// The pool doesn't show or hide them.
template <class T = SceneObject>
class ObjectPool {
 public:
  static void PushObject(std::string_view name, T* obj) {
    ObjectItem<T>* pool = GetOneObjectPool(name);
    if (!pool) pool = &itemList->try_emplace(std::string(name), std::string(name)).first->second;
    pool->PushObject(obj);
  }
  static T* GetObject(std::string_view name) {
    ObjectItem<T>* pool = GetOneObjectPool(name);
    return pool ? pool->GetObject() : nullptr;
  }

  // Both destroy the stored objects.
  static void ClearOneObjectPool(std::string_view name) {
    const auto found = itemList->find(name);
    if (found == itemList->end()) return;
    found->second.Clear();
    itemList->erase(found);
  }
  static void ClearAllObjectPool() {
    for (auto& [name, pool] : *itemList) pool.Clear();
    itemList->clear();
  }

  static ObjectItem<T>* GetOneObjectPool(std::string_view name) {
    const auto found = itemList->find(name);
    return found == itemList->end() ? nullptr : &found->second;
  }
  static int GetOneObjectPoolMemberCount(std::string_view name) {
    const ObjectItem<T>* pool = GetOneObjectPool(name);
    return pool ? pool->Count() : 0;
  }

 private:
  static inline PerRun<std::map<std::string, ObjectItem<T>, std::less<>>> itemList;
};

}  // namespace Vela::Common

using Vela::Common::ObjectItem;
using Vela::Common::ObjectPool;
