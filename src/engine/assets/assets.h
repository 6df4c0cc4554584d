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

// At once. A file that is missing, broken or includes itself gives none and an error line.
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

// In the background: one completion in a later frame, with the asset or none. Equal loads in flight are
// joined.
void LoadAsset(std::string_view address, std::function<void(std::shared_ptr<Asset>)> done);
Task<std::shared_ptr<Asset>> LoadAsset(std::string_view address);

// Lets go of what nobody holds and nobody has asked for since the call before last, so what a level needs is
// still warm for the next one.
void TrimCaches();
void ReleaseAsset(std::string_view address);  // lives on only as long as somebody holds it

// What a loader is given. Files of a JSON kind and entries of a catalog come as `json`, all others as
// `bytes`.
struct AssetSource {
  std::string address;
  std::string bytes;
  std::shared_ptr<const Json> json;

  JsonPlace File() const { return {.file = address}; }
};

struct AssetLoader {
  std::string extension;  // ".mat"
  bool isJson = true;
  bool runsOnWorker = false;  // `load` touches nothing but its source, so it may run beside the game
  std::function<std::shared_ptr<Asset>(AssetSource& source)> load;  // none after a mistake, which it reports
};

void AddAssetLoader(AssetLoader loader);  // for this run; modules call it when the engine starts
bool CanLoad(std::string_view address);   // a loader knows its extension

// Loads a described asset class from files with this extension: its fields, and "like" for another's values.
void AddRecordLoader(std::string extension, const TypeInfo& type);

namespace detail {
// For a field that names an asset: says nothing about an unknown address, as the field will.
std::shared_ptr<Asset> LoadReferenced(std::string_view address);

void StartAssets(bool inBackground);  // otherwise a load begun in one frame is finished in the next
void FinishLoads();
void StopAssets();
}  // namespace detail

}  // namespace engine
