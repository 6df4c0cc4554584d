#pragma once

#include "framework/engine_names.h"

// The mark on the ground where a piece of furniture is to stand. Its slot reaches equally far to all sides;
// the mark shows the piece's own outline.
class FurnitureHint : public Component {
 public:
  void OnStart() override;
};
