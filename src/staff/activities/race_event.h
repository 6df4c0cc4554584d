// The neighbours' race as the rest of the house sees it. For the house's scene, while the race's button
// shows.
#pragma once

#include <string>

#include "framework/engine_names.h"

namespace engine {
class Image;
}

struct FinishData {
  bool isSuccess = false;
  bool isFail = false;

  bool isFinished() const { return isSuccess || isFail; }

  static void Describe(Type<FinishData>& type);
};

namespace MetaHandler {

struct RaceEvent {
  struct OpenData {
    static bool isMiniGameOpen();  // a race runs, or its result is not closed yet
    static FinishData finishData();
    static std::string displayCDStr();
    static int playerRank();
    static int unclaimedBoxes();  // the button leads back to them, also after a relaunch
  };

  // From the race's own pop-ups.
  struct Notify {
    static void PrepareVenue();
    static void StartMiniGame();
    static void MiniGameEndHandle();
    static void ShowMiniGameVenue(engine::Image* rawImage);
    static void HideMinigameVenue();
    static void SeeFinishView();
    static void ClaimBox();
  };

  static void ShowPopup();  // the one that fits the race's state
};

}  // namespace MetaHandler
