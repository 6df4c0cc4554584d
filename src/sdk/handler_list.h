#pragma once

#include <functional>
#include <vector>

namespace Cloudmere {

using Action = std::function<void()>;

// Handlers run in the order they were added. If a handler changes this list, that takes effect at the next
// Run.
template <class... Arguments>
class HandlerList {
 public:
  using Handler = std::function<void(Arguments...)>;

  // Returns a token for Remove.
  int Add(Handler handler) {
    ++lastToken_;
    if (handler) entries_.emplace_back(lastToken_, std::move(handler));
    return lastToken_;
  }
  void Remove(int token) {
    std::erase_if(entries_, [token](const auto& entry) { return entry.first == token; });
  }
  void Run(Arguments... arguments) const {
    for (const auto& [token, handler] : std::vector(entries_)) handler(arguments...);
  }

 private:
  std::vector<std::pair<int, Handler>> entries_;
  int lastToken_ = 0;
};

}  // namespace Cloudmere
