/*
 * Loads assets by address, at once or spread over frames, and shares them through a cache. A
 * request made with LoadAsset is entered in `inFlight`, goes through the worker if there is one,
 * and reaches `toFinish`, from which FinishLoads builds the asset and calls all completions for
 * that address. LoadAnyNow skips the queues but uses the same Finish, so both ways fill the same
 * cache. The worker's lists are guarded by its mutex; the other state has no lock and belongs to
 * the main thread.
 */
#include "engine/assets/assets.h"

#include <nlohmann/json.hpp>

#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>

#include "engine/assets/content.h"
#include "engine/assets/value_type.h"
#include "engine/catch_up.h"
#include "engine/debug/log.h"
#include "engine/scene/per_run.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

// Time per frame for finishing loads: short, so that nothing stutters at home while the next level loads.
constexpr auto kFrameBudget = std::chrono::milliseconds(2);
constexpr auto kLoadingScreenBudget = std::chrono::milliseconds(12);  // nobody plays there

using Completion = std::function<void(std::shared_ptr<Asset>)>;

// One load. The worker only calls Prepare; everything else happens on the main thread.
struct Job {
  AssetSource source;
  detail::ContentEntry entry;
  const AssetLoader* loader = nullptr;  // null if the asset was cached, or can't be loaded
  int64_t frame = 0;                    // the frame in which it was requested
  bool isPrepared = false;
  bool failed = false;
  // Set on the first visit by FinishLoads, which finishes the job only on a later one.
  bool hasQueuedParts = false;
  std::shared_ptr<Asset> asset;

  // Does all that is possible away from the main thread: reading, parsing and, if the loader
  // permits, building. A second call does nothing, so Finish can call it whether or not the worker
  // has been there.
  void Prepare() {
    if (!loader || isPrepared) return;
    isPrepared = true;
    source.json = entry.json;
    if (!source.json) {
      std::optional<std::string> bytes = entry.Read(source.address);
      if (bytes && loader->isJson) source.json = ParseJson(*bytes, source.File());
      // Bytes that can't be read and JSON that can't be parsed both count as failure, and Load is
      // then skipped.
      failed = !bytes || (loader->isJson && !source.json);
      if (!failed && !loader->isJson) source.bytes = std::move(*bytes);
    }
    if (!failed && loader->runsOnWorker) Load();
  }

  void Load() {
    // Turns an exception into a failure of this one file. On the worker, an exception that left
    // the thread function would end the program.
    try {
      asset = loader->load(source);
    } catch (const std::exception& failure) {
      source.File().Fail(failure.what());
    }
    failed = !asset;
  }
};

class Worker {
 public:
  ~Worker() {
    {
      const std::lock_guard lock(mutex_);
      // Set under the lock, so the worker can't miss it between testing its condition and going to
      // sleep. A job in progress is completed before the join returns; waiting jobs are dropped.
      ending_ = true;
    }
    wake_.notify_one();
    thread_.join();
  }

  void Add(Job job) {
    const std::lock_guard lock(mutex_);
    waiting_.push_back(std::move(job));
    wake_.notify_one();
  }

  void TakeFinished(std::deque<Job>& into) {
    const std::lock_guard lock(mutex_);
    std::ranges::move(finished_, std::back_inserter(into));
    finished_.clear();
  }

 private:
  void Work() {
    std::unique_lock lock(mutex_);
    while (true) {
      wake_.wait(lock, [this] { return ending_ || !waiting_.empty(); });
      if (ending_) return;
      Job job = std::move(waiting_.front());
      waiting_.pop_front();
      // Unlocked during the slow part, so the main thread can add and collect jobs meanwhile.
      lock.unlock();
      job.Prepare();
      lock.lock();
      finished_.push_back(std::move(job));
    }
  }

  std::mutex mutex_;
  std::condition_variable wake_;
  std::deque<Job> waiting_;
  std::vector<Job> finished_;
  bool ending_ = false;
  std::thread thread_{[this] { Work(); }};  // last, because it uses the other members at once
};

struct Cached {
  std::shared_ptr<Asset> asset;
  int lastWanted = 0;               // the value of `trims` at its last use
  std::weak_ptr<Asset> released{};  // replaces `asset` after ReleaseAsset
};

struct Assets {
  std::map<std::string, AssetLoader, std::less<>> loaders;
  std::map<std::string, Cached, std::less<>> cache;
  // An address stays here from its request until its completions are called, which keeps it to one
  // queued job.
  std::map<std::string, std::vector<Completion>, std::less<>> inFlight;
  std::deque<Job> toFinish;
  std::vector<std::string> beingBuilt;  // a stack, to detect files that include themselves
  int trims = 0;
  std::optional<Worker> worker;
};

PerRun<Assets> assets;

const AssetLoader* LoaderOf(std::string_view address) {
  // Without a dot, rfind returns npos; the minimum turns that into an empty extension, where
  // substr would otherwise throw. "motion/humanoid.motion" gives ".motion".
  const auto found = assets->loaders.find(address.substr(std::min(address.rfind('.'), address.size())));
  return found == assets->loaders.end() ? nullptr : &found->second;
}

std::shared_ptr<Asset> FromCache(std::string_view address) {
  const auto found = assets->cache.find(address);
  if (found == assets->cache.end()) return nullptr;
  auto& [asset, lastWanted, released] = found->second;
  lastWanted = assets->trims;
  // A released asset that other code still holds goes back into the cache, instead of being loaded
  // a second time.
  if (!asset) asset = released.lock();
  return asset;
}

Job JobFor(std::string_view address) {
  Job job{.source = {.address = std::string(address)}, .frame = Time::FrameCount()};
  const detail::ContentEntry* entry = detail::FindContent(address);
  job.loader = entry ? LoaderOf(address) : nullptr;
  if (job.loader) {
    job.entry = *entry;
  } else {
    // A failed job still passes through the queue, so whoever waits for it gets null.
    job.failed = true;
    job.source.File().Fail(entry ? "no loader knows this kind of file" : "there is no such file");
  }
  return job;
}

std::shared_ptr<Asset> Finish(Job& job) {
  const std::string& address = job.source.address;
  // LoadAnyNow may have loaded the address while this job waited. The cached asset wins, so that
  // everyone shares one object.
  if (std::shared_ptr<Asset> meanwhile = FromCache(address)) return meanwhile;
  job.Prepare();
  // Reached by loaders that must run on the main thread. They may load other assets from inside,
  // and the stack lets LoadAnyNow notice a circle.
  if (!job.failed && !job.asset) {
    assets->beingBuilt.push_back(address);
    job.Load();
    assets->beingBuilt.pop_back();
  }
  if (job.asset) {
    if (job.asset->address.empty()) job.asset->address = address;
    // Failures aren't cached, so a later request tries again.
    assets->cache[address] = {job.asset, assets->trims};
  }
  return job.asset;
}

// Puts the templates that `value` names at the head of the queue, to spread the work over several frames.
// Otherwise they would all be loaded at once, when the file that names them is built.
void QueuePartsFirst(const Json& value, int64_t frame) {
  if (value.is_structured()) {
    for (const Json& inner : value) QueuePartsFirst(inner, frame);
  } else if (const auto* address = value.get_ptr<const std::string*>()) {
    if (!address->ends_with(".prefab") || !HasAddress(*address) || assets->cache.contains(*address)) return;
    // The entry has no completions, because nobody waits for this part yet. A later LoadAsset of
    // the address joins it.
    if (!assets->inFlight.try_emplace(*address).second) return;
    assets->toFinish.push_front(JobFor(*address));
    assets->toFinish.front().frame = frame;  // or FinishLoads would leave it for the next frame
  }
}

// Copies the fields of the record named by "like", then reads those in the file. If `type` is null, the file
// names the type.
std::shared_ptr<Asset> LoadRecord(const AssetSource& source, const TypeInfo* type) {
  const Json& json = *source.json;
  const JsonPlace place = source.File();
  std::shared_ptr<Asset> like;
  ReadMember(like, json, "like", place);
  const Asset* base = like.get();

  // A record with "like" may leave out "type" and then gets the class of the record it copies.
  std::string typeName = base ? NameOfClass(typeid(*base)) : "";
  ReadMember(typeName, json, "type", place);
  if (!type) type = FindType(typeName);
  if (!type || !type->createAsset) {
    place.Field("type").Expected("a tuning record of the table of types", typeName);
    return nullptr;
  }
  std::shared_ptr<Asset> record = type->createAsset();
  // Fields can be copied only between objects of exactly the same class. A mismatch is reported,
  // but the record is still read, without the copied values.
  if (base && typeid(*base) == *type->id) {
    for (const TypeInfo::Field& field : type->fields)
      field.type->assign(field.In(record.get()), field.In(base));
  } else if (base) {
    place.Field("like").Expected("the address of a " + type->name, base->address);
  }
  ReadRecord(*type, record.get(), json, place, {"type", "like"});
  return record;
}

}  // namespace

std::shared_ptr<Asset> LoadAnyNow(std::string_view address) {
  if (std::shared_ptr<Asset> cached = FromCache(address)) return cached;
  const std::vector<std::string>& stack = assets->beingBuilt;
  // Stops a recursion that would not end. If a.prefab needs b.prefab, which needs a.prefab, the
  // message shows a.prefab -> b.prefab -> a.prefab.
  if (auto first = std::ranges::find(stack, address); first != stack.end()) {
    std::string chain;
    for (; first != stack.end(); ++first) chain += *first + " -> ";
    Error(address, " includes itself: ", chain, address);
    return nullptr;
  }
  // The address may also be in flight. It is then loaded here separately, and the queued job finds
  // this result in the cache.
  Job job = JobFor(address);
  return Finish(job);
}

std::shared_ptr<Asset> detail::LoadReferenced(std::string_view address) {
  return HasAddress(address) ? LoadAnyNow(address) : nullptr;
}

void detail::ReportWrongKind(std::string_view address, const std::type_info& wanted) {
  Error(address, ": expected a ", NameOfClass(wanted));
}

void LoadAsset(std::string_view address, Completion done) {
  const auto [flight, isNew] = assets->inFlight.try_emplace(std::string(address));
  flight->second.push_back(std::move(done));
  if (!isNew) return;
  // Even a cached asset takes the queue, so `done` doesn't run inside this call. The job holds the
  // asset in case the cache drops it meanwhile.
  if (std::shared_ptr<Asset> cached = FromCache(address)) {
    assets->toFinish.push_back(
        {.source = {.address = flight->first}, .frame = Time::FrameCount(), .asset = cached});
  } else if (assets->worker) {
    assets->worker->Add(JobFor(address));
  } else {
    assets->toFinish.push_back(JobFor(address));
  }
}

Task<std::shared_ptr<Asset>> LoadAsset(std::string_view address) {
  Task<std::shared_ptr<Asset>> task;
  LoadAsset(address, [task](std::shared_ptr<Asset> asset) { task.Complete(std::move(asset)); });
  return task;
}

void ReleaseAsset(std::string_view address) {
  const auto found = assets->cache.find(address);
  // The cache keeps a weak pointer only: the asset is freed when its last other holder lets go,
  // and can be found again until then.
  if (found != assets->cache.end() && found->second.asset)
    found->second.released = std::exchange(found->second.asset, nullptr);
}

void TrimCaches() {
  std::erase_if(assets->cache, [](const auto& entry) {
    const auto& [asset, lastWanted, released] = entry.second;
    // An asset last used when `trims` was 3 survives the calls at 3 and 4, and goes at 5 if only
    // the cache holds it. One that another asset holds must wait until that one is gone.
    return asset ? asset.use_count() == 1 && lastWanted < assets->trims - 1 : released.expired();
  });
  ++assets->trims;
}

void AddAssetLoader(AssetLoader loader) { assets->loaders[loader.extension] = loader; }

bool CanLoad(std::string_view address) { return LoaderOf(address) != nullptr; }

void AddRecordLoader(std::string extension, const TypeInfo& type) {
  // The lambda keeps a reference to `type`, which must outlive the loader.
  AddAssetLoader(
      {.extension = extension, .load = [&type](AssetSource& source) { return LoadRecord(source, &type); }});
}

void detail::StartAssets(bool inBackground) {
  AddAssetLoader(
      {.extension = ".asset", .load = [](AssetSource& source) { return LoadRecord(source, nullptr); }});
  if (inBackground) assets->worker.emplace();
}

void detail::FinishLoads() {
  Assets& state = *assets;
  if (state.inFlight.empty()) return;
  if (state.worker) state.worker->TakeFinished(state.toFinish);
  const auto deadline =
      std::chrono::steady_clock::now() + (CatchesUp() ? kFrameBudget : kLoadingScreenBudget);
  // Jobs requested in this frame wait for a later one.
  while (!state.toFinish.empty() && state.toFinish.front().frame < Time::FrameCount()) {
    // The first visit prepares the job and leaves it in the queue, with the templates it names put
    // before it. A file that names a.prefab and then b.prefab is built after b and a, in that
    // order.
    if (Job& next = state.toFinish.front(); !next.hasQueuedParts) {
      next.hasQueuedParts = true;
      next.Prepare();
      // `next` stays valid while parts are added, because a deque keeps references to its elements
      // when it grows at an end.
      if (next.source.json && !next.asset) QueuePartsFirst(*next.source.json, next.frame);
      continue;
    }
    Job job = std::move(state.toFinish.front());
    state.toFinish.pop_front();
    const std::shared_ptr<Asset> asset = Finish(job);
    // Taken out before the completions run, so one that requests the same address again starts a
    // new flight and doesn't change the list being walked.
    const auto flight = state.inFlight.extract(job.source.address);
    for (const Completion& done : flight.mapped()) Guarded(nullptr, [&] { done(asset); });
    // Tested after a job is finished, so even a slow one makes progress each frame. Without a
    // worker there is no limit, and all due jobs are finished in this call.
    if (state.worker && std::chrono::steady_clock::now() > deadline) break;
  }
}

void detail::StopAssets() {
  // Comes first, because it joins the thread; no job is being prepared when the rest is cleared.
  // Completions still waiting are dropped without a call.
  assets->worker.reset();
  assets->toFinish.clear();
  assets->inFlight.clear();
  assets->cache.clear();
}

}  // namespace engine
