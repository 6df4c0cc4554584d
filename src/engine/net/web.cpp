/*
 * Runs web requests on a background thread and hands the replies back to the game. Send stores the
 * callback under a new number and queues the request; the network thread moves it from `waiting_`
 * through `running_` to `finished_`, and FinishWebRequests later calls the callback on its own
 * caller's thread. The mutex guards only the two outer lists. The rest of the state has no lock,
 * so Send and FinishWebRequests must be called from one thread.
 */
#include "engine/net/web.h"

#include <atomic>
#include <chrono>
#include <list>
#include <map>
#include <mutex>
#include <thread>

#include "engine/debug/log.h"
#include "engine/net/transfer.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

using Clock = std::chrono::steady_clock;
using Transfers = std::list<Transfer>;  // a list, since the library keeps pointers to them

constexpr int kIdleMilliseconds = 60'000;
constexpr int kEndingMilliseconds = 10;

CURLM* OpenLibrary() {
  // A static, so the global set-up runs once however many network threads are started.
  [[maybe_unused]] static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT);
  return curl_multi_init();
}

class NetworkThread {
 public:
  NetworkThread() : library_(OpenLibrary()), thread_([this] { Run(); }) {}

  ~NetworkThread() {
    // The flag is set before the wake-up, so the thread sees it when its poll returns. The library
    // handle may only be cleaned up after the join, as the thread uses it to the end.
    isEnding_ = true;
    curl_multi_wakeup(library_);
    thread_.join();
    curl_multi_cleanup(library_);
  }

  void Add(int id, WebRequest request, const WebSettings& settings) {
    const std::lock_guard lock(mutex_);
    waiting_.emplace_back(id, std::move(request), settings);
    ++unfinished;
    // Cuts the poll short. If the thread isn't polling just now, its next poll returns at once, so
    // the request doesn't wait out the idle time.
    curl_multi_wakeup(library_);
  }

  Transfers TakeFinished() {
    const std::lock_guard lock(mutex_);
    return std::exchange(finished_, {});
  }

  // Counts requests from Add until Finish, so replies that still wait for their callback are not
  // included.
  std::atomic<int> unfinished = 0;

 private:
  void Run() {
    while (!isEnding_) {
      Work();
      curl_multi_poll(library_, nullptr, 0, isEnding_ ? 0 : kIdleMilliseconds, nullptr);
    }
    const auto mustStillGetOut = [end = Clock::now()](const Transfer& transfer) {
      return transfer.IsInQuitGrace(std::chrono::duration<float>(Clock::now() - end).count());
    };
    // Starts requests that were added after the last round, so that they get their chance of the
    // grace period.
    Work();
    while (std::ranges::any_of(running_, mustStillGetOut)) {
      curl_multi_poll(library_, nullptr, 0, kEndingMilliseconds, nullptr);
      Work();
    }
    // Destroys the remaining transfers here, while the library handle they must be removed from
    // still exists.
    running_.clear();
  }

  void Work() {
    Transfers arrived = TakeWaiting();
    while (!arrived.empty()) {
      // Splicing moves the list node itself, so the transfer keeps its address. Begin runs without
      // the lock, so packing a large body doesn't hold up Add.
      running_.splice(running_.end(), arrived, arrived.begin());
      if (!running_.back().Begin(library_)) Finish(std::prev(running_.end()));
    }
    int count = 0;
    curl_multi_perform(library_, &count);
    while (const CURLMsg* message = curl_multi_info_read(library_, &count)) {
      const auto transfer = std::ranges::find(running_, message->easy_handle, &Transfer::Handle);
      // The result is passed by value, because `message` is no longer valid once End has removed
      // the handle.
      transfer->End(message->data.result);
      Finish(transfer);
    }
  }

  Transfers TakeWaiting() {
    const std::lock_guard lock(mutex_);
    return std::exchange(waiting_, {});
  }

  void Finish(Transfers::iterator transfer) {
    const std::lock_guard lock(mutex_);
    finished_.splice(finished_.end(), running_, transfer);
    --unfinished;
  }

  CURLM* const library_;
  Transfers running_;  // only used by the network thread
  std::mutex mutex_;
  Transfers waiting_, finished_;
  std::atomic<bool> isEnding_ = false;
  std::thread thread_;  // declared last, because it uses the other members as soon as it starts
};

struct WebState {
  WebSettings settings;
  int sentCount = 0;
  std::map<int, std::function<void(WebReply)>> callbacks;
  std::optional<NetworkThread> thread;
};

PerRun<WebState> state;

}  // namespace

void Web::Send(WebRequest request, std::function<void(WebReply)> done) {
  if (!state->thread) state->thread.emplace();
  ++state->sentCount;
  state->callbacks[state->sentCount] = std::move(done);
  // The transfer gets its own copy of the settings, so later changes affect only later requests.
  state->thread->Add(state->sentCount, std::move(request), state->settings);
}

Task<WebReply> Web::Send(WebRequest request) {
  const Task<WebReply> task;
  Send(std::move(request), [task](WebReply reply) { task.Complete(std::move(reply)); });
  return task;
}

WebSettings& Web::Settings() { return state->settings; }
int Web::SentCount() { return state->sentCount; }
bool Web::IsBusy() { return state->thread && state->thread->unfinished > 0; }

void detail::FinishWebRequests() {
  // A stored callback implies that the thread exists, since Send starts it first.
  if (state->callbacks.empty()) return;
  for (Transfer& transfer : state->thread->TakeFinished()) {
    // Taken out of the map before the call, so it runs once and may itself send another request.
    const auto done = std::move(state->callbacks.extract(transfer.id).mapped());
    Guarded(nullptr, [&] { done(std::move(transfer.reply)); });
  }
}

}  // namespace engine
