#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/value_type.h"

namespace engine {

// Vectors are lists, maps are records.
enum class SavedKind { None, Bool, Integer, Float, Text, List, Record };

// Values by key. A change can be read back at once; all changes of a frame, in all documents, reach the disk
// together or not at all. A value is anything that Type::Field takes, except references and assets.
//
// A value that exists but can't be read isn't treated as missing. When it is first read, it is repaired: an
// error is logged, the original file is kept, and all valid parts of the value stay. Invalid parts are taken
// from the previous save, or else left out, so that their defaults apply.
class SaveDocument {
 public:
  explicit SaveDocument(std::string name) : name_(std::move(name)) {}

  bool Has(std::string_view key) const { return values_.contains(key); }
  SavedKind KindOf(std::string_view key) const;

  template <class V>
  V Get(std::string_view key, V otherwise = {}) {
    return GetMended<V>(key).value_or(std::move(otherwise));
  }
  std::string Get(std::string_view key, const char* otherwise) { return Get<std::string>(key, otherwise); }

  // For recognising an old format: empty if the key is missing or its value isn't a V. Repairs nothing.
  template <class V>
  std::optional<V> TryGet(std::string_view key) const {
    V value{};
    return Read(key, kValueType<V>, &value) ? std::optional(std::move(value)) : std::nullopt;
  }

  template <class V>
  void Set(std::string_view key, const V& value) {
    if constexpr (kIsLooseText<V>) {
      Set(key, std::string(value));
    } else {
      Write(key, kValueType<V>, &value);
    }
  }
  template <class V>
  void SetIfMissing(std::string_view key, const V& value) {  // also replaces a value that has no valid part
    if (!GetMended<std::conditional_t<kIsLooseText<V>, std::string, V>>(key)) Set(key, value);
  }

  // These check what a type can't express, such as a range, or an id that must exist in a table. Call them at
  // start-up, before the defaults are written. Invalid values are repaired like unreadable ones; `expected`
  // describes a valid value for the log.

  template <class V, class Test>
  void Require(std::string_view key, std::string_view expected, Test isValid) {
    const std::optional<V> value = GetMended<V>(key);
    if (!value || isValid(*value)) return;
    const std::optional<V> older = GetOlder<V>(key);
    Replace(key, expected, kValueType<V>, older && isValid(*older) ? &*older : nullptr);
  }

  // `isValid` gets an entry of a vector, or the key and value of an entry of an OrderedMap.
  template <class V, class Test>
  void RequireEach(std::string_view key, std::string_view expected, Test isValid) {
    Repair<V>(key, expected, [&](V& entries) {
      entries = ValidEntries(entries, isValid, [&] { return GetOlder<V>(key).value_or(V{}); });
    });
  }

  template <class V, class Mend>
  void Repair(std::string_view key, std::string_view expected, Mend mend) {  // `mend` corrects invalid parts
    const std::optional<V> value = GetMended<V>(key);
    std::optional<V> mended = value;
    if (mended) mend(*mended);
    if (mended != value) Replace(key, expected, kValueType<V>, &*mended);
  }

  void Remove(std::string_view key);
  void Clear();

 private:
  friend class Saves;

  template <class V>
  static constexpr bool kIsLooseText =
      std::convertible_to<const V&, std::string_view> && !std::same_as<V, std::string>;

  template <class V>
  std::optional<V> GetMended(std::string_view key) {
    std::optional<V> value = TryGet<V>(key);
    if (value || !Has(key)) return value;
    V scratch{};
    Mend(key, kValueType<V>, &scratch);
    return TryGet<V>(key);
  }
  template <class V>
  std::optional<V> GetOlder(std::string_view key) const {
    V value{};
    return ReadOlder(key, kValueType<V>, &value) ? std::optional(std::move(value)) : std::nullopt;
  }

  template <class T, class Test, class Older>
  static std::vector<T> ValidEntries(const std::vector<T>& list, Test& isValid, Older getOlder) {
    std::vector<T> valid;
    for (size_t i = 0; i < list.size(); ++i) {
      if (isValid(list[i])) {
        valid.push_back(list[i]);
      } else if (const std::vector<T> older = getOlder(); older.size() == list.size() && isValid(older[i])) {
        valid.push_back(older[i]);
      }
    }
    return valid;
  }
  template <class K, class T, class Test, class Older>
  static OrderedMap<K, T> ValidEntries(const OrderedMap<K, T>& map, Test& isValid, Older getOlder) {
    OrderedMap<K, T> valid;
    for (const auto& [key, value] : map) {
      if (isValid(key, value)) {
        valid[key] = value;
      } else if (const OrderedMap<K, T> older = getOlder();
                 older.Contains(key) && isValid(key, older.Get(key))) {
        valid[key] = older.Get(key);
      }
    }
    return valid;
  }

  bool Read(std::string_view key, const ValueType& type, void* value) const;
  bool ReadOlder(std::string_view key, const ValueType& type, void* value) const;
  void Write(std::string_view key, const ValueType& type, const void* value);
  void Mend(std::string_view key, const ValueType& type, void* scratch);
  void Replace(std::string_view key, std::string_view expected, const ValueType& type,
               const void* valueOrNone);
  void PutMended(std::string_view key, std::string_view problem, std::shared_ptr<const Json> mendedOrNone);

  std::string name_;
  // Values are replaced, never changed, so the writer thread needs no copies of them.
  std::map<std::string, std::shared_ptr<const Json>, std::less<>> values_;
  std::set<std::string, std::less<>> changed_;
};

class Saves {
 public:
  static SaveDocument& Document(std::string_view name);  // created if missing; valid until the game ends
  static SaveDocument& Player() { return Document("Player"); }
  static SaveDocument& Preferences() { return Document("Preferences"); }

  static const std::filesystem::path& Folder();  // empty if this run saves nothing

  // Empty while saving works. If set from the start, another game uses the folder or the save can't be
  // opened, and nothing is saved until the game is restarted. If set later, the last write failed and is
  // being tried again.
  static std::string WhyNotSaving();

  // For the engine. Without a folder the documents live in memory only.
  static void Open(const std::filesystem::path& folder);
  static void EndFrame();  // hands the changes to the writer thread
  static bool Flush();     // returns when all changes are on the disk; false if that fails
};

}  // namespace engine
