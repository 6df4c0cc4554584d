#pragma once

#include <memory>

#include "engine/assets/value_type.h"

namespace engine {

// Returns the usable parts of a saved value that can't be read as its type, or null if there are none. An
// invalid part is replaced by the same part of `older`, which may be null, or else left out. `scratch` is any
// value of the type, and gets overwritten.
std::shared_ptr<const Json> Salvage(const ValueType& type, void* scratch, const Json& json,
                                    const Json* older);

}  // namespace engine
