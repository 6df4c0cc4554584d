#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>

#include "engine/assets/value_type.h"
#include "framework/engine_names.h"

namespace Tessel {

struct StorageData {
  std::string fileName;
  std::shared_ptr<void> data;
};

// Keeps one record per described class, each in its own JSON file beside the save. A new file starts as a
// copy of the file with the same name in content/streaming/.
class Storage {
 public:
  template <class T>
  static void GenerateJsonData(const std::string& fileName) {
    checkConfig(fileName);
    readJsonData<T>(fileName);
  }

  template <class T>
  static void readJsonData(const std::string& fileName) {  // throws if the file is missing or invalid
    auto record = std::make_shared<T>();
    Read(fileName, engine::TypeOf<T>(), record.get());
    (*_dic)[typeid(T)] = {fileName, std::move(record)};
  }

  // These two throw if the record hasn't been read yet.
  template <class T>
  static T& getData() {
    return *static_cast<T*>(EntryOf(typeid(T)).data.get());
  }
  template <class T>
  static void saveData() {
    Write(EntryOf(typeid(T)).fileName, engine::ToJsonText(getData<T>()));
  }

  // The first three create the file, from its shipped copy or from `jsonByte`, unless it exists.
  static void checkConfig(const std::string& fileName);
  static Routine checkConfig2(std::string fileName, std::function<void()> cbk);
  static void writeJsonBybe(std::string_view jsonByte, const std::string& fileName);
  static std::string ReadStreamAssetBytes(const std::string& file);  // if it fails: empty, and logs an error

 private:
  static const StorageData& EntryOf(const std::type_info& type);
  static void Read(const std::string& fileName, const engine::TypeInfo& type, void* record);
  static void Write(const std::string& fileName, std::string_view text);

  static inline PerRun<std::map<std::type_index, StorageData>> _dic;
};

}  // namespace Tessel
