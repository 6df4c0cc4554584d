#pragma once

#include <map>

#include "framework/debouncer.h"
#include "level/work/room_clearing_step.h"

class LoopingAudioPlayer;

// Clearing the old floor. A tile that the shovel touches jumps, and shatters as it comes down.
//
// HouseGeneractor lays the tiles, each with its fragments as a hidden first child. The garden's container for
// this work may have two children: "looks", a hidden floor whose appearance the tiles copy, and "dust", an
// effect for the hits.
class Step_CleanOldAndCollect : public RoomClearingStep {
 public:
  static void ShowDone(SceneObject* container) {}  // nothing is left to show

  std::vector<Ref<SceneObject>> waitCleanTiles;  // the tiles that are still whole

  Routine Crash(Ref<SceneObject> waitCleanTile);

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitRole(Src_BaseRoleControl* role) override;
  void CleanTile(SceneObject* waitCleanTile, Src_BaseRoleControl* role) override;
  void CleanItems() override;

  void OnFrame() override;

 private:
  void ShowTools(const Src_BaseRoleControl& role) override;
  int RemainingPieces() const override { return static_cast<int>(WaitCollectedItems.size()); }

  void AddTile(SceneObject* tile);
  void TakeLooksFrom(const SceneObject& looks);

  Ref<SceneObject> dust_;
  Ref<LoopingAudioPlayer> scrape_;
  std::map<int, Debouncer> scraping_;  // by role ID
};
