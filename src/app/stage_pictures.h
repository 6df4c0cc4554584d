#pragma once

#include <string>

#include "framework/engine_names.h"

// Takes screenshots in three screen sizes. At work, it plays the saved day automatically and captures
// its beginning and end. At home, it taps through the stories and takes a screenshot every half second.
class StagePictures : public Component {
 public:
  static void Begin(std::string folder, bool isAtWork);  // the folder must exist

 private:
  Routine TakeDay();  // also ends the game
  Routine Film();
  Routine Shoot(std::string moment);

  std::string folder_;
};
