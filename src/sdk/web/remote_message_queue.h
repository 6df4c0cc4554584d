#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "framework/engine_names.h"
#include "sdk/extensions.h"

namespace Cloudmere {

// The part of RemoteMessageQueue that doesn't depend on the message type. It handles messages as JSON texts.
class MessageTextQueue {
 public:
  using Delivery = Task<std::optional<std::string>>;  // the reason for a failure; empty if delivered

  static constexpr int MaxAllowedErrorCount = 20;
  static constexpr int kMaxWaiting = 1000;  // a full queue drops new messages, as the oldest matter most

  MessageTextQueue(const MessageTextQueue&) = delete;

  void StartSending();
  void Load();
  void EnableDebugging() { enableDebugging = true; }
  void DisableDebugging() { enableDebugging = false; }

  static void ClearStored();  // deletes the stored messages of all queues, also from earlier runs

  int minLevel;
  const bool isPersisted;

 protected:
  // `sendText` must throw if a text isn't a valid message. Throws if the id is already in use.
  MessageTextQueue(std::string queueId, std::function<Delivery(const std::string&)> sendText, int level,
                   bool persists);
  ~MessageTextQueue();

  void EnqueueText(std::string text, int level);

 private:
  static Routine SendAll(MessageTextQueue* queue);

  std::string Key(const auto& last) const { return Concat("MQ.", id, ".", last); }
  Delivery SendOldest();
  void RemoveOldest();
  void Store(int index, std::optional<std::string> text);

  const std::string id;
  const std::function<Delivery(const std::string&)> send;
  std::optional<Delivery> underWay;     // the delivery of the oldest message
  std::map<int, std::string> messages;  // by index; unused if the queue is persisted
  int startIdx = 0;                     // index of the oldest message
  int idx = 0;                          // index for the next new message
  int errCount = 0;                     // failures in a row
  bool shouldSend = false;
  bool enableDebugging = false;
  RoutineHandle isSendingToServer;
};

// Delivers messages one at a time and in order. After too many failures in a row, it stops until the game is
// launched again. Persisted messages are then delivered.
template <class T>
class RemoteMessageQueue : public MessageTextQueue {
 public:
  RemoteMessageQueue(std::string queueId, std::function<Delivery(const T&)> sendOne, int level, bool persists)
      : MessageTextQueue(
            std::move(queueId),
            [sendOne](const std::string& text) { return sendOne(JsonExtension::Deserialize<T>(text)); },
            level, persists) {}

  void Enqueue(const T& message, int level) { EnqueueText(JsonExtension::Serialize(message), level); }
};

}  // namespace Cloudmere
