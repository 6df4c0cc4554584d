/*
 * Keeps key-value pairs in a vector and finds them by searching from the front. operator[] adds a
 * pair only after Find has failed, and so makes no duplicates.
 */
#pragma once

#include <initializer_list>
#include <utility>
#include <vector>

namespace engine {

// A small map that keeps its order of insertion, even when it is saved and loaded. Look-ups are linear.
template <class K, class V>
class OrderedMap {
 public:
  using Entry = std::pair<K, V>;

  OrderedMap() = default;
  // Takes the entries as they are: of two with the same key, Find sees just the first, while
  // Remove drops both.
  OrderedMap(std::initializer_list<Entry> entries) : entries_(entries) {}

  // Key may differ from K, so a map with string keys can be searched by a string_view without
  // building a string.
  template <class Key = K>
  const V* Find(const Key& key) const {
    for (const Entry& entry : entries_) {
      if (entry.first == key) return &entry.second;
    }
    return nullptr;
  }
  template <class Key = K>
  V* Find(const Key& key) {
    return const_cast<V*>(std::as_const(*this).Find(key));
  }
  template <class Key = K>
  bool Contains(const Key& key) const {
    return Find(key) != nullptr;
  }
  template <class Key = K>
  V Get(const Key& key, V otherwise = {}) const {
    const V* value = Find(key);
    return value ? *value : otherwise;
  }
  template <class Key = K>
  bool Remove(const Key& key) {
    return std::erase_if(entries_, [&](const Entry& entry) { return entry.first == key; }) > 0;
  }
  // Adding may move the vector's storage, so earlier references and pointers to values don't
  // survive a new key.
  V& operator[](const K& key) {
    V* value = Find(key);
    return value ? *value : entries_.emplace_back(key, V{}).second;
  }

  void clear() { entries_.clear(); }
  size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  auto begin() { return entries_.begin(); }
  auto end() { return entries_.end(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }
  bool operator==(const OrderedMap&) const = default;

 private:
  std::vector<Entry> entries_;
};

}  // namespace engine
