/*
 * Carries calls from the game to the surrounding application and messages back. Posted messages
 * gather in a queue shared by all threads, which BeginFrame swaps into the run's own list and
 * DeliverMessages then works through without the lock. A message reaches a scene object only if
 * its pair of object and method was allowed before.
 */
#include "engine/host/host.h"

#include <mutex>
#include <set>
#include <vector>

#include "engine/assets/type_info.h"
#include "engine/debug/log.h"
#include "engine/scene/per_run.h"
#include "engine/scene/scenes.h"

namespace engine {
namespace {

struct Message {
  std::string object;
  std::string method;
  std::string text;
};

// Not a PerRun, because any thread may post.
std::mutex postedMutex;
std::vector<Message> posted;

struct HostState {
  // The application goes first, so that messages it posts while it is being destroyed are cleared
  // too and don't reach the next run.
  ~HostState() {
    application.reset();
    const std::lock_guard lock(postedMutex);
    posted.clear();
  }

  std::unique_ptr<HostApplication> application;
  std::set<std::pair<std::string, std::string>> allowed;
  std::vector<Message> due;
};

PerRun<HostState> state;

void Deliver(const Message& message) {
  if (!state->allowed.contains({message.object, message.method}))
    return Error("Host: the message ", message.object, ".", message.method, " is not allowed");
  const std::any text = message.text;
  SceneObject* object = FindAnywhere(message.object);
  const bool isTaken = object && CallByName(object, message.method, {&text, 1});
  if (!isTaken) Error("Host: nobody takes the message ", message.object, ".", message.method);
}

}  // namespace

void Host::Call(std::string_view method, std::optional<int> argument) {
  if (state->application) {
    state->application->Call(method, argument);
  } else {
    Log("Host: no application for ", method);
  }
}

void Host::Post(std::string object, std::string method, std::string text) {
  const std::lock_guard lock(postedMutex);
  posted.push_back({std::move(object), std::move(method), std::move(text)});
}

void Host::Allow(std::string object, std::string method) {
  state->allowed.emplace(std::move(object), std::move(method));
}

void Host::SetApplication(std::unique_ptr<HostApplication> application) {
  state->application = std::move(application);
}

HostApplication* Host::Application() { return state->application.get(); }

void Host::BeginFrame() {
  // Runs before the swap, so messages posted in OnFrame are collected in this same frame. It also
  // has to run before the lock is taken, because Post locks the same mutex and would hang.
  if (state->application) state->application->OnFrame();
  const std::lock_guard lock(postedMutex);
  // DeliverMessages must have emptied `due` since the last swap, or the old messages would go back
  // into the queue.
  state->due.swap(posted);
}

void Host::DeliverMessages() {
  // A receiver may call Post here: the mutex is free, and the new message goes to `posted`, not to
  // the vector being walked.
  for (const Message& message : state->due) Deliver(message);
  state->due.clear();
}

}  // namespace engine
