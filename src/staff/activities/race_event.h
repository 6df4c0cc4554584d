// Lets other code in the house use the race, a mini-game against the neighbours. These functions work only in
// the house's scene, while the race's button is visible.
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
    // True from the start of a race until the player leaves its result: by closing it after a loss, or by
    // going on to the prize after a victory.
    static bool isMiniGameOpen();
    static FinishData finishData();
    static std::string displayCDStr();
    static int playerRank();
    static int unclaimedBoxes();  // prize boxes that the player has won but not claimed yet
  };

  // Called by the race's own pop-ups.
  struct Notify {
    static void PrepareVenue();
    static void StartMiniGame();
    static void MiniGameEndHandle();
    static void ShowMiniGameVenue(engine::Image* rawImage);
    static void HideMinigameVenue();
    static void SeeFinishView();
    static void ClaimBox();
  };

  static void ShowPopup();  // opens the pop-up that fits the race's state
};

}  // namespace MetaHandler
