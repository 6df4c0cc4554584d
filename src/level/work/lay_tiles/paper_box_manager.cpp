/*
 * Keeps count of the tiles left in the box, and shows a matching share of its pieces and the
 * number on the current step.
 */
#include "level/work/lay_tiles/paper_box_manager.h"

#include "level/play_manager.h"
#include "level/work/base_step_class.h"

void PaperBoxManager::TakeObjectFromBox(int count) {
  remainingCount = std::max(remainingCount - count, 0);
  // Rounded up, so a piece stays visible until the last tile is gone: 1 of 100 tiles with 8 pieces
  // gives 0.08, shown as 1.
  ShowPieces(CeilToInt(ShareOf(remainingCount * objectCount(), totalCount)));
  PlayManager::instance->currentStepClass->SetStepGoodsRemainCount(remainingCount);
}

void PaperBoxManager::ShowPieces(int count) {
  for (int i = 0; i < objectCount(); ++i) objects[i]->SetActive(i < count);
}
