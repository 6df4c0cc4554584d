#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/assets/json.h"
#include "engine/assets/type.h"
#include "engine/routines/task.h"

namespace engine {

// Loads at once. Null, with an error in the log, if the file is missing, broken or includes itself.
std::shared_ptr<Asset> LoadAnyNow(std::string_view address);

namespace detail {
void ReportWrongKind(std::string_view address, const std::type_info& wanted);
}

template <class T>
std::shared_ptr<T> LoadNow(std::string_view address) {
  const std::shared_ptr<Asset> asset = LoadAnyNow(address);
  std::shared_ptr<T> wanted = AssetAs<T>(asset);
  if (asset && !wanted) detail::ReportWrongKind(address, typeid(T));
  return wanted;
}

// Loads in the background, and calls `done` in a later frame with the asset or null. Simultaneous requests
// for one address share a single load.
void LoadAsset(std::string_view address, std::function<void(std::shared_ptr<Asset>)> done);
Task<std::shared_ptr<Asset>> LoadAsset(std::string_view address);

// Frees assets that nobody holds and nobody has requested since the call before last. So the assets that one
// level needed are still cached for the next.
void TrimCaches();
void ReleaseAsset(std::string_view address);  // drops it from the cache; it lives on while somebody holds it

// The input of a loader. JSON files and entries of a catalog come as `json`, all others as `bytes`.
struct AssetSource {
  std::string address;
  std::string bytes;
  std::shared_ptr<const Json> json;

  JsonPlace File() const { return {.file = address}; }
};

struct AssetLoader {
  std::string extension;  // ".mat"
  bool isJson = true;
  bool runsOnWorker = false;  // `load` uses nothing but its source, so another thread may call it
  std::function<std::shared_ptr<Asset>(AssetSource& source)> load;  // null after an error, which it reports
};

void AddAssetLoader(AssetLoader loader);  // until the game ends; modules call it when the engine starts
bool CanLoad(std::string_view address);   // whether there is a loader for its extension

// Makes files with this extension load as a described asset class. They contain its fields, and may inherit
// the values of another file with "like".
void AddRecordLoader(std::string extension, const TypeInfo& type);

namespace detail {
// Loads the asset that a field names. Returns null without an error if the address is unknown, because the
// code that reads the field reports that.
std::shared_ptr<Asset> LoadReferenced(std::string_view address);

void StartAssets(bool inBackground);  // false: no worker thread; every load finishes in the next frame
void FinishLoads();
void StopAssets();
}  // namespace detail

}  // namespace engine
