// Callbacks that can be removed from a list again.
#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <concepts>
#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/ref.h"

// `{this, &Door::OnKnock}` equals every other delegate of that object and method, and does nothing once that
// component is destroyed. A delegate made from a lambda equals only its own copies.
template <class... Args>
class Delegate {
 public:
  template <class F>
    requires(!std::same_as<F, Delegate> && std::invocable<F&, Args...>)
  Delegate(F function) : call_(std::make_shared<Call>(std::move(function))), object_(call_.get()) {}

  template <class T, class Owner>
  Delegate(T* object, void (Owner::*method)(Args...))
      : object_(static_cast<Owner*>(object)), method_(std::bit_cast<MethodBytes>(method)) {
    using Held = std::conditional_t<std::derived_from<T, engine::Tracked>, engine::Ref<T>, T*>;
    call_ = std::make_shared<Call>([held = Held(object), method](Args... args) {
      if (T* alive = held) (alive->*method)(args...);
    });
  }

  void operator()(Args... args) const { (*call_)(args...); }
  bool operator==(const Delegate& other) const {
    return object_ == other.object_ && method_ == other.method_;
  }

 private:
  using Call = std::function<void(Args...)>;
  using MethodBytes = std::array<char, sizeof(void (engine::Tracked::*)())>;

  std::shared_ptr<Call> call_;
  const void* object_;
  MethodBytes method_{};
};

// Delegates in the order they were added. A call runs all handlers that were in the chain when it began, even
// if one of them changes the chain or destroys its owner.
template <class... Args>
class DelegateChain {
 public:
  void operator+=(Delegate<Args...> handler) { Edit().push_back(std::move(handler)); }

  // Removes the last equal delegate.
  void operator-=(const Delegate<Args...>& handler) {
    List& list = Edit();
    const auto found = std::find(list.rbegin(), list.rend(), handler);
    if (found != list.rend()) list.erase(std::next(found).base());
  }

  void Clear() { list_.reset(); }

  void operator()(Args... args) const {
    const std::shared_ptr<List> running = list_;
    if (!running) return;
    for (const Delegate<Args...>& handler : *running) handler(args...);
  }

 private:
  using List = std::vector<Delegate<Args...>>;

  List& Edit() {
    if (list_.use_count() != 1) list_ = std::make_shared<List>(list_ ? *list_ : List());
    return *list_;
  }

  std::shared_ptr<List> list_;
};
