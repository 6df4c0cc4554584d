#pragma once

#include <concepts>
#include <memory>
#include <string>

namespace engine {

// The base class of everything that is loaded from content/ by its address. An asset is shared, and stays in
// memory as long as the cache or other code holds it.
// A subclass with a Describe function and a row in a table of types can be loaded from a tuning file X.asset:
// {"type": "OpenParams_Common", "like": another address, fields...}.
class Asset {
 public:
  virtual ~Asset() = default;

  std::string address;  // empty for assets that code has created
};

// Returns null if the asset is of another kind, unless T can convert it, as Sprite does with textures. For
// that, T needs a function `static std::shared_ptr<T> FromAsset(std::shared_ptr<Asset>)`.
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
