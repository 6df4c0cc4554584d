#pragma once

#include <functional>
#include <string>

#include "sdk/extensions.h"
#include "sdk/handler_list.h"

namespace Cloudmere::CloudStorage {

// Stores small texts for the player on the storage service, by key. One of the callbacks runs; both may be
// empty.
class CloudStorage {
 public:
  static void LoadString(std::string key, std::function<void(const std::string&)> onSuccess,
                         Action onFail = {});
  static void Save(std::string key, std::string data, Action onSuccess = {}, Action onFail = {});

  // Records are stored as JSON text.
  template <class T>
  static void Load(std::string key, std::function<void(const T&)> onSuccess, Action onFail = {}) {
    const auto read = [onSuccess](const std::string& text) -> Action {
      const T record = JsonExtension::Deserialize<T>(text);
      return [onSuccess, record] {
        if (onSuccess) onSuccess(record);
      };
    };
    LoadWith(std::move(key), read, std::move(onFail));
  }
  template <engine::HasDescription T>
  static void Save(std::string key, const T& data, Action onSuccess = {}, Action onFail = {}) {
    Save(std::move(key), JsonExtension::Serialize(data), std::move(onSuccess), std::move(onFail));
  }

 private:
  // Reads the record's text and returns an action that passes it to `onSuccess`. Throws if the text is
  // invalid. Runs on the network's thread.
  using Reader = std::function<Action(const std::string& text)>;

  static void LoadWith(std::string key, Reader read, Action onFail);
  static engine::Routine LoadRoutine(std::string key, Reader read, Action onFail);
};

}  // namespace Cloudmere::CloudStorage
