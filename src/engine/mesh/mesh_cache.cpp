/*
 * Keeps weak references to meshes by the hash of their ingredients, so equal requests share one
 * mesh without keeping it alive.
 */
#include "engine/mesh/mesh_cache.h"

#include <unordered_map>

#include "engine/scene/per_run.h"

namespace engine {
namespace {
constexpr size_t kFirstSweep = 1024;

struct Cache {
  std::unordered_map<uint64_t, std::weak_ptr<const Mesh>> meshes;
  size_t nextSweep = kFirstSweep;
};
PerRun<Cache> cache;
}  // namespace

SharedMesh SharedByFingerprint(Fingerprint fingerprint, const std::function<SharedMesh()>& make) {
  if (const auto known = cache->meshes.find(fingerprint.value); known != cache->meshes.end())
    if (SharedMesh mesh = known->second.lock()) return mesh;

  if (cache->meshes.size() >= cache->nextSweep) {
    std::erase_if(cache->meshes, [](const auto& entry) { return entry.second.expired(); });
    // The limit grows with what is left, so sweeps stay rare: 1000 live meshes put the next at
    // 3024 entries.
    cache->nextSweep = kFirstSweep + 2 * cache->meshes.size();
  }
  SharedMesh mesh = make();
  cache->meshes[fingerprint.value] = mesh;
  return mesh;
}

}  // namespace engine
