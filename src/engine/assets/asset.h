#pragma once

#include <concepts>
#include <memory>
#include <string>

namespace engine {

// What an address loads. Shared by all who use it: it lives as long as one of them, or the cache, holds it.
// A described class derived from it, with a row in the table of types, is a tuning record:
// a file X.asset of the form {"type": "OpenParams_Common", "like": another address, fields...}.
class Asset {
 public:
  virtual ~Asset() = default;

  std::string address;  // empty for what code has made
};

// None when it is of another kind. A class can offer `static std::shared_ptr<T>
// FromAsset(std::shared_ptr<Asset>)` to be made from another kind, as a sprite is from a texture.
template <class T>
std::shared_ptr<T> AssetAs(const std::shared_ptr<Asset>& asset) {
  std::shared_ptr<T> same = std::dynamic_pointer_cast<T>(asset);
  if constexpr (requires {
                  { T::FromAsset(asset) } -> std::same_as<std::shared_ptr<T>>;
                }) {
    if (asset && !same) return T::FromAsset(asset);
  }
  return same;
}

}  // namespace engine
