#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <type_traits>

#include "engine/mesh/mesh.h"

namespace engine {

// A 64-bit hash of everything that a mesh is made from.
struct Fingerprint {
  uint64_t value = 0;

  Fingerprint& Add(std::string_view bytes) {
    value = (value ^ value >> 29) * 0x9E3779B97F4A7C15 + std::hash<std::string_view>()(bytes);
    return *this;
  }
  // For types without padding, such as numbers, vectors and matrices.
  template <class T>
    requires std::is_trivially_copyable_v<T> && (!std::is_convertible_v<T, std::string_view>)
  Fingerprint& Add(const T& plain) {
    return Add(std::string_view(reinterpret_cast<const char*>(&plain), sizeof plain));
  }
};

// Returns the mesh with this fingerprint if it is still in use, otherwise a new one from `make`.
SharedMesh SharedByFingerprint(Fingerprint fingerprint, const std::function<SharedMesh()>& make);

}  // namespace engine
