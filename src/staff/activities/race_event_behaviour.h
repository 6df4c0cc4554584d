#pragma once

#include <optional>

#include "staff/activities/race_venue.h"

namespace engine {
class Text;
}

// The race against four neighbours. The player wins it by finishing enough days before the time is up. This
// component saves the state of the race, updates it once a second and shows it on the HUD's button.
class RaceEventBehaviour : public Component {
 public:
  std::shared_ptr<OpenParams_MetaRaceEvent> op;
  RaceEventStorageData storageData;
  std::optional<MiniGame> miniGame;  // empty until the race's files are loaded
  std::string displayCDStr;

  void PrepareVenue() {  // called before a window shows the track
    preparing_.Stop();
    preparing_ = StartRoutine(Prepare());
  }
  void StartMiniGame();
  void MiniGameEndHandle();
  void SeeFinishView();
  void ClaimBox();
  void CheckMiniGameForward();
  void SaveStorageData() const { storageData.Save(); }

  static void Describe(Type<RaceEventBehaviour>& type);
  void OnStart() override { StartRoutine(Run()); }

 private:
  Routine Run();
  Routine Prepare();
  bool IsRunning() const { return storageData.isMiniGameOpen && !storageData.finishData.isFinished(); }
  void Finish(FinishData result);
  void ShowButton();
  void RefreshData();
  int64_t RemainingSeconds();

  Ref<SceneObject> button_, redDot_, finishedNode_;
  Ref<engine::Text> countdown_;
  Ref<engine::Image> rankImage_;
  int shownRank_ = 0;
  RoutineHandle preparing_;
};
