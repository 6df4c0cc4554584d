#pragma once

#include "engine/assets/json.h"

namespace engine::detail {

// Lets the nodes of templates be elements of a view, and entries of a catalog be icons: see
// content/README.md.
void AddElementReaders();

// Reports unknown keys of an element and of the elements within it.
void CheckElementKeys(const Json& element, const JsonPlace& place);

}  // namespace engine::detail
