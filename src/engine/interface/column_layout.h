#pragma once

#include "engine/interface/layout.h"

namespace engine {

// The active children one below the other from the top, centred, each as high as it is.
class ColumnLayout : public Layout {
 public:
  float spacing = 0;
  bool grows = false;  // its rectangle takes the height of the column, for a scroll view

  float Height() const;
  void Arrange() override;
  static void Describe(Type<ColumnLayout>& type);
};

}  // namespace engine
