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
  // The oldest message may have been delivered, although SendAll hasn't removed it yet.
  if (underWay && underWay->IsDone() && !underWay->Result()) RemoveOldest();
  queues->byId.erase(id);
}

// Takes the stored messages in order and renumbers them: a damaged index could hide some of them, or block
// the others forever.
void MessageTextQueue::Load() {
  if (!isPersisted) return;
  underWay.reset();
  startIdx = idx = 0;
  const std::string prefix = Key("");
  std::map<int64_t, std::string> waiting;
  std::vector<engine::SideStore::Change> changes;
  for (const auto& [key, text] : queues->Outbox().Texts()) {
    if (!key.starts_with(prefix)) continue;
    const auto index = engine::ParseNumber<int64_t>(std::string_view(key).substr(prefix.size()));
    if (!index) continue;
    waiting[*index] = text;
    changes.push_back({key, std::nullopt});
  }
  if (waiting.empty()) return;
  for (const auto& [index, text] : waiting) {
    if (idx >= kMaxWaiting) break;
    changes.push_back({Key(idx), text});
    ++idx;
  }
  changes.push_back({Key("StartIdx"), Concat(startIdx)});
  changes.push_back({Key("Idx"), Concat(idx)});
  queues->Outbox().Apply(changes);
}

void MessageTextQueue::ClearStored() {
  queues->Outbox().Clear();
  for (const auto& [id, queue] : queues->byId) queue->Load();
}

// Writes the message and the indexes together, so that they match even if the game is killed.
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
  const bool isFull = idx - startIdx >= kMaxWaiting;
  if (level < minLevel || isFull) {
    if (enableDebugging)
      DevLog::Log(id, " Message ignored: (", isFull ? "full" : Concat(level, "/", minLevel), ") ", text);
    return;
  }
  const int newest = idx++;  // before Store, which saves idx too
  Store(newest, std::move(text));
  if (shouldSend) StartSending();
}

void MessageTextQueue::StartSending() {
  shouldSend = true;
  if (!isSendingToServer.IsRunning()) isSendingToServer = RoutineRunner::StartRoutine(SendAll(this));
}

Routine MessageTextQueue::SendAll(MessageTextQueue* queue) {
  while (queue->startIdx < queue->idx && queue->errCount <= MaxAllowedErrorCount) {
    const Delivery delivery = queue->SendOldest();
    queue->underWay = delivery;
    const std::optional<std::string> failure = co_await delivery;
    if (!queue->underWay) continue;  // the queue was cleared during the delivery
    queue->underWay.reset();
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

// A message that cannot be read counts as delivered, or it would block all later ones forever.
MessageTextQueue::Delivery MessageTextQueue::SendOldest() {
  const std::string text = isPersisted ? queues->Outbox().Get(Key(startIdx)) : messages[startIdx];
  if (enableDebugging && !isPersisted) DevLog::Log(id, " Send to server: ", text);
  try {
    return send(text);
  } catch (const std::exception& failure) {
    DevLog::Error("[RemoteMessageQueue] ", id, " Dropping message ", startIdx, ": ", failure.what());
    return Delivery::Done();
  }
}

void MessageTextQueue::RemoveOldest() {
  const int oldest = startIdx++;
  if (startIdx >= idx) startIdx = idx = 0;
  Store(oldest, std::nullopt);
}

}  // namespace Cloudmere
