#pragma once

#include "engine/interface/layout.h"

namespace engine {

// Places the active children below each other from the top, centred. Each keeps its own height.
class ColumnLayout : public Layout {
 public:
  float spacing = 0;
  bool grows = false;  // makes its rectangle as high as the column, so that a ScrollView can scroll it

  float Height() const;
  void Arrange() override;
  static void Describe(Type<ColumnLayout>& type);
};

}  // namespace engine
