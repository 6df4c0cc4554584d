#pragma once

#include <string>

#include "framework/engine_names.h"

// Takes screenshots in three screen sizes: at work of the beginning and the end of the saved day, which is
// worked automatically; at home one every half second, while it taps through the stories.
class StagePictures : public Component {
 public:
  static void Begin(std::string folder, bool isAtWork);  // the folder must exist

 private:
  Routine TakeDay();  // also ends the game
  Routine Film();
  Routine Shoot(std::string moment);

  std::string folder_;
};
