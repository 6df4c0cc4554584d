#pragma once

#include "framework/engine_names.h"

// A place for a new floor tile. Its first child, if any, marks it while it is free.
class Src_TileNew : public Component {
 public:
  void HideTileRender();
  void ShowTileRender();

  bool isShow = false;  // a tile is here, or on its way

 private:
  Ref<Collider> _collider;
};

class Src_TileOld : public Component {};
