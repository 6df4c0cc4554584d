#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/assets/value_type.h"

namespace engine {

enum class SavedKind {
  None,
  Bool,
  Integer,
  Float,
  Text,
  List,
  Record
};  // vectors are lists, maps are records

// Values by key. A change can be read back at once; all changes of a frame, in all documents, reach the disk
// together or not at all. A value is anything that Type::Field takes, except references and assets.
class SaveDocument {
 public:
  bool Has(std::string_view key) const { return values_.contains(key); }
  SavedKind KindOf(std::string_view key) const;

  // None when the key is missing or its value is of another kind.
  template <class V>
  std::optional<V> TryGet(std::string_view key) const {
    V value{};
    return Read(key, kValueType<V>, &value) ? std::optional(std::move(value)) : std::nullopt;
  }
  template <class V>
  V Get(std::string_view key, V otherwise = {}) const {
    return TryGet<V>(key).value_or(std::move(otherwise));
  }
  std::string Get(std::string_view key, const char* otherwise) const {
    return Get<std::string>(key, otherwise);
  }

  template <class V>
  void Set(std::string_view key, const V& value) {
    if constexpr (std::convertible_to<const V&, std::string_view> && !std::same_as<V, std::string>) {
      Set(key, std::string(value));
    } else {
      Write(key, kValueType<V>, &value);
    }
  }
  template <class V>
  void SetIfMissing(std::string_view key, const V& value) {
    if (!Has(key)) Set(key, value);
  }

  void Remove(std::string_view key);
  void Clear();

 private:
  friend class Storage;

  bool Read(std::string_view key, const ValueType& type, void* value) const;
  void Write(std::string_view key, const ValueType& type, const void* value);

  // A value never changes, it is replaced. So the writer thread needs no copy of it.
  std::map<std::string, std::shared_ptr<const Json>, std::less<>> values_;
  std::set<std::string, std::less<>> changed_;
};

class Storage {
 public:
  static SaveDocument& Document(std::string_view name);  // empty when new; valid for the run
  static SaveDocument& Player() { return Document("Player"); }
  static SaveDocument& Preferences() { return Document("Preferences"); }

  static const std::filesystem::path& Folder();  // writable; empty when this run keeps nothing

  // For the engine. Without a folder the documents live in memory only.
  static void Open(const std::filesystem::path& folder);
  static void EndFrame();  // hands the changes to the writer thread
  static void Flush();     // and waits until they are on the disk, or that has failed
};

}  // namespace engine
