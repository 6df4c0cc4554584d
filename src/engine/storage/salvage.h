#pragma once

#include <memory>

#include "engine/assets/value_type.h"

namespace engine {

// All that can be used of a saved value which doesn't read as its type; none when nothing can.
// An unfit piece is replaced by the same piece of `older`, which may be none, or else left out.
// `scratch` is any value of the type, and is spoiled.
std::shared_ptr<const Json> Salvage(const ValueType& type, void* scratch, const Json& json,
                                    const Json* older);

}  // namespace engine
