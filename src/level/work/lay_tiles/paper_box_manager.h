#pragma once

#include "framework/engine_names.h"

// Counts the tiles left in the box, and lowers its visible pile accordingly.
class PaperBoxManager : public Component {
 public:
  void Init(std::vector<Ref<SceneObject>> pieces) { objects = std::move(pieces); }  // the lowest first
  void TakeObjectFromBox(int count);
  void HidePaperBoxChild() { ShowPieces(0); }
  int objectCount() const { return static_cast<int>(objects.size()); }

  int totalCount = 0;
  int remainingCount = 0;

 private:
  void ShowPieces(int count);

  std::vector<Ref<SceneObject>> objects;
};
