// Stores a list or a map as a record: {"target": [...]} and {"keys": [...], "values": [...]}.
#pragma once

#include <vector>

#include "engine/assets/describe.h"

// Wraps a container so that the engine's field-based JSON code can read and write it. The form
// with one type exposes its vector directly. The form with two types treats the map as the real
// data and the key and value lists as its transport form: Write fills them from the map, and Read
// rebuilds the map from them.
template <class... Types>
class Serialization;

template <class T>
class Serialization<T> {
 public:
  explicit Serialization(std::vector<T> list = {}) : target(std::move(list)) {}
  static void Describe(engine::Type<Serialization>& type) { type.template Fields<&Serialization::target>(); }

  const std::vector<T>& ToList() const { return target; }

 private:
  std::vector<T> target;
};

template <class TKey, class TValue>
class Serialization<TKey, TValue> {
 public:
  using Dictionary = engine::OrderedMap<TKey, TValue>;

  explicit Serialization(Dictionary dictionary = {}) : target(std::move(dictionary)) {}
  static void Describe(engine::Type<Serialization>& type) {
    type.template Fields<&Serialization::keys, &Serialization::values>();
  }

  void setTarget(Dictionary dictionary) { target = std::move(dictionary); }
  const Dictionary& ToDictionary() const { return target; }

  void OnBeforeSerialize() {
    // Emptied first, so that a second call doesn't append the entries again.
    keys.clear();
    values.clear();
    for (const auto& [key, value] : target) {
      keys.push_back(key);
      values.push_back(value);
    }
  }
  // If a key is repeated, its last value is used.
  void OnAfterDeserialize() {
    target.clear();
    // Stops at the shorter list: 3 keys and 2 values give 2 entries, and the third key is dropped.
    for (size_t i = 0; i < std::min(keys.size(), values.size()); ++i) target[keys[i]] = values[i];
  }

  bool Read(const engine::Json& json, const engine::JsonPlace& place) {
    const bool fits = engine::ReadRecord(engine::TypeOf<Serialization>(), this, json, place);
    // Runs even when the record didn't fit, so the map matches the lists whatever the result.
    OnAfterDeserialize();
    return fits;
  }
  void Write(engine::Json& json) const {
    static constexpr engine::ValueType kAsRecord{.kind = engine::ValueType::Kind::Record,
                                                 .size = sizeof(Serialization),
                                                 .record = &engine::TypeOf<Serialization>};
    // Write is const, so the lists are filled in a copy and this object's own lists stay as they
    // are.
    Serialization lists(target);
    lists.OnBeforeSerialize();
    engine::WriteValue(kAsRecord, &lists, json);
  }

 private:
  std::vector<TKey> keys;
  std::vector<TValue> values;
  Dictionary target;
};
