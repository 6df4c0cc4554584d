#pragma once

#include "framework/engine_names.h"

// A place at the side of the HUD for a prop that the level offers.
class SideButtonItem : public Component {
 public:
  bool FreeOnce = false;  // its free use is spent

  int itemIndex() const { return _itemIndex; }
  int propId() const { return _propId; }

  void Init_MultipleItem(int index, int propId) {
    _itemIndex = index;
    Init_SingleItem(propId);
  }
  void Init_SingleItem(int propId) {
    _propId = propId;
    Object()->SetActive(true);
  }

 private:
  int _itemIndex = 0;
  int _propId = 0;
};
