#pragma once

#include "framework/engine_names.h"

// Tells buttons whether a rewarded advert is ready.
class AdManager : public Component {
 public:
  using AdEventHandler = std::function<void(bool hasAd)>;

  // Views add a handler while they are open. Handlers of destroyed owners are dropped.
  class AdEvent {
   public:
    void Add(Component* owner, AdEventHandler handler);
    void Remove(const Component* owner);
    void Raise(bool hasAd);
    int Count();

   private:
    std::vector<std::pair<Ref<Component>, AdEventHandler>> handlers_;
  };

  static inline PerRun<AdEvent> AdLoadHandler;
  static inline PerRun<bool> IsRewardReady{true};
  static inline PerRun<int64_t> lastAdTime;  // UTC seconds
  static inline Ref<SceneObject> node;

  static void Init() {}  // nothing to prepare: adverts count as ready from the start
  static void Clear();   // drops every handler
  static void AdPlayCompleted();
  static void Create();
  static Routine AdLoadListener();  // reports when an advert is ready again; unused
};
