/*
 * Tells the handlers that views have added whether a rewarded advert is ready. AdPlayCompleted
 * asks the SDK again and raises false if there is none, and AdLoadListener, while it runs, waits
 * for the change back to true.
 */
#include "state/ad_manager.h"

#include "engine/assets/describe.h"
#include "sdk/sdk_wrap.h"

namespace {
constexpr float kPollSeconds = 1;
}

DESCRIBED(AdManager);

void AdManager::AdEvent::Add(Component* owner, AdEventHandler handler) {
  handlers_.emplace_back(owner, std::move(handler));
}

void AdManager::AdEvent::Remove(const Component* owner) {
  std::erase_if(handlers_, [&](const auto& entry) { return entry.first == owner; });
}

void AdManager::AdEvent::Raise(bool hasAd) {
  for (const auto& [owner, handler] : std::vector(handlers_)) {  // a handler may remove itself
    if (owner) handler(hasAd);
  }
}

int AdManager::AdEvent::Count() {
  Remove(nullptr);  // drops the handlers of destroyed owners
  return static_cast<int>(handlers_.size());
}

void AdManager::Clear() { *AdLoadHandler = {}; }

void AdManager::AdPlayCompleted() {
  IsRewardReady = SdkWrap::IsRewardReady();
  if (!IsRewardReady) AdLoadHandler->Raise(false);
}

void AdManager::Create() {
  if (node) return;
  node = SceneObject::Create("AdManagerNode");
  node->Add<AdManager>();
}

Routine AdManager::AdLoadListener() {
  while (true) {
    // While nobody listens the flag stays false, so a handler added later is still told at a later
    // poll that an advert is ready.
    if (AdLoadHandler->Count() > 0 && !IsRewardReady && SdkWrap::IsRewardReady()) {
      IsRewardReady = true;
      AdLoadHandler->Raise(true);
      Log("AdLoadHandler Count= ", AdLoadHandler->Count());
    }
    co_await Seconds(kPollSeconds);
  }
}
