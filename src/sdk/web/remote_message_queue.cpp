#include "sdk/web/remote_message_queue.h"

#include "engine/assets/numbers.h"
#include "engine/storage/side_store.h"
#include "sdk/dev_log.h"
#include "sdk/routine_runner.h"

namespace Cloudmere {
namespace {

constexpr float kPauseSeconds = 0.2f;
constexpr float kRetrySeconds = 1;

struct Queues {
  engine::SideStore& Outbox() { return outbox ? *outbox : outbox.emplace("outbox"); }

  std::optional<engine::SideStore> outbox;
  std::map<std::string, MessageTextQueue*> byId;
};

PerRun<Queues> queues;

}  // namespace

MessageTextQueue::MessageTextQueue(std::string queueId, std::function<Delivery(const std::string&)> sendText,
                                   int level, bool persists)
    : minLevel(level), isPersisted(persists), id(std::move(queueId)), send(std::move(sendText)) {
  if (!queues->byId.emplace(id, this).second)
    throw std::invalid_argument("[RemoteMessageQueue] Id '" + id + "' is already in use!");
  Load();
}

MessageTextQueue::~MessageTextQueue() {
  isSendingToServer.Stop();
  queues->byId.erase(id);
}

void MessageTextQueue::Load() {
  if (!isPersisted) return;
  const auto stored = [this](const char* name) {
    return std::max(0, engine::ParseNumber<int>(queues->Outbox().Get(Key(name))).value_or(0));
  };
  startIdx = stored("StartIdx");
  idx = std::max(startIdx, stored("Idx"));
}

void MessageTextQueue::ClearStored() {
  queues->Outbox().Clear();
  for (const auto& [id, queue] : queues->byId) queue->Load();
}

// A message and the indexes reach the disk together, so a kill leaves no hole.
void MessageTextQueue::Store(int index, std::optional<std::string> text) {
  if (isPersisted) {
    queues->Outbox().Apply(
        {{Key(index), text}, {Key("StartIdx"), Concat(startIdx)}, {Key("Idx"), Concat(idx)}});
  } else if (text) {
    messages[index] = *text;
  } else {
    messages.erase(index);
  }
}

void MessageTextQueue::EnqueueText(std::string text, int level) {
  if (level < minLevel) {
    if (enableDebugging) DevLog::Log(id, " Message ignored: (", level, "/", minLevel, ") ", text);
    return;
  }
  Store(idx++, std::move(text));
  if (shouldSend) StartSending();
}

void MessageTextQueue::StartSending() {
  shouldSend = true;
  if (!isSendingToServer.IsRunning()) isSendingToServer = RoutineRunner::StartRoutine(SendAll(this));
}

Routine MessageTextQueue::SendAll(MessageTextQueue* queue) {
  while (queue->startIdx < queue->idx && queue->errCount <= MaxAllowedErrorCount) {
    const std::optional<Delivery> delivery = queue->SendOldest();
    std::optional<std::string> failure;
    if (delivery) failure = co_await *delivery;
    if (failure) {
      ++queue->errCount;
      DevLog::Error(queue->isPersisted ? "i[RemoteMessageQueue] " : "", queue->id,
                    " Failed to send: ", *failure);
    } else {
      queue->errCount = 0;
      queue->RemoveOldest();
    }
    co_await Seconds(failure ? kRetrySeconds : kPauseSeconds);
  }
}

// None for a message that cannot be read, which would otherwise hold up all behind it for ever.
std::optional<MessageTextQueue::Delivery> MessageTextQueue::SendOldest() {
  const std::string text = isPersisted ? queues->Outbox().Get(Key(startIdx)) : messages[startIdx];
  if (enableDebugging && !isPersisted) DevLog::Log(id, " Send to server: ", text);
  try {
    return send(text);
  } catch (const std::exception& failure) {
    DevLog::Error("[RemoteMessageQueue] ", id, " Dropping message ", startIdx, ": ", failure.what());
    return std::nullopt;
  }
}

void MessageTextQueue::RemoveOldest() {
  const int oldest = startIdx++;
  if (startIdx >= idx) startIdx = idx = 0;
  Store(oldest, std::nullopt);
}

}  // namespace Cloudmere
