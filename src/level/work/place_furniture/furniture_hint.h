#pragma once

#include "framework/engine_names.h"

// The mark on the ground where a piece of furniture belongs. The slot is equally wide on all sides, but the
// mark shows the piece's own outline.
class FurnitureHint : public Component {
 public:
  void OnStart() override;
};
