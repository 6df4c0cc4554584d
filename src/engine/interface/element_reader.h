#pragma once

namespace engine::detail {

// Lets the nodes of templates be elements of a view, and entries of a catalog be icons: see
// content/README.md.
void AddElementReaders();

}  // namespace engine::detail
