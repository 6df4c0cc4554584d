#pragma once

#include <string>

#include "framework/engine_names.h"

// Pictures on three screens. At work those that open and close the saved day; the work is left undone: it has
// to complete itself. At home one every half second, while the stories are tapped through.
class StagePictures : public Component {
 public:
  static void Begin(std::string folder, bool isAtWork);  // the folder must exist

 private:
  Routine TakeDay();  // and end the game
  Routine Film();
  Routine Shoot(std::string moment);

  std::string folder_;
};
