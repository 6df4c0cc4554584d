#pragma once

#include "framework/engine_names.h"

// The mark on the ground where a piece of furniture belongs. The slot is square, but the mark is as long and
// wide as the piece.
class FurnitureHint : public Component {
 public:
  void OnStart() override;
};
