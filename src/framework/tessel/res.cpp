/*
 * Loads assets by address or label into objDic, the cache that the other methods read. Load
 * answers at once if everything is cached; otherwise LoadMissing resolves the keys to addresses,
 * starts a load for each uncached one, and waits until the callbacks have counted them all. Failed
 * loads are counted too, so `action` runs even if some or all assets are missing.
 */
#include "framework/tessel/res.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/template.h"
#include "framework/tessel/core.h"

namespace Tessel {
namespace {

constexpr int kLeadInFrames = 5;  // the progress bar fills halfway in these frames, before loading begins

struct Progress {
  void Report(float share) const {
    if (percentAction) percentAction(share);
  }

  Res::PercentAction percentAction;
  int loadTotalCount = 0;
  int curCount = 0;
};

void ReportNothingFound(const Res::Keys& keys) {
  std::string list;
  for (const std::string& key : keys) list += list.empty() ? key : ", " + key;
  Warn("Res【", list, "】loaded failed");
  for (const std::string& key : keys) Log("label :  ", key);
}

// Warns of each unknown key. The other keys still load, so code that needs a missing one would fail far from
// the cause.
void ReportUnknown(const Res::Keys& keys) {
  for (const std::string& key : keys) {
    if (!engine::HasAddress(key) && engine::FindAddresses({&key, 1}).empty())
      Warn("[Res] \"", key, "\" is neither a file nor a label with files");
  }
}

}  // namespace

void Res::Load(Keys keys, Action action, PercentAction percentAction, Filter isWanted) {
  // The cache is keyed by address, so a label normally takes the slow path even if all its files
  // are cached. An empty key list runs `action` at once.
  if (std::ranges::all_of(keys, CheckRes)) return action();
  BehaviourSubstitute::SStartRoutine(
      LoadMissing(std::move(keys), std::move(action), std::move(percentAction), isWanted));
}

// The parameters are taken by value because the routine uses them after the caller's own have
// gone.
Routine Res::LoadMissing(Keys keys, Action action, PercentAction percentAction, Filter isWanted) {
  // The loads hold only a weak pointer to `progress`. If this routine is stopped, they still fill the cache,
  // but no longer report their progress.
  const auto progress = std::make_shared<Progress>(std::move(percentAction));
  co_await NextFrame();
  const Keys addresses = engine::FindAddresses(keys);
  if (addresses.empty()) {
    ReportNothingFound(keys);
  } else {
    ReportUnknown(keys);
    for (int i = 0; i < kLeadInFrames; ++i) {
      // Reports 0.1 to 0.5, one step per frame.
      progress->Report(static_cast<float>(i + 1) / 10);
      co_await NextFrame();
    }
  }

  // Set before the first load, because the callbacks divide by it. With no addresses it is 0, so
  // the wait below ends at once.
  progress->loadTotalCount = static_cast<int>(addresses.size());
  for (const std::string& address : addresses) {
    // A failed load is cached as null and also counts as present, so it is not tried again until
    // ReleaseRes removes it.
    if (CheckRes(address)) {
      ++progress->curCount;
      continue;
    }
    engine::LoadAsset(address, [address, isWanted, borrowed = std::weak_ptr(progress)](auto asset) {
      // An asset of an unwanted type is not stored, but is still counted below, or the wait would
      // never end.
      if (!asset || isWanted(asset)) (*objDic)[address] = std::move(asset);
      if (const std::shared_ptr<Progress> load = borrowed.lock()) {
        ++load->curCount;
        // Loading fills the second half of the bar: 3 of 4 files gives 0.75 * 0.5 + 0.5 = 0.875.
        load->Report(static_cast<float>(load->curCount) / static_cast<float>(load->loadTotalCount) * 0.5f +
                     0.5f);
      }
    });
  }
  co_await Until([&] { return progress->curCount >= progress->loadTotalCount; });
  progress->Report(1);
  action();
}

Routine Res::IEnum_loadResThroughLabel(std::string label, Action action) {
  co_await NextFrame();
  for (const std::string& address : engine::FindAddresses({&label, 1})) {
    // Unlike LoadMissing, this requests cached files again and stores assets of any type.
    engine::LoadAsset(address, [address](auto asset) { (*objDic)[address] = std::move(asset); });
  }
  action();
}

// Null means either that the key is absent or that its load failed.
std::shared_ptr<engine::Asset> Res::Find(std::string_view key) {
  const auto found = objDic->find(key);
  return found == objDic->end() ? nullptr : found->second;
}

Ref<SceneObject> Res::createObj(std::string_view key, SceneObject* parent) {
  const std::shared_ptr<Template> original = getRes<Template>(key);
  if (!original) Error("[Res] no template is loaded as \"", key, "\"; see labels.json");
  return engine::Copy(original, parent);
}

void Res::ThrowNotLoaded(std::string_view key) {
  throw std::runtime_error(
      Concat(key, engine::HasAddress(key) ? " is not loaded; see labels.json" : ": there is no such file"));
}

// Takes addresses, since labels are not keys of the cache. An asset still held elsewhere stays
// alive; only the cache's share is dropped.
void Res::ReleaseRes(const Keys& keys) {
  for (const std::string& key : keys) objDic->erase(key);
}

}  // namespace Tessel
